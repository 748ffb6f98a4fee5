/*
 * Checks the rules of a player's own cup: its next and last round, the state of the entry button,
 * how long fetched results may be used, and the start times on offer. Nearly every case is a row
 * of plain values from which the test builds a cup. The rules depend on the cup's status number
 * together with its round and entries.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupEntryTop;

namespace Tavrin.Tests.Client.Menu;

/// <summary>How a cup's record is read, and when an event may start.</summary>
public sealed class UserCupRuleTests : ClientTest
{
    /// <summary>
    /// While a cup runs, the last round is the one before the current: round 3 gives 2, which is
    /// unseen if just 1 is confirmed. At status 900000 there is no next round and the last is
    /// roundMax, 4. A status of 123 with round -1 gives no round at all.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0, 1, 0, false)]
    [InlineData(100, 3, 1, 3, 2, true)]
    [InlineData(300, 3, 2, 3, 2, false)]
    [InlineData(900_000, 0, 3, null, 4, true)]
    [InlineData(123, -1, 0, null, 0, false)]
    public void Rounds_are_told_from_status_and_round(int status, int round, int confirmed, int? next, int last, bool is_unseen)
    {
        var cup = new UserCup
        {
            status = status,
            round = round,
            roundMax = 4,
            confirmedRound = confirmed,
            scheduleList = [.. Enumerable.Range(1, 4).Select(static number => new UserCupSchedule { round = number })],
        };
        Assert.Equal(
            (next, last, is_unseen),
            (cup.GetNextUserCupSchedule()?.round, cup.GetLastUserCupSchedule()?.round ?? 0, cup.IsUnconfirmedRound())
        );
    }

    /// <summary>
    /// With room for 8, the seventh entrant leaves a place and the eighth none. Having entered
    /// counts before the cup being full, and the owner depends on the plan's permission. From
    /// status 100 on, a player who hasn't entered can't do so.
    /// </summary>
    [Theory]
    [InlineData(0, false, false, 7, true, EntryButtonType.AcceptingGuest)]
    [InlineData(0, false, false, 8, true, EntryButtonType.Impossible)]
    [InlineData(0, true, false, 8, true, EntryButtonType.Joining)]
    [InlineData(0, false, true, 0, true, EntryButtonType.AcceptingOwner)]
    [InlineData(0, false, true, 0, false, EntryButtonType.Impossible)]
    [InlineData(100, false, false, 3, true, EntryButtonType.Impossible)]
    [InlineData(250, true, false, 8, true, EntryButtonType.Closing)]
    [InlineData(999_999, true, false, 8, true, EntryButtonType.Finished)]
    [InlineData(500, true, false, 8, true, EntryButtonType.Impossible)]
    public void The_entry_key_fits_the_cup_and_the_player(
        int status,
        bool is_entered,
        bool is_owner,
        int entrants,
        bool may_owner_race,
        EntryButtonType expected
    ) =>
        Assert.Equal(
            expected,
            GetEntryButtonType(
                new UserCup
                {
                    status = status,
                    isEntryTournament = is_entered,
                    isOwner = is_owner,
                    entryCount = entrants,
                    plan = new UserCupPlan { capacity = 8, isAllowOwnerEntry = may_owner_race },
                }
            )
        );

    /// <summary>
    /// Round 1 was over when it was fetched in round 2, so it still holds in round 4. Round 2 was
    /// still running and holds just as long as the cup stays in that round. Another cup never
    /// matches.
    /// </summary>
    [Theory]
    [InlineData(1, 7, 4, true)]
    [InlineData(1, 8, 2, false)]
    [InlineData(2, 7, 2, true)]
    [InlineData(2, 7, 3, false)]
    [InlineData(2, 7, 0, false)]
    public void Races_fetched_during_round_two_of_cup_seven_hold_while_they_cannot_have_changed(
        int fetched_round,
        int cup_id,
        int round_now,
        bool holds
    )
    {
        var cache = new MenuUserCupManager.MatchResultListCache();
        cache.SetMatchResultList(new UserCup { userCupId = 7, round = 2 }, fetched_round, []);
        // The stored list is empty, so a hit shows as a list without entries and a miss as null.
        Assert.Equal(holds, cache.GetMatchResultList(new UserCup { userCupId = cup_id, round = round_now }) is not null);
    }

    [Theory]
    [InlineData("12:34:50", "12:50", "15:00")]
    [InlineData("12:40:00", "13:00", "15:00")]
    [InlineData("12:50:00", "13:10", "16:00")]
    public void An_event_starts_in_steps_of_ten_minutes_and_later_of_hours(string now, string first, string first_hour)
    {
        // The time of day is taken as local time, so the expected values don't depend on the
        // machine's time zone.
        long At(string time) =>
            TimeUtility.ConvertLocalToUnixTime(new DateTime(2027, 1, 4, 0, 0, 0, DateTimeKind.Local) + TimeSpan.Parse(time));
        List<uint> starts = StartTimes.OfEvent(At(now), 1);
        // Twelve starts lie ten minutes apart and 72 follow by the hour. From 12:50 the twelfth is
        // 14:40, so the hours begin at 15:00; from 13:10 it is 15:00 itself, so they begin at
        // 16:00.
        Assert.Equal((84, At(first), At(first_hour)), (starts.Count, (long)starts[0], (long)starts[12]));
        // The 72 hours from one afternoon reach into the third day after it, which makes four
        // days.
        Assert.Equal(4, StartTimes.ByDay(starts).Count);
        // With 3 as the second argument the hourly starts are missing.
        Assert.Equal(starts[..12], StartTimes.OfEvent(At(now), 3));
    }
}
