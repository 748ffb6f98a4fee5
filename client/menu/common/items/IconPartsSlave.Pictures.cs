/*
 * Decides from an item's category and subcategory which images are loaded and which are cleared.
 * Setting IconId runs ShowItem, which takes the branch for evolution items, books, souls or
 * everything else, and then settles the badges and the effect. Frame, attribute, laser and soul
 * values arrive afterwards by setters of their own. Most of their pictures depend on m_icon_id, so
 * the id has to be in place before them.
 */
using Tavrin.Protocol;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Which pictures an item has.
public sealed partial class IconPartsSlave
{
    /// <summary>
    /// Boxed templates use sprites of their own for frame, rarity and laser: frame 3 becomes
    /// "CM_IcnPlate3_L".
    /// </summary>
    private string Large => m_flag_unopend ? "_L" : "";

    private void ShowItem()
    {
        int category = ItemID.GetCategory(m_icon_id),
            sub_category = ItemID.GetSubCategory(m_icon_id);
        bool is_book = sub_category == SUB_CATEGORY_CUSTOMIZE_ITEM_TRADITION_BOOK;
        m_obj_no_base.SetActive(is_book);
        // A customize item that is neither book nor soul matches no guarded case and falls to the
        // default, which shows its own picture.
        switch (category)
        {
            case CATEGORY_EVOLUTION:
                ShowEvolutionItem(sub_category);
                break;
            case CATEGORY_CUSTOMIZE_ITEM when is_book:
                ShowBook();
                break;
            case CATEGORY_CUSTOMIZE_ITEM when MenuUtility.CheckItemAwakeningSoul(sub_category):
                ShowSoul(sub_category);
                break;
            default:
                // The same icon may have shown an evolution item or a soul before, so their two
                // images are cleared.
                SetActiveFalse(LoadIconType.IconImageExp);
                SetActiveFalse(LoadIconType.ImageExpPlate);
                if (sub_category == SUB_CATEGORY_KEY_ITEM_MY_PLATE)
                    SetActiveFalse(LoadIconType.IconImage);
                else
                    LoadItem(LoadIconType.IconImage, m_icon_id);
                break;
        }
        // Set for all items, so that the badge of the item before is hidden again.
        ShowMark(m_image_extra_icon, sub_category == SUB_CATEGORY_UNOPENED_EXTRA_PARTS, "CM_IcnBadgeExtra");
        ShowMark(m_image_evolution_mark, category == CATEGORY_EVOLUTION, "CM_ShardIcn");
        ShowEffect(MenuUtility.GetItemEffectId(m_icon_id));
    }

    /// <summary>The part that it stands for, small on a plate; wildcards stand for none.</summary>
    private void ShowEvolutionItem(int sub_category)
    {
        SetActiveFalse(LoadIconType.IconImage);
        if (
            sub_category
            is SUB_CATEGORY_EVOLUTION_WILDCARD
                or SUB_CATEGORY_EVOLUTION_WILDCARD_SPECIAL
                or SUB_CATEGORY_EVOLUTION_WILDCARD_ADVANCED
        )
        {
            // A wildcard has no part to lay on a plate, so its own picture goes into the plate's
            // image.
            SetActiveFalse(LoadIconType.IconImageExp);
            LoadItem(LoadIconType.ImageExpPlate, m_icon_id);
            return;
        }
        LoadItem(LoadIconType.IconImageExp, m_icon_id);
        LoadImage(LoadIconType.ImageExpPlate, "CM_IcnPlate_Shard");
    }

    /// <summary>Group, rank and skill come by values of their own; the wild soul has a picture.</summary>
    private void ShowSoul(int sub_category)
    {
        SetActiveFalse(LoadIconType.IconImage);
        // Other souls keep both images untouched here; AwakeningSoulGroupId fills the upper one
        // and AwakeningSoulRank the plate.
        if (sub_category != SUB_CATEGORY_CUSTOMIZE_ITEM_AWAKENING_WILD)
            return;
        SetActiveFalse(LoadIconType.IconImageExp);
        LoadItem(LoadIconType.ImageExpPlate, m_icon_id);
    }

    private void ShowBook()
    {
        SetActiveFalse(LoadIconType.IconImageExp);
        SetActiveFalse(LoadIconType.ImageExpPlate);
        LoadItem(LoadIconType.IconImage, m_icon_id);
        // The book's number is cut out of the id. The images run from the units: 12 puts 2 in the
        // first and 1 in the second, and hides a third because nothing is left. Number 0 shows no
        // digit.
        int number = m_icon_id / ItemID.UNIQUE_BASE % ItemID.UNIQUE_COUNT;
        foreach (Image digit in m_image_no_list)
        {
            ShowMark(digit, number > 0, "CM_booknumber_" + number % 10);
            number /= 10;
        }
    }

    private void ShowEffect(int effect_id)
    {
        // For 0 the effect is only hidden, not reset, so the same id can be shown again later
        // without another load.
        if (effect_id > 0)
            m_icon_parts_effect.SetEffect(effect_id);
        m_icon_parts_effect.GameObject.SetActive(effect_id > 0);
    }

    private void ShowFrame(int frame)
    {
        if (frame < 0)
            SetActiveFalse(LoadIconType.ImageFrame);
        else
            LoadImage(LoadIconType.ImageFrame, $"CM_IcnPlate{frame}{Large}");
        // The rarity badge takes the frame's number but needs a real item. Id 0 with frame 2 gets
        // the plate "CM_IcnPlate2" and no badge.
        int rarity = m_icon_id >= 1 ? frame : -1;
        if (rarity < 0)
            SetActiveFalse(LoadIconType.ImageRare);
        else
            LoadImage(LoadIconType.ImageRare, $"CM_IcnRare{rarity}{Large}");
    }

    private void ShowAttribute(int attribute)
    {
        // Not guarded by the icon id, since the picture depends on the attribute alone. Another
        // attribute stops the pending load through the slot.
        if (attribute == 0)
            SetActiveFalse(LoadIconType.ImageAttribute);
        else
            Load(LoadIconType.ImageAttribute, attribute, name: "", (image, ended) =>
                MenuUtility.LoadAttributeIconSprite(image, attribute, is_large_icon: false, _ => ended(true))
            );
    }

    public bool IsLaserParts
    {
        set
        {
            if (value)
                LoadImage(LoadIconType.ImageLaserIcon, "CM_IcnPlateLaser" + Large);
            else
                SetActiveFalse(LoadIconType.ImageLaserIcon);
            // The box depends on the flag as well, so assigning false matters too: that is what
            // brings up an ordinary box.
            ShowPackage(value);
        }
    }

    /// <summary>What a boxed part lies in; the good ones have a golden one.</summary>
    private void ShowPackage(bool is_laser)
    {
        int sub_category = ItemID.GetSubCategory(m_icon_id);
        // && binds before ||, so a kit goes without a box only when it is not laser.
        if (!m_flag_unopend || m_icon_id < 1 || !is_laser && sub_category == SUB_CATEGORY_UNOPENED_KIT)
        {
            SetActiveFalse(LoadIconType.ImagePackage);
            return;
        }
        // Missing master data or an unknown attribute gives null, which is not the upper class, so
        // the plain "00" box is used. An upper motor gets "CM_IcnMotorUnopened01". Laser parts
        // have one box whatever the class.
        bool is_upper =
            MasterDataHolder.MasterDataAttribute?.GetData(MenuUtility.GetItemAttribute(m_icon_id))?.attributeClassId
            == Definitions.Style.UPPER_CLASS;
        LoadImage(
            LoadIconType.ImagePackage,
            is_laser
                ? "CM_IcnLaserUnopened00"
                : (sub_category == SUB_CATEGORY_UNOPENED_MOTOR ? "CM_IcnMotorUnopened" : "CM_IcnPartsUnopened") + (is_upper ? "01" : "00")
        );
    }

    public int AwakeningSoulGroupId
    {
        set
        {
            if (value > 0)
                LoadItem(LoadIconType.IconImageExp, value);
        }
    }
    /// <summary>
    /// Rank 3 loads "CM_Awakening_Soul3" into the plate's image, behind the group's picture. Ranks
    /// below 1 leave that image alone.
    /// </summary>
    public int AwakeningSoulRank
    {
        set
        {
            if (value > 0)
                LoadImage(LoadIconType.ImageExpPlate, "CM_Awakening_Soul" + value);
        }
    }

    /// <summary>From the units on, with leading zeros.</summary>
    public int AwakeningSoulSkillNo
    {
        set
        {
            m_obj_awakening_skill.SetActive(value >= 1);
            if (value < 1)
                return;
            foreach (Image digit in m_image_awakening_skill)
            {
                // The sprite's index is the digit itself. With two images, 7 gives 7 and then 0,
                // read as "07"; a digit without a sprite hides its image.
                Sprite? sprite = value % 10 < m_sprite_awakening_skill.Count ? m_sprite_awakening_skill[value % 10] : null;
                if (sprite is not null)
                    digit.Sprite = sprite;
                digit.GameObject.SetActive(sprite is not null);
                value /= 10;
            }
        }
    }
}
