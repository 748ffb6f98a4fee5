namespace Tavrin.Client.Menu;

/// <summary>Sounds of the world's maps.</summary>
internal static class WorldCue
{
    public const int EntryDecide = 8, Star = 271, ChallengeIcon = 272, StageUnlocked = 273, NewMap = 274, Jingle_MapClear = 1006;
}
