using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the places of a ranking get, and last what its host does.</summary>
public sealed class MenuWorldRankingDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldTimeAttackRankingDialog";

    /// <param name="MapName">Shown as it stands: a player may have written it.</param>
    /// <param name="HeigherRank">Single places up to this one stand on an emblem.</param>
    /// <param name="Parent">None = over everything, like other dialogs.</param>
    public sealed record Arg(
        string Title,
        string MapName,
        string InfoText,
        List<RangeRewardItem>? RewardList,
        int HeigherRank,
        List<SimpleItem>? HoldRewardItemList,
        RectTransform? Parent = null
    )
    {
        public Arg SetParent(RectTransform? parent) => this with { Parent = parent };
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private TextTableText m_text_title = null!;

    [SceneData]
    private Label m_text_map_name = null!,
        m_text_info = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;

    public static MenuWorldRankingDialog? Instantiate(Arg arg)
    {
        MenuWorldRankingDialog? made = OwnDialog.Open<MenuWorldRankingDialog>(TEMPLATE_PATH);
        made?.PlaceBelow(arg.Parent);
        made?.updateView(arg);
        return made;
    }

    private void updateView(Arg arg)
    {
        m_text_title.text = arg.Title;
        m_text_map_name.ShowText(arg.MapName);
        m_text_info.ShowText(arg.InfoText);
        foreach (RangeRewardItem range in arg.RewardList ?? [])
            MenuWorldTimeAttackRankingRewardPlate.Instantiate(
                new MenuWorldTimeAttackRankingRewardPlate.Arg(range, arg.HeigherRank, m_obj_parent)
            );
        if (arg.HoldRewardItemList is { Count: > 0 } held)
            MenuWorldTimeAttackRankingRewardPlate.Instantiate(new MenuWorldTimeAttackRankingRewardPlate.Arg(held, m_obj_parent));
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseDialog(m_animator);
    }
}
