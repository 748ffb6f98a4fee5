using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Asks for pictures ahead of time, so that a result screen finds them ready.</summary>
public static class BackgroundLoader
{
    public static void RequestIconList(IEnumerable<SimpleItem>? items)
    {
        foreach (int id in (items ?? []).Select(i => i.itemId).Distinct())
            Prefetch(MenuUtility.LoadIconSprite(null, id, MenuUtility.IconSpriteType.Small));
    }

    public static void RequestRacerPlateList(IEnumerable<UserDisplayData>? plates)
    {
        var trophies = new HashSet<int>();
        var backs = new HashSet<int>();
        foreach (UserDisplayData plate in plates ?? [])
        {
            if (trophies.Add(plate.trophyId))
            {
                Prefetch(MenuUtility.LoadTrophySprite(null, plate.trophyId, MenuUtility.IconSpriteType.Small));
                Prefetch(MenuUtility.LoadTrophyNameSprite(null, plate.trophyId, MenuUtility.IconSpriteType.Small));
            }
            if (backs.Add(plate.myPlateId)) Prefetch(
                MenuUtility.LoadMyPlateSprite(null, plate.myPlateId, MenuUtility.IconSpriteType.Large));
        }
    }

    /// <summary>The first step has asked the scene's bundles; they go on without anyone waiting.</summary>
    private static void Prefetch(Routine? loading) => MenuUtility.StopLoadSprite(ref loading);
}
