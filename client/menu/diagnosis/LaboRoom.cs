/*
 * Shared steps of the diagnosis screens: setting up the backdrop, finding the pitbox manager,
 * taking over the machine panel, sending requests and keeping the history list in order. It holds
 * no state of its own and works on the scene, manager, panel or list it is given. A screen gets
 * its manager from FindManager first, then pairs TakePanel with LeavePanel, giving both the same
 * handler.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the screens of the diagnosis have in common.</summary>
internal static class LaboRoom
{
    private const string PLACES = "Assets/Data/Bundle/xxxxx/Menu/Talk";

    public static void RequestLaboBG(SceneObject scene, Image image) =>
        scene.StartRoutine(MenuUtility.LoadAssetBundleSprite(scene, image, PLACES, "Texture/Labo_Bg.png"));

    /// <summary>From back to front: the room, the machine's panel, the screen.</summary>
    public static void StandBehind(SceneObject scene, RectTransform room)
    {
        // Without a background image the room stays under its own parent. Once moved, it hangs
        // outside its screen, which then has to destroy it itself.
        if (SceneStock.GetSceneObject(SceneID.BackGround)?.GetComponentInChildren<Image>() is { } mat)
            room.SetParent(mat.Transform.Parent, keepWorldPlacement: false);
        scene.IsFrontOf = SceneID.PitboxMachineSlot;
    }

    /// <summary>A panel that stands already has its own manager; one that was handed over may have lost its panel on the way.</summary>
    public static MenuPitboxManager FindManager(MenuPitboxManager? given, SceneObject scene)
    {
        var panel = MenuPitboxMachineSlot.GetFacade();
        // The manager of a standing panel wins over the one handed in; a new one is made when both
        // are missing.
        MenuPitboxManager manager = panel?.Manager ?? given ?? MenuPitboxManager.Instantiate();
        // Null when no panel stands, which tells the caller that it still has to add one.
        manager.MachineSlot = panel;
        manager.SceneObject = scene;
        return manager;
    }

    public static void TakePanel(MenuPitboxMachineSlot panel, Action<MenuPitboxPreview?, MachineSetting> on_ar)
    {
        panel.SetActiveTestRace(false);
        panel.SetActiveDetail(true);
        panel.SetActiveNaming(false);
        panel.SetTableOffset(0);
        panel.TakeCamera();
        panel.DefaultFlagWithMachineShadow = false;
        // Assigned, not added: handlers left by another screen are dropped, so the button leads to
        // this one alone.
        panel.OnClickedButtonAr = on_ar;
    }

    public static void LeavePanel(MenuPitboxManager manager, Action<MenuPitboxPreview?, MachineSetting> on_ar)
    {
        if (manager.MachineSlot.OrNull() is not { } panel)
            return;
        // Takes away just this handler. Delegates are equal by target and method, so passing the
        // same method of the same object again is enough.
        panel.OnClickedButtonAr -= on_ar;
        panel.SetActiveStatus(false);
    }

    /// <summary>Every machine that is built brings its shadow along, and here it stands before a picture.</summary>
    public static void HideShadow(MenuPitboxManager? manager) =>
        manager?.MachineSettingBuilder?.SetVisibleShadowForPreview(is_visible: false, with_adjust_position: false);

    public static void OpenHelp(SceneObject scene)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        scene.OpenScene(SceneID.WebView, URLList.Destination.HowToLabo);
    }

    public static void GiveUp(SceneObject scene)
    {
        if (!ErrorTransition.IsInProgress)
            MenuUtility.InstantiateMessageBoxOk(
                "TEXT_ID_NETWORK_UNKNOWN_ERROR",
                () => scene.ChangeScene(SceneID.Title),
                flag_error_se: true
            );
    }

    /// <summary>The answer is none after a failure.</summary>
    public static void Ask<TRequest, T>(SceneObject scene, Command<TRequest, T> command, TRequest request, Action<T?> answered)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => scene.Send(command, request, answer =>
        {
            // The answer may come after the player has left, and the callback would then work on a
            // destroyed scene.
            if (!scene.IsDestroyed)
                answered(answer);
        });

    public static void AskForResult(
        SceneObject scene,
        DiagnoseHistorySlotData slot,
        Action<ApiTavrinResponseDiagnoseUserDiagnoseHistory> on_read
    ) => Ask(scene, Api.DiagnoseUserDiagnoseHistory, new() { diagnoseHistorySlot = slot.diagnoseHistorySlot }, answer =>
        {
            // A failure ends here: on_read isn't called, and the caller's screen stays as it was.
            if (answer is not null)
                on_read(answer);
        });

    public static DiagnoseHistorySlotData? Find(List<DiagnoseHistorySlotData> history, int slot) =>
        history.Find(entry => entry.diagnoseHistorySlot == slot);

    /// <summary>In place of what lay in its slot.</summary>
    public static void Put(List<DiagnoseHistorySlotData> history, DiagnoseHistorySlotData entry)
    {
        // Changes the list in place, so every holder of it sees the new entry. With slots 1, 3, 4
        // and a new 3, the old 3 goes, the new one is appended (1, 4, 3), and sorting gives 1, 3,
        // 4.
        history.RemoveAll(old => old.diagnoseHistorySlot == entry.diagnoseHistorySlot);
        history.Add(entry);
        history.Sort(static (a, b) => a.diagnoseHistorySlot.CompareTo(b.diagnoseHistorySlot));
    }
}
