/*
 * Turns the result of a season race into points, miles, prizes and streaks on the player's card
 * for that season, and describes such a race from its ID. Pay handles one entry: it finds the card
 * by the season in the race ID, lets Count change it, saves it, then enters it in the rankings.
 * Count itself saves nothing, so Seasons can also use it to add up a whole missed season before
 * saving once. Mile rewards are shown as levels of a gauge, and filling a level gives its items.
 */
using System.Globalization;
using Tavrin.Server.Missions;

namespace Tavrin.Server.Races;

/// <summary>What a race of the season cup brings.</summary>
public sealed class SeasonRaces : CommandGroup, IRaceSource
{
    /// <summary>
    /// Last position that counts, if somebody finished behind: in a field of three only the first
    /// two are on the podium.
    /// </summary>
    private const int Podium = 3;

    public string Word => "season";

    /// <summary>
    /// Season 3 with a start at 5000 gives "season:3:5000". The start identifies the race because a
    /// slot's index moves when an extra race is put before it. Describe splits the ID at the
    /// colons, so the three parts and their order must stay.
    /// </summary>
    public static string IdOf(long season, SeasonSlot slot) => $"season:{season}:{slot.StartAt}";

    /// <summary>
    /// Gives null for an ID that doesn't parse, for a season that hasn't begun, and for a start
    /// outside its week, whose end is exclusive. The start needn't be in the timetable, since extra
    /// races have starts of their own. For the same reason the slot gets index 0 instead of a
    /// number.
    /// </summary>
    public RaceInfo? Describe(Request request, string raceId)
    {
        string[] parts = raceId.Split(':');
        if (
            parts.Length != 3
            || !int.TryParse(parts[1], out int season)
            || !long.TryParse(parts[2], out long startAt)
            || season < 1
            || season > Server.Seasons.At(request.Now).Id
        )
            return null;
        SeasonWeek week = Server.Seasons.Season(season);
        return startAt >= week.Start && startAt < week.End ? Info(request, week, new SeasonSlot(0, startAt)) : null;
    }

    /// <summary>
    /// Only numbers above 0 reach the plan: RulesOf takes a remainder of season - 1, which for 0
    /// would be a negative index.
    /// </summary>
    public IReadOnlyList<int> Rules(Request request, string raceId) =>
        RaceId.Number<int>(raceId) is > 0 and var season ? Server.Seasons.RulesOf(season) : [];

    public RacePayment Pay(Request request, EntryDocument entry, Payout payout)
    {
        Seasons seasons = request.Service<Seasons>();
        SeasonPlan plan = seasons.Plan;
        // The season comes from the race, not from the clock, so a race paid after its season's
        // end still counts for its own card. Without a card nothing is counted or given.
        SeasonCardDocument? card = request.Store.Find<SeasonCardDocument>(request.UserId, RaceId.Number<long>(entry.RaceId));
        if (card is null)
            return new RacePayment();

        // Must be read before Count, which raises BestStreak on this same card; the payment shows
        // both values.
        int streak = card.BestStreak;
        (AddLevelUpPointInfo? racer, AddLevelUpPointInfo? season, SeasonPoints points, bool onPodium, List<SimpleItem>? prizes) = Count(
            plan,
            card,
            entry.OwnRow,
            entry.Rows.Count,
            entry.At >= request.Player.CameBack && entry.At < request.Service<Tally>().WeekBack.End
        );
        request.Store.Save(card);
        // Needs the card as Count left it, because the new racer points and best time are what it
        // enters in the rankings.
        seasons.Rank(card);
        request.Happenings.Raise("season.run");
        if (entry.HasWon)
            request.Happenings.Raise("season.win");
        if (onPodium)
            request.Happenings.Raise("season.podium");
        payout.Give(entry, prizes);
        request.Service<RaceMachines>().KeepBest(entry.CourseId, entry);
        return new RacePayment
        {
            Racer = racer,
            Season = season,
            Exp = payout.Teach(Server.Economy.Int("player.expOther.seasonCup")),
            RacerPointPosition = points.Place,
            RacerPointJoin = points.Join,
            RacerPointCompletion = points.Finish,
            RacerPointStreak = points.Streak,
            StreakBefore = streak,
            StreakAfter = card.BestStreak,
        };
    }

    /// <summary>Adds a race to a season.</summary>
    /// <param name="own">The player's line in the result.</param>
    internal static (
        AddLevelUpPointInfo Racer,
        AddLevelUpPointInfo Season,
        SeasonPoints Points,
        bool OnPodium,
        List<SimpleItem> Prizes
    ) Count(SeasonPlan plan, SeasonCardDocument card, RaceResultMachine own, int racers, bool hasPass = false)
    {
        int place = own.position - 1;
        bool hasFinished = own.time > 0;
        // Places beyond the end of the table get its last entry. Who didn't finish gets the fixed
        // miles for retiring, whatever the place.
        int miles = hasFinished ? plan.MilesFinish + plan.MilesPlace[Math.Min(place, plan.MilesPlace.Length - 1)] : plan.MilesRetired;
        // The bonus is on top of place miles and retirement miles alike. Whole numbers drop the
        // fraction: 15 miles at 50 percent become 15 + 7 = 22.
        if (hasPass)
            miles += miles * plan.PassPercent / 100;
        // Nobody stands on a podium without having left somebody behind.
        bool onPodium = hasFinished && own.position <= Podium && own.position < racers;
        // Kept from before the update, as the streak points depend on whether this race beats it.
        int longest = card.BestStreak;
        card.Streak = onPodium ? card.Streak + 1 : 0;
        card.BestStreak = Math.Max(longest, card.Streak);
        // Streak points come only when the season's best run grows to two or more. From a best of
        // 0, the first podium pays none and the second in a row pays. After a break, runs of 1 and
        // 2 pay nothing again, and 3 does.
        var points = new SeasonPoints(
            plan.JoinPoints,
            hasFinished ? plan.FinishPoints : 0,
            hasFinished ? plan.PlacePoints[Math.Min(place, plan.PlacePoints.Length - 1)] : 0,
            card.BestStreak > Math.Max(longest, 1) ? plan.StreakPoints : 0 // one race is no streak
        );
        // Both gains start from the card's totals before this race, so they have to be made before
        // the points and miles are added below.
        AddLevelUpPointInfo racer = Gain(card.RacerPoint, points.Total, plan.Classes[card.Class].Image);
        AddLevelUpPointInfo season = Miles(plan, card.Miles, miles);
        card.Runs++;
        card.RacerPoint += points.Total;
        card.Miles += miles;
        card.Wins += hasFinished && place == 0 ? 1 : 0;
        // A best time of 0 means that none is set yet, so the first finish is taken whatever its
        // time.
        if (hasFinished && (card.BestTime == 0 || own.time < card.BestTime))
            card.BestTime = own.time;
        // The last level in the list is the one still being filled, so its items aren't due yet.
        // The levels before it were filled by this race.
        return (racer, season, points, onPodium, [.. season.levelUpList.SkipLast(1).SelectMany(level => level.addItemList)]);
    }

    internal static RaceInfo Info(Request request, SeasonWeek week, SeasonSlot slot)
    {
        BestDocument? best = request.Service<RaceMachines>().Best(week.Course.CourseId);
        return new RaceInfo
        {
            id = slot.Index,
            raceUniqueId = IdOf(week.Id, slot),
            raceCategory = Definitions.RaceCategory.OFFICIAL,
            name = week.Name,
            description = week.Course.Text,
            laps = week.Course.Laps,
            startTime = Text(slot.StartAt),
            entryDeadlineTime = Text(slot.DeadlineAt),
            entryDeadlineTimestamp = slot.DeadlineAt,
            isExistNextSchedule = slot.StartAt < week.Slots[^1].StartAt,
            myCourseRecord = RaceTimes.Text(best?.Time ?? -1),
            myCourseRecordRank = request.Store.Find<SeasonCardDocument>(request.UserId, week.Id) is { } card
                ? request.Service<Seasons>().TimePlace(card)
                : 0,
            course = week.Course.Record(),
        };
    }

    /// <summary>In UTC: the player's clock may be in another country.</summary>
    private static string Text(long time) =>
        DateTimeOffset.FromUnixTimeSeconds(time).ToString("yyyy/MM/dd HH:mm", CultureInfo.InvariantCulture);

    /// <summary>
    /// The class image is put on the first level because racer points don't change the class here;
    /// that happens between seasons.
    /// </summary>
    private static AddLevelUpPointInfo Gain(int before, int points, string image)
    {
        AddLevelUpPointInfo gain = PointGains.Single(before, points);
        gain.levelUpList[0].image = image;
        return gain;
    }

    /// <summary>The mile rewards are the levels of this gauge.</summary>
    private static AddLevelUpPointInfo Miles(SeasonPlan plan, int before, int miles)
    {
        IReadOnlyList<PointReward> rewards = plan.MileRewards;
        // Level 1 is the gauge before any reward, and reaching a reward's points exactly already
        // counts. With rewards at 100 and 300, going from 50 to 150 miles leads from level 1 to 2.
        // The rewards must be in rising order, since levels are used as indexes below.
        int Level(int points) => 1 + rewards.Count(reward => reward.point <= points);
        int from = Level(before),
            to = Level(before + miles);
        return new AddLevelUpPointInfo
        {
            addPoint = miles,
            oldLevel = from,
            oldTotalPoint = before,
            level = to,
            totalPoint = before + miles,
            isExistNextLevel = to <= rewards.Count,
            levelUpList =
            [
                .. Enumerable
                    .Range(from, to - from + 1)
                    .Select(level =>
                    {
                        // A level starts at the reward that ended the one before: with rewards at
                        // 100 and 300, level 2 starts at 100 and needs 200 more.
                        int start = level == 1 ? 0 : rewards[level - 2].point;
                        // Past the last reward there is nothing left to reach, so -1 stands for
                        // the next points and no items are set.
                        return level > rewards.Count
                            ? new LevelUpInfo
                            {
                                level = level,
                                totalPoint = start,
                                nextPoint = -1,
                                nextTotalPoint = -1,
                            }
                            : new LevelUpInfo
                            {
                                level = level,
                                totalPoint = start,
                                nextPoint = rewards[level - 1].point - start,
                                nextTotalPoint = rewards[level - 1].point,
                                addItemList = rewards[level - 1].itemList,
                            };
                    }),
            ],
        };
    }
}

/// <summary>The racer points of one race, by what they are for.</summary>
internal readonly record struct SeasonPoints(int Join, int Finish, int Place, int Streak)
{
    public int Total => Join + Finish + Place + Streak;
}
