using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>One place to race in; see sceneries.json. Colours are those that the track takes there.</summary>
public sealed record Scenery
{
    /// <summary>Model number of its items 304xxx00 and 305xxx00.</summary>
    public int Model { get; init; }
    public required string Name { get; init; }
    public required string Base { get; init; }
    public required string Accent { get; init; }
    public required string Floor { get; init; }

    /// <summary>Direction to the sun, linear colours, and the haze's growth a metre.</summary>
    public required float[] Sun { get; init; }
    public required float[] SunColour { get; init; }
    public required float[] Sky { get; init; }
    public required float[] Ground { get; init; }
    public required float[] Haze { get; init; }
    public float HazeDensity { get; init; }

    /// <summary>Height of the backdrop's upper edge.</summary>
    public float Height { get; init; }
    public required string Lid { get; init; }

    public static Vector3 Vector(float[] v) => new(v[0], v[1], v[2]);

    public Light Light => new(Vector(Sun), Vector(SunColour), Vector(Sky), Vector(Ground), Vector(Haze), HazeDensity);
    public Dress Dress => new(Base: Rgb(Base), Accent: Rgb(Accent), Floor: Rgb(Floor));

    public static uint Rgb(string hex) => Convert.ToUInt32(hex, 16);

    /// <summary>What glossy things mirror there.</summary>
    public Func<Vector3, Vector3> Around =>
        Name switch
        {
            "stadium" => Surroundings.Stadium,
            "garden" => Surroundings.Garden,
            _ => Surroundings.Studio,
        };
}

public sealed record SceneryTable
{
    public required Scenery[] Sceneries { get; init; }
}
