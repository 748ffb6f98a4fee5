/*
 * Leads a new player from the first races to the pit box. WaitForData refreshes the machine and
 * item tables, then setup picks the first step from them and from the cleared tutorials. Choosing
 * and building a kit leave for other scenes; naming the machine, naming the racer and the closing
 * talk follow one another here, each started by the callback of the one before. Progress isn't
 * stored in this class, so a player who returns is placed by setup again.
 */
using System.Collections;
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

/// <summary>
/// What follows the first races: a kit, its building, a name for the machine and one for the racer. Which step is due follows from
/// what the player has, so the scene can be entered at any of them.
/// </summary>
[SceneBehaviour]
public sealed class MenuRacerCreate : Component
{
    public enum ProcType
    {
        SelectKit,
        BuildKit,
        RenameMachine,
        RenameRacer,
        Finish,
        Num,
        Invalid = -1,
    }

    [SceneData]
    private AssetBundleImage m_place = null!;
    private SceneObject m_scene_object = null!;
    private ProcType m_proc_type = ProcType.Invalid;

    public static SceneRequest? ChangeScene() => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RacerCreate);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        StartRoutine(WaitForData());
    }

    private IEnumerator WaitForData()
    {
        // setup branches on the counts in these two tables, and other scenes change them, so both
        // are marked dirty and fetched anew on each entry.
        UserDataBase[] tables = [UserDataHolder.MachineList, UserDataHolder.ItemListUnopenedParts];
        foreach (UserDataBase table in tables)
        {
            table.SetDirty();
            table.Synchronize();
        }
        var needs = new Needs(m_scene_object);
        needs.Table(tables);
        yield return needs.Wait();
        // Without the tables setup must not run: empty ones would read as a player who owns
        // nothing and lead to choosing a kit.
        if (needs.HasFailed)
            yield break;
        setup();
    }

    private void setup()
    {
        // Asked from the furthest step back to the first, so the order matters. A player with one
        // machine and one unopened kit goes on to naming, not to building. With no machine and a
        // kit row of quantity 0, the row doesn't count and a kit has to be chosen. Naming the
        // racer is no entry point: whoever stops between the two names starts again with the
        // machine's.
        if (MenuTutorialManager.CheckClear(Definitions.Tutorial.UPDATE_USER_NAME))
            MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Boot);
        else if (MenuUtility.GetMachineCount() > 0)
            startRenameMachine();
        else if (
            UserDataHolder.ItemListUnopenedParts.Any(static item =>
                item.quantity > 0 && ItemID.GetSubCategory(item.itemId) == Protocol.Definitions.Item.SUB_CATEGORY_UNOPENED_KIT
            )
        )
            startBuildKit();
        else
            startSelectKit();
    }

    private void Begin(ProcType step)
    {
        m_proc_type = step;
        // The last step comes after the naming steps, which have already started the music and
        // added the background, and it may run several times.
        if (step == ProcType.Finish)
            return;
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Tutrial);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
    }

    private void startSelectKit()
    {
        Begin(ProcType.SelectKit);
        // The way to the kits goes through EntranceScene, which brings data and bundles up to date
        // before SelectKit opens. The later steps count on that.
        startTalk(
            () =>
                m_scene_object.ChangeScene(
                    SceneID.EntranceScene,
                    m_scene_object,
                    SceneID.SelectKit,
                    new object?[] { new MenuPitboxSelectKit.Opening(MenuPitboxSelectKit.SceneType.RacerCreateSelectKit) }
                ),
            "TEXT_ID_TUTORIAL_1000300_1",
            "TEXT_ID_TUTORIAL_1000300_2"
        );
    }

    private void startBuildKit()
    {
        Begin(ProcType.BuildKit);
        MenuPitboxSelectKit.ChangeScene(MenuPitboxSelectKit.SceneType.RacerCreateBuildKit, 0);
    }

    private void startRenameMachine()
    {
        Begin(ProcType.RenameMachine);
        ShowWorkshop();
        // Asked first, because this step can be entered more than once and the tutorial needs
        // clearing only once.
        if (!MenuTutorialManager.CheckClear(Definitions.Tutorial.MACHINE_SPACE_1_OPEN))
        {
            // RequestClear is given no id, so the active one has to be set before the call. The
            // talk below doesn't wait for the answer.
            MenuTutorialManager.GetInstance().ActiveTutorialId = Definitions.Tutorial.MACHINE_SPACE_1_OPEN;
            MenuTutorialManager.RequestClear(
                static (is_cleared, _) =>
                {
                    if (is_cleared)
                        MenuTutorialManager.GetInstance().ActiveTutorialId = 0;
                }
            );
        }
        startTalk(openNamingForMachine, "TEXT_ID_TUTORIAL_1000400_1");
    }

    /// <summary>Everything has been downloaded by now.</summary>
    private void ShowWorkshop()
    {
        const string PLACES = "Assets/Data/Bundle/xxxxx/Menu/Talk",
            FILE = "CM_Talk_Bg1.png";
        // Without a stock or an address the picture stays as it is and the step goes on.
        if (m_scene_object.AssetBundleStock?.GetAssetBundleAddress(PLACES, FILE) is { } address)
            m_place.SetBundleAndFileName(address.BundleName, FILE, on_end: null);
    }

    private void startRenameRacer()
    {
        Begin(ProcType.RenameRacer);
        startTalk(openNamingForRacer, "TEXT_ID_TUTORIAL_1000400_2");
    }

    private void startFinish()
    {
        Begin(ProcType.Finish);
        startTalk(
            () =>
            {
                // Clearing this tutorial is what ends the whole sequence: from then on setup sends
                // the player to the Boot race instead of a step.
                MenuTutorialManager.GetInstance().ActiveTutorialId = Definitions.Tutorial.UPDATE_USER_NAME;
                MenuTutorialManager.RequestClear(
                    (is_cleared, _) =>
                    {
                        if (!is_cleared)
                        {
                            startFinish(); // an empty scene leads nowhere
                            return;
                        }
                        MenuTutorialManager.GetInstance().ActiveTutorialId = 0;
                        PitBoxScene.ChangeScene();
                    }
                );
            },
            "TEXT_ID_TUTORIAL_1000400_3"
        );
    }

    /// <summary>
    /// The texts are ids, shown in the order given. on_finished runs when the talk scene has
    /// finished, whatever it returns.
    /// </summary>
    private void startTalk(Action on_finished, params string[] texts) =>
        m_scene_object
            .OpenScene(SceneID.Talk, new TalkScene.Arg().SetTexts([.. texts]).SetBackGgoundType(TalkScene.BackgroundTypes.Partial))
            .AddFinishedEvent(_ => on_finished());

    private static string NamingHint => "\n" + TextTable.GetText("TEXT_ID_NAMING_DESCRIPTION_RENAME");

    /// <summary>Nobody goes on without a name.</summary>
    private void openNamingForMachine() =>
        MenuUtility.OpenSceneNamingForMachine(
            slot_index: 0,
            is_named =>
            {
                // The name is read back from the machine in slot 0 after the naming, so the
                // question shows what is stored. A no doesn't restore the old name; it opens the
                // naming again.
                if (is_named)
                    Confirm("TEXT_ID_MACHINE_NAME", MenuUtility.GetMachine(0)?.name ?? "", startRenameRacer, openNamingForMachine);
                else
                    openNamingForMachine();
            },
            flag_finish_dialog: false,
            flag_cancel: false,
            setting_builder: null,
            NamingHint
        );

    private void openNamingForRacer() =>
        MenuUtility.OpenSceneNamingForRacer(
            is_named =>
            {
                // Same loop as for the machine, but the name comes from the local cache, and a yes
                // leads to the closing talk.
                if (is_named)
                    Confirm("TEXT_ID_RACER_NAME", CacheDataHolder.UserName.UserName, startFinish, openNamingForRacer);
                else
                    openNamingForRacer();
            },
            flag_finish_dialog: false,
            flag_cancel: false,
            NamingHint
        );

    /// <summary>
    /// Exactly one of the two actions runs per answer. It takes the place of the naming scene's own
    /// closing dialog, which both callers switch off.
    /// </summary>
    private static void Confirm(string what, string name, Action on_yes, Action on_no) =>
        MenuUtility
            .InstantiateMessageBoxYesNo(TextTable.GetText("TEXT_ID_NAMING_CONFIRM_DECIDE", TextTable.GetText(what), name), yes =>
                (yes ? on_yes : on_no)()
            )
            ?.TakeReturn();
}
