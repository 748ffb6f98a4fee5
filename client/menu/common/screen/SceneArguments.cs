namespace Tavrin.Client.Menu;

/// <summary>A screen that is told many things when it opens gets them in one record of its own.</summary>
public static class SceneArguments
{
    /// <summary>The record that the screen was opened with. Who opens it with nothing gets the record's defaults.</summary>
    public static TOpening Read<TOpening>(this object?[] arg)
        where TOpening : class, new() => arg.FirstOrDefault() as TOpening ?? new TOpening();
}
