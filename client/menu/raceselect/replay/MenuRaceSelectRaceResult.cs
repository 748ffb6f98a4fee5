/*
 * Rebuilds the result screen of a past race from the server's records. Gather asks for the race
 * record, then for the additional result info and a picture of each machine; Setup runs on what
 * was gathered, and either opens the result HUD or, without a record, goes straight back. The
 * HUD's answer decides between WatchAgain and GoBack. m_race_result identifies the race
 * throughout, while m_record, m_result and m_pictures are filled by callbacks and must be complete
 * before Show reads them.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>Shows the result of a past race as after the race itself; from there it can be watched again.</summary>
[SceneBehaviour]
public sealed class MenuRaceSelectRaceResult : MenuScreen
{
    private sealed record Opening
    {
        /// <summary>
        /// An opening without arguments falls back to the shared manager and has no race, so Setup
        /// leads back.
        /// </summary>
        public MenuRaceSelectManager Manager { get; init; } = GetInstance();
        public RaceResult? Race { get; init; }

        /// <summary>To which the player returns.</summary>
        public SceneID Entrance { get; init; }
    }

    private const int PICTURE_WIDTH = 220,
        PICTURE_HEIGHT = 160;

    [SceneData]
    private Celebration m_own_machine = null!;

    [SceneData]
    private MachineImageCreator m_machine_image_creator = null!;

    /// <summary>
    /// Pictures by lane number. A lane may hold null if no picture came of it.
    /// </summary>
    private readonly Dictionary<int, Texture?> m_pictures = [];
    private MenuRaceSelectManager m_manager = null!;
    private RaceResult? m_race_result;
    private RaceResultRecord? m_record;
    private ApiTavrinResponseRaceResultInfo? m_result;
    private SceneID m_entrance_scene;

    public static SceneRequest? ChangeScene(MenuRaceSelectManager manager, RaceResult race_result, SceneID entrance_scene) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.RaceSelectRaceResult,
                new Opening
                {
                    Manager = manager,
                    Race = race_result,
                    Entrance = entrance_scene,
                }
            );

    /// <summary>
    /// For callers that know just id and category: those are the two fields of the race read here,
    /// the rest comes from the requested record.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuRaceSelectManager manager, long race_entry_id, int race_category, SceneID entrance_scene) =>
        ChangeScene(manager, new RaceResult { raceEntryId = race_entry_id, raceCategory = race_category }, entrance_scene);

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager;
        m_race_result = opening.Race;
        m_entrance_scene = opening.Entrance;
        m_manager.SceneObject = m_scene_object;
        // These scenes may still be open from the screen before, and the result is shown without
        // them.
        foreach (SceneID id in new[] { SceneID.Footer, SceneID.MenuCourseModel, SceneID.MenuMachineModel })
            m_scene_object.CloseSceneWithTag(id);
        // No race means nothing to ask for; m_record stays null and Setup goes back.
        if (m_race_result is not { } past)
            return;
        needs.Answer((Action done) => m_manager.RequestRacePreResult(past.raceEntryId, past.raceCategory, StartType.Replay, 1, (_, race) =>
                {
                    // May be null if the request brought nothing. done() is called all the same,
                    // or the screen would wait without end.
                    m_record = race?.raceResultData;
                    done();
                }));
        // The record must have arrived before this step, because the info, the own machine and the
        // pictures all depend on it.
        needs.Then(() =>
        {
            if (m_record is not { } record)
                return;
            needs.Answer((Action done) => m_manager.RequestRaceResultInfo(past.raceEntryId, past.raceCategory, info =>
                    {
                        m_result = info;
                        done();
                    }));
            // The player's own machine is found by profile id among those of the race.
            m_own_machine.Machine = record.machineList.Find(static machine => machine.profileId == UserDataHolder.UserInfo.Body.profileId);
            SceneRequest? studio = m_scene_object.AddScene(SceneID.MachineImageCapture);
            needs.Scene(studio);
            // A further step, since the studio's facade can be looked up only after its scene has
            // loaded.
            needs.Then(() => Photograph(needs, record, studio?.LoadedSceneObject?.FindFacade<MachineImageCapture>()));
        });
    }

    private void Photograph(Needs needs, RaceResultRecord record, MachineImageCapture? studio)
    {
        m_machine_image_creator.SetMachineImageCapture(studio);
        RaceUtility.Result.SetupResultList(own_profile_id: "", record, is_racer_class: false, out List<RankData> rows);
        // Rows and settings are paired by position, so the settings have to be made from these
        // very rows. Zip stops at the shorter list.
        foreach ((RankData row, MachineSetting machine) in rows.Zip(RaceUtility.Result.SetupResultMachineSettings(rows, record)))
            needs.Answer(
                (Action done) =>
                    m_machine_image_creator.CreateTexture(
                        this,
                        PICTURE_WIDTH,
                        PICTURE_HEIGHT,
                        MachineImageCreator.MachineDirection.Left,
                        machine,
                        picture =>
                        {
                            // Keyed by lane rather than by position: Show builds its rows anew
                            // with other arguments, and the lane still finds the right picture.
                            m_pictures[row.LaneNo] = picture;
                            done();
                        }
                    )
            );
    }

    protected override void Setup()
    {
        if (m_record is { } record)
            Show(record, m_result, m_entrance_scene);
        else
            GoBack(m_entrance_scene);
    }

    private void Show(RaceResultRecord record, ApiTavrinResponseRaceResultInfo? result, SceneID entrance_scene)
    {
        // Built a second time, now with the player's own id and racer class, for display rather
        // than for the pictures.
        RaceUtility.Result.SetupResultList(UserDataHolder.UserInfo.Body.profileId, record, is_racer_class: true, out List<RankData> rows);
        // The info may be missing; the rows then rest on the record alone, and the tips below stay
        // null.
        RaceUtility.Result.UpdataRaceResult(result?.raceResultInfoList, rows);
        m_scene_object
            .OpenScene(
                SceneID.RaceResultHUD,
                new RaceResultHUD.SceneArgs
                {
                    RaceName = record.name,
                    ResultList = rows,
                    Pictures = m_pictures,
                    IsLookedAtAgain = true,
                    SettingList = RaceUtility.Result.SetupResultMachineSettings(rows, record),
                    RaceResultAdviceHintsTipsUrlList = result?.raceResultAdviceHintsTipsUrlList,
                    ResultBgmType = RaceUtility.Result.ResultBgmType.ResultGpNo1,
                    CourseIdForBestMachineRegister = record.courseData?.courseId ?? 0,
                }
            )
            .AddFinishedEvent(answer => MenuUtility.WaitCount(1, () =>
                {
                    // Only a plain true means watching again; any other way of closing the HUD,
                    // null included, goes back. This runs one count after the finished event, not
                    // within it.
                    if (answer is true)
                        WatchAgain();
                    else
                        GoBack(entrance_scene);
                }));
    }

    private void WatchAgain()
    {
        // Set before the change of scene, which is given the same manager.
        m_manager.SelectRaceType = RaceType.SeasonCupHistory;
        MenuRaceSelectManageScene.ChangeSceneRace(
            m_manager,
            new RaceEntry
            {
                raceEntryId = m_race_result!.raceEntryId,
                raceCategory = m_race_result.raceCategory,
                status = 1,
            },
            1,
            StartType.Replay,
            on_finished: null
        );
    }

    /// <summary>
    /// A player who came from the race manage scene returns to the season cup, from anywhere else
    /// to its history.
    /// </summary>
    private void GoBack(SceneID entrance_scene) =>
        MenuRaceSelectManageScene.ChangeScene(
            m_manager,
            entrance_scene == SceneID.RaceManageScene ? RaceType.SeasonCup : RaceType.SeasonCupHistory
        );
}
