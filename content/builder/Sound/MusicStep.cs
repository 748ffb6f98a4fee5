/*
 * Builds the music sheets, the jingles and the list of sheets. MusicStep groups the lines of its
 * list by equal recipe and makes one piece of each group; Write then finds the songs named there,
 * alters them with Change, renders and encodes their blocks, and adds a cue for each line.
 * JinglesStep puts its songs into one sheet, without a list or changes. SheetListStep maps numbers
 * to sheets and must group and name them just as MusicStep does, so both use Recipes and SheetOf.
 */
using System.Collections.Concurrent;
using System.Text.Json;
using Tavrin.Engine;

namespace Tavrin.Content.Sound;

/// <summary>
/// Music by number: a sheet for each piece, with all the numbers that play it. Only title and home are made
/// at once, the others when there is time.
/// </summary>
internal abstract class MusicStep(string name, bool isLate) : Step
{
    private const string List = "content/sound/music.txt";
    private static readonly int[] s_first = [0, 1];

    /// <summary>Those that no piece uses now: each holds much memory.</summary>
    private static readonly ConcurrentBag<SongRenderer> s_renderers = [];

    // Everything about these pieces is in their own files, the mixer's or the patches'.
    private static readonly string[] s_no_songs = ["patches", "menu", "machine", "music", "voices", "mixer", "jingles"];

    public override string Name => name;

    public override bool Late => isLate;

    public override IReadOnlyList<string> Code => [.. base.Code, "engine/Sound/Files"];

    /// <summary>What is after the number in the list is the recipe: equal ones are made once.</summary>
    internal static IEnumerable<(string Recipe, Statement[] Lines)> Recipes(Inputs inputs) =>
        Statement
            .ReadAll(inputs, List)
            .GroupBy(line => line.Text[line.Text.IndexOf(line.Words[2], StringComparison.Ordinal)..])
            .Select(group => (group.Key, group.ToArray()));

    /// <summary>
    /// Named after the group's first line: if 3 and 8 share a recipe and 3 stands first, both are
    /// in Music_3. Changing the order of the lines can change the name.
    /// </summary>
    internal static string SheetOf(Statement[] lines) => "Music_" + lines[0].Words[1];

    /// <summary>
    /// A recipe belongs to the early step if one of its lines has a number in s_first, else to the
    /// late one, so the two steps divide the recipes without overlap.
    /// </summary>
    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        Recipes(inputs)
            .Where(recipe => recipe.Lines.Any(line => s_first.Contains((int)line.NumberAt(1))) != isLate)
            .Select(recipe => new Piece(
                SheetOf(recipe.Lines),
                build => Write(build, recipe.Lines),
                string.Join(' ', recipe.Lines.Select(line => line.Text))
            ));

    private static void Write(PieceBuild build, Statement[] lines)
    {
        // Each call has a renderer to itself while it works, so calls can run side by side. If
        // Write throws, the renderer isn't put back, and one that stopped halfway isn't used
        // again.
        if (!s_renderers.TryTake(out SongRenderer? renderer))
            renderer = new SongRenderer();
        Write(build, lines, renderer);
        s_renderers.Add(renderer);
    }

    private static void Write(PieceBuild build, Statement[] lines, SongRenderer renderer)
    {
        Statement recipe = lines[0];
        Dictionary<string, Patch> patches = Patch.ReadAll(build, "content/sound/patches.txt");
        // Every text file here is read as songs unless s_no_songs names it, so a new file of
        // another kind has to be added there.
        List<Song> songs =
        [
            .. build
                .Find("content/sound", "*.txt")
                .Where(path => !s_no_songs.Contains(Path.GetFileNameWithoutExtension(path)))
                .SelectMany(path => Song.ReadAll(build, path)),
        ];
        var writer = new BankWriter(build, SheetOf(lines));
        var blocks = new List<SoundBlock>();
        int exit = 0;
        foreach (string name in recipe.Words.Skip(2))
        {
            Song song = Change(songs.Find(song => song.Name == name) ?? throw recipe.Wrong($"there is no song {name}"), recipe);
            // From bars to samples: a step is a quarter of a beat, 15 / tempo seconds, so 0.125 at
            // 120 bpm. With several songs, the last one's exit counts for the cues.
            exit = (int)Math.Round(song.Exit * Song.StepsPerBar * 15 / song.Tempo * Curves.Rate);
            foreach (Song.Block block in song.Blocks)
            {
                SoundWave wave = BankWriter.Encode(renderer.Render(song, block, patches, out int length), isLoop: false);
                blocks.Add(
                    new SoundBlock
                    {
                        Number = block.Number,
                        Next = block.Next,
                        Length = length,
                        Wave = writer.Add(wave),
                    }
                );
            }
        }
        // These lines have equal recipes, so their cues share one list of blocks and the waves are
        // stored once. The category goes by number: 10142 leaves 42 after % 100 and is race_music,
        // while 142 and 10111 are plain music.
        foreach (Statement line in lines)
        {
            writer.Bank.Cues.Add(
                new SoundCue
                {
                    Id = (int)line.NumberAt(1),
                    Name = line.Words[2],
                    Category = CategoryOf((int)line.NumberAt(1)),
                    Limit = 1,
                    Exit = exit,
                    Blocks = blocks,
                }
            );
        }
        // Has to come last, when the waves and cues are all in the writer.
        build.BuiltIn("Sound/" + writer.Bank.Sheet, writer.ToAsset());
    }

    /// <summary>Under a race the music is mixed differently, and the title's leads the opening film. Worlds number theirs alike, a hundred
    /// apart.</summary>
    private static string CategoryOf(int number) =>
        number == 0 ? "title_music"
        : number is (>= 11 and <= 20) or (>= 201 and <= 204) || (number > 10100 ? number % 100 : number) is 42 or 43 ? "race_music"
        : "music";

    /// <summary>The song with another tempo, key, or other instruments.</summary>
    private static Song Change(Song song, Statement recipe)
    {
        // The changes go to a copy. Tempo and gain keep the song's own values where the recipe
        // gives none.
        Song changed = song.Copy();
        int shift = (int)recipe.Number("shift");
        changed.Tempo = recipe.Number("bpm", song.Tempo);
        // Adding 12 keeps the remainder from falling below 0: key 2 with a shift of -5 gives 9.
        // That is enough for shifts down to -12.
        changed.Key = (song.Key + shift + 12) % 12;
        changed.Gain = recipe.Number("gain", song.Gain);
        string[] off = recipe.Get("off").Split(',');
        Dictionary<string, string> swap = Pairs(recipe, "swap");
        Dictionary<string, string> next = Pairs(recipe, "next");
        string[] blocks = recipe.Get("blocks").Split(',', StringSplitOptions.RemoveEmptyEntries);
        // A part in off stays in the list and is only marked silent. Leaving out blocks doesn't
        // alter the Next of those that stay, so a pair such as 3:1 in next has to lead block 3
        // past a missing one. An empty blocks option keeps them all.
        changed.Replace(
            [
                .. song.Parts.Select(part =>
                    part with
                    {
                        Patch = swap.GetValueOrDefault(part.Name, part.Patch),
                        At = part.At + shift,
                        IsSilent = off.Contains(part.Name),
                    }
                ),
            ],
            [
                .. song
                    .Blocks.Where(block => blocks.Length == 0 || blocks.Contains(block.Number.ToString()))
                    .Select(block =>
                        block with
                        {
                            Next = next.TryGetValue(block.Number.ToString(), out string? other) ? (int)recipe.Parse(other) : block.Next,
                        }
                    ),
            ]
        );
        return changed;
    }

    /// <summary>
    /// Reads pairs such as a:b,c:d. A key that comes twice, or a pair without a colon, throws.
    /// </summary>
    private static Dictionary<string, string> Pairs(Statement line, string key) =>
        line.Get(key)
            .Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Select(pair => pair.Split(':'))
            .ToDictionary(pair => pair[0], pair => pair[1]);
}

internal sealed class FirstMusicStep() : MusicStep("music-first", isLate: false);

internal sealed class LateMusicStep() : MusicStep("music", isLate: true);

/// <summary>Short pieces that answer to something, all in one sheet.</summary>
internal sealed class JinglesStep : Step
{
    public override string Name => "jingles";

    public override IReadOnlyList<string> Code => [.. base.Code, "engine/Sound/Files"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("jingles", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        Dictionary<string, Patch> patches = Patch.ReadAll(build, "content/sound/patches.txt");
        var writer = new BankWriter(build, "Jingle");
        var renderer = new SongRenderer();
        foreach (Song song in Song.ReadAll(build, "content/sound/jingles.txt"))
        {
            // Only the first block is used, so a jingle needs at least one. Its Next of -1 matches
            // no block, as the only number is 0.
            StereoMix mix = renderer.Render(song, song.Blocks[0], patches, out int length);
            writer.Bank.Cues.Add(
                new SoundCue
                {
                    Id = song.Cue,
                    Name = song.Name,
                    Category = "jingle",
                    Limit = 1,
                    Blocks =
                    [
                        new SoundBlock
                        {
                            Number = 0,
                            Next = -1,
                            Length = length,
                            Wave = writer.Add(BankWriter.Encode(mix, isLoop: false)),
                        },
                    ],
                }
            );
        }
        build.BuiltIn("Sound/Jingle", writer.ToAsset());
    }
}

/// <summary>Which sheet holds a piece of music.</summary>
internal sealed class SheetListStep : Step
{
    public override string Name => "sound-sheets";

    public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("sheets", Write, Given: "")];

    private static void Write(PieceBuild build)
    {
        // Takes in early and late recipes alike. Being sorted, the numbers come out in the same
        // order however the list is arranged; if one stands in two recipes, the later group's
        // sheet wins.
        var sheets = new SortedDictionary<int, string>();
        foreach ((_, Statement[] lines) in MusicStep.Recipes(build))
        {
            foreach (Statement line in lines)
                sheets[(int)line.NumberAt(1)] = MusicStep.SheetOf(lines);
        }
        build.BuiltIn("Sound/Sheets", new TextAsset(JsonSerializer.SerializeToUtf8Bytes(sheets)));
    }
}
