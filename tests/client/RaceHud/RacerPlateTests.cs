/*
 * Checks the plates of the race result and two dialogs that go with it. Result and the local Plate
 * function build plates from setup parameters, and Shows and Text look up their parts by object
 * name. The tests of the dialogs call static methods only and need no plate.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.RaceHud;

public sealed class RacerPlateTests : RaceHudTest
{
    /// <summary>
    /// The best time of 80000 is what the gap is measured against, and the list index of 3 is what
    /// the callbacks give back.
    /// </summary>
    private RaceRacerPlate Result(RankData row, Action<int>? on_detail = null) =>
        RaceRacerPlate.Instantiate(
            new RaceRacerPlate.SetupParamsForResult
            {
                Data = row,
                OnDetail = on_detail,
                BestTime = 80000,
                Base = new() { ListIndex = 3, Parent = Root },
            }
        )!;

    /// <summary>
    /// Asks for activity in the hierarchy, so a part under a hidden parent counts as hidden too.
    /// </summary>
    private static bool Shows(RaceRacerPlate plate, string name) => plate.GameObject.FindFirstChild(name)!.ActiveInHierarchy;

    private static string Text(RaceRacerPlate plate, string name) => plate.GameObject.FindFirstChild(name)!.GetComponent<Label>()!.Text;

    [Fact]
    public void A_finisher_has_a_time_and_a_speed()
    {
        RaceRacerPlate plate = Result(
            new RankData
            {
                RacerName = "A",
                LaneNo = 2,
                ResultTime = 81408,
                AverageSpeed = 12.5f,
            }
        );
        // 81408 milliseconds are 1 minute and 21.408 seconds, 1408 more than the best time. The
        // speed of 12.5 is shown times 3.6, from metres a second to kilometres an hour: 45.00.
        Assert.Equal(
            ("1'21\"408", "45.00", "+1.408"),
            (Text(plate, "m_result_time"), Text(plate, "m_average_speed_text"), Text(plate, "m_text_gap"))
        );
        // No detail callback was given, so there is no button for it.
        Assert.False(Shows(plate, "m_detail_button"));
        Assert.False(Shows(plate, "m_retire_reason"));
    }

    [Fact]
    public void Who_left_the_race_has_a_reason()
    {
        // A time and a speed are filled in on purpose: the rank of Retire must hide both and show
        // the reason instead.
        RaceRacerPlate plate = Result(
            new RankData
            {
                LaneNo = 1,
                ResultRank = RankData.Rank.Retire,
                ResultTime = -500,
                RetireReason = 101,
                AverageSpeed = 10,
            }
        );
        Assert.True(Shows(plate, "m_retire_reason"));
        Assert.False(Shows(plate, "m_result_time"));
        Assert.False(Shows(plate, "m_average_speed_text"));
    }

    [Fact]
    public void The_place_in_the_list_comes_back_once()
    {
        var heard = new List<int>();
        // The factor of ten tells the two callbacks apart: the end of the animation adds 3 and the
        // tap adds 30. The list therefore shows that each came once, and in which order.
        RaceRacerPlate plate = Result(new RankData { LaneNo = 1, ResultTime = 1 }, index => heard.Add(index * 10));
        plate.OnEndAnimation += heard.Add;
        Frames(60);
        Tap(plate.GameObject.FindFirstChild("m_detail_button")!.GetComponent<Button>()!);
        Assert.Equal([3, 30], heard);
    }

    [Fact]
    public void A_copy_leaves_the_picture_to_the_first_plate()
    {
        var picture = new Texture(1, 1);
        // Both plates hold the same texture. Only the one that isn't a copy owns it and destroys
        // it along with itself.
        RaceRacerPlate first = Plate(is_copy: false),
            copy = Plate(is_copy: true);
        Destroy(copy);
        Assert.False(picture.IsDestroyed);
        Destroy(first);
        Assert.True(picture.IsDestroyed);

        RaceRacerPlate Plate(bool is_copy) =>
            RaceRacerPlate.Instantiate(
                new RaceRacerPlate.SetupParamsForResult
                {
                    Picture = picture,
                    IsCopy = is_copy,
                    Base = new() { Parent = Root },
                }
            )!;

        void Destroy(RaceRacerPlate plate)
        {
            EngineObject.Destroy(plate.GameObject);
            // The frames let the destruction take effect before the texture is looked at.
            Frames(2);
        }
    }

    /// <summary>
    /// Rank 0 stands for a team that isn't in the list. Coming in from nowhere (0 to 3) is a step
    /// up and dropping out (2 to 0) is not, although 0 is the smaller number.
    /// </summary>
    [Theory]
    [InlineData(0, 3, true)]
    [InlineData(2, 2, false)]
    [InlineData(4, 2, true)]
    [InlineData(2, 0, false)]
    public void The_team_sees_only_steps_up(int before, int after, bool is_up)
    {
        // Another team holds rank 1 in each list, so the team's own row has to be found by isMine
        // and not by its position.
        static List<TeamRanking> Ranking(int rank) =>
            [new TeamRanking { rank = 1 }, .. rank > 0 ? [new TeamRanking { rank = rank, isMine = true }] : Array.Empty<TeamRanking>()];
        var args = new RaceResultNewRecordDialog.SceneArgs
        {
            BeforeTeamRankingList = Ranking(before),
            AfterTeamRankingList = Ranking(after),
        };
        Assert.Equal(is_up, RaceResultNewRecordDialog.IsRankingUp(args, out int new_rank, out int old_rank));
        // Both ranks are handed out even when the answer is no.
        Assert.Equal((after, before), (new_rank, old_rank));
    }

    [Fact]
    public void Hints_about_the_course_share_a_row()
    {
        RaceResultAdviceHintsTipsUrl Hint(int type, int trigger = 0) => new() { type = type, raceResultTriggerId = trigger };
        // The three hints of type 3 become one row, while types 1 and 2 keep their own.
        Assert.Equal([1, 2, 3], RaceAdvideDialog.Shown([Hint(1), Hint(2), Hint(3), Hint(3), Hint(3)]).Select(static hint => hint.type));
        // The trigger's number is put at the end of the text id.
        Assert.Equal("TEXT_ID_RECOMMEND_PARTS_FOR_12", RaceAdvideDialog.QuestionOf(Hint(2, 12)));
    }
}
