/*
 * Polls the user data each frame and writes it to the header's labels. OnInitializeEnd loads the
 * icons and forgets the shown numbers; from then on OnUpdate asks stale tables to synchronize and
 * hands stamina and both coin counts to Run, which moves each shown number closer to its target.
 * For these three the m_prev_ fields hold what stands on screen, with null for nothing yet. A
 * listener on the connection queue asks for the badge list again after a stamina recovery and is
 * taken off on destruction.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Menu;

/// <summary>The band over the menus: level, stamina, coins. Numbers run to their new values.</summary>
[SceneBehaviour]
public sealed partial class HeaderHUDRacerInfoScene : Component
{
    private const int COIN = 60200100,
        STAR_COIN = 60100100,
        STAMINA = 60300600;

    [SceneData]
    private Label m_lv = null!;

    [SceneData]
    private Label m_coin = null!;

    [SceneData]
    private Label m_star_coin = null!;

    [SceneData]
    private Label m_stamina_current_text = null!;

    [SceneData]
    private Label m_stamina_max_text = null!;

    [SceneData]
    private Label m_stamina_remaining_time_text = null!;

    [SceneData]
    private Image m_coin_image = null!;

    [SceneData]
    private Image m_star_coin_image = null!;

    [SceneData]
    private Image m_stamina_icon = null!;

    [SceneData]
    private Image m_stamina_gauge = null!;

    [SceneData]
    private GameObject m_stamina_premium_recovery_badge = null!;
    /// <summary>
    /// m_prev_lv follows the level in the user data, m_shown_lv what the label says; the two differ
    /// while a level gained in a race is still held back.
    /// </summary>
    private int? m_prev_lv,
        m_shown_lv,
        m_prev_coin,
        m_prev_star_coin,
        m_prev_stamina;
    /// <summary>
    /// Seconds to the next point as last written, or long.MaxValue for full stamina; -1 forces the
    /// texts to be written again.
    /// </summary>
    private long m_shown_time = -1;
    private SceneObject m_scene_object = null!;

    [CalledOnSceneInitializeEnd]
    public void OnInitializeEnd(SceneObject scene, object?[]? args)
    {
        m_scene_object = scene;
        MenuUtility.LoadConsumeIconSprite(m_coin_image, COIN);
        MenuUtility.LoadConsumeIconSprite(m_star_coin_image, STAR_COIN);
        MenuUtility.LoadConsumeIconSprite(m_stamina_icon, STAMINA);
        m_prev_coin = null;
        m_prev_star_coin = null;
        m_prev_stamina = null;
        // Removing first keeps a single registration if the scene is initialized again; with two,
        // each recovery would request the badges twice.
        HTTPQueue.OnConnectionSuccess.RemoveListener(OnServerConnection);
        HTTPQueue.OnConnectionSuccess.AddListener(OnServerConnection);
    }

    protected override void OnDestroyed() => HTTPQueue.OnConnectionSuccess.RemoveListener(OnServerConnection);

    /// <summary>A free recovery may have come or gone.</summary>
    private void OnServerConnection(string command, ApiTavrinResponse response)
    {
        if (command == "stamina/recovery")
            Footer
                .BadgeManager.GetInstance()
                .RequestBadgeList(m_scene_object, [Badge.RULE_AVAILABLE_FREE_STAMINA_RECOVERY], on_finished: null);
    }

    protected override void OnUpdate()
    {
        UserInfo user = UserDataHolder.UserInfo;
        Refresh(user);
        Refresh(UserDataHolder.ItemListMoney);
        m_stamina_premium_recovery_badge.SetActive(
            user.Body is not null
                && user.CurrentStamina < user.StaminaMax // nobody needs it before
                && Footer.BadgeManager.GetInstance().BadgeList.Exists(badge => badge.ruleId == Badge.RULE_AVAILABLE_FREE_STAMINA_RECOVERY)
        );
        if (user.Body is { level: > 0 } body) // a new account has a body before the server tells of it
        {
            // A level from LevelBeforeNews wins over the stored one, so the header can't give the
            // level-up away early.
            int level = LevelBeforeNews() ?? body.level;
            if (m_shown_lv != level)
                m_lv.Text = level.ToCommaString();
            m_shown_lv = level;
            // Compares the stored level, not the shown one: the maximum may have grown although
            // the label still has the old level.
            if (m_prev_lv != body.level)
                m_shown_time = -1; // more stamina fits in, also where it stays full
            m_prev_lv = body.level;
            ShowStamina(user);
        }
        // The first value goes to the label without a run, so the coins wait for real data;
        // otherwise they would start from an unsynchronized count.
        if (!UserDataHolder.ItemListMoney.IsSynchronizedOnce())
            return;
        Run(m_coin, UserDataHolder.ItemListMoney.Coin, ref m_prev_coin);
        Run(m_star_coin, UserDataHolder.ItemListMoney.StarCoin, ref m_prev_star_coin);
    }

    /// <summary>After a race the old level stands until the new one has been told.</summary>
    private static int? LevelBeforeNews() =>
        ExpGetDialog.GetFacade()?.ToldLevel
        ?? (
            SceneStock.Contains(SceneID.RaceManageScene) || SceneStock.Contains(SceneID.ExpGet)
                ? LocalData.GetInstance()?.LevelUp?.oldLevel
                : null
        );

    /// <summary>
    /// Runs every frame, so it must not start a second request while one is under way, nor repeat a
    /// failed one over and over.
    /// </summary>
    private static void Refresh(UserDataBase table)
    {
        if (table.NeedsSynchronize() && !table.IsSynchronizing() && !table.IsSynchronizeError())
            table.Synchronize();
    }

    private void ShowStamina(UserInfo user)
    {
        Run(m_stamina_current_text, user.CurrentStamina, ref m_prev_stamina);
        // Uses the running number rather than the real one, so that gauge and label move together;
        // the 1 prevents a division by zero.
        m_stamina_gauge.FillAmount = (m_prev_stamina ?? 0) / (float)Math.Max(1, user.StaminaMax);
        // The time to full recovery is taken as whole intervals plus the rest of the current one,
        // so the remainder is the wait for the next point. With 1000 seconds to go and an interval
        // of 300, it is 100, shown as 1 and 40.
        long left =
            user.CurrentStamina >= user.StaminaMax
                ? 0
                : (user.StaminaFullyRecoveryTime - TimeUtility.GetNowUnixTime()) % user.StaminaRecoveryIntervalSecond;
        // Full stamina needs a value of its own, because 0 also comes up when the wait is an exact
        // multiple of the interval, and the texts differ.
        long time = user.CurrentStamina >= user.StaminaMax ? long.MaxValue : left;
        if (time == m_shown_time)
            return;
        m_shown_time = time;
        m_stamina_max_text.Text = user.StaminaMax.ToString();
        m_stamina_remaining_time_text.Text =
            time == long.MaxValue
                ? TextTable.GetText("TEXT_ID_STAMINA_MAX")
                : TextTable.GetText("TEXT_ID_STAMINA_RECOVERY_TIME", (int)(left / 60), (int)(left % 60));
    }

    private static void Run(Label? label, int target, ref int? shown)
    {
        if (!label.IsAlive() || shown == target)
            return;
        // Steps by half the distance, rounded down but at least 1, so the target is reached: from
        // 100 to 107 the label shows 103, 105, 106, 107. It works downwards too.
        shown = NextDisplayValue(target, shown);
        label.Text = shown.Value.ToCommaString();
    }

    /// <summary>Half of the way each frame.</summary>
    internal static int NextDisplayValue(int target, int? shown) =>
        shown is not { } from || from == target ? target : from + Math.Sign(target - from) * Math.Max(Math.Abs(target - from) / 2, 1);
}
