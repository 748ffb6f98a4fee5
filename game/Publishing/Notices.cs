// Compiled by itself, without the project's settings.
#nullable enable
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Xml.Linq;
using Microsoft.Build.Framework;
using Microsoft.Build.Utilities;

/// <summary>
/// Part of the build: writes down whose work a published game contains, with the licence texts that each package brings along. For a
/// package without one the text comes from the folder of licences, by its short name; what a package itself contains of others and doesn't
/// tell stands there under the package's name.
/// </summary>
public sealed class Notices : Task
{
    private const string Rule = "================================================================================";

    /// <summary>What is published, as it lies in the packages.</summary>
    [Required]
    public ITaskItem[] Files { get; set; } = [];

    [Required]
    public string Licences { get; set; } = "";

    [Required]
    public string Target { get; set; } = "";

    public override bool Execute()
    {
        // The rooms of this project count as packages too.
        var packages = Files
            .Where(file => file.GetMetadata("NuGetPackageId") is { Length: > 0 } name && !name.StartsWith("Tavrin."))
            .GroupBy(file => file.GetMetadata("NuGetPackageId"), StringComparer.OrdinalIgnoreCase)
            .OrderBy(package => package.Key, StringComparer.OrdinalIgnoreCase)
            .Select(package => (Name: package.Key, Text: TextOf(package.Key, package.First().GetMetadata("FullPath"))))
            .ToList();
        var lines = new List<string>
        {
            "Tavrin stands on the work of others. These are their names and the terms under which they gave it.",
        };
        // Packages of one house often bring the same pages.
        foreach (var same in packages.GroupBy(package => package.Text))
            lines.AddRange(["", Rule, string.Join(", ", same.Select(package => package.Name)), Rule, "", same.Key]);
        if (!Log.HasLoggedErrors)
            File.WriteAllLines(Target, lines);
        return !Log.HasLoggedErrors;
    }

    private string TextOf(string name, string file)
    {
        string? folder = Path.GetDirectoryName(file);
        while (folder is not null && Directory.GetFiles(folder, "*.nuspec").Length == 0)
            folder = Path.GetDirectoryName(folder);
        if (folder is null)
        {
            Log.LogError($"{name}: its package isn't found, and so no licence");
            return "";
        }
        XElement about = XDocument.Load(Directory.GetFiles(folder, "*.nuspec")[0]).Root!.Elements().First();
        string Of(string field) => about.Elements().FirstOrDefault(e => e.Name.LocalName == field)?.Value.Trim() ?? "";

        var texts = new List<string> { Of("copyright") is { Length: > 0 } owner ? owner : "Copyright (c) " + Of("authors") };
        string[] own = Directory.GetFiles(folder).OrderBy(path => path, StringComparer.OrdinalIgnoreCase).ToArray();
        string[] licence = own.Where(path => Path.GetFileName(path).StartsWith("LICENSE", StringComparison.OrdinalIgnoreCase)).ToArray();
        texts.AddRange(licence.Select(File.ReadAllText));
        string extra = Path.Combine(Licences, name + ".txt");
        if (File.Exists(extra))
            texts.Add(File.ReadAllText(extra));
        if (licence.Length == 0)
        {
            foreach (string term in Of("license").Split([" AND "], StringSplitOptions.None))
            {
                string text = Path.Combine(Licences, term + ".txt");
                if (File.Exists(text))
                    texts.Add(File.ReadAllText(text));
                else
                    Log.LogError($"{name}: no text for its licence '{term}' in {Licences}");
            }
        }
        texts.AddRange(
            own.Where(path => Path.GetFileName(path).StartsWith("THIRD-PARTY", StringComparison.OrdinalIgnoreCase)).Select(File.ReadAllText)
        );
        return string.Join("\n\n", texts.Select(text => text.Replace("\r\n", "\n").Trim()));
    }
}
