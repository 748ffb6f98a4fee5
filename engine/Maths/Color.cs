/*
 * Colours are kept as floats and turned to and from packed integers and hex text. Both ways in
 * from bytes end in FromBytes, while Packed goes out through Byte, which clamps. Calculations
 * don't clamp the channels, so values outside 0..1 last until packing.
 */
using System.Globalization;

namespace Tavrin.Engine;

/// <summary>sRGB colour with alpha, each 0..1.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1),
        Black = new(0, 0, 0),
        Clear = new(0, 0, 0, 0),
        Red = new(1, 0, 0),
        Green = new(0, 1, 0),
        Blue = new(0, 0, 1),
        Gray = new(0.5f, 0.5f, 0.5f);

    public Color WithAlpha(float a) => new(R, G, B, a);

    public static Color Lerp(Color a, Color b, float t)
    {
        // Outside 0..1 the result stays at a or b instead of running past them.
        t = Math.Clamp(t, 0, 1);
        return new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);
    }

    /// <summary>
    /// Alpha is multiplied too, so two half transparent colours give 0.25.
    /// </summary>
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>Bytes r, g, b, a from low to high.</summary>
    public uint Packed => Byte(R) | Byte(G) << 8 | Byte(B) << 16 | Byte(A) << 24;

    public static Color FromPacked(uint c) => FromBytes((byte)c, (byte)(c >> 8), (byte)(c >> 16), (byte)(c >> 24));

    public static Color FromBytes(byte r, byte g, byte b, byte a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    /// <summary>"RRGGBB" or "RRGGBBAA", with or without #.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        if (text.StartsWith("#"))
            text = text[1..];
        // What the caller gets along with false.
        color = White;
        if (text.Length is not (6 or 8) || !uint.TryParse(text, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint value))
            return false;
        // Six digits get full alpha below them: FF8000 becomes FF8000FF, and both lengths are then
        // read alike.
        if (text.Length == 6)
            value = value << 8 | 255;
        // Red is the highest byte here but the lowest in Packed, so the parsed number can't go to
        // FromPacked.
        color = FromBytes((byte)(value >> 24), (byte)(value >> 16), (byte)(value >> 8), (byte)value);
        return true;
    }

    /// <summary>A name such as "red", or # with six or eight digits.</summary>
    public static bool TryParseName(ReadOnlySpan<char> text, out Color color) => TextTags.TryColor(text, out color);

    /// <summary>
    /// For text that must be right: throws where TryParse returns false.
    /// </summary>
    public static Color Parse(ReadOnlySpan<char> text) =>
        TryParse(text, out Color color) ? color : throw new FormatException($"'{text}' is no colour");

    /// <summary>
    /// Adding a half before the cast cuts off rounds to the nearest: 0.5 gives 127.5, then 128.
    /// Clamping first keeps each channel within its eight bits.
    /// </summary>
    private static uint Byte(float v) => (uint)(Math.Clamp(v, 0, 1) * 255 + 0.5f);
}
