/*
 * Checks a race in two stages and returns the first fault as text. The first stage needs only the
 * record: it goes through the course, then the machines, lanes and ghosts, and hands each run that
 * isn't a ghost to the private check of its passings. The second compares the record with the
 * built scene and relies on the first having passed, since it reads the course without asking for
 * null.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Whether a computed race can be shown. Courses of other players come this way too, so nothing is taken for granted.</summary>
public static class RaceRecordCheck
{
    /// <summary>None when all is well.</summary>
    public static string? FindFault(RaceResultRecord? race)
    {
        if (race is null)
            return "no race";
        if (race.courseData?.sectionList is not { Count: > 0 } track)
            return "no course";
        if (race.raceRecordList is not { Count: > 0 } runs || race.machineList is not { Count: > 0 } machines)
            return "no machines";
        if (race.laps < 1)
            return $"{race.laps} laps";

        int lanes = SectionFactory.GetLaneCount(track[0].itemId),
            pieces = 0;
        foreach (CourseSection piece in track)
        {
            // Without loaded master data a piece counts as known; the lane count below still has
            // to fit.
            bool is_known =
                MasterDataHolder.ItemCourseParam is not { Body: not null } known || known.GetItemCourseParam(piece.itemId) is not null;
            if (!is_known || piece.direction is < 0 or > 2 || lanes == 0 || SectionFactory.GetLaneCount(piece.itemId) != lanes)
                return $"piece {piece.itemId} doesn't fit";
            pieces += SectionFactory.GetGroupSectionCount(piece.itemId);
        }

        var taken = new HashSet<int>();
        foreach (RaceRecord run in runs)
        {
            // As an unsigned number -1 becomes 4294967295, so one comparison catches negative
            // indices and those past the end.
            if ((uint)run.machineIndex >= (uint)machines.Count || machines[run.machineIndex] is null)
                return $"no machine {run.machineIndex}";
            if (RaceUtility.Result.IsGhostData(run))
            {
                if (run.sectionRecordList is not { Count: > 0 })
                    return "a ghost without passings";
                // A ghost takes no lane, and its passings are not checked further.
                continue;
            }
            if (run.startLane < 1 || run.startLane > lanes || !taken.Add(run.startLane))
                return $"lane {run.startLane} is taken or isn't there";
            // One passing at the start and one for each piece in each lap: 20 pieces and 3 laps
            // make 61.
            if (FindFault(run, 1 + pieces * race.laps) is { } fault)
                return $"lane {run.startLane}: {fault}";
        }
        if (taken.Count == 0)
            return "only ghosts";
        // Each run that isn't a ghost has added its own lane, so the rest are ghosts. With 3 lanes
        // taken, 4 runs are fine and 5 mean two ghosts.
        return runs.Count > taken.Count + 1 ? "two ghosts" : null;
    }

    /// <summary>What shows only when it has been built.</summary>
    public static string? FindFault(RaceResultRecord race, RaceManager built)
    {
        int pieces = race.courseData!.sectionList.Sum(static piece => SectionFactory.GetGroupSectionCount(piece.itemId)),
            laid = built.GetCourse().GetSectionCount();
        if (laid < pieces)
            return $"{laid} pieces of {pieces} have come";
        // Behind an open course lie hidden pieces to roll out on: a second lap would be run there.
        if (laid > pieces && race.laps > 1)
            return $"{race.laps} laps of an open course";
        RaceRecord? empty = race.raceRecordList.Find(run =>
            !RaceUtility.Result.IsGhostData(run) && built.GetMachineObject(run.startLane) is null
        );
        return empty is null ? null : $"lane {empty.startLane} has no machine";
    }

    private static string? FindFault(RaceRecord run, int whole)
    {
        if (run.sectionRecordList is not { Count: >= 2 } passings)
            return "no passings";
        bool is_out = RaceUtility.IsCourseOut(passings[^1].status);
        // Only a run that ends off the course may be short: 40 passings of 61 pass if the last one
        // is a course-out. More than the whole is never accepted.
        if (passings.Count > whole || passings.Count < whole && !is_out)
            return $"{passings.Count} passings of {whole}";
        for (int i = 1; i < passings.Count; i++)
        {
            // Equal times fail as well, so there is always some time between two passings.
            if (passings[i].passageTime <= passings[i - 1].passageTime)
                return $"times run backwards at {i}";
            // A course-out may stand only at the last passing.
            if (RaceUtility.IsCourseOut(passings[i - 1].status))
                return $"runs on beside the track at {i}";
        }
        // A lane that is lapped and goes on would be counted out twice.
        if (passings.Exists(static passing => RaceUtility.IsLapBehind(passing.status) && !RaceUtility.IsCourseOut(passing.status)))
            return "is lapped and runs on";
        if (run.startMsec > passings[0].passageTime)
            return "is off the start slope before it departs";
        return passings[0].passageTime < 0 ? "starts before the race" : null;
    }
}
