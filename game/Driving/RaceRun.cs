/*
 * Computes one race from the words of the race option, loads it into the race manager, and either
 * replays it in the window until the app quits or saves pictures of chosen moments. Run checks the
 * course, mounts the bundles, and runs frames until the race is built. Watch then rewinds the race
 * and sets the camera, which has to happen before each StartRace. Draw takes over when a picture's
 * name is given.
 */
using System.Globalization;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Server.Races;

namespace Tavrin.Game.Driving;

/// <summary>
/// Runs one race of catalogue machines by itself, without an account. In a window it can be watched; with a picture's name it draws
/// moments of it and ends.
/// </summary>
public sealed class RaceRun(App app, GameOptions options)
{
    public const string Help = """
        --race <course> [machine ...] [seed=1] [level=1] [lane=0] [view=chase|side|above] [at=5,10 (seconds, with --shot)] [watch=<lane>]
        """;

    /// <summary>
    /// The first word is the course. After it, words with "=" are settings and the others are
    /// machine names, in any mixture.
    /// </summary>
    private readonly string[] m_words = (options.Race ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// The first word that begins with the name and "=" wins, so "view=side" answers "side". The
    /// usual value stands in only when there is no such word.
    /// </summary>
    private string Setting(string name, string usual) => m_words.FirstOrDefault(w => w.StartsWith(name + "=", StringComparison.Ordinal))?[(name.Length + 1)..] ?? usual;
    private int Number(string name, int usual) => int.Parse(Setting(name, usual.ToString(CultureInfo.InvariantCulture)), CultureInfo.InvariantCulture);

    public int Run()
    {
        RaceCatalogue catalogue = RaceCatalogue.Default;
        // Tested before anything is mounted or started, so a wrong course costs only the help text
        // and exit code 2.
        if (m_words.Length == 0 || !int.TryParse(m_words[0], out int course) || !catalogue.Courses.ContainsKey(course))
        {
            Console.Error.WriteLine($"{Help}courses: {string.Join(", ", catalogue.Courses.Values.Select(c => $"{c.CourseId} {c.Name}"))}\nmachines: {string.Join(", ", ExampleRace.Machines(catalogue).Select(m => m.Name))}, {ExampleRace.Random}");
            return 2;
        }
        ContentFolder.MountBundles(app);
        ComputedRace race = ExampleRace.Run(course, (ulong)Number("seed", 1), [.. m_words.Skip(1).Where(static w => !w.Contains('='))], level: Number("level", 1), startLane: Number("lane", 0));

        app.Start();
        app.Clock.TargetFrameRate = 60;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceManager manager = RaceDirector.Create();
        bool built = false, ended = false;
        manager.OnFinishedBuildRaceData += () => built = true;
        manager.OnEndRace += _ => ended = true;
        manager.LoadCourseAndRace(race.Record, 0, race.OwnLane, true);
        while (!built && !app.IsQuitting) app.RunFrame();
        Watch();
        manager.StartRace();
        if (options.Shot.Length > 0) return Draw();
        while (!app.IsQuitting)
        {
            app.RunFrame();
            if (!ended) continue;
            // The finished race stays in view for 180 more frames, 3 s at the target rate, before
            // it is played again.
            for (int i = 0; i < 180 && !app.IsQuitting; i++) app.RunFrame();
            // Cleared before the restart, or the next pass would take the new race for ended.
            ended = false;
            Watch();
            manager.StartRace();
        }
        return app.ExitCode;

        // Rewinds the race already loaded, so a repeat needs no second load. A view that is
        // neither "side" nor "above" gets the chase camera.
        void Watch()
        {
            manager.RestoreForReplay();
            manager.ReadyRace();
            manager.SetupOfFinal();
            int lane = Number("watch", race.OwnLane);
            switch (Setting("view", "chase"))
            {
                case "side": manager.ChangeTargetCamera(lane); break;
                case "above": manager.ChangeBirdEyeCamera(); break;
                default: manager.ChangeTargetChaseCamera(lane); break;
            }
        }
    }

    /// <summary>One picture for each moment; of several each has its time in its name.</summary>
    private int Draw()
    {
        float[] moments = [.. Setting("at", "5").Split(',').Select(static t => float.Parse(t, CultureInfo.InvariantCulture))];
        // Moments are counted from here, after StartRace. They should ascend: with "at=10,5" the
        // second is already past and is drawn without another frame.
        double begun = app.Clock.Time;
        foreach (float moment in moments)
        {
            while (app.Clock.Time - begun < moment) app.RunFrame();
            // With "a.png" and "at=5,10" the names are a-05.00.png and a-10.00.png.
            string file = moments.Length == 1 ? options.Shot : Path.ChangeExtension(options.Shot, null) + "-" + moment.ToString("00.00", CultureInfo.InvariantCulture) + ".png";
            File.WriteAllBytes(file, Pictures.EncodePng(app.Drawing.ReadWindow(), app.Window.Width, app.Window.Height));
        }
        return 0;
    }
}
