/*
 * Simulates a race from text arguments and lays it out as fixed-width text. Of picks course,
 * machines, seed and level, runs the race and hands the runs to Write, which prints a summary line
 * for each lane and then a row for each piece of the course; Seconds and Status shape the cells.
 * Runs and names are matched by index, so both must keep the order of the starters all the way to
 * the text.
 */
using System.Globalization;
using System.Text;

namespace Tavrin.Server.Races;

/// <summary>Writes a whole race down for people: places and laps, then every piece of the course, lane by lane.</summary>
public static class RaceTable
{
    /// <summary>Runs machines of the catalogue: kits by their name, test machines by their letter.</summary>
    /// <param name="arguments">Course, then any of machine names, "seed=7" and "level=3".</param>
    public static string Of(RaceCatalogue catalogue, IReadOnlyList<string> arguments)
    {
        // Without a known course number the answer is a list of what can be asked for, so a call
        // with no arguments serves as help.
        if (
            arguments.Count == 0
            || !int.TryParse(arguments[0], out int id)
            || !catalogue.Courses.TryGetValue(id, out CatalogueCourse? course)
        )
            return "courses: "
                + string.Join(", ", catalogue.Courses.Values.OrderBy(row => row.CourseId).Select(row => $"{row.CourseId} {row.Name}"))
                + "\n"
                + "machines: "
                + string.Join(", ", ExampleRace.Machines(catalogue).Select(machine => machine.Name));
        ulong seed = (ulong)Setting("seed", 1);
        int level = Setting("level", 1);
        Track track = course.Track;
        // Whatever has no equals sign after the course number counts as the beginning of a machine
        // name.
        var wanted = arguments.Skip(1).Where(argument => !argument.Contains('=')).ToList();
        // Names match by their beginning, in any case, and the first fitting machine wins. Entries
        // without a sheet drop out before the lanes are counted, so they leave no gap.
        var starters = (
            wanted.Count == 0
                ? ExampleRace.Machines(catalogue).Take(course.Lanes)
                : wanted.Select(name =>
                    ExampleRace
                        .Machines(catalogue)
                        .FirstOrDefault(machine => machine.Name.StartsWith(name, StringComparison.OrdinalIgnoreCase))
                )
        )
            .Where(machine => machine.Sheet is not null)
            .Take(course.Lanes)
            .ToList();
        LaneRun[] runs = Race.Run(
            track,
            course.Laps,
            catalogue.Constants,
            seed,
            [
                .. starters.Select(
                    (starter, i) =>
                        new Racer(MachineBuild.OfRival(catalogue, starter.Sheet, level: level, jumpCourse: track.HasJump), i + 1)
                ),
            ]
        );
        return Write(
            track,
            runs,
            [.. starters.Select(starter => starter.Name)],
            $"{course.Name} ({id}), {course.Laps} laps of {track.LapLength:0.00} m, seed {seed}"
        );

        // The first fitting argument wins: "seed=7" before "seed=9" gives 7. A value that is no
        // whole number throws.
        int Setting(string name, int usual) =>
            arguments
                .Select(argument => argument.Split('='))
                .Where(pair => pair.Length == 2 && pair[0] == name)
                .Select(pair => int.Parse(pair[1], CultureInfo.InvariantCulture))
                .FirstOrDefault(usual);
    }

    public static string Write(Track track, LaneRun[] runs, string[] names, string title)
    {
        StringBuilder text = new StringBuilder(title).Append("\n\nlane  machine            time      fastest  average  laps\n");
        for (int i = 0; i < runs.Length; i++)
        {
            LaneRun run = runs[i];
            string end = run.HasFinished ? Seconds(run.LastTime) : $"out {run.Reason}";
            text.Append($"{run.StartLane, 4}  {names[i], -16} {end, 9}  {run.MaxSpeed, 5:0.00} m/s  {run.AverageSpeed, 5:0.00}   ");
            // Passage 0 is the start slope, so lap n ends at passage n times the number of pieces.
            // With 20 pieces the first lap is passage 20 minus passage 0, without the slope; a lap
            // that was broken off isn't listed.
            for (int lap = track.Pieces.Length; lap < run.Passages.Count; lap += track.Pieces.Length)
                text.Append(' ').Append(Seconds(run.Passages[lap].Time - run.Passages[lap - track.Pieces.Length].Time));
            text.Append('\n');
        }
        text.Append("\n  lap piece               ")
            .AppendJoin("", runs.Select(run => $"  from lane {run.StartLane}         "))
            .Append('\n');
        for (int i = 0; i < runs.Max(run => run.Passages.Count); i++)
        {
            // Row 0 is the slope, shown as lap 0. With 20 pieces row 20 is the last piece of lap 1
            // and row 21 the first of lap 2.
            TrackPiece piece = i == 0 ? track.StartSlope : track.Pieces[(i - 1) % track.Pieces.Length];
            text.Append(
                $"{(i == 0 ? 0 : (i - 1) / track.Pieces.Length + 1), 5} {(piece.IsMirrored ? piece.Name + " <" : piece.Name), -20}"
            );
            foreach (LaneRun run in runs)
            {
                // A run that ended early gets 22 blanks, as wide as a filled cell with a lane of
                // one digit, so the lanes to its right stay in their columns.
                text.Append(
                    i < run.Passages.Count
                        ? $" {Seconds(run.Passages[i].Time), 7} {run.Passages[i].Lane} {Status(run.Passages[i].Status), -7} {run.Passages[i].Damage, 3}"
                        : new string(' ', 22)
                );
            }
            text.Append('\n');
        }
        return text.Append("\nafter the time: lane, what happened (out, lapped, flying, landing, lifted left or right, bounced), damage\n")
            .ToString();
    }

    private static string Seconds(int milliseconds) => (milliseconds / 1000.0).ToString("0.000", CultureInfo.InvariantCulture);

    /// <summary>
    /// Turns the status bits into short marks, such as "land+b"; no bits give an empty text. Within
    /// a pair the first test hides the second: a lapped machine isn't also called out, nor a
    /// landing one flying.
    /// </summary>
    private static string Status(int status)
    {
        List<string> marks = [];
        if ((status & SectionStatus.LapBehind) != 0)
            marks.Add("lapped");
        else if ((status & SectionStatus.CourseOut) != 0)
            marks.Add("out");
        if ((status & SectionStatus.Landing) != 0)
            marks.Add("land");
        else if ((status & SectionStatus.InAir) != 0)
            marks.Add("fly");
        if ((status & SectionStatus.LiftUp) != 0)
            marks.Add((status & SectionStatus.LiftOnRight) != 0 ? "lr" : "ll");
        if ((status & SectionStatus.BounceUp) != 0)
            marks.Add("b");
        return string.Join('+', marks);
    }
}
