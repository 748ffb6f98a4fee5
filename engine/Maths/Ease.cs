/*
 * Easing curves are looked up by name, ignoring case, and handed out as shared functions without
 * state. They don't clamp their input, so callers should keep t within 0..1. Results can still
 * leave that range: at 0.5 inBack gives about -0.09 and outBack about 1.09. The expo curves treat
 * one end apart, since 2^-10 would leave them about 0.001 short of it.
 */
namespace Tavrin.Engine;

/// <summary>How a value runs from one key to the next: by name, from 0 to 1.</summary>
public static class Ease
{
    public delegate float Curve(float t);

    private static readonly Dictionary<string, Curve> s_curves = new(StringComparer.OrdinalIgnoreCase)
    {
        ["linear"] = static t => t,
        ["step"] = static t => t >= 1 ? 1 : 0,
        ["inQuad"] = static t => t * t,
        ["outQuad"] = static t => t * (2 - t),
        ["inOutQuad"] = static t => t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t),
        ["inCubic"] = static t => t * t * t,
        ["outCubic"] = static t => 1 - (1 - t) * (1 - t) * (1 - t),
        ["inOutCubic"] = static t => t < 0.5f ? 4 * t * t * t : 1 - 4 * (1 - t) * (1 - t) * (1 - t),
        ["inExpo"] = static t => t <= 0 ? 0 : MathF.Pow(2, 10 * t - 10),
        ["outExpo"] = static t => t >= 1 ? 1 : 1 - MathF.Pow(2, -10 * t),
        ["inBack"] = static t => t * t * (2.70158f * t - 1.70158f),
        ["outBack"] = static t => 1 + 2.70158f * (t - 1) * (t - 1) * (t - 1) + 1.70158f * (t - 1) * (t - 1),
        ["smooth"] = static t => t * t * (3 - 2 * t),
    };

    /// <summary>Unknown names run evenly.</summary>
    public static Curve Named(string name) => s_curves.TryGetValue(name, out Curve? curve) ? curve : s_curves["linear"];
}
