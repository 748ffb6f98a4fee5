namespace Tavrin.Racing;

/// <summary>A machine on its start lane; rivals leave later by their reaction.</summary>
public sealed record Racer(MachinePhysics Machine, int StartLane, int StartMsec = 0, double BatteryUsed = 0);

/// <summary>A whole race: every machine by itself, then what they do to each other.</summary>
public static class Race
{
    public static LaneRun[] Run(Track track, int laps, RaceConstants constants, ulong seed, IReadOnlyList<Racer> racers)
    {
        LaneRun[] runs =
        [
            .. racers.Select(racer =>
                MachineRun.Compute(
                    track,
                    laps,
                    racer.Machine,
                    constants,
                    racer.StartLane,
                    racer.StartMsec,
                    Luck.OfLane(seed, racer.StartLane),
                    racer.BatteryUsed
                )
            ),
        ];
        CutLapped(runs, track.Pieces.Length);
        return runs;
    }

    /// <summary>
    /// Takes out machines that are caught on their own lane by one at least a lap ahead, the earliest catch first: who is
    /// gone catches nobody any more.
    /// </summary>
    private static void CutLapped(LaneRun[] runs, int pieces)
    {
        bool[] cut = new bool[runs.Length];
        while (true)
        {
            int earliest = int.MaxValue,
                caught = -1,
                after = 0;
            for (int q = 0; q < runs.Length; q++)
            {
                if (cut[q])
                    continue;
                foreach (LaneRun chaser in runs)
                {
                    if (chaser == runs[q])
                        continue;
                    (int time, int passage) = FirstCatch(chaser.Passages, runs[q].Passages, pieces);
                    if (time < earliest)
                    {
                        earliest = time;
                        caught = q;
                        after = passage;
                    }
                }
            }
            if (caught < 0)
                return;
            runs[caught].CutAfter(after);
            cut[caught] = true;
        }
    }

    private static (int Time, int Passage) FirstCatch(List<Passage> chaser, List<Passage> chased, int pieces)
    {
        (int Time, int Passage) first = (int.MaxValue, 0);
        for (int ahead = pieces; ahead + 1 < chaser.Count; ahead += pieces)
        {
            for (int b = 1; b < chased.Count && b + ahead < chaser.Count; b++)
            {
                Passage passing = chaser[b + ahead];
                if (passing.Lane != chased[b].Lane || passing.Time > chased[b].Time)
                    continue;
                if (passing.Time < first.Time)
                    first = (passing.Time, b);
                break;
            }
        }
        return first;
    }
}
