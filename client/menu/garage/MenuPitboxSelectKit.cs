/*
 * Lets the player pick one of four kits on a turntable and asks the server for it, or opens a kit
 * already owned. Gather reads the Opening and Setup branches on its type: the two build types go
 * straight to requestBuildKit, the others wait for OnClickedButtonDecide, requestSelectKit and
 * TakeKit. In racer creation TakeKit opens the new kit at once; otherwise it leaves the kit closed
 * and goes home. Opening consumes the kit on the server, plays the opening animation and hands
 * over to OpenKitDemoScene, along with the action that leads on afterwards.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Four boxes on a turning table: the player chooses a first kit, or opens one that is owned.</summary>
[SceneBehaviour]
public sealed partial class MenuPitboxSelectKit : MenuScreen
{
    /// <summary>
    /// The RacerCreate types lead on to MenuRacerCreate, the Pitbox ones to the home screen.
    /// PitboxSelectKit leaves the kit closed, while RacerCreateSelectKit opens it on this same
    /// screen.
    /// </summary>
    public enum SceneType
    {
        RacerCreateSelectKit,
        RacerCreateBuildKit,
        PitboxSelectKit,
        PitboxBuildKit,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Both arrays are read at m_select_index, so they must keep the same order and length: index 1
    /// is kit 20102200 and is requested as number 3.
    /// </summary>
    private static readonly int[] KIT_ID_LIST = [20113000, 20102200, 20101200, 20102700],
        s_select_numbers = [4, 3, 1, 2];
    private static readonly int SELECT_KIT_OUT = Animator.Hash("SelectKit_Out"),
        SELECT_KIT_OUT2 = Animator.Hash("SelectKit_Out2"),
        SELECT_KIT_OPEN = Animator.Hash("SelectKit_Open");
    private const int HEAVY_KIT = 20113000,
        MUSIC_BOXING = 33;

    [SceneData]
    private Label m_text_caution = null!;

    [SceneData]
    private Label m_text_kit_name = null!;

    [SceneData]
    private Label m_text_kit_description = null!;

    /// <summary>What only a player who chooses needs.</summary>
    [SceneData]
    private GameObject[] m_obj_choice = [];

    private SceneType m_scene_type = SceneType.Invalid;

    /// <summary>Place of the kit among those that wait, each box counted, as at home.</summary>
    private int m_param;
    /// <summary>
    /// Set while a selection request is under way, so that a second decision sends nothing.
    /// </summary>
    private bool m_flag_request,
        m_is_built;

    protected override string StateIn => m_scene_type == SceneType.PitboxBuildKit ? "SelectKit_In2" : "SelectKit_In";
    protected override bool HasBackGround => false;
    private int SelectedKit => KIT_ID_LIST[m_select_index];

    /// <param name="Kit">Place of the kit among those that wait.</param>
    public sealed record Opening(SceneType Type, int Kit = 0);

    public static SceneRequest? ChangeScene(SceneType scene_type, int param) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.SelectKit, new Opening(scene_type, param));

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without an Opening the type stays Invalid, which Setup treats as a choice.
        if (arg.FirstOrDefault() is Opening opening)
            (m_scene_type, m_param) = opening;
        needs.Table(UserDataHolder.MachineList);
        needs.Then(LoadPictures());
    }

    private IEnumerator PlayToEnd(int state)
    {
        if (!m_animator.IsAlive())
            yield break;
        m_animator.Play(state, 0);
        // Brings the new state in before the first IsEnd test, which could else see the end of the
        // one before.
        m_animator.Advance(0);
        while (!m_animator.IsEnd())
            yield return null;
    }

    protected override void Setup()
    {
        CaptureTable();
        m_text_caution.Text = TextTable.GetText("TEXT_ID_SELECT_MACHINE_CAUTION_LASER");
        if (m_scene_type is SceneType.RacerCreateBuildKit or SceneType.PitboxBuildKit)
        {
            // Counted before the kit is consumed and kept by the closure: with machines in slots 0
            // and 1 the new one is 2. Counting after the build would give 3.
            int slot = Math.Max(0, MenuUtility.GetMachineCount()); // the new machine's
            Action go_on = m_scene_type == SceneType.RacerCreateBuildKit ? static () => MenuRacerCreate.ChangeScene() : () => GoHome(slot);
            // No kit waits, so there is nothing to consume and the way simply leads on.
            if (OwnedKit is not { } kit)
            {
                go_on();
                return;
            }
            // A kit outside the list gives -1, raised to 0, so the first box stands in for it.
            m_select_index = Math.Max(0, Array.IndexOf(KIT_ID_LIST, kit.itemId));
            updateView();
            requestBuildKit(go_on);
        }
        else
        {
            // Begins at the first kit of which there is no machine; when all four have one, -1
            // becomes 0.
            m_select_index = Math.Max(0, Array.FindIndex(KIT_ID_LIST, static kit => !HasMachineOf(kit)));
            updateView();
        }
        if (MenuTutorialManager.GetActiveTutorialId() > 0)
            MenuTutorialManager.ExecuteTutorial(null);
    }

    private static void GoHome(int slot)
    {
        MenuUtility.SelectMachineSlotIndex = slot;
        PitBoxScene.ChangeScene();
    }

    /// <summary>
    /// Worked out anew at each read: with 2 machines and m_param 1 it asks for place 3.
    /// </summary>
    private Item? OwnedKit => PitBoxScene.KitOf(MenuUtility.GetMachineCount() + m_param);

    public void OnClickedButtonDetail()
    {
        SoundUtility.PlayMenuSE_GENERALPRESS();
        MenuPitboxSelectKitDetailDialog.Instantiate(SelectedKit);
    }

    public void OnClickedButtonDecide()
    {
        // Holds the choice still while the question is open. A refusal or a failed request frees
        // it; after a yes it stays held until the answer has come.
        m_flag_enable_change = false;
        SoundUtility.PlayMenuSE_GENERALPRESS();
        bool is_another = HasMachineOf(SelectedKit);
        SelectDialog? question = MenuUtility.InstantiateMessageBoxYesNo(
            is_another ? "TEXT_ID_CONFIRM_SELECT_KIT_AGAIN" : "TEXT_ID_CONFIRM_SELECT_KIT",
            yes =>
            {
                if (yes)
                    requestSelectKit();
                else
                    m_flag_enable_change = true;
            }
        );
        if (!is_another)
            question?.TakeReturn();
    }

    /// <summary>A kit and its body have the same last five digits.</summary>
    private static bool HasMachineOf(int kit) =>
        UserDataHolder.MachineList.Body.machineList.Exists(machine =>
            machine.machinePartsSettingList.Exists(one =>
                one.positionId == Protocol.Definitions.PositionId.BODY && one.parts?.partsId % 100000 == kit % 100000
            )
        );

    private void requestSelectKit()
    {
        if (m_flag_request)
            return;
        m_flag_request = true;
        HTTPConnection call = m_scene_object.HTTPRequest(Api.TutorialMachineSelect, new() { selectId = s_select_numbers[m_select_index] });
        // Both flags go back, or the player could neither change the box nor try again.
        call.OnError.AddListener(_ =>
        {
            m_flag_request = false;
            m_flag_enable_change = true;
        });
        call.OnSuccess.AddListener(_ =>
        {
            m_flag_request = false;
            TakeKit();
        });
    }

    private void TakeKit()
    {
        // The list held here doesn't know the new kit yet, and OwnedKit has to find it.
        UserDataHolder.ItemListUnopenedParts.SetDirty();
        Fetch(
            static needs => needs.Table(UserDataHolder.ItemListUnopenedParts),
            () =>
            {
                if (m_scene_type == SceneType.RacerCreateSelectKit)
                {
                    // The chosen kit is taken as the first that waits, right after the last
                    // machine.
                    m_param = 0;
                    requestBuildKit(static () => MenuRacerCreate.ChangeScene());
                    return;
                }
                HideChoice();
                UserDataHolder.UserInfo.SetDirty();
                MenuTutorialManager.ClearTutorial(null);
                // Going home waits for the exit animation and the picture. The slot is the machine
                // count, one past the last machine.
                Fetch(
                    needs =>
                    {
                        needs.Then(PlayToEnd(SELECT_KIT_OUT));
                        needs.Then(StandingPicture.StandFromNow()); // the boxes have gone
                    },
                    static () => GoHome(MenuUtility.GetMachineCount())
                );
            }
        );
    }

    private void HideChoice()
    {
        foreach (GameObject part in m_obj_choice)
            part.SetActive(false);
    }

    private void requestBuildKit(Action on_finished)
    {
        if (OwnedKit is not { } kit)
        {
            // it is the player's, but the list of it hasn't come: the next start goes on from here
            ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.HttpConnectionUnknownError);
            return;
        }
        HideChoice();
        HTTPConnection call = m_scene_object.HTTPRequest(
            Api.ItemConsume,
            new()
            {
                consumeItemList =
                [
                    new ConsumeItem
                    {
                        itemId = kit.itemId,
                        rarity = kit.rarity,
                        consumeQuantity = 1,
                    },
                ],
            }
        );
        // No error listener is added here: a failure leads to the title, not back to a screen
        // whose choice is hidden.
        call.IsForceBackToTitleOnError = true;
        call.OnSuccess.AddListener(_ =>
        {
            UserDataHolder.MachineList.SetDirty();
            UserDataHolder.ItemListParts.SetDirty();
            UserDataHolder.ItemListUnopenedParts.SetDirty();
            StartRoutine(procWaitOpenKitAnimation(on_finished));
        });
    }

    /// <summary>After the film of its building the way leads on: the opened box would show once more.</summary>
    [CalledOnSceneBack]
    private void OnBack()
    {
        if (m_is_built)
            m_obj_base.SetActive(false);
    }

    private IEnumerator procWaitOpenKitAnimation(Action on_finished)
    {
        m_flag_enable_change = false;
        Lock(true);
        // Racer creation plays an exit first; the pitbox lets the animation already running come
        // to its end.
        if (m_scene_type is SceneType.RacerCreateSelectKit or SceneType.RacerCreateBuildKit)
            yield return PlayToEnd(SELECT_KIT_OUT2);
        else
            while (!m_animator.IsEnd())
                yield return null;
        SoundUtility.PlayBGM(MUSIC_BOXING);
        SoundUtility.PlayMenuSE(OutGame_SE.BoxingStaging_Open);
        yield return PlayToEnd(SELECT_KIT_OPEN);
        Lock(false);
        // Set before the scene changes, so that OnBack finds it on the return.
        m_is_built = true;
        OpenKitDemoScene.OpenScene(SelectedKit, on_finished);
    }
}
