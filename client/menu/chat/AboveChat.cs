using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A list that ends above the footer's chat while one is shown there.</summary>
public sealed class AboveChat : Component
{
    private const float CHAT_HEIGHT = 76;
    private bool m_is_raised;

    protected override void OnUpdate()
    {
        bool has_chat = Footer.GetChatTop() is { GameObject.ActiveSelf: true };
        if (has_chat == m_is_raised)
            return;
        m_is_raised = has_chat;
        RectTransform!.OffsetMin += new Vector2(0, has_chat ? CHAT_HEIGHT : -CHAT_HEIGHT);
    }
}
