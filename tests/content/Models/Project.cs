namespace Tavrin.Tests.Content.Models;

internal static class Project
{
    /// <summary>The folder that holds content/: the tests look at the real tables.</summary>
    public static readonly string Root = Find(AppContext.BaseDirectory);

    private static string Find(string folder) =>
        File.Exists(Path.Combine(folder, "Tavrin.slnx"))
            ? folder
            : Find(Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("the tests run outside the project"));
}
