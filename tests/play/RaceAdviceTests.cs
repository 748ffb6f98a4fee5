/*
 * Walks a running game to a stage race, takes the part that the advice offers and checks the
 * machine on the server. Both tests start with GoToStage, which writes won stages and spare parts
 * into the server's store and then goes through the menus. PutIn then presses the advice's key and
 * compares the machine's parts before and after. One test comes to the advice after the race, the
 * other before it.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol;
using Tavrin.Server;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Play;

/// <summary>After a defeat: what would have helped, and one key that does it.</summary>
public sealed class RaceAdviceTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void The_part_that_would_help_is_put_in_from_the_advice()
    {
        GoToStage();
        m_game.HearAdvice();
        m_game.Tap("m_obj_entry");
        m_game.Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.RaceAdviceDialog));
        PutIn();
        m_game.Tap("Tips for new racers");
        m_game.SayYes("Read the tips for new racers?");
        m_game.See("Where to begin");
        m_game.Tap("Close");
        m_game.Tap("Close");
    }

    [Fact]
    public void The_advice_key_before_a_race_puts_it_in_too()
    {
        GoToStage();
        m_game.HearAdvice();
        m_game.Tap("m_obj_advice_button");
        PutIn();
        m_game.Tap("Close");
        m_game.Tap("m_obj_entry"); // the machine stands there again
        m_game.See("OK");
    }

    /// <summary>Before a race that a kit can't win, with every part in the garage.</summary>
    private void GoToStage()
    {
        m_game.LogInWithMachine();
        m_game.OnServer(request =>
        {
            // The bound is exclusive, so stages 100101 to 100109 are saved as won.
            for (int stage = 100101; stage < 100110; stage++)
                request.Store.Save(
                    new StageDocument
                    {
                        Owner = request.UserId,
                        Id = stage,
                        Won = [1, 2, 3, 4, 5, 6],
                        Raced = true,
                    }
                );
            foreach (int part in RaceCatalogue.Default.Parts.Keys.Where(static id => id < ItemID.CATEGORY_BASE * 2))
                request.Service<PartBox>().Make(part, 1);
        });
        MenuWorldSelectMap.ChangeScene(manager: null, unlock_map_id_list: null, 1);
        m_game.Tap("Home Street");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.WorldSelectStage) && !SceneStock.IsLoadingScene);
        m_game.Tap("m_obj_normal");
        m_game.Tap("To the race");
    }

    private void PutIn()
    {
        int[] before = Parts();
        m_game.Tap("faster here");
        m_game.Tap("OK");
        m_game.Wait(120);
        // Except is a set difference: parts [a, b] that become [a, c] leave only c. Two changed
        // parts, or none, fail here.
        Assert.Single(Parts().Except(before));

        int[] Parts()
        {
            // OnServer has to finish before the return, as its lambda fills this local. Positions
            // with id 0 are skipped, and Single demands that the player owns one machine.
            int[] parts = [];
            m_game.OnServer(request =>
                parts = [
                    .. request
                        .Service<Server.Garage.Machines>()
                        .All.Single()
                        .Positions.Values.Where(static id => id > 0)
                        .Select(id => request.Service<PartBox>().Get(id).ItemId),
                ]
            );
            return parts;
        }
    }
}
