using System.Text;
using Tavrin.Protocol.Master;
using Tavrin.Server.Races;
using Tavrin.Server.Shops;

namespace Tavrin.Server.Web;

/// <summary>What a draw gives and how likely it is, straight from the numbers that draw.</summary>
static class DrawOdds
{
    /// <summary>The page of the campaign that the address names anywhere; all of them without one.</summary>
    public static string Page(GameServer server, IQueryCollection query)
    {
        DrawRules rules = server.Draws;
        HashSet<string> named = [.. query.SelectMany(value => value.Value).OfType<string>()];
        List<DrawCampaign> campaigns = rules.Campaigns.FindAll(campaign => campaign.OrderId > 0);
        List<DrawCampaign> asked = campaigns.FindAll(campaign => named.Contains(campaign.Id.ToString()));
        StringBuilder html = new();
        foreach (DrawCampaign campaign in asked.Count > 0 ? asked : campaigns)
        {
            html.Append($"<h2>{campaign.Name}</h2><table><tr><th>Draws</th>");
            int[] stars = [.. campaign.Options.SelectMany(option => option.Odds.Concat(option.LastOdds)).Select(odds => odds.Stars).Distinct().Order()];
            html.Append(string.Concat(stars.Select(star => $"<th>Rarity {star}</th>"))).Append("</tr>");
            foreach (DrawOption option in campaign.Options)
            {
                html.Append(Row(option.Count.ToString(), stars, option.Odds));
                if (option.LastOdds.Count > 0)
                {
                    html.Append(Row("the last of them", stars, option.LastOdds));
                }
            }
            html.Append("</table>");
        }
        html.Append("<h2>Which part comes</h2><p>The rarity of a package says how far its part has been polished. Which part is inside is drawn from the rows below. "
            + "The lower rows take the place of those that open with later maps.</p><table><tr><th>Rarity drawn</th>");
        int[] rows = [.. Enumerable.Range(1, 7).Where(rarity => rules.Packages(rarity).Count > 0)];
        html.Append(string.Concat(rows.Select(row => $"<th>Row {row}</th>"))).Append("</tr>");
        foreach ((int stars, IReadOnlyList<(int Rarity, int Weight)> weights) in rules.Pool)
        {
            double all = weights.Sum(row => row.Weight);
            html.Append($"<tr><td>{stars}</td>{string.Concat(rows.Select(row => $"<td>{weights.Where(weight => weight.Rarity == row).Sum(weight => weight.Weight) * 100 / all:0.#} %</td>"))}</tr>");
        }
        html.Append("</table><h2>The rows</h2><p>Parts of a row are equally likely, but for this week's two in the Star draw.</p><table>");
        List<int> story = [.. server.World.All.Where(map => map.Type == Definitions.World.WORLD_TYPE_NORMAL).OrderBy(map => map.Id).Select(map => map.Id)];
        foreach (int row in rows)
        {
            string opens = rules.OpensAfter(row) is > 0 and var map ? $"<br>after map {story.IndexOf(map) + 1} of the story" : "";
            html.Append($"<tr><th>{row}{opens}</th><td>{string.Join(", ", rules.Packages(row).Select(package => NameOf(server, package)))}</td></tr>");
        }
        List<int> featured = rules.Pickup(server.Calendar.Window("week", server.Options.Clock.GetUtcNow().ToUnixTimeSeconds()));
        html.Append($"</table><h2>This week in the Star draw</h2><p>{string.Join(" and ", featured.Select(package => NameOf(server, package)))}: "
            + "whenever their row is drawn, every second part is one of them.</p>");
        return Pages.Wrap("Odds", html.ToString());
    }

    static string Row(string draws, int[] stars, List<(int Stars, int Weight)> odds)
        => $"<tr><td>{draws}</td>{string.Concat(stars.Select(star => $"<td>{odds.Where(row => row.Stars == star).Sum(row => row.Weight)} %</td>"))}</tr>";

    static string NameOf(GameServer server, int package)
        => server.Masters.Find<ItemUnopenedContentsMaster>(package) is { } row && RaceCatalogue.Default.Parts.TryGetValue(row.contentsItemId, out CataloguePart? part) ? part.Name : package.ToString();
}
