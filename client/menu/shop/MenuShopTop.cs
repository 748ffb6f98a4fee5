using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Shop;

namespace Tavrin.Client.Menu;

/// <summary>The item shop: offers by category, the person behind the counter, and the price of new offers.</summary>
[SceneBehaviour]
public sealed partial class MenuShopTop : Component
{
    /// <summary>Who has opened the shop: it decides which category stands open and where the way back leads.</summary>
    public enum ShopType { Footer, Labo, Upgrade, Dressup, Tradition, Pvp, Awakening, Num }

    private const string BUNDLE_TALK = "Assets/Data/Bundle/xxxxx/Menu/Talk", STATE_IN = "CM_SceneFadeIn", STATE_STAFF = "ShopIllust_In";

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;
    [SceneData] private Image? m_image_bg;
    [SceneData] private Label m_text_time_update = null!;
    [SceneData] private MenuSituationMessage? m_situation_message;

    private SceneObject m_scene_object = null!;
    private MenuShopManager? m_manager;
    private ShopType m_shop_type;
    private object? m_prev_manager;
    private Footer? m_footer;
    private TouchCover? m_touch_cover;

    public static SceneRequest? ChangeScene(MenuShopManager? manager, ShopType shop_type, object? prev_manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.Shop, manager, shop_type, prev_manager);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_touch_cover = TouchCover.Instance;
        m_touch_cover.OrNull()?.ActivateSceneSetUpCover(SceneID.Shop);
        if (arg.Length >= 3)
        {
            m_manager = arg[0] as MenuShopManager;
            m_shop_type = arg[1] as ShopType? ?? ShopType.Footer;
            m_prev_manager = arg[2];
        }
        m_manager ??= MenuShopManager.GetInstance();
        m_manager.Transform.SetParent(Transform);
        m_manager.SecneObject = scene_obj;
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        m_obj_base.SetActive(false);
        MenuUtility.LoadSprite(m_image_bg, BUNDLE_TALK, "Texture/", "Shop_Bg", null);
        if (LineUp.GetAutoUpdateTime() is { } next && TimeUtility.GetNowUnixTime() >= next) LineUp.SetDirty();
        bool has_offers = false;
        m_manager!.RequestShopLineup(() => has_offers = true);
        UserDataBase[] items = [UserDataHolder.ItemListParts, UserDataHolder.ItemListUnopenedParts, UserDataHolder.ItemListMoney, UserDataHolder.ItemListConsumeItem, UserDataHolder.ItemListCustomizeItem];
        SceneRequest? footer = Footer.AddScene();
        var needs = new Needs(m_scene_object);
        needs.Table(items);
        needs.Scene(footer);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        m_footer = Footer.GetFacade();
        m_footer.OrNull()?.ChangeSelect(FooterLook());
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.Shop;
        while (!has_offers) yield return null;
        setup();
    }

    private void setup()
    {
        MenuUtility.WaitCount(3, StartEntry);
        setupCategory();
        updateViewList();
        MenuTutorialManager.ExecuteTutorial((_, _, _, _) => MenuTutorialManager.ClearTutorial(is_cleared =>
        {
            if (is_cleared) UserDataHolder.ItemListCustomizeItem.Synchronize();
        }));
        m_touch_cover.OrNull()?.DeactivateSceneSetUpCover(SceneID.Shop);
        MenuMissionManager missions = MenuMissionManager.GetInstance();
        missions.SceneObject = m_scene_object;
        missions.RequestMissionCountUpCheckShop();
    }

    private void StartEntry()
    {
        if (this == null) return;
        m_obj_base.SetActive(true);
        if (m_animator == null) return;
        m_animator!.Play(STATE_IN);
        MenuUtility.WaitActiveObject(m_animator.GameObject, () => MenuUtility.WaitAnimation(m_animator, STATE_IN, 0, () =>
        {
            if (this == null) return;
            m_animator.Play(STATE_STAFF, 0, 1);
            List<int> confirms = [0];
            if (m_flag_limited) confirms.Add(SITUATION_CONFIRM_LIMITED);
            if (m_flag_new_contents) confirms.Add(SITUATION_CONFIRM_NEW_CONTENTS);
            if (m_flag_recommend) confirms.Add(SITUATION_CONFIRM_RECOMMENDATION);
            Say(SITUATION_TRANSITION, confirms);
        }));
    }

    private static ShopLineUp LineUp => UserDataHolder.ShopLineUp;
    private void Say(int situation, List<int>? confirms = null) => m_situation_message.OrNull()?.ChangeMessageType(SITUATION_CATEGORY_SHOP, situation, confirms);

    protected override void OnUpdate() => m_text_time_update.Text =
        LineUp.GetAutoUpdateTime() is { } next and > 0 ? TextTable.GetText("TEXT_ID_SHOP_NEXT_UPDATE", MenuUtility.GetTimeLimitText(next, false)) : "";

    public void OnClickedButtonMessage()
    {
        Say(SITUATION_TAP_CHARA);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_Shop_Press_Master);
    }

    public void OnClickedButtonTransactionLaw()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.TransactionLaw);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    protected override void OnDestroyed()
    {
        if (LineUp.GetAutoUpdateTime() is { } next) RememberNextOffers(next);
        m_touch_cover.OrNull()?.DeactivateSceneSetUpCover(SceneID.Shop);
    }

    /// <summary>The badge of the shop lights up again when there is something new.</summary>
    private static void RememberNextOffers(long next)
    {
        CacheDataReminder cache = CacheDataHolder.Reminder;
        if (cache.Data.Find(static reminder => reminder.reminderId == Definitions.Reminder.REMINDER_RULE_SHOP_LINEUP_AUTO_UPDATE) is not { } reminder) return;
        reminder.param = next;
        cache.Save();
    }
}
