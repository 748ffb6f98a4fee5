/*
 * Builds one row of the race dialog from an Arg, either as titled texts or as a titled line of
 * icons. Instantiate makes the row from its template and Show fills it. The first two text blocks
 * and the icon block are switched off when their title is empty, so the Arg alone decides which of
 * them are seen. It is kept in m_arg because the detail key calls its OnDetail later.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A row of the race dialog: up to three titled lines, the first with a key, or titled icons.</summary>
public sealed class UgcRaceSelectEventInfoLayout : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcRaceSelectEventInfoLayout";

    public sealed class Arg(string title1, string text1, Action? on_detail, string title2 = "", string text2 = "", string title3 = "")
    {
        /// <summary>
        /// The icon form: the empty first title makes Show hide the first text block, and the null
        /// on_detail hides its key.
        /// </summary>
        public Arg(string title, SimpleItem[] items)
            : this(title1: "", text1: "", on_detail: null) => (IconTitleText, IconItems) = (title, items);

        public string TitleText1 { get; set; } = title1;
        public string Text1 { get; set; } = text1;
        public Action? OnDetail { get; set; } = on_detail;
        public string TitleText2 { get; set; } = title2;
        public string Text2 { get; set; } = text2;
        public string TitleText3 { get; set; } = title3;
        public string IconTitleText { get; set; } = "";
        public SimpleItem[] IconItems { get; set; } = [];
    }

    [SceneData]
    private GameObject m_text1_obj = null!;

    [SceneData]
    private Label m_text1_title_text = null!;

    [SceneData]
    private Label m_text1_text = null!;

    [SceneData]
    private GameObject m_text1_button = null!;

    [SceneData]
    private GameObject m_text2_obj = null!;

    [SceneData]
    private Label m_text2_title_text = null!;

    [SceneData]
    private Label m_text2_text = null!;

    [SceneData]
    private Label m_text3_title_text = null!;

    [SceneData]
    private GameObject m_icon1_obj = null!;

    [SceneData]
    private Label m_icon1_title_text = null!;

    [SceneData]
    private IconParts[] m_icon_patrs = [];
    private Arg? m_arg;

    public static UgcRaceSelectEventInfoLayout? Instantiate(Arg arg)
    {
        UgcRaceSelectEventInfoLayout? made = Widget.Make<UgcRaceSelectEventInfoLayout>(TEMPLATE_PATH);
        made?.Show(arg);
        return made;
    }

    /// <summary>
    /// Hidden blocks get their texts too, so whatever the template held there is overwritten.
    /// </summary>
    private void Show(Arg arg)
    {
        m_arg = arg;
        m_text1_obj.SetActive(arg.TitleText1.Length > 0);
        m_text1_title_text.Text = arg.TitleText1;
        m_text1_text.Text = arg.Text1;
        m_text1_button.SetActive(arg.OnDetail is not null);
        m_text2_obj.SetActive(arg.TitleText2.Length > 0);
        m_text2_title_text.Text = arg.TitleText2;
        m_text2_text.Text = arg.Text2;
        m_text3_title_text.ShowText(arg.TitleText3);
        m_icon1_obj.SetActive(arg.IconTitleText.Length > 0);
        m_icon1_title_text.Text = arg.IconTitleText;
        // Goes over the icon parts of the template, not over the items: with 5 parts and 3 items,
        // parts 0 to 2 are filled and parts 3 and 4 are switched off. Items beyond the last part
        // are not shown.
        for (int i = 0; i < m_icon_patrs.Length; i++)
        {
            m_icon_patrs[i].GameObject.SetActive(i < arg.IconItems.Length);
            if (i >= arg.IconItems.Length)
                continue;
            SimpleItem item = arg.IconItems[i];
            MenuUtility.SetupIcon(
                m_icon_patrs[i],
                MenuUtility.ItemIconType.Text,
                instance_id: 0,
                item.itemId,
                item.rarity,
                pit: -1,
                MenuUtility.CountText(item.quantity)
            );
        }
    }

    public void OnClickedButtonDetail() => m_arg?.OnDetail?.Invoke();
}
