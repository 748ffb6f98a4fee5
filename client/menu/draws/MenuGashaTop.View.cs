/*
 * Draws the row of campaign logos and what belongs to the campaign in front: background, end date,
 * personal time limit and the currency it costs. A flick or an arrow goes through MoveBanner,
 * which slides the plates with MoveAll, shifts m_select_lottery_index and has ChangeCampaign
 * rebuild the view. m_flag_move is set for that whole way and keeps a second move from starting.
 * OnUpdate counts down the personal limit that ShowOwnLimit has stored, and OnNewHour asks for the
 * campaigns again and redraws as little as it can.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Campaigns as a row of logos; background, end and currency of the one in front.
public sealed partial class MenuGashaTop
{
    /// <summary>Frames that a row takes to move on by one.</summary>
    private const int MoveFrame = 3;
    /// <summary>
    /// More than 48 whole hours left is calm, 25 to 48 is soon, 24 or less is urgent; ShowHours
    /// picks the animation by this.
    /// </summary>
    private const int HOURS_CALM = 48,
        HOURS_SOON = 24,
        SECONDS_AN_HOUR = 3600;

    [SceneData]
    private GameObject m_obj_possession_base = null!;

    [SceneData]
    private GameObject[] m_obj_possession = [];

    [SceneData]
    private TextTableText[] m_text_possession_title = [];

    [SceneData]
    private Image[] m_image_possession = [];

    [SceneData]
    private Label[] m_text_possession_count = [];

    [SceneData]
    private Image m_image_bg = null!;

    [SceneData]
    private MenuGashaNotificationDemoBg[] m_notification_demo_bg = [];

    /// <summary>
    /// The places from left to right. The middle one holds the chosen campaign, and the plates copy
    /// position and scale from here.
    /// </summary>
    [SceneData]
    private RectTransform[] m_obj_banner_pos_list = [];

    [SceneData]
    private ButtonEx[] m_button_banner_flick = [];

    [SceneData]
    private GameObject[] m_obj_banner_arrow = [];

    [SceneData]
    private GameObject m_obj_banner_select = null!;

    [SceneData]
    private Animator m_animator_logo = null!;

    [SceneData]
    private GameObject? m_obj_logo;

    [SceneData]
    private Image? m_image_logo;

    [SceneData]
    private GameObject m_obj_time = null!;

    [SceneData]
    private Label m_text_time = null!;

    [SceneData]
    private GameObject m_obj_limit_time = null!;

    [SceneData]
    private Animator m_animator_limit_time = null!;

    [SceneData]
    private Label[] m_text_limit_time = [];
    /// <summary>
    /// Plates are reused, not destroyed: updateViewBanner fills them from the front and hides the
    /// rest. MoveBanner relies on plate i standing at place i.
    /// </summary>
    private readonly List<MenuGashaBannerPlate> m_banner_plate_list = [];
    /// <summary>
    /// m_own_end is 0 when no personal limit runs, which stops the countdown in OnUpdate.
    /// m_hours_left is the number last written to the labels.
    /// </summary>
    private long m_own_end,
        m_hours_left;
    /// <summary>
    /// True from the start of a move until the new campaign has been built, not just while the
    /// plates slide.
    /// </summary>
    private bool m_flag_move;

    private void updateViewPossession(Lottery? campaign)
    {
        int shown = 0;
        bool is_star_coin = false;
        // Picks the one currency to show. Options without a price and those paid in MONEY_COIN do
        // not count.
        foreach (LotteryExecData? option in campaign?.execList ?? [])
        {
            if (option?.consumeItem is not { } price || price.itemId == MONEY_COIN)
                continue;
            // Among other items a ticket is taken only while nothing has been found, and a later
            // item that is no ticket replaces what was found. Ticket A, item B, ticket C thus
            // gives B.
            if (price.itemId is MONEY_STAR_COIN or MONEY_FREE_STAR_COIN)
                is_star_coin = true;
            else if (shown == 0 || !MenuUtility.CheckSubCategoryTicket(price.itemId))
                shown = price.itemId;
        }
        m_obj_possession_base.SetActive(is_star_coin || shown > 0);
        // Star coins win over another item when a campaign takes both.
        if (is_star_coin)
            ShowStarCoins(m_obj_possession, m_text_possession_title, m_image_possession, m_text_possession_count);
        else if (shown > 0)
        {
            // Star coins fill two slots, so the second must go when a single item follows them.
            for (int i = 1; i < m_obj_possession.Length; i++)
                m_obj_possession[i].SetActive(false);
            ShowPossession(
                slot: 0,
                "TEXT_ID_POSSESSION",
                shown,
                MenuUtility.GetConsumeItemCount(shown),
                m_obj_possession,
                m_text_possession_title,
                m_image_possession,
                m_text_possession_count
            );
        }
    }

    /// <summary>Star coins that were bought, and those that were earned.</summary>
    internal static void ShowStarCoins(GameObject[] slots, TextTableText[] titles, Image[] icons, Label[] counts)
    {
        ShowPossession(
            slot: 0,
            "TEXT_ID_PAID_COIN",
            MONEY_STAR_COIN,
            UserDataHolder.ItemListMoney.GetItemQuantity(MONEY_STAR_COIN),
            slots,
            titles,
            icons,
            counts
        );
        ShowPossession(
            1,
            "TEXT_ID_FREE_COIN",
            MONEY_FREE_STAR_COIN,
            UserDataHolder.ItemListMoney.GetItemQuantity(MONEY_FREE_STAR_COIN),
            slots,
            titles,
            icons,
            counts
        );
    }

    private static void ShowPossession(
        int slot,
        string title,
        int item_id,
        int count,
        GameObject[] slots,
        TextTableText[] titles,
        Image[] icons,
        Label[] counts
    )
    {
        // The arrays come from different scenes' data and may differ in length, so the slot is
        // checked for each; a part that is missing is left out.
        slots.ElementAtOrDefault(slot)?.SetActive(true);
        if (slot < titles.Length)
            titles[slot].text = title;
        if (slot < icons.Length)
            MenuUtility.LoadConsumeIconSprite(icons[slot], item_id);
        if (slot < counts.Length)
            counts[slot].Text = count.ToCommaString();
    }

    /// <summary>
    /// lotteryStrength serves as an index into the moving backgrounds; a campaign without one there
    /// gets the still picture.
    /// </summary>
    private void updateViewBg(Lottery? campaign)
    {
        string name = campaign?.image ?? "";
        MenuGashaNotificationDemoBg? moving = campaign is null ? null : m_notification_demo_bg.ElementAtOrDefault(campaign.lotteryStrength);
        // The others are switched off in the callback and not before, so the old background stays
        // in view until ChangeInfo calls back.
        if (moving.IsAlive())
            moving.ChangeInfo(name, () =>
            {
                m_image_bg.OrNull()?.GameObject.SetActive(false);
                foreach (MenuGashaNotificationDemoBg other in m_notification_demo_bg)
                    other.GameObject.SetActive(other == moving);
            });
        else
            MenuUtility.LoadGashaCreativeSprite(m_image_bg, name, _ =>
            {
                foreach (MenuGashaNotificationDemoBg other in m_notification_demo_bg)
                    other.GameObject.SetActive(false);
            });
    }

    private void updateViewBanner()
    {
        // Five places give middle 2. A single campaign uses the middle place alone, since the ring
        // would otherwise repeat it in all of them.
        int middle = (m_obj_banner_pos_list.Length - 1) / 2,
            used = 0;
        for (int i = CampaignCount < 2 ? middle : 0; i < (CampaignCount < 2 ? middle + 1 : m_obj_banner_pos_list.Length); i++)
        {
            // Places count from the chosen campaign, and the ring fills what is left: 3 campaigns
            // in 5 places with index 0 chosen give 1, 2, 0, 1, 2.
            int index = i - middle + m_select_lottery_index;
            if (CampaignAt(index) is not { } campaign)
                continue;
            RectTransform place = m_obj_banner_pos_list[i];
            long end = i != middle && campaign.periodDisplayFlag != 0 ? campaign.endTime : 0; // the one in front has its date below
            // A plate from an earlier call is given new contents first; a new one is made when
            // those have run out.
            if (used < m_banner_plate_list.Count)
                m_banner_plate_list[used].ChangeItem(LogoAt(index), end, place.LocalPosition, place.LocalScale);
            else if (
                MenuGashaBannerPlate.Instantiate(
                    new MenuGashaBannerPlate.Arg(LogoAt(index), end, place.LocalPosition, place.LocalScale, place.Parent as RectTransform)
                ) is
                { } made
            )
                m_banner_plate_list.Add(made);
            m_banner_plate_list[used++].GameObject.SetActive(true);
        }
        // Plates left over from a longer row are hidden, and stay in the list for later.
        for (int i = used; i < m_banner_plate_list.Count; i++)
            m_banner_plate_list[i].GameObject.SetActive(false);
        SetMovable(m_obj_banner_arrow, m_button_banner_flick, CampaignCount > 1);
        m_obj_banner_select.SetActive(CampaignCount > 0);
    }

    private static void SetMovable(GameObject[] arrows, ButtonEx[] areas, bool is_movable)
    {
        foreach (GameObject arrow in arrows)
            arrow.SetActive(is_movable);
        foreach (ButtonEx area in areas)
        {
            area.IsEnableFlick = is_movable;
            area.IsInteractable = is_movable;
        }
    }

    /// <summary>
    /// is_changed is true when a campaign comes to the front, false when the same one is just drawn
    /// again; then the logo animation is not replayed.
    /// </summary>
    private void updateViewLogo(bool is_changed)
    {
        Lottery? campaign = Selected;
        bool has_end = campaign is { periodDisplayFlag: 1 };
        m_obj_time.SetActive(has_end);
        m_text_time.Text = has_end ? CampaignPlate.UntilText(campaign!.endTime) : "";
        // The strongest campaigns with featured items keep their logo hidden at first and skip its
        // animation here.
        bool waits_for_demo = is_changed && campaign is { lotteryStrength: STRONGEST, pickupItemList.Count: > 0 };
        m_obj_logo.OrNull()?.SetActive(!waits_for_demo);
        if (!waits_for_demo && is_changed)
            m_animator_logo.Play("GashaLogo_out");
        if (m_image_logo.IsAlive())
        {
            // Without a logo the object is hidden, so the old sprite that is still set does not
            // show.
            if (LogoAt(m_select_lottery_index) is { } logo)
                m_image_logo.Sprite = logo;
            m_image_logo.GameObject.SetActive(LogoAt(m_select_lottery_index) is not null);
        }
        ShowOwnLimit(campaign);
    }

    /// <summary>Some campaigns are open for a player's own time only. Nobody needs to hurry when he has drawn all that there is.</summary>
    private void ShowOwnLimit(Lottery? campaign)
    {
        const int own_time = Protocol.Definitions.UserFlag.USER_CREATED_WITHIN_3;
        // An option counts as open when it has no limit type or some draws left; one such option
        // is enough.
        bool has_draws = campaign?.execList.Exists(static option => option.execLimitType == 0 || option.execLimit > 0) == true;
        UserFlag? flag =
            has_draws && campaign!.userFlag == own_time && UserDataHolder.UserInfo.HasUserFlag(own_time)
                ? UserDataHolder.UserInfo.GetUserFlag(own_time)
                : null;
        m_obj_limit_time.SetActive(flag is not null);
        // With no flag this becomes 0 and OnUpdate stops counting.
        m_own_end = flag?.expiredAt ?? 0;
        // No number of hours left equals this, so the next OnUpdate writes the labels even if the
        // count is the same as before.
        m_hours_left = -1;
    }

    protected override void OnUpdate()
    {
        // Whole hours, rounded down: 7199 seconds give 1, 7200 give 2. Labels and animation are
        // touched when that number changes, not every frame.
        if (m_own_end > 0 && MenuUtility.GetLeftLimitSecond(m_own_end) / SECONDS_AN_HOUR is var hours && hours != m_hours_left)
            ShowHours(m_hours_left = hours);
    }

    /// <summary>
    /// A sliding row counts as unrest, on top of what the base class asks for.
    /// </summary>
    private protected override bool IsAtRest => base.IsAtRest && !m_flag_move;

    /// <summary>Free draws come back and campaigns change on the hour, also for who waits here. While the one in front stands, the player
    /// goes on looking at the same part and the same step of it.</summary>
    protected override void OnNewHour()
    {
        // Taken before the request, because the answer replaces the list that Selected reads from.
        Lottery? seen = Selected;
        // FindCampaign looks for this id in the new list, where the campaign may stand at another
        // index.
        m_manager!.SelectCampaignId = seen?.campaignId ?? 0;
        Fetch(AskForCampaigns, () =>
        {
            FindCampaign();
            // If the campaign has gone, FindCampaign falls back on index 0 and the ids differ. A
            // new step or other featured items, compared in order, also call for the full Setup.
            if (
                seen is null
                || Selected is not { } now
                || now.campaignId != seen.campaignId
                || now.currentStepCount != seen.currentStepCount
                || !FeaturedOf(now).Select(static item => item.itemId).SequenceEqual(FeaturedOf(seen).Select(static item => item.itemId))
            )
            {
                Setup();
                return;
            }
            // The same campaign still stands: badge, buttons, currency and row are renewed, while
            // updateViewPickup is left out so that the featured part does not start again.
            RefreshFreeBadge();
            updateViewButton();
            updateViewPossession(now);
            updateViewBanner();
        });
    }

    private void ShowHours(long hours)
    {
        foreach (Label label in m_text_limit_time)
            label.Text = hours.ToString();
        // Play is handed over as a callback, as the object may have been switched on just now. 30
        // hours, for example, play light1.
        MenuUtility.WaitActiveObject(
            m_animator_limit_time.GameObject,
            () =>
                m_animator_limit_time!.Play(
                    hours > HOURS_CALM ? "GashaLogo_Time_light0"
                    : hours > HOURS_SOON ? "GashaLogo_Time_light1"
                    : "GashaLogo_Time_light2"
                ),
            wait_count: 10
        );
    }

    // Moving on by one: a finger's way, or the arrows.

    public void OnClickedButtonChangeLogoR() => MoveBanner(1);

    public void OnClickedButtonChangeLogoL() => MoveBanner(-1);

    public void OnFlickBanner(Vector2 way) => Flick(way, MoveBanner);

    public void OnFlickPickup(Vector2 way) => Flick(way, MovePickup);

    public void OnFlickStepupButton(Vector2 way) => Flick(way, MoveStepup);

    private static void Flick(Vector2 way, Action<int> move)
    {
        // Mostly sideways flicks count, steep ones are dropped. (30, -10) passes with 100 <= 900
        // and, going right, brings the campaign before: step -1.
        if (way.Y * way.Y <= way.X * way.X)
            move(way.X > 0 ? -1 : 1);
    }

    /// <summary>
    /// Does nothing during a move, so that quick flicks cannot shift the index twice for one slide.
    /// </summary>
    private void MoveBanner(int step)
    {
        if (m_manager is null || m_flag_move || CampaignCount == 0)
            return;
        m_flag_move = true;
        m_obj_banner_select.SetActive(false);
        // With step 1 plate 1 goes to place 0, while plate 0 finds no place at -1; MoveAll drops
        // such pairs and the plate stays where it is.
        MoveAll(m_banner_plate_list.Select((plate, i) => (plate.RectTransform, m_obj_banner_pos_list.ElementAtOrDefault(i - step))), () =>
        {
            HidePickupImages();
            // The index changes after the slide. updateViewBanner then puts the plates back on
            // their own places with logos shifted by one, so the jump back cannot be seen.
            m_select_lottery_index = RingIndex(m_select_lottery_index + step);
            ChangeCampaign();
            m_flag_move = false;
        });
    }

    /// <summary>
    /// The old campaign's featured part is stopped and its buttons reset before updateView builds
    /// the new one on the same objects.
    /// </summary>
    private void ChangeCampaign()
    {
        StopPickup();
        ResetButtons();
        updateView(true);
    }

    /// <summary>Calls back when the last has arrived; at once when none moves.</summary>
    private void MoveAll(IEnumerable<(RectTransform? Moved, RectTransform? Place)> moves, Action on_finished)
    {
        (RectTransform Moved, RectTransform Place)[] ways =
        [
            .. moves.Where(static move => move.Moved != null && move.Place != null).Select(static move => (move.Moved!, move.Place!)),
        ];
        if (ways.Length == 0)
            on_finished();
        else
            StartRoutine(Move());

        // Starting points are read once, so the steps are even: 1/3, 2/3 and 3/3 of the way, the
        // last exactly on the place.
        IEnumerator Move()
        {
            (Vector3 Position, Vector3 Scale)[] starts = [.. ways.Select(static way => (way.Moved.LocalPosition, way.Moved.LocalScale))];
            for (int frame = 1; frame <= MoveFrame; frame++)
            {
                for (int i = 0; i < ways.Length; i++)
                {
                    ways[i].Moved.LocalPosition = Vector3.Lerp(starts[i].Position, ways[i].Place.LocalPosition, (float)frame / MoveFrame);
                    ways[i].Moved.LocalScale = Vector3.Lerp(starts[i].Scale, ways[i].Place.LocalScale, (float)frame / MoveFrame);
                }
                // No wait after the last frame: on_finished runs in the same frame in which the
                // plates arrive.
                if (frame < MoveFrame)
                    yield return null;
            }
            on_finished();
        }
    }
}
