namespace Tavrin.Client.Ui;

/// <summary>Short notes on the screen, one at a time: while one stands, others are dropped.</summary>
public static class PlatformToast
{
    public enum ShowLength
    {
        SHORT,
        LONG,
    }

    public const string TEMPLATE_PATH = "Menu/Common/PlatformToast";

    private static readonly float[] kLengthValue = [3, 5];
    private static double s_invalid_time;
    private static ToastPlate? s_plate;

    [BeforeFirstScene]
    private static void Begin()
    {
        // Each run has a clock of its own.
        s_invalid_time = 0;
        s_plate = null;
        EscapeToast.ShowToast = Show;
    }

    public static void Show(string? text) => Show(text, ShowLength.SHORT);

    /// <summary>False while another one stands.</summary>
    public static bool ShowLong(string? text) => Show(text, ShowLength.LONG);

    /// <summary>Takes the place of one that stands, as it tells something new.</summary>
    public static void ShowAtOnce(string text)
    {
        Clear();
        Show(text);
    }

    /// <summary>Takes away one that stands; the next may come at once.</summary>
    public static void Clear()
    {
        if (s_plate.IsAlive())
            EngineObject.Destroy(s_plate.GameObject);
        s_invalid_time = 0;
    }

    private static bool Show(string? text, ShowLength length)
    {
        if (string.IsNullOrEmpty(text))
            return true;
        double now = App.Current.Clock.RealTime;
        if (s_invalid_time > now)
            return false;
        s_invalid_time = now + kLengthValue[(int)length];
        if (DialogRoot.GetInstance is not { } root || Widget.Make<ToastPlate>(TEMPLATE_PATH, root.Transform) is not { } plate)
            return false;
        s_plate = plate;
        plate.Show(text, kLengthValue[(int)length]);
        return true;
    }
}

/// <summary>The plate of one note; it goes by itself.</summary>
public sealed class ToastPlate : Component, INotDialog
{
    [SceneData]
    private Label m_text = null!;
    private double m_end = double.MaxValue;

    public void Show(string text, float seconds)
    {
        m_text.Text = text;
        m_end = App.Current.Clock.RealTime + seconds;
    }

    protected override void OnUpdate()
    {
        if (App.Current.Clock.RealTime > m_end)
            Destroy(GameObject);
    }
}
