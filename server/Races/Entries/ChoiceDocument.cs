namespace Tavrin.Server.Races;

/// <summary>What a player chose for races to come.</summary>
public sealed class ChoiceDocument : Document
{
    public const int MostFavourites = 20;

    /// <summary>Start lane by race category; 0 leaves it to chance.</summary>
    public Dictionary<int, int> StartLanes { get; set; } = [];

    /// <summary>Races whose courses are favourites, the newest first.</summary>
    public List<string> Favourites { get; set; } = [];

    public static ChoiceDocument Of(Request request) =>
        request.Store.Find<ChoiceDocument>(request.UserId) ?? new ChoiceDocument { Owner = request.UserId };

    /// <summary>The lane that was chosen for a category; drawn by lot if none was. Before a team battle the game shows the first one
    /// then.</summary>
    public static int StartLane(Request request, int category) =>
        Of(request).StartLanes.GetValueOrDefault(category, category == Definitions.RaceCategory.TEAM_BATTLE_HIJACK ? 1 : 0);
}
