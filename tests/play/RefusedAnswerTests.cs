using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>Whatever answer a screen doesn't get, the player comes home from it by touches alone.</summary>
public sealed class RefusedAnswerTests : IDisposable
{
    /// <summary>What closes.</summary>
    private static readonly string[] s_ways = ["OK", "Close", "Cancel", "close"];

    /// <summary>Where all bars have their way home: the corner at the bottom left.</summary>
    private System.Numerics.Vector2 Home => new(m_game.App.Window.Width / 2f - 440 * m_game.Unit, 70 * m_game.Unit);

    /// <summary>Steps on a road that has none of these ways: without what comes before them they show nothing. And the road to the home
    /// itself.</summary>
    private static readonly SceneID[] s_steps =
    [
        SceneID.Title,
        SceneID.Attention,
        SceneID.EntranceScene,
        SceneID.Pitbox,
        SceneID.SelectKit,
        SceneID.LotteryMovie,
        SceneID.GashaResultDemo,
        SceneID.UserCupRaceIntroduction,
        SceneID.RankingResult,
    ];

    /// <summary>Every screen has them, from the bars around it.</summary>
    private static readonly string[] s_common = ["user/info", "item/itemList", "mission/achievementNoticeList"];

    private readonly RunningGame m_game = new();

    public void Dispose()
    {
        WebRequest.Faults = null;
        m_game.Dispose();
    }

    [Fact]
    public void A_lost_answer_during_a_lesson_can_be_asked_for_again_while_others_wait()
    {
        m_game.LogInWithMachine();
        PartialTouchCover.Instantiate(
            new PartialTouchCover.ArgsForButton { ClickablesList = [m_game.Scene.GetComponentsInChildren<ButtonEx>().First()] }
        );
        m_game.Wait(10);
        bool is_lost = false;
        WebRequest.Faults = _ => is_lost || !(is_lost = true) ? WebFault.None : WebFault.Refused;
        HTTPQueue.Enqueue(Api.StaminaLineup);
        HTTPConnection waiting = HTTPQueue.Enqueue(Api.StorageCount);
        m_game.Tap("Try again");
        m_game.FramesUntil(() => waiting.IsComplete);
    }

    [Fact]
    public void No_refused_answer_keeps_the_player_in_a_screen()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        for (int visit = 0; visit < 5 && !ComesHome(); visit++) // the first ones are for the login bonus and the first missions
        {
            PitBoxScene.ChangeScene();
            Settle();
        }
        List<string> dead = [];
        foreach (
            SceneID id in SceneStock.SCENE_IDS.Where(static id =>
                DebugScenes.IsScreen(id) && !id.ToString().StartsWith("Race", StringComparison.Ordinal) && !s_steps.Contains(id)
            )
        )
        {
            int asked = 0;
            for (int refused = 0; refused <= asked; refused++)
            {
                Assert.True(ComesHome(), $"before {id}\n{ScreenSearch.Dump(m_game.App)}");
                UserDataHolder.ResetAll();
                string what = "";
                List<string> before = [.. s_common];
                asked = -1;
                m_game.Refuse(path =>
                {
                    if (before.Remove(path) || path == s_common[^1] || ++asked != refused)
                        return false;
                    what = path;
                    return true;
                });
                DebugScenes.Open(id);
                Settle();
                m_game.Refuse(null);
                if (ComesHome())
                    continue;
                dead.Add($"{id} without {what}");
                PitBoxScene.ChangeScene();
                Settle();
            }
        }
        Assert.True(dead.Count == 0, string.Join("\n", dead));
    }

    /// <summary>Without a machine no screen of the game has anything to show.</summary>
    [Fact]
    public void A_new_player_gets_home_with_a_machine_though_every_answer_is_refused_once()
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        m_game.SkipLessons(Protocol.Definitions.Tutorial.RACE_INTRODUCTION_1, Protocol.Definitions.Tutorial.RACE_INTRODUCTION_2);
        m_game.ReadPlayer();
        UserDataHolder.MachineList.Reset();
        HashSet<string> refused = [];
        m_game.Refuse(refused.Add);
        MenuRacerCreate.ChangeScene();
        string[] ways = ["Save my choice", "m_image_main", "Take this kit", "OK", "Close"];
        for (int touches = 0; touches < 300 && !IsHome; touches++)
        {
            if (SceneStock.IsActiveScene(SceneID.Naming) && m_game.Scene.GetComponentInChildren<InputField>() is { Text: "" } name)
                name.Text = "Milo";
            m_game.Touch(
                ways.Select(way => ScreenSearch.FindTouchable(m_game.App, way)?.point).FirstOrDefault(static found => found is not null)
                    ?? m_game.App.Window.Size / 2
            );
            m_game.Wait(30);
        }
        Assert.True(IsHome, SceneStock.GetActiveSceneObject()?.SceneID + " after " + string.Join(' ', refused));
        Assert.Equal(1, MenuUtility.GetMachineCount());
    }

    [Fact]
    public void What_isnt_known_isnt_said()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuGashaTop.ChangeScene(manager: null);
        SaysOnlyWhenKnown("lottery/logList", "Latest draws", "No draws yet.");
        m_game.Tap("Close");
        MenuPresentTop.ChangeScene();
        SaysOnlyWhenKnown("present/receivedLog", "m_obj_arrow_r", "Nothing received yet.");
        RaceHubTests.EnterSeason(m_game);
        SaysOnlyWhenKnown("season/raceList", "History", "This season");
        m_game.Tap("OK");
        m_game.Tap("Class ranking");
        m_game.Tap("m_obj_arrow_r");
        SaysOnlyWhenKnown("season/nationalRankingRewardList", "Ranking rewards", "Close");
        m_game.Tap("Close");
        SaysOnlyWhenKnown("season/nationalRankingList", "Around you", "You have no place here yet.");
        Footer.ChangeScene("world_map");
        m_game.Tap("Home Street");
        m_game.Come(SceneID.WorldSelectStage);
        SaysOnlyWhenKnown("mission/campaignList", "Missions", "Take all");
        m_game.Refuse(static path => path == "ugc/station/userTrack");
        UgcStationMain.ChangeScene(1);
        m_game.Tap("OK");
        SaysOnlyWhenKnown("ugc/station/userTrack", "here besides you", "Besides you:");

        void SaysOnlyWhenKnown(string command, string key, string words)
        {
            m_game.Refuse(path => path == command);
            m_game.Tap(key);
            m_game.Tap("OK");
            m_game.Wait(60);
            Assert.False(ScreenSearch.IsShown(m_game.App, words), words);
            Assert.Null(ScreenSearch.FindTouchable(m_game.App, "OK")); // nor does another message follow
            m_game.Refuse(null);
            m_game.Tap(key);
            m_game.See(words);
        }
    }

    [Fact]
    public void An_error_that_takes_a_closing_dialog_away_gives_input_back()
    {
        SelectDialog dialog = MenuUtility.InstantiateMessageBoxOk("Gone")!;
        m_game.FramesUntil(() => dialog.FlagOpened);
        dialog.Close();
        m_game.Wait(1);
        Assert.True(TouchCover.Instance!.IsLocked);
        DialogRoot.ClearChildren();
        m_game.Wait(30);
        Assert.False(TouchCover.Instance.IsLocked);
    }

    /// <summary>Until nothing loads or moves any more.</summary>
    private void Settle()
    {
        for (int frame = 0, calm = 0; frame < 300 && calm < 40; frame++)
        {
            m_game.App.RunFrame();
            calm = TouchCover.Instance!.IsLocked ? 0 : calm + 1;
        }
    }

    private bool ComesHome()
    {
        string last = "";
        for (int tries = 0; tries < 15 && !IsHome; tries++)
        {
            if (SceneStock.IsActiveScene(SceneID.Title))
                LogInAgain();
            last = s_ways.FirstOrDefault(way => way != last && ScreenSearch.FindTouchable(m_game.App, way) is not null) ?? "";
            System.Numerics.Vector2 point = last.Length > 0 ? ScreenSearch.FindTouchable(m_game.App, last)!.Value.point : Home;
            m_game.App.Input.Touch(0, point, TouchPhase.Began);
            m_game.App.RunFrame();
            m_game.App.Input.Touch(0, point, TouchPhase.Ended);
            Settle();
        }
        return IsHome;
    }

    /// <summary>From the title every road leads home again.</summary>
    private void LogInAgain()
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        PitBoxScene.ChangeScene();
        Settle();
    }

    private bool IsHome =>
        SceneStock.IsActiveScene(SceneID.Pitbox) && !TouchCover.Instance!.IsLocked && ScreenSearch.FindTouchable(m_game.App, "OK") is null;
}
