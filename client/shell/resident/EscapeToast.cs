namespace Tavrin.Client.Shell;

/// <summary>Says that the back key does nothing right now.</summary>
public sealed class EscapeToast : Component
{
    [SceneData]
    private string m_toast_text = "TEXT_ID_INVALID_BACKKEY";

    public string ToastText => TextTable.GetText(m_toast_text);

    /// <summary>Shows the text; set by the kit of widgets.</summary>
    public static Action<string>? ShowToast { get; set; }

    public void OnEscape() => ShowToast?.Invoke(ToastText);
}
