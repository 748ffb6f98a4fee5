/*
 * Serves as the hub from which a machine's body is dressed. ChangeScene packs an Opening, Gather
 * reads it and has the body's cuts fetched when none were handed over, and Setup then shows the
 * machine. The cut, colour and sticker buttons all end in GoOn, which may put a notice first and
 * sets m_flag_dressing_room before the next screen opens. OnDestroyed reads that flag to tell
 * going on from leaving, and only resets the tried dress-up when it is false.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The ways to dress the machine's body. What was tried stays on the model from one of them to the next, and comes off on the way
/// out.</summary>
[SceneBehaviour]
public sealed class MenuDressUpTop : DressingScreen
{
    public sealed record Opening
    {
        public MenuPitboxManager? Manager { get; init; }

        /// <summary>The cuts that the body offers; none = they are asked for.</summary>
        public List<DressUp>? DressUps { get; init; }
        /// <summary>
        /// Only counts together with DressUps: when that list is null, AskForCuts sets the limit to
        /// 0 and then takes the one from the answer.
        /// </summary>
        public int LighteningLimit { get; init; }

        /// <summary>The machine is shown over the whole screen at once.</summary>
        public bool IsPreview { get; init; }
    }

    [SceneData]
    private ButtonEx[] m_button_list = [];

    [SceneData]
    private GameObject m_obj_trying = null!;

    /// <summary>
    /// Null means that the cuts are still to be asked for, while an empty list means that the body
    /// offers none. ToCuts depends on the difference.
    /// </summary>
    private List<DressUp>? m_dress_up_list;
    private int m_lightening_limit;
    /// <summary>
    /// m_flag_dressing_room turns true in GoOn alone and is never set back, since the screen is on
    /// its way out by then.
    /// </summary>
    private bool m_flag_preview,
        m_flag_dressing_room;

    private protected override VisualBodyManager? Look => null;

    /// <summary>
    /// Returns null and opens nothing when there is no active scene object.
    /// </summary>
    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        List<DressUp>? dress_up_list,
        int lightening_limit,
        bool flag_preview = false
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.DressUpTop,
                new Opening
                {
                    Manager = manager,
                    DressUps = dress_up_list,
                    LighteningLimit = lightening_limit,
                    IsPreview = flag_preview,
                }
            );

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_dress_up_list = opening.DressUps;
        m_lightening_limit = opening.LighteningLimit;
        m_flag_preview = opening.IsPreview;
        AskForDressing(needs, opening.Manager);
        m_manager.PrevManager = null;
        // AskForCuts reads Body the moment it runs, so it is queued behind the needs of
        // AskForDressing instead of being called here.
        if (m_dress_up_list is null)
            needs.Then(() => AskForCuts(needs));
        needs.Footer(() => new(Footer.TopModeButtonType.Machine) { on_back = OnClickedButtonClose, flag_esc_home = true });
    }

    /// <summary>What the body on the table offers.</summary>
    private void AskForCuts(Needs needs)
    {
        // The old cuts go first, so that those of the previous body can't stay behind for a new
        // one. Without a body nothing is requested, and the empty list and the limit 0 are the
        // result.
        m_dress_up_list = [];
        m_lightening_limit = 0;
        if (Body is { } body)
            needs.Answer((Action done) => m_manager.RequestDressUpDressUpList(body.partsId, (list, limit) =>
                    {
                        m_dress_up_list = list;
                        m_lightening_limit = limit;
                        // Comes last, because whoever waits for this answer goes on to read the
                        // list and the limit.
                        done();
                    }));
    }

    protected override void Setup()
    {
        ShowMachine(MenuStatusMain.SceneType.OtherDetail, has_arrows: true);
        TurnMachineTo(Definitions.PositionId.CHASSIS);
        if (m_flag_preview)
            Panel?.OnClickedButtonPreview();
        updateView();
        executeTutorial();
    }

    private void updateView()
    {
        // Without a body there is nothing to dress, so the whole list of buttons is locked.
        foreach (ButtonEx button in m_button_list)
            button.IsInteractable = Body is not null;
        // A null difference fails the pattern just as an empty one does, so the mark is hidden in
        // both cases.
        m_obj_trying.SetActive(MenuPitboxManager.GetDressupListDiffarence(Builder?.GetSettingsResult()) is { Count: > 0 });
    }

    /// <summary>
    /// Cuts belong to a body, so another machine needs its own list before the buttons are judged
    /// anew.
    /// </summary>
    private protected override void OnMachineChanged() => Fetch(AskForCuts, updateView);

    public void OnClickedButtonLightening() => ToCuts(MenuDressUpLightening.MenuType.Lightening);

    public void OnClickedButtonMesh() => ToCuts(MenuDressUpLightening.MenuType.Mesh);

    /// <summary>
    /// Goes on without waiting for the cuts, so the list is passed as it stands, even when it is
    /// null.
    /// </summary>
    public void OnClickedButtonBodyOption() => ToPlates(MenuDressUpLightening.MenuType.BodyOption);

    public void OnClickedButtonColor() => ToItems(MenuDressUpSelectItem.MenuType.Color);

    public void OnClickedButtonSticker() => ToItems(MenuDressUpSelectItem.MenuType.Sticker);

    /// <summary>A list that didn't come is asked for again: without it every body would seem to have no cuts.</summary>
    private void ToCuts(MenuDressUpLightening.MenuType menu)
    {
        if (m_dress_up_list is not null)
            ToPlates(menu);
        else
            Fetch(AskForCuts, () =>
            {
                // Tested again because the answer itself may have put null into the list; the
                // button then leads nowhere and can be pressed again.
                if (m_dress_up_list is not null)
                    ToPlates(menu);
            });
    }

    private void ToPlates(MenuDressUpLightening.MenuType menu) =>
        GoOn(manager => MenuDressUpLightening.ChangeScene(manager, menu, m_dress_up_list, m_lightening_limit, visual_body_manager: null));

    /// <summary>
    /// Colours and stickers share one screen and differ only in the menu type. Like the body
    /// option, they pass the list on unchecked.
    /// </summary>
    private void ToItems(MenuDressUpSelectItem.MenuType menu) =>
        GoOn(manager =>
            MenuDressUpSelectItem.ChangeScene(
                manager,
                menu,
                slot_index: -1,
                m_dress_up_list,
                m_lightening_limit,
                dress_up_room: null,
                visual_body_manager: null
            )
        );

    /// <summary>Told once a machine: what is chosen here isn't seen while a second body covers it.</summary>
    private static long s_told_machine_id;

    /// <summary>
    /// Runs change_scene at once or after the player has confirmed the notice. Only the last
    /// machine told is remembered: going from machine 1 to 2 and back to 1 shows the notice three
    /// times if both wear a visual body.
    /// </summary>
    private void GoOn(Action<MenuPitboxManager> change_scene)
    {
        if (Builder is null)
            return;
        if (
            MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is { } machine
            && machine.machineId != s_told_machine_id
            && new VisualBodySetting(machine.machinePartsSettingList).currentVisualSettingInfo.existsVisualSetting
        )
        {
            // Has to be set before the message opens, because its button calls GoOn again, and
            // that call only gets past the check when the id matches.
            s_told_machine_id = machine.machineId;
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_DRESSUP_BELOW_VISUAL_BODY", () =>
            {
                // The message can be answered after this screen is gone, and then no scene may be
                // changed from here.
                if (!IsDestroyed)
                    GoOn(change_scene);
            });
            return;
        }
        // Set before the scene changes, since OnDestroyed reads it and would otherwise take off
        // what the next screen should still show.
        m_flag_dressing_room = true;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        change_scene(m_manager);
    }

    /// <summary>
    /// Doesn't pass through GoOn: the notice isn't needed on the way to the visual body itself, and
    /// the flag stays false, so the tried dress-up is reset when this screen goes.
    /// </summary>
    public void OnClickedButtonVisualBody()
    {
        if (Builder is not null)
            MenuVisualBody.ChangeScene(m_manager, MenuVisualBody.BackMode.DressUp, visual_body_manager: null);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        PitBoxScene.ChangeScene(m_manager);
    }

    public void OnClickedButtonHelp()
    {
        openSceneWebView(null);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>
    /// When the page can't be opened, on_finished is called at once, so a caller that waits for it
    /// still gets its turn.
    /// </summary>
    private void openSceneWebView(Action? on_finished)
    {
        if (m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToDressUp1) is { } page)
            page.AddFinishedEvent(_ => on_finished?.Invoke());
        else
            on_finished?.Invoke();
    }

    private void executeTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (_, _, _, flag_web_view) =>
            {
                if (IsDestroyed)
                    return;
                // executeTutorial is handed over as the callback, so the tutorial is run again
                // when the web page has finished.
                if (flag_web_view)
                    openSceneWebView(executeTutorial);
                MenuTutorialManager.ClearTutorial(null);
            }
        );

    protected override void OnDestroyed()
    {
        if (!m_flag_dressing_room)
            MenuDressUpSelectItem.ResetDressupBody(Builder);
        base.OnDestroyed();
    }
}
