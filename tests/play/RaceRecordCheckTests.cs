using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>Which races the race scene takes; the way back from the others is in scripts/race.txt.</summary>
public sealed class RaceRecordCheckTests(RunningGame game) : IClassFixture<RunningGame>
{
    private static RaceResultRecord Race(ulong seed = 1) => ExampleRace.Run(1001, seed, [], profileId: "").Record;

    public static TheoryData<string, Action<RaceResultRecord>> Faults =>
        new()
        {
            { "an unknown piece", race => race.courseData!.sectionList[2].itemId = 30199900 },
            { "no course", race => race.courseData!.sectionList.Clear() },
            { "a machine that isn't there", race => race.raceRecordList[1].machineIndex = -1 },
            { "two machines on one lane", race => race.raceRecordList[1].startLane = race.raceRecordList[0].startLane },
            { "a lane that isn't there", race => race.raceRecordList[1].startLane = 9 },
            { "a lane without passings", race => race.raceRecordList[1].sectionRecordList.Clear() },
            {
                "a run that just stops",
                race => race.raceRecordList[0].sectionRecordList.RemoveRange(3, race.raceRecordList[0].sectionRecordList.Count - 3)
            },
            { "times that run backwards", race => race.raceRecordList[0].sectionRecordList[3].passageTime = 5 },
            { "lapped, and still running", race => race.raceRecordList[0].sectionRecordList[3].status = 4 },
            { "a departure long after the start slope", race => race.raceRecordList[1].startMsec = int.MaxValue },
            { "only a ghost", race => race.raceRecordList.ForEach(run => run.ghost = 1) },
        };

    [Theory, MemberData(nameof(Faults))]
    public void What_does_not_fit_is_seen(string name, Action<RaceResultRecord> spoil)
    {
        Assert.NotNull(game.Scene); // the item tables know the pieces
        RaceResultRecord race = Race();
        Assert.Null(RaceRecordCheck.FindFault(race));
        spoil(race);
        Assert.True(RaceRecordCheck.FindFault(race) is { Length: > 0 }, name);
    }
}
