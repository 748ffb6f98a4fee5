using Tavrin.Client.GameData;
using Tavrin.Client.Menu;
using Tavrin.Client.Shell;
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>From the map to a station, into its race and back.</summary>
public sealed class StationTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_station_is_found_and_raced_at()
    {
        m_game.LogInWithMachine();
        int faults = Log.Errors;
        UgcMap.ChangeScene();
        Tap("Bakery Bend");
        Tap("Ivo Ritter");
        Tap("m_button_race_dialog");
        Tap("m_owner_battle_button");
        Tap("m_obj_button_entry");
        Tap("Enter race");
        Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.UgcRaceNice) || SceneStock.Contains(SceneID.RaceAdviceDialog));
        if (SceneStock.Contains(SceneID.RaceAdviceDialog)) Tap("Close"); // the race was lost
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.UgcRaceNice));
        Tap("m_obj_button_ok");
        RaceSceneTests.PlayUntil(m_game, () => SceneStock.Contains(SceneID.UgcStationMain) && ScreenSearch.FindTouchable(m_game.App, "m_obj_button_entry") is not null);
        Assert.Equal(faults, Log.Errors);
    }

    [Fact]
    public void A_noted_event_tells_its_result()
    {
        m_game.Time.Skip(TimeSpan.FromHours(60));
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        int faults = Log.Errors;
        UgcMap.ChangeScene();
        foreach (string key in (string[])["Find", "New events", "The Old Depot", "racing here", "OK", "m_button_race_dialog", "To the event", "m_obj_button_entry", "Enter race", "OK"]) m_game.Tap(key);
        m_game.Come(SceneID.UgcRaceNice);
        foreach (string key in (string[])["m_notice_event_button", "OK", "OK", "m_obj_button_ok"]) m_game.Tap(key);
        m_game.Come(SceneID.UgcRaceInfo);

        m_game.Time.Skip(TimeSpan.FromHours(24));
        m_game.Tap("m_ranking_button");
        m_game.Tap("m_obj_back_mode_button_back");
        m_game.Come(SceneID.WebView); // a new day: home, with its gifts and its news
        m_game.Tap("Close");
        UgcMap.ChangeScene();
        foreach (string key in (string[])["Favourites", "Noted events", "The Old Depot"]) m_game.Tap(key);
        m_game.See("THE RESULT IS OUT");
        m_game.Come(SceneID.WorldRanking);
        m_game.Tap("Ranking rewards");
        m_game.See("For the host");
        Assert.Equal(faults, Log.Errors);
    }

    [Fact]
    public void An_own_station_is_founded_and_gets_a_race_with_an_event()
    {
        m_game.LogInWithMachine();
        m_game.Teach(40_000);
        UserDataHolder.UserInfo.SetDirty();
        UserDataHolder.UserInfo.Synchronize();
        m_game.FramesUntil(UserDataHolder.UserInfo.IsSynchronized);
        int faults = Log.Errors;
        UgcMap.ChangeScene();
        Tap("Free places");
        Tap("Build here");
        Tap("OK");
        Tap("Tags");
        Tap("OK");
        Tap("OK");
        Tap("My races");
        Tap("Create race");
        Tap("Kitchen Floor Loop");
        Tap("OK"); // it isn't the player's own course
        m_game.Write("name", "Round the table");
        m_game.Write("description", "Mind the crumbs.");
        Tap("Any motor");
        Tap("No rare motors");
        Tap("OK");
        Tap("OK"); // it needs a test run
        Tap("Enter race");
        Tap("OK"); // what it will be
        Tap("OK"); // with these settings?
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.UgcRaceList));
        Assert.Equal("Round the table", Race.name);

        m_game.OnServer(static owner => owner.Ledger.Give(Protocol.Definitions.Item.MONEY_COIN, 50_000));
        MenuUtility.SetDirty(Protocol.Definitions.Item.MONEY_COIN);
        Tap("m_no_event_display");
        Tap("m_cost1_button");
        m_game.Write("name", "Crumb chase");
        m_game.Write("description", "Fastest lap wins.");
        Assert.True(ScreenSearch.IsShown(m_game.App, "No rare motors"));
        Tap("OK");
        Tap("OK"); // what it will be
        Tap("OK"); // the fee
        Tap("m_obj_button_create");
        Assert.Equal("Crumb chase", Race.timeAttack.Single().name);
        Assert.Equal(faults, Log.Errors);
    }

    private static Protocol.Records.UgcRaceInfo Race => UgcUtility.GetCurrentRaceInfoList()![0].raceInfo[0];

    private void Tap(string what) => m_game.Tap(what);
}
