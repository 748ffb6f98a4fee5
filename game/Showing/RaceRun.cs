/*
 * Runs what the words behind --race ask for: a film's pictures, a measurement, a new player's
 * stored race, or a race computed for a catalogue course. The public Run picks one by the first
 * word and, for a single race, hands a finished record to the private Run, which loads it, points
 * the camera and starts it. From there Draw makes one sheet of pictures, or the window repeats the
 * race until the game quits. Mark changes a record before it is loaded, and RaceMenu uses it too.
 */
using System.Globalization;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using Tavrin.Racing;

namespace Tavrin.Game.Showing;

/// <summary>
/// Runs one race of catalogue machines by itself, without an account. In a window it can be watched; with a picture's name it draws
/// moments of it and ends.
/// </summary>
public sealed class RaceRun(App app, GameOptions options)
{
    public const string Help = """
        --race first | second       a new player's own races
        --race <course> [machine ...] [seed=1] [level=1] [lane=0] [view=chase|side|above] [at=5,10 (seconds, with --shot)|flight] [watch=<lane>]
                                    [mark=<status in hex>@<record>[-<record>],... (the own lane: 1@9 leaves the course in its tenth piece)]
        --race film <file> <folder> four pictures of each shot of a film, such as content/race/film.json
        A machine's name with +drum behind it may do its special move in the last lap: at=flight shows that.
        """;

    /// <summary>
    /// The types of a new player's races follow each other: "first" asks for 9 and "second" for 10.
    /// </summary>
    private const int FirstRaceType = 9,
        FlightPictures = 18;

    /// <summary>
    /// Words with a = are settings that may stand anywhere; the others count by their place. No
    /// option gives no words.
    /// </summary>
    private readonly string[] m_words = (options.Race ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// The first word that fits wins: "seed=7" gives "7". A bare "seed=" gives empty text, not the
    /// usual value.
    /// </summary>
    private string Setting(string name, string usual) =>
        m_words.FirstOrDefault(w => w.StartsWith(name + "=", StringComparison.Ordinal))?[(name.Length + 1)..] ?? usual;

    private int Number(string name, int usual) =>
        int.Parse(Setting(name, usual.ToString(CultureInfo.InvariantCulture)), CultureInfo.InvariantCulture);

    public int Run()
    {
        // Matches exactly three words, so neither path may contain a space.
        if (m_words is ["film", var film, var pictures])
        {
            ContentFolder.MountBundles(app);
            return new FilmRun(app, film, pictures).Run();
        }
        // Each setting left out falls back to a wide choice: all courses of the catalogue, seeds 1
        // to 3 and five machines.
        if (m_words.FirstOrDefault() == "measure")
        {
            ContentFolder.MountBundles(app);
            return new FilmMeasure(
                app,
                Setting("view", "side"),
                Setting("machines", "A,B,D,E,F").Split(','),
                [.. Setting("courses", string.Join(',', RaceCatalogue.Default.Courses.Keys.Order())).Split(',').Select(int.Parse)],
                [.. Setting("seeds", "1,2,3").Split(',').Select(int.Parse)],
                Number("lane", 0)
            ).Run();
        }
        // Any other word, or none, gives -1. When no record is found for "first" or "second", the
        // word goes on to the check below, isn't a number and ends in the help.
        int lesson = Array.IndexOf(["first", "second"], m_words.FirstOrDefault());
        if (lesson >= 0 && ResourceUtility.GetPreRaceData(FirstRaceType + lesson) is { } record)
            return Run(record, record.raceRecordList[0].startLane);
        RaceCatalogue catalogue = RaceCatalogue.Default;
        // Checked before the app is started, so a wrong word costs only the help text and exit
        // code 2.
        if (m_words.Length == 0 || !int.TryParse(m_words[0], out int course) || !catalogue.Courses.ContainsKey(course))
        {
            Console.Error.WriteLine(
                $"{Help}\ncourses: {string.Join(", ", catalogue.Courses.Values.Select(c => $"{c.CourseId} {c.Name}"))}\nmachines: {string.Join(", ", ExampleRace.Machines(catalogue).Select(m => m.Name))}, {ExampleRace.Random}"
            );
            return 2;
        }
        ContentFolder.MountBundles(app);
        // The words behind the course without a = are the machines: "1007 A B seed=3" races A and
        // B with seed 3. The same words give the same seed, which is 1 unless one is set.
        ComputedRace race = ExampleRace.Run(
            course,
            (ulong)Number("seed", 1),
            [.. m_words.Skip(1).Where(static w => !w.Contains('='))],
            level: Number("level", 1),
            startLane: Number("lane", 0)
        );
        // The marks go in before the record is loaded, as the race shown is played from it.
        Mark(race.Record.raceRecordList.Find(run => run.startLane == race.OwnLane)!, Setting("mark", usual: ""));
        return Run(race.Record, race.OwnLane);
    }

    /// <summary>Adds status bits to records, written as in the help. A run ends at the first record that leaves the course.</summary>
    public static void Mark(RaceRecord run, string marks)
    {
        List<SectionRecord> passings = run.sectionRecordList;
        // "8@3-5" splits into 8, 3 and 5, and "1@9" into 1 and 9; there the last part is also the
        // first record, so a single one is marked.
        foreach (string[] mark in marks.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(static mark => mark.Split('@', '-')))
        {
            long status = long.Parse(mark[0], NumberStyles.HexNumber, CultureInfo.InvariantCulture);
            int first = int.Parse(mark[1], CultureInfo.InvariantCulture),
                last = int.Parse(mark[^1], CultureInfo.InvariantCulture);
            // Records count from 0 and the end of a range is exclusive, hence the + 1. Places past
            // the end of the list are passed over silently. The bits are added to those already
            // there.
            foreach (SectionRecord passing in passings.Take(first..(last + 1)))
                passing.status |= status;
            // The run notes the shortcut for itself beside the bits in its records, so both are
            // set together.
            if ((status & (long)SectionStatusFlag.SKILL_SHORTCUT_JUMP_1) != 0)
                run.shortCutFlagStatus = 1;
        }
        // Looks at all records once every mark is in, so bits that were there before count as
        // well. The record that leaves the course stays and those behind it go: at index 9 of 40,
        // the last 30.
        int end = passings.FindIndex(static passing => RaceUtility.IsCourseOut(passing.status));
        if (end >= 0)
            passings.RemoveRange(end + 1, passings.Count - end - 1);
    }

    private int Run(RaceResultRecord record, int own_lane)
    {
        app.Start();
        app.Clock.TargetFrameRate = 60;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceManager manager = RaceDirector.Create();
        bool built = false,
            ended = false;
        // Both handlers are attached before the load, so that neither event can be missed.
        manager.OnFinishedBuildRaceData += () => built = true;
        manager.OnEndRace += _ => ended = true;
        manager.LoadCourseAndRace(record, 0, own_lane);
        while (!built && !app.IsQuitting)
            app.RunFrame();
        Watch();
        manager.StartRace();
        // The race has just been started, and Draw counts its moments from here; a frame run in
        // between would shift them.
        if (options.Shot.Length > 0)
            return Draw(record.raceRecordList.Find(run => run.startLane == own_lane)!.sectionRecordList);
        while (!app.IsQuitting)
        {
            app.RunFrame();
            if (!ended)
                continue;
            // Shows what follows the end for 180 frames, 3 seconds at 60 a second, then starts the
            // same loaded race again.
            for (int i = 0; i < 180 && !app.IsQuitting; i++)
                app.RunFrame();
            // Must be cleared before the new start, or the next frame would count as an end again.
            ended = false;
            Watch();
            manager.StartRace();
        }
        return app.ExitCode;

        void Watch()
        {
            // Brings the loaded race back to its start, for the first showing as for each repeat,
            // so the cameras are chosen anew each time too.
            manager.RestoreForReplay();
            manager.ReadyRace();
            manager.SetupOfFinal();
            // The own lane is watched unless another is named; a view that isn't known gives the
            // chase camera.
            int lane = Number("watch", own_lane);
            manager.ChangeStartSceneCamera(lane);
            switch (Setting("view", "chase"))
            {
                case "side":
                    manager.ChangeTargetCamera(lane);
                    break;
                case "above":
                    manager.ChangeBirdEyeCamera();
                    break;
                default:
                    manager.ChangeTargetChaseCamera(lane);
                    break;
            }
        }
    }

    /// <summary>Moments from the run-up to a moment after the landing.</summary>
    private static float[] FlightOf(List<SectionRecord> passings)
    {
        int first = passings.FindIndex(IsFlight),
            last = passings.FindLastIndex(IsFlight);
        // Covers a run without a jump, -1, and one whose very first record has it, as the run-up
        // is timed from the record before. Both give a single picture at the start.
        if (first < 1)
            return [0];
        // Times in the records are milliseconds. With 40000 before the jump and 43200 at its last
        // record the pictures go from 40 to 43.4 seconds, 18 of them 0.2 apart.
        float from = passings[first - 1].passageTime / 1000f,
            to = passings[last].passageTime / 1000f + 0.2f;
        return [.. Enumerable.Range(0, FlightPictures).Select(i => float.Lerp(from, to, i / (FlightPictures - 1f)))];

        static bool IsFlight(SectionRecord passing) => (passing.status & (long)SectionStatusFlag.SKILL_SHORTCUT_JUMP_1) != 0;
    }

    /// <summary>One moment, or several side by side at half their size.</summary>
    private int Draw(List<SectionRecord> own)
    {
        // Seconds since the start, in rising order: the clock doesn't run back, so a smaller one
        // only reads the window as it stands.
        float[] moments =
            Setting("at", "5") == "flight"
                ? FlightOf(own)
                : [.. Setting("at", "5").Split(',').Select(static t => float.Parse(t, CultureInfo.InvariantCulture))];
        double begun = app.Clock.Time;
        // One picture keeps its full size, several are halved. At most 6 stand in a row and the
        // rows are rounded up: 8 moments give 6 by 2, the 18 of a flight 6 by 3.
        int width = app.Window.Width,
            height = app.Window.Height,
            part = moments.Length == 1 ? 1 : 2,
            columns = Math.Min(moments.Length, 6),
            rows = (moments.Length + columns - 1) / columns;
        int sheet_width = columns * (width / part),
            sheet_height = rows * (height / part);
        uint[] sheet = new uint[sheet_width * sheet_height];
        for (int i = 0; i < moments.Length; i++)
        {
            // Runs up to a distant moment without the race camera, to save the drawing, and turns
            // it on 0.06 seconds before. Moments at most 0.1 seconds apart leave it on.
            if (i == 0 || moments[i] - moments[i - 1] > 0.1f)
            {
                if (RaceUtility.RaceMainCamera is { } eye)
                    eye.Enabled = false;
                while (app.Clock.Time - begun < moments[i] - 0.06f)
                    app.RunFrame();
                if (RaceUtility.RaceMainCamera is { } back)
                    back.Enabled = true;
            }
            while (app.Clock.Time - begun < moments[i])
                app.RunFrame();
            uint[] picture = app.Drawing.ReadWindow();
            // Rows count from the bottom.
            int left = i % columns * (width / part),
                bottom = (rows - 1 - i / columns) * (height / part);
            // Takes each second pixel of each second row when halved: 10, 4 within the part comes
            // from 20, 8 of the window. The first picture lands at the top left, in the highest
            // row of the sheet.
            for (int y = 0; y < height / part; y++)
            for (int x = 0; x < width / part; x++)
                sheet[(bottom + y) * sheet_width + left + x] = picture[y * part * width + x * part];
        }
        File.WriteAllBytes(options.Shot, Pictures.EncodePng(sheet, sheet_width, sheet_height));
        return 0;
    }
}
