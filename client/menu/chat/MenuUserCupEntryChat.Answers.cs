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

    /// <summary>Brings a post into the middle of the view and lets it flash, once it is laid out.</summary>
    private void JumpTo(long post_id) => MenuUtility.WaitCount(4, () =>
        {
            if (IsDestroyed || m_plates.Find(one => one.Info.Post.chatPostId == post_id) is not { } plate)
                return;
            if (HiddenHeight > 0)
            {
                Rect own = plate.RectTransform!.Rect;
                float middle = m_obj_content.Rect.YMax - plate.RectTransform.LocalPosition.Y - own.Center.Y;
                StopRoutine(m_way_to_end);
                m_scroll_rect.StopMoving();
                m_scroll_rect.NormalizedPosition = new Vector2(
                    0,
                    1 - Math.Clamp((middle - m_scroll_rect.RectTransform!.Rect.Height / 2) / HiddenHeight, 0, 1)
                );
            }
            plate.Highlight();
        });

    protected override void OnDestroyed() => Destroy(m_chat_overlay.OrNull()?.GameObject);
}
