/*
 * Three display widgets for awakening windows: a change of level, points against a maximum, and
 * kits needed against kits owned. Each is made from its template by Instantiate, which fills it at
 * once through ChangeInfo; calling ChangeInfo again refreshes it. LinesOf prepares the kit
 * widget's rows from the player's stored quantities, and TextOf words each row.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Small displays of an awakening: from level to level, points of points, kits of kits.

public sealed class MenuWorkshopAwakeningLevel : Component
{
    public const string TEMPLATE_PATH = "Menu/Workshop/MenuWorkshopAwakeningLevel";

    public sealed record Arg(int LevelOld, int LevelNew, RectTransform? Parent);

    [SceneData]
    private Label m_text_level_old = null!;

    [SceneData]
    private Label m_text_level_new = null!;

    public static MenuWorkshopAwakeningLevel? Instantiate(Arg arg)
    {
        MenuWorkshopAwakeningLevel? made = Widget.Make<MenuWorkshopAwakeningLevel>(TEMPLATE_PATH, arg.Parent);
        // Widget.Make may yield null; then there is nothing to fill and the caller gets the null.
        made?.ChangeInfo(arg.LevelOld, arg.LevelNew);
        return made;
    }

    public void ChangeInfo(int level_old, int level_new) =>
        (m_text_level_old.Text, m_text_level_new.Text) = (level_old.ToString(), level_new.ToString());
}

public sealed class MenuWorkshopAwakeningPoint : Component
{
    public const string TEMPLATE_PATH = "Menu/Workshop/MenuWorkshopAwakeningPoint";
    private const string ENOUGH = "fff600";

    public sealed record Arg(int ExpValue, int ExpMax, RectTransform? Parent);

    [SceneData]
    private Label m_text_value = null!;

    [SceneData]
    private Label m_text_max = null!;

    [SceneData]
    private Image m_gauge = null!;

    public static MenuWorkshopAwakeningPoint? Instantiate(Arg arg)
    {
        MenuWorkshopAwakeningPoint? made = Widget.Make<MenuWorkshopAwakeningPoint>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeInfo(arg.ExpValue, arg.ExpMax);
        return made;
    }

    public void ChangeInfo(int exp_value, int exp_max)
    {
        string value = exp_value.ToCommaString();
        // Reaching the maximum is enough for the colour: 200 of 200 has it, 199 doesn't.
        m_text_value.Text = exp_value >= exp_max ? MenuUtility.GetColorText(value, ENOUGH) : value;
        m_text_max.Text = exp_max.ToCommaString();
        // The cast keeps the fraction, and Min stops the gauge at full: 150 of 200 gives 0.75, 250
        // of 200 gives 1. A maximum of 0 gives an empty gauge instead of a division by zero.
        m_gauge.FillAmount = exp_max > 0 ? Math.Min(1, (float)exp_value / exp_max) : 0;
    }
}

public sealed class MenuWorkshopKitsSpendLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Workshop/MenuWorkshopkitsSpendLayout";
    private const string MISSING = "ff0000";

    /// <param name="UseQuantity">How many it takes.</param>
    /// <param name="Quantity">How many there are.</param>
    public sealed record ConsumeItem(int ItemId, int UseQuantity, int Quantity);

    public sealed record Arg(List<ConsumeItem> ConsumeItemList, Transform? Parent);

    /// <summary>Its children are the cells: a text and a picture each.</summary>
    [SceneData]
    private RectTransform m_obj_kits = null!;

    public static MenuWorkshopKitsSpendLayout? Instantiate(Arg arg)
    {
        MenuWorkshopKitsSpendLayout? made = Widget.Make<MenuWorkshopKitsSpendLayout>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeInfo(arg.ConsumeItemList);
        return made;
    }

    public void ChangeInfo(List<ConsumeItem> kits)
    {
        // The loop runs over the cells, not the kits, so that cells left from a longer list are
        // switched off: with 4 cells and 2 kits, cells 2 and 3 are hidden.
        for (int i = 0; i < m_obj_kits.ChildCount; i++)
        {
            GameObject cell = m_obj_kits.GetChild(i).GameObject;
            cell.SetActive(i < kits.Count);
            if (i >= kits.Count)
                continue;
            CellGrid.Child<Label>(cell, 0).ShowText(TextOf(kits[i].UseQuantity, kits[i].Quantity));
            MenuUtility.LoadConsumeIconSprite(CellGrid.Child<Image>(cell, 1), kits[i].ItemId);
        }
    }

    /// <summary>"5/1,200"; what is missing is red.</summary>
    internal static string TextOf(int needed, int owned) =>
        $"{(owned < needed ? MenuUtility.GetColorText(needed.ToCommaString(), MISSING) : needed.ToCommaString())}/{owned.ToCommaString()}";

    /// <summary>
    /// Quantities are read at the time of the call, so the lines must be built again after kits are
    /// spent. Null gives an empty list; a kit that appears twice gets two lines, each set against
    /// the whole stock.
    /// </summary>
    internal static List<ConsumeItem> LinesOf(IEnumerable<SimpleItem>? kits) =>
        [
            .. (kits ?? []).Select(static kit => new ConsumeItem(
                kit.itemId,
                kit.quantity,
                UserDataHolder.ItemListCustomizeItem.GetItemQuantity(kit.itemId)
            )),
        ];
}
