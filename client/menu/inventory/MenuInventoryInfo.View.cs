/*
 * Shows an item's pictures, rarity, skill number and series logo, along with how many of it the
 * player has. ShowItem drives it all: ShowPictures picks the images by the kind of item,
 * UpdateViewType handles the preview of an unopened body, and UpdateCounts adds up the parts.
 * Storage contents may not be known yet, so UpdateCounts offers a button to fetch them, and
 * ShowItem fetches them by itself for a part that lies there. The logo and the storage tables
 * arrive later, and their callbacks first check that the screen still exists.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Master;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// The item's picture with its marks, and how many of it the player has where.
public sealed partial class MenuInventoryInfo
{
    /// <summary>
    /// The rarity at which an unopened body is looked up for the preview at its best.
    /// </summary>
    private const int StyleLvMaxRarity = 7;
    /// <summary>
    /// The storage numbers whose parts are added up in UpdateCounts.
    /// </summary>
    private static readonly int[] STORAGES = [STORAGE_NUMBER_FREE, 1, 2];

    [SceneData]
    private Image m_image_thumbnail = null!;

    [SceneData]
    private Image m_image_thumbnail_evolution = null!;

    [SceneData]
    private Image m_image_evolution_plate = null!;

    [SceneData]
    private Image m_image_evolution_mark = null!;

    [SceneData]
    private Image m_image_rarity = null!;

    /// <summary>
    /// Indexed by rarity itself; index 0 isn't used.
    /// </summary>
    [SceneData]
    private Sprite?[] m_sprite_rarity = [];

    [SceneData]
    private Image m_image_trophy_name = null!;

    [SceneData]
    private Image m_image_my_plate_l = null!;

    [SceneData]
    private GameObject m_obj_awakening_skill = null!;

    /// <summary>The lowest digit first.</summary>
    [SceneData]
    private Image[] m_image_awakening_skill = [];

    /// <summary>
    /// Indexed by the digit it shows.
    /// </summary>
    [SceneData]
    private Sprite?[] m_sprite_awakening_skill = [];

    [SceneData]
    private GameObject m_obj_no_base = null!;

    [SceneData]
    private Image[] m_image_no_list = [];

    [SceneData]
    private IconPartsEffect m_icon_parts_effect = null!;

    [SceneData]
    private GameObject m_obj_series_logo = null!;

    [SceneData]
    private Image m_image_series_logo = null!;

    [SceneData]
    private GameObject m_obj_base_view_type = null!;

    /// <summary>At first, and at its best.</summary>
    [SceneData]
    private GameObject[] m_obj_view_type = [];

    [SceneData]
    private Label m_text_view_type_description = null!;

    [SceneData]
    private GameObject m_obj_unopened_parts_count = null!;

    [SceneData]
    private Label m_text_parts_count = null!;

    [SceneData]
    private Label m_text_parts_count_all = null!;

    [SceneData]
    private Label m_text_parts_count_opened = null!;

    [SceneData]
    private Label m_text_parts_count_unopened = null!;

    [SceneData]
    private Label m_text_parts_count_storage = null!;

    [SceneData]
    private GameObject m_obj_parts_count_storage = null!;

    [SceneData]
    private GameObject m_obj_button_storage = null!;

    /// <summary>
    /// Can be called again for another item, so each step also hides what the new item doesn't
    /// have.
    /// </summary>
    private void ShowItem(int item_id, int rarity)
    {
        AwakeningSkillMaster? soul = SkillOfSoul(item_id);
        ShowPictures(item_id, soul);
        bool is_part = ItemID.GetCategory(item_id) is CATEGORY_PARTS or CATEGORY_UNOPENED;
        // The cast turns a negative rarity into a huge number, so one comparison covers both ends
        // of the array. Rarity 0, a rarity beyond the array or an item that is no part hides the
        // mark.
        Show(m_image_rarity, is_part && (uint)rarity < m_sprite_rarity.Length && rarity > 0 ? m_sprite_rarity[rarity] : null);
        // The last two digits of the skill id are the number shown. An id of 1234 gives 34, so the
        // first image gets 4 and the second 3. A remainder of 0 hides the whole group.
        int digits = soul is null ? 0 : soul.skillId % 100;
        m_obj_awakening_skill.SetActive(digits != 0);
        for (int i = 0; i < m_image_awakening_skill.Length; i++, digits /= 10)
            Show(m_image_awakening_skill[i], m_sprite_awakening_skill.ElementAtOrDefault(digits % 10));
        m_icon_parts_effect.SetEffect(GetItemEffectId(item_id));
        // Hidden until the answer comes, so the logo of the item before isn't seen meanwhile.
        m_obj_series_logo.SetActive(false);
        MenuGashaTop.LoadSeriesGashaSprite(m_image_series_logo, item_id, has_logo =>
        {
            if (!IsDestroyed)
                m_obj_series_logo.SetActive(has_logo);
        });
        UpdateViewType();
        UpdateCounts();
        // A part that lies in a storage can't be shown with old counts, so they are fetched
        // without waiting for the button. The fetch ends in UpdateCounts and not here, so it
        // doesn't start itself again.
        if (IsStored && UserDataHolder.StorageItemListStock.NeedsSynchronize())
            OnClickedButtonStorage();
    }

    /// <summary>
    /// Goes from the item to its soul data and from there to the skill. Null means that the item is
    /// no awakening soul, or that its row, a positive skill id or the skill is missing.
    /// </summary>
    private static AwakeningSkillMaster? SkillOfSoul(int item_id) =>
        CheckItemAwakeningSoul(item_id) && MasterDataHolder.MasterDataItemAwakeningSoulParam?.GetData(item_id) is { skillId: > 0 } row
            ? MasterDataHolder.MasterDataAwakeningSkill?.GetData(row.skillId)
            : null;

    /// <summary>
    /// A missing sprite hides the image instead of leaving the previous picture in it.
    /// </summary>
    private static void Show(Image image, Sprite? sprite)
    {
        if (sprite is not null)
            image.Sprite = sprite;
        image.GameObject.SetActive(sprite is not null);
    }

    /// <summary>Material shows the picture of what it is for on a plate of its own.</summary>
    private void ShowPictures(int item_id, AwakeningSkillMaster? soul)
    {
        int kind = ItemID.GetSubCategory(item_id);
        // All six start hidden because each kind lights a different set, and an image left over
        // from the last item would lie among the new ones.
        foreach (
            Image image in new[]
            {
                m_image_thumbnail,
                m_image_thumbnail_evolution,
                m_image_evolution_plate,
                m_image_evolution_mark,
                m_image_trophy_name,
                m_image_my_plate_l,
            }
        )
            image.GameObject.SetActive(false);
        m_obj_no_base.SetActive(kind == SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK);
        // The first matching case wins, and some go by the kind while others test a group or the
        // category. A narrower case has to stay above a wider one that would also match it.
        switch (kind)
        {
            case SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD:
                LoadIconSprite(Shown(m_image_evolution_plate), item_id, IconSpriteType.Large);
                break;
            // The picture is that of the skill group and the plate follows the rank: rank 3 loads
            // CM_Awakening_Soul3_L. Without a skill both fall back to 0.
            case var _ when CheckItemAwakeningSoul(kind):
                LoadIconSprite(Shown(m_image_thumbnail_evolution), soul?.skillGroupId ?? 0, IconSpriteType.Large);
                LoadCommonSprite(Shown(m_image_evolution_plate), $"CM_Awakening_Soul{soul?.skillRank ?? 0}_L");
                break;
            case SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK:
                LoadIconSprite(Shown(m_image_thumbnail), item_id, IconSpriteType.Large);
                // The division drops what lies below UNIQUE_BASE and the remainder drops what lies
                // above the unique number.
                ShowBookNumber(item_id / ItemID.UNIQUE_BASE % ItemID.UNIQUE_COUNT);
                break;
            // Tested before the evolution category, so a wildcard gets its own picture on the
            // plate and no thumbnail.
            case var _ when ItemTab.Of(kind) == ItemTab.WILDCARDS:
                LoadIconSprite(Shown(m_image_evolution_plate), item_id, IconSpriteType.Large);
                LoadCommonSprite(Shown(m_image_evolution_mark), "CM_ShardIcn_L");
                break;
            case var _ when ItemID.GetCategory(item_id) == CATEGORY_EVOLUTION:
                LoadIconSprite(Shown(m_image_thumbnail_evolution), item_id, IconSpriteType.Large);
                LoadCommonSprite(Shown(m_image_evolution_plate), "CM_IcnPlate_Shard_L");
                LoadCommonSprite(Shown(m_image_evolution_mark), "CM_ShardIcn_L");
                break;
            case SUB_CATEGORY_KEY_ITEM_TROPHY:
                LoadTrophySprite(Shown(m_image_thumbnail), item_id, IconSpriteType.Large);
                LoadTrophyNameSprite(Shown(m_image_trophy_name), item_id, IconSpriteType.Large);
                break;
            case SUB_CATEGORY_KEY_ITEM_MY_PLATE:
                LoadMyPlateSprite(Shown(m_image_my_plate_l), item_id, IconSpriteType.Large);
                break;
            default:
                LoadIconSprite(Shown(m_image_thumbnail), item_id, IconSpriteType.Large);
                break;
        }

        // Returns the image it has switched on, so that it can be used directly as the target of a
        // load.
        static Image Shown(Image image)
        {
            image.GameObject.SetActive(true);
            return image;
        }
    }

    /// <summary>
    /// The images run from the lowest digit up. With three of them, 105 shows 5, 0 and 1, while 12
    /// shows 2 and 1 and hides the third. The test looks at what is left of the number and not at
    /// the digit, which keeps the zero inside 105 but drops leading ones. A number of 0 hides them
    /// all.
    /// </summary>
    private void ShowBookNumber(int number)
    {
        foreach (Image digit in m_image_no_list)
        {
            bool is_shown = number > 0;
            digit.GameObject.SetActive(is_shown);
            if (is_shown)
                LoadCommonSprite(digit, $"CM_booknumber_{number % 10}");
            number /= 10;
        }
    }

    // A body nobody has opened yet can be looked at as it may become.

    public void OnClickedButtonStatusModeChange()
    {
        if (!m_status.IsAlive())
            return;
        // The flag lives in m_status, which draws the values; UpdateViewType reads it back, so
        // both have to be refreshed after the change.
        m_status.FlagViewStyleLevelMax = !m_status.FlagViewStyleLevelMax;
        m_status.UpdateView();
        UpdateViewType();
    }

    private void UpdateViewType()
    {
        if (m_arg.ItemInfo is not { } item)
            return;
        // The switch is for unopened bodies, and only while the parameter tab is open. A missing
        // m_status makes this false, which is why it can be used without a check below.
        bool is_shown =
            ItemID.GetSubCategory(item.ItemId) == SUB_CATEGORY_UNOPENED_BODY
            && m_status.OrNull()?.SelectTabType == MenuStatusMain.TabType.Parameter;
        m_obj_base_view_type.SetActive(is_shown);
        if (!is_shown)
            return;
        bool is_best = m_status!.FlagViewStyleLevelMax;
        for (int i = 0; i < m_obj_view_type.Length; i++)
            m_obj_view_type[i].SetActive(i == (is_best ? 1 : 0));
        // The best case names the level limit reached at StyleLvMaxRarity, or 0 if there is no
        // data for the body.
        m_text_view_type_description.Text = is_best
            ? TextTable.GetText(
                "TEXT_ID_STYLE_LV_MAX_DESCRIPTION",
                GetStyleLvInfoByBodyParts(item.ItemId, StyleLvMaxRarity, 0)?.LimitLv ?? 0
            )
            : TextTable.GetText("TEXT_ID_STYLE_LV_INIT_DESCRIPTION", 0);
    }

    // Counts. What lies in the storages is only known once the player asks, or looks at a part that lies there.

    private bool IsStored =>
        m_arg.ItemInfo is { InstanceId: > 0 } item
        && UserDataHolder.ItemListParts.GetItemDataByInstanceID(item.InstanceId) is null
        && GetItemDataStorage(item.InstanceId) is not null;

    /// <summary>
    /// Reached by the button and from ShowItem. The counts are drawn again once the storage tables
    /// are up to date.
    /// </summary>
    public void OnClickedButtonStorage() => WaitSynchronizeItemStorage(SceneStock.GetActiveSceneObject(), flag_set_dirty: false, () =>
        {
            if (!IsDestroyed)
                UpdateCounts();
        });

    private void UpdateCounts()
    {
        // Without an item the id is 0, which goes through the same category test as any other.
        int item_id = m_arg.ItemInfo?.ItemId ?? 0;
        m_obj_unopened_parts_count.SetActive(
            ItemID.GetCategory(item_id) is CATEGORY_PARTS or CATEGORY_UNOPENED
                && ItemID.GetSubCategory(item_id) != SUB_CATEGORY_UNOPENED_KIT // opened it is a machine, no part that is counted
        );
        if (!m_obj_unopened_parts_count.ActiveSelf)
            return;
        // Opened and unopened items have different ids. Converting to the part's id first lets
        // either one show the same totals.
        int part = ConvertUnopenedPartsIDtoPartsID(item_id),
            opened = GetAllPartsCount(part),
            unopened = GetAllUnopenedPartsCount(part);
        // A part found in a storage table shows that something is known, even if the tables are
        // due for a refresh; the count is then what they hold now.
        bool knows_storage = IsStored || !UserDataHolder.StorageItemListStock.NeedsSynchronize();
        // With 3 opened, 2 unopened and 4 stored the total is 9. While the storages are unknown it
        // is 5, and the button stands in place of the storage count.
        int stored = knows_storage ? STORAGES.Sum(number => GetAllStoragePartsCount(part, number)) : 0;
        m_text_parts_count.Text = TextTable.GetText("TEXT_ID_INVENTORY_PARTS_COUNT_ALL", GetItemName(part) ?? "");
        m_text_parts_count_all.Text = (opened + unopened + stored).ToCommaString();
        m_text_parts_count_opened.Text = opened.ToCommaString();
        m_text_parts_count_unopened.Text = unopened.ToCommaString();
        m_text_parts_count_storage.Text = stored.ToCommaString();
        m_obj_parts_count_storage.SetActive(knows_storage);
        m_obj_button_storage.SetActive(!knows_storage);
    }
}
