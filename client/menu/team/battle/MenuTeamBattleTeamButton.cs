/*
 * Shows one team's emblem, place and points as a button: ChangeInfo fills it and keeps the index
 * and callback, and OnClickedButton hands that index back to the caller.
 */
namespace Tavrin.Client.Menu;

/// <summary>A team of the round: its place and points; a tap shows its course.</summary>
public sealed class MenuTeamBattleTeamButton : Component
{
    [SceneData]
    private GameObject m_obj_own = null!;

    [SceneData]
    private Image m_emblem = null!;

    [SceneData]
    private UIImageContainer m_image_rank = null!;

    [SceneData]
    private Label m_text_rank = null!,
        m_text_point = null!;

    [SceneData]
    private UIImageContainer m_image_plate = null!;
    private int m_index;
    private Action<int>? m_on_clicked;

    public void ChangeInfo(int index, bool flag_own, int rank, int point, string emblem, string short_name, Action<int> on_clicked)
    {
        m_index = index;
        m_on_clicked = on_clicked;
        m_obj_own.SetActive(flag_own);
        MenuTeamManager.InstantiateTeamEmblem(m_emblem, emblem, short_name, TeamEmblemPlate.EmblemSize.Normal);
        // Places that have a picture use it, later ones digits, and a place below 1 neither. With
        // 3 pictures, place 3 shows picture 2 and place 4 the text "4".
        m_image_rank.GameObject.SetActive(rank > 0 && rank <= m_image_rank.Count);
        m_image_rank.Index = rank - 1;
        m_text_rank.ShowText(rank > m_image_rank.Count ? rank.ToString() : "");
        m_text_point.Text = TextTable.GetText("TEXT_ID_TEAM_BATTLE_POINT", point.ToCommaString());
    }

    public void ChangeSelectFlag(bool flag) => m_image_plate.Index = flag ? 1 : 0;

    /// <summary>
    /// Does nothing until ChangeInfo has given a callback.
    /// </summary>
    public void OnClickedButton() => m_on_clicked?.Invoke(m_index);
}
