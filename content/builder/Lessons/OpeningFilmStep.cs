/*
 * Ships the opening film's description as it was written, and beside it the result of each race
 * that it lists. Write runs the races from their fixed seeds and stores them by name in a folder
 * under the description's own path. ReadRaces gives the results back to later steps, which need
 * this step in their After.
 */
using System.Text.Json;
using Tavrin.Content.Race;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using Tavrin.Racing;

namespace Tavrin.Content.Lessons;

/// <summary>The opening film: its shots, and the races that they are taken from, run here once.</summary>
internal sealed class OpeningFilmStep : Step
{
    public const string StepName = "opening film";
    private const string Source = "content/race/film.json",
        Shipped = "Race/Film/Opening";

    private sealed record Race(string Name, int Course, ulong Seed, string[] Machines);

    /// <summary>
    /// Takes just the races from the file; its other contents are ignored here and reach the game
    /// through the shipped text.
    /// </summary>
    private sealed record Film(Race[] Races);

    public override string Name => StepName;
    public override IReadOnlyList<string> Code => [.. base.Code, .. RaceModel.Code];

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("shots and races", Write, Given: "")];

    /// <summary>
    /// The slash leaves out the description itself, which is stored at the bare path and isn't a
    /// race record.
    /// </summary>
    public static IEnumerable<RaceResultRecord> ReadRaces(Inputs inputs) =>
        inputs
            .AllFrom(StepName)
            .Where(static path => path.StartsWith(Shipped + "/", StringComparison.Ordinal))
            .Select(path => Json.Read<RaceResultRecord>(inputs.From(StepName, path)!)!);

    private static void Write(PieceBuild build)
    {
        string text = build.Text(Source);
        build.BuiltIn(Shipped, new TextAsset(System.Text.Encoding.UTF8.GetBytes(text)));
        // The race's name is the last part of its path, so two races need different names.
        foreach (Race race in JsonSerializer.Deserialize<Film>(text, JsonSerializerOptions.Web)!.Races)
            build.BuiltIn(
                $"{Shipped}/{race.Name}",
                new TextAsset(Json.WriteBytes(ExampleRace.Run(race.Course, race.Seed, race.Machines, startLane: 1).Record))
            );
    }
}
