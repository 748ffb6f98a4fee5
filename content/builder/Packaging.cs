namespace Tavrin.Content;

/// <summary>Writes what was built to the folder that the game and its server read.</summary>
internal static class Packaging
{
    /// <summary>Writes only files whose bytes differ and removes those that nothing makes any more.</summary>
    public static void Write(Builder builder, string folder)
    {
        Directory.CreateDirectory(folder);
        var wanted = new HashSet<string>(StringComparer.Ordinal);
        foreach (Stored made in builder.Made)
        {
            string? path = made.Place switch
            {
                Place.BuiltIn => Path.Combine(folder, "resources", made.Path + "." + made.Type),
                Place.Bundle => Path.Combine(folder, "bundles", made.Bundle, made.Path),
                Place.Server => Path.Combine(folder, "server", made.Path),
                _ => null,
            };
            if (path is null)
            {
                continue;
            }
            wanted.Add(path);
            if (!File.Exists(path) || Hashing.Of(File.ReadAllBytes(path)) != made.Hash)
            {
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                Store.Replace(path, builder.Store.Read(made.Hash));
            }
        }
        foreach (string old in Directory.GetFiles(folder, "*", SearchOption.AllDirectories))
        {
            if (!wanted.Contains(old))
            {
                File.Delete(old);
            }
        }
    }
}
