/*
 * Opens the race scene of a running game with different scene arguments and checks what the player
 * gets to see and how the scene is left. Tests that care about the whole way use Play, which fades
 * to the scene, notes each display when it first appears and returns once the scene's closing
 * callback has come. The others fade to the scene themselves, because they have to stop at a
 * certain display and tap or read something there. xUnit creates the class anew for each test
 * case, so each has its own logged-in game, but races within one test share it and have to follow
 * one another.
 */
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Game.Showing;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Tavrin.Server.Races;
using Type = Tavrin.Client.Race.RaceSceneArgs.Type;

namespace Tavrin.Tests.Play;

/// <summary>Every kind of race goes through its own displays, and none leaves the player without a way back.</summary>
public sealed class RaceKindTests : IDisposable
{
    /// <summary>
    /// Expected texts are written in the form that Play returns: display names without the leading
    /// "Race" and without "HUD", in order of appearance, with a space between them.
    /// RacePracticeResultHUD thus reads PracticeResult.
    /// </summary>
    private const string Start = "Paddock Switch Start",
        Practice = "InRace PracticeResult";
    private readonly RunningGame m_game = new();

    /// <summary>
    /// Logging in comes first because the races are made for the profile id in UserDataHolder. Race
    /// falls back to an empty id when there is no user info, while the test of all courses requires
    /// it.
    /// </summary>
    public RaceKindTests() => m_game.LogInWithMachine();

    public void Dispose() => m_game.Dispose();

    /// <summary>One lap.</summary>
    private static RaceResultRecord Race() =>
        ExampleRace.Run(1001, 1, ["A", "D", "A"], UserDataHolder.UserInfo.Body?.profileId ?? "", laps: 1).Record;

    /// <summary>The displays that were seen until the race scene closed.</summary>
    private string Play(RaceSceneManager.SceneArgs args)
    {
        // Grows by the displays that are new at each look, so a display that stays or comes back
        // is listed once, at its first appearance.
        var seen = new List<string>();
        bool is_closed = false;
        // The && binds before the ||, so this takes the ids that begin with "Race" and end with
        // "HUD", and Talk besides.
        SceneID[] displays =
        [
            .. Enum.GetValues<SceneID>().Where(static id => $"{id}".StartsWith("Race") && $"{id}".EndsWith("HUD") || id == SceneID.Talk),
        ];
        // The scene gets its arguments and a callback as a pair. The callback is the sign that the
        // scene has closed, and the polling below ends on it.
        m_game.Scene.FadeScene(SceneID.Race, Color.Black, [args, (Action)(() => is_closed = true)]);
        RaceSceneTests.PlayUntil(m_game, () =>
        {
            // ToArray finishes the query, with its reading of seen, before AddRange changes that
            // list. RaceInRaceHUD becomes "RaceInRace" and then "InRace", while Talk stays as it
            // is. Displays that turn up in the same look are added in the order of the enum.
            seen.AddRange(
                displays
                    .Where(static id => SceneStock.Contains(id))
                    .Select(static id => $"{id}".Replace("HUD", ""))
                    .Select(static name => name.StartsWith("Race") ? name[4..] : name)
                    .Except(seen)
                    .ToArray()
            );
            // Answered after the look at the displays, so what is on the screen at the last poll
            // still counts.
            return is_closed;
        });
        // Nothing is noted any more during this wait. It stands between one race and the next for
        // callers that play several in a row.
        m_game.Wait(240);
        return string.Join(' ', seen);
    }

    /// <summary>
    /// Plays a race for each kind in the table and compares the whole sequence, so a missing,
    /// additional or misplaced display fails the test.
    /// </summary>
    [Fact]
    public void Each_kind_has_its_displays()
    {
        (Type type, string displays)[] kinds =
        [
            (Type.NORMAL, Start),
            (Type.REPLAY, "Paddock Start InRace Result"),
            (Type.WORLD_RACE, Start + " InRace Result"),
            (Type.WORLD_BOSS, Start + " InRace Result"),
            (Type.PVP, Start + " InRace Result"),
            (Type.UGC_OWNER_BATTLE, Start + " InRace Result"),
            (Type.TEAM_COURSE_TIME_ATTACK, Start + " InRace TeamCourseTimeAttackResult"),
            (Type.TEAM_BATTLE, Start + " InRace TeamCourseTimeAttackResult"),
            (Type.TEST_RUN, Practice),
            (Type.COURSE_EDIT_TEST_RUN, Practice),
            (Type.TEAM_BATTLE_TEST_RUN, Practice),
            (Type.UGC_FREE_BATTLE, Practice),
            (Type.UGC_TEST_RUN, Practice + " Talk"),
        ];
        foreach ((Type type, string displays) in kinds)
        {
            // All five practice kinds are given a message, yet only UGC_TEST_RUN expects Talk
            // after its result. The other four thereby check that the message is not shown for
            // them.
            List<NpcMessage>? words = displays.StartsWith(Practice) ? [new NpcMessage { textIdList = ["TEXT_ID_OK"] }] : null;
            // The type stands on both sides only so that a failure names the kind it happened
            // with.
            Assert.Equal(
                (type, displays),
                (
                    type,
                    Play(
                        new RaceSceneManager.SceneArgs
                        {
                            RaceType = type,
                            RaceResult = Race(),
                            NpcMessageList = words,
                        }
                    )
                )
            );
        }
    }

    /// <summary>
    /// Replays a race on each course of the catalogue and compares the texts of the result display
    /// with the ranking that RaceOrder computes from the same rows.
    /// </summary>
    [Fact]
    public void Every_course_ends_with_the_servers_list_on_the_screen()
    {
        string[] machines = [.. ExampleRace.Machines(RaceCatalogue.Default).Select(static machine => machine.Name)];
        // The index walks through the machine names and starts again at the end: with three
        // machines, the fourth course gets the first machine again. The course number also serves
        // as the seed, so each course has a race of its own.
        foreach ((int i, int course) in RaceCatalogue.Default.Courses.Keys.Order().Index())
        {
            // The other lanes get machines made by chance.
            ComputedRace race = ExampleRace.Run(
                course,
                (ulong)course,
                [machines[i % machines.Length]],
                UserDataHolder.UserInfo.Body!.profileId
            );
            List<RaceResultMachine> ranked = RaceOrder.Rank(race.Rows, race.OwnLane, 0);
            bool is_closed = false;
            m_game.Scene.FadeScene(
                SceneID.Race,
                Color.Black,
                [new RaceSceneManager.SceneArgs { RaceType = Type.REPLAY, RaceResult = race.Record }, (Action)(() => is_closed = true)]
            );
            RaceSceneTests.PlayUntil(m_game, () => SceneStock.Contains(SceneID.RaceInRaceHUD));
            m_game.FramesUntil(() => SceneStock.Contains(SceneID.RaceResultHUD));
            m_game.Wait(400);

            // Ranked rows carry only a lane, so the name comes from the run that started there. A
            // ranked lane without a run in the record would fail here.
            string[] racers = [.. ranked.Select(row => race.Record.raceRecordList.Find(run => run.startLane == row.startLane)!.name)];
            // Only rows with a positive time have a time to look for; retired machines have a
            // negative one.
            string[] times = [.. ranked.Where(static row => row.time > 0).Select(static row => RaceUtility.RaceTimeToString(row.time))];
            // Sorting by height gives the texts from top to bottom as the player reads them,
            // whatever the order of the objects in the scene.
            string[] shown =
            [
                .. SceneStock
                    .GetSceneObject(SceneID.RaceResultHUD)!
                    .GetComponentsInChildren<Label>()
                    .OrderByDescending(static label => label.Transform.Position.Y)
                    .Select(static label => label.Text),
            ];
            // Texts other than racers' names drop out. The names left must be in ranking order,
            // and each must be there exactly once.
            Assert.Equal(racers, shown.Where(racers.Contains));
            // If three racers have a time, four texts may match, and the last three are the list.
            Assert.Equal(times, shown.Where(times.Contains).TakeLast(times.Length)); // the own time also stands above the list
            // The scene has to close before the loop fades to it again for the next course.
            RaceSceneTests.PlayUntil(m_game, () => is_closed);
            m_game.Wait(240);
        }
    }

    /// <summary>
    /// Plays the same record twice, once by itself and once by tapping Replay, for two kinds that
    /// end in different result displays.
    /// </summary>
    [Theory, InlineData(Type.WORLD_RACE, SceneID.RaceResultHUD), InlineData(Type.TEST_RUN, SceneID.RacePracticeResultHUD)]
    public void A_race_with_a_special_move_and_a_crash_can_be_watched_again(Type type, SceneID result)
    {
        RaceResultRecord race = Race();
        // Machine index 0 is the player's own machine; its run is the one that gets the marks.
        RaceRecord own = race.raceRecordList.Find(static run => run.machineIndex == 0)!;
        RaceRun.Mark(own, "140000@4,200000@5,800000@8-13,1@17");
        // For the test run, the own run is left alone in the record.
        if (type == Type.TEST_RUN)
            race.raceRecordList.RemoveAll(run => run != own);
        int moves = 0,
            ends = 0;
        m_game.Scene.FadeScene(SceneID.Race, Color.Black, [new RaceSceneManager.SceneArgs { RaceType = type, RaceResult = race }]);
        RaceSceneTests.PlayUntil(m_game, () => SceneStock.Contains(SceneID.RaceInRaceHUD));
        // The director can be found only once the scene has its race camera, so the listeners are
        // attached here. That is still before the marked special move, otherwise the first playing
        // would be missed in the count.
        RaceManager director = RaceUtility.RaceMainCamera!.GetComponentInParent<RaceManager>()!;
        director.OnSpecialMoveStarted += () => moves++;
        director.OnEndRace += _ => ends++;
        m_game.FramesUntil(() => SceneStock.Contains(result));
        m_game.Wait(180);
        Assert.True(director.GetMachineObject(own.startLane)!.ActiveInHierarchy, "the result shows no machine");
        m_game.Tap("Replay");
        // The result display alone would not do as a sign, since the one from the first playing
        // may still be there just after the tap. The second end of the race shows that the replay
        // has really run.
        m_game.FramesUntil(() => ends == 2 && SceneStock.Contains(result));
        // One special move for each playing makes two; a replay that left it out would give one.
        Assert.Equal(2, moves);
    }

    /// <summary>
    /// Goes through the analysis with its two buttons: "next" changes the racer within a view,
    /// "view" leads to the next view.
    /// </summary>
    [Fact]
    public void The_analysis_steps_through_the_racers_in_each_view_that_names_one()
    {
        m_game.Scene.FadeScene(
            SceneID.Race,
            Color.Black,
            [new RaceSceneManager.SceneArgs { RaceType = Type.WORLD_RACE, RaceResult = Race() }]
        );
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.RaceInRaceHUD));
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.RaceResultHUD));
        m_game.Tap("Analysis");
        foreach (string view in (string[])["Top speed", "Average", "Race time", "Skills"])
        {
            m_game.See(view);
            // The name is read before and after the tap, so the test needs no knowledge of who the
            // rivals are, only that there are at least two.
            string before = Rival();
            m_game.Tap("m_button_next");
            Assert.NotEqual(before, Rival());
            m_game.Tap("m_button_view");
        }
        // The last turn of the loop has already tapped on to a fifth view, and there the button
        // must be missing.
        Assert.Null(ScreenSearch.FindTouchable(m_game.App, "m_button_next")); // damage is the own machine's alone

        // Reads the name in the row for the compared racer. Single makes it fail when that row is
        // missing or there is more than one.
        static string Rival() =>
            SceneStock
                .GetSceneObject(SceneID.RaceSpeedMapHUD)!
                .GetComponentsInChildren<SpeedMapRow>()
                .Single(static row => row.GameObject.Name == "m_target_row")
                .GetComponentsInChildren<Label>()
                .First(static label => label.GameObject.Name == "m_text_name")
                .Text;
    }

    /// <summary>
    /// Gives the scene an entry id that the server cannot find. That Play returns at all is already
    /// part of the check, since it waits for the scene to close.
    /// </summary>
    [Theory]
    [InlineData(Type.WORLD_RACE, RaceCategory.OFFICIAL)] // the start signal's request fails
    [
        InlineData(Type.REPLAY, RaceCategory.OFFICIAL),
        InlineData(Type.REPLAY, RaceCategory.USER_CUP),
        InlineData(Type.REPLAY, RaceCategory.UGC_BATTLE)
    ]
    [InlineData(Type.REPLAY, RaceCategory.TEAM_COURSE), InlineData(Type.REPLAY, RaceCategory.TEAM_BATTLE_HIJACK)]
    public void An_entry_that_the_server_does_not_know_leads_out_of_the_race(Type type, int category)
    {
        string seen = Play(
            new RaceSceneManager.SceneArgs
            {
                RaceType = type,
                RaceResult = Race(),
                RaceEntryData = new RaceEntry { raceEntryId = 987654, raceCategory = category },
            }
        );
        // Looks for a part of the text, so it covers Result, PracticeResult and
        // TeamCourseTimeAttackResult alike.
        Assert.DoesNotContain("Result", seen);
        Assert.False(SceneStock.Contains(SceneID.RaceInRaceHUD));
        // The clock belongs to the whole application, so a changed time scale would outlast the
        // race.
        Assert.Equal(1, m_game.App.Clock.TimeScale);
    }

    [Fact]
    public void A_second_lap_of_an_open_course_is_refused()
    {
        RaceResultRecord race = Race();
        // Keeps the first four pieces, so that the course no longer leads back to its start. The
        // runs keep nine records, which reach past one lap of four pieces.
        race.courseData!.sectionList.RemoveRange(4, race.courseData.sectionList.Count - 4);
        race.raceRecordList.ForEach(static run => run.sectionRecordList.RemoveRange(9, run.sectionRecordList.Count - 9));
        race.laps = 2;
        // The record passes the general check, so the refusal below comes from the race scene
        // itself.
        Assert.Null(RaceRecordCheck.FindFault(race));
        // An empty text means that the scene closed without any of the displays having been seen,
        // not even the one of the race.
        Assert.Equal("", Play(new RaceSceneManager.SceneArgs { RaceType = Type.TEST_RUN, RaceResult = race }));
    }

    [Fact]
    public void A_machine_of_unknown_parts_does_not_hold_the_race_up()
    {
        RaceResultRecord race = Race();
        // Two different cases in one race: the second machine has parts with shifted ids, the
        // third has no parts at all. The first machine stays whole.
        race.machineList[1].machinePartsSettingList.ForEach(static setting => setting.parts!.partsId += 77700);
        race.machineList[2].machinePartsSettingList.Clear();
        // The sequence is the same as for a test run with whole machines.
        Assert.Equal(Practice, Play(new RaceSceneManager.SceneArgs { RaceType = Type.TEST_RUN, RaceResult = race }));
    }
}
