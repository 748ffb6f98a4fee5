using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>Whom a post answers. A touch shows the post that it answers.</summary>
public sealed class UserCupChatDestination : Component
{
    [SceneData]
    private Label m_response_name = null!;
    private Action<Vector3>? m_on_clicked_response;

    /// <param name="on_clicked_response">Gets the place of the name. None when the other post has gone.</param>
    public void Show(string text, Action<Vector3>? on_clicked_response)
    {
        GameObject.SetActive(text.Length > 0);
        m_response_name.Text = text;
        m_on_clicked_response = on_clicked_response;
    }

    public void OnClickedResponse() => m_on_clicked_response?.Invoke(Transform.Position);
}
