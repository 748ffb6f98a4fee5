using System.Globalization;
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Screens;

/// <summary>Edges and sizes as the language writes them, turned into anchors.</summary>
internal static class Places
{
    /// <summary>One axis: the two edges and the size as written; empty when nothing is said.</summary>
    public readonly record struct Axis(float AnchorLow, float AnchorHigh, float Low, float High, bool Fits = false);

    public static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    public static bool IsNumber(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out _);

    public static bool IsShare(string text) => text.EndsWith('%') && IsNumber(text[..^1]);

    public static float Share(string text) => Number(text[..^1]) / 100;

    /// <summary>One number, two (vertical, horizontal) or four (top, right, bottom, left).</summary>
    public static Vector4 Padding(string text)
    {
        if (text.Length == 0)
            return Vector4.Zero;
        float[] n = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Number)];
        return n.Length switch
        {
            1 => new Vector4(n[0]),
            2 => new Vector4(n[0], n[1], n[0], n[1]),
            4 => new Vector4(n[0], n[1], n[2], n[3]),
            _ => throw new FormatException("padding has one, two or four numbers"),
        };
    }

    /// <param name="low">Distance from the left or the lower edge.</param>
    /// <param name="fillLow">Where the element begins when nothing is said.</param>
    public static Axis Along(string low, string high, string size, float fillLow = 0, float fillHigh = 0)
    {
        if (IsShare(low) && high.Length == 0) // a share of the parent moves the anchor
        {
            Axis at = Along("0", high: "", size);
            return at with { AnchorLow = at.AnchorLow + Share(low), AnchorHigh = at.AnchorHigh + Share(low) };
        }
        bool share = IsShare(size),
            number = IsNumber(size);
        float length = number ? Number(size) : 0,
            part = share ? Share(size) : 0;
        if (low.Length > 0 && high.Length > 0)
            return new Axis(0, 1, Number(low), -Number(high));
        if (low.Length > 0)
            return share
                ? new Axis(0, part, Number(low), Number(low))
                : new Axis(AnchorLow: 0, AnchorHigh: 0, Number(low), Number(low) + length, !number);
        if (high.Length > 0)
            return share
                ? new Axis(1 - part, 1, -Number(high), -Number(high))
                : new Axis(1, 1, -Number(high) - length, -Number(high), !number);
        if (share)
            return new Axis(0.5f - part / 2, 0.5f + part / 2, 0, 0);
        if (number || size == "fit")
            return new Axis(0.5f, 0.5f, -length / 2, length / 2, !number);
        return new Axis(0, 1, fillLow, -fillHigh);
    }

    public static RectData Rect(Axis x, Axis y, Vector2 pivot)
    {
        Vector2 low = new(x.Low, y.Low),
            size = new Vector2(x.High, y.High) - low;
        return new RectData
        {
            AnchorMin = new Vector2(x.AnchorLow, y.AnchorLow),
            AnchorMax = new Vector2(x.AnchorHigh, y.AnchorHigh),
            Pivot = pivot,
            Size = size,
            Position = low + size * pivot,
        };
    }
}
