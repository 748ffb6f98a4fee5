/*
 * Checks how the plates of the running order change racers, with animations that one shared
 * controller keeps in step. Make builds the plates and registers them, and the tests then hand
 * them new rank data and run frames until the controller reports the phase they want to look at. A
 * plate shows its new racer only after the old one has gone out, so names, distances and banners
 * are checked in between as well as at the end.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.RaceHud;

public sealed class OrderPlateTests : RaceHudTest
{
    /// <summary>
    /// Shared by the plates of a test. It is asked for the out and in states by plate index, but
    /// for awakening banners by lane number, so in these tests lane 1 starts on plate 0.
    /// </summary>
    private readonly OrderPlateController m_controller = new(3);
    private readonly List<RaceInOrderPlate> m_plates = [];

    /// <summary>
    /// The rank is the enum's raw number: 0 for the first plate, 1 for the second.
    /// </summary>
    private static RankData Racer(int lane, int rank = 0, bool is_own = false) =>
        new()
        {
            RacerName = $"R{lane}",
            LaneNo = lane,
            ResultRank = (RankData.Rank)rank,
            IsOwn = is_own,
        };

    /// <summary>
    /// A racer's position in the arguments becomes the plate's index. The ten frames at the end let
    /// the plates settle before a test changes them.
    /// </summary>
    private void Make(params RankData[] racers)
    {
        for (int i = 0; i < racers.Length; i++)
        {
            RaceInOrderPlate plate = RaceInOrderPlate.Instantiate(
                new RaceInOrderPlate.SetupParams
                {
                    Data = racers[i],
                    Parent = Root,
                    Controller = m_controller,
                    Index = i,
                }
            )!;
            m_controller.AddOrderPlate(plate);
            m_plates.Add(plate);
        }
        Frames(10);
    }

    private static Label Name(RaceInOrderPlate plate) =>
        plate.GetComponentsInChildren<Label>(true).First(static l => l.GameObject.Name == "m_racer_name");

    private static GameObject Part(RaceInOrderPlate plate, string name) => plate.GameObject.FindFirstChild(name)!;

    /// <summary>
    /// An active banner that is squeezed to zero width can't be seen, so it doesn't count.
    /// </summary>
    private static bool HasBanner(RaceInOrderPlate plate) =>
        Part(plate, "m_awakening_animator") is { ActiveSelf: true } banner && banner.Transform.LocalScale.X > 0;

    private string Names => string.Join(' ', m_plates.Select(static plate => Name(plate).Text));

    [Fact]
    public void Racers_swap_together()
    {
        Make(Racer(1), Racer(2, 1, is_own: true));
        Assert.NotEqual(Name(m_plates[0]).Color, Name(m_plates[1]).Color);
        m_plates[0].ChangeRankData(Racer(2, 0, is_own: true), is_goal: false);
        // The second plate hears of the swap two frames later, so the first has to wait for it
        // before either may show its new name.
        Frames(2);
        m_plates[1].ChangeRankData(Racer(1, 1), is_goal: false);
        FramesUntil(() => !m_controller.GetStateOut(0));
        Assert.Equal("R1 R2", Names); // the first has gone out and waits for the second
        FramesUntil(() => !m_controller.IsRunningOut);
        Frames(2);
        Assert.Equal("R2 R1", Names);
        Assert.True(Part(m_plates[0], "m_is_player").ActiveSelf);
    }

    [Fact]
    public void Who_is_home_gets_a_flag_and_who_is_out_a_mark()
    {
        Make(Racer(1), Racer(2, 1));
        m_plates[0].ChangeRankData(Racer(1), is_goal: true);
        m_plates[1].ChangeRankData(Racer(2, (int)RankData.Rank.Retire), is_goal: false);
        Frames(30);
        Assert.True(Part(m_plates[0], "m_goal_flag").ActiveSelf);
        Assert.True(Part(m_plates[1], "m_retire").ActiveSelf);
        Assert.False(Part(m_plates[1], "m_rank_image_list").ActiveSelf);
    }

    [Fact]
    public void Who_comes_in_behind_the_flag_brings_his_distance_along()
    {
        Make(Racer(1), Racer(2, 1));
        m_plates[0].ChangeRankData(Racer(2), is_goal: false);
        // Plate 0 is now coming in as R2. What it is told from here on must wait: name and
        // distance stay as they are until R1 comes in, and then both change together.
        FramesUntil(() => m_controller.GetStateIn(0));
        m_plates[0].ChangeRankData(Racer(1), is_goal: true); // the last that is told of the race
        m_plates[0].ShowDistance(1, "+0.100");
        Assert.Equal("R2", Name(m_plates[0]).Text);
        Assert.Equal("", Part(m_plates[0], "m_text_distance").GetComponent<Label>()!.Text);
        FramesUntil(() => Name(m_plates[0]).Text == "R1");
        Assert.Equal("+0.100", Part(m_plates[0], "m_text_distance").GetComponent<Label>()!.Text);
    }

    [Fact]
    public void A_banner_moves_with_its_racer()
    {
        Make(Racer(1), Racer(2, 1));
        m_controller.EnqueueAwakeningSkillRank(1, AwakeningSkillRank.Special);
        Frames(10);
        Assert.True(Part(m_plates[0], "m_awakening_animator").ActiveSelf);
        // Kept to compare with after the swap: the banner must run on from here on the other plate
        // and not begin again.
        float progress = m_controller.GetAwakeningUIState(1).NormalizeTime;
        m_plates[0].ChangeRankData(Racer(2), is_goal: false);
        m_plates[1].ChangeRankData(Racer(1, 1), is_goal: false);
        FramesUntil(() =>
        {
            // Checked in each frame of the way out, since a banner shown on both plates at once
            // might last only a moment.
            Assert.True(m_plates.Count(HasBanner) < 2);
            return m_controller.IsRunningIn;
        });
        // Frames(1) stands in the loop's step, so the check is made before each of the three
        // frames that follow the start of the way in.
        for (int i = 0; i < 3; i++, Frames(1))
            Assert.True(m_plates.Count(HasBanner) < 2);
        Assert.False(HasBanner(m_plates[0]));
        Assert.Equal(1, Part(m_plates[1], "m_awakening_plate").GetComponent<UIImageContainer>()!.Index);
        Assert.True(m_controller.GetAwakeningUIState(1).NormalizeTime > progress);
    }

    [Fact]
    public void Two_banners_that_swap_plates_each_run_on_from_their_own_place()
    {
        Make(Racer(1), Racer(2, 1));
        m_controller.EnqueueAwakeningSkillRank(1, AwakeningSkillRank.Special);
        Frames(20);
        m_controller.EnqueueAwakeningSkillRank(2, AwakeningSkillRank.Normal);
        Frames(5);
        m_plates[0].ChangeRankData(Racer(2), is_goal: false);
        m_plates[1].ChangeRankData(Racer(1, 1), is_goal: false);
        FramesUntil(() => m_controller.IsRunningIn);
        Frames(3);
        // Lane 1 began its banner 20 frames before lane 2. After the swap lane 2 must have begun,
        // yet still be at least 0.1 behind; a shared or restarted clock would bring them together.
        Assert.InRange(m_controller.GetAwakeningUIState(2).NormalizeTime, 0.01f, m_controller.GetAwakeningUIState(1).NormalizeTime - 0.1f);
    }
}
