/*
 * Shows a list of buffs as a single line of text. Instantiate makes the widget under the given
 * parent, keeps the Arg and draws it; ChangeInfo later swaps the list inside that same Arg and
 * draws again.
 */
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;

namespace Tavrin.Client.Menu;

/// <summary>The strip of buffs that are active for the player.</summary>
public sealed class Buff : Component
{
    public enum BuffCategory { World, Tradition }

    public const string TEMPLATE_PATH = "Menu/Common/Buff";

    public sealed class BuffInfo
    {
        public int BuffCategory, BuffType, Value;
        public string ContentsDir = "";
        public long ClosedTimestamp;
    }

    public sealed class Arg(List<BuffInfo> buff_list, RectTransform? parent)
    {
        public List<BuffInfo> BuffList { get; set; } = buff_list;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData] private Label? m_text;
    private Arg? m_arg;

    public static Buff? Instantiate(Arg arg)
    {
        Buff? made = Widget.Make<Buff>(TEMPLATE_PATH, arg.Parent);
        if (made is null) return null;
        made.m_arg = arg;
        made.UpdateView();
        return made;
    }

    public void ChangeInfo(List<BuffInfo> buff_list)
    {
        // Without an Arg there is nothing to update, and UpdateView would fail on it.
        if (m_arg is null) return;
        m_arg.BuffList = buff_list;
        UpdateView();
    }

    private void UpdateView() => m_text.ShowText(string.Join("  ", m_arg!.BuffList.Select(TextOf)));

    /// <summary>
    /// A tradition buff holds hundredths: 250 is shown as 2.5 inside the text for its type. Any
    /// other category is a whole percentage, so 5 gives "+5 %".
    /// </summary>
    private static string TextOf(BuffInfo buff) =>
        buff.BuffCategory == (int)BuffCategory.Tradition ? TextTable.GetText("TEXT_ID_TRADITION_BUFF_" + buff.BuffType, (buff.Value / 100f).ToString("0.#")) : $"+{buff.Value} %";
}
