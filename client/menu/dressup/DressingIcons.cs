/*
 * Creates part icons, fills them from a machine part or from a bare position, and moves the check
 * mark of an item grid to one entry; it keeps no state.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Pictures of the parts that a machine wears for their looks.</summary>
internal static class DressingIcons
{
    public static IconParts MakeIcon(RectTransform parent)
    {
        var icon = IconParts.Instantiate();
        icon.Transform.SetParent(parent, keepWorldPlacement: false);
        return icon;
    }

    /// <summary>Without a part, the empty place.</summary>
    public static void ShowPart(IconParts icon, MachineParts? parts, int position_id, IconParts.BanType ban = IconParts.BanType.Invalid)
    {
        // A null part has no rarity or instance to draw, so the icon falls back to the category of
        // position_id; with a part, position_id plays no role.
        if (parts is null)
            MenuUtility.SetupIconPartsCategory(icon, position_id);
        else
            MenuUtility.SetupIcon(
                icon,
                MenuUtility.ItemIconType.Rarity,
                parts.instanceId,
                parts.partsId,
                parts.rarity,
                pit: -1,
                text: "",
                is_checked: false,
                is_active: true,
                flag_default_click_action: false,
                awakened_rank: MenuUtility.GetAwakenedSkillRank(parts),
                ban: ban
            );
    }

    /// <param name="chosen">None leaves nothing marked.</param>
    public static void CheckOnly(MenuPitboxSelectItem? grid, MenuUtility.ItemInfo? chosen)
    {
        if (!grid.IsAlive())
            return;
        // Clearing comes first, or it would wipe the new mark as well. With chosen null the grid
        // is still redrawn.
        grid.SetAllFlagCheck(false);
        chosen?.SetFlagCheck(true);
        grid.UpdateView();
    }
}
