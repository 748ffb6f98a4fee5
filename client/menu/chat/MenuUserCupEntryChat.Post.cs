/*
 * Takes what the player writes or picks to the server. Text is filtered and checked in
 * OnClickedButtonSend, a stamp comes from its dialog, and both end in Send. Send lets one post
 * through at a time, waits until the manager is free and picks the request by the kind of room.
 * Its answer clears the sent text, sets the destination back to all and fetches, so that the post
 * appears without waiting for the next poll.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

// What the player writes.
public sealed partial class MenuUserCupEntryChat
{
    [SceneData]
    private InputField m_input = null!;
    /// <summary>
    /// The first is held from Send until the answer, waiting included. The second remembers that
    /// Enter sent the text, so that the answer can give the keyboard back.
    /// </summary>
    private bool m_is_posting,
        m_writes_on;

    /// <summary>Who writes on a keyboard goes on without a touch.</summary>
    private void OnEntered()
    {
        m_writes_on = true;
        SoundStock.OnEntered();
        OnClickedButtonSend();
    }

    public void OnClickedButtonSend()
    {
        // If the filter leaves nothing, the unfiltered text is checked instead, so that the player
        // can be told which signs were refused.
        string written = m_input.Text.Trim(),
            text = TextFilterUtility.FilterTalk(written).Trim(),
            signs = text.Length > 0 ? TextFilterUtility.RefusedInTalk(text) : TextFilterUtility.Refused(written);
        // A closing time below 1 means that none is set; otherwise the chat is closed from that
        // very second.
        bool is_closed_everywhere = HTTPQueue.CloseChatAt >= 1 && TimeUtility.GetNowUnixTime() >= HTTPQueue.CloseChatAt;
        if (is_closed_everywhere)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_BBS_END_TEXT_3");
        else if (signs.Length > 0)
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_UI_NAMING_SIGNS", signs), flag_error_se: true);
        else if (text.Length > 0)
            Send(text, ChatPostType.Normal);
    }

    public void OnClickedButtonStamp()
    {
        if (!IsRefused())
            StampIDList.InstantiateDialog(stamp => Send(stamp, ChatPostType.Stamp));
    }

    /// <summary>Whoever wants to post in a closed room is told so.</summary>
    private bool IsRefused()
    {
        if (m_is_closed)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_BBS_END_TEXT_2");
        return m_is_closed;
    }

    /// <summary>What couldn't be sent stays in the field.</summary>
    private void Send(string text, ChatPostType type)
    {
        // The closed room is checked first, so its message comes even while a post is under way. A
        // second post during the first is dropped.
        if (IsRefused() || m_is_posting)
            return;
        m_is_posting = true;
        // Kept untrimmed, to be compared with the field when the answer comes.
        string written = m_input.Text;
        Post();

        // Posts that are just being fetched come first.
        void Post()
        {
            if (IsDestroyed)
                return;
            if (Manager.IsBusy)
            {
                // Tries again a count later. Destination and answered post are read only after the
                // wait, so the player's last choice holds.
                MenuUtility.WaitCount(1, Post);
                return;
            }
            string to = DestinationId;
            long reply = m_reply?.chatPostId ?? 0;
            if (m_args.ChatType == ChatType.UserCup)
                Manager.RequestUserCupChatPost((int)m_args.RoomID, (int)type, text, Sent, to, reply);
            else if (m_args.ChatType == ChatType.Team)
                Manager.RequestTeamChatPost((int)m_args.RoomID, (int)type, text, Sent, to, reply);
            else
                Manager.RequestUgcStationChatPost(m_args.RoomID, (int)type, text, Sent, to, reply);
        }

        void Sent((bool posted, bool answered) result)
        {
            // Both flags are reset before any return, or a failed post would block the next one.
            m_is_posting = false;
            bool writes_on = m_writes_on;
            m_writes_on = false;
            if (IsDestroyed)
                return;
            if (!result.posted)
            {
                if (writes_on)
                    KeyboardTurn.Give(m_input);
                return;
            }
            // If "hello" was sent and the field now holds "hello you", "you" remains. If the
            // beginning was changed meanwhile, the field is left alone, as it is after a stamp.
            if (type == ChatPostType.Normal && m_input.Text.StartsWith(written, StringComparison.Ordinal))
                m_input.Text = m_input.Text[written.Length..].TrimStart(); // what was added meanwhile is the next post
            WriteToAll();
            // Only if nothing else has been selected since, so that the focus isn't taken from the
            // player.
            if (writes_on && App.Current.Interface.Selected == null)
                m_input.Focus();
            Fetch(static () => { });
        }
    }
}
