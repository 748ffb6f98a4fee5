/*
 * Draws marks and balloons on the footer's tabs and menu entries from what BadgeManager holds.
 * OnUpdate compares the present state with what UpdateBadges noted at its last run and redraws
 * only on a difference. UpdateBadges gathers the badges for each tab or entry through BadgesOf,
 * highest priority first, and Show writes them into scene objects found by index. The object lists
 * therefore run parallel: those of the tabs follow TopModeButtonType, those of the menu follow
 * Entries.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;

namespace Tavrin.Client.Menu;

// Red counts and speech balloons on tabs and entries. A tab adds up what its keys count.
public sealed partial class Footer
{
    /// <summary>
    /// Show tolerates a list that is too short and empty places in it, so a tab may lack its mark,
    /// label or balloon holder.
    /// </summary>
    [SceneData]
    private List<GameObject?> m_obj_top_mode_badge = [];

    [SceneData]
    private List<Label?> m_text_top_mode_badge = [];

    [SceneData]
    private List<RectTransform?> m_obj_top_mode_balloon = [];

    /// <summary>
    /// The same badges once more, for the second set of objects that each tab has.
    /// </summary>
    [SceneData]
    private List<GameObject?> m_obj_top_mode_select_badge = [];

    [SceneData]
    private List<Label?> m_text_top_mode_select_badge = [];

    [SceneData]
    private List<RectTransform?> m_obj_top_mode_select_balloon = [];

    /// <summary>
    /// Indexed by the position in Entries, not by tab.
    /// </summary>
    [SceneData]
    private List<GameObject?> m_obj_top_mode_menu_badge = [];

    [SceneData]
    private List<Label?> m_text_top_mode_menu_badge = [];

    [SceneData]
    private List<RectTransform?> m_obj_top_mode_menu_balloon = [];

    public void RemoveBadgeCache(int button_id, int rule_id)
    {
        BadgeManager.GetInstance().RemoveBadgeData(button_id, rule_id);
        // The list was changed in place, which OnUpdate can't see by its reference.
        UpdateView();
    }

    /// <summary>One less is waiting.</summary>
    public void DecOptionBadgeCache(int button_id, int rule_id)
    {
        // Time 0 also finds a badge that isn't open at present. The pattern needs a first option
        // above 0, so an empty option is left alone and a count stops at 0.
        if (BadgeManager.GetInstance().GetBadgeData(button_id, rule_id, 0) is { option: [> 0, ..] } badge)
            badge.option[0]--;
        UpdateView();
    }

    private bool m_has_balloons;
    /// <summary>
    /// Null before the first drawing, so the first OnUpdate draws.
    /// </summary>
    private List<Badge>? m_badges_shown;

    /// <summary>When a mark comes or goes by itself.</summary>
    private long m_badges_change_at = long.MaxValue;

    /// <summary>Everywhere but at home there are keys right above the tabs, where balloons stand.</summary>
    private bool HasRoomForBalloons =>
        m_select_button_type == TopModeButtonType.Home
        && m_info.on_back is null
        && !IsSubMenuOpening
        && SceneStock.IsActiveScene(SceneID.Pitbox);

    /// <summary>Screens come and go over home without asking the footer for another tab, and the hour brings new marks to any of them.</summary>
    protected override void OnUpdate()
    {
        // Balloons gained or lost their room, a full request replaced the list, or an opening or
        // closing time was reached.
        if (
            m_has_balloons != HasRoomForBalloons
            || m_badges_shown != BadgeManager.GetInstance().BadgeList
            || TimeUtility.GetNowUnixTime() >= m_badges_change_at
        )
            UpdateBadges();
        // RequestBadgeList takes over the new total at once, so each change leads to one request
        // and not one per frame. During the beginner phase the difference simply remains, and the
        // request follows afterwards.
        if (BadgeManager.GetInstance().IsBehindMissions && !MenuTutorialManager.CheckBeginner())
            CountWhatWaitsAtHome();
    }

    /// <summary>Gifts, and missions: the footer itself notices when one is fulfilled.</summary>
    internal void CountWhatWaitsAtHome() =>
        BadgeManager
            .GetInstance()
            .RequestBadgeList(
                SceneObject.Of(GameObject),
                [RULE_PRESENT_NOT_RECEIVED_COUNT, RULE_MISSION_COMPLETE_COUNT],
                _ =>
                {
                    // The footer may be gone when the answer arrives. This request names its rules
                    // and so changes the list in place, which is why the redraw is called here.
                    if (!IsDestroyed)
                        UpdateBadges();
                },
                is_awaited: false
            );

    private void UpdateBadges()
    {
        // For a beginner each list of badges is empty, which switches marks and balloons off
        // instead of leaving old ones standing.
        bool is_silent = MenuTutorialManager.CheckBeginner();
        bool has_balloons = m_has_balloons = HasRoomForBalloons;
        m_badges_shown = BadgeManager.GetInstance().BadgeList;
        // Lies after the present time or is long.MaxValue, so OnUpdate doesn't redraw each frame
        // for a time that has passed.
        m_badges_change_at = BadgeManager.GetInstance().GetNextChange(TimeUtility.GetNowUnixTime());
        for (int tab = 0; tab < (int)TopModeButtonType.Num; tab++)
        {
            // Button ids of the tabs begin at 1: tab 0 is button 1. The ids of its children are
            // added where the master data has them.
            int button = tab + 1;
            List<Badge> badges = is_silent
                ? []
                : BadgesOf([button, .. MasterDataHolder.Button?.GetButtonData(button)?.childrenButtonIdList ?? []]);
            Show(
                badges,
                tab,
                tab == (int)TopModeButtonType.Shop,
                m_obj_top_mode_badge,
                m_text_top_mode_badge,
                has_balloons ? m_obj_top_mode_balloon : Hide(m_obj_top_mode_balloon)
            );
            Show(
                badges,
                tab,
                tab == (int)TopModeButtonType.Shop,
                m_obj_top_mode_select_badge,
                m_text_top_mode_select_badge,
                has_balloons ? m_obj_top_mode_select_balloon : Hide(m_obj_top_mode_select_balloon)
            );
        }
        for (int i = 0; i < Entries.Length; i++)
            Show(
                is_silent ? [] : BadgesOf([Entries[i].ButtonId]),
                i,
                is_shop: false,
                m_obj_top_mode_menu_badge,
                m_text_top_mode_menu_badge,
                m_obj_top_mode_menu_balloon
            );
    }

    /// <summary>
    /// The empty list it returns makes Show stop before the balloons, while marks and labels are
    /// still drawn.
    /// </summary>
    private static List<RectTransform?> Hide(List<RectTransform?> holders)
    {
        foreach (RectTransform? holder in holders)
            holder.OrNull()?.GameObject.SetActive(false);
        return [];
    }

    private static List<Badge> BadgesOf(List<int> button_ids)
    {
        long now = TimeUtility.GetNowUnixTime();
        // The sort is stable, so badges of equal priority keep their order in BadgeList. CountOf
        // depends on this order, and the balloons are handed over in it.
        return
        [
            .. button_ids.SelectMany(id => BadgeManager.GetInstance().GetBadgeData(id, now)).OrderByDescending(badge => badge.priority),
        ];
    }

    private static void Show(
        List<Badge> badges,
        int index,
        bool is_shop,
        List<GameObject?> marks,
        List<Label?> labels,
        List<RectTransform?> holders
    )
    {
        // Each button adds one count at most. If one button has 12 at high priority and 3 at low,
        // and another has 4, the result is "12" and "4", and the label reads 16. Buttons with
        // nothing to show give null and drop out, while an empty text stays and still lights the
        // mark.
        string[] counts = [.. badges.GroupBy(static badge => badge.buttonId).Select(CountOf).OfType<string>()];
        if (index < marks.Count)
            marks[index].OrNull()?.SetActive(counts.Length > 0);
        if (index < labels.Count && labels[index] is { } label)
            label.Text = Sum(counts);
        if (index >= holders.Count || holders[index] is not { } holder)
            return;
        List<Balloon.BalloonInfo> balloons =
        [
            .. badges
                .Select(BadgeManager.CreateBalloonInfo)
                .OfType<Balloon.BalloonInfo>()
                .Select(balloon =>
                    is_shop && balloon.BalloonType == Balloon.BalloonType.Normal
                        ? balloon with
                        {
                            BalloonType = Balloon.BalloonType.Shop,
                        }
                        : balloon
                ),
        ];
        holder.GameObject.SetActive(balloons.Count > 0);
        if (balloons.Count == 0)
            return;
        // The search includes inactive children, so a hidden balloon is reused instead of a second
        // one being created beside it.
        if (holder.GetComponentInChildren<Balloon>(true) is { } shown)
            shown.ChangeInfo(balloons);
        else
            Balloon.Instantiate(new Balloon.Arg(balloons, holder));
    }

    /// <summary>What stands on a key: nothing at all, a mark without a number, or its most important count.</summary>
    private static string? CountOf(IEnumerable<Badge> badges)
    {
        // The first active badge decides, even with an empty text; null is kept for no mark at
        // all.
        foreach (Badge badge in badges)
            if (BadgeManager.CheckBadgeFlagActive(badge, out string text))
                return text;
        return null;
    }

    private static string Sum(string[] counts)
    {
        // "99+" can't be parsed and adds 0, so it needs its own test below. "60" and "40" make 100
        // and give "99+", an empty text and "3" give "3", and an empty text alone gives "!".
        int sum = counts.Sum(static count => int.TryParse(count, out int number) ? number : 0);
        return counts.Contains(BadgeManager.TextOptionOver99) || sum > 99 ? BadgeManager.TextOptionOver99
            : sum > 0 ? sum.ToString()
            : "!";
    }
}
