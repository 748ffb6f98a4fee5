/*
 * Fills the card of the current draw: icon, rarity, category, texts, attribute, body skill,
 * awakening skills and series logo. updateView is called by setup for each card and rewrites these
 * parts, since the same scene objects serve one card after another. Child layouts are created when
 * first needed and changed in place afterwards. The new mark and the series logo are only switched
 * off by updateView; ShowCard comes back to them once the animator has reached its open state.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The card of one drawn item.
public sealed partial class MenuGashaResultDemo
{
    [SceneData]
    private Image m_image_icon = null!;

    [SceneData]
    private Image m_image_rarity = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private TextTableText m_text_description = null!;

    [SceneData]
    private Image m_image_category = null!;

    [SceneData]
    private RectTransform m_obj_attribute = null!;

    [SceneData]
    private RectTransform m_obj_skill = null!;

    [SceneData]
    private GameObject m_obj_new = null!;

    [SceneData]
    private GameObject m_obj_awakening_base = null!;

    [SceneData]
    private TextTableText m_text_awakening_title = null!;

    [SceneData]
    private RectTransform[] m_obj_awakening = [];

    [SceneData]
    private GameObject m_obj_series_logo = null!;

    [SceneData]
    private Image m_image_series_logo = null!;

    private void updateView(NewItem item)
    {
        int id = item.itemId;
        m_image_icon.GameObject.SetActive(false);
        MenuUtility.LoadIconSprite(
            m_image_icon,
            id,
            IconSpriteType.Large,
            icon =>
            {
                // The icon may arrive after the player has moved on, so it is applied only while
                // the current draw has the id that was asked for. Two draws of the same item in a
                // row both pass, with the same picture.
                if (!m_image_icon.IsAlive() || icon is null || Current?.itemId != id)
                    return;
                m_image_icon.Sprite = icon;
                m_image_icon.GameObject.SetActive(true);
            },
            flag_auto_apply: false
        );

        bool is_part = ItemID.GetCategory(id) is Definitions.Item.CATEGORY_PARTS or Definitions.Item.CATEGORY_UNOPENED;
        Sprite? rarity = is_part ? m_result_demo_data?.RaritySpriteList.ElementAtOrDefault(item.rarity) : null;
        Show(m_image_rarity, rarity);
        // Show ignores a null sprite and would leave the rarity of the card before in view, so the
        // image is hidden for other categories and for a rarity beyond the sprite list.
        m_image_rarity.GameObject.SetActive(rarity is not null);
        MenuUtility.LoadCategoryPlate(
            m_image_category,
            is_part
                ? SelectCategory.GetAssetNamePositionCategoryIcon(
                    MenuUtility.ConvertPostionIdToPositionCategoryIndex(MenuUtility.ConvertPartsIDtoPositionID(id))
                )
                : SelectCategory.GetAssetNameSubCategoryIcon(ItemID.GetSubCategory(id))
        );

        m_obj_new.SetActive(false);
        m_text_name.Text = MenuUtility.GetItemName(id) ?? "";
        m_text_name.Transform.Parent?.GetComponent<TextName>()?.UpdateView();
        m_text_description.text = "TEXT_ID_ITEM_DESCRIPTION_" + MenuUtility.ConvertUnopenedPartsIDtoPartsID(id);
        ShowAttribute(MenuUtility.GetItemAttribute(id));
        ShowBodySkill(MenuUtility.GetDefaultBodySkillId(id));
        ShowAwakening(id);
        updateViewSeriesLogo(false);
    }

    /// <summary>
    /// An empty parent gives null instead of a request for child -1; the callers then create the
    /// layout.
    /// </summary>
    private static T? LastChild<T>(RectTransform parent)
        where T : Component => parent.ChildCount == 0 ? null : parent.GetChild(parent.ChildCount - 1).GetComponent<T>();

    private void ShowAttribute(int attribute)
    {
        m_obj_attribute.GameObject.SetActive(attribute != 0);
        if (attribute == 0)
            return;
        if (LastChild<AttributeLayout>(m_obj_attribute) is { } layout)
            layout.ChangeIndex(attribute);
        else
            AttributeLayout.Instantiate(new AttributeLayout.Arg(AttributeLayout.LayoutType.AttributeL, attribute, m_obj_attribute));
    }

    private void ShowBodySkill(int skill_id)
    {
        m_obj_skill.GameObject.SetActive(skill_id > 0);
        if (skill_id <= 0)
            return;
        if (LastChild<SkillLayout>(m_obj_skill) is { } layout)
            layout.ChangeSkill(skill_id);
        else
            SkillLayout.Instantiate(new SkillLayout.Arg(skill_id, m_obj_skill));
    }

    private void ShowAwakening(int item_id)
    {
        List<int>? skills = MenuUtility.GetItemUnopendedPartsParamMaster(item_id)?.defaultSkillIdList;
        for (int i = 0; i < m_obj_awakening.Length; i++)
        {
            RectTransform slot = m_obj_awakening[i];
            // A missing master row, or a list shorter than the slots, counts as skill 0. With
            // skills [12] and three slots, slot 0 shows skill 12 and the other two are hidden.
            int skill = skills?.ElementAtOrDefault(i) ?? 0,
                rank = skill > 0 ? MasterDataHolder.MasterDataAwakeningSkill?.GetData(skill)?.skillRank ?? 0 : 0;
            slot.Parent!.GameObject.SetActive(skill >= 1);
            if (skill < 1)
                continue;
            if (LastChild<AwakeningSkillPlateS>(slot) is { } plate)
                plate.ChangeInfo(rank, skill, 1, 1, flag_visible_level: true);
            else
                AwakeningSkillPlateS.Instantiate(new AwakeningSkillPlateS.Arg(rank, skill, 1, 1, flag_visible_level: true, slot));
        }
        // Exists looks at the whole list, not just as far as there are slots. An item without
        // skills can still get the second title; if neither applies, the title is empty and the
        // base is hidden.
        bool has_skills = skills?.Exists(static skill => skill > 0) ?? false;
        string title =
            has_skills ? "TEXT_ID_AWAKENING_SKILL"
            : MenuUtility.CheckEnableAwakening(item_id) ? "TEXT_ID_ENABLE_AWAKENING_PARTS"
            : "";
        m_text_awakening_title.text = title;
        m_obj_awakening_base.SetActive(title.Length > 0);
    }

    private void updateViewSeriesLogo(bool is_shown)
    {
        // Hidden first, so that the logo of the card before does not stay while the new one loads.
        // OrNull covers a callback that comes after the object is gone.
        m_obj_series_logo.SetActive(false);
        if (is_shown && Current is { } item)
            MenuGashaTop.LoadSeriesGashaSprite(m_image_series_logo, item.itemId, has_logo =>
                m_obj_series_logo.OrNull()?.SetActive(has_logo)
            );
    }
}
