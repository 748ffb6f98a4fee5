namespace Tavrin.Client.Core;

public static class AnimatorExtensionUtililty
{
    /// <summary>Whether the layer's current state has played to its end. What can't play has ended.</summary>
    public static bool IsEnd(this Animator? animator, int layer = 0) =>
        animator == null || layer < 0 || layer >= animator.LayerCount || animator.GetState(layer).NormalizedTime >= 1;
}
