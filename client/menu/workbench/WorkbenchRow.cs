namespace Tavrin.Client.Menu;

/// <summary>One of the few rows that show all rows of the workbench.</summary>
public sealed class WorkbenchRow : Component
{
    private static readonly Color[] s_colors = [Color.Parse("E8261C"), Color.Parse("1E62D8"), Color.Parse("37B6A0"), Color.Parse("8A3FD1")];

    [SceneData]
    private Image m_icon = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_value = null!;
    private int m_index;

    public void Show(int index)
    {
        m_index = index;
        m_icon.Color = s_colors[index % s_colors.Length];
        m_text_name.Text = RowNames.Of(index);
        m_text_value.Text = RowNames.ValueOf(index);
    }

    public void OnClickedButton() => PlatformToast.Show(RowNames.Of(m_index));

    /// <summary>As master data is: made once, so that a scroll through the list makes no new texts.</summary>
    private static class RowNames
    {
        private static readonly string[] s_names = [.. Enumerable.Range(0, Workbench.ROW_COUNT).Select(i => "Row " + (i + 1))];
        private static readonly string[] s_values =
        [
            .. Enumerable.Range(0, Workbench.ROW_COUNT).Select(i => (i * 7919 % 100000).ToCommaString()),
        ];

        public static string Of(int index) => s_names[index];

        public static string ValueOf(int index) => s_values[index];
    }
}
