using SkiaSharp;

namespace Tavrin.Content.Models;

/// <summary>The type faces that lie beside the builder.</summary>
static class Fonts
{
    public static readonly SKTypeface BlackItalic =
        SKTypeface.FromFile(Path.Combine(AppContext.BaseDirectory, "fonts", "Roboto-BlackItalic.ttf"))
        ?? throw new FileNotFoundException("Roboto-BlackItalic.ttf is missing beside the builder");
}
