namespace Tavrin.Client.Shell;

/// <summary>
/// The message of an error that ends the flow, above everything and touchable through the input cover. It stands by itself in the
/// resident scene, so that it can be shown whatever else has failed.
/// </summary>
public sealed class ErrorNotice : Component
{
    private static ErrorNotice? s_instance;

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Label m_text = null!;
    private Action? m_on_closed;

    /// <summary>Shows the page of the network service in place of a message; set by the screens that have one. Answers false when it has
    /// none.</summary>
    public static Func<Action, bool>? NetworkServiceError { get; set; }

    /// <summary>Calls back once, when the player has closed it.</summary>
    public static void Show(string message, bool is_network_service_error, Action on_closed)
    {
        if (is_network_service_error)
        {
            if (NetworkServiceError?.Invoke(on_closed) == true)
                return;
            message = TextTable.GetText("TEXT_ID_NETWORK_UNKNOWN_ERROR");
        }
        if (!s_instance.IsAlive())
            on_closed();
        else
            s_instance.Open(message, on_closed);
    }

    protected override void OnCreated()
    {
        s_instance = this;
        m_obj_base.SetActive(false);
    }

    private void Open(string message, Action on_closed)
    {
        m_on_closed = on_closed;
        m_text.Text = message;
        m_obj_base.SetActive(true);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Error);
    }

    public void OnClickedButtonOk()
    {
        m_obj_base.SetActive(false);
        Action? closed = m_on_closed;
        m_on_closed = null;
        closed?.Invoke();
    }
}
