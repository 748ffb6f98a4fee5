/*
 * Runs small steps over a temporary source folder and checks what is built again, what comes from
 * the cache and how faults are reported. Copy hands each text file on, Join and Search read what
 * Copy made, and Song stands for slow work that is done late. Run makes a new Builder every time,
 * so all that one run knows of another lies on disk below m_root. The contents of the files steer
 * the faults: certain words make Copy complain, fail or throw.
 */
using System.Text;
using Tavrin.Content;

namespace Tavrin.Tests.Content;

public sealed class FrameTests : IDisposable
{
    private readonly string m_root = Directory.CreateTempSubdirectory("tavrin-content-").FullName;

    /// <summary>
    /// xUnit makes a new object for each test, so each one starts with its own folder, an empty
    /// cache and the texts "one" and "two".
    /// </summary>
    public FrameTests()
    {
        Directory.CreateDirectory(Path.Combine(m_root, "src"));
        Write("a.txt", "one");
        Write("b.txt", "two");
    }

    public void Dispose() => Directory.Delete(m_root, true);

    [Fact]
    public async Task Builds_only_what_read_a_changed_file()
    {
        // Three pieces: Copy makes one for each of the two files and Join makes "all". The second
        // run finds nothing changed and builds none.
        Assert.Equal(3, (await Run()).BuiltCount);
        Assert.Equal(0, (await Run()).BuiltCount);

        Write("b.txt", "three");
        Builder changed = await Run();
        Assert.Equal(2, changed.BuiltCount); // b and the piece of the later step that joins all
        Assert.Equal("one+three", File.ReadAllText(Path.Combine(m_root, "build", "server", "joined")));

        File.Delete(Path.Combine(m_root, "src", "a.txt"));
        await Run();
        Assert.Equal("three", File.ReadAllText(Path.Combine(m_root, "build", "server", "joined")));
        // Without a source the piece is gone from the joined text, and no file whose name starts
        // with "a" may be left in build.
        Assert.Empty(Directory.GetFiles(Path.Combine(m_root, "build"), "a*", SearchOption.AllDirectories));
    }

    [Fact]
    public async Task Keeps_problems_with_the_cached_piece_and_failures_out_of_it()
    {
        Write("a.txt", "odd");
        Write("b.txt", "broken");
        // The second run tells the two cases apart: the piece of a.txt can come from the cache and
        // must bring its problem along, while b.txt failed and must fail again instead of counting
        // as done.
        for (int run = 0; run < 2; run++)
        {
            Builder builder = await Run();
            Assert.Equal(["src/a.txt:1: odd text", "src/b.txt:2: cannot be read"], builder.Problems.Select(p => p.ToString()));
            Assert.Single(builder.Failures);
        }
    }

    [Fact]
    public async Task A_full_disk_leaves_the_content_and_the_cache_as_they_were()
    {
        await Run();
        Write("a.txt", "large");
        // An IOException isn't a fault of the content, so it leaves Run as an exception and
        // Packaging.Write isn't reached. That is why "joined" still holds the old text.
        await Assert.ThrowsAsync<IOException>(Run);
        Assert.Equal("one+two", File.ReadAllText(Path.Combine(m_root, "build", "server", "joined")));

        Write("a.txt", "one");
        // With the old text back, the pieces of the first run must still be in the cache; a count
        // above 0 would mean that the failed run had spoilt them.
        Assert.Equal(0, (await Run()).BuiltCount);
    }

    [Fact]
    public async Task What_misses_the_work_of_a_faulty_step_is_only_counted()
    {
        Write("b.txt", "broken");
        Builder builder = new(m_root, [new Copy(), new Search()]);
        await builder.Run();
        Assert.Equal("src/b.txt:2: cannot be read", Assert.Single(builder.Problems).ToString());
        // Search would complain that b is missing, but b is missing only because Copy failed. Its
        // piece is therefore counted, and the one problem listed is the cause.
        Assert.Equal(1, builder.FollowingCount);

        Write("b.txt", "two");
        builder = new(m_root, [new Copy(), new Search()]);
        await builder.Run();
        Assert.Empty(builder.Problems);
    }

    /// <summary>The player ends the game while music is made: what was finished plays already and isn't made again.</summary>
    [Fact]
    public async Task Hands_out_late_pieces_one_by_one_and_keeps_them_when_it_is_interrupted()
    {
        // Song adds a name whenever a piece is really made, so a piece taken from the cache leaves
        // no trace here.
        List<string> made = [];
        await Assert.ThrowsAsync<OperationCanceledException>(() => MakeLate(isInterrupted: true));
        Assert.Equal(["b", "a", "c"], made);
        // The third piece was made, but the exception came before it was handed out, so c has no
        // pack and has to be made again below.
        Assert.Equal(["song.a.pack", "song.b.pack"], Packs());

        made.Clear();
        await MakeLate(isInterrupted: false);
        Assert.Equal(["c"], made);
        Builder all = new(m_root, [new Song(made), new Copy()]);
        await all.Run();
        Packaging.Write(all, Path.Combine(m_root, "build"));
        Assert.Equal(["song.a.pack", "song.b.pack", "song.c.pack"], Packs());
        // A full run doesn't make late pieces, yet writing its packs must keep those that are
        // there already: the list still holds just the c of the second call.
        Assert.Equal(["c"], made);

        async Task MakeLate(bool isInterrupted)
        {
            Builder late = new(m_root, [new Song(made), new Copy()]);
            // The first function is asked for a turn and gives an open file; the second packs the
            // finished piece. In the interrupted case the turn is refused once three names are in
            // the list, so a and b get through and c doesn't.
            await late.RunLate(
                () =>
                    isInterrupted && made.Count == 3
                        ? throw new OperationCanceledException()
                        : Task.FromResult(File.Create(Path.Combine(m_root, "turn"))),
                (step, song) => Packaging.Add(late, Path.Combine(m_root, "build"), step, song)
            );
        }

        IEnumerable<string> Packs() =>
            Directory.GetFiles(Path.Combine(m_root, "build", "resources")).Select(path => Path.GetFileName(path)).Order();
    }

    private void Write(string name, string text) => File.WriteAllText(Path.Combine(m_root, "src", name), text);

    private async Task<Builder> Run()
    {
        // Join stands before Copy but needs its pieces: the order of work comes from After, not
        // from this array.
        var builder = new Builder(m_root, [new Join(), new Copy()]);
        await builder.Run();
        Packaging.Write(builder, Path.Combine(m_root, "build"));
        return builder;
    }

    private sealed class Copy : Step
    {
        public override string Name => "copy";

        public override IEnumerable<Piece> Pieces(Inputs inputs) =>
            inputs
                .Find("src", "*.txt")
                .Select(path => new Piece(
                    path,
                    build =>
                    {
                        string text = build.Text(path);
                        // "odd" is only reported and its text still goes on; the two cases below
                        // end the piece before Between is reached.
                        if (text == "odd")
                            build.Problem(path, 1, "odd text");
                        if (text == "broken")
                            throw new ContentException(path, 2, "cannot be read");
                        if (text == "large")
                            throw new IOException("no space left on device", 28);
                        build.Between(path, Encoding.UTF8.GetBytes(text));
                    },
                    Given: path
                ));
    }

    private sealed class Join : Step
    {
        public override string Name => "join";

        public override IReadOnlyList<string> After => ["copy"];

        /// <summary>
        /// One piece reads all that Copy made, so a change to any text file makes it out of date.
        /// From "one" and "two" it writes "one+two".
        /// </summary>
        public override IEnumerable<Piece> Pieces(Inputs inputs) =>
            [
                new Piece("all", build =>
                    build.Server(
                        "joined",
                        string.Join('+', build.AllFrom("copy").Select(p => Encoding.UTF8.GetString(build.From("copy", p)!)))
                    )
                ),
            ];
    }

    /// <summary>Complains of what isn't there.</summary>
    private sealed class Search : Step
    {
        public override string Name => "search";

        public override IReadOnlyList<string> After => ["copy"];

        public override IEnumerable<Piece> Pieces(Inputs inputs) => [new Piece("b", build =>
                {
                    if (build.From("copy", "src/b.txt") is null)
                        build.Problem("src/list.txt", 1, "there is no b");
                })];
    }

    private sealed class Song(List<string> made) : Step
    {
        public override string Name => "song";

        public override bool Late => true;

        /// <summary>
        /// The names aren't in alphabetical order, so the list of made pieces shows the order of
        /// work, while Packs sorts what it finds.
        /// </summary>
        public override IEnumerable<Piece> Pieces(Inputs inputs) =>
            new[] { "b", "a", "c" }.Select(name => new Piece(
                name,
                build =>
                {
                    made.Add(name);
                    build.BuiltIn("Sound/" + name, "text", Encoding.UTF8.GetBytes(name));
                },
                Given: ""
            ));
    }
}
