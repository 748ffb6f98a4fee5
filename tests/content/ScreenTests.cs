/*
 * Writes tiny screen sources into a temporary folder, compiles them with ScreenStep alone and
 * looks at the problems or at the nodes that come out. The constructor lays down the shared look,
 * texts, styles, motions and kit elements; each test then adds its own screen and calls Run, or
 * Load when it expects no problems. A screen comes out twice, as the one for the game and as a
 * view with samples filled in, and the tests compare the two.
 */
using Tavrin.Content;
using Tavrin.Content.Screens;
using Tavrin.Engine;

namespace Tavrin.Tests.Content;

/// <summary>Small screens of their own, compiled as the real ones are.</summary>
public sealed class ScreenTests : IDisposable
{
    private readonly string m_root = Directory.CreateTempSubdirectory("tavrin-screens-").FullName;

    public ScreenTests()
    {
        // The tests rely on these names: what isn't written here, such as the colour 'inky' or the
        // sprite 'glyph/sun', is unknown to the compiler and must be reported.
        Write("look/look.json", """{ "colors": { "ink": "#102030", "ink-2": "#405060", "tape": "#FFCF24" }, "slices": {} }""");
        Write("look/icons/glyphs/star.svg", "<svg/>");
        Write("texts/t.tsv", "TEXT_ID_GO\tGo!\n");
        Write(
            "screens/styles.xml",
            """<Styles><Style name="note" font="Bold" size="24/30"/><Style name="plate" color="ink" padding="8"><Image color="tape"/></Style></Styles>"""
        );
        Write("screens/motions.xml", """<Motions><Motion name="pop" scale="0 1" time="0.2"/></Motions>""");
        // A placeholder with "=" may be left out and is then empty. With an empty glyph the
        // condition fails and the Image is dropped.
        Write(
            "screens/kit/Key.xml",
            """<Row style="plate"><Slot/><Image if="{glyph=}" sprite="glyph/{glyph=}"/><Label name="{label=}" text="{text=}" sample="{sample=}"/></Row>"""
        );
        // Without "=" the value is required, so a Bare without 'must' is a problem.
        Write("screens/kit/Bare.xml", """<Box><Label text="{must}"/></Box>""");
    }

    public void Dispose() => Directory.Delete(m_root, true);

    /// <summary>
    /// Each case gives a body and all the problems expected of it; a case with none must compile
    /// without complaint.
    /// </summary>
    [Theory]
    [InlineData("""<Box colour="ink"/>""", "nobody knows the attribute 'colour'")]
    [InlineData(
        """<Buton/>""",
        "'Buton' is neither a file nor one of Box Row Column Grid Label Image Input Slider View Scroll Space Node Scene"
    )]
    [InlineData("""<Bare><Box/></Bare>""", "Bare has no Slot for what stands inside", "Bare needs a value for 'must'")]
    [InlineData("""<W/>""", "W uses W: a circle")]
    [InlineData("""<Box style="plat"/>""", "unknown style 'plat'")]
    [InlineData("""<Box color="inky"/>""", "unknown colour 'inky'")]
    [InlineData("""<Key glyph="sun"/>""", "there is no sprite 'glyph/sun'")]
    [InlineData("""<Key text="TEXT_ID_STOP"/>""")] // all files' ids are checked in one place
    [InlineData("""<Key text="Stop"/>""", "'Stop' must stand in the text table")]
    [InlineData("""<Box left="1" right="1" width="9"/>""", "left, right and width can't all be kept")]
    [InlineData("""<Box grow="1"/>""", "grow counts only in a Row or Column")]
    [InlineData("""<Box><State name="A" play="x:pop pip"/></Box>""", "there is no node 'x' below this one", "there is no motion 'pip'")]
    [InlineData("""<Key glyph="star" text="TEXT_ID_GO" name="m_a"><Box name="m_b"/></Key>""")]
    public async Task Names_what_is_wrong_where_it_was_written(string body, params string[] problems)
    {
        // The body stands alone on the second line, so a problem inside a kit element must be
        // reported at the place that uses it, not in the kit's file.
        Write("screens/Menu/W.xml", "<Box>\n" + body + "\n</Box>");
        // A circle can be reported in more than one wording. Only the one that ends in "W uses W:
        // a circle" is kept for the comparison.
        IEnumerable<string> found = (await Run())
            .Problems.Select(p => p.ToString())
            .Where(p => !p.Contains("circle") || p.EndsWith("W uses W: a circle", StringComparison.Ordinal));
        // Both sides are sorted, so the order of the problems doesn't matter, but a missing or
        // additional one fails.
        Assert.Equal(problems.Select(p => "content/screens/Menu/W.xml:2: " + p).Order(), found.Order());
    }

    [Fact]
    public async Task Samples_stand_in_pictures_only_and_repeated_elements_take_their_own_value()
    {
        Write(
            "screens/Menu/W.xml",
            """
            <Column><Key times="2" name="m_key" text="TEXT_ID_GO" glyph="star|"/><Label name="m_x" active="no" sample="Mira"/><Sample><Box/></Sample><Label copies="3" sample="a|b|c"/></Column>
            """
        );
        NodeData game = await Load("Menu/W"),
            view = (await Load("Views/W")).Children[0];
        // Two Keys, m_x and one Label make four: "copies" counts once in the game, and the Sample
        // is left out. "star|" gives the first Key an image and a label, while the second has an
        // empty glyph and keeps the label alone.
        Assert.Equal((4, 2, 1), (game.Children.Count, game.Children[0].Children.Count, game.Children[1].Children.Count));
        Assert.Equal(("TEXT_ID_GO", false, ""), (Text(game.Children[1].Children[0]), game.Children[2].IsActive, Text(game.Children[2])));
        Assert.Equal(["m_key", "m_key", "m_x"], game.Children.SelectMany(c => c.Notes).Select(n => n.Value));
        // The view shows what the game leaves empty: the sample of m_x, and three copies of the
        // last Label with one value each.
        Assert.Equal(["Mira", "a", "b", "c"], view.Children.Where(c => c.Components.Exists(x => x.Type == "Label")).Select(Text));
        // The view holds the text from the table where the game holds its id.
        Assert.Equal("Go!", Text(view.Children[1].Children[0]));

        static string Text(NodeData node) =>
            (string)node.Components.Find(c => c.Type == "Label")!.Fields.Find(f => f.name == "m_text").value!;
    }

    [Fact]
    public async Task Boxes_take_touches_when_they_say_so()
    {
        Write(
            "screens/Menu/W.xml",
            """<Box><Box touch="yes"/><Box/><Row style="plate" touch="yes"/><Row style="plate" touch="no"/></Box>"""
        );
        NodeData root = await Load("Menu/W");
        // A plain Box needs a TouchArea to take touches. The plate style brings an Image, which
        // takes them itself, so no area is added; "no" turns that off.
        Assert.Equal(["TouchArea", "", "Image", ""], root.Children.Select(TakesTouches));

        static string TakesTouches(NodeData node) =>
            node.Components.Find(c => c.Type == "TouchArea" || c.Type == "Image" && c.Fields.Contains(("m_takes_touches", true)))?.Type
            ?? "";
    }

    [Fact]
    public async Task Texts_of_widgets_are_dark_and_those_of_scenes_are_light()
    {
        Write("screens/Menu/W.xml", "<Box><Label/></Box>");
        Write("screens/scenes/S.xml", "<Scene id=\"S\"><Label/></Scene>");
        Assert.Equal((Color.Parse("102030"), Color.White), (ColorOf(await Load("Menu/W")), ColorOf(await Load("Scenes/S"))));

        // A Label without the field m_color counts as white: Find then gives an empty pair, whose
        // value isn't a Color.
        static Color ColorOf(NodeData node) =>
            node.Children[0].Components.Find(c => c.Type == "Label")!.Fields.Find(f => f.name == "m_color").value is Color color
                ? color
                : Color.White;
    }

    private async Task<NodeData> Load(string path)
    {
        Builder builder = await Run();
        Assert.Empty(builder.Problems);
        // Single fails if the path was made twice or not at all. The list holds only the hash, by
        // which the bytes are read from the store.
        Stored made = builder.Made.Select(m => m.Made).Single(m => m.Path == path);
        return NodeData.Read(new BinaryReader(new MemoryStream(builder.Store.Read(made.Hash))));
    }

    private void Write(string name, string text)
    {
        string file = Path.Combine(m_root, "content", name);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    private async Task<Builder> Run()
    {
        var builder = new Builder(m_root, [new ScreenStep()]);
        await builder.Run();
        return builder;
    }
}
