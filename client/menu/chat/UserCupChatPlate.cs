using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A post in the chat room: who, when, to whom, and what: words, a stamp, or an invitation with a button.</summary>
public sealed class UserCupChatPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupChatPlate",
        TEMPLATE_PATH_MINE = "Menu/UserCup/UserCupChatPlate_Mine";

    [SceneData]
    private GameObject m_obj_date = null!;

    [SceneData]
    private Label m_text_date = null!;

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

    public ChatPostInfo Info { get; private set; } = null!;

    public static UserCupChatPlate? Instantiate(
        ChatPostInfo info,
        RectTransform? parent,
        Action? on_comment,
        Action? on_button,
        Action<Vector3>? on_response = null
    )
    {
        if (Widget.Make<UserCupChatPlate>(info.Post.isMine ? TEMPLATE_PATH_MINE : TEMPLATE_PATH, parent) is not { } made)
            return null;
        made.Info = info;
        made.m_on_comment = on_comment;
        made.m_on_button = on_button;
        made.m_on_response = on_response;
        made.UpdateView();
        return made;
    }

    private DateTime Time => TimeUtility.ConvertLocalFromUnixTime(Info.Post.timestamp);

    public void ShowMark(string text_id) => m_text_mark.ShowText(text_id.Length == 0 ? "" : TextTable.GetText(text_id));

    public void ShowLock(int button_id) => MenuTutorialManager.UpdateViewLockObject(m_obj_button, button_id);

    /// <summary>The first post of a day stands under its date.</summary>
    public void ShowDate(UserCupChatPlate? before)
    {
        bool is_new_day = before is null || before.Time.Date != Time.Date;
        m_obj_date.SetActive(is_new_day);
        if (is_new_day)
            m_text_date.Text = TextTable.GetText("TEXT_ID_BBS_DATE", Time.Year, Time.Month, Time.Day);
    }

    public void UpdateView()
    {
        ChatPost post = Info.Post;
        bool is_stamp = post.postType == (int)ChatPostType.Stamp;
        m_text_name.Text = TeamHomeChatPlate.NameOf(Info);
        m_text_time.Text = TextTable.GetText("TEXT_ID_BBS_TIME", Time.Hour, Time.Minute);
        string addressed =
            post.replyUserName.Length == 0 ? ""
            : post.replyId > 0 ? "TEXT_ID_UI_CHAT_ANSWER"
            : post.destinationId.Length > 0 ? "TEXT_ID_UI_CHAT_TO"
            : "";
        m_destination.Show(TextTable.GetText(addressed, post.replyUserName), m_on_response);
        m_text_comment.ShowText(is_stamp ? "" : Info.GetMessage());
        UgcUserIcon.DecomposeUserIconID(post.userIconId, out int icon, out _);
        MenuUtility.LoadUserIconSprite(m_image_icon, icon);
        m_obj_balloon.SetActive(!is_stamp);
        m_obj_stamp.SetActive(is_stamp);
        if (is_stamp)
            MenuUtility.LoadChatStamp(m_image_stamp, post.postBody);
        bool shows_machine = Info.Json?.GetJsonType() == ChatPostBodyJson.JsonType.timeAttackResult;
        m_obj_button.SetActive(m_on_button is not null);
        m_text_button.text = shows_machine ? "TEXT_ID_MACHINE" : "TEXT_ID_BBS_ENTRY";
        if (m_obj_button.GetComponent<ButtonEx>() is { } button)
            button.IsInteractable = Info.Json is not { IsAccepting: false };
    }

    public void Highlight() => GetComponent<Animator>()?.Play("ChatPlate_Highlight");

    public void OnClickedComment() => m_on_comment?.Invoke();

    public void OnClickedButton() => m_on_button?.Invoke();
}
