/*
 * Loads a type face from the resources embedded in the engine's assembly into a static field, and
 * throws with the face's name when the resource is missing.
 */
using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>The type faces that ship with the game.</summary>
internal static class Fonts
{
    public static readonly SKTypeface BlackItalic = Load("BlackItalic");

    private static SKTypeface Load(string name)
    {
        using Stream data = typeof(Engine.App).Assembly.GetManifestResourceStream("Fonts/Roboto-" + name)
            ?? throw new FileNotFoundException($"the type face {name} doesn't ship with the engine");
        return SKTypeface.FromStream(data);
    }
}
