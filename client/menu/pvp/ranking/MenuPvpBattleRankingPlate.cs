/*
 * Fills one row of a ranking with rank, points and name plate, and decides which of two keys it
 * offers. Instantiate makes a plate without keys; a list that reuses its rows calls ChangeInfo on
 * the same plate for one racer after another. ChangeInfo therefore sets each part anew, whatever
 * the row showed before, and makes a name plate only when none is alive.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One row of the ranking.</summary>
public sealed class MenuPvpBattleRankingPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Pvp/MenuPvpBattleRankingPlate";

    /// <summary>
    /// Image index for ranks outside 1 to 3, and also the last rank whose number is left out
    /// because its image says it.
    /// </summary>
    private const int OTHERS = 3;

    [SceneData]
    private GameObject m_obj_own = null!;

    /// <summary>First, second, third, and all others.</summary>
    [SceneData]
    private UIImageContainer m_image_rank = null!;

    [SceneData]
    private Label m_text_rank = null!;

    [SceneData]
    private RectTransform m_obj_my_plate = null!;

    [SceneData]
    private Label m_text_point = null!;

    [SceneData]
    private ButtonEx m_button_detail = null!,
        m_button_invite = null!;

    [SceneData]
    private GraphicsGrayout m_graphics_grayout = null!;

    private MyPlate? m_my_plate;

    public static MenuPvpBattleRankingPlate? Instantiate(PvpRank rank)
    {
        MenuPvpBattleRankingPlate? made = Widget.Make<MenuPvpBattleRankingPlate>(TEMPLATE_PATH);
        made?.ChangeInfo(rank, is_own: false);
        return made;
    }

    /// <param name="on_invite">With it the row has a key to invite in place of the one for details.</param>
    /// <param name="is_dark">This racer can't be invited; the key tells why.</param>
    public void ChangeInfo(PvpRank rank, bool is_own, Action<string>? on_detail = null, Action? on_invite = null, bool is_dark = false)
    {
        // Lifted first, because a reused row may still be grey from the racer it showed before.
        m_graphics_grayout.grayout = false;
        m_obj_own.SetActive(is_own);
        // Rank 1 gives image 0 and rank 3 image 2, both without text. Rank 4 and rank 0 share
        // image 3, and the text tells them apart: "4" or "--".
        m_image_rank.Index = rank.rank is >= 1 and <= 3 ? rank.rank - 1 : OTHERS;
        m_text_rank.Text =
            rank.rank < 1 ? "--"
            : rank.rank <= OTHERS ? ""
            : rank.rank.ToCommaString();
        m_text_point.Text = TextTable.GetText("TEXT_ID_TEAM_BATTLE_POINT", rank.gekisouPoint.ToCommaString());
        int plate = rank.userDisplayData?.myPlateId ?? 0;
        int trophy = rank.userDisplayData?.trophyId ?? 0;
        if (!m_my_plate.IsAlive())
            m_my_plate = MyPlate.Instantiate(new MyPlate.Arg(plate, trophy, rank.userName, m_obj_my_plate));
        else
            m_my_plate.ChangeInfo(plate, trophy, rank.userName);
        m_button_invite.GameObject.SetActive(on_invite is not null && !is_own);
        MenuTutorialManager.LookOff(m_button_invite.GameObject, is_dark);
        m_button_invite.Clicked.SetListener(on_invite);
        // An invite action rules out the key for details, so the two never show together. The
        // player's own row has neither.
        bool has_detail = !is_own && on_invite is null && on_detail is not null && rank.profileId.Length > 0;
        m_button_detail.GameObject.SetActive(has_detail);
        m_button_detail.Clicked.SetListener(
            !has_detail
                ? null
                : () =>
                {
                    on_detail!(rank.profileId);
                    SoundUtility.PlayMenuSE_NORMALDECIDE();
                }
        );
        if (!is_dark || on_invite is null)
            return;
        // Grey only matters where there is an invitation to refuse; the list passes is_dark
        // outside invite mode too.
        m_graphics_grayout.CollectInteractiveGraphicsColor();
        m_graphics_grayout.grayout = true;
    }
}
