/*
 * Lets a leader change the members' roles, remove them, and answer applicants and invitations.
 * updateItem asks ManageKey for the key of each row, and for a leader the choice follows
 * m_manage_type, which the dialog of OnClickedManageMember sets. Changes to members go through
 * Change and the answers on the cards through Answered; after a success both lead to
 * changeTabUpdateList, which builds the list anew from the manager. Inviting starts in AskForId
 * and ends on the invitation tab.
 */
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

// What a leader does with members, applicants and the invited; sub-leaders can only step down.
public sealed partial class MenuTeamMemberList
{
    private const int USER_ID_COUNT_MAX = 10;
    private const string MANAGE = "TEXT_ID_TEAM_MANAGE_MEMBER_",
        LEADER = "TEXT_ID_TEAM_LEADER_HOME_";

    /// <summary>
    /// position is that of the row, GetMyTeamPosition that of the viewer. An empty label with a
    /// null action means a row without a key, as on the other tabs and for a team opened from the
    /// team battle.
    /// </summary>
    private (string label, Action<string>? action) ManageKey(Position position, bool is_mine)
    {
        if (m_select_tab_type != TabType.Members || m_opening.Back == SceneID.TeamBattleTeamInfo)
            return ("", null);
        // The first arm that fits wins. With AssignSubLeader a leader gets Dismiss on sub-leaders
        // and Appoint on rows with Position.None; the leader's own row fits neither. On another
        // team's list changeTabUpdateList has set m_manage_type to None, so no leader arm fits
        // there.
        return (m_manager.GetMyTeamPosition(), m_manage_type) switch
        {
            (Position.SubLeader, _) when is_mine => (MANAGE + "BUTTON6", Resign),
            (Position.Leader, ManageType.TransferLeader) when !is_mine => (MANAGE + "BUTTON3", Transfer),
            (Position.Leader, ManageType.AssignSubLeader) when position == Position.SubLeader => (MANAGE + "BUTTON4", Dismiss),
            (Position.Leader, ManageType.AssignSubLeader) when position == Position.None => (MANAGE + "BUTTON5", Appoint),
            (Position.Leader, ManageType.RemoveFromTeam) when !is_mine => (MANAGE + "BUTTON7", Remove),
            _ => ("", null),
        };
    }

    /// <summary>Asks, sends, tells, and shows the list as it is then.</summary>
    private SelectDialog? Change(string message, string title, Action<string, Action<bool>?> request, string profile_id, string done) =>
        Confirm($"{TextTable.GetText(message)}\n{NameOf(profile_id)}", title, () => request(profile_id, is_done =>
            {
                // The list is built only when the player closes this message, from what the
                // manager holds by then. After a failure nothing is rebuilt.
                if (is_done)
                    MenuUtility.InstantiateMessageBoxOk(done, () => changeTabUpdateList(TabType.Members));
            }));

    /// <summary>
    /// Looks only among the rows on show; for an id not found, Change asks its question without a
    /// name.
    /// </summary>
    private string NameOf(string profile_id) =>
        m_select_member_list.Find(row => row.userProfile?.profileId == profile_id)?.userProfile?.name ?? "";

    /// <summary>
    /// Change returns its dialog so that the extra warning can go on it, if one was opened.
    /// </summary>
    private void Transfer(string id) =>
        Change(
            LEADER + "TEAM_MEMBER_TRANS_OF_LEADER DESCRIPTION",
            LEADER + "TEAM_MEMBER_TRANS_OF_LEADER AUTHORITY",
            m_manager.RequestTeamLeaderTransfer,
            id,
            LEADER + "TEAM_MEMBER_TRANSFER_OF_LEADER DONE"
        )
            ?.WarnOfLoss();

    private void Appoint(string id) =>
        Change(
            "TEXT_ID_TEAM_APPOINT_SUBLEADER_CONFIRM",
            "TEXT_ID_TEAM_APPOINT_SUBLEADER_TITLE",
            m_manager.RequestTeamDecideSubLeader,
            id,
            "TEXT_ID_TEAM_APPOINT_SUBLEADER_DONE"
        );

    private void Dismiss(string id) =>
        Change(
            "TEXT_ID_TEAM_DISMISS_SUBLEADER_CONFIRM",
            "TEXT_ID_TEAM_DISMISS_SUBLEADER_TITLE",
            m_manager.RequestTeamDismissalSubLeader,
            id,
            "TEXT_ID_TEAM_DISMISS_SUBLEADER_DONE"
        );

    /// <summary>
    /// The one change open to a sub-leader. ManageKey offers it only on the player's own row, so
    /// the id is the player's.
    /// </summary>
    private void Resign(string id) =>
        Change(
            "TEXT_ID_TEAM_RESIGN_SUBLEADER_CONFIRM",
            "TEXT_ID_TEAM_RESIGN_SUBLEADER_TITLE",
            m_manager.RequestTeamReturnSubLeader,
            id,
            "TEXT_ID_TEAM_RESIGN_SUBLEADER_DONE"
        );

    private void Remove(string id)
    {
        // Checked before the question, so no request to remove anyone goes out from here while
        // IsFighting holds.
        if (m_manager.IsFighting)
            MenuUtility.InstantiateMessageBoxOk(LEADER + "TEAM_MEMBER_KICK_FAILED_TEAM_BATTLE");
        else
            Change(
                LEADER + "TEAM_MEMBER_KICK_DESCRIPTION",
                LEADER + "TEAM_MEMBER_KICK_TITLE",
                m_manager.RequestTeamForceLeave,
                id,
                LEADER + "TEAM_MEMBER_KICK_DONE"
            );
    }

    /// <summary>What the rows' keys do from now on.</summary>
    public void OnClickedManageMember()
    {
        SelectDialog? dialog = MenuUtility.InstantiateMessageBox(
            MANAGE + "TITLE",
            MANAGE + "CONFIRM",
            flag_message_center: true,
            text_main: "",
            on_main: null,
            "TEXT_ID_CANCEL",
            on_sub: null
        );
        foreach (
            (string text, ManageType type) in ((string, ManageType)[])
                [
                    (LEADER + "TEAM_MEMBER_PROFILE_BUTTON_1", ManageType.TransferLeader),
                    (MANAGE + "BUTTON1", ManageType.AssignSubLeader),
                    (MANAGE + "BUTTON7", ManageType.RemoveFromTeam),
                ]
        )
        {
            var key = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Normal, text);
            // type belongs to this round of the loop, so each key keeps its own. It is set before
            // Refresh because ManageKey reads it when the rows are drawn. While a type is set,
            // OnUpdate does not look for news.
            key.OnExecuteMain.AddListener(() =>
            {
                m_manage_type = type;
                List.Refresh();
                SoundUtility.PlayMenuSE_NORMALDECIDE();
                SelectDialog.Destroy(dialog);
            });
            dialog?.AddPartsObj(ButtonLayout.Instantiate(key));
        }
        dialog?.AddPartsObj(MenuUtility.InstantiateSpacer());
    }

    // Cards: those of applicants and the invited have the answers on them.

    private void onClickedDetail(string profile_id)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Drops what the card passes and uses the profile_id of the clicked row instead.
        MenuProfileCard.CustomButtonParam Key(string text, Action<string> action) => CardKey(LEADER + text, _ => action(profile_id));
        switch (m_select_tab_type)
        {
            case TabType.Invitation:
                OpenCard(profile_manager: null, profile_id, Key("INVITED_PROFILE_BUTTON", CancelInvitation));
                break;
            case TabType.Join:
                OpenCard(
                    profile_manager: null,
                    profile_id,
                    Key("JOIN_APPROVE_PROFILE_BUTTON_2", Approve),
                    Key("JOIN_APPROVE_PROFILE_BUTTON_1", Reject)
                );
                break;
            default:
                OpenCard(profile_manager: null, profile_id, first: null);
                break;
        }
    }

    /// <summary>
    /// Sent without asking first, unlike Reject and CancelInvitation.
    /// </summary>
    private void Approve(string profile_id) => m_manager.RequestTeamJoinApproval(profile_id, is_done =>
        {
            if (is_done)
                Answered(LEADER + "JOIN_APPROVE_DONE", TabType.Join);
        });

    private void Reject(string profile_id) =>
        Confirm(LEADER + "JOIN_APPROVE_REJECT_DESCRIPTION", LEADER + "JOIN_APPROVE_REJECT_TITLE", () =>
            m_manager.RequestTeamJoinReject(profile_id, is_done =>
            {
                if (is_done)
                    Answered(LEADER + "JOIN_APPROVE_REJECT_DONE", TabType.Join);
            })
        );

    private void CancelInvitation(string profile_id) =>
        Confirm(LEADER + "INVITED_CANCEL_CONFIRM", LEADER + "INVITED_CANCEL_TITLE", () =>
            m_manager.RequestTeamInviteCancel(profile_id, is_done =>
            {
                if (is_done)
                    Answered(LEADER + "INVITED_CANCEL_DONE", TabType.Invitation);
            })
        );

    /// <summary>
    /// Runs only after a request that succeeded. The card goes first, as its answers are used up,
    /// and the tab is built again when the message is closed.
    /// </summary>
    private void Answered(string text, TabType tab)
    {
        m_image_entry_badge.SetActive(m_manager.IsNewRequestBadge);
        MenuProfileCard.RequestCloseScene();
        MenuUtility.InstantiateMessageBoxOk(text, () => changeTabUpdateList(tab));
    }

    public void OnClickedInvite()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        AskForId("");
    }

    /// <summary>
    /// Calls itself with the id just typed when nobody is found, so the player can correct it
    /// instead of starting over. OnClickedInvite begins with an empty one.
    /// </summary>
    private void AskForId(string begun) =>
        MenuNaming.OpenScene(LEADER + "INVITE_ID_SEARCH_TITLE", USER_ID_COUNT_MAX, begun, id => m_manager.RequestSearchUser(id, is_found =>
                {
                    // The answer may come after the screen has gone.
                    if (IsDestroyed)
                        return;
                    if (!is_found)
                        AskForId(id); // a digit may be wrong
                    else
                        m_manager.DrawAnotherProfileCard(id, is_invited =>
                        {
                            if (!is_invited)
                                return;
                            MenuProfileCard.RequestCloseScene();
                            changeTabUpdateList(TabType.Invitation);
                        });
                }), flag_cancel: true, add_limit_text: LEADER + "INVITE_ID_SEARCH_DESCRIPTION", is_direct_title: true, is_fixed_size: true);
}
