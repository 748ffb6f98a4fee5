/*
 * Fills one chat post's view from a ChatPostInfo and passes its taps back to whoever shows it.
 * Show must come first: it stores the post and three callbacks, redraws texts and visibility
 * through UpdateView, and then, if asked, loads the pictures. LoadPictures relies on UpdateView
 * having already switched the stamp on or off. The OnClicked methods invoke the stored callbacks,
 * and a null callback also turns off the taps or hides the button that would lead to it.
 */
using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A post in the chat room: who, when, to whom, and what: words, a stamp, or an invitation with a button.</summary>
public sealed class UserCupChatPlate : Component
{
    [SceneData]
    private UIImageContainer m_image_backdrop = null!;

    [SceneData]
    private Image m_image_icon = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_time = null!;

    [SceneData]
    private UserCupChatDestination m_destination = null!;

    /// <summary>What the writer is in this room, if that is worth a word.</summary>
    [SceneData]
    private Label m_text_mark = null!;

    [SceneData]
    private GameObject m_obj_balloon = null!;

    [SceneData]
    private Label m_text_comment = null!;

    /// <summary>Keeps its place while the picture comes, so that the list doesn't jump.</summary>
    [SceneData]
    private GameObject m_obj_stamp = null!;

    [SceneData]
    private Image m_image_stamp = null!;

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private TextTableText m_text_button = null!;
    private Action? m_on_comment,
        m_on_button;
    private Action<Vector3>? m_on_response;

    /// <summary>
    /// Null until the first Show, in spite of its type.
    /// </summary>
    public ChatPostInfo Info { get; private set; } = null!;

    /// <param name="with_pictures">Not for one that is only measured.</param>
    public void Show(ChatPostInfo info, Action? on_comment, Action? on_button, Action<Vector3>? on_response, bool with_pictures = true)
    {
        // All four fields are set before UpdateView, which takes no arguments and reads them from
        // here.
        Info = info;
        m_on_comment = on_comment;
        m_on_button = on_button;
        m_on_response = on_response;
        UpdateView();
        if (with_pictures)
            LoadPictures();
    }

    /// <summary>
    /// Show leaves the mark as it was, so a plate that gets another post needs its own call here.
    /// An empty id clears the label without a table lookup.
    /// </summary>
    public void ShowMark(string text_id) => m_text_mark.ShowText(text_id.Length == 0 ? "" : TextTable.GetText(text_id));

    public void ShowLock(int button_id) => MenuTutorialManager.UpdateViewLockObject(m_obj_button, button_id);

    private void UpdateView()
    {
        ChatPost post = Info.Post;
        DateTime time = UserCupChatLine.TimeOf(Info);
        bool is_stamp = post.postType == (int)ChatPostType.Stamp;
        m_image_backdrop.Transform.Parent!.GameObject.SetActive(post.profileId.Length > 0); // the game's news have no face
        m_text_name.Text = TeamHomeChatPlate.NameOf(Info);
        m_text_time.Text = TextTable.GetText("TEXT_ID_BBS_TIME", time.Hour, time.Minute);
        // Without a reply name nobody is addressed. With one, a replyId of 5 gives the answer
        // text; a replyId of 0 with a destinationId gives the "to" text; with neither, no text id
        // is chosen.
        string addressed =
            post.replyUserName.Length == 0 ? ""
            : post.replyId > 0 ? "TEXT_ID_UI_CHAT_ANSWER"
            : post.destinationId.Length > 0 ? "TEXT_ID_UI_CHAT_TO"
            : "";
        // The destination gets the response callback even when it is null; its own handler then
        // ignores the touch.
        m_destination.Show(TextTable.GetText(addressed, post.replyUserName), m_on_response);
        // A stamp's body is not shown as words: the comment is emptied here and LoadPictures hands
        // the body to the stamp loader.
        m_text_comment.ShowText(is_stamp ? "" : Info.GetMessage());
        m_obj_balloon.SetActive(!is_stamp);
        m_obj_balloon.RectTransform!.AnswerTaps(m_on_comment is not null);
        m_obj_stamp.SetActive(is_stamp);
        m_image_stamp.AnswerTaps(m_on_comment is not null);
        bool shows_machine = Info.Json?.GetJsonType() == ChatPostBodyJson.JsonType.timeAttackResult;
        m_obj_button.SetActive(m_on_button is not null);
        // Only a time attack result offers the machine; any other post with a button is labelled
        // as an entry. The label is set even while the button is hidden.
        m_text_button.text = shows_machine ? "TEXT_ID_MACHINE" : "TEXT_ID_BBS_ENTRY";
        // Only a body that says IsAccepting is false disables the button. A post without a parsed
        // body keeps it enabled, since the pattern doesn't match null.
        if (m_obj_button.GetComponent<ButtonEx>() is { } button)
            button.IsInteractable = Info.Json is not { IsAccepting: false };
    }

    private void LoadPictures()
    {
        // One icon id holds both the picture and its colour; the colour picks the backdrop by
        // index.
        UgcUserIcon.DecomposeUserIconID(UgcUtility.FaceOf(Info.Post.userIconId), out int icon, out int colour);
        m_image_backdrop.Index = colour;
        MenuUtility.LoadUserIconSprite(m_image_icon, icon);
        if (m_obj_stamp.ActiveSelf)
            MenuUtility.LoadChatStamp(m_image_stamp, Info.Post.postBody);
        GetComponent<Animator>()?.Play("ChatPlate_Idle"); // it may have flashed for another post
    }

    public void Highlight() => GetComponent<Animator>()?.Play("ChatPlate_Highlight");

    public void OnClickedComment() => m_on_comment?.Invoke();

    public void OnClickedButton() => m_on_button?.Invoke();
}
