using System.Net;
using System.Text;
using System.Text.RegularExpressions;

namespace Tavrin.Server.Web;

/// <summary>
/// The pages that the client opens. They stand in pages.txt: "=" and the names of a page, its title, then its text with
/// "##" headings, "-" points and [links](Page). A name with an id behind it is the page for that id alone. The odds of a draw are written
/// from the numbers that it is drawn with.
/// </summary>
internal static partial class Pages
{
    private const string Template = """
        <!doctype html><html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
        <title>{0}</title><style>
        body {{ margin: 0; background: #0B4842; color: #10211F; font: 500 17px/1.45 Roboto, sans-serif; overflow-wrap: anywhere }}
        main {{ max-width: 40em; margin: 24px auto; padding: 24px 28px; background: #fff; border-radius: 12px 12px 0 12px }}
        h1 {{ display: inline-block; margin: 0 0 16px -12px; padding: 4px 14px; background: #FFCF24; font: italic 900 26px/1.2 Roboto, sans-serif }}
        h2 {{ margin: 22px 0 6px; font-size: 19px }} a {{ color: #14635A }} li {{ margin: 4px 0 }}
        table {{ border-collapse: collapse; width: 100% }} td, th {{ padding: 5px 8px; border-bottom: 1px solid #DFE8E4; text-align: left }}
        </style></head><body><main><h1>{0}</h1>{1}</main></body></html>
        """;

    private const string PlayersFolder = "$PlayersFolder$";

    private static readonly Lazy<Dictionary<string, (string Title, string Body)>> s_pages = new(Read);

    public static async Task AnswerAsync(GameServer server, HttpContext context, string name)
    {
        string? page =
            Farewell.IsFor(context, name) ? await server.Farewell.AnswerAsync(context)
            : name.StartsWith("Gasha", StringComparison.Ordinal) ? DrawOdds.Page(server, context.Request.Query)
            : name is "Information" ? News.Page(server, server.Options.Clock.GetUtcNow().ToUnixTimeSeconds())
            : s_pages.Value.TryGetValue(name + context.Request.Query["id"], out (string Title, string Body) found)
            || s_pages.Value.TryGetValue(name, out found)
                ? Wrap(found.Title, found.Body)
            : null;
        if (page is null)
        {
            context.Response.StatusCode = StatusCodes.Status404NotFound;
            page = Wrap("Nothing here", "<p>This page doesn't exist. <a href=\"HowToIndex\">How to play</a></p>");
        }
        page = page.Replace(PlayersFolder, NameOfFolder(server.Options, context));
        context.Response.ContentType = "text/html; charset=utf-8";
        await context.Response.WriteAsync(page);
    }

    /// <summary>The page is read at the machine on which the server runs.</summary>
    public static bool IsAtTheServer(HttpContext context) => context.Connection.RemoteIpAddress is { } from && IPAddress.IsLoopback(from);

    private static string NameOfFolder(ServerOptions options, HttpContext context)
    {
        string folder = options.PlayersFolder.Length > 0 ? options.PlayersFolder : options.Data;
        return folder.Length > 0 && IsAtTheServer(context)
            ? $"<b>{WebUtility.HtmlEncode(Path.GetFullPath(folder))}</b>"
            : "a folder of the PC that runs this server";
    }

    /// <param name="body">Finished HTML.</param>
    public static string Wrap(string title, string body) => string.Format(Template, WebUtility.HtmlEncode(title), body);

    private static Dictionary<string, (string, string)> Read()
    {
        Dictionary<string, (string, string)> pages = [];
        using StreamReader reader = new(Resources.Open("pages.txt"));
        foreach (string page in reader.ReadToEnd().Split("\n= ").Select(page => page.TrimStart('=', ' ')))
        {
            string[] lines = page.Split('\n', StringSplitOptions.RemoveEmptyEntries);
            foreach (string name in lines[0].Split(' ', StringSplitOptions.RemoveEmptyEntries))
                pages[name] = (lines[1], Body(lines.Skip(2)));
        }
        return pages;
    }

    private static string Body(IEnumerable<string> lines)
    {
        StringBuilder html = new();
        bool list = false;
        foreach (string line in lines)
        {
            bool point = line.StartsWith("- ", StringComparison.Ordinal);
            if (point != list)
            {
                html.Append(point ? "<ul>" : "</ul>");
                list = point;
            }
            string text = Link().Replace(WebUtility.HtmlEncode(line.TrimStart('#', '-', ' ')), "<a href=\"$2\">$1</a>");
            string tag =
                point ? "li"
                : line.StartsWith("## ", StringComparison.Ordinal) ? "h2"
                : "p";
            html.Append($"<{tag}>{text}</{tag}>");
        }
        return html.Append(list ? "</ul>" : "").ToString();
    }

    [GeneratedRegex(@"\[([^\]]+)\]\((\w+)\)")]
    private static partial Regex Link();
}
