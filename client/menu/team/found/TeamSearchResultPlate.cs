/*
 * Fills one row of a team list with name, emblem and member count, and passes its two buttons on
 * to the screen that owns the list. Both SetTeam overloads lead to Show, which stores the
 * callbacks that the click handlers later run through Answer.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A team in a list, with the ways to what it is like and to its members.</summary>
public sealed class TeamSearchResultPlate : Component
{
    private const string FULL = "C42A1B";

    [SceneData]
    private Label m_text_name = null!,
        m_text_member_num = null!;

    [SceneData]
    private Image m_image_emblem = null!;
    private Action? m_on_team_detail,
        m_on_team_member_list;

    public int TeamID { get; private set; }

    public void SetTeam(SimpleTeam team, Action on_team_detail, Action on_team_member_list) =>
        Show(
            team.userTeamId,
            team.name,
            team.shortName,
            team.memberCount,
            team.memberLimit,
            team.emblem,
            on_team_detail,
            on_team_member_list
        );

    /// <summary>
    /// Same fields as the overload above, for the full Team record that a search by number returns.
    /// </summary>
    public void SetTeam(Team team, Action on_team_detail, Action on_team_member_list) =>
        Show(
            team.userTeamId,
            team.name,
            team.shortName,
            team.memberCount,
            team.memberLimit,
            team.emblem,
            on_team_detail,
            on_team_member_list
        );

    private void Show(
        int id,
        string name,
        string short_name,
        int members,
        int limit,
        string emblem,
        Action on_team_detail,
        Action on_team_member_list
    )
    {
        // Rows are reused while scrolling, so Show replaces the number, both callbacks and the
        // texts together. One left out would still belong to the team shown before.
        TeamID = id;
        m_on_team_detail = on_team_detail;
        m_on_team_member_list = on_team_member_list;
        m_text_name.Text = name;
        // The count is coloured just when it equals the limit: 30 of 30 uses FULL, 29 of 30 stays
        // plain.
        m_text_member_num.Text = TextTable.GetText(
            "TEXT_ID_TEAM_LEADER_HOME_TEAM_MEMBER_NUMBER_OF_MEMBER",
            members == limit ? MenuUtility.GetColorText(members.ToString(), FULL) : members,
            limit
        );
        MenuTeamManager.InstantiateTeamEmblem(m_image_emblem, emblem, short_name, TeamEmblemPlate.EmblemSize.Normal);
    }

    public void OnClickedTeamDetail() => Answer(m_on_team_detail);

    public void OnClickedTeamMemberList() => Answer(m_on_team_member_list);

    /// <summary>
    /// The sound plays even if no callback has been set yet.
    /// </summary>
    private static void Answer(Action? action)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        action?.Invoke();
    }
}
