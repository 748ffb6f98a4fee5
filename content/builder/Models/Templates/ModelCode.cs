namespace Tavrin.Content.Models;

/// <summary>Names the code of a kind of model, so that a change to track doesn't build all machines again.</summary>
internal static class ModelCode
{
    /// <param name="folders">Besides shapes and templates, which all models use.</param>
    public static string[] Of(params IEnumerable<string> folders) =>
        [.. folders.Append("Geometry").Append("Templates").Select(f => "content/builder/Models/" + f)];
}
