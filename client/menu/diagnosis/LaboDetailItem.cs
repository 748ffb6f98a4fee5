/*
 * Shows one diagnosed value with its unit and compares it with the same parameter of another
 * result. Instantiate makes the widget and Show fills it, keeping the id, format and cut value
 * that SetCompareValue needs later. Both sides of a comparison go through convParameter with the
 * same format. LaboMachineName is a separate label for the name of a result.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One measured value in its unit, and how far it is from another result's.</summary>
public sealed partial class LaboDetailItem : Component
{
    public const string TEMPLATE_PATH = "Menu/Labo/LaboDetail";

    public readonly record struct SetupParams(DiagnoseParameter Data, Transform? Parent);

    [SceneData]
    private Label m_text_title = null!,
        m_text_value = null!,
        m_text_difference = null!;

    [SceneData]
    private GameObject m_text_no_difference = null!;

    /// <summary>
    /// Set by Show and read by SetCompareValue, so a comparison makes sense only after Show has
    /// run.
    /// </summary>
    private int m_parameter_id;
    private string m_format = "";
    private decimal m_value;

    public static LaboDetailItem? Instantiate(SetupParams setup)
    {
        LaboDetailItem? made = Widget.Make<LaboDetailItem>(TEMPLATE_PATH, setup.Parent);
        made?.Show(setup.Data);
        return made;
    }

    private void Show(DiagnoseParameter data)
    {
        m_parameter_id = data.diagnoseParamId;
        // The format text comes from the parameter's unit; a parameter without master data uses
        // unit 0.
        m_format = TextTable.GetText(
            "TEXT_ID_LABO_UNITS_" + (MasterDataHolder.DiagnoseParameter?.GetItemBodyParam(m_parameter_id)?.unitsId ?? 0)
        );
        m_value = convParameter(data.paramNum, m_format);
        m_text_title.Text = TextTable.GetText("TEXT_ID_LABO_PARAMETER_" + m_parameter_id);
        m_text_value.Text = string.Format(CultureInfo.InvariantCulture, m_format, m_value);
    }

    /// <summary>Cut to the decimals that the format shows, never rounded: a difference is that of the numbers which the player
    /// sees.</summary>
    public static decimal convParameter(float number, string format)
    {
        decimal value = (decimal)number;
        if (Decimals().Match(format) is not { Success: true } asked)
            return value;
        // For the format "{0:F2}" the scale is 100, so 1.239 becomes 123.9, is cut to 123 and ends
        // as 1.23. A negative value is cut toward zero.
        decimal scale = (decimal)Math.Pow(10, int.Parse(asked.Groups[1].Value, CultureInfo.InvariantCulture));
        return decimal.Truncate(value * scale) / scale;
    }

    /// <summary>
    /// Only the plus has to be added, since a negative number writes its own minus. Equal values
    /// give an empty text.
    /// </summary>
    public static string GetTextDifference(decimal own, decimal other) =>
        own == other ? "" : (own > other ? "+" : "") + (own - other).ToString(CultureInfo.InvariantCulture);

    /// <param name="compare_list">None ends the comparison.</param>
    public void SetCompareValue(List<DiagnoseParameter>? compare_list)
    {
        // Stays null if there is no list or the list lacks this parameter; both cases clear the
        // comparison.
        decimal? other = compare_list?.Find(value => value.diagnoseParamId == m_parameter_id) is { } found
            ? convParameter(found.paramNum, m_format)
            : null;
        m_text_difference.ShowText(other is null ? "" : GetTextDifference(m_value, other.Value));
        // A null never equals the value, so the mark for no difference appears only when another
        // value exists and is equal after cutting.
        m_text_no_difference.SetActive(other == m_value);
    }

    /// <summary>
    /// Captures the single digit after F or N right before the first closing brace. Formats without
    /// one leave the value uncut.
    /// </summary>
    [GeneratedRegex(@"^[^}]*[FN](\d)\}")]
    private static partial Regex Decimals();
}

/// <summary>The name of a result, above its values.</summary>
public sealed class LaboMachineName : Component
{
    public const string TEMPLATE_PATH = "Menu/Labo/LaboMachineName";

    public readonly record struct SetupParams(string machine_name, Transform? Parent);

    [SceneData]
    private Label m_text_name = null!;

    public static LaboMachineName? Instantiate(SetupParams setup)
    {
        LaboMachineName? made = Widget.Make<LaboMachineName>(TEMPLATE_PATH, setup.Parent);
        made?.m_text_name.ShowText(setup.machine_name);
        return made;
    }
}
