/*
 * Checks how a Label turns its text into lines, sizes and triangles. Write makes a label in a box
 * of known size; the tests then change its text, width or settings and read the results straight
 * away, without running a frame. Widths are taken from MeasureText or PreferredSize rather than
 * written as numbers, so the tests don't depend on the measures of the font.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public sealed class TextTests : InterfaceTest
{
    private Label Write(string text, float width = 1000, float height = 200)
    {
        Label label = Add<Label>(Root.Transform, width, height);
        label.Text = text;
        return label;
    }

    [Theory]
    [InlineData("abc")]
    [InlineData("a b <color=red>c</color> d")]
    [InlineData("two\nlines of text that are wrapped at the width of the box, so that some blanks vanish at the ends of lines")]
    [InlineData("日本語 and 🏁")]
    public void Every_character_has_six_corners_in_text_order(string text)
    {
        Label label = Write(text, 300);
        UiVertex[] triangles = label.Triangles.ToArray();
        // Characters that draw nothing, such as blanks and tags, keep their six corners too, so
        // character i owns those from i * 6. The flag is two chars in a string and counts as
        // twelve.
        Assert.Equal(text.Length * 6, triangles.Length);
        int last = text.LastIndexOf(text.Last(char.IsLetter));
        // Two different corners show that the last letter has a real shape and was not left empty.
        Assert.NotEqual(triangles[last * 6].Position, triangles[last * 6 + 2].Position);
    }

    [Fact]
    public void Tags_colour_and_weigh_but_never_in_player_text()
    {
        Label label = Write("<color=#FF000080>half</color> <b>x</b> <unknown> 1 < 2");
        label.Color = Color.White.WithAlpha(0.5f);
        Assert.Equal("half x <unknown> 1 < 2", label.ShownText);
        UiVertex[] triangles = label.Triangles.ToArray();
        // The index counts the raw text with its tag of 17 characters. The alpha of the tag, 128 /
        // 255, is multiplied by the label's own 0.5.
        Assert.Equal(128 / 255f * 0.5f, triangles["<color=#FF000080>".Length * 6].Color.A, 3);

        label.Text = "TEXT_ID_OK";
        float width = label.PreferredSize.X;
        // Reading the triangles builds them with the old lookup, so the check below can tell
        // whether they are renewed: 12 corners for OK instead of 60.
        _ = label.Triangles.Length;
        App.Interface.TextOf = id => id == "TEXT_ID_OK" ? "OK" : id; // what stands already is drawn anew
        Assert.Equal(2 * 6, label.Triangles.Length);
        Assert.True(label.PreferredSize.X < width);
        // Plain text is neither looked up as an id nor searched for tags.
        label.IsPlain = true;
        Assert.Equal("TEXT_ID_OK", label.ShownText);
        label.Text = "<b>Mira</b>";
        Assert.Equal("<b>Mira</b>", label.ShownText);
    }

    [Fact]
    public void Centred_lines_leave_no_single_word_below()
    {
        Label label = Write("aaa aaa aaa aaa");
        label.RectTransform!.SetWidth(label.MeasureText("aaa aaa aaa").X + 2);
        Assert.Equal([0, 12], label.LineStarts);
        label.Align = TextAlign.Center;
        // Three words would fit, but that leaves one alone below, so a centred text breaks after
        // two.
        Assert.Equal([0, 8], label.LineStarts);
        label.Text = "aaaaaaaaa a"; // nor is a long word cut for it
        label.RectTransform.SetWidth(label.MeasureText("aaaaaaaaa").X + 2);
        Assert.Equal([0, 10], label.LineStarts);
    }

    [Fact]
    public void Lines_break_at_blanks_but_not_at_no_break_spaces()
    {
        Label label = Write("aaa bbb\u00A0ccc");
        label.RectTransform!.SetWidth(label.MeasureText("aaa bbb").X + 2);
        // The break falls before bbb, because the no-break space ties bbb and ccc together.
        Assert.Equal([0, 4], label.LineStarts);
        label.Text = "aaa\nbbb ccc";
        label.RectTransform.SetWidth(label.MeasureText("bbb c").X);
        Assert.Equal([0, 4, 8], label.LineStarts);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void What_a_player_wrote_in_more_lines_than_there_is_room_for_ends_in_dots(int lines)
    {
        Label label = Write("a\nb\nc\nd");
        (label.IsPlain, label.MaxLines) = (true, lines);
        Assert.Equal(lines, label.LineCount);
        Assert.Equal(label.MeasureText("a").Y * lines, label.PreferredSize.Y, 3f);
    }

    [Fact]
    public void A_long_line_shrinks_then_ends_in_dots_and_figures_only_shrink()
    {
        Label label = Write("Cobalt Switchback");
        label.MaxLines = 1;
        label.SmallestScale = 0.85f;
        float natural = label.PreferredSize.X;
        // Down to the smallest scale the whole text shrinks into the box; at half the width it has
        // to be cut. Figures go on shrinking below that scale, as a cut number would read as
        // another one.
        Assert.Equal(natural * 0.85f, Width(natural * 0.85f), 3f);
        Assert.True(Width(natural * 0.5f) <= natural * 0.5f + 1);
        label.Text = "1,284,500";
        natural = label.PreferredSize.X;
        Assert.Equal(natural * 0.5f, Width(natural * 0.5f), 3f);

        float Width(float box)
        {
            label.RectTransform!.SetWidth(box);
            // Corners of characters that aren't drawn are all default and would count as ink at
            // the origin.
            UiVertex[] ink = label.Triangles.ToArray().Where(t => t != default).ToArray();
            return ink.Max(t => t.Position.X) - ink.Min(t => t.Position.X);
        }
    }

    [Fact]
    public void Asks_how_much_of_a_text_fits()
    {
        Label label = Write("");
        float five = label.MeasureText("mmmmm").X;
        // The box is one line high and a little wider than five letters, so the sixth has nowhere
        // to go.
        Assert.Equal(5, label.CountThatFits("mmmmmmmm", new Vector2(five + 1, label.PreferredSize.Y)));
        Assert.Equal(8, label.CountThatFits("mmmmmmmm", new Vector2(five * 2, 1000)));
    }
}
