/*
 * Draws interface lists into pictures in memory and compares single pixels, or reads the triangles
 * that images build. Tests of the list itself fill m_list through Draw, which leaves the result in
 * m_picture for At, so At needs a Draw before it. Tests of images and labels build a canvas with
 * nodes instead and run frames, so that changes of scale and size take effect. In boxes and
 * pictures alike, y counts from the bottom.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

/// <summary>Draws for real, without a display.</summary>
public sealed class InterfaceDrawingTests() : EngineTest(draws: true)
{
    private const int Width = 200,
        Height = 960;
    private readonly InterfaceDrawList m_list = new();
    private uint[] m_picture = [];

    private static UiVertex[] Box(float x, float y, float width, float height, Color color) =>
        [
            new(new(x, y), color, new(0, 0)),
            new(new(x, y + height), color, new(0, 1)),
            new(new(x + width, y + height), color, new(1, 1)),
            new(new(x, y), color, new(0, 0)),
            new(new(x + width, y + height), color, new(1, 1)),
            new(new(x + width, y), color, new(1, 0)),
        ];

    private Color At(int x, int y) => Color.FromPacked(m_picture[y * Width + x]);

    private void Draw(Action<InterfaceDrawList> fill)
    {
        m_list.Clear();
        fill(m_list);
        var target = new RenderTexture(Width, Height, hasDepth: false);
        App.Drawing.DrawInterface(m_list, target, Color.Black);
        m_picture = target.ReadPixels();
    }

    [Fact]
    public void A_picture_made_while_others_are_drawn_doesnt_take_them()
    {
        var late = new RenderTexture(8, 8, hasDepth: false);
        Draw(list =>
        {
            // The picture is first needed in the middle of this draw. If making it left it bound
            // as the target, the blue box would land in it and not in the picture that At reads.
            list.Add(Box(0, 0, 60, 60, Color.White), Matrix3x2.Identity, 1, late);
            list.Add(Box(60, 0, 60, 60, Color.Blue), Matrix3x2.Identity);
        });
        Assert.Equal(Color.Blue, At(90, 30));
        Assert.Equal(0u, late.ReadPixels()[0]);
    }

    [Fact]
    public void A_shape_that_has_grown_has_narrow_edges()
    {
        var root = new GameObject("root", typeof(RectTransform), typeof(Canvas));
        Image image = new GameObject("mark", typeof(RectTransform)).AddComponent<Image>();
        image.Transform.SetParent(root.Transform, keepWorldPlacement: false);
        image.RectTransform!.SetSize(new Vector2(50, 28));
        image.Surface = [new Shape { Round = 8 }];
        image.Transform.LocalScale = new Vector3(0.01f);
        Frames(2);
        image.Transform.LocalScale = Vector3.One;
        Frames(2);
        // Half of 28 is 14, which leaves at most 2 units for the soft rim. At a scale of 0.01 a
        // rim as wide on the screen takes 100 times as many units, so one kept from then would
        // reach far past 16.
        Assert.InRange(image.Triangles.ToArray().Max(static corner => corner.Position.Y), 13, 16);
    }

    /// <summary>
    /// A pixel is 2 units: a height of 1 grows to 2 at scale 1, but stretched 100 times it covers
    /// 50 pixels already and stays 1. In the last row just the width is squeezed, from 100 to 2
    /// units, and the height of 20 must not grow for it.
    /// </summary>
    [Theory]
    [InlineData(1, 1, 1, 2)] // two units make a pixel here
    [InlineData(1, 100, 1, 1)]
    [InlineData(0.02f, 1, 20, 20)]
    public void A_line_grows_to_a_pixel_and_a_stretched_one_no_further(float across, float up, float height, float drawn)
    {
        var root = new GameObject("root", typeof(RectTransform), typeof(Canvas));
        Image line = new GameObject("line", typeof(RectTransform)).AddComponent<Image>();
        line.Transform.SetParent(root.Transform, keepWorldPlacement: false);
        line.RectTransform!.SetSize(new Vector2(100, height));
        line.Transform.LocalScale = new Vector3(across, up, 1) * 0.7f; // as in a window that opens
        Frames(2);
        line.Transform.LocalScale = new Vector3(across, up, 1);
        Frames(2);
        Assert.Equal(drawn / 2, line.Triangles.ToArray().Max(static corner => corner.Position.Y), 0.01f);
    }

    [Fact]
    public void Texts_keep_their_letters_as_the_page_of_glyphs_starts_again()
    {
        var root = new GameObject("root", typeof(RectTransform), typeof(Canvas));
        Label kept = Write("Kept", 0),
            grows = Write("ABCDEFGHIJKLMNOPQRSTUVWXYZ", -8000); // below the picture
        kept.Size = 80;
        Frames(2);
        uint[] first = Picture();
        // Two black pictures would be equal too, so something must show first.
        Assert.Contains(first, static pixel => pixel != Color.Black.Packed);
        // 26 letters at 140 sizes ask for up to 3640 glyphs, so that the page fills up and starts
        // again while "Kept" is shown; its pixels must not change.
        for (int size = 60; size < 200; size++)
        {
            grows.Size = size;
            Frames(1);
            Assert.True(first.AsSpan().SequenceEqual(Picture()), $"at size {size}");
        }

        Label Write(string text, float y)
        {
            Label label = new GameObject(text, typeof(RectTransform)).AddComponent<Label>();
            label.Transform.SetParent(root.Transform, keepWorldPlacement: false);
            label.RectTransform!.SetSize(new Vector2(1000, 200));
            label.Transform.LocalPosition = new Vector3(0, y, 0);
            label.SmallestScale = 1;
            label.Text = text;
            return label;
        }

        uint[] Picture()
        {
            var target = new RenderTexture(App.Window.Width, App.Window.Height, hasDepth: false);
            App.Drawing.DrawInterface(App.Drawing.InterfaceList, target, Color.Black);
            return target.ReadPixels();
        }
    }

    [Fact]
    public void Rows_count_from_the_bottom_and_clips_cut_triangles()
    {
        // Bottom row red, top row blue.
        var texture = new Texture(1, 2, [Color.Red.Packed, Color.Blue.Packed]) { Filter = TextureFilter.Nearest };
        // The box reaches from y 20 to 120, so the texture's two rows meet at 70. At x 70 the box
        // still goes on, but the clip has ended at 60.
        Draw(list => list.Add(Box(10, 20, 100, 100, Color.White), Matrix3x2.Identity, 1, texture, clip: new Rect(0, 0, 60, 960)));
        Assert.Equal(Color.Red, At(30, 30));
        Assert.Equal(Color.Blue, At(30, 110));
        Assert.Equal(Color.Black, At(70, 30));
    }

    [Fact]
    public void Half_covered_colours_mix_as_stored_and_keep_no_dark_edge()
    {
        // A white picture whose right half is clear: its colour there must not darken the edge.
        var texture = new Texture(2, 1, [0xffffffff, 0x00000000]);
        Draw(list =>
        {
            list.Add(Box(0, 0, 200, 200, Color.White), Matrix3x2.Identity);
            // Halfway between the two texels colour and cover are both 0.5. Over white that gives
            // 0.5 + 0.5 = 1; weighing the colour by the cover once more would give 0.75, a grey
            // seam.
            list.Add(Box(0, 0, 200, 100, Color.White), Matrix3x2.Identity, 1, texture);
            list.Add(Box(0, 100, 100, 100, Color.Black), Matrix3x2.Identity, 0.5f);
        });
        Assert.All(Enumerable.Range(0, 200), x => Assert.Equal(Color.White, At(x, 50)));
        // Black at half opacity over white is 0.5 in stored values; mixing in linear light would
        // give about 0.74.
        Assert.Equal(0.5f, At(50, 150).R, 0.01f);
    }

    [Fact]
    public void Elements_join_calls_only_where_order_allows()
    {
        var atlas = new Texture(1, 1, [0xffffffff]);
        var glyphs = new Texture(1, 1, [0xffffffff]);
        Draw(list =>
        {
            for (int row = 0; row < 50; row++)
            {
                list.Add(Box(0, row * 18, 200, 16, Color.Red), Matrix3x2.Identity, 1, atlas);
                list.Add(Box(10, row * 18 + 2, 10, 10, Color.Green), Matrix3x2.Identity, 1, glyphs);
            }
            // Without joining, this list takes 101 calls. The boxes of a row end before the next
            // row starts, so the red ones can go first and the green ones second. The blue box
            // lies over green ones of the first rows and can't join the red, which makes 3.
            list.Add(Box(5, 0, 20, 40, Color.Blue), Matrix3x2.Identity, 1, atlas);
        });
        Assert.Equal(3, m_list.BatchCount);
        Assert.Equal(Color.Blue, At(12, 4));
        Assert.Equal(Color.Green, At(12, 18 * 10 + 4));
    }

    [Fact]
    public void A_part_of_a_texture_can_change()
    {
        var texture = new Texture(4, 4, Enumerable.Repeat(Color.Red.Packed, 16).ToArray()) { Filter = TextureFilter.Nearest };
        void Show() => Draw(list => list.Add(Box(0, 0, 40, 40, Color.White), Matrix3x2.Identity, 1, texture));
        // The first draw puts the whole texture on the card. Without it the blue pixel would
        // travel along with the first upload, told or not.
        Show();
        texture.Pixels[2 * 4 + 1] = Color.Green.Packed;
        texture.Pixels[0] = Color.Blue.Packed; // written, but not told
        texture.Changed(1, 2, 1, 1);
        Show();
        Assert.Equal(Color.Green, At(15, 25));
        Assert.Equal(Color.Red, At(5, 5));
    }

    [Fact]
    public void A_broken_shader_is_named_once_and_the_frame_goes_on()
    {
        var lines = new List<string>();
        void Listen(LogLevel level, string text)
        {
            if (level == LogLevel.Error)
                lines.Add(text);
        }
        App.Assets.Put(
            "Shaders/Test/Broken",
            new TextAsset(
                "#vertex\n#include UI/Corner\nvoid main() { place(); }\n#fragment\nout vec4 c;\nvoid main() { c = nonsense; }\n"u8.ToArray()
            )
        );
        Log.Written += Listen;
        // Each pass makes a new material, so the complaint must be remembered by shader and not by
        // material.
        for (int i = 0; i < 2; i++)
            Draw(list => list.Add(Box(0, 0, 40, 40, Color.White), Matrix3x2.Identity, 1, texture: null, new Material("Test/Broken")));
        Log.Written -= Listen;
        Assert.Contains("shader 'Test/Broken' doesn't compile (fragment part)", Assert.Single(lines));
        Assert.Equal(new Color(1, 0, 1), At(20, 20));
    }

    [Fact]
    public void A_damaged_picture_is_named_and_stays_clear()
    {
        byte[] png = new Texture(64, 64, [.. Enumerable.Range(0, 64 * 64).Select(i => (uint)(i * 2654435761))]).EncodePng();
        // The pixels are noise, which hardly compresses, so zeros from a third of the file on hit
        // picture data and leave the header whole. FromImage gets by with that; the error comes
        // with the draw.
        for (int i = png.Length / 3; i < png.Length; i++)
            png[i] = 0;
        var texture = Texture.FromImage(png);
        texture.Name = "Test/Damaged";
        int errors = Log.Errors;
        Draw(list => list.Add(Box(0, 0, 40, 40, Color.White), Matrix3x2.Identity, 1, texture));
        Assert.Equal((errors + 1, Color.Black), (Log.Errors, At(20, 2)));
        Assert.Throws<InvalidDataException>(() => Texture.FromImage([1, 2, 3]));
    }
}
