/*
 * Computes eased values as pure functions of time, start, target and duration, without state. The
 * four polynomial families pass their exponent to Power; the others hold their own formulas. In
 * starts slowly, Out ends slowly, and InOut joins a half-sized In and Out at the middle of the
 * duration. The duration must not be 0: the float division does not throw but gives NaN or
 * infinity, which then spreads to whatever uses the value.
 */
namespace Tavrin.Client.Core;

/// <summary>
/// Robert Penner's curves from a start to a target value over a duration. Time is not clamped; before 0 and after the duration the
/// formula goes on. Exponential curves miss their ends by a thousandth.
/// </summary>
public static class Easing
{
    public static float Linear(float t, float start, float target, float duration) => start + (target - start) * t / duration;

    public static class Quadratic
    {
        public static float In(float t, float start, float target, float duration) => Power.In(2, t, start, target, duration);

        public static float Out(float t, float start, float target, float duration) => Power.Out(2, t, start, target, duration);

        public static float InOut(float t, float start, float target, float duration) => Power.InOut(2, t, start, target, duration);
    }

    public static class Cubic
    {
        public static float In(float t, float start, float target, float duration) => Power.In(3, t, start, target, duration);

        public static float Out(float t, float start, float target, float duration) => Power.Out(3, t, start, target, duration);

        public static float InOut(float t, float start, float target, float duration) => Power.InOut(3, t, start, target, duration);
    }

    public static class Quartic
    {
        public static float In(float t, float start, float target, float duration) => Power.In(4, t, start, target, duration);

        public static float Out(float t, float start, float target, float duration) => Power.Out(4, t, start, target, duration);

        public static float InOut(float t, float start, float target, float duration) => Power.InOut(4, t, start, target, duration);
    }

    public static class Quintic
    {
        public static float In(float t, float start, float target, float duration) => Power.In(5, t, start, target, duration);

        public static float Out(float t, float start, float target, float duration) => Power.Out(5, t, start, target, duration);

        public static float InOut(float t, float start, float target, float duration) => Power.InOut(5, t, start, target, duration);
    }

    public static class Sinusoidal
    {
        /// <summary>
        /// The cosine falls from 1 to 0 over the duration, so the distance still missing from the
        /// target shrinks from all to nothing.
        /// </summary>
        public static float In(float t, float start, float target, float duration) =>
            target - (target - start) * MathF.Cos(t / duration * MathF.PI / 2);

        public static float Out(float t, float start, float target, float duration) =>
            start + (target - start) * MathF.Sin(t / duration * MathF.PI / 2);

        public static float InOut(float t, float start, float target, float duration) =>
            start + (target - start) / 2 * (1 - MathF.Cos(MathF.PI * t / duration));
    }

    public static class Exponential
    {
        /// <summary>
        /// At time 0 the factor is 2^-10, so a curve from 0 to 100 starts at about 0.098 and
        /// reaches 100 exactly.
        /// </summary>
        public static float In(float t, float start, float target, float duration) =>
            start + (target - start) * MathF.Pow(2, 10 * (t / duration - 1));

        /// <summary>
        /// Mirror of In: exact at the start, while a curve from 0 to 100 ends at about 99.902.
        /// </summary>
        public static float Out(float t, float start, float target, float duration) =>
            start + (target - start) * (1 - MathF.Pow(2, -10 * t / duration));

        public static float InOut(float t, float start, float target, float duration)
        {
            float w = t / (duration / 2),
                half = (target - start) / 2;
            // Both halves give start + half at w = 1, so there is no jump. The ends miss by half /
            // 1024: from 0 to 100 the last value is about 99.951.
            return w < 1 ? start + half * MathF.Pow(2, 10 * (w - 1)) : start + half * (2 - MathF.Pow(2, -10 * (w - 1)));
        }
    }

    public static class Circular
    {
        public static float In(float t, float start, float target, float duration)
        {
            // Must stay within -1 and 1, otherwise the root is taken of a negative number and the
            // result is NaN. A time even slightly past the duration does that, so callers clamp it
            // first.
            float u = t / duration;
            return start + (target - start) * (1 - MathF.Sqrt(1 - u * u));
        }

        public static float Out(float t, float start, float target, float duration)
        {
            // Runs from -1 to 0, which keeps the root valid up to twice the duration; past the
            // duration the value turns back towards the start.
            float u = t / duration - 1;
            return start + (target - start) * MathF.Sqrt(1 - u * u);
        }

        public static float InOut(float t, float start, float target, float duration)
        {
            float w = t / (duration / 2),
                half = (target - start) / 2;
            // w runs from 0 to 2. The second half measures from its end, w - 2, so its root grows
            // from 0 to 1 and the value from the middle to the target.
            return w < 1 ? start + half * (1 - MathF.Sqrt(1 - w * w)) : start + half * (1 + MathF.Sqrt(1 - (w - 2) * (w - 2)));
        }
    }

    // The polynomial families differ in their power only.
    private static class Power
    {
        public static float In(int power, float t, float start, float target, float duration) =>
            start + (target - start) * MathF.Pow(t / duration, power);

        /// <summary>
        /// From 0 to 100 at half time the base is -0.5: power 2 gives 100 - 25 = 75, power 3 gives
        /// 100 - 12.5 = 87.5.
        /// </summary>
        public static float Out(int power, float t, float start, float target, float duration) =>
            target + (target - start) * Sign(power) * MathF.Pow(t / duration - 1, power);

        public static float InOut(int power, float t, float start, float target, float duration)
        {
            float w = t / (duration / 2),
                half = (target - start) / 2;
            // With power 2 from 0 to 100, a quarter of the time gives w = 0.5 and 12.5, three
            // quarters give w = 1.5 and 87.5.
            return w < 1 ? start + half * MathF.Pow(w, power) : target + half * Sign(power) * MathF.Pow(w - 2, power);
        }

        /// <summary>
        /// The base in Out is negative during the curve. An odd power keeps that minus, an even one
        /// loses it, so it is put back here; otherwise the curve would come to the target from the
        /// far side.
        /// </summary>
        private static int Sign(int power) => power % 2 == 0 ? -1 : 1;
    }
}
