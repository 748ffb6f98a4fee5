/*
 * Shows the rates of a body and a book on one plate, each with a second number when an event
 * changes it. Instantiate makes the widget and hands the Arg to SetArg, which fills in everything
 * and can be called again with new numbers. Both rates go through the static Show, which decides
 * whether the second number appears.
 */
namespace Tavrin.Client.Menu;

/// <summary>What one body and one book are worth for a skill's place.</summary>
public sealed class MenuWorkshopItemRate : Component
{
    /// <summary>
    /// Main and Assist index m_sprite_plate, so the sprites have to stand in this order.
    /// </summary>
    public enum BodySkillType
    {
        Main,
        Assist,
        Num,
    }

    public const string TEMPLATE_PATH = "Menu/Workshop/MenuWorkshopItemRate";
    private const int BOOK = 80500000;
    private const float MOST = 100;

    /// <param name="buff_rate">0 or less for no event.</param>
    public sealed class Arg(BodySkillType body_skill_type, float rate_body, float rate_book, float buff_rate, RectTransform? parent)
    {
        public BodySkillType BodySkillType { get; set; } = body_skill_type;
        public float RateBody { get; set; } = rate_body;
        public float RateBook { get; set; } = rate_book;
        public float BuffRate { get; set; } = buff_rate;
        public RectTransform? Parent { get; set; } = parent;
        public EventList OnClickPlate { get; } = new();
    }

    [SceneData]
    private Image m_image_plate = null!;

    [SceneData]
    private Sprite[] m_sprite_plate = [];

    [SceneData]
    private Image m_image_book_icon = null!;

    [SceneData]
    private Image m_image_body_icon = null!;

    [SceneData]
    private Label m_text_rate_body = null!;

    [SceneData]
    private Label m_text_buff_body = null!;

    [SceneData]
    private GameObject m_obj_buff_body = null!;

    [SceneData]
    private Label m_text_rate_book = null!;

    [SceneData]
    private Label m_text_buff_book = null!;

    [SceneData]
    private GameObject m_obj_buff_book = null!;

    [SceneData]
    private ButtonEx m_button_plate = null!;

    public static MenuWorkshopItemRate? Instantiate(Arg arg)
    {
        MenuWorkshopItemRate? made = Widget.Make<MenuWorkshopItemRate>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        this.PlaceBelow(arg.Parent);
        // Binds to the event list itself, so listeners added to the same Arg after this call are
        // reached too.
        m_button_plate.Clicked.SetListener(arg.OnClickPlate.Invoke);
        // A type without a sprite gives null, and the plate's image is then hidden instead of
        // keeping an earlier sprite.
        Sprite? plate = m_sprite_plate.ElementAtOrDefault((int)arg.BodySkillType);
        if (plate is not null)
            m_image_plate.Sprite = plate;
        m_image_plate.GameObject.SetActive(plate is not null);
        MenuUtility.LoadConsumeIconSprite(m_image_book_icon, BOOK);
        MenuUtility.LoadCommonSprite(m_image_body_icon, "CM_IcnBody");
        // The first number stops at 100, but the event works on the full rate: 40 with a factor of
        // 1.5 shows 40 and 60, while 120 with 1.5 shows 100 alone, since 180 is beyond the limit.
        Show(Math.Min(MOST, arg.RateBody), arg.RateBody * arg.BuffRate, m_text_rate_body, m_text_buff_body, m_obj_buff_body);
        Show(arg.RateBook, arg.RateBook * arg.BuffRate, m_text_rate_book, m_text_buff_book, m_obj_buff_book);
    }

    /// <summary>What an event makes certain isn't worth a second number.</summary>
    private static void Show(float rate, float with_buff, Label text, Label text_buff, GameObject buff)
    {
        // One decimal at most: 12.34 becomes 12.3, and 40 stays 40.
        text.Text = rate.ToString("0.#");
        // Both ends are shut out: a factor of 0 gives 0 and hides the second number, and 50
        // doubled gives 100 and hides it too.
        buff.SetActive(with_buff is > 0 and < MOST);
        text_buff.ShowText(with_buff is > 0 and < MOST ? with_buff.ToString("0.#") : "");
    }
}
