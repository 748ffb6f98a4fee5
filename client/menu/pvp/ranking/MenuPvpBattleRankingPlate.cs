using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One row of the ranking.</summary>
public sealed class MenuPvpBattleRankingPlate : Component
{
    private const int OTHERS = 3;

    [SceneData] private GameObject m_obj_own = null!;
    /// <summary>First, second, third, and all others.</summary>
    [SceneData] private UIImageContainer m_image_rank = null!;
    [SceneData] private Label m_text_rank = null!;
    [SceneData] private RectTransform m_obj_my_plate = null!;
    [SceneData] private Label m_text_point = null!;
    [SceneData] private ButtonEx m_button_detail = null!;

    private MyPlate? m_my_plate;

    public void ChangeInfo(PvpRank rank, bool is_own, Action<string>? on_detail)
    {
        m_obj_own.SetActive(is_own);
        m_image_rank.Index = rank.rank is >= 1 and <= 3 ? rank.rank - 1 : OTHERS;
        m_text_rank.Text = rank.rank < 1 ? "--" : rank.rank.ToCommaString();
        m_text_point.Text = TextTable.GetText("TEXT_ID_TEAM_BATTLE_POINT", rank.gekisouPoint.ToCommaString());
        (int plate, int trophy) = (rank.userDisplayData?.myPlateId ?? 0, rank.userDisplayData?.trophyId ?? 0);
        if (m_my_plate == null) m_my_plate = MyPlate.Instantiate(new MyPlate.Arg(plate, trophy, rank.userName, m_obj_my_plate));
        else m_my_plate!.ChangeInfo(plate, trophy, rank.userName);
        bool has_detail = !is_own && on_detail is not null && rank.profileId.Length > 0;
        m_button_detail.GameObject.SetActive(has_detail);
        m_button_detail.Clicked.SetListener(!has_detail ? null : () =>
        {
            on_detail!(rank.profileId);
            SoundUtility.PlayMenuSE_NORMALDECIDE();
        });
    }
}

/// <summary>What places from one to another get.</summary>
public sealed class MenuPvpRankingRewardPlate : Component
{
    [SceneData] private Label m_text_places = null!;
    [SceneData] private RectTransform m_obj_rewards = null!;

    public static MenuPvpRankingRewardPlate? Instantiate(RangeRewardItem range)
    {
        if (Widget.Make<MenuPvpRankingRewardPlate>("Menu/Pvp/MenuPvpRankingRewardPlate") is not { } made) return null;
        made.m_text_places.Text = range.maxValue == range.minValue ? range.minValue.ToCommaString() : $"{range.minValue.ToCommaString()} - {(range.maxValue > range.minValue ? range.maxValue.ToCommaString() : "")}";
        TypePlate.Instantiate(new TypePlate.Arg(-1, TypePlate.SortKeyType.Invalid, false, MenuUtility.ItemIconType.Text, MenuUtility.GetItemIconInfoList([.. range.simpleItemList]), "", false, made.m_obj_rewards, null));
        return made;
    }
}
