using System.Net;
using Tavrin.Protocol.Master;
using Tavrin.Server.Races;

namespace Tavrin.Server.Web;

/// <summary>What is new, and for how long.</summary>
internal static class News
{
    private const int Day = 86400;

    public static string Page(GameServer server, long now)
    {
        Calendar calendar = server.Calendar;
        long rally = Stations.StampRally.EndOf(server, now);
        string season = Left(calendar.Window("season", now), now),
            week = Left(calendar.Window("week", now), now),
            duels = Duels(server.Pvp.At(now), now);
        return Pages.Wrap(
            "News",
            $"""
            <h2>This week</h2><ul>
            <li><button value="season_cup">Season Cup</button>: a new course, {season}.</li>
            <li>{Fair(server, now)}.</li>
            <li><button value="lottery">Star draw</button>: other parts in front, {week}.</li>
            <li>On Saturday and Sunday: The Long Run and more coins in the World, and a tournament at the stations. Enter that on the map
            from Friday on, until Sunday, 16:00.</li></ul>
            <h2>Also running</h2><ul><li><button value="pvp_course">PvP</button>: {duels}.</li>
            {(now < rally ? $"<li><button value=\"ugc_map\">Stamp rally</button>: at the stations, {Left(rally, now)}.</li>" : "")}
            <li>The <button value="shop">shop</button> changes its shelf every eight hours.</li></ul>
            <p>Do you still see a lock somewhere? It opens as you win stages in the World.</p>
            """
        );
    }

    /// <summary>Another one each week. Its last day is for the result, and for what its tokens buy.</summary>
    private static string Fair(GameServer server, long now)
    {
        Window raced = FairRanking.Raced(server.Calendar.Window("week", now));
        string map = $"TEXT_ID_WORLD_MAP_{server.World.All.First(map => map.IsFair && map.OpenAt(server.Calendar, now) is not null).Id}",
            name = WebUtility.HtmlEncode(server.Masters.Rows<TextMaster>().First(text => text.id == map).text);
        return now < raced.End
                ? $"<button value=\"world_event\">The fair</button>: {name}, with stages and prizes of its own, {Left(raced, now)}"
            : now < FairRanking.ResultAt(raced) ? $"The fair: {name} is over, and its times are being counted"
            : $"The fair: the result of {name} is out. Its tokens buy until Monday, 4:00, when the next fair opens";
    }

    private static string Duels(Pvp.PvpSeason season, long now) =>
        now < season.CountingAt
            ? $"this season, {Left(season.CountingAt, now)}"
            : "the season is being counted, and the next one begins at 4:00";

    private static string Left(Window window, long now) => Left(window.End, now);

    private static string Left(long end, long now) =>
        ((end - now) / Day) switch
        {
            0 => "until tonight",
            1 => "1 more day",
            var days => $"{days} more days",
        };
}
