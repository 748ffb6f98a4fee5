/*
 * Looks up files below one root and remembers the answers. Find lists paths and Hash stamps
 * contents; both keep their first answer for the life of the instance, so a file that changes
 * later still shows its old hash, while Read goes to the disk on each call. CodeStamp builds on
 * both.
 */
using System.Collections.Concurrent;

namespace Tavrin.Content;

/// <summary>The project's files as this run finds them: each is hashed once.</summary>
internal sealed class Sources(string root)
{
    private readonly ConcurrentDictionary<string, string> m_hashes = new();
    private readonly ConcurrentDictionary<(string, string), IReadOnlyList<string>> m_lists = new();

    public byte[] Read(string path) => File.ReadAllBytes(Path.Combine(root, path));

    /// <summary>
    /// A missing file doesn't throw here as it does in Read; its answer is kept too, even if the
    /// file appears later.
    /// </summary>
    public string Hash(string path) => m_hashes.GetOrAdd(path, p =>
        {
            string full = Path.Combine(root, p);
            return File.Exists(full) ? Hashing.Of(File.ReadAllBytes(full)) : "";
        });

    public IReadOnlyList<string> Find(string folder, string pattern) => m_lists.GetOrAdd((folder, pattern), key =>
        {
            string full = Path.Combine(root, key.Item1);
            if (!Directory.Exists(full))
                return [];
            var found = new List<string>();
            foreach (string file in Directory.EnumerateFiles(full, key.Item2, SearchOption.AllDirectories))
            {
                string path = Path.GetRelativePath(root, file).Replace('\\', '/');
                // Needs the slashes from the line above: server/obj/A.cs is dropped,
                // server/object/A.cs stays.
                if (!path.Contains("/bin/") && !path.Contains("/obj/"))
                    found.Add(path);
            }
            // The file system promises no order, and CodeStamp joins the paths as they come, so
            // unsorted lists could change the stamp without any change in the code.
            found.Sort(StringComparer.Ordinal);
            return found;
        });

    /// <summary>One stamp for all code below some folders, and for single files such as "content/race/catalogue.json".</summary>
    public string CodeStamp(IEnumerable<string> code) =>
        Hashing.Of(
            string.Join(
                '\n',
                code.SelectMany(path =>
                        Path.HasExtension(path) ? Find(Path.GetDirectoryName(path)!, Path.GetFileName(path)) : Find(path, "*.cs")
                    )
                    .Select(path => path + Hash(path))
            )
        );
}
