using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The round of the team battle that is on.</summary>
public sealed partial class MenuTeamManager
{
    public enum TeamBattlePhaseType { Invalid = -1, Wait, Entry, Match, Attack, Aggregate, Result, Finish, NotEntry, Num }

    public TeamBattleHijackTop? TeamBattleTop { get; set; }
    /// <summary>What the screens act on; the player has been told of it.</summary>
    public TeamBattlePhaseType CurrentTeamBattlePhaseType { get; set; } = TeamBattlePhaseType.Invalid;

    public static bool CheckErrorCodeChangeTeamBattlePhase(int error_code) => error_code is 25000 or 25001;

    /// <summary>Unix seconds; -1 without a round.</summary>
    public long GetTeamBattleCloseatTimestamp(TeamBattlePhaseType phase) => TeamBattleTop is not { } round ? -1 : phase switch
    {
        TeamBattlePhaseType.Wait => round.roundOpenedAt,
        TeamBattlePhaseType.Entry => round.entryClosedAt,
        TeamBattlePhaseType.Match => round.matchClosedAt,
        TeamBattlePhaseType.Attack => round.raceEntryClosedAt,
        TeamBattlePhaseType.Aggregate => round.rankingAggregateClosedAt,
        TeamBattlePhaseType.Result => round.resultConfirmationClosedAt,
        TeamBattlePhaseType.Finish or TeamBattlePhaseType.NotEntry => round.roundClosedAt,
        _ => -1,
    };

    /// <summary>Asks which of two times counts for the team; true = the new one.</summary>
    public static void AskForTeamTime(int new_time, int saved_time, Action<bool> on_chosen) => MenuUtility.InstantiateMessageBox(
        RaceUtility.GetTextData("TEXT_ID_TEAM_BATTLE_RECORD"),
        $"{RaceUtility.GetTextData("TEXT_ID_TEAM_BATTLE_RECORD_DETAIL")}\n{RaceUtility.RaceTimeToString(saved_time)} → {RaceUtility.RaceTimeToString(new_time)}",
        true, "TEXT_ID_RECORD", () => on_chosen(true), "TEXT_ID_NOT_RECORD", () => on_chosen(false));
}
