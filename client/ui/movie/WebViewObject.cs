namespace Tavrin.Client.Ui;

/// <summary>A page of the web inside a screen. A desktop build brings no browser along, so every page answers with an error, and whoever
/// waits goes on.</summary>
public sealed class WebViewObject : Component
{
    private Action<string>? m_on_error;

    public bool IsVisible { get; private set; }

    /// <summary>Messages of the page, errors, and the end of loading.</summary>
    public void Init(Action<string> on_message, Action<string> on_error, Action<string> on_loaded) => m_on_error = on_error;

    public void SetMargins(int left, int top, int right, int bottom) { }

    public void SetVisibility(bool visible) => IsVisible = visible;

    public void EvaluateJS(string script) { }

    public void LoadURL(string address) => Waits.WaitCount(1, () =>
        {
            if (this != null)
                m_on_error?.Invoke("no browser inside the game on this device");
        });
}
