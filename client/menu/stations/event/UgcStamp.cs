/*
 * Builds a stamp card out of places and plays the stamp that the player has not yet seen.
 * UgcStampGroup.Create splits the card into rows and makes one UgcStamp for each place, telling it
 * whether it is achieved and whether its effect has been played. A stamp still to be played is
 * hidden until StartAchievedEffect is called, which also opens the reward list if the card's last
 * place was the one stamped. Create must therefore come first, and the caller starts the effect
 * when the card is in view.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A place on a stamp card, with or without its stamp.</summary>
public sealed class UgcStamp : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcStamp",
        On = "Ugc_Stanp_On";
    /// <summary>
    /// The colours run from 0 to 4 and are used as image indices in m_stamp, which needs an image
    /// for each.
    /// </summary>
    private const int COLOR_COUNT = 5;
    private const float UNDER_STAMP = 0.3f;

    public record struct Arg
    {
        public bool IsAchieved { get; init; }

        /// <summary>The card can be stamped now.</summary>
        public bool IsEnabled { get; init; }
        public string StationName { get; init; }
        public long AchievedDate { get; init; }

        /// <summary>On the card's last place.</summary>
        public SimpleItem? RewardItem { get; init; }
        public int StampColorId { get; init; }
        public bool IsEffectPlayed { get; init; }
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private UIImageContainer m_stamp = null!;

    [SceneData]
    private GameObject m_closed = null!;

    [SceneData]
    private GameObject m_reward_object = null!;

    [SceneData]
    private IconParts m_reward_item = null!;

    [SceneData]
    private Label m_station_name_text = null!;

    [SceneData]
    private Label m_achieved_date_text = null!;

    /// <summary>The stamp comes down before the player's eyes.</summary>
    public bool IsPlayEffect { get; private set; }

    /// <summary>
    /// A station keeps its colour throughout a campaign, and the next campaign id shifts it by one.
    /// Station 1234 in campaign 3 gives 1237 % 5 = 2.
    /// </summary>
    public static int ColorOf(long station_id, int campain_id) => (int)((station_id + campain_id) % COLOR_COUNT);

    public static UgcStamp? Instantiate(Arg arg, Transform parent)
    {
        UgcStamp? made = Widget.Make<UgcStamp>(TEMPLATE_PATH, parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        // Set here alone and not cleared after the effect, so LatestPlace finds the stamp both
        // before and after it has come down.
        IsPlayEffect = arg is { IsAchieved: true, IsEffectPlayed: false };
        m_stamp.Index = arg.StampColorId;
        // An achieved stamp whose effect is still due stays hidden; playEffectAt switches it on.
        m_stamp.GameObject.SetActive(arg is { IsAchieved: true, IsEffectPlayed: true });
        // A place with a reward is not covered even if the card cannot be stamped yet, so the
        // reward can be seen beforehand.
        m_closed.SetActive(!arg.IsEnabled && arg.RewardItem is null);
        m_reward_object.SetActive(arg.RewardItem is not null);
        // If the effect is still due, the reward keeps its full strength until the stamp lands on
        // it.
        if (arg.IsEffectPlayed)
            Fade();
        if (arg.RewardItem is { } reward)
            MenuUtility.SetupIcon(
                m_reward_item,
                MenuUtility.ItemIconType.Text,
                instance_id: 0,
                reward.itemId,
                reward.rarity,
                pit: -1,
                reward.quantity >= 2 ? MenuUtility.CountText(reward.quantity) : ""
            );
        m_station_name_text.Text = arg.StationName;
        m_achieved_date_text.Text = arg.IsAchieved ? MenuUtility.GetTextDay(arg.AchievedDate) : "";
    }

    /// <summary>Under its stamp the reward is pale.</summary>
    private void Fade() => m_reward_object.GetOrAddComponent<CanvasGroup>().Alpha = UNDER_STAMP;

    public void PlayEffectAfter(float seconds) => StartRoutine(playEffectAt(seconds));

    private IEnumerator playEffectAt(float seconds)
    {
        yield return new WaitSeconds(seconds);
        // The steps belong to one moment, after the wait: the reward pales, the stamp that Show
        // left hidden is switched on, and then animation and sound start.
        Fade();
        m_stamp.GameObject.SetActive(true);
        m_animator.Play(On);
        SoundUtility.PlayMenuSE(OutGame_SE.UGC_Stamp);
    }
}

/// <summary>The places of one card, in rows.</summary>
public sealed class UgcStampGroup : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcStampGroup",
        ROW_PATH = "Menu/Ugc/UgcStampRow";
    private const float m_achieved_animation_interval = 0.6f;
    /// <summary>
    /// In the order of the places, as Initialize adds them. LatestPlace divides an index by Count -
    /// 1: index 3 of 10 stamps gives 3 / 9, about 0.33. It does so only for an index above 0, which
    /// means at least two stamps and no division by zero.
    /// </summary>
    private readonly List<UgcStamp> m_stamps = [];

    /// <summary>How many places each row has.</summary>
    public static List<int> RowsOf(int count)
    {
        // Up to 4 places stand in twos, 5 or 6 in threes, and more in turns of 3 and 4; the last
        // row takes what is left. So 4 gives 2, 2; 5 gives 3, 2; 8 gives 3, 4, 1; and 10 gives 3,
        // 4, 3. A count of 0 gives no rows.
        List<int> rows = [];
        for (int left = count; left > 0; left -= rows[^1])
        {
            int width =
                count > 6
                    ? rows.Count % 2 == 0
                        ? 3
                        : 4
                    : count > 4
                        ? 3
                        : 2;
            rows.Add(Math.Min(width, left));
        }
        return rows;
    }

    public static UgcStampGroup? Create(int campain_id, StampCard card, List<int>? stamped_ids, bool is_enabled_sheet, Transform parent)
    {
        UgcStampGroup? made = Widget.Make<UgcStampGroup>(TEMPLATE_PATH, parent);
        made?.Initialize(campain_id, card, stamped_ids, is_enabled_sheet);
        return made;
    }

    private void Initialize(int campain_id, StampCard card, List<int>? stamped_ids, bool is_enabled)
    {
        // Counts on across the rows, since it is the index into the achieved stamps as well as the
        // number of the place.
        int place = 0;
        foreach (int width in RowsOf(card.clearCount))
        {
            // If a row cannot be made, the card ends with the places made so far.
            if (Widget.Make<RowLayout>(ROW_PATH, Transform) is not { } row)
                return;
            for (int i = 0; i < width; i++, place++)
            {
                // Places past the achieved stamps get null and stay empty. Of the achieved ones,
                // only the newest can still be due: with 3 stamps, places 0 and 1 count as played,
                // and place 2 does unless neither its own flag nor stamped_ids says so. A null
                // stamped_ids counts as an empty list.
                StampData? stamp = card.achievedStampList.ElementAtOrDefault(place);
                if (
                    UgcStamp.Instantiate(
                        new UgcStamp.Arg
                        {
                            IsAchieved = stamp is not null,
                            IsEnabled = is_enabled,
                            StationName = stamp?.achievedStationName ?? "",
                            AchievedDate = stamp?.achievedTIme ?? 0,
                            RewardItem = place + 1 == card.clearCount ? card.reward : null,
                            StampColorId = stamp is null ? 0 : UgcStamp.ColorOf(stamp.achievedStationId, campain_id),
                            IsEffectPlayed =
                                stamp is not null
                                && (
                                    place + 1 < card.achievedStampList.Count
                                    || stamp.isEffectPlay
                                    || stamped_ids?.Contains(stamp.stampNum) == true
                                ),
                        },
                        row.Transform
                    ) is
                    { } made
                )
                    m_stamps.Add(made);
            }
        }
    }

    /// <summary>New stamps come down one after the other; a full card then gives its reward.</summary>
    /// <param name="page">Tells of the reward, also when another card or page has taken this one's place meanwhile.</param>
    public bool StartAchievedEffect(Component page, List<SimpleItem> reward, Action on_reward_acquired)
    {
        // Grows by one interval per stamp played: a single stamp starts at 0 and leaves 0.6. The
        // sum is both the delay before the reward and, being above 0, the sign that something was
        // played.
        float wait = 0;
        foreach (UgcStamp stamp in m_stamps.Where(static stamp => stamp.IsPlayEffect))
        {
            stamp.PlayEffectAfter(wait);
            wait += m_achieved_animation_interval;
        }
        // The last place being stamped just now means that the card has become full. A card filled
        // earlier does not give its reward list again.
        if (m_stamps.LastOrDefault()?.IsPlayEffect == true)
            page.StartRoutine(Reward());
        return wait > 0;

        IEnumerator Reward()
        {
            // Reads the final sum, as the routine is started after the loop; the last stamp thus
            // has one interval to itself before the list opens.
            yield return new WaitSeconds(wait);
            // If the list cannot be made, nobody could close it, so the callback is called
            // directly and the caller's flow goes on.
            if (
                MenuUtility.InstantiateRewardList(
                    reward,
                    on_reward_acquired,
                    SelectDialog.DialogType.Reward,
                    title: "TEXT_ID_UI_REWARD_STAMPS"
                )
                is null
            )
                on_reward_acquired();
        }
    }

    /// <summary>Where in the card the newest stamp comes down: 0 at the top, 1 at the bottom.</summary>
    public float LatestPlace =>
        m_stamps.FindIndex(static stamp => stamp.IsPlayEffect) is > 0 and var index ? (float)index / (m_stamps.Count - 1) : 0;
}
