/*
 * Tells until when a season is being counted and waits for the OK button. The caller opens it with
 * Instantiate, which can give null, fills in the time with SetEndAt and then calls Show.
 */
namespace Tavrin.Client.Menu;

/// <summary>While a season is being counted: until when.</summary>
public sealed class MenuPvpAggregatingDialog : MenuPvpDialog
{
    [SceneData]
    private Animator m_animator_dialog = null!;

    [SceneData]
    private Label m_text_date_time = null!;

    [SceneData]
    private ButtonEx m_button_ok = null!;

    public static MenuPvpAggregatingDialog? Instantiate() => Open<MenuPvpAggregatingDialog>("MenuPvpAggregatingDialog");

    public void SetEndAt(long unixtime)
    {
        DateTime at = TimeUtility.ConvertLocalFromUnixTime(unixtime);
        m_text_date_time.Text = TextTable.GetText("TEXT_ID_PVP_TOTALLING_PERIOD", at.Year, at.Month, at.Day, at.Hour, at.Minute);
    }

    /// <summary>
    /// The button is waited for only after the opening animation, and end follows the closing one.
    /// </summary>
    public void Show(Action end) =>
        Play(
            end,
            new ChainAnimator(m_animator_dialog, "CM_Dialog_In"),
            MenuPvpUtility.CreateChainButtonClick(m_button_ok),
            new ChainAnimator(m_animator_dialog, "CM_Dialog_Out")
        );
}
