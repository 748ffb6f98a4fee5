/*
 * Opens the screen for the draws and decides which campaign stands in front. Gather settles the
 * manager and lets AskForCampaigns fetch the list with its logos and featured pictures; Setup then
 * picks the campaign, draws the view and loads further pictures ahead. The manager's LotteryList
 * and m_select_lottery_index are the shared state, read through Selected, CampaignAt and LogoAt,
 * which treat the list as a ring. Execute sends a draw and, depending on the answer, goes on to
 * the movie, starts over with a new list or just refreshes.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;
using static Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>The draws: campaigns side by side, what the chosen one features, and the keys to draw.</summary>
[SceneBehaviour]
public sealed partial class MenuGashaTop : MenuScreen
{
    public sealed record Opening
    {
        public MenuGashaManager? Manager { get; init; }

        /// <summary>Which campaign stands in front; a manager that comes along remembers its own.</summary>
        public int CampaignId { get; init; }
    }

    [SceneData]
    private GameObject m_obj_button_info = null!;

    [SceneData]
    private GameObject m_obj_web_pickup = null!;

    [SceneData]
    private GameObject m_obj_web_rate = null!;

    private MenuGashaManager? m_manager;
    private int m_select_lottery_index;
    /// <summary>
    /// Replaced as a whole by AskForCampaigns; an entry is null as long as its picture has not
    /// come.
    /// </summary>
    private Sprite?[] m_sprite_logo_list = [];

    public static SceneRequest? ChangeScene(MenuGashaManager? manager, int campaign_id = 0) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.GashaTop, new Opening { Manager = manager, CampaignId = campaign_id });

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager;
        if (m_manager is null)
        {
            // CampaignId is used here alone: a manager that was handed over keeps its own
            // SelectCampaignId, even if the opening names another.
            m_manager = MenuGashaManager.GetInstance();
            if (opening.CampaignId > 0)
                m_manager.SelectCampaignId = opening.CampaignId;
        }
        m_manager.SceneObject = m_scene_object;
        needs.Table(UserDataHolder.ItemListConsumeItem);
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Gasha) { flag_esc_home = true });
        AskForCampaigns(needs);
    }

    /// <summary>
    /// Used by Gather on opening, and through Fetch by OnNewHour and after a refused draw.
    /// </summary>
    private void AskForCampaigns(Needs needs)
    {
        MenuGashaManager manager = m_manager!;
        // Until the lottery tutorial has been cleared, the tutorial's own list is asked for.
        needs.Answer(
            MenuTutorialManager.CheckClear(Definitions.Tutorial.LOTTERY) ? manager.RequestLotteryList : manager.RequestTutorialLotteryList
        );
        needs.Then(() =>
        {
            // Counts the pictures still to come: one a logo, plus one for each featured item in
            // the loop below. 3 campaigns with 2 items each make 9, and Until lets the screen go
            // on at 0.
            int loading = manager.LotteryList?.Count ?? 0;
            foreach (PickupItem item in manager.LotteryList?.SelectMany(FeaturedOf) ?? [])
            {
                // Raised before the load is asked for, so the count is right even if the callback
                // comes at once.
                loading++;
                MenuUtility.LoadIconSprite(image: null, item.itemId, IconSpriteType.Large, sprite =>
                {
                    m_sprite_featured[item.itemId] = sprite;
                    loading--;
                });
            }
            var logos = new Sprite?[manager.LotteryList?.Count ?? 0];
            for (int i = 0; i < logos.Length; i++)
            {
                // A for variable is shared by the closures made in its loop; without this copy a
                // late callback would use the final i, which lies past the end.
                int index = i;
                MenuUtility.LoadGashaCreativeSprite(image: null, manager.LotteryList![i].logoImageId, sprite =>
                {
                    // Writes to the array of this request, so a late answer from an earlier one
                    // cannot put its logo into the new list.
                    logos[index] = sprite;
                    loading--;
                });
            }
            m_sprite_logo_list = logos;
            needs.Until(() => loading <= 0);
        });
    }

    /// <summary>
    /// Also runs again after OnNewHour or a refused draw. SelectCampaign must come before
    /// updateView, which reads the index it sets, and the tutorial comes after, because it points
    /// at buttons of the finished view.
    /// </summary>
    protected override void Setup()
    {
        RefreshFreeBadge();
        SelectCampaign();
        updateView(true);
        FetchPictures();
        StartTutorial();
    }

    /// <summary>So that another campaign shows its own pictures at once, not for a moment those of the one before.</summary>
    private void FetchPictures()
    {
        foreach (Lottery campaign in m_manager!.LotteryList ?? [])
        {
            MenuUtility.LoadGashaCreativeSprite(image: null, campaign.image);
            // Character pictures are fetched for the strongest campaigns, the other kinds do
            // without.
            if (campaign.lotteryStrength == STRONGEST)
                MenuUtility.LoadCharacterSprite(image: null, campaign.characterImageId);
            foreach (LotteryExecData option in campaign.execList.Where(static option => option is not null))
                MenuGashaButton.FetchPictures(option, campaign.stepType != 0);
            foreach (PickupItem item in FeaturedOf(campaign))
            {
                int parts_id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.itemId);
                MenuUtility.LoadAttributeIconSprite(image: null, MenuUtility.GetItemAttribute(parts_id));
                MenuUtility.LoadGashaMachineCreativeSprite(image: null, parts_id, campaign.campaignId, MACHINE_PICTURE);
                if (MenuUtility.GetItemLotterySeriestId(item.itemId) is > 0 and var series)
                    MenuUtility.LoadCommonSprite(image: null, SeriesLogo(series));
            }
        }
    }

    /// <summary>The footer's word that a free draw waits goes when it has been used.</summary>
    private void RefreshFreeBadge()
    {
        // Nothing to do when the badge is not there or CheckFlagFree still holds; otherwise this
        // one badge is asked for again and the footer redrawn.
        var badges = Footer.BadgeManager.GetInstance();
        if (!badges.IsExist(FOOTER_LOTTERY, RULE_LOTTERY_CAN_FREE_ONCE_A_DAY_EXEC, 0) || m_manager!.CheckFlagFree())
            return;
        badges.RequestBadgeList(m_scene_object, [RULE_LOTTERY_CAN_FREE_ONCE_A_DAY_EXEC], _ => m_footer.OrNull()?.UpdateView());
    }

    private void StartTutorial()
    {
        if (MenuTutorialManager.GetActiveTutorialId() <= 0)
            return;
        // Turns the button the tutorial names into an object for the arrow: footer keys come from
        // the footer, the draw key from the first MenuGashaButton under m_obj_button_normal. Other
        // ids give null.
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
                MenuTutorialManager.InstantiateViewArrowObject(
                    button_id switch
                    {
                        FOOTER_HOME or FOOTER_RACE or FOOTER_MACHINE or FOOTER_SHOP => m_footer.OrNull()?.GetButtonObject(button_id),
                        FUNC_EXEC_LOTTERY => m_obj_button_normal
                            .OrNull()
                            ?.GetComponentInChildren<MenuGashaButton>()
                            ?.GetButtonObject(button_id),
                        _ => null,
                    },
                    arrow_position,
                    arrow_type
                )
        );
        MenuTutorialManager.ClearTutorial(null);
    }

    private void SelectCampaign()
    {
        FindCampaign();
        ResetPickupImages();
        ResetButtons();
    }

    private void FindCampaign()
    {
        // Drops campaigns without a usable option from the manager's own list. This has to come
        // first, as removing entries would shift an index found before.
        m_manager!.LotteryList?.RemoveAll(static lottery => lottery.execList?.Exists(static option => option is not null) != true);
        // FindIndex gives -1 for a campaign that has gone, and Max turns that into the first one.
        m_select_lottery_index = Math.Max(
            0,
            m_manager.SelectCampaignId > 0
                ? m_manager.LotteryList?.FindIndex(lottery => lottery.campaignId == m_manager.SelectCampaignId) ?? 0
                : 0
        );
    }

    private int CampaignCount => m_manager?.LotteryList?.Count ?? 0;

    /// <summary>The campaigns stand in a ring.</summary>
    private int RingIndex(int index) => CampaignCount == 0 ? -1 : (index % CampaignCount + CampaignCount) % CampaignCount;

    /// <summary>
    /// Indexes may run past both ends: with 3 campaigns -1 gives 2 and 4 gives 1. C#'s % keeps the
    /// minus sign, hence the second step in RingIndex. An empty list gives -1 and so null.
    /// </summary>
    private Lottery? CampaignAt(int index) => RingIndex(index) is >= 0 and int at ? m_manager!.LotteryList![at] : null;

    private Lottery? Selected => CampaignAt(m_select_lottery_index);

    private Sprite? LogoAt(int index) => RingIndex(index) is >= 0 and int at ? m_sprite_logo_list.ElementAtOrDefault(at) : null;

    /// <summary>
    /// The flag is true when a campaign comes to the front and false for a mere refresh; it goes on
    /// to the featured part and the logo. Without campaigns Selected is null, and the parts called
    /// here are given that null to hide what they show.
    /// </summary>
    private void updateView(bool flag_pickup_demo)
    {
        if (m_manager is null)
            return;
        Lottery? campaign = Selected;
        m_obj_button_info.SetActive(true);
        if (campaign?.lotteryType != 1 && Footer.BadgeManager.GetInstance().IsExist(FOOTER_LOTTERY, RULE_LOTTERY_OPENED_CATEGORY_EVENT, 0))
            m_footer.OrNull()?.RemoveBadgeCache(FOOTER_LOTTERY, RULE_LOTTERY_OPENED_CATEGORY_EVENT);
        // A null type matches neither pattern, so both web buttons are off when there is no
        // campaign.
        m_obj_web_rate.SetActive(campaign?.lotteryType is >= 1 and <= 4);
        m_obj_web_pickup.SetActive(campaign?.lotteryType is 1 or 3);
        updateViewButton();
        updateViewPossession(campaign);
        updateViewBg(campaign);
        updateViewBanner();
        updateViewPickup(flag_pickup_demo);
        updateViewLogo(flag_pickup_demo);
    }

    /// <summary>
    /// Back in front, counts and buttons may be out of date, so these two are drawn again and the
    /// rest stays as it is.
    /// </summary>
    [CalledOnSceneFront]
    private void OnFront()
    {
        if (MenuTutorialManager.CheckBeginner())
            return;
        MenuUtility.WaitCount(1, () =>
        {
            // The screen may have been destroyed during the wait.
            if (this == null || m_manager is null)
                return;
            updateViewPossession(Selected);
            updateViewButton();
        });
    }

    /// <summary>
    /// A draw that went through leaves for the movie with the same manager. ERROR_RESULT changes
    /// nothing here; other failures reload coins and items and redraw without the opening demo.
    /// </summary>
    private void Execute(LotteryExecData option)
    {
        if (Selected is not { } campaign)
            return;
        m_manager!.RequestExecute(campaign.campaignId, option, (has_drawn, code) =>
        {
            if (has_drawn)
                LotteryMovieSceneManager.ChangeScene(m_manager);
            else if (code == ErrorCode.GAME_LOTTERY_INVALID_REQUEST)
                Fetch(AskForCampaigns, Setup); // prices or limits have changed
            else if (code != ErrorCode.ERROR_RESULT)
                SeeWhatIsLeft([UserDataHolder.ItemListMoney, UserDataHolder.ItemListConsumeItem], () => updateView(false));
        });
    }
}
