using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol.Records;
using Tavrin.Server.Races;
using static Tavrin.Client.Menu.MenuWorldRanking;

namespace Tavrin.Tests.Play;

/// <summary>The rankings, and the screens that tell how one has ended.</summary>
public sealed class RankingTests
{
    private const string BACK = "m_obj_back_mode_button_back";

    [Fact]
    public void A_season_has_its_rankings_and_ends_with_the_own_place()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        RaceHubTests.EnterSeason(game);

        game.Tap("Class ranking");
        game.See("or better");
        game.Tap("m_obj_arrow_r");
        game.See("The best time of this season decides.");
        ReuseScrollList list = game.Scene.GetComponentInChildren<ReuseScrollList>()!;
        int page = list.ItemCount;
        for (int i = 0; i < 4; i++)
        {
            list.ScrollPos = 0;
            game.Wait(30);
        }
        Assert.True(page > 0);
        Assert.Equal(3 * page, list.ItemCount);
        game.Tap("Ranking rewards");
        game.See("11 - 100");
        game.Tap("Close");
        game.Tap(BACK);
        game.Come(SceneID.SeasonCupTop);

        game.Time.Skip(TimeSpan.FromDays(7));
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
        game.Come(SceneID.RankingResult);
        game.See("Time ranking");
        game.Come(SceneID.SeasonCupTop);
    }

    [Fact]
    public void Who_drags_up_around_the_own_place_goes_on_where_the_next_page_begins()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.OnServer(static request =>
        {
            SeasonCardDocument card = request.Service<Seasons>().Card;
            card.BestTime = 41_000;
            request.Store.Save(card);
        });
        RaceHubTests.EnterSeason(game);
        game.Tap("Class ranking");
        game.Tap("m_obj_arrow_r");
        game.Tap("Around you");
        game.Wait(60);
        ReuseScrollList list = game.Scene.GetComponentInChildren<ReuseScrollList>()!;
        int page = list.ItemCount;
        Vector2 finger = game.App.Interface.ScreenPlace(list.RectTransform!).Center;
        ScrollView view = list.GetComponent<ScrollView>()!;
        game.App.Input.Touch(0, finger, TouchPhase.Began);
        float before = FromEnd();
        for (int frame = 0; frame < 150; frame++)
        {
            game.Wait(1);
            game.App.Input.Touch(0, finger -= new Vector2(0, 10) * game.Unit, TouchPhase.Moved);
            float now = FromEnd();
            Assert.InRange(now - before, -1, 40);
            before = now;
        }
        game.App.Input.Touch(0, finger, TouchPhase.Ended);
        Assert.True(list.ItemCount > page);

        float FromEnd() => view.NormalizedPosition.Y * (view.Content!.Rect.Height - view.RectTransform!.Rect.Height);
    }

    [Fact]
    public void A_fair_tells_its_result_and_pays_once()
    {
        using var game = new RunningGame();
        game.Time.Skip(TimeSpan.FromDays(6));
        game.LogInWithMachine();
        game.ClearMaps(1010);
        game.OnServer(static request =>
        {
            WorldProgress progress = request.Service<WorldProgress>();
            MapDocument fair = progress.Map(progress.Open.First(static map => map.IsFair));
            (fair.RankedTime, fair.RankedParts) = (
                5_000,
                RaceCatalogue.Default.Stages.Values.First().Rivals[0].Machine.Parts.ToDictionary()
            );
            request.Store.Save(fair);
        });
        Footer.ChangeScene("world_event");
        game.Refuse(static path => path == "race/world/timeAttackRanking/rewardConfirmation");
        game.Tap("Winter Market");
        game.Tap("OK");
        game.Refuse(null);
        game.Tap("Winter Market"); // on the list, not at home
        game.See("THE RESULT IS OUT");
        game.Tap("next");
        game.See("YOUR PLACE");
        game.Tap("next");
        game.Tap("OK"); // the reward
        game.See("You got a trophy!");
        game.Tap("OK");
        game.See("#10 took");
        Assert.False(SceneStock.Contains(SceneID.WorldRankingResult));
        game.Tap(BACK);
        game.Tap("Winter Market");
        game.See("#10 took");
    }

    [Fact]
    public void A_leader_invites_from_a_ranking()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.Teach(40_000);
        game.FoundTeam("Late Brakers", "LATE");
        game.OnServer(static request =>
        {
            foreach (Server.Person free in request.Server.People.All)
                request.Store.Save(new Server.Teams.PersonDocument { Id = free.Number });
        });
        UserDataHolder.SetDirtyAll();
        RaceHubTests.EnterSeason(game);
        game.Tap("Class ranking");
        game.Tap("Invite to team");
        game.Refuse(static path => path == "team/invite/request");
        game.Tap("m_button_invite");
        game.Tap("OK");
        game.Tap("OK"); // what the server says
        game.Refuse(null);
        game.Tap("m_button_invite"); // grey now, until it has asked again
        game.Tap("OK");
        game.See("The invitation is on its way.");
        game.Tap("OK");
        game.Tap(BACK); // ends the inviting, not the ranking
        game.Tap("m_button_detail");
        game.Come(SceneID.ProfileCard);
    }

    [Fact]
    public void Pages_around_the_player_join_up_and_come_to_an_end()
    {
        var data = new RankingData();
        data.UpdateRankingList(ScrollTabType.Peripheral, Direction.First, Page(21));
        Assert.Null(data.NextPage(ScrollTabType.Peripheral, 0.5f));
        Assert.Equal((Direction.Upper, 1), data.NextPage(ScrollTabType.Peripheral, 0.96f));
        data.UpdateRankingList(ScrollTabType.Peripheral, Direction.Upper, Page(1));
        Assert.Null(data.NextPage(ScrollTabType.Peripheral, 1)); // the first place is there
        foreach (int page in (int[])[1, 2])
        {
            Assert.Equal((Direction.Lower, page), data.NextPage(ScrollTabType.Peripheral, 0));
            data.UpdateRankingList(ScrollTabType.Peripheral, Direction.Lower, Page(21 + 20 * page));
        }
        Assert.Null(data.NextPage(ScrollTabType.Peripheral, 0));
        Assert.Equal(Enumerable.Range(1, 80), data.RankingListPeripheral!.Select(static row => row.Rank));

        static IEnumerable<Row> Page(int first) =>
            Enumerable.Range(first, 20).Select(static rank => Row.Of(new TimeAttackRank { rank = rank }));
    }

    [Theory]
    [InlineData(1, true, "RankingResult_Round_IN1", 40220009)]
    [InlineData(3, false, "RankingResult_IN1", 40220011)]
    [InlineData(10, false, "RankingResult_IN2", 40220012)]
    [InlineData(11, true, "RankingResult_IN3", 40220013)]
    [InlineData(0, false, "RankingResult_IN3", 40220013)]
    public void A_place_has_its_show_and_its_trophy(int rank, bool is_of_round, string state, int trophy) =>
        Assert.Equal((state, trophy), (MenuRankingResult.GetEntryState(rank, 10, is_of_round), MenuRankingResult.GetTrophyId(rank, 10)));
}
