using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>Lists have a tab for each kind of item; some kinds stand together under the first of them.</summary>
public static class ItemTab
{
    public const int WILDCARDS = SUB_CATEGORY_EVOLUTION_WILDCARD,
        CUSTOMIZE_CARDS = SUB_CATEGORY_CUSTOMIZE_ITEM_CUSTOMIZE_KIT,
        SOULS = SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_SOUL_BODY;

    /// <summary>The kind under whose tab a kind stands.</summary>
    public static int Of(int sub_category) =>
        sub_category switch
        {
            SUB_CATEGORY_ITEM_LOTTERY_THICKET_OTHER => SUB_CATEGORY_ITEM_LOTTERY_THICKET,
            SUB_CATEGORY_ITEM_COST => SUB_CATEGORY_ITEM_EVENT,
            SUB_CATEGORY_ITEM_GUTS_LIMITED_TIME => SUB_CATEGORY_ITEM_GUTS,
            SUB_CATEGORY_EVOLUTION_WILDCARD_SPECIAL or SUB_CATEGORY_EVOLUTION_WILDCARD_ADVANCED => WILDCARDS,
            > CUSTOMIZE_CARDS and <= SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_SUCCESS_RATE_UP => CUSTOMIZE_CARDS,
            _ => MenuUtility.CheckItemAwakeningSoul(sub_category) ? SOULS : sub_category,
        };

    /// <summary>Batteries, sprays, tickets and the like. Stamina and what events take stand nowhere.</summary>
    public static bool IsOfConsumables(int sub_category) =>
        sub_category
            is not (SUB_CATEGORY_ITEM_COST or SUB_CATEGORY_ITEM_GUTS or SUB_CATEGORY_ITEM_GUTS_LIMITED_TIME or SUB_CATEGORY_ITEM_OTHER);

    /// <summary>The tab's picture, as a part of its name; empty for none.</summary>
    public static string PictureOf(int sub_category) =>
        Of(sub_category) switch
        {
            SUB_CATEGORY_UNOPENED_KIT => "Kit",
            SUB_CATEGORY_COURSE_SECTION_3_LANE or SUB_CATEGORY_COURSE_SECTION_5_LANE or SUB_CATEGORY_COURSE_SECTION_OTHER => "Section",
            >= SUB_CATEGORY_COURSE_SECTION_OBJECT and <= SUB_CATEGORY_COURSE_SECTION_PROP_GROUP => "BackGround",
            SUB_CATEGORY_TOOL => "Craft",
            SUB_CATEGORY_KEY_ITEM_TROPHY => "Trophy",
            SUB_CATEGORY_KEY_ITEM_MY_PLATE => "MyPlate",
            SUB_CATEGORY_ITEM_BATTERY => "Battery",
            SUB_CATEGORY_ITEM_SPRAY => "Dressup",
            SUB_CATEGORY_ITEM_STICKER => "Sticker",
            SUB_CATEGORY_ITEM_STYLING_MESH => "Mesh",
            SUB_CATEGORY_ITEM_LOTTERY_THICKET => "Ticket",
            SUB_CATEGORY_ITEM_EVENT => "Event",
            WILDCARDS => "Shard",
            CUSTOMIZE_CARDS => "UpGradeKit",
            SOULS => "Awakening",
            _ => "",
        };
}
