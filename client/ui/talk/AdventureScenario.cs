/*
 * Turns talk texts into pages that can be shown. Parse looks up each text id in TextTable, and
 * ParsePage cuts the first picture tag and the first speaker tag out of that text and keeps the
 * rest as the message. Take sorts the picture tag's arguments one by one; the description tells
 * backgrounds and sounds apart, so without one an argument can only be the rotation word or an
 * image.
 */
using System.Text.RegularExpressions;

namespace Tavrin.Client.Ui;

/// <summary>The pages of a talk. A page's text begins with who speaks, <c>[Wren]</c>, and what is seen,
/// <c>&lt;wren-explain:garage&gt;</c>.</summary>
public sealed partial class AdventureScenario
{
    public const string DEFAULT_BG_NAME = "CM_Talk_Bg1.png";
    private const string NO_ROTATION = "norotate",
        MENU_SHEET = "OutGame";

    public sealed class Page
    {
        public string image = "",
            speaker_name = "",
            message = "",
            bg_name = "",
            se_bundle = "";
        public bool is_reset_rotation;

        /// <summary>Below 1 = none.</summary>
        public int se_id;
    }

    public Page[] pages { get; private init; } = [];

    public static AdventureScenario? Parse(string? text_id, AdventureDescription? desc = null) =>
        string.IsNullOrEmpty(text_id) ? null : Parse([text_id], desc);

    public static AdventureScenario? Parse(List<string>? text_ids, AdventureDescription? desc = null) =>
        text_ids is null ? null : new AdventureScenario { pages = [.. text_ids.Select(id => ParsePage(TextTable.GetText(id), desc))] };

    internal static Page ParsePage(string text, AdventureDescription? desc)
    {
        var page = new Page();
        if (PictureTag().Match(text) is { Success: true } picture)
        {
            text = text.Replace(picture.Value, "");
            // "<wren-explain:garage>" gives the image "wren-explain" and the one argument
            // "garage"; whatever follows a second colon is dropped.
            string[] parts = picture.Value[1..^1].Split(':');
            page.image = parts.Length == 1 ? parts[0].Trim() : parts[0];
            if (parts.Length > 1)
                foreach (string argument in parts[1].Split(','))
                    Take(argument, page, desc);
        }
        if (SpeakerTag().Match(text) is { Success: true } speaker)
        {
            text = text.Replace(speaker.Value, "");
            page.speaker_name = speaker.Value[1..^1];
        }
        page.message = text;
        return page;
    }

    private static void Take(string argument, Page page, AdventureDescription? desc)
    {
        string token = argument.Trim();
        if (token == NO_ROTATION)
        {
            page.is_reset_rotation = true;
            return;
        }
        // The first match wins the background. Once it is set, later tokens are tried only as a
        // sound, then as an image.
        if (page.bg_name.Length == 0 && desc is not null && desc.GetBgDescription(token, out string place))
        {
            page.bg_name = place;
            return;
        }
        if (page.se_id <= 0 && desc is not null)
        {
            // "Door#Open" looks up "Open" and keeps "Door" as the bundle; a plain "Open" is looked
            // up whole and gets MENU_SHEET.
            string[] parts = token.Split('#');
            if (desc.GetSEDescription(parts.Length > 1 ? parts[1] : token, out int cue))
            {
                page.se_bundle = parts.Length > 1 ? parts[0] : MENU_SHEET;
                page.se_id = cue;
                return;
            }
        }
        // Reached with an empty image only when nothing stands before the colon, as in "<:wren>";
        // otherwise an unknown argument is ignored.
        if (page.image.Length == 0)
            page.image = argument;
    }

    [GeneratedRegex("<.+?>")]
    private static partial Regex PictureTag();

    [GeneratedRegex(@"\[.+?\]")]
    private static partial Regex SpeakerTag();
}
