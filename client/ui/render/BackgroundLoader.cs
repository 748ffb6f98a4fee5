using Tavrin.Protocol.Records;

namespace Tavrin.Client.Ui;

/// <summary>Asks for pictures ahead of time, so that a result screen finds them ready.</summary>
public static class BackgroundLoader
{
    public static void RequestIconList(IEnumerable<SimpleItem>? items)
    {
        foreach (int id in (items ?? []).Select(i => i.itemId).Distinct())
            Prefetch(ItemSprites.LoadIcon(image: null, id, IconSpriteType.Small));
    }

    public static void RequestRacerPlateList(IEnumerable<UserDisplayData>? plates)
    {
        var trophies = new HashSet<int>();
        var backs = new HashSet<int>();
        foreach (UserDisplayData plate in plates ?? [])
        {
            if (trophies.Add(plate.trophyId))
            {
                Prefetch(ItemSprites.LoadTrophy(image: null, plate.trophyId, IconSpriteType.Small));
                Prefetch(ItemSprites.LoadTrophyName(image: null, plate.trophyId, IconSpriteType.Small));
            }
            if (backs.Add(plate.myPlateId))
                Prefetch(ItemSprites.LoadMyPlate(image: null, plate.myPlateId, IconSpriteType.Large));
        }
    }

    /// <summary>The first step has asked the scene's bundles; they go on without anyone waiting.</summary>
    private static void Prefetch(Routine? loading) => BundleSprites.StopLoadSprite(ref loading);
}
