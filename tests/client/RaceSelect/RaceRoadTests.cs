/*
 * Checks the rules behind the menus for choosing a race: entries, room numbers, results that
 * arrive in parts, event prices, new rankings, best times and the text of start times. The tests
 * call the managers directly with small hand-made records. Answer builds one portion of a
 * confirmed result for the merging test, and the other tests make their data on the spot.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.RaceSelect;

public sealed class RaceRoadTests : ClientTest
{
    [Fact]
    public void A_machine_slot_is_entered_once_and_keeps_its_last_battery()
    {
        var road = new MenuRaceSelectManager();
        road.AddEntryInfo(1, 10);
        road.AddEntryInfo(2, 10);
        // Slot 1 is entered again with another battery: the count stays at 2 and the battery
        // becomes 20.
        road.AddEntryInfo(1, 20);
        Assert.Equal(2, road.GetEntryInfoCount());
        Assert.Equal(20, road.GetEntryInfo(1)!.BatteryItemId);
        road.RemoveEntryInfo(1);
        // Removing slot 1 closes the gap, so slot 2 moves up to index 0. An index past the end
        // gives null.
        Assert.Equal(2, road.GetEntryInfoByIndex(0)!.MachineSlot);
        Assert.Null(road.GetEntryInfoByIndex(1));
    }

    /// <summary>
    /// Short codes are filled up with zeros from the left.
    /// </summary>
    [Theory, InlineData(7, "0007"), InlineData(1234, "1234")]
    public void A_rooms_number_has_four_digits(int code, string shown) =>
        Assert.Equal(shown, MenuRaceSelectManager.GetSelectRoomCodeString(code));

    [Fact]
    public void Results_that_come_in_portions_are_put_together()
    {
        var result = new MenuRaceSelectManager.RaceConfirmedResult([new RaceEntry { raceEntryId = 1 }], Answer(10, 1, 2, 3));
        // The portion is merged into the first result in place. Entries are appended and points
        // added up (10 + 5), while the old level stays that of the first portion and the new level
        // becomes that of the last.
        result.Marge([new RaceEntry { raceEntryId = 2 }], Answer(5, 2, 4, 4));
        Assert.Equal([1L, 2L], result.RaceEntryList!.Select(static entry => entry.raceEntryId));
        Assert.Equal((15, 15), (result.AddExpPointInfo!.addPoint, result.AddRacerPointJoin));
        Assert.Equal((1, 4), (result.AddExpPointInfo.oldLevel, result.AddExpPointInfo.level));
        Assert.Equal((1, 4), (result.BeforeMaxContinuousPrizeCount, result.AfterMaxContinuousPrizeCount));
    }

    /// <summary>
    /// The two levels also serve as the prize counts before and after, so one pair of numbers
    /// checks both merges.
    /// </summary>
    private static ApiTavrinResponseRaceConfirmed Answer(int points, int old_level, int level, int steps) =>
        new()
        {
            beforeMaxContinuousPrizeCount = old_level,
            afterMaxContinuousPrizeCount = level,
            addRacerPointJoin = points,
            addExpPointInfo = new AddLevelUpPointInfo
            {
                addPoint = points,
                oldLevel = old_level,
                level = level,
                levelUpList = [.. Enumerable.Range(0, steps).Select(static _ => new LevelUpInfo())],
            },
        };

    /// <summary>Its result is shown for another day, and races cost as much as ever.</summary>
    [Theory, InlineData(60, true), InlineData(-60, false)]
    public void The_price_of_an_event_ends_with_it(int seconds_left, bool is_special)
    {
        long now = TimeUtility.GetNowUnixTime();
        var race = new UgcRaceInfo
        {
            timeAttack =
            [
                new UgcTimeAttack
                {
                    // The event began an hour ago and its result can be seen for another day, so
                    // only finishAt differs between the cases. A minute to either side is enough
                    // that the time the test takes doesn't matter.
                    startAt = now - 3600,
                    finishAt = now + seconds_left,
                    resultConfirmationClosedAt = now + 86400,
                    costItem = [new SimpleItem { quantity = 5 }],
                },
            ],
        };
        Assert.Equal(is_special, StationBattleRace.EventCost(race) is not null);
    }

    [Fact]
    public void The_ranking_of_parts_is_new_on_sundays_and_thursdays()
    {
        // 4 October 2026 is a Sunday. The first argument is the present day and the second the day
        // of the last look: Monday after Sunday brings nothing new, Thursday after Sunday does,
        // Friday after Thursday doesn't, and the next Sunday after Friday does.
        var sunday = new DateTime(2026, 10, 4);
        Assert.False(MenuRaceSelectSeasonCupTop.HasNewTrend(sunday.AddDays(1), sunday));
        Assert.True(MenuRaceSelectSeasonCupTop.HasNewTrend(sunday.AddDays(4), sunday));
        Assert.False(MenuRaceSelectSeasonCupTop.HasNewTrend(sunday.AddDays(5), sunday.AddDays(4)));
        Assert.True(MenuRaceSelectSeasonCupTop.HasNewTrend(sunday.AddDays(7), sunday.AddDays(5)));
    }

    [Fact]
    public void Each_lane_keeps_its_best_time_and_the_list_opens_at_the_next_race()
    {
        SeasonRace season = new()
        {
            raceScheduleList = [Race(1, 5000, 4), Race(1, 4000, 4), Race(3, 6000, 4), Race(2, 0, 1), Race(0, 0, 6)],
        };
        Assert.Equal([4000, -1, 6000, -1, -1], MenuRaceSelectManager.BestTimes(season));
        // Until a lane count is set, five lanes are listed; now there are three.
        season.laneCount = 3;
        Assert.Equal([4000, -1, 6000], MenuRaceSelectManager.BestTimes(season));
        // Index 3 is the first race whose status isn't 4.
        Assert.Equal(3, MenuRaceSelectManager.NextOf(season.raceScheduleList));

        static SeasonRaceSchedule Race(int lane, int time, int status) =>
            new()
            {
                startLane = lane,
                time = time,
                status = status,
            };
    }

    [Fact]
    public void Times_of_a_day_stand_four_to_a_line()
    {
        long nine = new DateTimeOffset(2026, 10, 5, 9, 0, 0, TimeSpan.Zero).ToUnixTimeSeconds();
        // Five times an hour apart make a line of four and a line of one. The four have three
        // separators between them and the single one has none, hence 2 lines and 3 separators.
        var arg = new MenuRaceSelectEntryLayout.Arg([.. Enumerable.Range(0, 5).Select(hour => nine + hour * 3600)], null);
        Assert.Equal(2, arg.TimeText.Split('\n').Length);
        Assert.Equal(3, arg.TimeText.Split(" - ").Length - 1);
    }
}
