/*
 * Draws one player's row from an Arg. The caller makes the plate with Instantiate and hands it to
 * SetArg, which fills the scene's parts and keeps the Arg, because the two click handlers later
 * read their callback and profile id from it. SetArg may run again on the same plate, which then
 * shows the new player.
 */
using Tavrin.Protocol.Records;
using Position = Tavrin.Client.Menu.MenuTeamManager.Position;

namespace Tavrin.Client.Menu;

/// <summary>A player in a list: name plate, level, when last seen, and a badge for who leads.</summary>
public sealed class TeamMemberPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamMemberPlate";
    private const string LAST_LOGIN = "TEXT_ID_TEAM_COMMON_MEMBER_PANEL_LAST_LOGIN";
    /// <summary>
    /// In seconds. A month counts as 31 days, so the day text goes no higher than 30.
    /// </summary>
    private const long MINUTE = 60,
        HOUR = 3600,
        DAY = 86400,
        MONTH = 31 * DAY;

    public sealed class Arg
    {
        public string ProfileId = "",
            Name = "";
        public UserDisplayData? UserDisplayData;
        public int Level;

        /// <summary>Unix seconds.</summary>
        public uint LastLogin;
        public Position Position;
        public bool IsMine;

        /// <summary>Both get the profile's id.</summary>
        public Action<string>? OnClickedAction,
            OnClickedManage;
        public string ManageButtonLabel = "";

        public Arg() { }

        /// <summary>
        /// Leaves IsMine false and both callbacks null, so the caller adds them in an initializer.
        /// The cast doesn't check that position is a named value of the enum.
        /// </summary>
        public Arg(UserProfile profile, int position) =>
            (ProfileId, Name, UserDisplayData, Level, LastLogin, Position) = (
                profile.profileId,
                profile.name,
                profile.userDisplayData,
                profile.level,
                profile.lastLoggedinAt,
                (Position)position
            );
    }

    [SceneData]
    private RectTransform m_obj_trophy = null!;

    [SceneData]
    private Label m_text_level = null!,
        m_text_last_login = null!;

    [SceneData]
    private UIImageContainer m_image_container_position = null!;

    [SceneData]
    private GameObject m_obj_own = null!;

    [SceneData]
    private ButtonEx m_button_detail = null!,
        m_button_manage = null!;
    /// <summary>
    /// An empty Arg rather than null, so a click before SetArg finds no callback and does nothing.
    /// </summary>
    private Arg m_arg = new();

    public static TeamMemberPlate? Instantiate(RectTransform? parent = null) => Widget.Make<TeamMemberPlate>(TEMPLATE_PATH, parent);

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        int plate = arg.UserDisplayData?.myPlateId ?? 0;
        int trophy = arg.UserDisplayData?.trophyId ?? 0;
        // A name plate already under m_obj_trophy is changed in place, as a second call would
        // otherwise lay another over it. Only the first child is looked at.
        if (m_obj_trophy.ChildCount > 0 && m_obj_trophy.GetChild(0).GetComponent<MyPlate>() is { } shown)
            shown.ChangeInfo(plate, trophy, arg.Name);
        else
            MyPlate.Instantiate(new MyPlate.Arg(plate, trophy, arg.Name, m_obj_trophy));
        m_text_level.Text = TextTable.GetText("TEXT_ID_TEAM_COMMON_MEMBER_PANEL_UDEMAE", arg.Level);
        m_text_last_login.Text = TextTable.GetText(LAST_LOGIN) + GetTextLastLogin(TimeUtility.GetNowUnixTime() - arg.LastLogin);
        MenuTeamTop.ShowPosition(m_image_container_position, arg.Position);
        m_obj_own.SetActive(arg.IsMine);
        m_button_detail.IsInteractable = !arg.IsMine;
        // The callback decides whether the button is seen. ManageButtonLabel is a text id and is
        // read only when there is a callback.
        m_button_manage.GameObject.SetActive(arg.OnClickedManage is not null);
        if (arg.OnClickedManage is not null)
            m_button_manage.GetComponentInChildren<Label>()!.Text = TextTable.GetText(arg.ManageButtonLabel);
    }

    /// <summary>
    /// The arms are tried from the top, so the largest unit that fits wins and the division drops
    /// the rest: 7300 seconds passes HOUR and gives 2. A negative time, from a login later than
    /// this clock, shares the text for a month or more.
    /// </summary>
    internal static string GetTextLastLogin(long elapsed) =>
        elapsed switch
        {
            < 0 or >= MONTH => TextTable.GetText(LAST_LOGIN + "_LIST_5"),
            >= DAY => TextTable.GetText(LAST_LOGIN + "_LIST_4", elapsed / DAY),
            >= HOUR => TextTable.GetText(LAST_LOGIN + "_LIST_3", elapsed / HOUR),
            >= MINUTE => TextTable.GetText(LAST_LOGIN + "_LIST_2", elapsed / MINUTE),
            _ => TextTable.GetText(LAST_LOGIN + "_LIST_1"),
        };

    public void OnClickedButtonDetail() => m_arg.OnClickedAction?.Invoke(m_arg.ProfileId);

    public void OnClickedButtonManage() => m_arg.OnClickedManage?.Invoke(m_arg.ProfileId);
}
