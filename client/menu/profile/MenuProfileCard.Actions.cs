/*
 * Handles the presses on the profile card. Most handlers go through Accept, which refuses them
 * while IgnoresKeys holds and otherwise plays the sound. Work that goes on after a press, such as
 * taking over a new name or checking a room key, runs as a routine kept in m_modal_menu_process.
 * Handlers that leave for a station or a cup hand the change of scene to RequestClose, so that the
 * card's changes are sent before the next screen opens.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

// The card's keys. Switches and the choice of the machine only change the card; it saves them when it closes.
public sealed partial class MenuProfileCard
{
    private const int ROOM_KEY_DIGITS = 8;

    /// <summary>
    /// Set once RequestTeamHome has succeeded, so that later presses go straight to the search.
    /// After a failure it stays null and the next press asks again.
    /// </summary>
    private MenuTeamManager? m_team_manager;

    /// <summary>False while something else runs or the card is closing.</summary>
    private bool Accept(int cue = OutGame_SE.Menu_General_Normal_Decide)
    {
        if (IgnoresKeys)
            return false;
        SoundUtility.PlayMenuSE(cue);
        return true;
    }

    public void OnButtonRecord()
    {
        if (!Accept())
            return;
        // The player's own record opens even when it isn't shared; the switch only concerns
        // others.
        if (!IsOwn && !m_shares_record)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PLOFILE_PRIVATE_BATTLE_HISTORY");
        else
            m_manager.RequestUserProfileRaceAchievement(m_profile_id, is_received =>
            {
                if (is_received)
                    ProfileBattleHistoryDialog.Instantiate(new ProfileBattleHistoryDialog.Arg(m_manager, m_profile_id));
            });
    }

    public void OnButtonRecordShare()
    {
        // Nothing is sent here. Changes compares the field with m_profile on closing, so pressing
        // twice costs no request.
        if (Accept())
            ShowSwitch(m_uiImagesRecordShare, m_shares_record = !m_shares_record);
    }

    public void OnButtonRegistFavorite()
    {
        if (Accept())
            ShowSwitch(m_uiImagesFavorite, m_is_followed = !m_is_followed);
    }

    public void OnButtonEditUserIcon()
    {
        if (!IsOwn)
            return;
        ProfileUserIconDialog.Instantiate(ShownIcon, icon_id => m_manager.RequestUserProfileUpdateUserIcon(icon_id, is_changed =>
            {
                // The answer may come when the card is already gone, and then there is nothing
                // left to update.
                if (!is_changed || this == null)
                    return;
                m_profile.UserIconID = icon_id;
                m_user_icon.SetUserIconId(icon_id);
                // Station data loaded earlier may still hold the old icon.
                UgcStationDataStockHolder.GetInstance().SetDirty();
            }));
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    public void OnButtonEditPlayerName()
    {
        if (!Accept())
            return;
        MenuUtility.OpenSceneNamingForRacer(is_renamed =>
        {
            if (is_renamed)
                m_modal_menu_process = StartRoutine(TakeNewName());
        });
    }

    private IEnumerator TakeNewName()
    {
        // The naming can report success while the user data is still being synchronised; reading
        // the name at once could bring back the old one.
        while (UserDataHolder.UserInfo.IsSynchronizing())
            yield return null;
        m_profile.Name = UserDataHolder.UserInfo.Body.name;
        ShowNamePlate();
        UgcStationDataStockHolder.GetInstance().SetDirty();
    }

    public void OnButtonCopyUserID()
    {
        if (Accept())
            MenuUtility.CopyToClipBoard(m_profile_id);
    }

    public void OnButtonCustomR1() => RunCustom(m_arg.CustomButtonR1);

    public void OnButtonCustomR2() => RunCustom(m_arg.CustomButtonR2);

    private void RunCustom(CustomButtonParam? param)
    {
        if (Accept())
            param?.ButtonAction?.Invoke(this);
    }

    public void OnButtonBack()
    {
        if (!Accept(OutGame_SE.Menu_General_Tap_Cancel))
            return;
        // An on_close replaces the usual closing, so the version with OnBack has to close the
        // card's scene itself. Null leaves that to SaveAndClose.
        RequestClose(
            m_arg.OnBack is not { } on_back
                ? null
                : () =>
                {
                    on_back();
                    m_scene_object.CloseSelfScene();
                }
        );
    }

    public void OnButtonTeamDetail()
    {
        // The pattern also binds team_id, which the search below uses. No team, or an id of 0 or
        // less, ends the press without a sound.
        if (IgnoresKeys || m_profile.Team is not { userTeamId: > 0 and int team_id })
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        if (m_team_manager is { } known)
        {
            ShowTeamDetail(known);
            return;
        }
        var manager = MenuTeamManager.GetInstance();
        manager.SceneObject = m_scene_object;
        manager.RequestTeamHome(
            is_ready =>
            {
                if (is_ready)
                    ShowTeamDetail(m_team_manager = manager);
            },
            pointcheck: false
        );

        void ShowTeamDetail(MenuTeamManager manager) => manager.RequestTeamSearchId(team_id, is_found =>
            {
                if (is_found && manager.TeamExtensionSearchId is { } found)
                    MenuTeamManager.OpenSceneTeamDetailDialogWithJoinButton(
                        manager,
                        found.team,
                        found.teamBattle,
                        on_join_requested: null,
                        on_join_cancel: null
                    );
            });
    }

    public void OnButtonOpenTrophy()
    {
        MenuTutorialManager.DestoryArrow();
        MenuProfileTrophy.OpenScene(m_manager, CurrentMachine?.name ?? "", () =>
        {
            // m_profile still holds what the card was opened with, so the new choice is fetched
            // from the player's own data before the plate is drawn again.
            m_profile.UserDisplayData = UserDataHolder.UserInfo.Body.userDisplayData;
            ShowNamePlate();
        });
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    public void OnButtonToStation()
    {
        // The lock is tested before anything else, so a locked press leaves the screens below and
        // the current station as they were.
        if (MenuTutorialManager.OnClickedButtonLock(FOOTER_GREAT_PRIZE_UGC))
            return;
        long station_id = m_profile.MyStationID;
        UgcStationDataStock stock = UgcStationDataStockHolder.GetInstance();
        if (!SceneStock.Contains(SceneID.UgcFooter) && !UgcWorldRoads.IsRankingShown)
            UgcUtility.BackSceneId = SceneID.Pitbox; // who didn't come from the stations doesn't end on their map
        CloseLoaded(SceneID.UgcStationMain, SceneID.UgcStationProfile, SceneID.ProfileFavoriteList, SceneID.UserCupEntryTop);
        // Must come before RequestClose: SaveAndClose refreshes whichever station is current, and
        // that should be the one about to open.
        stock.CurrentStationId = station_id;
        stock.SetDirty();
        RequestClose(() => UgcStationMain.ChangeScene(station_id)); // saves what was switched on the card
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    /// <summary>Screens below the card that are about to be opened anew, or would be left behind.</summary>
    private static void CloseLoaded(params SceneID[] scenes)
    {
        // OfType drops the scenes that aren't loaded. ToArray finishes the search before the first
        // scene closes, so closing can't disturb it.
        foreach (SceneObject scene in scenes.Select(SceneStock.GetSceneObject).OfType<SceneObject>().ToArray())
            scene.CloseSelfScene();
    }

    public void OnButtonEntryUserCup()
    {
        if (Accept())
            GoToUserCup();
    }

    public void OnButtonEntryRequestUserCup()
    {
        if (!Accept() || MenuTutorialManager.OnClickedButtonLock(FOOTER_RACE_USER_CUP) || m_profile.OpenedUserCup is not { } cup)
            return;
        // A tournament or a negative roomId needs no key. For other cups TryRoomKey checks the key
        // first.
        if (cup.roomId < 0 || cup.isEntryTournament)
            GoToUserCup();
        else
            AskForRoomKey(cup, "");
    }

    private void AskForRoomKey(ProfileUserCup cup, string begun) =>
        MenuNaming.OpenScene(
            "TEXT_ID_ROOM_KEY",
            ROOM_KEY_DIGITS,
            begun,
            key => m_modal_menu_process = StartRoutine(TryRoomKey(key, cup)),
            flag_number: true
        );

    private IEnumerator TryRoomKey(string key, ProfileUserCup cup)
    {
        // Text that isn't a number, such as an empty key, ends the attempt quietly. Leading
        // noughts don't matter: "00012345" gives 12345.
        if (!int.TryParse(key, out int room_id))
            yield break;
        UserCup? found = null;
        // Kept apart from found, which is null both before the answer and after an answer without
        // a cup.
        bool has_answer = false;
        m_scene_object.Send(Api.UserCupGetByRoomId, new() { roomId = room_id }, answer => (found, has_answer) = (answer?.userCup, true));
        // The naming screen must be gone as well, because AskAgain opens it anew.
        while (!has_answer || SceneStock.IsActiveScene(SceneID.Naming))
            yield return null;
        // A null found equals no id, so it falls through to the last branch. The key of another
        // cup's room gets a message before the next try; an unknown one asks again at once.
        if (found?.userCupId == cup.userCupId)
            GoToUserCup();
        else if (found is not null)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_JOIN_ROOM_KEY", AskAgain);
        else
            AskAgain();

        // A digit may be missing; the field has filled up with noughts.
        void AskAgain() => AskForRoomKey(cup, key.TrimStart('0'));
    }

    private void GoToUserCup()
    {
        int cup_id = m_profile.OpenedUserCup?.userCupId ?? 0;
        // The way back is worked out now, while the screens under the card are still loaded.
        var cups = new MenuUserCupManager { WayBack = WayBackFromCup() };
        CloseLoaded(SceneID.UserCupEntryTop);
        RequestClose(() => MenuUserCupEntryTop.ChangeScene(cups, cup_id));
    }

    /// <summary>To where the card was opened: a station, the team or home.</summary>
    private static Action? WayBackFromCup()
    {
        // Read here and not inside the lambda, so that the way back keeps this station even if
        // another becomes current.
        long station_id = UgcUtility.GetCurrentStationid();
        // The first match wins: with both TeamHome and Pitbox loaded, the way leads to the team.
        // Null if none of them is there.
        return SceneStock.Contains(SceneID.UgcStationMain) ? () => UgcStationMain.ChangeScene(station_id)
            : SceneStock.Contains(SceneID.TeamHome) ? static () => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: true)
            : SceneStock.Contains(SceneID.TeamMemberList) ? static () => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false)
            : SceneStock.Contains(SceneID.Pitbox) ? static () => PitBoxScene.ChangeScene()
            : null;
    }

    private void onButtonMachineSlotArrow(int step)
    {
        // Without machines the remainder below would divide by zero.
        if (IgnoresKeys || m_machines.Count == 0)
            return;
        // Adding the count keeps the index from going negative: with 3 machines, index 0 and step
        // -1 give (0 - 1 + 3) % 3 = 2.
        m_machine_index = (m_machine_index + step + m_machines.Count) % m_machines.Count;
        ShowMachine();
    }

    private void onButtonMachineDetail()
    {
        // The dialog comes last in the condition, so it is only created once the press is accepted
        // and there is a machine.
        if (!Accept() || CurrentMachine is not { } machine || ProfileMachineDetailDialog.Instantiate(machine) is not { } dialog)
            return;
        m_modal_menu_process = StartRoutine(WaitForDetail());

        IEnumerator WaitForDetail()
        {
            // The routine lasts as long as the dialog, which keeps m_modal_menu_process occupied
            // until then.
            while (dialog.IsAlive())
                yield return null;
        }
    }

    private void onRenamedMachineName(string name)
    {
        if (IgnoresKeys || CurrentMachine is not { } machine)
            return;
        machine.name = name;
        ShowMachine();
    }
}
