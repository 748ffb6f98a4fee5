using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Machines;

/// <summary>How a try to put an effect into a slot can end. The game shows these odds, and the server rolls by them.</summary>
/// <param name="SuccessRate">Of a hundred tries, so many don't fail.</param>
/// <param name="Grades">How likely each grade is against the others.</param>
public sealed record CustomizeOdds(int SuccessRate, List<CustomizeWeight> Grades)
{
    private const int CERTAIN = 100;

    /// <param name="uses_luck">The item that makes the best grade certain is used up.</param>
    /// <param name="is_reset">What is in the slot already can be rolled again, but doesn't fail any more.</param>
    public static CustomizeOdds Of(
        int success_rate,
        List<CustomizeWeight> weights,
        IEnumerable<CustomizeEvent> events,
        bool uses_luck,
        bool is_reset
    )
    {
        if (uses_luck)
        {
            int best = weights.Count == 0 ? 0 : weights.Max(static weight => weight.resultId);
            return new(
                CERTAIN,
                [.. weights.Select(weight => new CustomizeWeight { resultId = weight.resultId, weight = weight.resultId == best ? 1 : 0 })]
            );
        }
        return new(
            is_reset ? CERTAIN : success_rate,
            [
                .. weights.Select(weight => new CustomizeWeight
                {
                    resultId = weight.resultId,
                    weight = Math.Max(
                        0,
                        weight.weight
                            + events.Sum(now => now.customizeWeightUpBuff is { } buff && buff.resultId == weight.resultId ? buff.weight : 0)
                    ),
                }),
            ]
        );
    }
}
