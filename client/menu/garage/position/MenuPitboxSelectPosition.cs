/*
 * Shows the places of the machine on the table and passes taps on them to whoever is listening.
 * AddScene hands over an Opening, OnInitializeEnd unpacks it and hides the screen, and wait loads
 * the player's machines and parts before setup builds the status view. The screen stays hidden
 * until StartSceneInAnimation is called. The scroll position and the chosen icon type live in the
 * manager, so they outlast this scene.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>The machine's places with the parts in them. A tap chooses the place to work on.</summary>
[SceneBehaviour]
public sealed class MenuPitboxSelectPosition : Component
{
    /// <summary>
    /// Num is the count of the real values before it; GetFacade answers null for it.
    /// </summary>
    public enum FacadeType
    {
        SelectPosition,
        Num,
    }

    /// <summary>
    /// The first is how long the layout gets before the list is scrolled. The second turns seconds
    /// into steps for the tutorial scroll, which moves one step a frame.
    /// </summary>
    private const int FRAMES_TO_LAY_OUT = 3,
        FRAMES_A_SECOND = 30;

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private TextTableText m_title = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_obj_position = null!;

    private SceneObject m_scene_object = null!;
    /// <summary>
    /// Stays null when the scene was opened without an Opening; loading and setup are then skipped.
    /// </summary>
    private MenuPitboxManager? m_manager;
    /// <summary>
    /// Null until setup has run, so the methods that reach into it must allow for that.
    /// </summary>
    private MenuStatusParts? m_status_parts;
    private Action<int>? m_clicked_event;
    private Action? m_on_autosetting,
        m_on_visualbody;
    private MenuPitboxManager.ListFlickSe m_list_se = new();

    /// <summary>
    /// Looked up anew at each use, because the model can be exchanged or destroyed while this
    /// screen is open.
    /// </summary>
    private MachineSettingBuilder? Builder => m_manager?.MachineSettingBuilder;

    /// <summary>
    /// Bundles what AddScene passes, so that OnInitializeEnd can recognise it by type and take it
    /// apart in one step.
    /// </summary>
    private sealed record Opening(MenuPitboxManager Manager, Action OnAutoSetting, Action OnVisualBody);

    public static SceneRequest? AddScene(MenuPitboxManager manager, Action on_autosetting, Action on_visualbody) =>
        SceneStock.GetActiveSceneObject()?.AddScene(SceneID.PitboxSelectPosition, new Opening(manager, on_autosetting, on_visualbody));

    public static MenuPitboxSelectPosition? GetFacade(FacadeType type = FacadeType.SelectPosition) =>
        type == FacadeType.SelectPosition
            ? SceneStock.GetSceneObject(SceneID.PitboxSelectPosition)?.FindFacade<MenuPitboxSelectPosition>()
            : null;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg.FirstOrDefault() is Opening opening)
            (m_manager, m_on_autosetting, m_on_visualbody) = opening;
        // Hidden before the loading starts, so the player doesn't see places that are still empty.
        m_obj_base.SetActive(false);
        if (m_manager is not null)
            StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        var needs = new Needs(m_scene_object);
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        yield return needs.Wait();
        // After a failed load nothing is built: m_status_parts stays null, and the lookups for
        // buttons and icons answer null.
        if (needs.HasFailed)
            yield break;
        setup();
    }

    private void setup()
    {
        if (m_manager?.QivInfoManager is not { } known)
            return;
        known.SetupQivInfo();
        known.SetupFlagPosition();
        // Without a builder the accessory count is -1, which sets it apart from a machine with 0
        // places. OnIconType writes the player's choice back to the manager, which is where the
        // next opening reads it.
        if (m_status_parts == null)
            m_status_parts = MenuStatusParts.Instantiate(
                new MenuStatusParts.Arg(MenuStatusParts.InfoType.SelectPosition, Builder?.GetSettingsResult()?.machinePartsSettingList)
                {
                    AttachableRollerPosition = Builder?.GetAttachableRollerPosition(),
                    AccesorySlotCount = Builder?.GetMaxAccessoryCount() ?? -1,
                    Parent = m_obj_position,
                    ScrollRect = m_scroll_rect,
                    IconType = m_manager.PositionIconType,
                    OnIconType = type => m_manager.PositionIconType = type,
                    IsOpenInventory = true,
                    OnSelected = OnClickedButtonIcon,
                    OnAutoSetting = OnClickedButtonAutoSetting,
                    OnVisualBody = OnClickedVisualBodySetting,
                    RegulationDetails = m_manager.GetRacePartsRegulationList(),
                    RegulationEffects = m_manager.GetRaceEffectRegulationList(),
                    PartsUseCounts = m_manager.GetPartsUseCountList(),
                }
            );
        // A scroll position means nothing until the content has its size, so it is set three
        // frames later. The screen may be gone by then, hence the check.
        MenuUtility.WaitCount(FRAMES_TO_LAY_OUT, () =>
        {
            if (!IsDestroyed)
                SetScrollPos(m_manager.ScrollPos);
        });
        m_list_se = new();
        updateView();
    }

    /// <summary>Back from a part's list the player finds the places where he left them.</summary>
    [CalledOnSceneFinished]
    private void OnFinished(object? _)
    {
        if (m_manager is not null)
            m_manager.ScrollPos = GetScrollPos();
    }

    /// <summary>
    /// Reads the machine's current build afresh, so call it through UpdateView after a part has
    /// changed.
    /// </summary>
    private void updateView()
    {
        m_title.text = "TEXT_ID_SETTING";
        m_status_parts
            .OrNull()
            ?.ChangeMachineSetting(
                Builder?.GetSettingsResult()?.machinePartsSettingList,
                Builder?.GetAttachableRollerPosition(),
                Builder?.GetMaxAccessoryCount() ?? -1,
                customize: null
            );
    }

    public void UpdateView() => updateView();

    /// <summary>One listener at a time.</summary>
    public void SetOnClickEvent(Action<int>? action) => m_clicked_event = action;

    /// <summary>1 is the top.</summary>
    public float GetScrollPos() => m_scroll_rect.NormalizedPosition.Y;

    /// <summary>
    /// Changes the vertical position and keeps the horizontal one.
    /// </summary>
    public void SetScrollPos(float normalize_position)
    {
        m_scroll_rect.NormalizedPosition = new Vector2(m_scroll_rect.NormalizedPosition.X, normalize_position);
    }

    public GameObject? GetButtonObject(int button_id) => m_status_parts.OrNull()?.GetButtonObject(button_id);

    public IconParts? GetPositionIcon(MenuUtility.TuneUpPositionIndex position_index) =>
        m_status_parts.OrNull()?.GetPositionIcon(position_index);

    public void StartSceneInAnimation()
    {
        m_obj_base.SetActive(true);
        m_animator.Play("CM_SceneIn");
    }

    /// <summary>For lessons: an even way there.</summary>
    public void StartTutorialScroll(float pos, float time, Action? on_finished)
    {
        StartRoutine(Scroll());

        IEnumerator Scroll()
        {
            // Each step covers the remaining way divided by the remaining steps, which keeps the
            // pace even. With time 0.5 there are 14 steps; from 1 to 0.3 each moves 0.05, first
            // 0.7 / 14, then 0.65 / 13.
            for (float steps = time * FRAMES_A_SECOND - 1; steps > 0; steps--)
            {
                SetScrollPos(GetScrollPos() + (pos - GetScrollPos()) / steps);
                yield return null;
            }
            // Lands exactly on the target despite rounding, and is the whole move when time is 0
            // and the loop doesn't run.
            SetScrollPos(pos);
            on_finished.SafeInvoke();
        }
    }

    /// <summary>
    /// Taps are dropped while the machine has no finished settings, since the screens behind them
    /// work on those.
    /// </summary>
    private bool IsReady => Builder?.GetSettingsResult() is not null;

    public void OnClickedButtonIcon(int position_id)
    {
        if (!IsReady)
            return;
        // The sound follows even when no listener is set.
        m_clicked_event?.Invoke(position_id);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonAutoSetting()
    {
        if (IsReady)
            m_on_autosetting?.Invoke();
    }

    public void OnClickedVisualBodySetting()
    {
        if (IsReady)
            m_on_visualbody?.Invoke();
    }

    /// <summary>
    /// Feeds the list's sound with the position in each update, so it can follow the movement.
    /// </summary>
    protected override void OnUpdate()
    {
        m_list_se.UpdateListFlickSe(m_scroll_rect.NormalizedPosition.Y);
    }
}
