namespace Tavrin.Content.Models;

/// <summary>content/draws/film.json: which film belongs to which draw, and who drives in it.</summary>
public sealed record FilmTable
{
    /// <summary>The looks of the course, from the plainest to the finest.</summary>
    public required FilmPlace[] Places { get; init; }

    /// <summary>From the finest to the plainest, each with and without a featured item.</summary>
    public required FilmStory[] Stories { get; init; }
    public required FilmRacers[] Racers { get; init; }
    public required FilmShutters[] Shutters { get; init; }
}

/// <summary>A scenery with colours of its own for the track.</summary>
public sealed record FilmPlace(string Scenery, string Base, string Accent, string Floor);

/// <param name="Rarity">The least that the best item must be.</param>
/// <param name="Upto">Of a hundred such draws, up to here.</param>
public sealed record FilmStory(byte Rarity, byte Upto, byte Start, byte Place, byte Shutter, int Music, string[] Cuts);

/// <param name="Machines">Names of the race catalogue's machines for lanes 1 to 3.</param>
/// <param name="Colours">Sprays on their bodies.</param>
public sealed record FilmRacers(int Group, string[] Machines, int[] Colours);

/// <param name="Best">The lid of the best item, from this rarity on.</param>
/// <param name="Others">Rarity, lid, percent.</param>
public sealed record FilmShutters(byte Id, byte Rarity, byte Best, int[][] Others);
