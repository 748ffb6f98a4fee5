using System.Numerics;

namespace Tavrin.Client.Menu;

// From an answer to the post that it answers.
public sealed partial class MenuUserCupEntryChat
{
    private UserCupChatOverlay? m_chat_overlay;

    /// <summary>None when the other post has gone.</summary>
    private Action<Vector3>? WayToAnswered(ChatPostInfo info) =>
        info.Post.replyId > 0 && Manager.SavedChatPostInfoList.Find(one => one.Post.chatPostId == info.Post.replyId) is { } answered
            ? touched => Show(answered, touched)
            : null;

    /// <summary>What the next post answers may have run out of sight.</summary>
    public void OnClickedReply()
    {
        if (Manager.SavedChatPostInfoList.Find(one => one.Post.chatPostId == m_reply?.chatPostId) is { } answered)
            Show(answered, m_obj_destination.Transform.Position);
    }

    /// <summary>Over the chat. A touch on it leads to its place there, one beside it back.</summary>
    private void Show(ChatPostInfo answered, Vector3 touched)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Destroy(m_chat_overlay.OrNull()?.GameObject);
        m_chat_overlay = UserCupChatOverlay.Instantiate(
            answered,
            touched,
            () =>
            {
                SoundUtility.PlayMenuSE_NORMALDECIDE();
                Destroy(m_chat_overlay.OrNull()?.GameObject);
                JumpTo(answered.Post.chatPostId);
            },
            WayToAnswered(answered)
        );
    }

    protected override void OnDestroyed() => Destroy(m_chat_overlay.OrNull()?.GameObject);
}
