/*
 * Runs the screen that follows a draw. Gather fetches the campaign and the player's items, Setup
 * shows what was won, and updateView rebuilds the buttons for drawing again, also on a new hour
 * and after some failed draws. A tutorial draw has its own course: it offers retry or decide and
 * no way back until the result is kept. Campaign and result come from m_manager, which Gather sets
 * and nearly everything else here reads, including the handling of the icons.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;
using static Tavrin.Protocol.Definitions.Button;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>All that one draw gave: wrapped parts can be opened here, and the campaign drawn again.</summary>
[SceneBehaviour]
public sealed partial class MenuGashaResult : MenuScreen
{
    private const int PaidThicketItemId = 51000500,
        MUSIC_BLOCK = 2;

    [SceneData]
    private GameObject m_obj_button_info = null!;

    [SceneData]
    private RectTransform m_obj_button_execute = null!;

    [SceneData]
    private GameObject m_obj_button_tutorial_execute = null!;

    [SceneData]
    private GameObject m_obj_button_tutorial_retry = null!;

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
    /// <summary>
    /// Set first thing in Gather; IsTutorialDraw and all button handlers need it.
    /// </summary>
    private MenuGashaManager m_manager = null!;

    /// <summary>The first draw has been kept.</summary>
    private bool m_flag_finish_tutorail;

    /// <summary>
    /// Asked of the manager each time, so it follows the selected campaign; without one it is
    /// false.
    /// </summary>
    private bool IsTutorialDraw => m_manager.GetSelectLottery()?.lotteryType == MenuGashaManager.LOTTERY_TYPE_TUTORIAL;

    public static SceneRequest? ChangeScene(MenuGashaManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.GashaResult, manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without a manager in the arguments the shared instance is taken.
        m_manager = arg.FirstOrDefault() as MenuGashaManager ?? MenuGashaManager.GetInstance();
        m_manager.SceneObject = m_scene_object;
        if (MenuTutorialManager.CheckBeginner())
            SceneStock.GetSceneObject(SceneID.HeaderHUDRacerInfo)?.CloseSelfScene();
        // A player who has the lottery lesson behind them needs the chosen campaign, anyone else
        // the tutorial's list. Both requests report done even when they fail, so the won items are
        // shown in any case.
        if (MenuTutorialManager.CheckClear(Definitions.Tutorial.LOTTERY))
            needs.Answer((Action done) => m_manager.RequestLotteryInfo(m_manager.SelectCampaignId, is_received =>
                    {
                        if (!is_received)
                            m_manager.GetSelectLottery()?.execList.Clear(); // nothing to draw again
                        done();
                    }));
        else
            needs.Answer((Action done) => m_manager.RequestTutorialLotteryList(_ => done()));
        // The synchronization must be started before the condition below waits for its end.
        UserDataHolder.ItemList.SynchronizeAllIfNeeds();
        needs.Until(static () => !UserDataHolder.ItemList.IsSynchronizingAny());
        // The tutorial's footer gets no on_back; OnClickedButtonTutorialDecide puts in one that
        // has it.
        needs.Footer(() =>
            IsTutorialDraw
                ? new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Invalid)
                : new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Gasha) { on_back = OnClickedButtonClose }
        );
    }

    protected override void Setup()
    {
        MenuGashaManager.RememberOpenDraw(false);
        List<NewItem> items = [.. m_manager.GashaResult?.Where(static item => item is not null) ?? []];
        // ToArray makes SetDirty run for every item. Without it Contains would stop at the first
        // money item, and those after it would not be marked.
        if (items.Select(static item => MenuUtility.SetDirty(item.itemId)).ToArray().Contains(CATEGORY_MONEY))
            UserDataHolder.ItemListMoney.Synchronize();
        updateView(); // the keys' pictures before those of all items
        ShowItems(items);
        // ShowItems updates the view only when a tick succeeds, so a draw without wrapped items
        // depends on this call.
        updateViewItem();
        if (m_manager.GashaBonus is { Count: > 0 } bonus)
        {
            MenuUtility
                .InstantiateConfirmItemList("TEXT_ID_SEND_PRESENT", [.. bonus], "TEXT_ID_OK", on_main: null, text_close: "", on_close: null)
                ?.TakeAnyTouch();
            m_footer.OrNull()?.CountWhatWaitsAtHome(); // it lies among the gifts
        }
        if (!m_manager.CheckFlagFree())
            m_footer.OrNull()?.RemoveBadgeCache(FOOTER_LOTTERY, RULE_LOTTERY_CAN_FREE_ONCE_A_DAY_EXEC);
        SoundUtility.SetBGMBlockIndex(MUSIC_BLOCK);
        // A lesson whose last step points at the open button isn't started yet, because the draw
        // has to be kept first; OnClickedButtonTutorialDecide starts it. The test for Count also
        // guards the access to the last element.
        if (
            MenuTutorialManager.GetActiveMasterData(Footer.GetSceneName(SceneID.GashaResult)) is { Count: > 0 } lesson
            && lesson[^1].buttonId != FUNC_PARTS_OPENED
        )
            executeTutorial();
    }

    /// <summary>Free draws come back, also for who waits here.</summary>
    protected override void OnNewHour() =>
        Fetch(needs => needs.Answer((Action<bool> done) => m_manager.RequestLotteryInfo(m_manager.SelectCampaignId, done)), updateView);

    /// <summary>
    /// Can be called repeatedly, since it sets every button and plate anew from the current
    /// campaign. Without a campaign only the tutorial's parts and the empty button row are dealt
    /// with.
    /// </summary>
    private void updateView()
    {
        Lottery? campaign = m_manager.GetSelectLottery();
        bool costs_star_coins = campaign?.execList?.Exists(static option =>
            option?.consumeItem?.itemId is MONEY_STAR_COIN or MONEY_FREE_STAR_COIN
        ) ?? false;
        m_obj_button_info.SetActive(campaign is not null && !IsTutorialDraw);
        m_obj_possession_base.SetActive(costs_star_coins);
        if (costs_star_coins)
            MenuGashaTop.ShowStarCoins(m_obj_possession, m_text_possession_title, m_image_possession, m_text_possession_count);
        m_obj_button_tutorial_execute.SetActive(IsTutorialDraw);
        // The open button only looks disabled; updateViewItem keeps it usable in the tutorial so
        // that a press can explain why.
        MenuTutorialManager.LookOff(m_obj_button_open, IsTutorialDraw && !m_flag_finish_tutorail);
        // The old buttons go first, or each update would add another set.
        m_obj_button_execute.GameObject.RemoveChildren();
        if (campaign is not null && !IsTutorialDraw)
            foreach (LotteryExecData option in OptionsAgain(campaign))
                AddButton(campaign, option);
    }

    /// <summary>Where there is a choice, coins that were bought aren't asked for again.</summary>
    internal static List<LotteryExecData> OptionsAgain(Lottery campaign)
    {
        // Options without a price are left out. In a campaign with steps only the current one
        // counts: at step 2, options for steps 1 and 3 are dropped.
        List<LotteryExecData> options = campaign.execList?.FindAll(option =>
            option?.consumeItem is not null && (campaign.stepType == 0 || option.stepNumber == campaign.currentStepCount)
        ) ?? [];
        // If one option costs bought coins and another free ones, only the free one remains. If
        // all cost bought ones, all remain, as there would be no button otherwise. An empty list
        // passes TrueForAll and is returned as it is.
        return options.TrueForAll(IsPaidOnly) ? options : options.FindAll(static option => !IsPaidOnly(option));
    }

    /// <summary>
    /// Needs an option with a consumeItem; OptionsAgain has sorted out the others before it asks.
    /// </summary>
    private static bool IsPaidOnly(LotteryExecData option) => option.consumeItem!.itemId is PaidThicketItemId or MONEY_STAR_COIN;

    private void AddButton(Lottery campaign, LotteryExecData option)
    {
        bool is_step = campaign.stepType != 0;
        // -1 tells the button that the campaign has no steps.
        int step = is_step ? campaign.currentStepCount : -1;
        var info = MenuGashaButton.Arg.Of(
            option,
            is_step ? MenuGashaButton.ButtonType.Large : MenuGashaButton.ButtonType.Normal,
            !is_step,
            m_obj_button_execute,
            step,
            step
        );
        // A successful draw goes on to the film, and a request the server calls invalid leads back
        // to the top screen. For other codes except ERROR_RESULT the player's money and items are
        // read again and the buttons rebuilt; ERROR_RESULT changes nothing here.
        info.OnExecute.AddListener(() => m_manager.RequestExecute(campaign.campaignId, option, (has_drawn, code) =>
            {
                if (has_drawn)
                    LotteryMovieSceneManager.ChangeScene(m_manager);
                else if (code == ErrorCode.GAME_LOTTERY_INVALID_REQUEST)
                    MenuGashaTop.ChangeScene(m_manager);
                else if (code != ErrorCode.ERROR_RESULT)
                    SeeWhatIsLeft([UserDataHolder.ItemListMoney, UserDataHolder.ItemListConsumeItem], updateView);
            }));
        MenuGashaButton.Instantiate(info);
    }

    private void executeTutorial()
    {
        // Ids of 0 or below mean that no lesson is active.
        if (MenuTutorialManager.GetActiveTutorialId() <= 0)
            return;
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
                MenuTutorialManager.InstantiateViewArrowObject(getButtonObject(button_id), arrow_position, arrow_type)
        );
        MenuTutorialManager.ClearTutorial(null);
    }

    /// <summary>
    /// Translates the button numbers of the lessons into objects of this screen; an unknown number,
    /// or a missing footer, gives null.
    /// </summary>
    private GameObject? getButtonObject(int button_id) =>
        button_id switch
        {
            FUNC_PARTS_OPENED => m_obj_button_open,
            FUNC_EXEC_LOTTERY => m_obj_button_tutorial_retry,
            FUNC_BACK => m_footer.OrNull()?.GetButtonObject(button_id),
            _ => null,
        };

    [CalledOnSceneFront]
    private void OnFront() => MenuUtility.WaitCount(1, () =>
        {
            // The call comes later than the event, so screen and button row may be gone by then.
            if (this != null && m_obj_button_execute.IsAlive())
                foreach (MenuGashaButton button in m_obj_button_execute.GetComponentsInChildren<MenuGashaButton>())
                    button.UpdateView();
        });

    public void OnClickedButtonClose()
    {
        MenuGashaTop.ChangeScene(m_manager);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }

    public void OnClickedButtonLog()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        m_manager.ShowLog();
    }

    public void OnClickedButtonTransactionLaw() => OpenPage(URLList.Destination.TransactionLaw);

    public void OnClickedButtonSettlementLaw() => OpenPage(URLList.Destination.SettlementLaw);

    private void OpenPage(URLList.Destination page)
    {
        m_scene_object.OpenScene(SceneID.WebView, page);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    // The first draw may be repeated; then one is kept.

    public void OnClickedButtonTutorialRetry()
    {
        // Repeats the option that was used for the draw before. If the request fails, the screen
        // stays as it is and the button can be pressed again.
        if (m_manager.SelectLotteryExecData is { } option)
            m_manager.RequestExecute(m_manager.SelectCampaignId, option, (has_drawn, _) =>
            {
                if (has_drawn)
                    LotteryMovieSceneManager.ChangeScene(m_manager);
            });
    }

    /// <summary>What is kept can be opened here or later: from now on there is a way back.</summary>
    public void OnClickedButtonTutorialDecide()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        // If the decision isn't accepted, nothing changes and the choice between retry and decide
        // stays open.
        m_manager.RequestTutorialDecision(is_kept =>
        {
            if (is_kept)
                Fetch(
                    needs =>
                    {
                        UserDataHolder.UserInfo.SetDirty(); // it knows which lessons are left
                        // The stock of wrapped parts is needed as well: OnClickedButtonOpen looks
                        // the boxes up there and would skip those it doesn't find.
                        needs.Table(UserDataHolder.UserInfo, UserDataHolder.ItemListUnopenedParts);
                    },
                    () =>
                    {
                        // From here on OnClickedButtonOpen opens boxes instead of showing its
                        // message, and leads to the top screen when nothing is ticked.
                        m_flag_finish_tutorail = true;
                        MenuTutorialManager.LookOff(m_obj_button_open, is_off: false);
                        m_obj_button_tutorial_execute.OrNull()?.SetActive(false);
                        m_footer
                            .OrNull()
                            ?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Gasha) { on_back = OnClickedButtonClose });
                        // Runs after the user's data are fresh, so that the lesson Setup held back
                        // is found as the active one.
                        executeTutorial();
                    }
                );
        });
    }
}
