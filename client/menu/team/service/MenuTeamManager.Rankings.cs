/*
 * Opens the ranking list of the team's course or of a battle's race and, from a row, offers the
 * racer's profile card or his machine. The list gets its rows by index from returnUserListParams,
 * which brings both kinds of ranking into one form. A row's detail leads through
 * InstantiateTeamCourseRankingDetailDialog to OpenRacerDetail, which the battle ranking shares.
 * The open list is held in one field, so that it is not opened twice and can be hidden behind a
 * card and shown again. OpenTeamTimeDialog stands apart from this and lets a member choose between
 * two times.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Rankings of the team's course and of battles, and what can be seen of a racer in them.
public sealed partial class MenuTeamManager : ITeamRanking
{
    /// <summary>
    /// Set from opening until OnFinished, also while the list is hidden behind a card.
    /// </summary>
    private UserCupUserListDialog? m_team_course_ranking_list_dialog;

    /// <summary>Of the team's course, or of the race in a battle that was just run.</summary>
    /// <param name="new_rank">Above 0: the player's row climbs from the old rank.</param>
    public void OpenTeamCourseRankingList(string title, Action? on_finished, int new_rank, int old_rank, bool is_team_emblem)
    {
        // While a list is held a second call changes nothing, and its on_finished is not run.
        if (m_team_course_ranking_list_dialog != null)
            return;
        // is_team_emblem picks the battle's race over the team's course, for the row count as well
        // as for the list handed over. A ranking that was not fetched counts 0 rows.
        m_team_course_ranking_list_dialog = UserCupUserListDialog.Instantiate(
            new UserCupUserListDialog.Arg
            {
                Title = title,
                UserNum = (is_team_emblem ? TeamBattleHijackRaceResultRankingList?.Count : TeamCourseRankingList?.Count) ?? 0,
                ReturnRacerParameter = returnUserListParams,
                NewRank = new_rank,
                OldRank = old_rank,
                OnFinished = () =>
                {
                    // Cleared before on_finished runs, so that the callback can open a new list
                    // straight away; the guard above would otherwise refuse it.
                    m_team_course_ranking_list_dialog = null;
                    on_finished.SafeInvoke();
                },
                IsHeaderHide = true,
                NoItemText = TextTable.GetText("TEXT_ID_TEAM_TEAM_COURSE_NO_RECORD"),
                TeamBattlehijackRaceResultRankingList = is_team_emblem ? TeamBattleHijackRaceResultRankingList : null,
            }
        );
    }

    /// <summary>Shows the ranking again that stood behind a racer's card.</summary>
    public void ActiveTeamCourseRankingListDialog() => m_team_course_ranking_list_dialog.OrNull()?.GameObject.SetActive(true);

    /// <summary>It would lie over the racer's card, and stands until that comes.</summary>
    private void HideRankingBehindCard()
    {
        // With no screen in front there is nothing to wait for, and the ranking stays visible.
        if (SceneStock.GetActiveSceneObject() is not { } front)
            return;
        // Waits until the front screen goes to the back, so the ranking does not vanish before the
        // card has covered the screen.
        front.OnBack.AddListener(Hide);

        void Hide()
        {
            // The listener takes itself off, so it works once; left on, it would hide the ranking
            // again each time this screen goes to the back.
            front.OnBack.RemoveListener(Hide);
            // The list may have been closed while waiting. It is just switched off here, so
            // ActiveTeamCourseRankingListDialog can bring it back as it was.
            m_team_course_ranking_list_dialog.OrNull()?.GameObject.SetActive(false);
        }
    }

    /// <summary>
    /// Builds the row at list_index, counted from 0. A missing ranking or an index past its end
    /// gives null: with 5 rows, index 5 is already outside.
    /// </summary>
    private UserCupRacerPlate.SetupParams? returnUserListParams(int list_index, bool is_team_battle)
    {
        TeamRanking? row;
        int team_id;
        if (is_team_battle)
        {
            // The battle's line is copied into a TeamRanking so that one piece of code below
            // serves both kinds. It sets no raceEntryId and no classLevel; the battle's machine is
            // fetched by round and profile and does not need the entry id.
            TeamBattleHijackRaceResultRanking? line = TeamBattleHijackRaceResultRankingList?.ElementAtOrDefault(list_index);
            row = line is null
                ? null
                : new TeamRanking
                {
                    rank = line.rank,
                    userName = line.userName,
                    profileId = line.profileId,
                    machineName = line.machineName,
                    bestTime = line.bestTime,
                    isMine = line.isMine,
                    userDisplayData = line.userDisplayData,
                };
            // A battle mixes teams, so the id comes from the line itself; it decides later whether
            // the machine may be seen.
            team_id = line?.userTeamId ?? 0;
        }
        else
        {
            row = TeamCourseRankingList?.ElementAtOrDefault(list_index);
            // The course ranking belongs to the loaded team, so its id holds for each row.
            team_id = TeamInfo?.userTeamId ?? 0;
        }
        return row is null
            ? null
            : new UserCupRacerPlate.SetupParams
            {
                Data = Entry(
                    row.userName,
                    row.profileId,
                    row.machineName,
                    row.rank,
                    row.bestTime,
                    row.userDisplayData,
                    row.isMine,
                    row.classLevel
                ),
                IsRankDisp = true,
                RankLimit = RACER_PLATE_RANK_LIMIT,
                ResultType = UserCupRacerPlate.ResultType.Time,
                OnDetail = _ =>
                {
                    InstantiateTeamCourseRankingDetailDialog(
                        this,
                        row.raceEntryId,
                        row.profileId,
                        team_id,
                        choice =>
                        {
                            // The profile card is what the ranking would lie over; for a machine
                            // comparison the list stays as it is.
                            if (choice == RacerDetailType.Profile)
                                HideRankingBehindCard();
                        },
                        is_team_battle
                    );
                    SoundUtility.PlayMenuSE_NORMALDECIDE();
                },
            };
    }

    /// <summary>A racer with a time, as rows show them.</summary>
    private static UserCupEntry Entry(
        string name,
        string profile_id,
        string machine_name,
        int rank,
        int time,
        UserDisplayData? shown,
        bool is_mine = false,
        ClassLevel? class_level = null
    ) =>
        new()
        {
            userName = name,
            profileId = profile_id,
            rank = rank,
            winningPoint = time,
            isMine = is_mine,
            machine = new Machine
            {
                name = machine_name,
                userDisplayData = shown,
                classLevel = class_level,
            },
        };

    /// <summary>What can be seen of a time: who drove, and what. Other teams keep their machines to themselves.</summary>
    public static void InstantiateTeamCourseRankingDetailDialog(
        MenuTeamManager? manager,
        long race_entry_id,
        string profile_id,
        int team_id,
        Action<RacerDetailType>? on_selected_detail,
        bool is_team_battle
    )
    {
        if (manager is null)
            return;
        // Machines of the course ranking can be compared in each case, those of a battle when the
        // racer's team is the player's own: with OwnTeamId 7, a battle row of team 7 offers it and
        // one of team 8 does not.
        OpenRacerDetail(manager, profile_id, !is_team_battle || team_id == OwnTeamId, on_selected_detail, () =>
        {
            // A battle's machine is found by round and profile, a course record's by its race
            // entry. While TeamBattleTop is not loaded the round is sent as 0.
            if (is_team_battle)
                manager.ShowTeamBattleMachine(manager.TeamBattleTop?.roundId ?? 0, profile_id);
            else
                manager.RequestTeamCourseRecordMachine(race_entry_id, (_, machine) => ShowMachine(machine));
        });
    }

    /// <summary>
    /// For callers that know the round: round_id is used as given instead of the one in
    /// TeamBattleTop, so it also serves rounds other than that one.
    /// </summary>
    public static void InstantiateTeamBattleRankingDetailDialog(
        MenuTeamManager? manager,
        int round_id,
        string profile_id,
        int team_id,
        Action<RacerDetailType>? on_selected_detail
    )
    {
        if (manager is not null)
            OpenRacerDetail(manager, profile_id, team_id == OwnTeamId, on_selected_detail, () =>
                manager.ShowTeamBattleMachine(round_id, profile_id)
            );
    }

    /// <summary>
    /// Shows the choices that apply to this racer and carries out the chosen one; compare is the
    /// caller's way to fetch the machine.
    /// </summary>
    private static void OpenRacerDetail(
        MenuTeamManager manager,
        string profile_id,
        bool can_compare,
        Action<RacerDetailType>? on_selected_detail,
        Action compare
    )
    {
        // Text and choice are kept as pairs because either entry can be missing. For the player's
        // own row index 0 is Comparison, while for a team mate 0 is Profile and 1 is Comparison.
        List<(string text, RacerDetailType choice)> choices = [];
        if (profile_id != OwnProfileId)
            choices.Add(("TEXT_ID_OPTION_TOP_PROFILE", RacerDetailType.Profile));
        if (can_compare)
            choices.Add(("TEXT_ID_MACHINE_COMPARISON", RacerDetailType.Comparison));
        MenuUtility.InstantiateSelectTextList(
            TextTable.GetText("TEXT_ID_DETAIL"),
            [.. choices.Select(static one => TextTable.GetText(one.text))],
            index =>
            {
                RacerDetailType choice = choices[index].choice;
                // The card's machine button follows can_compare too, so the card does not offer
                // what the list held back.
                if (choice == RacerDetailType.Comparison)
                    compare();
                else
                    manager.DrawAnotherProfileCard(profile_id, flag_invisible_machine_detail_button: !can_compare);
                // Told after the comparison or the card has been asked for, so callers react to
                // something already under way.
                on_selected_detail?.Invoke(choice);
                SoundUtility.PlayMenuSE_NORMALDECIDE();
            },
            text_main: "",
            on_main: null,
            "TEXT_ID_CANCEL"
        );
    }

    /// <summary>
    /// The error code is looked at first: if the battle has moved to another phase, the player is
    /// taken to the team's top screen, and this manager is not passed along.
    /// </summary>
    private void ShowTeamBattleMachine(int round_id, string profile_id) => RequestTeamBattleMachine(round_id, profile_id, (code, machine) =>
        {
            if (CheckErrorCodeChangeTeamBattlePhase(code))
                MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
            else
                ShowMachine(machine);
        });

    internal static void ShowMachine(Machine? machine)
    {
        // A fetch that brought no machine ends here without a dialog, so callers can pass on their
        // result unchecked.
        if (machine is not null)
            MenuUtility.InstantiateRaceMachineDetail(MenuUtility.CreateMachineSetting(machine), on_finished: null);
    }

    /// <summary>
    /// A member has one time in a round: shows the old and the new one and asks which to keep. The dialog goes when the caller runs the
    /// action that it gets with the choice; without an old time there is nothing to ask.
    /// </summary>
    /// <param name="this_place">0 = a team mate was faster on that course.</param>
    /// <param name="on_recorded">True = the new time.</param>
    public void OpenTeamTimeDialog(
        int this_time_record,
        int last_time_record,
        int this_place,
        string this_machine_name,
        string last_machine_name,
        bool chooses_new,
        Action<bool, Action> on_recorded,
        Action on_finished
    )
    {
        // Without an earlier time on_finished runs at once and on_recorded not at all, so callers
        // must not wait for a choice.
        if (GetTeamBattleOwnRankingInfo() is not { } known)
        {
            on_finished();
            return;
        }
        // The first row is taken as the player's own, so the ranking list must hold at least one.
        TeamBattleHijackRoundRankingDetail own = known.rankingList[0];
        // The old time keeps its place just when it earned points: rank 3 with 0 points is passed
        // as 0, which has the same meaning as in this_place. chooses_new sets nothing but the
        // choice marked at first.
        TeamTimeDialog.Instantiate(
            new TeamTimeDialog.Arg
            {
                CourseName = known.courseName,
                LastCourseName = TeamBattleCourse?.course?.name ?? "",
                ChosenAtFirst = chooses_new ? RankingResultPlate.Type.New : RankingResultPlate.Type.Recorded,
                ThisTimeRecord = this_time_record,
                LastTimeRecord = own.bestTime,
                ThisSetupParams = setupParams(this_machine_name, this_place, this_time_record),
                LastSetupParams = setupParams(last_machine_name, own.point > 0 ? own.rank : 0, last_time_record),
                OnRecord = (type, close) => on_recorded(type == RankingResultPlate.Type.New, close),
                OnFinished = on_finished,
            }
        );

        // Both plates show the same player, so name, id and looks come from his ranking row;
        // machine, place and time are what differ. Entry carries the time in winningPoint, and
        // ResultType.Time has it read as one.
        UserCupRacerPlate.SetupParams setupParams(string machine_name, int place, int time) =>
            new()
            {
                Data = Entry(own.userName, own.profileId, machine_name, place, time, own.userDisplayData),
                TeamData = TeamInfo,
                IsInVisibleRaceOrder = true,
                ResultType = UserCupRacerPlate.ResultType.Time,
            };
    }
}
