/*
 * Runs the draw screen, from loading the campaigns to sending a draw. OnInitializeEnd picks the
 * manager and starts the wait coroutine, which gathers the lottery list, the footer, the tickets
 * and the logos and ends in setup. There SelectCampaign settles the list and the index, and
 * updateView draws all that depends on them. Execute sends a draw and leaves for the movie scene,
 * or reloads the list and runs setup again if the request was invalid. A touch cover lies over the
 * screen from initialization until setup ends or the screen is destroyed.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;
using static Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>The draws: campaigns side by side, what the chosen one features, and the keys to draw.</summary>
[SceneBehaviour]
public sealed partial class MenuGashaTop : Component
{
    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;
    [SceneData] private GameObject? m_obj_button_info;
    [SceneData] private GameObject? m_obj_web_pickup;
    [SceneData] private GameObject? m_obj_web_rate;

    private SceneObject m_scene_object = null!;
    private MenuGashaManager? m_manager;
    private Footer? m_footer;
    private TouchCover? m_touch_cover;
    private int m_select_lottery_index;
    private Sprite?[] m_sprite_logo_list = [];

    /// <param name="campaign_id">Which campaign stands in front; a manager that comes along remembers its own.</param>
    public static SceneRequest? ChangeScene(MenuGashaManager? manager, int campaign_id = 0) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.GashaTop, manager, campaign_id);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_touch_cover = TouchCover.Instance;
        m_touch_cover.OrNull()?.ActivateSceneSetUpCover(SceneID.GashaTop);
        // Only the two arguments that ChangeScene sends are accepted; with fewer, or with a null
        // manager, the one from GetInstance is used.
        m_manager = arg.Length >= 2 ? arg[0] as MenuGashaManager : null;
        if (m_manager is null)
        {
            m_manager = MenuGashaManager.GetInstance();
            // A campaign id of 0 leaves the manager's earlier choice as it is, and an id that
            // comes with a manager is ignored.
            if (arg.Length >= 2 && arg[1] is int campaign_id and > 0) m_manager.SelectCampaignId = campaign_id;
        }
        m_manager.SceneObject = scene_obj;
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        m_obj_base.SetActive(false);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        bool has_list = false;
        // The answer's value is ignored and only ends the wait below; if the list is still null
        // then, it counts as no campaigns.
        if (MenuTutorialManager.CheckClear(Definitions.Tutorial.LOTTERY)) m_manager!.RequestLotteryList(_ => has_list = true);
        else m_manager!.RequestTutorialLotteryList(_ => has_list = true);
        SceneRequest? footer = Footer.AddScene();
        UserDataBase tickets = UserDataHolder.ItemListConsumeItem;
        var needs = new Needs(m_scene_object);
        needs.Table(tickets);
        needs.Scene(footer);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        m_footer = Footer.GetFacade();
        m_footer.OrNull()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Gasha) { flag_esc_home = true });
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.GashaTop;
        while (!has_list) yield return null;

        // Counts the logos still to come. Each load has to call back once for the wait below to
        // end; with no campaigns it is 0 and the wait is over at once.
        int loading = m_manager.LotteryList?.Count ?? 0;
        m_sprite_logo_list = new Sprite?[loading];
        for (int i = 0; i < m_sprite_logo_list.Length; i++)
        {
            // A copy for each round, because the callbacks share the loop variable i, which has
            // moved on by the time a later one runs.
            int index = i;
            MenuUtility.LoadGashaCreativeSprite(null, m_manager.LotteryList![i].logoImageId, sprite =>
            {
                m_sprite_logo_list[index] = sprite;
                loading--;
            });
        }
        while (loading > 0) yield return null;
        setup();
    }

    private void setup()
    {
        MenuUtility.WaitCount(1, () =>
        {
            // The screen may have been destroyed before this callback runs.
            if (this == null) return;
            m_obj_base.SetActive(true);
            m_animator.OrNull()?.Play("CM_SceneIn");
        });
        RefreshFreeBadge();
        // Has to come before updateView, which reads the selected campaign. Setup can run again
        // after a refused draw, so the index is worked out anew from the id each time.
        SelectCampaign();
        updateView(true);
        StartTutorial();
        m_touch_cover.OrNull()?.DeactivateSceneSetUpCover(SceneID.GashaTop);
    }

    /// <summary>The footer's word that a free draw waits goes when it has been used.</summary>
    private void RefreshFreeBadge()
    {
        Footer.BadgeManager badges = Footer.BadgeManager.GetInstance();
        // The badge list is requested only if the badge is showing and the manager reports no free
        // draw any more; otherwise the footer is right as it is.
        if (!badges.IsExist(FOOTER_LOTTERY, RULE_LOTTERY_CAN_FREE_ONCE_A_DAY_EXEC, 0) || m_manager!.CheckFlagFree()) return;
        badges.RequestBadgeList(m_scene_object, [RULE_LOTTERY_CAN_FREE_ONCE_A_DAY_EXEC], _ => m_footer.OrNull()?.UpdateView());
    }

    private void StartTutorial()
    {
        if (MenuTutorialManager.GetActiveTutorialId() <= 0) return;
        // Footer ids point at the footer's buttons and the draw id at the first draw button found;
        // other ids give the arrow no target.
        MenuTutorialManager.ExecuteTutorial((button_id, arrow_position, arrow_type, _) => MenuTutorialManager.InstantiateViewArrowObject(button_id switch
        {
            FOOTER_HOME or FOOTER_RACE or FOOTER_MACHINE or FOOTER_SHOP => m_footer.OrNull()?.GetButtonObject(button_id),
            FUNC_EXEC_LOTTERY => m_obj_button_normal.OrNull()?.GetComponentInChildren<MenuGashaButton>()?.GetButtonObject(button_id),
            _ => null,
        }, arrow_position, arrow_type));
        MenuTutorialManager.ClearTutorial(null);
    }

    private void SelectCampaign()
    {
        // Drops campaigns with nothing to draw: a null list, an empty one or one with only null
        // options. It changes the manager's own list, and has to come before the index is looked
        // up because removals shift the positions.
        m_manager!.LotteryList?.RemoveAll(static lottery => lottery.execList?.Exists(static option => option is not null) != true);
        // No chosen id gives the first campaign. An id that is not in the list makes FindIndex
        // return -1, which Math.Max also turns into 0.
        m_select_lottery_index = Math.Max(0, m_manager.SelectCampaignId > 0 ? m_manager.LotteryList?.FindIndex(lottery => lottery.campaignId == m_manager.SelectCampaignId) ?? 0 : 0);
        ResetPickupImages();
        ResetButtons();
    }

    private int CampaignCount => m_manager?.LotteryList?.Count ?? 0;
    /// <summary>The campaigns stand in a ring.</summary>
    private int RingIndex(int index) => CampaignCount == 0 ? -1 : (index % CampaignCount + CampaignCount) % CampaignCount;
    /// <summary>
    /// Any index is allowed because RingIndex wraps it: with 3 campaigns -1 gives 2 and 3 gives 0.
    /// With none it gives -1, and the result here is null.
    /// </summary>
    private Lottery? CampaignAt(int index) => RingIndex(index) is >= 0 and int at ? m_manager!.LotteryList![at] : null;
    private Lottery? Selected => CampaignAt(m_select_lottery_index);
    private Sprite? LogoAt(int index) => RingIndex(index) is >= 0 and int at ? m_sprite_logo_list.ElementAtOrDefault(at) : null;

    private void updateView(bool flag_pickup_demo)
    {
        if (m_manager is null) return;
        Lottery? campaign = Selected;
        m_obj_button_info.OrNull()?.SetActive(true);
        // A missing campaign passes this test too, since null is not equal to 1.
        if (campaign?.lotteryType != 1 && Footer.BadgeManager.GetInstance().IsExist(FOOTER_LOTTERY, RULE_LOTTERY_OPENED_CATEGORY_EVENT, 0))
            m_footer.OrNull()?.RemoveBadgeCache(FOOTER_LOTTERY, RULE_LOTTERY_OPENED_CATEGORY_EVENT);
        // With no campaign both comparisons are false, so both web buttons are hidden.
        m_obj_web_rate.OrNull()?.SetActive(campaign?.lotteryType is >= 1 and <= 4);
        m_obj_web_pickup.OrNull()?.SetActive(campaign?.lotteryType is 1 or 3);
        updateViewButton();
        updateViewPossession(campaign);
        updateViewBg(campaign);
        updateViewBanner();
        updateViewPickup(flag_pickup_demo);
        updateViewLogo(flag_pickup_demo);
    }

    /// <summary>
    /// Back in front, only the possessions and the draw buttons are refreshed; the chosen campaign,
    /// its pickups and the logos stay as they are.
    /// </summary>
    [CalledOnSceneFront]
    private void OnFront()
    {
        if (MenuTutorialManager.CheckBeginner()) return;
        MenuUtility.WaitCount(1, () =>
        {
            if (this == null || m_manager is null) return;
            updateViewPossession(Selected);
            updateViewButton();
        });
    }

    /// <summary>
    /// Lifts the cover if the screen is left before setup has done so.
    /// </summary>
    protected override void OnDestroyed() => m_touch_cover.OrNull()?.DeactivateSceneSetUpCover(SceneID.GashaTop);

    private void Execute(LotteryExecData option)
    {
        if (Selected is not { } campaign) return;
        m_manager!.RequestExecute(campaign.campaignId, option, (has_drawn, code) =>
        {
            // The manager goes along to the movie scene, and with it the chosen campaign. Error
            // codes other than the one below are not handled here.
            if (has_drawn) LotteryMovieSceneManager.ChangeScene(m_manager);
            else if (code == ErrorCode.GAME_LOTTERY_INVALID_REQUEST)
                m_manager.RequestLotteryList(has_list =>
                {
                    // The invalid request may mean an outdated list, so the screen is set up again
                    // from the new one; if the reload fails, the old view stays.
                    if (has_list) setup();
                });
        });
    }
}
