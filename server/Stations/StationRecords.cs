/*
 * Builds the records that the client reads about a station: its races with their events, its
 * level, and its symbol on the map. Documents come from the caller, while counts, best times and
 * rankings are asked of Stations for the same request, so the numbers hold for that request's
 * player and moment. Race calls Event for a race that has one; Level and Symbol stand alone.
 * Reading isn't free of writes: Best and EventBoard may save the station's log on the way.
 */
namespace Tavrin.Server.Stations;

/// <summary>Stations and their races as the screens read them.</summary>
public sealed class StationRecords(Request request)
{
    private readonly Stations m_stations = request.Service<Stations>();

    /// <summary>
    /// Zero stands for nothing here: no plays give a rate of 0 instead of a division by zero, and a
    /// race nobody has finished has a best time of 0. The rate is a whole percent, rounded down: 3
    /// finishes in 7 plays are 300 / 7 = 42.
    /// </summary>
    public UgcRaceInfo Race(StationDocument station, StationRace race)
    {
        (int plays, int finishes, int likes) = m_stations.Counts(station, race);
        (int time, string name) = m_stations.Best(station, race);
        return new UgcRaceInfo
        {
            ugcId = race.Id,
            name = race.Name,
            description = race.Text,
            regulationCategoryList = PartRules.Categories(race.Rules.Parts.Concat(race.Rules.Skills)),
            niceCount = likes,
            playCount = plays,
            completeRate = plays == 0 ? 0 : finishes * 100 / plays,
            bestTime = time,
            bestUserName = name,
            raceUniqueId = StationRaces.IdOf(race),
            timeAttack = m_stations.EventOf(station, race) is { } timed ? [Event(station, race, timed)] : [],
            courseCreatorType = race.IsOwnCourse ? Definitions.Ugc.COURSE_CREATOR_TYPE_OWN : Definitions.Ugc.COURSE_CREATOR_TYPE_OFFICIAL,
            course = race.Course,
            isPlay = !StationRaces.IsNew(request, station, race),
        };
    }

    public UgcTimeAttack Event(StationDocument station, StationRace race, StationEvent timed)
    {
        // Stations keeps the board by race and start, so one that Best has already built is used
        // again.
        Board board = m_stations.EventBoard(station, race, timed);
        // Each racer stands on the board once, so its count is the participants; plays add the
        // returns from the log. Without a result of his own the player's record is 0.
        return new UgcTimeAttack
        {
            name = timed.Name,
            description = timed.Text,
            timeAttackPlanId = timed.PlanId,
            playCount = board.Count + (m_stations.Log(station).Races.GetValueOrDefault(race.Id)?.ReturnsTo(timed) ?? 0),
            participant = board.Count,
            startAt = timed.Start,
            finishAt = timed.Finish,
            consentClosedAt = timed.CountingEnd,
            resultConfirmationClosedAt = timed.ResultEnd,
            myBestRecord = (int)(board.Result ?? 0),
            planType = m_stations.World.PlanOf(timed).Type,
            ugcTournamentAreaGroupId = m_stations.World.AreasOf(timed),
            costItem = m_stations.World.PlanOf(timed).Costs,
        };
    }

    public UgcStationLevel Level(StationDocument station)
    {
        IReadOnlyList<WorldStations.StationLevel> levels = m_stations.World.Levels;
        // Levels count from 1 and the list from 0, so levels[station.Level] is already the next
        // level. A level outside 1 to the list's length throws.
        WorldStations.StationLevel level = levels[station.Level - 1];
        // Experience is shown from the level's own threshold: with thresholds 100 and 250, a total
        // of 180 reads as 80 of 150. Grow adds experience without raising the level, so exp can
        // pass maxExp. The last level has a maxExp of 0.
        return new UgcStationLevel
        {
            level = station.Level,
            exp = station.Exp - level.TotalExp,
            maxExp = station.Level < levels.Count ? levels[station.Level].TotalExp - level.TotalExp : 0,
            ugcCreateLimit = level.Races,
        };
    }

    /// <summary>What the map shows of a station. Who looks doesn't count among those who are there, as at the station itself.</summary>
    public UgcS3Symbol Symbol(StationDocument station, string? racer)
    {
        List<(int Plays, int Finishes, int Likes)> counts = [.. station.Races.Select(race => m_stations.Counts(station, race))];
        // The first race in the station's order that has an event decides, even if a later race's
        // event starts sooner.
        StationEvent? timed = station.Races.Select(race => m_stations.EventOf(station, race)).FirstOrDefault(timed => timed is not null);
        StampRally rally = request.Service<StampRally>();
        bool calls = rally.Calls(station);
        return new UgcS3Symbol
        {
            symbolId = station.SymbolId,
            stationId = station.Id,
            stationName = station.Name,
            stationDescription = station.Text,
            eventPlanType = timed is null ? 0 : m_stations.World.PlanOf(timed).Type,
            eventTournamentAreaGroupId = timed is null ? 0 : m_stations.World.AreasOf(timed),
            eventStartedTime = timed?.Start ?? 0,
            eventEndedTime = timed?.Finish ?? 0,
            symbolIconId = station.IconId,
            activeCount = m_stations.Present(station).Count(guest => guest.ProfileId != racer),
            activeCountLimitedTime = request.Now + 600,
            niceCount = counts.Sum(count => count.Likes),
            playCount = counts.Sum(count => count.Plays),
            tag1 = station.Tags.Count > 0 ? station.Tags[0].ToString() : "",
            tag2 = station.Tags.Count > 1 ? station.Tags[1].ToString() : "",
            userIconId = m_stations.HostIcon(station),
            userName = m_stations.HostName(station),
            stampRallyStartedTime = calls ? rally.Month.Start : 0,
            stampRallyEndedTime = calls ? rally.End : 0,
            hasNoRace = station.Races.Count == 0,
        };
    }
}
