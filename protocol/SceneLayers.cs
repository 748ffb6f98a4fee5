namespace Tavrin.Protocol;

/// <summary>Numbers of the layers that content writes into nodes and that the client names when it starts.</summary>
public static class SceneLayers
{
    /// <summary>By number; an empty name is free.</summary>
    public static readonly string[] Names =
    [
        "Default",
        "TransparentFX",
        "IgnoreRaycast",
        "Things",
        "",
        "UI",
        "",
        "",
        "BGCollide",
        "Thumbnail",
        "MapTile",
        "MapSymbol",
    ];

    public static int Find(string name) =>
        Array.IndexOf(Names, name) is >= 0 and var layer ? layer : throw new ArgumentException($"no layer is named '{name}'");
}
