/*
 * Small widgets for the draws' screens: campaign banners and list entries, featured items, a
 * balloon and the lines of the log. Each concrete plate has a static Instantiate that makes it
 * from its resource under the parent in its Arg, fills it, and returns null if it couldn't be
 * made. The two campaign plates share CampaignPlate, which shows the end date when ShowEnd is
 * called and the remaining time on every update. They supply End from their own m_arg, so that
 * must be set before ShowEnd.
 */
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The small plates of the draws' screens.

/// <summary>When a campaign ends, as a date and as the time that is left.</summary>
public abstract class CampaignPlate : Component
{
    [SceneData]
    private protected Image m_image_banner = null!;

    [SceneData]
    private GameObject m_obj_time_plate = null!;

    /// <summary>
    /// Not every plate has this label, so ShowEnd tests for it.
    /// </summary>
    [SceneData]
    private Label? m_text_time;

    [SceneData]
    private Label m_text_remaining_time = null!;

    /// <summary>Below 1: it has no end that players should know.</summary>
    private protected abstract long End { get; }

    /// <summary>"Until 2026/12/31 23:59"</summary>
    internal static string UntilText(long unixtime) => TextTable.GetText("TEXT_ID_PRIOD_UNTIL", MenuUtility.GetTextDate(unixtime));

    /// <summary>
    /// Must be called again whenever the argument changes; OnUpdate refreshes only the remaining
    /// time, not the date or the plate behind it.
    /// </summary>
    private protected void ShowEnd()
    {
        m_obj_time_plate.SetActive(End > 0);
        if (m_text_time.IsAlive())
            m_text_time.Text = End > 0 ? UntilText(End) : "";
    }

    protected override void OnUpdate()
    {
        // Worked out anew each time, because the time left shrinks while End stays the same.
        m_text_remaining_time.Text = End > 0 ? MenuUtility.GetTimeLimitText(End, flag_second: false) : "";
    }
}

/// <summary>A campaign's logo in the row of banners.</summary>
public sealed class MenuGashaBannerPlate : CampaignPlate
{
    private const string RESOURCE_PATH = "Menu/Gasha/MenuGashaBannerPlate";

    public sealed record Arg(Sprite? LogoSprite, long EndUnixtime, Vector3 LocalPos, Vector3 LocalScale, RectTransform? Parent);

    private Arg? m_arg;
    /// <summary>
    /// An update may come before SetArg; 0 then counts as no end and the text stays empty.
    /// </summary>
    private protected override long End => m_arg?.EndUnixtime ?? 0;

    public static MenuGashaBannerPlate? Instantiate(Arg arg)
    {
        MenuGashaBannerPlate? made = Widget.Make<MenuGashaBannerPlate>(RESOURCE_PATH, arg.Parent);
        made?.SetArg(arg);
        return made;
    }

    /// <summary>
    /// Keeps the parent from the first argument. SetArg only records it, so the plate is not moved
    /// to another place in the hierarchy.
    /// </summary>
    public void ChangeItem(Sprite? logo_sprite, long end_unixtime, Vector3 local_pos, Vector3 local_scale) =>
        SetArg(new Arg(logo_sprite, end_unixtime, local_pos, local_scale, m_arg?.Parent ?? RectTransform));

    private void SetArg(Arg arg)
    {
        m_arg = arg;
        Transform.LocalPosition = arg.LocalPos;
        Transform.LocalScale = arg.LocalScale;
        if (arg.LogoSprite is not null)
            m_image_banner.Sprite = arg.LogoSprite;
        // Without a logo the old sprite remains in the image, so the image itself has to be
        // hidden.
        m_image_banner.GameObject.SetActive(arg.LogoSprite is not null);
        ShowEnd();
    }
}

/// <summary>A campaign in a list.</summary>
public sealed class MenuGashaPlate : CampaignPlate
{
    private const string RESOURCE_PATH = "Menu/Gasha/MenuGashaPlate";

    public sealed record Arg(Lottery Lottry, RectTransform? Parent)
    {
        /// <summary>
        /// Listeners belong to the Arg, so a caller can add them before or after it makes the
        /// plate.
        /// </summary>
        public EventList<Lottery> OnSelected { get; } = new();
    }

    private Arg? m_arg;
    /// <summary>
    /// The server's end time counts only if the campaign lets it be shown: with periodDisplayFlag 0
    /// the result is 0, whatever endTime says, and ShowEnd hides the time plate.
    /// </summary>
    private protected override long End => m_arg?.Lottry is { periodDisplayFlag: not 0 } lottery ? lottery.endTime : 0;

    public static MenuGashaPlate? Instantiate(Arg arg)
    {
        MenuGashaPlate? made = Widget.Make<MenuGashaPlate>(RESOURCE_PATH, arg.Parent);
        made?.SetArg(arg);
        return made;
    }

    public void ChangeItem(Lottery lottry)
    {
        // A copy made by "with" takes over the same OnSelected list, so listeners stay attached
        // while the campaign changes. A plate that has no argument yet is left alone.
        if (m_arg is not null)
            SetArg(m_arg with { Lottry = lottry });
    }

    /// <summary>
    /// Passes the campaign that is shown now, which after ChangeItem is the new one.
    /// </summary>
    public void OnClickedButton() => m_arg?.OnSelected.Invoke(m_arg.Lottry);

    private void SetArg(Arg arg)
    {
        m_arg = arg;
        MenuUtility.LoadGashaCreativeSprite(m_image_banner, arg.Lottry.image);
        ShowEnd();
    }
}

/// <summary>A featured item with a word about it.</summary>
public sealed class MenuGashaPickupPlate : Component
{
    private const string RESOURCE_PATH = "Menu/Gasha/MenuGashaPickupPlate";

    public sealed record Arg(int ItemId, int Rarity, RectTransform? Parent);

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_flavor = null!;

    [SceneData]
    private IconParts m_icon = null!;

    public static MenuGashaPickupPlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuGashaPickupPlate>(RESOURCE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_text_name.Text = MenuUtility.GetItemName(arg.ItemId) ?? "";
        // The description is kept under the id of the part itself, so the id of a wrapped one is
        // converted first; the name above is looked up by the id as given.
        made.m_text_flavor.Text = TextTable.GetText("TEXT_ID_ITEM_DESCRIPTION_" + MenuUtility.ConvertUnopenedPartsIDtoPartsID(arg.ItemId));
        MenuUtility.SetupIcon(made.m_icon, MenuUtility.ItemIconType.Rarity, instance_id: 0, arg.ItemId, arg.Rarity, pit: -1, text: "");
        return made;
    }
}

/// <summary>A line in a balloon.</summary>
public sealed class MenuGashaPopupBalloon : Component
{
    private const string RESOURCE_PATH = "Menu/Gasha/MenuGashaPopupBalloon";

    public sealed record Arg(string Text, RectTransform? Parent);

    [SceneData]
    private Label m_text = null!;

    public static MenuGashaPopupBalloon? Instantiate(Arg arg)
    {
        MenuGashaPopupBalloon? made = Widget.Make<MenuGashaPopupBalloon>(RESOURCE_PATH, arg.Parent);
        // The argument is a key of the text table, not the finished line.
        if (made is not null)
            made.m_text.Text = TextTable.GetText(arg.Text);
        return made;
    }
}

/// <summary>One draw of the log: when, and what it gave.</summary>
public sealed class MenuGashaLogPlate : Component
{
    private const string RESOURCE_PATH = "Menu/Gasha/MenuGashaLogPlate";

    /// <summary>
    /// A null ItemList means that AlternativeText is shown instead; an empty list isn't null and
    /// writes no line at all.
    /// </summary>
    public sealed record Arg(string Name, int ConsumeItemId, int Count, long Unixtime, List<SimpleItem>? ItemList, RectTransform? Parent)
    {
        public string AlternativeText { get; init; } = "";
    }

    [SceneData]
    private Label m_text_unixtime = null!;

    [SceneData]
    private RectTransform m_obj_parent_item_plate = null!;

    [SceneData]
    private GameObject m_obj_item_plate = null!;

    public static MenuGashaLogPlate? Instantiate(Arg arg)
    {
        MenuGashaLogPlate? made = Widget.Make<MenuGashaLogPlate>(RESOURCE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        m_text_unixtime.Text = MenuUtility.GetTextDate(arg.Unixtime);
        if (arg.ItemList is null)
        {
            // The text takes the place of the item's name, and rarity and count are emptied so
            // that the template's own words don't show.
            if (arg.AlternativeText.Length > 0)
                ShowLine(m_obj_item_plate, rarity: "", arg.AlternativeText, count: "");
            return;
        }
        bool is_first = true;
        foreach (SimpleItem item in arg.ItemList.Where(static item => item is not null))
        {
            // The first item uses the template line itself and the others use copies of it: three
            // items make two copies. A copy already holds the first item's words, so ShowLine has
            // to write all three fields, even empty ones.
            GameObject line = is_first ? m_obj_item_plate : Instantiate(m_obj_item_plate, m_obj_parent_item_plate);
            line.Transform.LocalScale = Vector3.One;
            // A rarity below 1 has no text, so its field is emptied.
            ShowLine(
                line,
                item.rarity < 1 ? "" : TextTable.GetText("TEXT_ID_RARITY_TEXT", item.rarity),
                MenuUtility.GetItemName(item.itemId) ?? "",
                MenuUtility.CountText(item.quantity)
            );
            is_first = false;
        }
    }

    /// <summary>
    /// Relies on the order of the line's children: 0 is the rarity, 1 the window with the name, 2
    /// the count. A child or label that is missing is passed over.
    /// </summary>
    private static void ShowLine(GameObject line, string rarity, string name, string count)
    {
        Set(0, rarity);
        if (line.Transform.ChildCount > 1 && line.Transform.GetChild(1) is var window)
        {
            if (window.GameObject.GetComponentInChildren<Label>(true) is { } label)
                label.Text = name;
            // Comes after the label has its new text, since the view is refreshed for that.
            window.GetComponent<TextName>()?.UpdateView();
        }
        Set(2, count);

        void Set(int child, string text)
        {
            if (child < line.Transform.ChildCount && line.Transform.GetChild(child).GetComponent<Label>() is { } label)
                label.Text = text;
        }
    }
}
