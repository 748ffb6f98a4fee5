/*
 * Draws the challenge page and its rewards from the synchronized challenge data. Selecting the
 * page only resets its state and hides it; OnUpdate then polls the data and calls UpdateView when
 * the number of stations differs from the one last drawn. A count of -1 forces the next draw,
 * which is how selection and Refresh ask for one. UpdateView reuses its plates and its reward list
 * from draw to draw. UgcChallengeRewardList shows counts, acquired marks and icons for whatever
 * challenge it is given.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The challenge's page among the lists of stations: which stations to visit, and what that brings.</summary>
public sealed class UgcChallengeList : Component
{
    [SceneData]
    private UgcStationDataStock m_station_data_stock = null!;

    [SceneData]
    private UgcStationDataListChallenge m_station_data_list_challenge = null!;

    [SceneData]
    private GameObject m_page = null!;

    [SceneData]
    private RectTransform m_reward_list_parent = null!;

    [SceneData]
    private ButtonEx m_change_station_button = null!;

    [SceneData]
    private Label m_change_station_remaining_text = null!;

    [SceneData]
    private RectTransform m_station_list_parent = null!;
    private readonly List<UgcStationPlate> m_plates = [];
    private UgcChallengeRewardList? m_reward_list;
    private bool m_is_selected;
    /// <summary>
    /// The number of stations last drawn, or -1 when nothing has been drawn since the page was
    /// selected or refreshed. OnUpdate compares against it, so setting -1 is the way to force a
    /// redraw.
    /// </summary>
    private int m_station_info_count = -1;

    private UgcChallenge? Challenge => m_station_data_list_challenge.UgcChallenge;

    /// <summary>
    /// Both kinds of reward must have reached their maximum exactly; a missing challenge is not
    /// complete.
    /// </summary>
    internal static bool IsComplete(UgcChallenge? challenge) =>
        challenge is not null
        && challenge.completeRewardCount == challenge.maxCompleteRewardCount
        && challenge.winRewardCount == challenge.maxWinRewardCount;

    /// <summary>The page is the one that is seen.</summary>
    public bool IsSelected
    {
        get => m_is_selected;
        // Setting the same value again changes nothing, so a page already drawn is not hidden.
        set
        {
            if (m_is_selected == value)
                return;
            m_is_selected = value;
            m_station_info_count = -1;
            ScrollToTop();
            // Hidden when selected as well as when left: old contents must not be seen until
            // UpdateView switches the page on again.
            m_page.SetActive(false);
        }
    }

    private void ScrollToTop()
    {
        // (0, 1) is the upper end of the list. Without a ScrollView above the parent nothing
        // happens.
        if (m_station_list_parent.GameObject.GetComponentInParent<ScrollView>() is { } list)
            list.NormalizedPosition = System.Numerics.Vector2.UnitY;
    }

    protected override void OnUpdate()
    {
        if (!m_is_selected || !m_station_data_list_challenge.IsSynchronized() || Challenge is null)
            return;
        // While loading, the count is taken as 0, so a page still hidden is drawn once with its
        // rewards and no stations. The arrival of, say, 5 stations then differs from 0 and draws
        // again.
        bool is_coming = m_station_data_list_challenge.IsInProgress();
        int count = is_coming ? 0 : m_station_data_list_challenge.CurrentInfoCount;
        if (count == m_station_info_count || is_coming && m_page.ActiveSelf) // what stands there stays until the new stations have come
            return;
        // Only a forced draw scrolls up. A change from 10 to 20 stations leaves the player's
        // position in the list alone.
        if (m_station_info_count < 0) // other stations than before
            ScrollToTop();
        // Must be set before UpdateView, which reads it to build the lines and to show the button.
        m_station_info_count = count;
        UpdateView(Challenge);
    }

    private void UpdateView(UgcChallenge challenge)
    {
        // The reward list is made at the first draw and reused. If it could not be made, the next
        // draw tries again.
        m_page.SetActive(true);
        (m_reward_list ??= UgcChallengeRewardList.Instantiate(m_reward_list_parent))?.SetUp(
            challenge,
            is_completed_challenge_on_this_station: false
        );
        bool is_complete = IsComplete(challenge);
        // Hidden when there is nothing to exchange or the challenge is complete; with no resets
        // left it stays visible but cannot be pressed.
        m_change_station_button.GameObject.SetActive(m_station_info_count > 0 && !is_complete);
        m_change_station_button.IsInteractable = challenge.restResetCount > 0;
        m_change_station_remaining_text.Text = $"{challenge.restResetCount}";

        // The first case that fits wins: one plate for a complete challenge, then the stations,
        // then nothing while loading, then the plate for an empty list. OfType drops the nulls
        // that LineOf gives, so there can be fewer lines than stations counted.
        List<UgcStationPlate.Arg> lines =
            is_complete ? [UgcStationPlate.Arg.ChallengeCompletedArg]
            : m_station_info_count > 0 ? [.. Enumerable.Range(0, m_station_info_count).Select(LineOf).OfType<UgcStationPlate.Arg>()]
            : m_station_data_list_challenge.IsInProgress() ? []
            : [UgcStationPlate.Arg.EmptyArg];
        // Runs over the longer of the two lists. With 2 lines and 5 plates, two plates are
        // refilled and three hidden; with 5 lines and 2 plates, two are refilled and three made.
        for (int i = 0; i < Math.Max(lines.Count, m_plates.Count); i++)
        {
            // Reached only when there are more lines than plates, so lines[i] exists here.
            if (i == m_plates.Count)
                m_plates.Add(UgcStationPlate.Instantiate(lines[i] with { Parent = m_station_list_parent })!);
            else if (i < lines.Count)
                m_plates[i].ChangeInfo(lines[i]);
            m_plates[i].GameObject.SetActive(i < lines.Count);
        }
    }

    /// <summary>
    /// Null when the data has no station at this index. Without the station list's facade the plate
    /// falls back to the simple display.
    /// </summary>
    private UgcStationPlate.Arg? LineOf(int index) =>
        m_station_data_list_challenge[index] is { } station
            ? new UgcStationPlate.Arg(
                station,
                UgcStationList.GetFacade()?.SelectDispType ?? UgcStationPlate.DispType.SimpleInfo,
                OnCreate: null,
                onSelected,
                OnTransfer: null,
                m_station_data_list_challenge.IsChallengeCompleted(index)
            )
            : null;

    private static void onSelected(UgcS3Symbol station) => UgcStationList.GetFacade()?.OpenStation(station);

    public void OnClickedButtonHelp() =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, URLList.Destination.VelkrMapChallengeFromOwner);

    /// <summary>Other stations, as often as the player may.</summary>
    public void OnRefreshStationList() =>
        MenuUtility.InstantiateMessageBoxYesNo(
            TextTable.GetText("TEXT_ID_UGC_CHALLENGE_LIST_REFRESH_DIALOG", Challenge?.restResetCount ?? 0),
            yes =>
            {
                // Refresh is handed over as a callback, so the lists are not marked dirty before
                // the reset has called back.
                if (yes)
                    UgcStationDataListChallenge.ResetChallengeStationList(Refresh);
            }
        );

    private void Refresh()
    {
        m_station_data_list_challenge.SetDirty();
        m_station_data_list_challenge.Synchronize();
        // The home data is marked as outdated in any case, but asked for at once only if the main
        // station scene is in the stock.
        m_station_data_stock.Home.SetDirty();
        if (SceneStock.Contains(SceneID.UgcStationMain))
            m_station_data_stock.Home.Synchronize();
        // The new list may have as many stations as the old one; without -1 the equal count would
        // keep OnUpdate from drawing it.
        m_station_info_count = -1;
    }
}

/// <summary>What the challenge brings, and what of it the player has.</summary>
public sealed class UgcChallengeRewardList : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcCHallengeItemList";
    private const int REWARD_TYPE_COMPLETE = 1,
        REWARD_TYPE_WIN = 2;

    [SceneData]
    private Label m_completed_reward_count = null!;

    [SceneData]
    private GameObject[] m_completed_reward_acquired_display = [];

    [SceneData]
    private GameObject m_completed_reward_aquired_on_this_station_display = null!;

    [SceneData]
    private GameObject m_won_reward_acquired_display = null!;

    [SceneData]
    private IconParts[] m_completed_reward_icon = [];

    [SceneData]
    private IconParts m_won_reward_icon = null!;

    public static UgcChallengeRewardList? Instantiate(Transform parent) => Widget.Make<UgcChallengeRewardList>(TEMPLATE_PATH, parent);

    /// <summary>
    /// Without a challenge the display stays as it was.
    /// </summary>
    public void SetUp(UgcChallenge? challenge_info, bool is_completed_challenge_on_this_station)
    {
        if (challenge_info is not { } challenge)
            return;
        m_completed_reward_count.Text = $"{challenge.completeRewardCount}/{challenge.maxCompleteRewardCount}";
        // A challenge completed on this station gives up the first mark to the separate display
        // below. With 2 rewards and the flag set, mark 0 is off and mark 1 is on; without the flag
        // both are on.
        for (int i = 0; i < m_completed_reward_acquired_display.Length; i++)
            m_completed_reward_acquired_display[i]
                .SetActive(i < challenge.completeRewardCount && !(i == 0 && is_completed_challenge_on_this_station));
        m_completed_reward_aquired_on_this_station_display.SetActive(
            challenge.completeRewardCount > 0 && is_completed_challenge_on_this_station
        );
        m_won_reward_acquired_display.SetActive(challenge.winRewardCount >= 1);
        foreach (IconParts icon in m_completed_reward_icon)
            Show(icon, challenge, REWARD_TYPE_COMPLETE);
        Show(m_won_reward_icon, challenge, REWARD_TYPE_WIN);
    }

    private static void Show(IconParts icon, UgcChallenge challenge, int reward_type)
    {
        // The first reward of the type is taken, so all the icons for completion show the same
        // item. If there is none, the icon is hidden.
        UgcChallengeRewardItem? reward = challenge.rewardItemList.Find(item => item.rewardType == reward_type);
        icon.GameObject.SetActive(reward is not null);
        if (reward is not null)
            MenuUtility.SetupIcon(
                icon,
                MenuUtility.ItemIconType.Text,
                instance_id: 0,
                reward.itemId,
                reward.rarity,
                pit: -1,
                MenuUtility.CountText(reward.quantity)
            );
    }
}
