namespace Tavrin.Client.Race;

/// <summary>A tool's node in a scene, which the game takes away.</summary>
public sealed class RaceDebugTimeScale : Component
{
    protected override void OnCreated() => Destroy(GameObject);
}

public sealed class RaceDebugManager : Component;
