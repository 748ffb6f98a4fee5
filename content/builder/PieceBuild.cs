using System.Text;
using Tavrin.Engine;

namespace Tavrin.Content;

/// <summary>Where something that was built goes.</summary>
public enum Place
{
    /// <summary>Ships with the game and is loaded by its path.</summary>
    BuiltIn,

    /// <summary>A bundle that the game downloads.</summary>
    Bundle,

    /// <summary>A file for the local server.</summary>
    Server,

    /// <summary>Only read by other steps.</summary>
    Between,
}

/// <summary>Something that was built. <c>Bundle</c> is empty for everything that isn't downloaded.</summary>
public sealed record Made(Place Place, string Bundle, string Path, string Type, byte[] Data);

/// <summary>What a piece works with: it reads sources, writes assets and reports problems.</summary>
public sealed class PieceBuild : Inputs
{
    private readonly List<Made> m_made = [];
    private readonly List<Problem> m_problems = [];

    internal PieceBuild(Sources sources, Outputs outputs)
        : base(sources, outputs) { }

    internal IReadOnlyList<Made> Made => m_made;

    internal IReadOnlyList<Problem> Problems => m_problems;

    /// <summary>Adds a resource that ships with the game.</summary>
    /// <param name="path">The path by which the game loads it, without an ending: "Menu/Common/ButtonLayout".</param>
    /// <param name="kind">The engine's word for this kind of asset: "text", "texture", "mesh" ...</param>
    public void BuiltIn(string path, string kind, byte[] data) => m_made.Add(new Made(Place.BuiltIn, Bundle: "", path, kind, data));

    public void BuiltIn<T>(string path, T asset)
        where T : class => BuiltIn(path, AssetForms.KindOf(typeof(T)), AssetForms.Write(asset));

    /// <summary>Adds an asset to a bundle that the game downloads.</summary>
    /// <param name="bundle">The bundle's name, which is also its folder: "Menu/Icon".</param>
    /// <param name="path">The path below that folder, with its ending: "Texture/Large/30100000.png".</param>
    /// <param name="kind">As for built-in resources.</param>
    public void Bundle(string bundle, string path, string kind, byte[] data) =>
        m_made.Add(new Made(Place.Bundle, bundle, path, kind, data));

    public void Bundle<T>(string bundle, string path, T asset)
        where T : class => Bundle(bundle, path, AssetForms.KindOf(typeof(T)), AssetForms.Write(asset));

    /// <summary>Adds a file that the local server reads.</summary>
    public void Server(string path, byte[] data) => m_made.Add(new Made(Place.Server, Bundle: "", path, "file", data));

    public void Server(string path, string text) => Server(path, Encoding.UTF8.GetBytes(text));

    /// <summary>Adds something that only other steps read.</summary>
    public void Between(string path, byte[] data) => m_made.Add(new Made(Place.Between, Bundle: "", path, "file", data));

    /// <summary>Reports a fault that doesn't keep the piece from being built.</summary>
    public void Problem(string file, int line, string message) => m_problems.Add(new Problem(file, line, message));
}
