/*
 * Puts up the dialogs that several team screens share: confirmations, player cards, team emblems,
 * the team's details and its member list. Inviting, joining, withdrawing and leaving go through
 * Confirm; a yes sends the matching request of this manager, and its answer picks the message box
 * and the moment at which the caller's callback runs. The team details get at most one key, chosen
 * by the scene that asks and by the player's standing. Local functions behind that key record the
 * outcome in captured variables, which the callback given to MenuTeamDetails.OpenScene reads to
 * choose the next scene.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What several of the team's screens offer alike: about the team, inviting, joining and leaving.
public sealed partial class MenuTeamManager
{
    /// <summary>
    /// A no runs nothing, so callers that wait for on_yes are not told of a refusal. The box is
    /// returned, possibly null, so that a caller can still add parts to it, as Leave does.
    /// </summary>
    public static SelectDialog? Confirm(string message, string title, Action on_yes) =>
        MenuUtility.InstantiateMessageBoxYesNo(
            message,
            yes =>
            {
                if (yes)
                    on_yes();
            },
            title
        );

    /// <summary>
    /// The callback has three outcomes: a no in the question never reaches it, a failed request
    /// gives false at once, and a success gives true when the message box calls back, not when the
    /// answer arrives.
    /// </summary>
    public void OpenInviteRequestDialog(string profile_id, int my_team_id, Action<bool>? callback) =>
        Confirm("TEXT_ID_TEAM_LEADER_HOME_INVITE_CONFIRM_DESCRIPTION", "TEXT_ID_TEAM_LEADER_HOME_INVITE_CONFIRM_TITLE", () =>
            RequestTeamInviteRequest(profile_id, my_team_id, is_invited =>
            {
                if (is_invited)
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_LEADER_HOME_INVITE_DONE", () => callback.SafeInvoke(true));
                else
                    callback.SafeInvoke(false);
            })
        );

    /// <summary>Another player's card; a leader can invite from it.</summary>
    public void DrawAnotherProfileCard(
        string search_profile_id,
        Action<bool>? invite_callback = null,
        MenuProfileManager? profile_manager = null,
        bool use_profile_is_team_leader = false,
        bool flag_invisible_machine_detail_button = false
    )
    {
        // The flag chooses which test of leadership counts. By default the player's position must
        // be exactly Leader, so a sub-leader gets the plain card without the invitation key.
        bool may_invite = use_profile_is_team_leader ? ProfileIsTeamLeader : GetMyTeamPosition() == Position.Leader;
        if (!may_invite)
        {
            MenuProfileCard.OpenSceneAnotherProfile(
                profile_manager,
                search_profile_id,
                invisible_user_cup_entry_button: false,
                add_header_scene: true,
                flag_invisible_machine_detail_button
            );
            return;
        }
        // The team id is looked up when the key is pressed, not when the card opens, so it follows
        // a TeamInfo that has changed meanwhile. Without TeamInfo, the id in the user data stands
        // in.
        OpenCard(
            profile_manager,
            search_profile_id,
            CardKey(
                "TEXT_ID_TEAM_LEADER_HOME_INVITE_PROFILE_BUTTON",
                _ =>
                    OpenInviteRequestDialog(
                        search_profile_id,
                        TeamInfo?.userTeamId ?? UserDataHolder.UserInfo.Body.myTeamId,
                        invite_callback
                    ),
                is_invitation: true
            )
        );
    }

    internal static MenuProfileCard.CustomButtonParam CardKey(string text, Action<MenuProfileCard> action, bool is_invitation = false) =>
        new(text, action, MenuProfileCard.eCustomButtonType.CM_Btn0, MenuProfileCard.eCustomButtonSize.Normal, is_invitation);

    /// <summary>A player's card with up to two keys of the team's.</summary>
    internal static void OpenCard(
        MenuProfileManager? profile_manager,
        string profile_id,
        MenuProfileCard.CustomButtonParam? first,
        MenuProfileCard.CustomButtonParam? second = null
    ) =>
        MenuProfileCard.OpenSceneProfile(
            profile_manager,
            profile_id,
            new MenuProfileCard.Arg(
                MenuProfileCard.eCardType.AnotherProfile,
                InvisibleUserCupEntryButton: false,
                first,
                second,
                MenuProfileCard.eCustomButtonAlignment.Default,
                AddHeaderScene: true
            )
        );

    /// <summary>Puts a team's emblem on an image, or changes the one that stands there.</summary>
    public static TeamEmblemPlate? InstantiateTeamEmblem(
        Image? image,
        string? emblem,
        string? short_name,
        TeamEmblemPlate.EmblemSize emblem_size
    )
    {
        // An image that no longer lives gives null, so a caller may come here after its screen has
        // gone.
        if (!image.IsAlive())
            return null;
        // The first child of the image is taken for the plate. An image used here must therefore
        // keep other children out of that place: with a different first child no plate is found,
        // and another one is instantiated at the next call with an emblem.
        TeamEmblemPlate? plate = image.Transform.ChildCount > 0 ? image.Transform.GetChild(0).GetComponent<TeamEmblemPlate>() : null;
        // Without an emblem the plate is hidden rather than destroyed, and it is returned for
        // later use. The result is null when the image never had one.
        if (string.IsNullOrEmpty(emblem))
        {
            plate.OrNull()?.GameObject.SetActive(false);
            return plate;
        }
        if (!plate.IsAlive())
            return TeamEmblemPlate.Instantiate(new TeamEmblemPlate.Arg(emblem, short_name ?? "", emblem_size, image.RectTransform));
        // A plate hidden by an earlier call without an emblem must be switched on again, or the
        // changed emblem would stay unseen.
        plate.GameObject.SetActive(true);
        plate.Change(emblem, short_name ?? "");
        return plate;
    }

    /// <summary>The ways to all that there is to know of the team.</summary>
    public static void InstantiateTeamInfoDialog(MenuTeamManager? manager, SceneID back_scene_id, Action<int>? on_leave_team)
    {
        if (manager is null)
            return;
        // From the team's own screens the team is the player's by definition. The battle's team
        // screen may show either side, so there the ids decide: with own id 7, a viewed team 7
        // counts as own, while a missing one counts as 0 and does not.
        bool is_own = back_scene_id is SceneID.TeamTop or SceneID.TeamHome;
        if (back_scene_id == SceneID.TeamBattleTeamInfo && manager.TeamInfo is { } own)
            is_own |= (manager.TeamBattleTeamInfo?.userTeamId ?? 0) == own.userTeamId;
        var arg = new MenuTeamInfoDialog.Arg(manager.IsNewRequestBadge, is_own, is_own, parent: null);
        arg.OnDetail.AddListener(() => OpenSceneTeamDetailDialog(manager, back_scene_id, on_leave_team));
        arg.OnMemberList.AddListener(() => ChangeSceneMemberList(manager, back_scene_id));
        arg.OnBattleHistory.AddListener(() =>
        {
            // A player without a team has no history to ask for, so the key does nothing.
            if (manager.TeamInfo is null)
                return;
            manager.RequestTeamBattleHistory(history =>
            {
                // Three cases: a null history means the request brought nothing and stays silent
                // here; a missing total, or one with entryCount 0, gives the message; a positive
                // count opens the dialog. The pattern with "not" covers both the missing total and
                // the zero.
                if (history is { totalHistory: not { entryCount: > 0 } })
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_NO_PAST_BATTLES");
                else if (history is not null)
                    ProfileBattleHistoryDialog.Instantiate(
                        new ProfileBattleHistoryDialog.Arg(
                            history,
                            manager.TeamBattleTop?.periodNo ?? 0,
                            manager.TeamBattleTop?.roundNo ?? 0
                        )
                    );
            });
        });
        arg.OnRentalBody.AddListener(() => MenuTeamRentalBody.ChangeScene(new(manager) { BackScene = back_scene_id }, manager));
        MenuTeamInfoDialog.Instantiate(arg);
    }

    /// <summary>The player's own team with the key to leave or edit it, or the team that a screen looks at.</summary>
    public static SceneRequest? OpenSceneTeamDetailDialog(MenuTeamManager? manager, SceneID back_scene_id, Action<int>? on_leave_team)
    {
        if (manager is null)
            return null;
        // Both variables are captured by the local functions and by the closing callback, so they
        // belong to this one opening of the details. The scene asking picks the team and key: on
        // the own screens Position.None and SubLeader may leave, other positions edit, and teams
        // seen from a card or a battle get no key. An unlisted scene yields null and opens
        // nothing.
        bool has_left = false,
            wants_to_edit = false;
        (TeamExtension? shown, MenuTeamDetails.ButtonArg? button) = back_scene_id switch
        {
            SceneID.TeamTop or SceneID.TeamHome => (
                manager.TeamExtension,
                manager.GetMyTeamPosition() is Position.None or Position.SubLeader
                    ? new MenuTeamDetails.ButtonArg("TEXT_ID_TEAM_COMMON_DETAILS_BUTTON_QUIT", Leave)
                    : new MenuTeamDetails.ButtonArg("TEXT_ID_TEAM_LEADER_HOME_BUTTON_1", Edit)
            ),
            SceneID.ProfileCard => (manager.TeamExtensionSearchId, null),
            SceneID.TeamBattleTeamInfo => (manager.TeamBattleTeamExtension, null),
            _ => (null, null),
        };
        return shown is null ? null : MenuTeamDetails.OpenScene(manager, shown.team, shown.teamBattle, button, button_left: null, () =>
            {
                // After leaving, the way goes to the team's top screen, unless the player came
                // from there already. Leaving and editing cannot both be set, since one opening
                // offers just one of the two keys.
                if (has_left && back_scene_id != SceneID.TeamTop)
                    MenuTeamTop.ChangeScene(manager, flag_auto_home: false);
                else if (wants_to_edit)
                    MenuTeamCreate.ChangeScene(manager, back_scene_id);
            });

        void Edit(Team team, Action close)
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            // Must be set before close(), because the callback of the details reads it to decide
            // whether the editing screen follows.
            wants_to_edit = true;
            close();
        }

        void Leave(Team team, Action close)
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            SelectDialog? box = Confirm("TEXT_ID_TEAM_MEMBER_HOME_QUIT_DESCRIPTION", "TEXT_ID_TEAM_MEMBER_HOME_QUIT_TITLE", () =>
                manager.RequestTeamLeave(team.userTeamId, (is_done, code) =>
                {
                    // Success shows a message first and runs Gone from its callback. The code for
                    // having no team means that the player is out already, so Gone runs without a
                    // message. After other errors he is still treated as a member: the caller gets
                    // the code, and the details close just for the error about his position, which
                    // the key was chosen by.
                    if (is_done)
                        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_MEMBER_HOME_QUIT_DONE", Gone)?.LeadOn();
                    else if (code == ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM)
                        Gone();
                    else
                    {
                        if (code == ErrorCode.GAME_TEAM_POSITION_IS_NOT_MEMBER)
                            close();
                        on_leave_team.SafeInvoke(code);
                    }

                    void Gone()
                    {
                        // Set before the details are closed, for the same reason as in Edit: the
                        // callback would otherwise not know that the player has left.
                        has_left = true;
                        SceneStock.GetSceneObject(SceneID.TeamDetails)?.CloseBehindPicture();
                        on_leave_team.SafeInvoke(code);
                    }
                })
            );
            box?.LeadOn();
            // The warning about founding a team again appears when the restriction is at least one
            // day; null or 0 adds nothing. Line breaks are taken out of the text so that it runs
            // on as one paragraph.
            if (manager.GetCreateTeamRestrictionDay() is > 0 and int days)
                box?.AddPartsObj(
                    TextLayout.Instantiate(
                        new TextLayout.Arg(TextTable.GetText("TEXT_ID_TEAM_NOT_JOIN_HOME_CREATE_TEAM_RESTRICTION", days).Replace("\n", ""))
                    )
                );
        }
    }

    /// <summary>Another team. Who has none can join it or ask to, or take that back.</summary>
    public static SceneRequest? OpenSceneTeamDetailDialogWithJoinButton(
        MenuTeamManager? manager,
        Team? team,
        TeamBattle? team_battle,
        Action<bool, int>? on_join_requested,
        Action<bool, int>? on_join_cancel
    )
    {
        if (manager is null || team is null)
            return null;
        // One that takes everybody is joined at once.
        (string key, string title, string question) =
            team.status == (int)Receptionist.Open
                ? ("TEXT_ID_UI_JOIN", "TEXT_ID_UI_JOIN", "TEXT_ID_UI_JOIN_TEAM")
                : (
                    "TEXT_ID_TEAM_COMMON_TEAM_PANEL_JOIN_APPLY",
                    "TEXT_ID_TEAM_NOT_JOIN_HOME_SEARCH_TEAM_APPLY_4_JOIN_TITLE",
                    "TEXT_ID_TEAM_NOT_JOIN_HOME_SEARCH_TEAM_APPLY_4_JOIN_DESCRIPTION"
                );
        // Members get no key. A team found in JoinRequestTeamList gets the key to withdraw; a list
        // that is still null counts as no request, so the key to join appears.
        MenuTeamDetails.ButtonArg? button =
            manager.IsTeamJoin() ? null
            : manager.JoinRequestTeamList?.Exists(asked => asked.userTeamId == team.userTeamId) == true
                ? new("TEXT_ID_TEAM_COMMON_TEAM_PANEL_JOIN_APPLY_CANCEL", Withdraw)
            : new(key, Join, Protocol.Definitions.Button.HOME_TEAM); // racers' cards lead here before teams are open
        return MenuTeamDetails.OpenScene(manager, team, team_battle, button);

        void Join(Team shown, Action close)
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            Confirm($"{TextTable.GetText(question)}\n{shown.name}", title, () =>
                manager.RequestTeamJoinRequest(new TeamExtension { team = shown, teamBattle = team_battle }, (is_done, value) =>
                {
                    // The value means two things: on success how the team takes people in, on
                    // failure an error code. The details close when the request went through or
                    // the team cannot take the player at all. They stay open after a rejection or
                    // another error, such as the -1 for a busy connection.
                    bool is_over = is_done
                        ? value is (int)Receptionist.Open or (int)Receptionist.Manual
                        : value
                            is ErrorCode.GAME_TEAM_DOES_NOT_EXIST
                                or ErrorCode.GAME_TEAM_MEMBER_UPPER_LIMIT
                                or ErrorCode.GAME_TEAM_DOES_NOT_ACCEPT_THE_APPLICATION;
                    if (is_over)
                        close();
                    if (!is_done)
                    {
                        // The caller hears of the failure before LeaveWork, which for codes about
                        // positions or membership may change the scene and take the caller's
                        // screen away.
                        on_join_requested.SafeInvoke(false, value);
                        LeaveWork(value);
                    }
                    else
                        MenuUtility.InstantiateMessageBoxOk(
                            "TEXT_ID_TEAM_NOT_JOIN_HOME_SEARCH_TEAM_"
                                + value switch
                                {
                                    (int)Receptionist.Manual => "APPLY_4_JOIN_DONE",
                                    (int)Receptionist.Open => "AUTO_APPROVED",
                                    _ => "APPLY_4_JOIN_REJECTED",
                                },
                            () => on_join_requested.SafeInvoke(true, value)
                        );
                })
            );
        }

        void Withdraw(Team shown, Action close)
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            Confirm(
                "TEXT_ID_TEAM_NOT_JOIN_HOME_APPLY_4_JOIN_CANCEL_DESCRIPTION",
                "TEXT_ID_TEAM_NOT_JOIN_HOME_APPLY_4_JOIN_CANCEL_TITLE",
                () => manager.RequestTeamJoinCancel(shown.userTeamId, (is_done, code) =>
                    {
                        // Closes on failure too. The key was chosen when the details opened, and
                        // the next opening chooses it anew from JoinRequestTeamList.
                        close();
                        if (is_done)
                            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_NOT_JOIN_HOME_APPLY_4_JOIN_CANCEL_DONE", () =>
                                on_join_cancel.SafeInvoke(true, code)
                            );
                        else
                            on_join_cancel.SafeInvoke(false, code);
                    })
            );
        }
    }

    /// <summary>The own team's members, or those of the team that is looked at in a battle.</summary>
    public static SceneRequest? ChangeSceneMemberList(MenuTeamManager? manager, SceneID back_scene_id)
    {
        // The own list is opened without naming a team, and the manager may be null there. The
        // battle's list needs the manager for the team it looks at; other scenes have no member
        // list and get null.
        if (back_scene_id is SceneID.TeamTop or SceneID.TeamHome)
            return MenuTeamMemberList.ChangeScene(manager, filter: null, sort: null, back_scene_id, 1);
        return back_scene_id == SceneID.TeamBattleTeamInfo && manager is not null
            ? MenuTeamMemberList.ChangeScene(manager, filter: null, sort: null, back_scene_id, 1, manager.TeamBattleTeamInfo)
            : null;
    }
}
