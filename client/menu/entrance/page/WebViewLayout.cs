/*
 * Puts a page view below a given parent and loads the address from Arg. On creation the page's
 * messages are tied to WebViewScene.Follow, which sends those with the browser prefix to the
 * browser and the rest to OpenScreen.
 */
namespace Tavrin.Client.Menu;

/// <summary>A page as part of another screen. Its buttons lead into the game or to the browser.</summary>
public sealed class WebViewLayout : Component
{
    public readonly record struct Arg(string URL, Transform? Parent);

    [SceneData]
    private PageView m_web_view_object = null!;
    private string m_url = "";

    public static WebViewLayout? Instantiate(Arg arg)
    {
        // Callers get null when the widget can't be made.
        if (Widget.Make<WebViewLayout>("Menu/Common/WebViewLayout") is not { } made)
            return null;
        made.PlaceBelow(arg.Parent);
        made.URL = arg.URL;
        return made;
    }

    public string URL
    {
        get => m_url;
        // Each assignment loads the page, even when the address is the same.
        set => m_web_view_object.Load(m_url = value);
    }

    public bool Visibility
    {
        get => m_web_view_object.GameObject.ActiveSelf;
        set => m_web_view_object.GameObject.SetActive(value);
    }

    protected override void OnCreated() =>
        m_web_view_object.OnMessage = static message => WebViewScene.Follow(message, WebViewScene.OpenScreen);
}
