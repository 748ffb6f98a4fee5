/*
 * Checks the places and sizes that columns, rows, grids, fitted boxes and the canvas give to their
 * elements. Each test builds a small tree under Root, has it laid out by LayoutNow or by running a
 * frame, then reads offsets from the RectTransforms. Expected numbers are in canvas units, and
 * tops are negative because they count downwards from the parent's upper edge.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Engine;

public sealed class LayoutTests : InterfaceTest
{
    [Fact]
    public void Hidden_and_destroyed_children_take_no_room_at_once()
    {
        ColumnLayout column = Add<ColumnLayout>(Root.Transform);
        column.Spacing = new Vector2(10);
        Image[] cells = [.. Enumerable.Range(0, 4).Select(_ => Cell<Image>(column.Transform, 100, 50))];
        // Each cell above takes 50 plus a spacing of 10, so three of them push the last one down
        // to -180.
        Assert.Equal(-3 * 60, Top(3));
        cells[0].GameObject.SetActive(false);
        Assert.Equal(-2 * 60, Top(3));
        EngineObject.Destroy(cells[1].GameObject);
        Assert.Equal(-1 * 60, Top(3));
        cells[0].GameObject.SetActive(true);
        // The order is now 2, 3, 0 with cell 1 gone, so two cells stand above cell 0.
        cells[0].Transform.SetAsLastSibling();
        Assert.Equal(-2 * 60, Top(0));

        float Top(int cell)
        {
            // No frame runs in this test, so a destroyed child must drop out before it is really
            // removed.
            App.Interface.LayoutNow(column.RectTransform);
            return cells[cell].RectTransform!.OffsetMax.Y;
        }
    }

    [Fact]
    public void Room_is_shared_shrunk_and_packed_along_a_row()
    {
        RowLayout row = Add<RowLayout>(Root.Transform, 500, 100);
        row.Padding = new Vector4(0, 20, 0, 30);
        row.Spacing = new Vector2(10);
        Image a = Cell<Image>(row.Transform, 100, 40),
            b = Add<Image>(row.Transform),
            c = Add<Image>(row.Transform);
        b.AddComponent<LayoutElement>().Flexible = new Vector2(1, -1);
        c.AddComponent<LayoutElement>().Flexible = new Vector2(2, -1);
        App.Interface.LayoutNow();
        // Padding leaves 500 - 30 - 20 = 450. Two spacings and the 100 of a leave 330, shared 1 to
        // 2 as 110 and 220. So b starts at 30 + 100 + 10 = 140, c at 140 + 110 + 10 = 260, and c
        // ends at 480.
        Assert.Equal([30, 140, 260, 480], [Left(a), Left(b), Left(c), Left(c) + c.RectTransform!.Rect.Width], Near);

        b.GameObject.SetActive(false);
        c.GameObject.SetActive(false);
        row.Pack = LineAlign.Center;
        App.Interface.LayoutNow();
        Assert.Equal(30 + (450 - 100) / 2f, Left(a), 2);

        float Left(Component of) => of.RectTransform!.OffsetMin.X;
    }

    [Theory]
    [InlineData(LineAlign.Start, 5)]
    [InlineData(LineAlign.Center, 60)]
    public void The_last_cell_of_a_centred_grid_stands_in_the_middle(LineAlign pack, float left)
    {
        GridLayout grid = Add<GridLayout>(Root.Transform, 210, 200);
        grid.Columns = 2;
        grid.Spacing = new Vector2(10);
        grid.Pack = pack;
        Image[] cells = [.. Enumerable.Range(0, 3).Select(_ => Cell<Image>(grid.Transform, 90, 50))];
        App.Interface.LayoutNow();
        // A column is (210 - 10) / 2 = 100 wide, so a cell of 90 stands 5 in from its edge. The
        // lone third cell keeps to the first column, or with Center goes to (210 - 90) / 2 = 60.
        Assert.Equal([5, 115, left], cells.Select(static cell => cell.RectTransform!.OffsetMin.X), Near);
    }

    [Fact]
    public void Texts_wrap_to_their_width_and_push_what_follows()
    {
        ColumnLayout column = Add<ColumnLayout>(Root.Transform);
        column.Align = LineAlign.Fill;
        Label label = Add<Label>(column.Transform);
        label.LineHeight = 50;
        label.Text = "short";
        Image below = Cell<Image>(column.Transform, 10, 10);
        Frames(1);
        Assert.Equal(-50, below.RectTransform!.OffsetMax.Y, 2);
        label.Text = string.Join(' ', Enumerable.Repeat("many words", 20));
        Frames(1);
        Assert.True(label.LineCount > 2);
        Assert.Equal(-50 * label.LineCount, below.RectTransform!.OffsetMax.Y, 2);
    }

    [Fact]
    public void A_fitted_box_grows_away_from_its_anchor()
    {
        SizeFitter box = Add<SizeFitter>(Root.Transform, 10, 10);
        box.FitsWidth = true;
        RectTransform place = box.RectTransform!;
        place.AnchorMin = Vector2.One;
        place.AnchorMax = Vector2.One;
        // With a size of 10 this puts the upper right corner on the anchor, and it must stay there
        // while the box grows left and down.
        place.AnchoredPosition = new Vector2(-5, -5);
        ColumnLayout column = box.AddComponent<ColumnLayout>();
        Cell<Image>(column.Transform, 300, 200);
        Frames(1);
        Assert.Equal((new Vector2(0), new Vector2(300, 200)), (place.OffsetMax, place.Rect.Size));
    }

    [Theory]
    [InlineData(540, 960, 0, 1080, 0.5)]
    [InlineData(1920, 1080, -1, 1080, 0.5625)]
    [InlineData(1920, 1080, 1, 1080, 0.5625)] // a wide window: the canvas stays as wide as the reference, in the middle
    public void The_canvas_follows_the_window(int width, int height, float match, float canvas, double scale)
    {
        Root.GetComponent<Canvas>()!.MatchHeight = match;
        App.Window.Resize(width, height);
        Image backdrop = Add<Image>(Root.Transform);
        Frames(1);
        Assert.Equal(canvas, Root.RectTransform!.Rect.Width, 1);
        Assert.Equal(scale, Root.GetComponent<Canvas>()!.ScaleFactor, 4);
        // In the wide window the canvas covers 1080 * 0.5625 = 607.5 pixels, and its middle must
        // still be at 960.
        Assert.Equal(width / 2f, Middle(backdrop).X, 1);
        Assert.Equal(Vector3.Zero, Root.Transform.Position);
    }

    private static bool Near(float a, float b) => Math.Abs(a - b) < 0.1f;
}
