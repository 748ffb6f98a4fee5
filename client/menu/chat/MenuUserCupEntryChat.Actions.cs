/*
 * Gives a post its button: ActionOf picks the jump by the type of the post's JSON, and LockOf
 * names the menu button whose lock governs the same jump. Invitations are wrapped by Unlocked,
 * which on a click checks the lock, lets the footer ask its question if it has one, and only then
 * jumps. Race invitations of a station end in ShowStationRace, which hands the link to the scene
 * below and closes the chat once that has taken it.
 */
namespace Tavrin.Client.Menu;

// Where the buttons on posts lead.
public sealed partial class MenuUserCupEntryChat
{
    /// <summary>
    /// Null for a post without JSON and for a type that isn't listed. Nothing is opened here: the
    /// returned action keeps the values of the post and runs on the click.
    /// </summary>
    private Action? ActionOf(ChatPostInfo info)
    {
        if (info.Json is not { } json)
            return null;
        ChatPostBodyJson.ChatPostParam values = json.parameters;
        // A type wrapped in Unlocked needs its arm in LockOf too, or its lock is looked up as 0.
        // The time attack result opens no menu of its own and goes without.
        return json.GetJsonType() switch
        {
            ChatPostBodyJson.JsonType.inviteUserCup => Unlocked(info, () => MenuUserCupEntryTop.ChangeScene(
                    m_args.ChatType == ChatType.UgcStation
                        ? new()
                        {
                            CourseParam = new() { SceneId = SceneID.UgcStationMain, StationId = m_args.RoomID },
                        }
                        : new() { WayBack = static () => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: true) },
                    values.userCupId
                )),
            ChatPostBodyJson.JsonType.inviteFriendRace => Unlocked(info, () => MenuRaceSelectManageScene.ChangeScene(
                    manager: null,
                    MenuRaceSelectManager.RaceType.FriendMatch,
                    entry_info: null,
                    new MenuRaceSelectFriendMatchTop.CourseParam
                    {
                        SceneId = SceneID.UgcStationMain,
                        RoomCode = values.roomCode,
                        StationId = m_args.RoomID,
                    }
                )),
            ChatPostBodyJson.JsonType.inviteUgcRace => Unlocked(info, () => EnterStationRace(json)),
            ChatPostBodyJson.JsonType.timeAttackResult => () =>
                Manager.RequestTeamCourseGetRecordMachine(values.raceEntryId, MenuTeamManager.ShowMachine),
            _ => null,
        };
    }

    /// <summary>The button of the menu to which an invitation leads; 0 for none.</summary>
    private static int LockOf(ChatPostInfo info) =>
        info.Json?.GetJsonType() switch
        {
            ChatPostBodyJson.JsonType.inviteUserCup => Protocol.Definitions.Button.FOOTER_RACE_USER_CUP,
            ChatPostBodyJson.JsonType.inviteFriendRace => Protocol.Definitions.Button.FOOTER_RACE_EVERYONE,
            ChatPostBodyJson.JsonType.inviteUgcRace => Protocol.Definitions.Button.FOOTER_GREAT_PRIZE_UGC,
            _ => 0,
        };

    private Action Unlocked(ChatPostInfo info, Action go) =>
        () =>
        {
            // The lock is looked up on the click, not when the plate is filled, so a plate that
            // has stood for long still follows the present state.
            if (MenuTutorialManager.OnClickedButtonLock(LockOf(info)))
                return;
            // Without a footer or a question the jump comes at once, and this method leaves the
            // chat open.
            if (Footer.GetFacade()?.WhatToAsk is not { } ask)
            {
                go();
                return;
            }
            // The chat goes first: an answer may lead on from the screen below it.
            m_scene_object.OnFinished.AddListener(_ =>
                ask(goes =>
                {
                    // On a no the jump is dropped, but the chat has closed by then.
                    if (goes)
                        go();
                })
            );
            // Only after the listener is in place, or the end of the scene could pass without the
            // question.
            m_scene_object.CloseSelfScene();
        };

    /// <summary>It may have closed while the player read.</summary>
    private void EnterStationRace(ChatPostBodyJson invitation)
    {
        // Asked on the click. For a closed race the player may still go there with a yes; a no
        // leaves the chat as it is.
        if (invitation.IsRaceOpen)
            ShowStationRace(invitation.parameters.ugcId);
        else
            MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_UGC_CONFIRM_INVITE_TIME_ATTACK_FINISHED", yes =>
            {
                if (yes)
                    ShowStationRace(invitation.parameters.ugcId);
            });
    }

    /// <summary>The station below knows its races.</summary>
    private void ShowStationRace(long ugc_id)
    {
        // A missing scene, a scene without a link follower and a refused link all count as false,
        // and the chat then stays open.
        if (
            SceneStock
                .GetSceneObject(SceneID.UgcStationMain)
                ?.FindFacade<ILinkFollower>()
                ?.FollowLink(Footer.SceneNameType.UgcRaceInfo, (int)ugc_id, 0, 0)
            ?? false
        )
            m_scene_object.CloseSelfScene();
    }
}
