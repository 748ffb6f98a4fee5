namespace Tavrin.Client.Menu;

/// <summary>A line of a chat: a post of the player's or of somebody else, or the date of those that follow.</summary>
public sealed class UserCupChatLine : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupChatLine";

    [SceneData]
    private GameObject m_obj_date = null!;

    [SceneData]
    private Label m_text_date = null!;

    [SceneData]
    private UserCupChatPlate m_plate = null!;

    [SceneData]
    private UserCupChatPlate m_plate_mine = null!;

    internal static DateTime TimeOf(ChatPostInfo info) => TimeUtility.ConvertLocalFromUnixTime(info.Post.timestamp);

    /// <summary>The plate for the post; none when only its date is shown.</summary>
    public UserCupChatPlate? Show(ChatPostInfo info, bool has_date, bool has_post)
    {
        m_obj_date.SetActive(has_date);
        if (has_date)
        {
            DateTime time = TimeOf(info);
            m_text_date.Text = TextTable.GetText("TEXT_ID_BBS_DATE", time.Year, time.Month, time.Day);
        }
        // What a keeper does at the station is news to all, not something that he has said.
        bool is_mine = info.Post.isMine && info.Json?.GetJsonType() != ChatPostBodyJson.JsonType.ugcAnnounce;
        m_plate.GameObject.SetActive(has_post && !is_mine);
        m_plate_mine.GameObject.SetActive(has_post && is_mine);
        return !has_post ? null
            : is_mine ? m_plate_mine
            : m_plate;
    }
}
