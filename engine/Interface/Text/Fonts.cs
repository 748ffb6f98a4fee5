using SkiaSharp;

namespace Tavrin.Engine;

/// <summary>The faces that ship with the engine by name, then whatever the system has for characters that they lack.</summary>
internal static class Fonts
{
    /// <summary>Size of the system's glyphs beside the own faces.</summary>
    private const float FallbackScale = 0.92f;
    private static readonly Dictionary<string, FontFace> s_faces = [];
    private static readonly Dictionary<int, FontFace?> s_by_character = [];
    private static readonly List<FontFace> s_fallbacks = [];
    private static List<string>? s_files;

    public static FontFace Named(string name)
    {
        if (s_faces.TryGetValue(name, out FontFace? known))
            return known;
        Stream? data = typeof(Fonts).Assembly.GetManifestResourceStream("Fonts/Roboto-" + name);
        if (data is null)
        {
            Log.Once(LogLevel.Warning, $"unknown font '{name}'");
            return s_faces[name] = Named("Medium");
        }
        using (data)
            return s_faces[name] = new FontFace(name, SKData.Create(data));
    }

    /// <summary>The face that has a character: the wished one, else one of the system's, else the wished one with its empty box.</summary>
    public static FontFace For(int codepoint, FontFace wished)
    {
        if (codepoint < 0x250 || wished.Has(codepoint))
            return wished;
        if (!s_by_character.TryGetValue(codepoint, out FontFace? found))
            s_by_character[codepoint] = found = FindInSystem(codepoint);
        return found ?? wished;
    }

    private static FontFace? FindInSystem(int codepoint)
    {
        foreach (FontFace face in s_fallbacks)
            if (face.Has(codepoint))
                return face;
        s_files ??= ListFiles();
        while (s_files.Count > 0)
        {
            string file = s_files[0];
            s_files.RemoveAt(0);
            try
            {
                var face = new FontFace(Path.GetFileName(file), SKData.Create(file), 0, FallbackScale);
                s_fallbacks.Add(face);
                if (face.Has(codepoint))
                    return face;
            }
            catch (Exception e) when (e is InvalidDataException or IOException or UnauthorizedAccessException) { }
        }
        return null;
    }

    /// <summary>Font files of the system: heavy upright Japanese faces first, since the interface's own texts are heavy.</summary>
    private static List<string> ListFiles()
    {
        string[] folders =
            OperatingSystem.IsWindows() ? [Environment.GetFolderPath(Environment.SpecialFolder.Fonts)]
            : OperatingSystem.IsMacOS() ? ["/System/Library/Fonts", "/Library/Fonts"]
            :
            [
                "/usr/share/fonts",
                "/usr/local/share/fonts",
                Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".local/share/fonts"),
            ];
        // The last two W names: macOS may keep the accents of such letters as letters of their own.
        string[] first =
        [
            "NotoSansCJK-Black",
            "NotoSansJP-Black",
            "NotoSansCJK-Bold",
            "NotoSansJP-Bold",
            "YuGothB",
            "meiryob",
            "ヒラギノ角ゴシック W8",
            "ヒラギノ角ゴシック W6",
            "ヒラキ\u3099ノ角コ\u3099シック W8",
            "ヒラキ\u3099ノ角コ\u3099シック W6",
            "NotoSansCJK",
            "NotoSansJP",
            "ipag",
            "TakaoGothic",
            "VL-Gothic",
            "msgothic",
        ];
        return
        [
            .. folders
                .Where(Directory.Exists)
                .SelectMany(f =>
                    Directory.EnumerateFiles(f, "*", new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true })
                )
                .Where(f =>
                    Path.GetExtension(f).ToLowerInvariant() is ".ttf" or ".ttc" or ".otf" && !f.Contains("Italic") && !f.Contains("Oblique")
                )
                .OrderBy(f =>
                    Array.FindIndex(first, n => Path.GetFileName(f).StartsWith(n, StringComparison.OrdinalIgnoreCase)) is var at && at < 0
                        ? first.Length
                        : at
                )
                .ThenBy(f => f.Contains("Sans") ? 0 : 1)
                .ThenBy(f => f.Contains("Bold") ? 0 : 1)
                .ThenBy(f => f, StringComparer.Ordinal),
        ];
    }
}
