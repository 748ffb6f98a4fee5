/*
 * Plays the announcement of a draw as a chain of callbacks. The manager's answer starts ShowLogo,
 * the loaded logo and background start ShowItem, which calls itself for the next featured item,
 * and ShowAll brings the final picture. Skipping jumps straight to ShowAll, and m_is_finishing
 * then keeps stages that are still loading from going on. End reports to the opener through
 * m_on_finished, or closes the scene if no callback was given. The draw button leaves by its own
 * way and keeps End from reporting.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Announces a draw over the home screen: its logo, each featured item, then all of them together. The caller closes it.</summary>
[SceneBehaviour]
public sealed class MenuPitboxNotificationDemo : Component
{
    private const float TimeSkipVisible = 4;
    private const int BGM_HOME = 1;

    [SceneData]
    private MenuGashaNotificationDemoBg m_demo_bg = null!;

    [SceneData]
    private MenuGashaNotificationDemoLogo? m_demo_logo;

    [SceneData]
    private MenuGashaNotificationDemoParts? m_demo_parts;

    [SceneData]
    private MenuGashaNotificationDemoFinish m_demo_finish = null!;

    [SceneData]
    private ButtonEx m_obj_button_skip = null!;

    [SceneData]
    private GameObject m_obj_last = null!;

    private SceneObject m_scene_object = null!;
    private Banner? m_banner_data;
    private Action? m_on_finished;
    private string m_logo_name = "",
        m_bg_name = "",
        m_chara_name = "";
    private List<PickupItem> m_pickup_item_list = [];
    private Sprite? m_sprite_logo;
    private readonly List<Sprite> m_sprite_parts_list = [];
    private float m_skip_visible_time;
    private bool m_is_finishing,
        m_has_ended,
        m_leads_to_draw;

    private int Campaign => m_banner_data?.lotteryCampaignId ?? 0;

    private sealed record Opening(MenuPitboxManager? Manager, Banner Banner, Action? OnFinished);

    public static SceneRequest? OpenScene(MenuPitboxManager? manager, Banner banner_data, Action? on_finished) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.NotificationDemo, new Opening(manager, banner_data, on_finished));

    public static MenuPitboxNotificationDemo? GetFacade() =>
        SceneStock.GetSceneObject(SceneID.NotificationDemo)?.FindFacade<MenuPitboxNotificationDemo>();

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // Without an Opening there is no banner, Campaign is 0 and the manager is created here.
        var opening = arg.FirstOrDefault() as Opening;
        m_banner_data = opening?.Banner;
        m_on_finished = opening?.OnFinished;
        MenuPitboxManager manager = opening?.Manager ?? MenuPitboxManager.Instantiate();
        manager.SceneObject ??= scene_obj; // the home screen's goes on calling from there
        manager.RequestNotificationDemo(Campaign, (logo, background, person, items) =>
        {
            // The answer can come after the scene has gone; a destroyed component compares equal
            // to null.
            if (this == null)
                return;
            m_logo_name = logo;
            m_bg_name = background;
            m_chara_name = person;
            // Null items end the scene before the history entry is made, so a refused draw still
            // counts as unseen at home.
            if (items is null)
            {
                End();
                return;
            }
            CacheDataHolder.NotificationDialogHistory.Add(m_banner_data);
            ShowLogo([.. items.Where(static item => item.pickupDisplayFlag)]);
        });
    }

    /// <summary>The draw has the same music, which goes on.</summary>
    protected override void OnDestroyed()
    {
        if (!m_leads_to_draw)
            SoundUtility.PlayBGM(BGM_HOME);
    }

    private void ShowLogo(List<PickupItem> items)
    {
        m_pickup_item_list = items;
        m_demo_logo!.GameObject.SetActive(true);
        m_demo_logo.ChangeInfo(m_logo_name, sprite =>
        {
            if (m_is_finishing || this == null)
                return;
            // Kept for the final picture. After an early skip it is still null, and ShowAll hands
            // it on like that.
            m_sprite_logo = sprite;
            m_demo_bg.ChangeInfo(m_bg_name, () => ShowItem(0));
        });
    }

    private void ShowItem(int index)
    {
        if (m_is_finishing || m_demo_parts.OrNull() is not { } stage)
            return;
        stage.GameObject.SetActive(true);
        // With three items the indices run 0, 1, 2, then 2 + 1 < 3 fails and ShowAll follows. An
        // empty list still gets one pass with a null item.
        stage.ChangeInfo(
            Campaign,
            m_pickup_item_list.ElementAtOrDefault(index),
            () => Drop(ref m_demo_logo),
            sprite =>
            {
                if (m_is_finishing || this == null)
                    return;
                // Missing pictures are left out, so this list can be shorter than the item list
                // and the two indices need not match.
                if (sprite is not null)
                    m_sprite_parts_list.Add(sprite);
                if (index + 1 < m_pickup_item_list.Count)
                    ShowItem(index + 1);
                else
                    ShowAll();
            }
        );
    }

    private void ShowAll()
    {
        if (m_is_finishing)
            return;
        // Set before the loading starts: callbacks of the earlier stages see it and stop, a second
        // skip returns above, and OnUpdate hides the key.
        m_is_finishing = true;
        m_demo_bg.ChangeInfo(m_bg_name, () =>
        {
            m_demo_finish.GameObject.SetActive(true);
            m_demo_finish.ChangeInfo(
                MenuGashaNotificationDemoFinish.DemoType.Pitbox,
                Campaign,
                m_logo_name,
                m_chara_name,
                m_pickup_item_list,
                m_sprite_logo,
                sprite_chara: null,
                m_sprite_parts_list,
                () =>
                {
                    Drop(ref m_demo_logo);
                    Drop(ref m_demo_parts);
                    m_obj_last.OrNull()?.SetActive(true);
                },
                End
            );
        });
    }

    private static void Drop<T>(ref T? stage)
        where T : Component
    {
        // Clears the caller's field through the reference. ShowItem hands out the logo's Drop with
        // each item, so the field may already be null here.
        Destroy(stage.OrNull()?.GameObject);
        stage = null;
    }

    private void End()
    {
        // The last stage's callback and a tap both lead here; the flag lets only the first
        // through, or home's chain of pop-ups would go on twice.
        if (m_has_ended || this == null)
            return;
        m_has_ended = true;
        if (m_on_finished is not null)
            m_on_finished();
        else
            m_scene_object.CloseSelfScene();
    }

    /// <summary>The key to skip comes with a touch and stays for a while.</summary>
    protected override void OnUpdate()
    {
        // Presses while the key is visible don't prolong its time; only when the countdown has
        // reached zero can a press bring it again.
        if (m_skip_visible_time > 0)
            m_skip_visible_time -= App.Current.Clock.Delta;
        else if (!m_is_finishing && (CommonInput.IsPush(0) || App.Current.Input.IsBackReleased))
        {
            ButtonExEscManager.NotifyExecuteESC(); // the first press only brings the key
            m_skip_visible_time = TimeSkipVisible;
        }
        m_obj_button_skip.GameObject.SetActive(m_skip_visible_time > 0 && !m_is_finishing);
    }

    public void OnClickedButtonSkip() => ShowAll();

    /// <summary>Anywhere on the last picture.</summary>
    public void OnTappedLast() => End();

    public void OnClickedButtonDraw()
    {
        if (m_has_ended)
            return;
        // Blocks End, so m_on_finished isn't called and home doesn't bring its next pop-up while
        // the player goes to the draw.
        m_has_ended = true;
        // Home saves the history as its chain goes on, which End would have set off; on this way
        // out it has to be saved here.
        CacheDataHolder.NotificationDialogHistory.Save();
        OnClickedButtonClose();
        // OnDestroyed reads this flag, so it must be set by then. If the change of scene yields
        // null, it stays false and the home music returns.
        m_leads_to_draw =
            SceneStock.GetSceneObject(SceneID.Pitbox)?.ChangeScene(SceneID.GashaTop, new MenuGashaTop.Opening { CampaignId = Campaign })
                is not null;
    }

    public void OnClickedButtonClose()
    {
        m_scene_object.CloseSelfScene();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }
}
