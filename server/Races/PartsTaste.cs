/*
 * Turns a player's wishes for his parts into a factor by which a build's time can be multiplied.
 * The constructor resolves each wish to a parameter row and the width of one rank, Ranks measures
 * one part against the wish for its position, and Of adds the ranks up. Measured parts are
 * remembered for the life of the object, so an instance fits one set of wishes and customizations.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Races;

/// <summary>What a player wants his parts to be good at: the more a build brings of it, the less its time counts.</summary>
internal sealed class PartsTaste
{
    /// <summary>What one rank more of the wished value is worth, as a share of the time.</summary>
    private const double WorthOfRank = 0.015;

    private readonly MachineTables m_tables = RaceTables.Default;
    private readonly Dictionary<long, List<CustomizeSlot>> m_customized;
    private readonly Dictionary<int, (ItemRaceParamBasicMaster? Basic, int Rank)> m_wishes;
    private readonly Dictionary<(int Position, long Part), double> m_known = [];

    public PartsTaste(Request request, List<PartsWish> wishes, List<PartDocument> parts)
    {
        // Part ids must be unique, or ToDictionary throws.
        m_customized = parts.ToDictionary(part => part.Id, part => part.Customize);
        // The first wish for a position counts. A rank's width is taken from the second band in
        // row order, both ends included: 101 to 200 makes 100. With fewer than two bands it is 0,
        // and Ranks then ignores the wish.
        m_wishes = wishes
            .DistinctBy(wish => wish.positionId)
            .ToDictionary(
                wish => wish.positionId,
                wish =>
                    (
                        m_tables.Basics.FirstOrDefault(basic => basic.raceBasicParamId == wish.raceBasicParamId),
                        request
                            .Server.Masters.Rows<ItemRaceParamBasicMachineRankMaster>()
                            .Where(band => band.raceBasicParamId == wish.raceBasicParamId)
                            .Skip(1)
                            .Select(band => band.raceParamRangeMax - band.raceParamRangeMin + 1)
                            .FirstOrDefault()
                    )
            );
    }

    /// <summary>
    /// No ranks give 1; two ranks give exp(-0.03), about 0.97. A negative sum gives more than 1.
    /// </summary>
    public double Of(List<MachinePartsSetting> build) => Math.Exp(-WorthOfRank * build.Sum(Ranks));

    private double Ranks(MachinePartsSetting setting)
    {
        if (
            setting.parts is null
            || !m_wishes.TryGetValue(setting.positionId, out (ItemRaceParamBasicMaster? Basic, int Rank) wish)
            || wish is not { Basic: { } basic, Rank: > 0 }
        )
            return 0;
        (int, long) key = (setting.positionId, setting.parts.instanceId);
        // The part is valued alone, so its result doesn't depend on the rest of the build and can
        // be reused in other builds.
        if (!m_known.TryGetValue(key, out double ranks))
            m_known[key] = ranks =
                MachineValues.Basic(
                    m_tables,
                    basic,
                    MachineValues.OfParts(m_tables, [setting], part => m_customized.GetValueOrDefault(part.instanceId), [])
                ) / wish.Rank;
        return ranks;
    }
}
