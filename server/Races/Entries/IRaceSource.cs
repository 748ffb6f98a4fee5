namespace Tavrin.Server.Races;

/// <summary>
/// A command group that holds races of its own. The first word of a race's id ("world:110305") leads to it.
/// </summary>
public interface IRaceSource
{
    string Word { get; }

    /// <summary>The race as lists and details show it; nothing when there is no such race.</summary>
    RaceInfo? Describe(Request request, string raceId);

    /// <summary>How a race that isn't there is refused. Some screens know the way back from their own kind.</summary>
    int Missing(Request request, string raceId) => ErrorCode.GAME_RACE_NOT_FOUND_RACE;

    /// <summary>Numbers of the rules for parts and skills that hold in the race.</summary>
    IReadOnlyList<int> Rules(Request request, string raceId) => [];

    /// <summary>Checks an entry sent by "race/entryRace" and plans its race; nothing when this kind of race is entered another
    /// way.</summary>
    RacePlan? Plan(Request request, ApiTavrinRequestRaceEntryRace body) => null;

    /// <summary>Enters a machine; most races are run at once.</summary>
    EntryDocument? Enter(Request request, ApiTavrinRequestRaceEntryRace body) =>
        Plan(request, body) is { } plan ? request.Service<RaceEntries>().Enter(plan) : null;

    /// <summary>Runs the race that an entry awaits, if its time has come.</summary>
    void Settle(Request request, EntryDocument entry) { }

    /// <summary>What a run will bring. Changes nothing.</summary>
    List<SimpleItem> Rewards(Request request, EntryDocument entry) => [];

    /// <summary>Closes an entry: gives what it earned and writes down the progress. Called once an entry.</summary>
    RacePayment Pay(Request request, EntryDocument entry, Payout payout) => new();

    /// <summary>Talks before the start and after the result, as text ids.</summary>
    IEnumerable<string> Talk(Request request, EntryDocument entry, bool isOver) => [];
}
