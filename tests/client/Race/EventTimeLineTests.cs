/*
 * Checks the events that EventTimeLine.Parse derives from a race result: progress, final lap,
 * retirement, goal and result. Of writes a synthetic race in which each lane keeps a steady pace,
 * so every time, margin and ranking can be worked out by hand. The tests then look events up by
 * section or lane and compare ranking and margin.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.Race;

public sealed class EventTimeLineTests
{
    private const int Sections = 10,
        Laps = 4,
        FiveLanes = 30200000,
        CourseOut = 1;

    /// <summary>Each lane passes a section every <c>pace</c> milliseconds; who retires does so at that section.</summary>
    private static EventTimeLine Of(params (int Pace, int Retires)[] lanes) => Of(Laps, lanes);

    /// <summary>
    /// A lane has one record for the start and one for each section, so four laps of ten give 41.
    /// Passage time is section times pace: pace 110 reaches section 20 at 2200 ms. A lane that
    /// retires has no records after that section, and Retires 0 means that it finishes; the check
    /// for section &gt; 0 keeps such a lane from being marked at the start.
    /// </summary>
    private static EventTimeLine Of(int laps, (int Pace, int Retires)[] lanes) =>
        EventTimeLine.Parse(
            new RaceResultRecord
            {
                laps = laps,
                courseData = new()
                {
                    sectionList = [.. Enumerable.Range(0, Sections).Select(_ => new CourseSection { itemId = FiveLanes })],
                },
                raceRecordList =
                [
                    .. lanes.Select(
                        (lane, i) =>
                            new RaceRecord
                            {
                                startLane = i + 1,
                                sectionRecordList =
                                [
                                    .. Enumerable
                                        .Range(0, (lane.Retires > 0 ? lane.Retires : Sections * laps) + 1)
                                        .Select(section => new SectionRecord
                                        {
                                            passageTime = section * lane.Pace,
                                            status = section == lane.Retires && section > 0 ? CourseOut : 0,
                                        }),
                                ],
                            }
                    ),
                ],
            }
        )!;

    [Fact]
    public void Progress_comes_in_twentieths_of_the_race()
    {
        EventTimeLine line = Of((100, 0), (110, 0));
        // Forty sections in twenty steps give an event at every second section, with one more at
        // section 1.
        Assert.Equal(
            [1, .. Enumerable.Range(1, 20).Select(static step => step * 2)],
            line.Events.Where(static data => data.EventInfoList.Exists(static info => info.Type == EventTimeLine.EventType.Progress))
                .Select(static data => data.SectionIndex)
        );
        EventTimeLine.EventData half = line.GetEventDataOfProgress(20, 1, out int index)!;
        // Section 20 of 40 is 50 percent, and the lanes pass it at 2000 and 2200 ms, which makes
        // the margin 200.
        Assert.Equal((50, 200, true, 0), (half.Progress, half.MargineOf, half.PoleTo, index));
        Assert.Equal([1, 2], half.Ranking);
        Assert.Null(line.GetEventDataOfProgress(20, 2, out _));
        Assert.NotNull(line.GetEventDataOfGoal(1));
        Assert.Null(line.GetEventDataOfGoal(2));
        // The final lap begins after three laps of ten sections.
        Assert.Equal(30, line.GetEventDataOfFinalLap(out _)!.SectionIndex);
    }

    [Fact]
    public void A_race_of_few_pieces_has_a_winner_too()
    {
        // Ten sections are fewer than the twenty progress steps. Lane 2 arrives at 1000 ms, ahead
        // of lane 1 at 1100.
        EventTimeLine line = Of(laps: 1, [(110, 0), (100, 0)]);
        Assert.NotNull(line.GetEventDataOfGoal(2));
        Assert.Equal([2, 1], line.GetEventDataOfResult().Ranking);
    }

    [Fact]
    public void Who_leaves_the_course_together_is_one_event_and_wasnt_overtaken()
    {
        EventTimeLine line = Of((100, 15), (200, 15), (400, 15), (500, 0));
        EventTimeLine.EventData data = line.GetEventDataOfRetire(1, out int index)!;
        Assert.Equal([1, 2], data.EventInfoList[index].LaneNo); // at 1.5, 3 and 6 s
        // Lane 2 shares the event that is found under lane 1, so asking for it alone gives
        // nothing.
        Assert.Null(line.GetEventDataOfRetire(2, out _));
        Assert.NotNull(line.GetEventDataOfRetire(3, out _));
        Assert.DoesNotContain(line.Events, static other =>
            other.EventInfoList.Exists(static info => info.Type == EventTimeLine.EventType.LeadChange)
        );
        Assert.False(line.Events[^1].PoleTo);
        // Only lane 4 is left, so there is no rival to measure a margin against.
        Assert.Equal(int.MaxValue, line.Events[^1].MargineOf);
    }

    [Fact]
    public void Who_leaves_the_course_on_the_last_piece_has_not_won()
    {
        // Lane 1 reaches section 40 first, at 4000 ms, but retires there. Lane 2 wins at 4400, 400
        // ahead of lane 3 at 4800.
        EventTimeLine line = Of((100, Sections * Laps), (110, 0), (120, 0));
        Assert.Null(line.GetEventDataOfGoal(1));
        EventTimeLine.EventData goal = line.GetEventDataOfGoal(2)!;
        Assert.Equal([2, 3], goal.Ranking);
        Assert.Equal((400, false), (goal.MargineOf, goal.PoleTo));
    }

    [Fact]
    public void A_race_that_nobody_finishes_has_a_result_too()
    {
        EventTimeLine.EventData result = Of((100, 5)).GetEventDataOfResult();
        Assert.Equal(100, result.Progress);
        // The result event exists even without a finisher, only with an empty ranking.
        Assert.Empty(result.Ranking);
    }
}
