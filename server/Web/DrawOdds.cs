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
        html.Append("<h2>What can come</h2><p>After the rarity one of these parts is chosen. Parts of the same row are equally likely. Some come with later maps.</p><table>");
        for (int rarity = 1; rarity <= 5; rarity++)
        {
            html.Append($"<tr><th>{rarity}</th><td>{string.Join(", ", rules.Packages(rarity).Select(package => NameOf(server, package)))}</td></tr>");
        }
        return Pages.Wrap("Odds", html.Append("</table>").ToString());
    }

    static string Row(string draws, int[] stars, List<(int Stars, int Weight)> odds)
        => $"<tr><td>{draws}</td>{string.Concat(stars.Select(star => $"<td>{odds.Where(row => row.Stars == star).Sum(row => row.Weight)} %</td>"))}</tr>";

    static string NameOf(GameServer server, int package)
        => server.Masters.Find<ItemUnopenedContentsMaster>(package) is { } row && RaceCatalogue.Default.Parts.TryGetValue(row.contentsItemId, out CataloguePart? part) ? part.Name : package.ToString();
}
