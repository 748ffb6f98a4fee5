namespace Tavrin.Engine;

/// <summary>Advances all controllers once a frame, after updates and routines.</summary>
public sealed partial class AnimationService
{
    internal void Advance() { }
    internal void Sample(AnimationClip clip, GameObject target, float time) { }
}
