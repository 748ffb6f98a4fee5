/*
 * Compares the pictures that were made with those that the client's code and the data tables ask
 * for, and reports a problem for each one missing. CheckCode searches one C# file for calls of the
 * sprite loaders, while CheckData follows the links listed in a table of its own. Both compare
 * with Known, the paths written by the menu pictures and the cast, so those steps have to run
 * first.
 */
using System.Text.RegularExpressions;
using Tavrin.Content.Pictures;
using Tavrin.Content.Tables;

namespace Tavrin.Content.Checks;

/// <summary>Finds pictures that tables and code name and that nobody has drawn.</summary>
internal sealed partial class PictureCheckStep : Step
{
    private const string Asked = "content/pictures/asked.tsv";

    /// <summary>Where the client's loaders look.</summary>
    private static readonly Dictionary<string, string> s_loaders = new()
    {
        ["Common"] = "Menu/Common",
        ["Character"] = "Menu/Illust",
        ["Workshop"] = "Menu/WorkShop",
        ["HomeBannerCreative"] = "Menu/Creative/Banner_Home",
        ["WorldCreative"] = "Menu/Creative/Banner_World",
        ["GashaCreative"] = "Menu/Creative/Gasha",
        ["LogInCreative"] = "Menu/Creative/LogInBonus",
        ["ExchangeShopCreative"] = "Menu/Creative/ExchangeShop",
        ["UserCupCreative"] = "Menu/Creative/UserCup",
        ["EmblemIcon"] = "Menu/Emblem",
    };

    public override string Name => "picture-check";

    public override IReadOnlyList<string> After => ["tables", "menu pictures", "cast"];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        inputs
            .Find("client", "*.cs")
            .Select(path => new Piece(path, build => CheckCode(build, path), Given: path))
            .Append(new Piece("data", CheckData));

    private static void CheckData(PieceBuild build)
    {
        HashSet<string> known = Known(build);
        // Each link names a set of rows, a field in them and the beginning of a picture's path;
        // the field's value completes that path.
        foreach (Tsv.Row link in Tsv.Read(build, Asked).Rows)
        {
            // An empty value or "0" asks for no picture. A number may also be drawn with a leading
            // zero, so 7 is satisfied by 7.png or 07.png. Distinct keeps a value that many rows
            // share from being reported again and again.
            foreach (
                string name in MenuPicturesStep
                    .AllRows(build, link, link["rows"])
                    .Select(row => row.GetValueOrDefault(link["field"], ""))
                    .Distinct()
                    .Where(name =>
                        name is not ("" or "0")
                        && !known.Contains($"{link["picture"]}{name}.png")
                        && !known.Contains($"{link["picture"]}0{name}.png")
                    )
            )
            {
                build.Problem(Asked, link.Line, $"{link["rows"]} asks for {link["picture"]}{name}");
            }
        }
    }

    private static void CheckCode(PieceBuild build, string path)
    {
        string text = build.Text(path);
        // A cheap test that spares most files the regular expression, whose matches all contain
        // this text.
        if (!text.Contains("Sprite("))
            return;
        // Loaders whose kind isn't in s_loaders are passed over.
        foreach (Match call in Loader().Matches(text).Where(call => s_loaders.ContainsKey(call.Groups[1].Value)))
        {
            string name = $"{s_loaders[call.Groups[1].Value]}/Texture/{call.Groups[2].Value}";
            // The third group is what follows the name. A lone quote means that the name is whole,
            // as in "icon"; for "icon_" + id or $"icon_{id}" it is something else, and the name is
            // just a beginning.
            bool family = call.Groups[3].Value != "\""; // completed when it runs
            // Asked for here and not at the top, so that a file without such calls doesn't record
            // the lists of pictures among its reads.
            HashSet<string> known = Known(build);
            // For a beginning, one picture that starts with it is enough, since the full name
            // isn't known here. A whole name must exist exactly.
            if (family ? !known.Any(picture => picture.StartsWith(name, StringComparison.Ordinal)) : !known.Contains(name + ".png"))
            {
                build.Problem(path, text.AsSpan(0, call.Index).Count('\n') + 1, $"there is no picture {name}{(family ? "..." : "")}");
            }
        }
    }

    private static HashSet<string> Known(PieceBuild build) => [.. build.AllFrom("menu pictures"), .. build.AllFrom("cast")];

    [GeneratedRegex("""\bLoad(\w+?)Sprite\([^;"]*"(\w+)("\s*\+|.)""")]
    private static partial Regex Loader();
}
