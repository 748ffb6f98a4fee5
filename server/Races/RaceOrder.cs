namespace Tavrin.Server.Races;

/// <summary>Who came where.</summary>
public static class RaceOrder
{
    public const int SlowestReaction = 1000;

    /// <summary>
    /// Places of all machines: finishers by time, then by lane; after them the retired ones, the longest run first. The
    /// reaction at the start signal counts for the player's own machine when it finished.
    /// </summary>
    public static List<RaceResultMachine> Rank(IEnumerable<RaceResultMachine> rows, int ownLane, int reaction)
    {
        List<RaceResultMachine> ranked =
        [
            .. rows.Select(Copy).OrderBy(row => row.time < 0).ThenBy(row => row.time).ThenBy(row => row.startLane),
        ];
        for (int i = 0; i < ranked.Count; i++)
            ranked[i].position = i + 1;
        return ranked;

        RaceResultMachine Copy(RaceResultMachine row)
        {
            int time = row.startLane == ownLane && row.time > 0 ? row.time + Math.Clamp(reaction, 0, SlowestReaction) : row.time;
            return new()
            {
                time = time,
                name = row.name,
                machineName = row.machineName,
                startLane = row.startLane,
                maxSpeed = row.maxSpeed,
                averageSpeed = time == row.time ? row.averageSpeed : row.averageSpeed * row.time / time,
                raceResultAdviceTriggerId = row.raceResultAdviceTriggerId,
                awakeningSkillAcvCount = row.awakeningSkillAcvCount,
                userDisplayData = row.userDisplayData,
                startBatteryBp = row.startBatteryBp,
            };
        }
    }
}
