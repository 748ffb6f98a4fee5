/*
 * Checks lists that show many items with few row objects: which items have a row, where it stands
 * and how often it is filled. Make builds a view of 400 by 500 whose fill callback writes to
 * m_shown and m_fills, and the tests change count, position or heights, run some frames and
 * compare. The later tests cover ListKeeper, the height sums of ItemsInfo and the list with posts
 * of different heights. That last list is checked against a plain list of heights through 300
 * random steps.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Ui;

public sealed class ListTests : WidgetTest
{
    /// <summary>
    /// Maps each row object to the item it was last filled with. A reused row overwrites its entry,
    /// but a row that is gone keeps one, so readers have to filter by IsAlive.
    /// </summary>
    private readonly Dictionary<GameObject, int> m_shown = [];
    private int m_fills;

    private ReuseScrollList Make(
        int count,
        int per_line = 1,
        Func<int, float>? height_of_line = null,
        RectTransform? row_from_elsewhere = null
    )
    {
        ScrollView scroll = Add<ScrollView>(width: 400, height: 500);
        RectTransform content = Add<SizeFitter>(scroll.Transform).RectTransform!;
        content.AnchorMin = new Vector2(0, 1);
        content.AnchorMax = Vector2.One;
        // Anchored to the top edge with the pivot at the top left, the content has rows at
        // positive X and negative Y, counted from its corner. The expected positions in the tests
        // rest on this.
        content.Pivot = new Vector2(0, 1);
        content.SizeDelta = Vector2.Zero;
        scroll.Content = content;
        RectTransform row = Add<Image>(content, 100).RectTransform!;
        row.AnchorMin = new Vector2(0, 1);
        row.AnchorMax = new Vector2(0, 1);
        ReuseScrollList list = scroll.AddComponent<ReuseScrollList>();
        list.ItemPerLine = per_line;
        list.HeightOfLine = height_of_line;
        list.ListItemOriginal = row_from_elsewhere ?? row;
        list.ItemCount = count;
        // Set before the first frame runs, so that the first filling is recorded as well.
        list.OnUpdateItemAction = (index, target) =>
        {
            m_shown[target] = index;
            m_fills++;
        };
        Frames(3);
        return list;
    }

    private IEnumerable<int> Visible => m_shown.Where(s => s.Key.IsAlive()).Select(s => s.Value).Order();

    /// <summary>
    /// Five rows of 100 fill the view of 500, and a sixth covers the one that is partly in sight
    /// while scrolling. So 5000 items need just the rows 0 to 5.
    /// </summary>
    [Fact]
    public void Few_objects_show_any_number_of_items()
    {
        ReuseScrollList list = Make(5000);
        Assert.Equal([0, 1, 2, 3, 4, 5], Visible);
        int filled = m_fills;
        Frames(10);
        Assert.Equal(filled, m_fills); // nothing is filled that doesn't change
        // Position 0 is the end of the list, so the last six items, 4994 to 4999, have the rows.
        list.ScrollPos = 0;
        Frames(2);
        Assert.Equal(Enumerable.Range(4994, 6), Visible);
        // Rows are placed by their middle: item 4994 stands at -499450, which is 4994 rows of 100
        // and half a row.
        Assert.All(m_shown, s => Assert.Equal(-100f * s.Value - 50, s.Key.Transform.LocalPosition.Y, 1));
        Assert.True(list.IsItemVisible(4999) && !list.IsItemVisible(4990));
        list.ItemCount = 3;
        Frames(2);
        Assert.Equal([0, 1, 2], Visible);
        list.ItemCount = 20;
        Frames(3);
        Assert.Equal([0, 1, 2, 3, 4, 5], Visible);
    }

    /// <summary>
    /// Seven items at three per line make three lines, the last with one item. The X values are the
    /// middles of columns 100 wide, so item 3 is back at 50.
    /// </summary>
    [Fact]
    public void Items_stand_in_lines_and_are_filled_again_when_asked()
    {
        ReuseScrollList list = Make(7, per_line: 3);
        Assert.Equal(3, list.LineCount);
        Assert.Equal([50, 150, 250, 50, 150, 250, 50], m_shown.OrderBy(s => s.Value).Select(s => s.Key.Transform.LocalPosition.X));
        // Cleared to count the refresh alone: each of the seven items is filled exactly once.
        m_fills = 0;
        list.Refresh();
        Frames(1);
        Assert.Equal(7, m_fills);
    }

    [Fact]
    public void Lines_have_heights_of_their_own_and_the_last_one_comes_into_view()
    {
        ReuseScrollList list = Make(20, height_of_line: static line => line % 2 == 0 ? 60 : 180);
        // Heights alternate between 60 and 180, so the lines start at 0, 60 and 240, and their
        // middles lie at 30, 150 and 270 below the top.
        Assert.Equal([-30, -150, -270], m_shown.OrderBy(s => s.Value).Take(3).Select(s => s.Key.Transform.LocalPosition.Y));
        list.BringIntoView(19);
        Frames(2);
        Assert.True(list.IsItemVisible(19));
        Assert.Equal(0, list.ScrollPos, 3);
    }

    /// <summary>
    /// The row is 900 wide, but the list is 400, so its rows must be fitted to 400 with their
    /// middle at 200.
    /// </summary>
    [Fact]
    public void A_row_from_elsewhere_spans_the_list()
    {
        RectTransform row = Add<Image>(width: 900, height: 100).RectTransform!;
        Make(3, row_from_elsewhere: row);
        Assert.All(m_shown.Keys.Where(static shown => shown.Name == "Image"), static shown =>
            Assert.Equal((400f, 200f), (shown.RectTransform!.Rect.Width, shown.Transform.LocalPosition.X))
        );
    }

    /// <summary>As a screen has it, beside a list of one row.</summary>
    [Theory, InlineData(80, true), InlineData(400, false)]
    public void The_keeper_comes_where_a_list_leaves_much_free(float height, bool comes)
    {
        GameObject screen = App.Assets.Load<GameObject>("Scenes/OptionSound")!;
        ListKeeper keeper = EngineObject.Instantiate(screen.GetComponentInChildren<ListKeeper>(includeInactive: true)!, Root);
        keeper.RectTransform!.SetSize(new Vector2(400, 700));
        var list = new GameObject("content", typeof(RectTransform));
        list.Transform.SetParent(Root, keepWorldPlacement: false);
        RectTransform row = Add<Image>(list.Transform, 400, height).RectTransform!;
        // Puts the top of the row at 350, the upper edge of the keeper, which is 700 high. A row
        // of 80 leaves 620 free below it, one of 400 only 300.
        row.AnchoredPosition = new Vector2(0, 350 - height / 2);
        // Its rect takes up room but shows nothing, so the keeper must not count it as part of the
        // list.
        var spare = new GameObject("spare", typeof(RectTransform)); // a recycled row without content
        spare.Transform.SetParent(list.Transform, keepWorldPlacement: false);
        ((RectTransform)spare.Transform).SetSize(new Vector2(400, 100));
        Frames(10);
        Assert.Equal(comes, keeper.Transform.FindDeep("m_obj_room")!.GameObject.ActiveSelf);
    }

    [Fact]
    public void Heights_of_posts_give_places_and_survive_changes()
    {
        var info = new ItemsInfo { ViewHight = 150 };
        info.SetItems([100, 50, 50, 200]);
        // Item 2 starts at 150, the sum of the 100 and 50 before it.
        Assert.Equal((3, 400f, 150f), (info.ViewItemCount, info.TotalHight, info.GetItemPosY(2)));
        // The scroll position runs from 1 at the top to 0 at the end over 400 - 150 = 250 units,
        // so this asks for the item 150 below the top, which is item 2.
        Assert.Equal(2, info.SearchItemIndex(1 - 150f / 250));
        // A negative count takes the items before the index and leaves the one at the index: items
        // 1 and 2 go, and 100 and 200 remain.
        info.RemoveItems(3, -2);
        Assert.Equal((2, 300f, 100f), (info.ItemCount, info.TotalHight, info.GetItemPosY(1)));
        // More items than there are: the call changes nothing.
        info.RemoveItems(0, 5);
        Assert.Equal(2, info.ItemCount);
    }

    /// <summary>As in a chat: posts come while an end of it is read, some go, and short ones stand where long ones stood.</summary>
    [Fact]
    public void Each_post_in_view_has_its_place_whatever_comes_and_goes()
    {
        ScrollView scroll = Add<ScrollView>(width: 400, height: 500);
        RectTransform content = Add<Image>(scroll.Transform).RectTransform!;
        content.AnchorMin = new Vector2(0, 1);
        content.AnchorMax = Vector2.One;
        content.Pivot = new Vector2(0, 1);
        content.SizeDelta = Vector2.Zero;
        scroll.Content = content;
        ReuseVariableScrollList list = scroll.AddComponent<ReuseVariableScrollList>();
        // The row template is a private field here, so the test sets it by reflection under its
        // name; renaming the field breaks the test only when it runs.
        typeof(ReuseVariableScrollList)
            .GetField("m_list_item_original", System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Instance)!
            .SetValue(list, Add<Image>(content, 400, 100).RectTransform);
        list.OnUpdateItemAction = (index, target) => m_shown[target] = index;
        Frames(3);

        // The fixed seed repeats the same steps in each run, so a failure can be followed by its
        // step number.
        var random = new Random(5);
        // The model that the list is checked against: each change to the list is made here too, in
        // the same order.
        List<float> heights = [];
        for (int step = 0; step < 300; step++)
        {
            int action = random.Next(5);
            if (action < 2)
            {
                // Adds one to five posts, about a quarter of them 300 high and the rest 60, so
                // that reused rows meet posts of another height.
                float[] more = [.. Enumerable.Range(0, random.Next(1, 6)).Select(_ => random.Next(4) == 0 ? 300f : 60f)];
                heights.AddRange(more);
                list.AddItemList(more);
                if (action == 0)
                    scroll.NormalizedPosition = Vector2.Zero;
            }
            else if (action == 2 && heights.Count > 0)
            {
                int gone = random.Next(heights.Count);
                heights.RemoveAt(gone);
                list.RemoveItemList(gone, 1);
            }
            else
                scroll.NormalizedPosition = new Vector2(0, action == 3 ? 0 : random.NextSingle());
            Frames(2);
            // How far the view's upper edge lies below the top of the content; 250 is half the
            // height of the view.
            float top = content.LocalPosition.Y - 250,
                y = 0;
            // The loop step adds the height of post i before it moves on, so y is the top of the
            // current post. Only posts that reach more than one unit into the view must have a
            // row, which spares those at the edge from rounding. With the view at 120, a post from
            // 60 to 120 needs none, but one from 120 to 180 does.
            for (int i = 0; i < heights.Count; y += heights[i++])
                if (y + heights[i] > top + 1 && y < top + 499)
                    Assert.True(
                        m_shown.Any(s => s.Key.IsAlive() && s.Value == i && Math.Abs(s.Key.Transform.LocalPosition.Y + y) < 1),
                        $"step {step}, action {action}: {i} of {heights.Count} isn't at {y}, the view at {top}"
                    );
        }
    }
}
