/*
 * Turns the catalogue's rank values and parameter ranges into rows that say which rank a value
 * has, for whole machines and for parts by category group. Bands does the cutting for all four
 * tables: MachineBasicRanks hands it limits written in the catalogue, while the other three go
 * through Steps, which first spaces the limits evenly between a lowest and a highest value. Both
 * part tables take a part's group from PartGroups. The public methods are iterators, so nothing is
 * read or checked until their rows are enumerated.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Content.Tables;

/// <summary>The ranks that race parameters reach.</summary>
internal static class ParameterRules
{
    /// <summary>One side only: a parameter judged from two sides would have axes 0 and 1.</summary>
    private const int NoAxis = -1;
    /// <summary>
    /// The ends of the two open bands. They go into the rows as they are, except in MachineRanks,
    /// which replaces both, so real values have to lie between them.
    /// </summary>
    private const int Lowest = -2000000000;
    private const int Highest = 2000000000;

    public static IEnumerable<ItemRaceParamBasicMachineRankMaster> MachineBasicRanks(TableSources sources)
    {
        foreach (MenuCatalogue.Basic basic in sources.Catalogue.Basics)
        {
            // These limits are the lower ends of the second band and up, so there must be one
            // fewer than there are rank values to reach every rank. Without limits Bands gives
            // nothing and the parameter has no rows.
            foreach (Band band in Bands(sources.Catalogue.RankValues, basic.MachineRankFrom ?? [], lessIsBetter: false))
            {
                yield return new ItemRaceParamBasicMachineRankMaster
                {
                    raceBasicParamId = basic.RaceBasicParamId,
                    rank = band.Rank,
                    raceParamRangeMin = band.From,
                    raceParamRangeMax = band.To,
                };
            }
        }
    }

    public static IEnumerable<ItemRaceParamBasicPartsRankMaster> PartBasicRanks(TableSources sources)
    {
        Dictionary<int, int> groups = PartGroups(sources);
        foreach (ItemRaceParamBasicMaster basic in sources.Race.Basics)
        {
            List<ItemRaceParamGroupMaster> shares =
            [
                .. sources.Race.BasicGroups.Where(share => share.raceBasicParamId == basic.raceBasicParamId),
            ];
            // Sorting by group keeps the rows' order independent of the order of groups in the
            // catalogue; a table's version comes from its bytes, so a mere reshuffle would
            // otherwise change it. The lookup can't fail, as PartGroups has checked every part.
            foreach (IGrouping<int, MenuCatalogue.Part> group in sources.Catalogue.Parts.GroupBy(p => groups[p.Id]).OrderBy(g => g.Key))
            {
                // A part's value is the sum of its shares, each in ten-thousandths: 200 at a rate
                // of 5000 with 10000 added is (200 * 5000 + 10000) / 10000 = 101. A parameter that
                // is absent or 0 gives 0, without the added value, and the part still counts
                // toward the group's lowest value.
                List<double> values =
                [
                    .. group.Select(part =>
                        shares.Sum(s =>
                            part.P.TryGetValue(s.raceParam, out int value) && value != 0 ? (value * s.bpRate + s.bpAddValue) / 10000.0 : 0
                        )
                    ),
                ];
                foreach (Band band in Steps(sources.Catalogue.RankValues, values.Min(), values.Max(), lessIsBetter: false))
                {
                    yield return new ItemRaceParamBasicPartsRankMaster
                    {
                        raceBasicParamId = basic.raceBasicParamId,
                        categoryGroupId = group.Key,
                        rank = band.Rank,
                        raceParamRangeMin = band.From,
                        raceParamRangeMax = band.To,
                    };
                }
            }
        }
    }

    public static IEnumerable<ItemRaceParamMachineRankMaster> MachineRanks(TableSources sources)
    {
        foreach (MenuCatalogue.Param param in sources.Catalogue.RaceParams)
        {
            // A rival's detail is shown as the lower limit of its rank, so the lowest band begins at 0 and not far below.
            foreach (Band band in Steps(DetailRanks(sources), param.SeenMin, param.SeenMax, param.AssessmentType == 2))
            {
                // The open top is written as -1 here, not as Highest. With eight ranks seen from 0
                // to 80 the rows run 0 to 9, 10 to 19 and so on, up to 70 to -1.
                yield return new ItemRaceParamMachineRankMaster
                {
                    raceParam = param.RaceParam,
                    rank = band.Rank,
                    evaluationAxisId = NoAxis,
                    raceParamRangeMin = Math.Max(0, band.From),
                    raceParamRangeMax = band.To == Highest ? -1 : band.To,
                };
            }
        }
    }

    public static IEnumerable<ItemRaceParamPartsRankMaster> PartRanks(TableSources sources)
    {
        Dictionary<int, int> groups = PartGroups(sources);
        foreach (MenuCatalogue.Param param in sources.Catalogue.RaceParams)
        {
            // Parts that lack the parameter are left out, while a written 0 counts, so a group in
            // which no part has it gets no rows. GroupBy makes no empty groups, so Min and Max
            // below have a value to work on.
            foreach (
                IGrouping<int, MenuCatalogue.Part> group in sources
                    .Catalogue.Parts.Where(p => p.P.ContainsKey(param.RaceParam))
                    .GroupBy(p => groups[p.Id])
                    .OrderBy(g => g.Key)
            )
            {
                List<int> values = [.. group.Select(p => p.P[param.RaceParam])];
                foreach (Band band in Steps(DetailRanks(sources), values.Min(), values.Max(), param.AssessmentType == 2))
                {
                    yield return new ItemRaceParamPartsRankMaster
                    {
                        raceParam = param.RaceParam,
                        categoryGroupId = group.Key,
                        evaluationAxisId = NoAxis,
                        rank = band.Rank,
                        raceParamRangeMin = band.From,
                        raceParamRangeMax = band.To,
                    };
                }
            }
        }
    }

    private static Dictionary<int, int> PartGroups(TableSources sources)
    {
        var groups = sources.PartList.Rows.ToDictionary(row => row.Int("itemId"), row => row.Int("categoryGroupId"));
        return sources.Catalogue.Parts.Find(part => !groups.ContainsKey(part.Id)) is { } missing
            ? throw new ContentException(TableSources.Parts, 0, $"part {missing.Id} has no row")
            : groups;
    }

    /// <summary>Minor values and details have only the whole ranks up to A.</summary>
    private static List<int> DetailRanks(TableSources sources) =>
        sources.Catalogue.RankValues.FindAll(static rank => rank <= 80 && rank % 10 == 0);

    /// <summary>As many equal steps between the worst and the best value as there are ranks.</summary>
    private static IEnumerable<Band> Steps(List<int> ranks, double from, double to, bool lessIsBetter)
    {
        int count = ranks.Count;
        // Limits are rounded up, so a whole number enters the upper band only once it has reached
        // the step: 10 to 20 with four ranks gives 12.5, 15 and 17.5, hence the limits 13, 15 and
        // 18. A single rank gives no limits and so no bands.
        return Bands(
            ranks,
            [.. Enumerable.Range(1, count - 1).Select(i => (int)Math.Ceiling(from + (to - from) * i / count))],
            lessIsBetter
        );
    }

    /// <summary>Bands between ascending limits; empty ones are left out and the outer ones are open.</summary>
    private static IEnumerable<Band> Bands(List<int> ranks, List<int> limits, bool lessIsBetter)
    {
        for (int i = 0; i <= limits.Count && limits.Count > 0; i++)
        {
            int from = i == 0 ? Lowest : limits[i - 1];
            // Ends are inclusive, so a band stops one below the next limit and no whole number
            // falls into two bands.
            int to = i == limits.Count ? Highest : limits[i] - 1;
            // Equal limits make an empty band, whose rank is skipped and not passed on. Limits 7,
            // 7, 7 with four ranks leave only the band up to 6 with the first rank and the one
            // from 7 with the last; lessIsBetter swaps the two ranks.
            if (from <= to)
                yield return new Band(ranks[lessIsBetter ? ranks.Count - 1 - i : i], from, to);
        }
    }

    private readonly record struct Band(int Rank, int From, int To);
}
