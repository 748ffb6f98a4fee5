namespace Tavrin.Client.Menu;

/// <summary>A chance in percent, coloured by how good it is, and beside it what an event makes of it.</summary>
public sealed class MenuWorkshopRate : Component
{
    public const string TEMPLATE_PATH = "Menu/Workshop/MenuWorkshopRate";
    private const float MOST = 100;

    /// <summary>The highest value of each colour; one more stands for all above.</summary>
    private readonly float[] rate_color_list = [24, 44, 99];

    [SceneData]
    private Label[] m_text_rate_list = [];

    [SceneData]
    private Label[] m_text_rate_buff_list = [];

    [SceneData]
    private GameObject m_obj_line_buff = null!;

    [SceneData]
    private GameObject m_obj_arrow_buff = null!;

    [SceneData]
    private GameObject m_obj_text_buff = null!;

    /// <summary>With the event, and never above 100.</summary>
    public float BuffRate { get; private set; }

    public static MenuWorkshopRate? Instantiate(Transform? parent) => Widget.Make<MenuWorkshopRate>(TEMPLATE_PATH, parent);

    /// <param name="buff_value">A factor; 0 or less for none.</param>
    /// <param name="is_display_buff_rate">Shows both values; otherwise only the one with the event.</param>
    public void ChangeInfo(float rate, float buff_value, bool is_display_buff_rate)
    {
        BuffRate = Math.Min(MOST, rate * (buff_value > 0 ? buff_value : 1));
        bool has_buff = is_display_buff_rate && buff_value > 0 && rate < MOST;
        foreach (GameObject part in (GameObject[])[m_obj_line_buff, m_obj_arrow_buff, m_obj_text_buff])
            part.SetActive(has_buff);
        if (has_buff)
            Show(m_text_rate_buff_list, BuffRate, "0.#");
        Show(m_text_rate_list, is_display_buff_rate ? rate : BuffRate, "G7");
    }

    private void Show(Label[] labels, float rate, string format)
    {
        int shown = Math.Min(GetRateColorIndex(rate), labels.Length - 1);
        for (int i = 0; i < labels.Length; i++)
            labels[i].ShowText(i == shown ? rate.ToString(format) : "");
    }

    internal int GetRateColorIndex(float rate) =>
        Array.FindIndex(rate_color_list, most => rate <= most) is >= 0 and var index ? index : rate_color_list.Length;
}
