using Tavrin.Protocol;

namespace Tavrin.Client.Race;

/// <summary>The layer of everything that machines and race cameras may hit: track and scenery.</summary>
public static class RaceLayer
{
    public static readonly int BGCollide = SceneLayers.Find("BGCollide");
    public static readonly int BGCollideMask = 1 << BGCollide;

    /// <summary>What stands beside the track: it stops no machine, but it can stand before a camera.</summary>
    public static readonly int Things = SceneLayers.Find("Things");
    public static readonly int ThingsMask = 1 << Things;

    [BeforeFirstScene]
    private static void NameLayers()
    {
        for (int i = 0; i < SceneLayers.Names.Length; i++)
            if (SceneLayers.Names[i].Length > 0)
                Layers.Name(i, SceneLayers.Names[i]);
    }
}

/// <summary>Shares of a half turn.</summary>
public static class Const
{
    public const float RevPI = 1 / MathF.PI;
    public const float PIHalf = MathF.PI / 2;
}
