/*
 * Lets a course from the editor be tried out. Prepare asks for the preset machine list before the
 * road goes on, Next and Enter hand the editor's manager along, and both ways back end in GoBack.
 * That manager is Road.PrevManager read through Start, which is null when the road carries an
 * object of another type.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>A run over the course on the editor's table, with a machine of the house.</summary>
internal sealed class EditorTestRace(MenuRaceSelectManager road) : RaceKind<MenuEditCourseManager>(road)
{
    public override Footer.TopModeButtonType RoadTab => Footer.TopModeButtonType.Race;

    /// <summary>
    /// The answer's argument is dropped: on_ready follows the request without a look at what came
    /// back.
    /// </summary>
    public override void Prepare(MenuRaceSelectManageScene hub, Action on_ready) => Road.RequestPresetMachineList(_ => on_ready());

    public override void Next(MenuRaceSelectManageScene hub) => hub.setupCourseEditTestRun(Start);

    public override bool ReturnToStart(MenuRaceSelectManageScene hub) => GoBack();

    public override bool LeadsToPage => true;

    public override (RaceSceneManager.SceneArgs.Type Type, int Music) InRace => (RaceSceneManager.SceneArgs.Type.COURSE_EDIT_TEST_RUN, 0);

    public override Footer.TopModeButtonType Tab => Footer.TopModeButtonType.Invalid;

    public override void PlayMusic() { }

    public override string Description => TextTable.GetText("TEXT_ID_UI_TEST_RUN_MACHINE");

    public override void Enter(MenuRaceSelectMachine screen, EntryInfo entry, Machine machine) =>
        screen.executeCourseEditTestRunEntry(Road, Start);

    /// <summary>The editor may still be open below.</summary>
    public override bool GoBack()
    {
        // An editor that is still the active scene is left as it is, since changing to it would
        // open it over itself; otherwise it is opened with the manager the road carries.
        if (!SceneStock.IsActiveScene(SceneID.CourseEditMain))
            MenuEditCourseEdit.ChangeScene(Start, is_prev_manager: true);
        return true;
    }
}
