using Tavrin.Content;

namespace Tavrin.Tests.Content;

/// <summary>The project's own sources, for tests of what is made of them.</summary>
internal static class Project
{
    public static string Root { get; } = FindRoot();

    public static Inputs Inputs() => Build();

    /// <summary>As a piece of content sees them.</summary>
    public static PieceBuild Build() => new(new Sources(Root), new Outputs(new Store(Path.Combine(Root, ".cache", "tests"))));

    private static string FindRoot()
    {
        string? folder = AppContext.BaseDirectory;
        while (folder is not null && !File.Exists(Path.Combine(folder, "Tavrin.slnx")))
            folder = Path.GetDirectoryName(folder);
        return folder ?? throw new DirectoryNotFoundException("the project's folder");
    }
}
