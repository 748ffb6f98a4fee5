using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.RaceHud;

public sealed class OrderPlateTests : RaceHudTest
{
    private readonly OrderPlateController m_controller = new(3);
    private readonly List<RaceInOrderPlate> m_plates = [];

    private static RankData Racer(int lane, int rank = 0, bool is_own = false) => new() { RacerName = $"R{lane}", LaneNo = lane, ResultRank = (RankData.Rank)rank, IsOwn = is_own };

    private void Make(params RankData[] racers)
    {
        for (int i = 0; i < racers.Length; i++)
        {
            RaceInOrderPlate plate = RaceInOrderPlate.Instantiate(new RaceInOrderPlate.SetupParams { Data = racers[i], Parent = Root, Controller = m_controller, Index = i })!;
            m_controller.AddOrderPlate(plate);
            m_plates.Add(plate);
        }
        Frames(10);
    }

    private static Label Name(RaceInOrderPlate plate) => plate.GetComponentsInChildren<Label>(true).First(l => l.GameObject.Name == "m_racer_name");

    [Fact]
    public void TheOwnNameHasItsOwnColour()
    {
        Make(Racer(1), Racer(2, is_own: true));
        Assert.Equal("R1", Name(m_plates[0]).Text);
        Assert.Equal(Color.White, Name(m_plates[0]).Color);
        Assert.NotEqual(Color.White, Name(m_plates[1]).Color);
    }
}
