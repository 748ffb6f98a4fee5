/*
 * Shows one button for each text and reports the index of the one clicked. Instantiate makes the
 * widget, places it and fills it; ChangeInfo and ChangeText alter the texts held in m_arg and fill
 * it again through UpdateView.
 */
namespace Tavrin.Client.Ui;

/// <summary>A grid of small text buttons.</summary>
public sealed class ButtonGridLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/ButtonS";

    public sealed class Arg(List<string?> text_list, Action<int>? on_selected, RectTransform? parent)
    {
        /// <summary>
        /// Copied, so later changes to the caller's list do not reach the grid.
        /// </summary>
        public List<string?>? TextList { get; set; } = [.. text_list];
        public Action<int>? OnSelected { get; set; } = on_selected;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;
    private Arg? m_arg;

    /// <summary>
    /// The list itself, not a copy; a change made to it shows at the next UpdateView.
    /// </summary>
    public List<string?>? ArgTextList => m_arg?.TextList;

    public static ButtonGridLayout? Instantiate(Arg arg)
    {
        ButtonGridLayout? made = Widget.Make<ButtonGridLayout>(TEMPLATE_PATH);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.PlaceBelow(arg.Parent);
        made.UpdateView();
        return made;
    }

    public void ChangeInfo(List<string?> text_list)
    {
        if (m_arg is null)
            return;
        m_arg.TextList = [.. text_list];
        UpdateView();
    }

    public void ChangeText(int index, string? text)
    {
        // The cast turns a negative index into a very large one, so a single comparison refuses
        // both ends.
        if (m_arg?.TextList is not { } texts || (uint)index >= texts.Count)
            return;
        texts[index] = text;
        UpdateView();
    }

    public void OnClickedButton(int index) => m_arg?.OnSelected?.Invoke(index);

    private void UpdateView()
    {
        if (m_arg?.TextList is not { } texts)
            return;
        CellGrid.SetCellSize(m_obj_parent, CellGrid.WidthFor(texts.Count), 0);
        for (int i = 0; i < texts.Count; i++)
        {
            // Each handler needs its own copy: the loop shares i, which equals the text count by
            // the time of a click.
            int index = i;
            if (
                CellGrid.Cell(m_obj_parent, m_obj_button, i, () => OnClickedButton(index)) is not { } cell
                || CellGrid.Child<Label>(cell, 0) is not { } label
            )
                continue;
            // A null text hides only the label, not the cell.
            label.GameObject.SetActive(texts[i] is not null);
            label.Text = texts[i] ?? "";
        }
        // After a change from 5 texts to 3, cells 3 and 4 may still be there from before.
        CellGrid.HideFrom(m_obj_parent, texts.Count);
    }
}
