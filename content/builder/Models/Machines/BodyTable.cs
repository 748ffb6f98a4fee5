using System.Text.Json;

namespace Tavrin.Content.Models;

/// <summary>One body design, millimetres; see bodies.json.</summary>
public sealed record BodyDesign
{
    public required string Name { get; init; }

    /// <summary>Model number of its item id.</summary>
    public int Model { get; init; }
    public required float[] Width { get; init; }
    public required float[] Fuselage { get; init; }
    public required float[] Top { get; init; }
    public required float[] Deck { get; init; }
    public required float[] Lower { get; init; }

    /// <summary>Height and length of the arch over the front and the rear wheel.</summary>
    public float[]? FrontFender { get; init; }
    public float[]? RearFender { get; init; }
    public float Ridge { get; init; }
    public float Crown { get; init; } = 1.6f;
    public required string Zones { get; init; }

    /// <summary>Main, second, rims, rollers.</summary>
    public required string[] Colours { get; init; }

    /// <summary>From, to, half width, height, place of the peak 0-1, then x and height where it sits beside the middle.</summary>
    public float[]? Canopy { get; init; }
    public required string Tail { get; init; }
    public required Livery Livery { get; init; }
    public JsonElement[] Extras { get; init; } = [];

    public int ItemId => 10200000 + Model * 100;

    public uint Colour(int index) => Convert.ToUInt32(Colours[index], 16);
}

/// <summary>The sticker that a body comes with.</summary>
public sealed record Livery(string Kind, string Ink, int Number);

public sealed record BodyTable
{
    public required float[] Stations { get; init; }
    public required BodyDesign[] Bodies { get; init; }
}
