/*
 * Shows one group of items as a row, drawn wholly from m_arg, the caller's own Arg object. SetArg
 * and ChangePlate store an Arg and call UpdateView, which looks up the style combo for the sort
 * key and then fills the heading, combo, button, icons, skill and name in turn. AddIcon and
 * SetOnClickIcon change only the Arg and draw nothing. Since ScrollList puts new groups on old
 * rows, each step also has to hide what the new group lacks.
 */
namespace Tavrin.Client.Menu;

/// <summary>One row of an item list: a heading, what the group is good for, and a line of icons.</summary>
public sealed partial class TypePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/TypePlate",
        TEMPLATE_PATH_ON_MAT = "Menu/Common/TypePlateOnMat";

    [SceneData]
    private TextTableText m_type_name_text = null!;

    [SceneData]
    private Label m_parts_name_text = null!;

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private TextTableText m_text_button = null!;

    [SceneData]
    private RectTransform m_parent_obj_icon = null!;

    [SceneData]
    private IconParts m_obj_icon = null!;

    [SceneData]
    private RectTransform m_parent_body_skill_icon = null!;

    [SceneData]
    private Image m_image_icon_no_equip = null!;

    [SceneData]
    private UIImageContainer m_image_bg_plate = null!;
    /// <summary>
    /// Null until the first SetArg or ChangePlate; until then the other methods that need it do
    /// nothing.
    /// </summary>
    private Arg? m_arg;

    public GameObject? ObjButton => m_obj_button;

    /// <param name="is_on_mat">Its texts are light.</param>
    public static TypePlate? Instantiate(Arg arg, bool is_on_mat = false)
    {
        // Null when no widget could be made from the template.
        TypePlate? made = Widget.Make<TypePlate>(is_on_mat ? TEMPLATE_PATH_ON_MAT : TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        UpdateView();
    }

    /// <summary>Shows another group on the same row.</summary>
    public void ChangePlate(Arg arg)
    {
        // The row stays where it is: unlike SetArg, this does not look at arg.Parent.
        m_arg = arg;
        UpdateView();
    }

    public void ClearItem()
    {
        if (m_arg is null)
            return;
        m_arg.FlagName = false;
        // A new list instead of Clear, so that a list the caller still holds keeps its entries.
        // The heading stays.
        m_arg.InfoList = [];
        UpdateView();
    }

    /// <summary>
    /// Needed after AddIcon or a direct change to the Arg, as neither redraws the row.
    /// </summary>
    public void Reflesh() => UpdateView();

    /// <summary>
    /// Clicks on icons that already listen use the new handler at once, because OnClicked reads it
    /// from the Arg.
    /// </summary>
    public void SetOnClickIcon(Action<long, int, GameObject>? on_click_icon)
    {
        if (m_arg is not null)
            m_arg.OnClickIcon = on_click_icon;
    }

    /// <summary>Shown with the next refresh.</summary>
    public void AddIcon(IconInfo info) => m_arg?.InfoList.Add(info);

    public GameObject? GetTypePlate() => m_type_name_text.Transform.Parent?.GameObject;

    public void OnButtonClickedButton() => m_arg?.OnButton.Invoke();

    private void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        (int order, MenuUtility.StyleComboCoditionDetail? combo) =
            arg.SortKey < 0 ? (0, null) : MenuUtility.GetStyleComboCoditionDetailBySortCategory(arg.Style, arg.SortKey);
        // A key below 0 skips the lookup, so there is no combo: the rank is 0 and ShowCombo hides
        // its part.
        ShowTitle(arg.SortKey < 0 ? arg.TitleText : MenuUtility.GetSortCategoryName(arg.SortKey, arg.SortKeyType), combo?.Rank ?? 0);
        ShowCombo(arg, order, combo);
        m_obj_button.SetActive(arg.TextButton.Length > 0);
        m_text_button.text = arg.TextButton;
        ShowIcons(arg);
        ShowBodySkill(arg);
        ShowPartsName(arg);
        ShowNoEquip(arg);
    }

    private void ShowTitle(string title, int rank)
    {
        // The rank picks the background, with negative ranks counted as 0. A rank beyond the last
        // image leaves the present one.
        int back = Math.Max(0, rank);
        if (back < m_image_bg_plate.Count)
            m_image_bg_plate.Index = back;
        m_image_bg_plate.GameObject.SetActive(title.Length > 0);
        if (title.Length > 0)
        {
            if (back != 0 && m_type_name_text.GetComponent<UICircleOutline>() is { } outline)
                outline.Enabled = true;
            m_type_name_text.text = title;
        }
        // The heading is hidden through the parent of its text, together with the background, when
        // there is no title.
        m_type_name_text.Transform.Parent?.GameObject.SetActive(title.Length > 0);
    }

    private void ShowBodySkill(Arg arg)
    {
        m_parent_body_skill_icon.GameObject.SetActive(arg.BodySkillId >= 0);
        if (arg.BodySkillId < 0)
            return;
        // The search includes inactive children, so a skill hidden earlier is found and changed
        // instead of a second one being made.
        if (m_parent_body_skill_icon.GetComponentInChildren<SkillLayout>(true) is { } skill)
            skill.ChangeSkill(arg.BodySkillId);
        else
            SkillLayout.Instantiate(new SkillLayout.Arg(arg.BodySkillId, m_parent_body_skill_icon));
    }

    private void ShowPartsName(Arg arg)
    {
        // The first entry names the row. With an empty list the name falls through to the text for
        // none, if FlagNoEquip is set, and otherwise to nothing.
        string name =
            arg is { FlagPartsName: true, InfoList: [var first, ..] } ? TextTable.GetText("TEXT_ID_ITEM_NAME_" + first.item_id)
            : arg.FlagNoEquip ? TextTable.GetText("TEXT_ID_NONE")
            : "";
        m_parts_name_text.ShowText(name);
    }

    private void ShowNoEquip(Arg arg)
    {
        if (!arg.FlagNoEquip)
        {
            m_image_icon_no_equip.GameObject.SetActive(false);
            return;
        }
        // The sprite may come after the row is gone or shows another group. The callback therefore
        // checks that the image is alive and asks m_arg, not the arg of this call, whether it is
        // still wanted.
        MenuUtility.LoadCommonSprite(image: null, "CM_IcnPlate0", sprite =>
        {
            if (!m_image_icon_no_equip.IsAlive() || sprite is null)
                return;
            m_image_icon_no_equip.Sprite = sprite;
            m_image_icon_no_equip.GameObject.SetActive(m_arg is { FlagNoEquip: true });
        });
    }
}
