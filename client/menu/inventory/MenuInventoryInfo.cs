using Tavrin.Client.Ui;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>An item's information: its status panel in a dialog.</summary>
public static class MenuInventoryInfo
{
    public enum InfoType { Inventory, Icon, SectionAdvice }

    public sealed class Arg(InfoType info_type, MenuUtility.ItemInfo item_info)
    {
        public InfoType InfoType => info_type;
        public MenuUtility.ItemInfo ItemInfo => item_info;
        public List<CustomizeInstance>? CustomizeInstance { get; set; }
        public List<BodySkillSlot>? BodySkillSlotList { get; set; }
        public List<MachineDressUp>? DressUpList { get; set; }
        public List<AwakeningSkillSlot>? AwakeningSkillList { get; set; }
        public int StyleOverLimitCount { get; set; } = -1;
        public Action? OnFinished { get; set; }
    }

    public static SelectDialog? Instantiate(Arg arg)
    {
        if (MenuUtility.InstantiateSelectDialog("", "TEXT_ID_CLOSE", arg.OnFinished, "", null) is not { } dialog) return null;
        MenuStatusMain.SceneType scene = arg.InfoType switch { InfoType.Inventory => MenuStatusMain.SceneType.InventoryInfo, InfoType.Icon => MenuStatusMain.SceneType.HoldIconInfo, _ => MenuStatusMain.SceneType.SectionAdvice };
        dialog.AddPartsObj(MenuStatusMain.Instantiate(new MenuStatusMain.Arg(scene, arg.ItemInfo)
        {
            CustomizeInstance = arg.CustomizeInstance, BodySkillSlotList = arg.BodySkillSlotList, DressUpList = arg.DressUpList, AwakeningSkillList = arg.AwakeningSkillList,
            StyleOverLimitCount = arg.StyleOverLimitCount,
        }));
        return dialog;
    }

    /// <summary>Some items say everything on their icon.</summary>
    public static bool CheckEnableInventoryInfoItem(int item_id) => ItemID.GetCategory(item_id) switch
    {
        CATEGORY_COURSE_SECTION => ItemID.GetSubCategory(item_id) is 301 or 302 or 304 or 305,
        CATEGORY_CONSUME_ITEM => ItemID.GetSubCategory(item_id) is not (520 or 521),
        CATEGORY_MONEY => ItemID.GetSubCategory(item_id) == SUB_CATEGORY_MONEY_PREFECTURE_EXP,
        _ => true,
    };
}
