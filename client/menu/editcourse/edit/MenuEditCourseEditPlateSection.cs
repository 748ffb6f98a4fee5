using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>A kind of section, or a scenery, in the editor's palette: how many lie on the board and how many the player has.</summary>
public sealed class MenuEditCourseEditPlateSection : Component
{
    public const string TEMPLATE_PATH = "Menu/EditCourse/CourseEditSectionPlate",
        SECTION_NUM_MAX = "99+";
    private const int MOST_SHOWN = 150;
    private const string OWN = "<color=#ffff00>",
        END = "</color>";

    public sealed class Arg(
        RectTransform parent,
        int section_id,
        int direction_id,
        int category,
        int rarity,
        bool is_has_count_fake = false,
        int has_count_fake = 0
    )
    {
        public RectTransform Parent { get; } = parent;
        public int SectionId { get; } = section_id;

        /// <summary>1: mirrored.</summary>
        public int DirectionId { get; } = direction_id;
        public int Category { get; } = category;
        public int Rarity { get; } = rarity;
        public int UseCount,
            HasCount;

        /// <summary>What the course item shop asks now; 0 when it has none, −1 for sceneries.</summary>
        public int ShopPrice;

        /// <summary>The lesson hands over sections that the player has already: until then it shows fewer.</summary>
        public bool IsHasCountFake = is_has_count_fake;
        public int HasCountFake = has_count_fake;
        public Action<MenuEditCourseEditPlateSection>? OnClickedExecute,
            OnHoldExecute;
        public Action<int>? OnDisplayed;
    }

    [SceneData]
    private Label m_text_count = null!;

    [SceneData]
    private GameObject m_select_image = null!;

    [SceneData]
    private Image m_icon_image = null!;

    [SceneData]
    private GameObject m_direction_group = null!;

    [SceneData]
    private GameObject m_new_image = null!;

    [SceneData]
    private GameObject m_shadow_image = null!;
    private Arg m_arg = null!;
    private bool m_has_been_shown;

    public int SectionId => m_arg.SectionId;
    public int DirectionId => m_arg.DirectionId;
    public int Category => m_arg.Category;
    public int Rarity => m_arg.Rarity;
    public int UseCount => m_arg.UseCount;
    public int HasCount => m_arg.HasCount;
    public bool IsHasCountFake
    {
        get => m_arg.IsHasCountFake;
        set => m_arg.IsHasCountFake = value;
    }

    public bool IsBuyShop() => m_arg.ShopPrice > 0;

    public static MenuEditCourseEditPlateSection? Instantiate(Arg arg)
    {
        MenuEditCourseEditPlateSection? made = Widget.Make<MenuEditCourseEditPlateSection>(TEMPLATE_PATH, arg.Parent);
        made?.updateView(arg);
        return made;
    }

    private void updateView(Arg arg)
    {
        m_arg = arg;
        MenuUtility.LoadIconSprite(m_icon_image, arg.SectionId, IconSpriteType.Small);
        bool is_mirrored_too = SectionFactory.HasReverseSectionModel(arg.SectionId);
        m_direction_group.SetActive(is_mirrored_too);
        if (is_mirrored_too && m_direction_group.GetComponentInChildren<UIImageContainer>(true) is { } direction)
            direction.Index = arg.DirectionId;
        SetNewDraw(false);
        SetSelectFrame(false);
    }

    public void SetCount(int use_count, int has_count)
    {
        if (!m_text_count.GameObject.ActiveSelf)
            return;
        m_arg.UseCount = use_count;
        m_arg.HasCount = has_count;
        int shown = m_arg.IsHasCountFake ? m_arg.HasCountFake : has_count;
        m_shadow_image.SetActive(m_arg.ShopPrice < 1 && use_count >= shown);
        m_text_count.Text = CountText(use_count, shown, IsBuyShop());
    }

    /// <summary>What can be bought may be overdrawn, in red. Of the rest the own number stands out, and all of it when none is
    /// left.</summary>
    internal static string CountText(int use_count, int has_count, bool is_for_sale)
    {
        string has = has_count > MOST_SHOWN ? SECTION_NUM_MAX : has_count.ToString();
        if (is_for_sale)
            return use_count > has_count ? MenuUtility.GetColorText($"{use_count}/{has}", MenuUtility.MISSING_COLOR) : $"{use_count}/{has}";
        return use_count < has_count ? $"{use_count}/{OWN}{has}{END}" : $"{OWN}{use_count}/{has}{END}";
    }

    public void SetSelectFrame(bool is_on) => m_select_image.SetActive(is_on);

    /// <summary>With the dark strip that it stands on.</summary>
    public void SetCountDraw(bool is_on)
    {
        m_text_count.GameObject.SetActive(is_on);
        m_text_count.Transform.Parent!.GameObject.SetActive(is_on);
    }

    public void SetNewDraw(bool is_on) => m_new_image.SetActive(is_on);

    public void OnClickButtonExecute() => m_arg.OnClickedExecute?.Invoke(this);

    public void OnHoldButtonExecute() => m_arg.OnHoldExecute?.Invoke(this);

    /// <summary>Seen once it stands in the list's frame, not only in the part that has to be pulled in.</summary>
    protected override void OnLateUpdate()
    {
        if (m_has_been_shown || m_arg is not { OnDisplayed: { } told } || RectTransform is not { } node)
            return;
        Rect place = App.Current.Interface.ScreenPlace(node);
        if (place.Width <= 0 || GameObject.GetComponentInParent<ScrollView>()?.RectTransform is not { } frame)
            return;
        Rect list = App.Current.Interface.ScreenPlace(frame);
        if (place.Center.X < list.X || place.Center.X > list.XMax)
            return;
        m_has_been_shown = true;
        told(m_arg.SectionId);
    }
}
