using System.Numerics;

namespace Tavrin.Protocol;

/// <summary>A race's id names its kind and then, in numbers, which one it is: "world:110305", "battle:12:340".</summary>
public static class RaceId
{
    /// <summary>0 where there is none.</summary>
    /// <param name="place">Behind the kind, from 1.</param>
    public static T Number<T>(string id, int place = 1)
        where T : INumber<T> => T.TryParse(id.Split(':').ElementAtOrDefault(place), provider: null, out T? number) ? number : T.Zero;
}
