/*
 * Collects the numbers of all music in the finished sound sheets and reports each place that asks
 * for another one. Three sources are checked in turn: the scenes, the maps of the economy, where
 * CheckMaps works the numbers out, and the finished music table. The sheets and that table are
 * output of other steps, which therefore stand in After. The set of known numbers holds them as
 * text, so every number is compared in that form.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Tavrin.Content.Checks;

/// <summary>Finds music that scenes and tables ask for by a number that no sheet has. Code names its sounds, so the compiler knows them.</summary>
internal sealed partial class SoundCheckStep : Step
{
    private static readonly int[] s_world_music = [41, 42, 43];
    private const string Scenes = "content/scenes/scenes.json",
        Economy = "content/economy/economy.json";

    public override string Name => "sound-check";

    public override IReadOnlyList<string> After => ["tables", "sound-sheets"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("music", CheckMusic)];

    private static void CheckMusic(PieceBuild build)
    {
        // Without sheets there is nothing to compare with, and the check ends without reporting
        // anything.
        if (build.From("sound-sheets", "Sound/Sheets") is not { } sheets)
            return;
        // Any quoted run of digits used as a key in the sheets counts as music.
        HashSet<string> known = [.. Number().Matches(System.Text.Encoding.UTF8.GetString(sheets)).Select(music => music.Groups[1].Value)];
        // Taken line by line so that a problem can point to its line. The first number on a line
        // is the one compared.
        string[] lines = build.Text(Scenes).Split('\n');
        for (int i = 0; i < lines.Length; i++)
        {
            if (SceneMusic().Match(lines[i]) is { Success: true } music && !known.Contains(music.Groups[1].Value))
            {
                build.Problem(Scenes, i + 1, $"there is no music {music.Groups[1].Value}");
            }
        }
        CheckMaps(build, known);
        using var table = JsonDocument.Parse(build.From("tables", "master/BgmMaster.json")!);
        // ToString gives the digits alone whether the number is written as a number or as text,
        // which matches the form in the set.
        foreach (JsonElement row in table.RootElement.EnumerateArray().Where(row => !known.Contains(row.GetProperty("bgmId").ToString())))
        {
            build.Problem("content/tables/master/BgmMaster.tsv", 0, $"there is no music {row.GetProperty("bgmId")}");
        }
    }

    /// <summary>A map's number is added to those of its menus, races and boss race.</summary>
    private static void CheckMaps(PieceBuild build, HashSet<string> known)
    {
        JsonNode maps = JsonNode.Parse(build.Text(Economy))!["world"]!["maps"]!;
        // Rows are arrays without names, so the position comes from the list of fields. If that
        // lacks bgmId, the position is -1 and reading a row throws.
        int column = maps["fields"]!.AsArray().Select(field => field!.GetValue<string>()).ToList().IndexOf("bgmId");
        // A map with number 10 needs 51, 52 and 53. Distinct reports a number once even if several
        // maps share it.
        foreach (
            int music in maps["rows"]!
                .AsArray()
                .SelectMany(row => s_world_music.Select(first => first + row![column]!.GetValue<int>()))
                .Distinct()
        )
        {
            if (!known.Contains(music.ToString()))
            {
                build.Problem(Economy, 0, $"world.maps asks for music {music}, which doesn't exist");
            }
        }
    }

    [GeneratedRegex("\"bgm_id\": (\\d+)")]
    private static partial Regex SceneMusic();

    [GeneratedRegex("\"(\\d+)\":")]
    private static partial Regex Number();
}
