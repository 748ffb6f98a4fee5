using Tavrin.Server.Races;

namespace Tavrin.Server.Web;

/// <summary>What is new, and for how long.</summary>
internal static class News
{
    private const int Day = 86400;

    public static string Page(GameServer server, long now)
    {
        Calendar calendar = server.Calendar;
        string season = Left(calendar.Window("season", now), now),
            week = Left(calendar.Window("week", now), now),
            fair = Fair(FairRanking.Raced(calendar.Window("week", now)), now),
            duels = Duels(server.Pvp.At(now), now);
        return Pages.Wrap(
            "News",
            $"""
            <h2>This week</h2><ul>
            <li>Season Cup: a new course, {season}.</li>
            <li>The fair: {fair}.</li>
            <li>Star draw: other parts in front, {week}.</li></ul>
            <h2>Also running</h2><ul><li>PvP: {duels}.</li><li>The shop changes its shelf every eight hours.</li></ul>
            <p>Whatever still has a lock opens as you win stages in the World.</p>
            """
        );
    }

    private static string Fair(Window fair, long now) =>
        now < fair.End ? $"stages with prizes of their own, {Left(fair, now)}" : "the result is out, and the next one opens tomorrow";

    private static string Duels(Pvp.PvpSeason season, long now) =>
        now < season.CountingAt
            ? $"this season, {Left(season.CountingAt, now)}"
            : "the season is being counted, and the next one begins at 04:00";

    private static string Left(Window window, long now) => Left(window.End, now);

    private static string Left(long end, long now) =>
        ((end - now) / Day) switch
        {
            0 => "until tonight",
            1 => "1 more day",
            var days => $"{days} more days",
        };
}
