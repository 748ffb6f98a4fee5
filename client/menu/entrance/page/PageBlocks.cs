/*
 * Turns HTML into a flat list of blocks in document order, so that a viewer needs to know nothing
 * of HTML. Read parses the text and ReadInside walks the tree: elements it knows become blocks,
 * while others, such as a div, are only entered and leave no trace of their own. The result list
 * is passed down through the helpers, which append to it, and no state is kept between calls.
 */
using AngleSharp.Dom;
using AngleSharp.Html.Parser;

namespace Tavrin.Client.Menu;

/// <summary>A part of a page: one line of text, a picture, or something to tap.</summary>
public sealed record PageBlock(PageBlock.BlockKind Kind, string Text, string Target = "", IReadOnlyList<string>? Cells = null)
{
    public enum BlockKind
    {
        Title,
        Heading,
        Text,
        Point,
        /// <summary>
        /// A table row: its texts are in the Cells list and Text stays empty.
        /// </summary>
        Cells,
        Picture,
        Link,
        Key,
    }
}

/// <summary>Reads the simple pages of the game's site: headings, text, lists, tables, pictures, links and buttons. Looks and scripts of the
/// page are left out.</summary>
public static class PageBlocks
{
    public static List<PageBlock> Read(string html)
    {
        List<PageBlock> blocks = [];
        if (new HtmlParser().ParseDocument(html).Body is { } body)
            ReadInside(body, blocks);
        return blocks;
    }

    private static void ReadInside(INode parent, List<PageBlock> blocks)
    {
        foreach (INode node in parent.ChildNodes)
        {
            // Bare text inside a container becomes a block of its own; nodes that are neither
            // element nor text, such as comments, are skipped.
            if (node is not IElement element)
            {
                if (node is IText text)
                    AddText(PageBlock.BlockKind.Text, text.Text, blocks);
                continue;
            }
            switch (element.LocalName)
            {
                case "script" or "style" or "head":
                    break;
                case "h1":
                    AddText(PageBlock.BlockKind.Title, element.TextContent, blocks);
                    break;
                case "h2" or "h3" or "h4" or "h5" or "h6":
                    AddText(PageBlock.BlockKind.Heading, element.TextContent, blocks);
                    break;
                case "p":
                    AddLine(PageBlock.BlockKind.Text, element, blocks);
                    break;
                case "li":
                    AddLine(PageBlock.BlockKind.Point, element, blocks);
                    break;
                case "a" or "button" or "img":
                    AddTarget(element, blocks);
                    break;
                case "tr":
                    // The row's direct children count, th and td alike. An empty cell stays as "",
                    // so later cells keep their column.
                    string[] cells = [.. element.Children.Select(static cell => Clean(cell.TextContent))];
                    if (cells.Length > 0)
                        blocks.Add(new PageBlock(PageBlock.BlockKind.Cells, Text: "", Target: "", cells));
                    break;
                default:
                    ReadInside(element, blocks);
                    break;
            }
        }
    }

    /// <summary>A line with one link or button is that one; those of a line with several follow it.</summary>
    private static void AddLine(PageBlock.BlockKind kind, IElement line, List<PageBlock> blocks)
    {
        IElement[] targets = [.. line.QuerySelectorAll("a[href], button[value], img[src]")];
        // A line reading "See news" in which only "news" links to /b becomes one Link block with
        // the text "See news" and the target /b, so the whole line can be tapped. A single picture
        // doesn't match and is added after the line's text.
        if (targets is [{ LocalName: "a" or "button" } only])
        {
            (PageBlock.BlockKind whole, string target) = TargetOf(only);
            blocks.Add(new PageBlock(whole, Clean(line.TextContent), target));
            return;
        }
        // The line's text includes the captions of its links: "A or B" with two links gives the
        // text "A or B", then a link "A" and a link "B".
        AddText(kind, line.TextContent, blocks);
        foreach (IElement target in targets)
            AddTarget(target, blocks);
    }

    private static void AddTarget(IElement element, List<PageBlock> blocks)
    {
        (PageBlock.BlockKind kind, string target) = TargetOf(element);
        // An element whose target is missing or empty adds nothing, not even its caption.
        if (target.Length > 0)
            blocks.Add(new PageBlock(kind, Clean(element.TextContent), target));
    }

    private static (PageBlock.BlockKind, string) TargetOf(IElement element) =>
        element.LocalName switch
        {
            "a" => (PageBlock.BlockKind.Link, element.GetAttribute("href") ?? ""),
            "button" => (PageBlock.BlockKind.Key, element.GetAttribute("value") ?? ""),
            _ => (PageBlock.BlockKind.Picture, element.GetAttribute("src") ?? ""),
        };

    private static void AddText(PageBlock.BlockKind kind, string text, List<PageBlock> blocks)
    {
        if (Clean(text) is { Length: > 0 } clean)
            blocks.Add(new PageBlock(kind, clean));
    }

    /// <summary>
    /// A null separator splits at any white space, so tabs and line breaks between words become one
    /// space, and text of white space alone becomes "".
    /// </summary>
    private static string Clean(string text) => string.Join(' ', text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));
}
