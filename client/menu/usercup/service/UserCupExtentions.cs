using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;
using static Tavrin.Client.Menu.UserCupRaceInfoPlate;

namespace Tavrin.Client.Menu;

/// <summary>How a cup's record is read. Rounds count from 1; round 0 is the time after the last one.</summary>
public static class UserCupExtentions
{
    public static bool IsFinished(this UserCup? cup) => cup is null || IsOver(cup.status);

    public static bool IsFinished(this MinimumUserCup? cup) => cup is null || IsOver(cup.status);

    /// <summary>The running round.</summary>
    public static UserCupSchedule? GetNextUserCupSchedule(this UserCup? cup) =>
        cup.IsFinished() ? null : cup!.scheduleList.ElementAtOrDefault(cup.round - 1);

    public static UserCupSchedule? GetNextUserCupSchedule(this MinimumUserCup? cup) =>
        cup.IsFinished() ? null : cup!.scheduleList.ElementAtOrDefault(cup.round - 1);

    /// <summary>The last round that has been run; 0 before the first.</summary>
    public static int GetLastRound(this UserCup? cup) => cup is null ? 0 : LastRound(cup.round, cup.roundMax);

    public static int GetLastRound(this MinimumUserCup? cup) => cup is null ? 0 : LastRound(cup.round, cup.roundMax);

    public static UserCupSchedule? GetLastUserCupSchedule(this UserCup? cup) =>
        cup?.scheduleList.ElementAtOrDefault(cup.GetLastRound() - 1);

    /// <summary>A round has been run that the player hasn't seen.</summary>
    public static bool IsUnconfirmedRound(this UserCup? cup) => cup?.confirmedRound < cup.GetLastRound();

    public static bool IsUnconfirmedRound(this MinimumUserCup? cup) => cup?.confirmedRound < cup.GetLastRound();

    public static UserCupEntry? GetMyEntry(this UserCup? cup) => Filled(cup?.myEntry);

    public static UserCupEntry? GetBestEntry(this UserCup? cup) => Filled(cup?.bestEntry);

    public static bool IsRegulationLimited(this MinimumUserCup? cup) => cup is { isRegulationBody: not 0 } or { isRegulationMotor: not 0 };

    public static bool IsRegulationLimited(this UserCup? cup) =>
        cup is { regulationDetailBody.raceRegulationGroupId: not 0 } or { regulationDetailMotor.raceRegulationGroupId: not 0 };

    /// <summary>The round takes no more machines and hasn't been run yet.</summary>
    internal static bool IsWaitingForRace(int status) =>
        (CupStatus)status is CupStatus.RaceCalculateWait or CupStatus.RaceCalculating or CupStatus.RaceResultWait;

    /// <summary>What comes next. Between two rounds only those who are in the cup can still choose a machine.</summary>
    internal static ScheduleType GetScheduleType(int status, bool is_entered) =>
        IsOver(status) ? ScheduleType.Finish
        : (CupStatus)status == CupStatus.TournamentEntry ? ScheduleType.Entry
        : (CupStatus)status == CupStatus.RaceEntry && is_entered ? ScheduleType.Machine
        : ScheduleType.Race;

    internal static long GetDeadline(this UserCupSchedule round, ScheduleType type) =>
        type == ScheduleType.Race ? round.startAt : round.entryLimitAt;

    private static bool IsOver(int status) =>
        (CupStatus)status is not (CupStatus.TournamentEntry or CupStatus.RaceEntry) && !IsWaitingForRace(status);

    private static int LastRound(int round, int round_max) => round == 0 ? round_max : Math.Max(0, round - 1);

    private static UserCupEntry? Filled(UserCupEntry? entry) => string.IsNullOrEmpty(entry?.profileId) ? null : entry;
}

public static class UserCupPlanExtentions
{
    public static bool IsReward(this UserCupPlan? plan) =>
        plan is { rankingRewardList.Count: > 0 } or { winningPointRewardList.Count: > 0 } or { revenueList.Count: > 0 };

    /// <summary>The item that stands for what a place wins.</summary>
    public static SimpleItem? GetRankingRewardRecommendItem(this UserCupPlan? plan, int rank) =>
        plan?.rankingRewardList.Find(reward => reward.rangeStart == rank)?.rewardList.FirstOrDefault();
}
