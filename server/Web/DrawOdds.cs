using System.Globalization;
using System.Net;
using System.Text;
using Tavrin.Protocol.Master;
using Tavrin.Server.Shops;

namespace Tavrin.Server.Web;

/// <summary>What a draw gives and how likely each part is, from the numbers that draw.</summary>
internal static class DrawOdds
{
    private const string Progress = "map-";

    /// <summary>Names the page of those who have come as far. More parts come with the maps, so the odds differ.</summary>
    public static string PageFor(int clearedMap) => Progress + clearedMap;

    /// <summary>The page of the campaign that the address names anywhere; all of them without one.</summary>
    public static string Page(GameServer server, IQueryCollection query)
    {
        HashSet<string> named = [.. query.SelectMany(value => value.Value).OfType<string>()];
        int clearedMap = named
            .Where(name => name.StartsWith(Progress, StringComparison.Ordinal))
            .Select(name => int.TryParse(name[Progress.Length..], out int map) ? map : 0)
            .FirstOrDefault();
        List<DrawCampaign> campaigns = server.Draws.Campaigns.FindAll(campaign => campaign.OrderId > 0);
        List<DrawCampaign> asked = campaigns.FindAll(campaign => named.Contains(campaign.Id.ToString()));
        StringBuilder html = new();
        foreach (DrawCampaign campaign in asked.Count > 0 ? asked : campaigns)
            Write(html, server, campaign, clearedMap);
        if (server.Draws.OpensNext(clearedMap) is { } next)
        {
            html.Append(
                $"<p>More parts come when you clear {WebUtility.HtmlEncode(TextOf(server, $"TEXT_ID_WORLD_MAP_{next}"))} in the World. Then these odds change.</p>"
            );
        }
        return Pages.Wrap("Odds", html.ToString());
    }

    /// <summary>The rarities first, then every part. Draws with the same odds share a column.</summary>
    private static void Write(StringBuilder html, GameServer server, DrawCampaign campaign, int clearedMap)
    {
        List<(string Name, List<(int Stars, int Weight)> Odds)> columns = [("Each part", campaign.Options[0].Odds)];
        foreach (
            IGrouping<string, DrawOption> last in campaign
                .Options.Where(option => option.LastOdds.Count > 0)
                .GroupBy(option => string.Join(' ', option.LastOdds))
        )
        {
            string draws = campaign.HasSteps
                ? $"step {string.Join(" and ", last.Select(option => option.Step + 1))}"
                : string.Join(" and ", last.Select(option => option.Count));
            columns.Add(($"Last of {draws}", last.First().LastOdds));
        }
        html.Append($"<h2>{WebUtility.HtmlEncode(TextOf(server, $"TEXT_ID_GASHA_NAME_{campaign.Id}"))}</h2><table>");
        Row(html, "th", name: "", columns.Select(column => column.Name));
        foreach (int stars in columns.SelectMany(column => column.Odds).Select(odds => odds.Stars).Distinct().OrderDescending())
        {
            Row(
                html,
                "td",
                $"Rarity {stars}",
                columns.Select(column =>
                    Percent(
                        column.Odds.Where(odds => odds.Stars == stars).Sum(odds => odds.Weight)
                            / (double)column.Odds.Sum(odds => odds.Weight)
                    )
                )
            );
        }
        html.Append("</table><h2>Every part that can come</h2><p>Each chance is for the part in whatever rarity it comes.</p><table>");

        List<int> featured = server.Draws.Featured(
            campaign,
            campaign.Shown(server.Calendar, server.Options.Clock.GetUtcNow().ToUnixTimeSeconds()),
            clearedMap
        );
        List<Dictionary<int, double>> chances =
        [
            .. columns.Select(column => server.Draws.Chances(campaign, column.Odds, featured, clearedMap)),
        ];
        foreach (
            int package in chances
                .SelectMany(column => column.Keys)
                .Distinct()
                .OrderByDescending(featured.Contains)
                .ThenByDescending(package => chances[0].GetValueOrDefault(package))
        )
        {
            bool isFeatured = featured.Contains(package);
            Row(
                html,
                "td",
                NameOf(server, package) + (isFeatured ? " (featured)" : ""),
                chances.Select(column => Percent(column.GetValueOrDefault(package)))
            );
            if (isFeatured)
                Row(
                    html,
                    "td",
                    $"... with rarity {DrawRules.FeaturedStars}, as pictured",
                    columns.Select(column => Percent(AsPictured(column.Odds, package)))
                );
        }
        html.Append("</table>");

        double AsPictured(List<(int, int)> odds, int package) =>
            server.Draws.Chances(campaign, odds, featured, clearedMap, DrawRules.FeaturedStars).GetValueOrDefault(package);
    }

    private static void Row(StringBuilder html, string cell, string name, IEnumerable<string> values) =>
        html.Append(
            $"<tr><{cell}>{WebUtility.HtmlEncode(name)}</{cell}>{string.Concat(values.Select(value => $"<{cell}>{value}</{cell}>"))}</tr>"
        );

    private static string Percent(double part) => part == 0 ? "never" : string.Create(CultureInfo.InvariantCulture, $"{part * 100:0.##}%");

    private static string NameOf(GameServer server, int package) =>
        server.Masters.Find<ItemUnopenedContentsMaster>(package) is { } row
        && RaceCatalogue.Default.Parts.TryGetValue(row.contentsItemId, out CataloguePart? part)
            ? part.Name
            : package.ToString();

    private static string TextOf(GameServer server, string id) =>
        server.Masters.Rows<TextMaster>().FirstOrDefault(text => text.id == id)?.text ?? id;
}
