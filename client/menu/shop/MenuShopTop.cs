/*
 * Runs the shop screen from opening to closing. ChangeScene packs the caller's details into an
 * Opening, Gather unpacks them and names the tables to be loaded, and Setup then draws the
 * categories and offers and starts the greeting. While the screen is open, OnUpdate shows the time
 * to the next line-up and reads the offers again once it has come. On closing, that time is stored
 * for the reminder.
 */
using static Tavrin.Protocol.Definitions.Shop;

namespace Tavrin.Client.Menu;

/// <summary>The item shop: offers by category, the person behind the counter, and the price of new offers.</summary>
[SceneBehaviour]
public sealed partial class MenuShopTop : MenuScreen
{
    /// <summary>Who has opened the shop: it decides which category stands open and where the way back leads.</summary>
    public enum ShopType
    {
        Footer,
        Labo,
        Upgrade,
        Dressup,
        Tradition,
        Pvp,
        Awakening,
        Num,
    }

    /// <summary>
    /// Carries the arguments of ChangeScene across the scene change to Gather, which reads them
    /// back by this type.
    /// </summary>
    private sealed record Opening
    {
        public MenuShopManager? Manager { get; init; }
        public ShopType ShopType { get; init; }
        public object? PrevManager { get; init; }
    }

    private const string BUNDLE_TALK = "Assets/Data/Bundle/xxxxx/Menu/Talk",
        STATE_IN = "CM_SceneFadeIn",
        STATE_STAFF = "ShopIllust_In";

    [SceneData]
    private Image m_image_bg = null!;

    [SceneData]
    private Label m_text_time_update = null!;

    [SceneData]
    private MenuSituationMessage m_situation_message = null!;

    /// <summary>
    /// Stays null until Gather has run; updateViewList does nothing before that.
    /// </summary>
    private MenuShopManager? m_manager;
    private ShopType m_shop_type;
    private object? m_prev_manager;

    /// <summary>The end of the offers that were read anew last.</summary>
    private long m_renewed;

    /// <summary>
    /// Gives null, and opens nothing, when there is no active scene to change from.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuShopManager? manager, ShopType shop_type, object? prev_manager) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.Shop,
                new Opening
                {
                    Manager = manager,
                    ShopType = shop_type,
                    PrevManager = prev_manager,
                }
            );

    protected override string StateIn => STATE_IN;
    protected override bool HasBackGround => false;

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_shop_type = opening.ShopType;
        m_prev_manager = opening.PrevManager;
        // A caller may leave the manager out. Whichever is used is attached to this screen and
        // told of its scene object.
        m_manager = opening.Manager ?? MenuShopManager.GetInstance();
        m_manager.Transform.SetParent(Transform);
        m_manager.SecneObject = m_scene_object;
        MenuUtility.LoadSprite(m_image_bg, BUNDLE_TALK, "Texture/", "Shop_Bg");
        LineUp.SetDirty(); // what is new to the player there depends on what has come elsewhere
        needs.Table(
            LineUp, // without one nobody knows what is sold out
            UserDataHolder.MachineList,
            UserDataHolder.ItemListParts,
            UserDataHolder.ItemListUnopenedParts,
            UserDataHolder.ItemListMoney,
            UserDataHolder.ItemListConsumeItem,
            UserDataHolder.ItemListCustomizeItem
        );
        // FooterLook reads the shop type and the previous manager, so this must come after both
        // are set above.
        needs.Footer(FooterLook());
        if (m_shop_type != ShopType.Footer)
            MakeRoomForBackKey();
    }

    protected override void Setup()
    {
        Greet();
        // Picks the category that updateViewList looks up, so these two can't change places.
        setupCategory();
        updateViewList();
        MenuUtility.WaitCount(FRAMES_TO_LAY_OUT, () =>
        {
            // The player may have left during the wait, and the list would then be gone.
            if (!IsDestroyed)
                ShowWanted();
        });
        MenuTutorialManager.ExecuteTutorial(
            (_, _, _, _) =>
                MenuTutorialManager.ClearTutorial(is_cleared =>
                {
                    // Fetches the customize items again only if the tutorial was really cleared.
                    if (is_cleared)
                        UserDataHolder.ItemListCustomizeItem.Synchronize();
                })
        );
        var missions = MenuMissionManager.GetInstance();
        missions.SceneObject = m_scene_object;
        missions.RequestMissionCountUpCheckShop();
    }

    private void Greet()
    {
        // Without a living animator there is no entry animation to wait for, and the greeting is
        // skipped.
        if (!m_animator.IsAlive())
            return;
        MenuUtility.WaitActiveObject(m_animator.GameObject, () => MenuUtility.WaitAnimation(m_animator, STATE_IN, 0, () =>
            {
                if (this == null)
                    return;
                m_animator.Play(STATE_STAFF, 0, 1);
                // The flags are read here, after the wait, so they include what updateViewList has
                // raised in the meantime. The 0 is in the list whatever the offers are.
                List<int> confirms = [0];
                if (m_flag_limited)
                    confirms.Add(SITUATION_CONFIRM_LIMITED);
                if (m_flag_new_contents)
                    confirms.Add(SITUATION_CONFIRM_NEW_CONTENTS);
                if (m_flag_recommend)
                    confirms.Add(SITUATION_CONFIRM_RECOMMENDATION);
                Say(SITUATION_TRANSITION, confirms);
            }));
    }

    private static ShopLineUp LineUp => UserDataHolder.ShopLineUp;

    private void Say(int situation, List<int>? confirms = null) =>
        m_situation_message.ChangeMessageType(SITUATION_CATEGORY_SHOP, situation, confirms);

    protected override void OnUpdate()
    {
        // A missing time becomes 0, which leaves the label empty and starts no reading.
        long next = LineUp.GetAutoUpdateTime() ?? 0;
        m_text_time_update.Text =
            next > 0 ? TextTable.GetText("TEXT_ID_SHOP_NEXT_UPDATE", MenuUtility.GetTimeLimitText(next, flag_second: false)) : "";
        // Lets one end time trigger one reading. If next is 1000, the first frame at 1000 or later
        // reads and stores 1000; the following frames stop here until the line-up brings another
        // time.
        if (next == 0 || next == m_renewed || TimeUtility.GetNowUnixTime() < next)
            return;
        // Set before the request, because this method keeps running while the old time still
        // stands in the line-up.
        m_renewed = next;
        ReadOffersAgain(ShowNewOffers);
    }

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
        // With no known update time the stored reminder is left alone.
        if (LineUp.GetAutoUpdateTime() is { } next)
            RememberNextOffers(next);
    }

    /// <summary>The badge of the shop lights up again when there is something new.</summary>
    private static void RememberNextOffers(long next)
    {
        if (MenuReminderManager.GetReminderCache(Definitions.Reminder.REMINDER_RULE_SHOP_LINEUP_AUTO_UPDATE) is not { } reminder)
            return;
        // The reminder keeps the time of the next line-up, and Save must follow for the change to
        // be stored.
        reminder.param = next;
        CacheDataHolder.Reminder.Save();
    }
}
