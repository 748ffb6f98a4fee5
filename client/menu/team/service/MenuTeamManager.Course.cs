using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The team's course: members offer courses, a leader chooses one, everybody races against the team's times.
public sealed partial class MenuTeamManager
{
    private const int NO_TIME = -1;

    public TeamCourseHome? TeamCourseHome { get; set; }
    public List<MemberCourse>? ShareTeamCourseList { get; set; }
    public TeamCourseSetting? TeamCourseSetting { get; set; }
    public List<TeamRanking>? TeamCourseRankingList { get; set; }

    /// <summary>Of a race in a team battle.</summary>
    public List<TeamBattleHijackRaceResultRanking>? TeamBattleHijackRaceResultRankingList { get; set; }

    public void RequestTeamCourseGetMemberCourseList(Action<bool>? on_recieved) =>
        Ask(Api.TeamCourseGetMemberCourseList, request: null, on_recieved, answer =>
            (ShareTeamCourseList, TeamCourseSetting) = (answer.memberCourseList, answer.teamCourse)
        );

    /// <param name="profile_id">The member who offers the course.</param>
    public void RequestTeamCourseSet(string profile_id, Action<bool, int>? on_recieved) =>
        AskForCode(Api.TeamCourseSetTeamCourse, new() { targetProfileId = profile_id }, on_recieved, answer =>
            TeamCourseSetting = answer.teamCourse
        );

    /// <summary>The usual course of the team takes its place.</summary>
    public void RequestTeamCourseDelete(Action<bool>? on_recieved) =>
        Ask(Api.TeamCourseDeleteTeamCourse, request: null, on_recieved, answer => TeamCourseSetting = answer.teamCourse);

    public void RequestTeamCourseRanking(Action<bool>? on_recieved) => Ask(Api.TeamCourseGetRanking, request: null, on_recieved, answer =>
        {
            TeamCourseRankingList = answer.teamRanking;
            if (TeamCourseHome is not { } home || answer.teamRanking is not [{ } first, ..])
                return;
            home.topRecord = first.bestTime; // members have raced since the team was asked for
            if (home.myBestRecord is { } best && answer.teamRanking.Find(static row => row.isMine) is { } own)
                best.rank = own.rank;
        });

    public void RequestTeamCourseRankingReset(Action<bool>? on_recieved) =>
        Ask(Api.TeamCourseResetRanking, request: null, on_recieved, _ =>
            (TeamCourseRankingList, TeamBattleHijackRaceResultRankingList) = (null, null)
        );

    /// <summary>Tells the team of a time.</summary>
    public void RequestTeamRecordPost(long race_entry_id, Action<bool>? on_recieved) =>
        Ask(Api.ChatTeamRecordPost, new() { raceEntryId = race_entry_id }, on_recieved);

    /// <summary>The machine of a time. The chat asks for it too, whatever else is on its way.</summary>
    public static void RequestTeamCourseGetRecordMachine(SceneObject? scene_object, long race_entry_id, Action<Machine?> on_recieved)
    {
        if (!scene_object.IsAlive())
            on_recieved(null);
        else
            scene_object.Send(Api.TeamCourseGetRecordMachine, new() { raceEntryId = race_entry_id }, answer =>
                on_recieved.SafeInvoke(answer?.machine)
            );
    }

    public void RequestTeamCourseRecordMachine(long race_entry_id, Action<bool, Machine?> on_recieved) =>
        m_request.Send(SceneObject, Api.TeamCourseGetRecordMachine, new() { raceEntryId = race_entry_id }, answer =>
            on_recieved.SafeInvoke(answer?.machine is not null, answer?.machine)
        );

    public void RequestTeamCourseGetCourseForTutorial(Action<bool>? on_recieved)
    {
        TutorialCourse = null;
        Ask(Api.MyCourseGetCourseForTutorial, new(), on_recieved, answer => TutorialCourse = answer.tutorialCourse);
    }

    public static TeamCourseHome getTutorialTeamCourseHome(CourseRecord? course) =>
        new()
        {
            course = course,
            myBestRecord = new TeamCourseMyRecord { recordTime = NO_TIME },
            topRecord = NO_TIME,
        };
}
