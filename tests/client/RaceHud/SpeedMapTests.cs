/*
 * Checks how passage records turn into section times and damage, and how the speed map compares
 * runs and picks its views and hints. Run builds the data from short tuples, and the tests read it
 * directly or put it into a CourseSpeedMap. No scene or frame is needed, so the class does without
 * the HUD base class.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.RaceHud;

public sealed class SpeedMapTests
{
    /// <summary>
    /// The first passage is the start, and each later one closes a section, going round again when
    /// there are more passages than sections.
    /// </summary>
    private static SpeedMapData Run(int sections, byte lane, params (int time, int damage, long status)[] passages)
    {
        var run = new SpeedMapData();
        run.SetData(
            sections,
            lane,
            $"R{lane}",
            [
                .. passages.Select(p => new SectionRecord
                {
                    passageTime = p.time,
                    damage = p.damage,
                    status = p.status,
                }),
            ]
        );
        return run;
    }

    [Fact]
    public void Laps_add_up_and_the_last_damage_counts()
    {
        // Two laps of two sections. Section 0 took 1000 and 1200, on average 1100; section 1 took
        // 2000 and 2001, and the half is cut off. Damage is that of the second lap, and the race
        // time is the last passage as it stands, with the start's 500 left in.
        SpeedMapData run = Run(2, 1, (500, 0, 0), (1500, 10, 0), (3500, 20, 0), (4700, 30, 0), (6701, 40, 0));
        Assert.Equal((1100, 2000), (run.GetAverage(0), run.GetAverage(1)));
        Assert.Equal((30, 40), (run.GetDamage(0), run.GetDamage(1)));
        Assert.Equal(6701, run.RaceTime);
    }

    [Fact]
    public void Sections_that_were_never_reached_say_so()
    {
        SpeedMapData run = Run(3, 1, (500, 0, 0), (1500, 10, 1));
        // Sections that weren't reached report a damage of 1000, and the race time is the last
        // passage with its sign turned.
        Assert.Equal((10, 1000, 1000), (run.GetDamage(0), run.GetDamage(1), run.GetDamage(2)));
        Assert.Equal(-1500, run.RaceTime);
        Assert.Equal(0, Run(2, 1).RaceTime); // no record at all
    }

    [Fact]
    public void One_run_a_lane_and_names_that_may_be_missing()
    {
        var map = new CourseSpeedMap(1);
        SpeedMapData own = Run(1, 2, (0, 0, 0), (1000, 0, 0)),
            earlier = Run(1, 2, (0, 0, 0), (900, 0, 0));
        Assert.True(map.Register(earlier));
        // Lane 2 is already taken, so the second run is turned away.
        Assert.False(map.Register(Run(1, 2, (0, 0, 0))));
        Assert.False(map.HasDataOfSameBase());
        map.SetBaseRecordData(own);
        // Setting null leaves the earlier base in place, as the next line shows.
        map.SetBaseRecordData(null);
        Assert.True(map.HasDataOfSameBase());
        // An empty name means no change: the base run is renamed and the other keeps R2.
        map.ReplaceBaseRacerName("This run", target_data_name: "");
        Assert.Equal(("This run", "R2"), (own.RacerName, earlier.RacerName));
        Assert.False(map.AnalyzeSpeedMap(2, is_damage_map: false)); // no sections to colour
    }

    [Theory]
    [InlineData(RaceSpeedMapHUD.AnalyzeDispContent.All, "0 1 2 3 4 0")]
    [InlineData(RaceSpeedMapHUD.AnalyzeDispContent.Time_Awake_Damage_Only, "2 3 4 2")]
    [InlineData(RaceSpeedMapHUD.AnalyzeDispContent.Awake_Damage_Only, "3 4 3")]
    public void Views_come_in_turn(RaceSpeedMapHUD.AnalyzeDispContent content, string expected)
    {
        // Each answer is fed back in as the current view. Starting from 4, the last view, the
        // first step wraps round to the lowest one that the content allows.
        int view = 4;
        Assert.All(expected.Split(' '), next => Assert.Equal(int.Parse(next), view = RaceSpeedMapHUD.NextView(content, view)));
    }

    [Fact]
    public void A_map_without_colours_says_why()
    {
        const int TIME = 2,
            DAMAGE = 4;
        var map = new CourseSpeedMap(2);
        // A lone base run has nothing to be compared with in time, and damage of 20 and 40 isn't
        // enough to colour the map. With 90 in the second section the hint goes away.
        map.SetBaseRecordData(Run(2, 1, (0, 0, 0), (900, 20, 0), (1800, 40, 0)));
        Assert.Equal("TEXT_ID_UI_NO_EARLIER_RUN", RaceSpeedMapHUD.HintFor(TIME, map));
        Assert.Equal("TEXT_ID_UI_NO_DAMAGE", RaceSpeedMapHUD.HintFor(DAMAGE, map));
        map.SetBaseRecordData(Run(2, 1, (0, 0, 0), (900, 20, 0), (1800, 90, 0)));
        Assert.Equal("", RaceSpeedMapHUD.HintFor(DAMAGE, map));
    }
}
