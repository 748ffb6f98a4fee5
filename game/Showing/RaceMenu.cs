/*
 * Fills the development launcher with items that start races. Register starts a routine that looks
 * for a launcher in each frame and fills each new one once. The items for machine and kind only
 * store a choice in the static fields; an item that starts a race reads them when it is chosen.
 * Show then logs in if needed, has the race computed and fades to the race scene.
 */
using System.Collections;
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Records;
using Tavrin.Racing;

namespace Tavrin.Game.Showing;

/// <summary>Puts races into the development launcher: every catalogue course, with any machine.</summary>
public static class RaceMenu
{
    /// <summary>
    /// Static, so both choices outlast the launcher they were made in. A change counts from the
    /// next race on.
    /// </summary>
    private static string s_machine = ExampleRace.Random;
    private static RaceSceneManager.SceneArgs.Type s_kind = RaceSceneManager.SceneArgs.Type.REPLAY;

    public static void Register(App app) => app.Routines.Start(FillLaunchers());

    private static IEnumerator FillLaunchers()
    {
        DebugLauncher? filled = null;
        while (true)
        {
            // Without the comparison the groups would be added again in every frame. A launcher
            // that replaces the last one is another object and is filled too.
            if (DebugLauncher.GetDebugLauncer() is { } launcher && launcher != filled)
            {
                filled = launcher;
                AddGroups();
                RoadMenu.AddGroup();
            }
            yield return null;
        }
    }

    private static void AddGroups()
    {
        RaceCatalogue catalogue = RaceCatalogue.Default;
        // Without either group nothing more is added here, and it isn't tried again for this
        // launcher.
        if (DebugLauncher.AddGroup("Race: machine") is not { } machines || DebugLauncher.AddGroup("Race: course") is not { } courses)
            return;
        foreach (
            string name in ExampleRace
                .Machines(catalogue)
                .Select(static machine => machine.Name)
                .Prepend(ExampleRace.Random)
                .Append("F" + ExampleRace.Drum)
        )
            machines.AddItem(name, () =>
            {
                s_machine = name;
                return false;
            });
        if (DebugLauncher.AddGroup("Race: kind") is { } kinds)
            foreach (RaceSceneManager.SceneArgs.Type kind in Enum.GetValues<RaceSceneManager.SceneArgs.Type>())
                kinds.AddItem($"Kind {kind}", () =>
                {
                    s_kind = kind;
                    return false;
                });
        foreach (CatalogueCourse? course in catalogue.Courses.Values.OrderBy(static course => course.CourseId))
            courses.AddItem($"{course.Name}, {course.Lanes} lanes", () => Show(() => Run(course.CourseId)));
        courses.AddItem("A broken race", () => Show(() =>
            {
                RaceResultRecord race = Run(catalogue.Courses.Keys.Min());
                // One past the last valid index: with 12 machines these are 0 to 11, and the
                // record now names 12. So a race can be started whose record points at no machine.
                race.raceRecordList[0].machineIndex = race.machineList.Count;
                return race;
            }));
        // The marks are written as RaceRun.Mark reads them, a status in hex before the @ and
        // records counted from 0 behind it: "5@45" adds 5 to the forty-sixth record of the run.
        courses.AddItem("A rival is lapped", () => Show(() => Marked("5@45", machine: 1)));
        courses.AddItem("The own machine is lapped", () => Show(() => Marked("5@45")));
        courses.AddItem("The own machine flies off", () => Show(() => Marked("1@17")));
        courses.AddItem("The own machine leaps", () => Show(() => Marked("140000@4,200000@5,800000@8-13")));
        if (DebugLauncher.AddGroup("Race: shown now") is { } shown)
        {
            shown.AddItem("Save its record", () =>
                DebugPreRaceAdapter.SaveRaceData(
                    DebugPreRaceAdapter.OnRequestRaceData?.Invoke(),
                    $"{TimeUtility.FormatDate(TimeUtility.GetNowUnixTime())}.json"
                )
            );
            shown.AddItem("Hide or show the displays", () =>
            {
                DebugPreRaceAdapter.IsVisibleInRaceHUD = !DebugPreRaceAdapter.IsVisibleInRaceHUD;
                return true;
            });
        }
    }

    /// <param name="machine">0 = the own one.</param>
    private static RaceResultRecord Marked(string marks, int machine = 0)
    {
        // A fixed course, since the marks of the items name records by number and would fall on
        // other places elsewhere. The seed still differs each time.
        RaceResultRecord race = Run(1007);
        RaceRun.Mark(race.raceRecordList.Find(run => run.machineIndex == machine)!, marks);
        return race;
    }

    /// <summary>
    /// Each call draws a new seed, so choosing an item twice gives two different races. Without a
    /// loaded user the profile's id is empty.
    /// </summary>
    private static RaceResultRecord Run(int course) =>
        ExampleRace.Run(course, (ulong)MathUtility.Random.Next(), [s_machine], UserDataHolder.UserInfo.Body?.profileId ?? "").Record;

    private static bool Show(Func<RaceResultRecord> run)
    {
        // Returns at once; the login and the race follow in the routine over later frames.
        App.Current.Routines.Start(Go());
        return true;

        IEnumerator Go()
        {
            // Comes before run is called, so that Run finds the user's profile after a login.
            if (!DataAsset.Get<MasterDataCache>().IsSychronized())
                yield return DebugAccount.LogIn();
            // Without an active scene nothing happens: the ?. then skips its arguments too, and no
            // race is computed.
            SceneStock
                .GetActiveSceneObject()
                ?.FadeScene(SceneID.Race, Color.Black, [new RaceSceneManager.SceneArgs { RaceType = s_kind, RaceResult = run() }]);
        }
    }
}
