/*
 * Fills the stamp rally's page when it is selected and takes it down when it isn't. Setting
 * IsSelected starts onSelected, which waits for the rally's answer, writes its theme and progress
 * and sets up the choice of cards. createStampGroup builds the stamps of the card at
 * m_sheet_index, at first and again when the card changes, and starts PlayNewStamps. That routine
 * records and plays what is new, and onRewardAcquired follows the effect with the reward of the
 * whole rally.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The stamp rally's page among the lists of stations.</summary>
public sealed class UgcStampRallyHome : Component
{
    private const string PLACES = "Assets/Data/Bundle/xxxxx/Menu/Talk";

    [SceneData]
    private UgcStampRallyHomeData m_external_data = null!;

    [SceneData]
    private UgcStationDataStock m_stock = null!;

    [SceneData]
    private UgcFooterController m_ugc_footer_controller = null!;

    [SceneData]
    private GameObject m_page = null!;

    [SceneData]
    private Label m_title_text = null!;

    [SceneData]
    private Label m_period_text = null!;

    [SceneData]
    private IconParts m_reward_icon_parts = null!;

    [SceneData]
    private GameObject m_reward_done = null!;

    [SceneData]
    private Label m_completed_rate_text = null!;

    [SceneData]
    private Label m_how_text = null!;

    [SceneData]
    private Image m_completed_rate_gauge = null!;

    [SceneData]
    private RectTransform m_side_select_parent = null!;

    [SceneData]
    private RectTransform m_parent = null!;

    [SceneData]
    private ScrollView m_stamp_scroll = null!;

    [SceneData]
    private Image m_background = null!;

    [SceneData]
    private GameObject m_sheet_number = null!;

    [SceneData]
    private Label m_sheet_number_text = null!;
    private SideSelect? m_side_select;
    private UgcStampGroup? m_stamp_group;
    /// <summary>
    /// The running PlayNewStamps. Clear and createStampGroup stop it, so that one card's wait
    /// doesn't go on against another card's group.
    /// </summary>
    private Routine? m_stamping;
    private bool m_is_selected;
    /// <summary>
    /// Counts from 0 into stampCardList; the page shows it plus 1.
    /// </summary>
    private int m_sheet_index;

    private StampRally? Rally => m_external_data.StampRally.HasBody ? m_external_data.StampRally.Body.stampRally : null;
    /// <summary>
    /// Asks for at least one card, so onSelected can index the list once this is true.
    /// </summary>
    public bool IsEnabled => m_is_selected && Rally is { stampCardList.Count: > 0 };

    /// <summary>The page is the one that is seen.</summary>
    public bool IsSelected
    {
        get => m_is_selected;
        set
        {
            // Setting the same value again must not start a second onSelected beside the first.
            if (m_is_selected == value)
                return;
            m_is_selected = value;
            if (value)
                StartRoutine(onSelected());
            else
                Clear();
        }
    }

    /// <summary>
    /// Stops PlayNewStamps first, since that routine reads m_stamp_group. onSelected begins with
    /// this too, so the page stays hidden while its data is on the way.
    /// </summary>
    private void Clear()
    {
        StopRoutine(m_stamping);
        m_page.SetActive(false);
        Destroy(m_side_select.OrNull()?.GameObject);
        Destroy(m_stamp_group.OrNull()?.GameObject);
        m_side_select = null;
        m_stamp_group = null;
    }

    private IEnumerator onSelected()
    {
        Clear();
        var needs = new Needs(null);
        needs.Table(m_external_data.StampRally);
        yield return needs.Wait();
        if (needs.HasFailed)
            yield break;
        // The player may have left the page during the wait, and a rally without cards has nothing
        // to show.
        if (!IsEnabled)
            yield break;
        StampRally rally = Rally!;
        m_external_data.ApplyAcquiredItemData();
        // Begins the result before a stamp is played; onRewardAcquired ends it.
        if (m_external_data.StampRally.Body.addItemList is { Count: > 0 } earned)
            Remember(rally, earned);
        // Has to be asked before createStampGroup: PlayNewStamps records stamps as seen, and
        // unseen stamps help to decide which card comes first.
        m_sheet_index = m_external_data.GetTopSheetIndex();
        m_page.SetActive(true);
        ShowTheme(rally);
        var cards = new SideSelect.Arg(
            title: "",
            m_sheet_index,
            rally.stampCardList.ConvertAll(static card => card.title),
            new_list: null,
            flag_auto_change_index: true,
            m_side_select_parent
        );
        cards.OnChanged.AddListener(index =>
        {
            m_sheet_index = index;
            createStampGroup(rally);
        });
        m_side_select = SideSelect.Instantiate(cards);
        createStampGroup(rally);
    }

    private void ShowTheme(StampRally rally)
    {
        m_title_text.Text = rally.campaignName;
        m_period_text.Text = MenuUtility.GetTextPeriod(rally.startTime, rally.endTime);
        m_background.GameObject.SetActive(false); // until its picture is there
        // Without a picture name the background stays off.
        if (rally.backImage.Length > 0)
            MenuUtility.LoadSprite(m_background, PLACES, file_path: "", rally.backImage, on_finished: null, is_optional: true);
        m_reward_icon_parts.GameObject.SetActive(rally.reward is not null);
        if (rally.reward is { } reward)
            MenuUtility.SetupIcon(
                m_reward_icon_parts,
                MenuUtility.ItemIconType.Text,
                instance_id: 0,
                reward.itemId,
                reward.rarity,
                pit: -1,
                reward.quantity >= 2 ? MenuUtility.CountText(reward.quantity) : ""
            );
        m_reward_done.SetActive(m_external_data.IsAcquiredCompletedReward());
        // The stamps of all cards together against the rally's total: 10 and 4 of 20 give 0.7,
        // told as 70%. A total of 0 gives 0 instead of a division by zero, and the clamp keeps the
        // gauge from passing 1.
        float rate =
            rally.totalStampCount == 0
                ? 0
                : Math.Clamp((float)rally.stampCardList.Sum(static card => card.achievedStampList.Count) / rally.totalStampCount, 0, 1);
        m_completed_rate_gauge.FillAmount = rate;
        m_completed_rate_text.Text = $"{(int)MathF.Round(rate * 100)}%";
        m_how_text.GameObject.SetActive(rate < 1);
    }

    private void createStampGroup(StampRally rally)
    {
        Destroy(m_stamp_group.OrNull()?.GameObject);
        m_sheet_number.SetActive(rally.totalStampCardCount >= 2);
        m_sheet_number_text.Text = $"{m_sheet_index + 1}";
        StampCard card = rally.stampCardList[m_sheet_index];
        // The group gets the ids seen so far, null if there are none, before PlayNewStamps adds
        // the new ones.
        m_stamp_group = UgcStampGroup.Create(
            rally.campaignId,
            card,
            m_external_data.GetStampedIds(rally.campaignId, card.stampCardId),
            m_external_data.IsEnabledSheet(m_sheet_index),
            m_parent
        );
        StopRoutine(m_stamping);
        m_stamping = StartRoutine(PlayNewStamps(rally, card));
    }

    /// <summary>The races since the last visit may have filled one card and begun the next.</summary>
    private IEnumerator PlayNewStamps(StampRally rally, StampCard card)
    {
        yield return null; // the rows have their places
        Animator? sheet = GameObject.GetComponentInParent<Animator>();
        // Without an Animator the comparison with null is false, so the picture alone is waited
        // for.
        while (StandingPicture.IsOverScreenNow || sheet.OrNull()?.GetState().NormalizedTime < 1)
            yield return null; // a stamp comes down before the player's eyes
        // Comes after the wait: who leaves the card earlier has seen nothing, and its stamps
        // remain new for the next time.
        card.achievedStampList.ForEach(stamp => m_external_data.RecordAsStamped(rally.campaignId, card.stampCardId, stamp.stampNum));
        // The first is the answer's own list, the second a copy from which an item can be taken
        // without changing the answer.
        List<SimpleItem> earned = m_external_data.StampRally.Body.addItemList,
            granted = [.. earned];
        // onRewardAcquired shows the rally's reward by itself, so one match in id, quantity and
        // rarity is left out here. A list of one item keeps it: items A and R become A when R is
        // the reward, but R alone stays R.
        if (
            granted.Count > 1
            && rally.reward is { } reward
            && granted.FindIndex(item => item.itemId == reward.itemId && item.quantity == reward.quantity && item.rarity == reward.rarity)
                is >= 0
                    and var own
        )
            granted.RemoveAt(own);
        // If no effect starts, the earned items stay in the answer and a later card can still tell
        // of them.
        if (m_stamp_group?.StartAchievedEffect(this, granted, () => onRewardAcquired(card)) != true)
            yield break;
        earned.Clear(); // told once, whatever card comes next
        m_external_data.StampRally.RecordStamped();
        m_ugc_footer_controller.UpdateView();
        // The scroll runs opposite to LatestPlace: a place of 0.25 gives 0.75.
        m_stamp_scroll.NormalizedPosition = new Vector2(0, 1 - m_stamp_group.LatestPlace);
    }

    /// <summary>The player has them already, and reads of them once the stamps have come down.</summary>
    private static void Remember(StampRally rally, List<SimpleItem> rewards) =>
        OpenResult.Begin("TEXT_ID_UI_REWARD_STAMPS", rally.campaignName, rewards);

    /// <summary>The last card brings the rally's own reward.</summary>
    /// <param name="card">The player may look at another one by now.</param>
    private void onRewardAcquired(StampCard card)
    {
        // Done before the early returns below, as is the end of the result, so both happen even if
        // the page is gone by now.
        m_stock.Home.SetDirty();
        OpenResult.End();
        if (Rally is not { reward: { } reward } rally)
            return;
        // Begins a second result for the reward of a full rally. This stands before the test for
        // IsDestroyed, so leaving the page early doesn't lose it.
        if (rally.achievedStampCount == rally.totalStampCount && !m_external_data.IsAcquiredCompletedReward())
            Remember(rally, [reward]);
        // Compares the card whose stamps were played, not the one in view, with the last of the
        // rally.
        if (IsDestroyed || card.stampCardId != rally.stampCardList.LastOrDefault()?.stampCardId)
            return;
        m_reward_done.SetActive(true);
        // The callback records the reward as acquired and ends the result begun above. From then
        // on IsAcquiredCompletedReward is true by the cache, without a new answer from the server.
        MenuUtility.InstantiateRewardList(
            [reward],
            () =>
            {
                m_external_data.RecordAsAcquiredCompletedReward();
                OpenResult.End();
            },
            SelectDialog.DialogType.Reward,
            message: TextTable.GetText("TEXT_ID_UGC_STAMPRALLY_REWARD_COMPLETED_DIALOG"),
            title: "TEXT_ID_UI_REWARD_STAMPS"
        );
    }
}
