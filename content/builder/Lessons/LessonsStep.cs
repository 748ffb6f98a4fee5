/*
 * Runs the tutorial's races during the build and ships their results, together with an object that
 * refers to them and holds the talks. Write does it all in one piece: it reads the table of
 * lessons, stores the record that Run returns for each race, then builds the object that points to
 * the same paths. Later steps get the races back through ReadRace, and must have this step in
 * their After.
 */
using System.Text.Json;
using Tavrin.Content.Race;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using Tavrin.Racing;

namespace Tavrin.Content.Lessons;

/// <summary>The two races that a new player sees first: run here once, so that they are the same for everybody, with what Wren says around
/// them.</summary>
internal sealed class LessonsStep : Step
{
    public const string StepName = "lessons";
    private const string Source = "content/race/lessons.json",
        Shipped = "Race/Common/SerializeData/PreRaceTutorial";

    /// <summary>Wren, in the talk's list of pictures.</summary>
    private const int Speaker = 1,
        Unseen = -1;

    /// <summary>It shows the machines on the grid: she would stand before the player's own.</summary>
    private const string OfMachines = "PADDOCK_1";

    private sealed record Lesson(string Name, int Course, int Laps, ulong Seed, string[] Machines, string[] Racers);

    /// <summary>
    /// A talk is an array of text ids; the first also decides the picture and isn't shown as a
    /// message, see Message.
    /// </summary>
    private sealed record Table(Lesson[] Races, string[][] Talks);

    public override string Name => StepName;
    public override IReadOnlyList<string> Code => [.. base.Code, .. RaceModel.Code];

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("races and talks", Write, Given: "")];

    /// <summary>
    /// Races count from 0 in the code and from 1 in the paths: race 0 is stored under .../1.
    /// </summary>
    public static string PathOfRace(int number) => $"{Shipped}/{number + 1}";

    public static RaceResultRecord ReadRace(Inputs inputs, int number) =>
        Json.Read<RaceResultRecord>(inputs.From(StepName, PathOfRace(number))!)!;

    private static void Write(PieceBuild build)
    {
        // The web options let the JSON use camel case for the names of these records.
        Table table = JsonSerializer.Deserialize<Table>(build.Text(Source), JsonSerializerOptions.Web)!;
        for (int i = 0; i < table.Races.Length; i++)
            build.BuiltIn(PathOfRace(i), new TextAsset(Json.WriteBytes(Run(build, table.Races[i]))));
        build.BuiltIn(
            Shipped,
            new ObjectData { Type = "PreRaceTutorialScriptableObject" }
                .With("m_races", table.Races.Select((_, i) => new AssetRef(PathOfRace(i))).ToArray())
                .With(
                    "m_tutorial_message",
                    table.Talks.Select(static talk => new StructData([("MessageList", new[] { Message(talk) })])).ToArray()
                )
        );
    }

    /// <summary>
    /// ["PADDOCK_1", "A", "B"] gives the messages TEXT_ID_TUTORIAL_A and TEXT_ID_TUTORIAL_B, with
    /// -1 for no picture. Any other first id shows the speaker.
    /// </summary>
    private static StructData Message(string[] talk) =>
        new([
            ("IllustIndex", talk[0] == OfMachines ? Unseen : Speaker),
            ("MessageList", talk.Skip(1).Select(static id => "TEXT_ID_TUTORIAL_" + id).ToArray()),
        ]);

    private static RaceResultRecord Run(PieceBuild build, Lesson lesson)
    {
        ComputedRace race = ExampleRace.Run(lesson.Course, lesson.Seed, lesson.Machines, laps: lesson.Laps);
        RaceResultRecord record = race.Record;
        // Names go to the records by position. There may be fewer names than racers, and the rest
        // keep theirs, but not more.
        for (int i = 0; i < lesson.Racers.Length; i++)
            record.raceRecordList[i].name = lesson.Racers[i];
        // The first row is the player's, and it must have the lowest time. A negative time is no
        // result and counts as the slowest, or it would win. MinBy takes the first of equal times,
        // so a tie still goes to the player.
        if (race.Rows.MinBy(static row => row.time < 0 ? float.MaxValue : row.time) != race.Rows[0])
            build.Problem(Source, 0, $"{lesson.Name}: the new player doesn't win; take another seed");
        return record;
    }
}
