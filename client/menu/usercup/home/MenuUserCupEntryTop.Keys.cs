/*
 * Answers the keys of a cup's home: entering, closing the entries, results, chat, invitations, the
 * list of entrants and the way back. A handler that opens something first stops the polling,
 * mostly through Pause, and hands restartPolling on as what to do when that is closed. Answers
 * from the server arrive later, so several callbacks first check that the screen still exists. The
 * handlers take Cup into a local at the start and work on that one, since polling and requests can
 * change what the manager holds.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the player can do from here. Polling rests while a dialog is open: its answer could lead away from under it.
public sealed partial class MenuUserCupEntryTop
{
    private const int RACER_PLATE_RANK_LIMIT = 3;

    /// <summary>What was read in the chat is remembered this long after the cup.</summary>
    private const int CHAT_MEMORY_SECONDS = 32 * 24 * 3600;

    /// <summary>
    /// The list of entrants, kept so that Setup can hide it while another screen lies in front and
    /// show it again afterwards, and so that OnDestroyed can remove it.
    /// </summary>
    private UserCupUserListDialog? m_user_list_dialog;

    /// <summary>
    /// The first way that fits wins: no cup leads to the top of the cups, a cup of the past to the
    /// history, one the player runs or has entered to the list of running ones. A mere visitor goes
    /// back the way they came, then to the station, and to the search if neither is there.
    /// </summary>
    private void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (Cup is not { } cup)
            MenuUserCupTop.ChangeScene(m_manager);
        else if (
            m_manager.UserCupListHistory?.Exists(past => past.userCupId == cup.userCupId) == true
            || (cup.IsFinished() && (cup.isEntryTournament || cup.isOwner)) // it has left the list of those that run
        )
            MenuUserCupHistoryRaceList.ChangeScene(m_manager);
        else if (cup.isEntryTournament || cup.isOwner)
            MenuUserCupEntryRaceList.ChangeScene(m_manager);
        else if (m_manager.WayBack is { } way_back)
            way_back();
        else if (!m_manager.ReturnToStation())
            MenuUserCupSearchTop.ChangeScene(m_manager);
    }

    /// <summary>The cup, for a key that opens something over the screen.</summary>
    private UserCup? Pause()
    {
        // Whoever pauses has to see to it that restartPolling is called when its dialog closes, or
        // the home stops keeping itself current until it comes to the front again.
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        stopPolling();
        return Cup;
    }

    /// <summary>
    /// Who is in the cup or owns it goes straight on to the choice of a machine. Others are checked
    /// twice: first whether they hold the fee, which needs no request (300 held against a fee of
    /// 500 ends in the message of what is lacking), then against a newly requested entry list,
    /// whether a place is left. Each refusal restarts the polling.
    /// </summary>
    public void OnClickedButtonEntry()
    {
        if (Cup is not { } cup)
            return;
        stopPolling();
        if (cup.isEntryTournament || cup.isOwner)
            ChooseMachine();
        else if (cup.entryFee is { } fee && MenuUtility.GetConsumeItemCount(fee.itemId) < fee.quantity)
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText("TEXT_ID_ENTRY_HOME_LACK_OF_MONEY", MenuUtility.GetTextLack(fee.itemId, fee.quantity)),
                restartPolling,
                "TEXT_ID_USER_CUP",
                flag_error_se: true
            );
        else
            m_manager.RequestUserCupEntryList(is_known =>
            {
                // The answer may come after the screen has been destroyed.
                if (this == null)
                    return;
                if (!is_known)
                    restartPolling();
                else if (m_manager.HasNoPlaceLeft) // a chat or a racer's card has led here
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROE_MESSAGE_TEXT_5", restartPolling, flag_error_se: true);
                else
                    ChooseMachine();
            });
    }

    private void ChooseMachine()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        m_manager.ChangeSceneMachineSelect();
    }

    /// <summary>Also of the name below the key, which doesn't turn grey with it; so are the two invitations.</summary>
    public void OnClickedButtonResult()
    {
        if (!m_obj_result_button.IsInteractable)
            return;
        Pause();
        MenuUserCupEntryRaceResult.ChangeScene(m_manager, 0);
    }

    /// <summary>
    /// Shows the player's own race of a past round. Without an answer the home just carries on; a
    /// race with more than one entrant leads to its introduction; a round run alone has no rival to
    /// show and gets only the message.
    /// </summary>
    private void WatchOwnRace(UserCup cup, int round)
    {
        stopPolling();
        m_manager.RequestOwnRace(round, race =>
        {
            if (this == null)
                return;
            if (race is null)
                restartPolling();
            else if (race.EntryNum > 1)
                MenuUserCupRaceIntroduction.ChangeScene(m_manager, race.RaceResult, cup.name, round);
            else
                openSeedConfirmDialog(round, restartPolling);
        });
    }

    public void OnClickedButtonCloseEntry()
    {
        if (Pause() is not { } cup)
            return;
        // Whole minutes from the close of entries to the start, for the question's text: with 600
        // seconds between them it says 10. Without a round ahead it says 0.
        uint minutes = cup.GetNextUserCupSchedule() is { } next ? (next.startAt - next.entryLimitAt) / 60 : 0;
        // AcceptingOwner means that the host may still enter and hasn't, so closing now leaves the
        // host out of their own cup. That gets another question and a warning on the box.
        bool shuts_out_host = GetEntryButtonType(cup) == EntryButtonType.AcceptingOwner;
        string question = shuts_out_host ? "TEXT_ID_UI_CUP_START_WITHOUT_HOST" : "TEXT_ID_ENTRY_HOME_ENTRY_DEADLINE";
        SelectDialog? box = MenuUtility.InstantiateMessageBoxYesNo(TextTable.GetText(question, minutes), yes =>
        {
            // The result of the request isn't looked at: the polling that follows brings the cup's
            // new state either way.
            if (yes)
                m_manager.RequestRaceUserCupForceStart(cup.userCupId, _ => restartPolling());
            else
                restartPolling();
        });
        if (shuts_out_host)
            box?.WarnOfLoss();
    }

    public void OnClickedButtonChat()
    {
        if (Pause() is not { } cup)
            return;
        // The talk of a cup with a key stays hidden here, so there is only a message. Otherwise
        // the chat gets the time until which its read marks are kept: the cup's end plus 32 * 24 *
        // 3600 = 2764800 seconds, added as long so that the sum can't overflow.
        if (HidesItsTalk(cup))
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_CUP_CHAT_INSIDE", restartPolling);
        else
            MenuUserCupEntryChat.OpenScene(
                m_scene_object,
                m_chat_manager,
                ChatType.UserCup,
                cup.userCupId,
                cup.name,
                cup.ownerProfileId,
                updateChatMemberList,
                (long)cup.endAt + CHAT_MEMORY_SECONDS
            );
    }

    /// <summary>
    /// Gives the chat its members, from the list in hand where that will do. Unless a new one is
    /// forced, it will do as long as its length equals the cup's entryCount; a list that is null
    /// counts as different and is requested. Without a cup the answer is null for both.
    /// </summary>
    private void updateChatMemberList(bool forced_request, Action<List<ChatMemberInfo>?, string?> on_received)
    {
        if (Cup is not { } cup)
            on_received(null, null);
        else if (forced_request || m_manager.UserCupEnterHomeEntryList?.Count != cup.entryCount)
            m_manager.RequestUserCupEntryUserList(cup.userCupId, Tell);
        else
            Tell();

        void Tell() => on_received(GetChatMemberList(cup, m_manager.UserCupEnterHomeEntryList), cup.ownerProfileId);
    }

    /// <summary>Everybody else: the host, then who has entered. None = it isn't known.</summary>
    internal static List<ChatMemberInfo>? GetChatMemberList(UserCup cup, List<UserCupEntry>? entries)
    {
        if (entries is null)
            return null;
        // The host is taken out of the entries because they are put first by themselves, whether
        // they race or not. For a guest, entries of host, guest and A give host and A; for the
        // host the same entries give guest and A.
        IEnumerable<ChatMemberInfo> entrants = entries
            .Where(entry => !entry.isMine && entry.profileId != cup.ownerProfileId)
            .Select(static entry => new ChatMemberInfo(entry.profileId, entry.userName));
        return cup.isOwner ? [.. entrants] : [new ChatMemberInfo(cup.ownerProfileId, cup.ownerName), .. entrants];
    }

    public void OnClickedButtonRaceInfo()
    {
        if (Pause() is { } cup)
            MenuUserCupManager.OpenUserCupRaceInfoDialog(cup, create_action: null, restartPolling);
    }

    public void OnClickedButtonHelp() => OpenPage(URLList.Destination.HowToEditCup);

    /// <summary>
    /// Reads what setupView last set on the keys, so the rule for inviting stands in one place
    /// only.
    /// </summary>
    private bool TakesFriends => Array.TrueForAll(m_invite_keys, static key => key.IsInteractable);

    public void OnClickedButtonInviteFriend()
    {
        // TakesFriends has to come first: Pause would play the sound and stop the polling for a
        // key that is grey.
        if (TakesFriends && Pause() is { } cup)
            MenuRaceSelectSNSButton.OpenInvitation(
                () => SNSBridge.GenerateInvitationUserCupTextLine(cup.roomId, cup.ownerProfileId),
                restartPolling
            );
    }

    public void OnClickedButtonInviteTeam()
    {
        if (!TakesFriends || Pause() is not { } cup)
            return;
        // The user's record is brought up to date first, because myTeamId is read from it right
        // after; below 1 means no team.
        MenuUtility.WaitSynchronizeUserInfo(m_scene_object, flag_set_dirty: false, () =>
        {
            if (this == null)
                return;
            if (UserDataHolder.UserInfo.Body.myTeamId < 1)
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_TEAM_NONE", restartPolling);
            else
                AskToInviteTeam(cup);
        });
    }

    private void AskToInviteTeam(UserCup cup) => MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_ENTRY_HOME_TEAM_INVITATION_TEXT", yes =>
        {
            // All three ends, a no, a sent invitation and a failed one, lead to restartPolling.
            if (!yes)
                restartPolling();
            else
                m_manager.RequestUserCupInviteTeam(cup.userCupId, is_sent =>
                {
                    if (is_sent)
                        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ENTRY_HOME_TEAM_INVITATION_SUCCESS", restartPolling);
                    else
                        restartPolling();
                });
        });

    // The entrants

    public void OnClickedButtonEntryInfo()
    {
        if (Pause() is not { } cup)
            return;
        // The list is requested anew at each opening. OrderBy is stable, so ranks 2, 0, 1, 0 come
        // out as 1, 2, 0, 0, with the two zeros in the order they had.
        m_manager.RequestUserCupEntryUserList(cup.userCupId, () =>
        {
            if (this == null)
                return;
            // Who has no points yet has no rank, and stays in the order in which they came.
            if (
                m_manager.UserCupEnterHomeEntryList?.OrderBy(static entrant => entrant.rank < 1 ? int.MaxValue : entrant.rank).ToList() is
                { } entrants
            )
                m_user_list_dialog = UserCupUserListDialog.Instantiate(
                    new UserCupUserListDialog.Arg
                    {
                        Title = cup.name,
                        Period = MenuUserCupManager.GetPeriodDateTimeText(cup.startAt, cup.endAt, MenuUserCupManager.DateTimeTextType.Long),
                        UserNum = entrants.Count,
                        ReturnRacerParameter = (index, _) => returnUserListParams(cup, entrants.ElementAtOrDefault(index)),
                        FirstSeen = cup.round > 0 ? entrants.FindIndex(static entrant => entrant.isMine) : -1, // the home tells the final place
                        OnFinished = restartPolling,
                    }
                );
            // No list was known or the dialog couldn't be made. Then OnFinished won't come, so the
            // polling has to restart here.
            if (m_user_list_dialog == null)
                restartPolling();
        });
    }

    /// <summary>
    /// Null for an index past the last entrant. An entrant without a profile id gets no detail key,
    /// as there is no card to open for them.
    /// </summary>
    private UserCupRacerPlate.SetupParams? returnUserListParams(UserCup cup, UserCupEntry? entrant) =>
        entrant is null
            ? null
            : new()
            {
                Data = entrant,
                IsRankDisp = cup.round < 1,
                RankLimit = RACER_PLATE_RANK_LIMIT,
                ResultType = UserCupRacerPlate.ResultType.Point,
                OnDetail = entrant.profileId.Length == 0 ? null : _ => onClickUserList_Detail(entrant),
            };

    private void onClickUserList_Detail(UserCupEntry entrant)
    {
        const string PROFILE = "TEXT_ID_OPTION_TOP_PROFILE",
            COMPARISON = "TEXT_ID_MACHINE_COMPARISON";
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        List<string> choices = entrant.isMine ? [COMPARISON] : [PROFILE, COMPARISON];
        MenuUtility.InstantiateSelectTextList(
            "TEXT_ID_DETAIL",
            choices,
            index =>
            {
                SoundUtility.PlayMenuSE_NORMALDECIDE();
                // Compared by text and not by number, since the player's own entry has no profile
                // choice: index 0 is the comparison there, but the profile for everybody else.
                if (choices[index] == COMPARISON)
                    MenuUtility.InstantiateRaceMachineDetail(MenuUtility.CreateMachineSetting(entrant.machine), on_finished: null);
                else
                    m_team_manager.DrawAnotherProfileCard(entrant.profileId, use_profile_is_team_leader: true);
            },
            text_main: "",
            on_main: null,
            "TEXT_ID_CANCEL"
        );
    }
}
