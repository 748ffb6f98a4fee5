/*
 * Plays the world's maps from the list of maps through stage, race and result back to the map,
 * along with the lessons, missions, limited maps and saved builds that hang on them. Each test has
 * its own RunningGame, logs in, and sets up progress on the server before it walks in by touches
 * or by a direct ChangeScene. Races needn't be driven to be won: WinEntry rewrites the entry on
 * the server while the race runs. After such changes the client's kept data often has to be marked
 * old with SetDirtyAll, and PassDays moves the time under an open screen.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Missions;
using Tavrin.Server.Races;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Tests.Play;

/// <summary>The maps of the world: from the list of maps into a stage's race and back onto the map.</summary>
public sealed class WorldTests : IDisposable
{
    private const int WRAPPED_ROLLERS = 25300300,
        WAY_TO_RACE = 6; // screens that a race may lead back to
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_stage_is_raced_and_the_player_comes_back_to_its_map()
    {
        m_game.LogInWithMachine();
        // Listening starts before the walk to the stage, so the cues cover the menus, the race and
        // the way back as one stretch.
        SoundRecording sounds = m_game.Listen();
        ToFirstStage();
        m_game.Tap("To the race");
        m_game.HearAdvice();
        m_game.See("Laps: 3");
        m_game.Tap("m_obj_entry");
        m_game.SayYes("Enter the race?");
        // The race has to be seen first. The wait after it asks for no race and for the stage
        // screen, which may already hold before the race has begun.
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () =>
            !SceneStock.Contains(SceneID.Race) && SceneStock.Contains(SceneID.WorldSelectStage) && !SceneStock.IsLoadingScene
        );
        m_game.Wait(60); // the board shows what the race has changed: it takes no touches, but nobody waits
        Assert.True(TouchCover.Instance!.IsLocked);
        Assert.False(ScreenSearch.IsShown(m_game.App, "Loading …"));
        m_game.Wait(240);
        Assert.Single(sounds.Cues, static cue => cue.Name == "Menu_General_Entry_Decide"); // one touch, one sound
        Assert.InRange(sounds.Cues.Count(static cue => cue.Name == "Section_Crowd"), 1, 9); // stands don't interrupt each other
        // Holds the second up to which music is known to play. The first piece must start before
        // second 3; if a piece ends at 40.0, the next one must start before 41.0.
        double until = 2;
        foreach (
            SoundRecording.Cue music in sounds.Cues.Where(static cue => cue.Category.EndsWith("music")).OrderBy(static cue => cue.Start)
        )
        {
            Assert.True(music.Start < until + 1, $"no music from {until:0.0} to {music.Start:0.0} s");
            // A piece without an end is still playing, so it covers all that follows.
            until = music.End ?? double.MaxValue;
        }
        // Holds only if the piece that started last is still playing, so silence at the end fails
        // too.
        Assert.Equal(double.MaxValue, until);
    }

    [Fact]
    public void Who_looks_at_a_locked_stage_in_the_first_lesson_is_led_to_the_first_one_again()
    {
        m_game.LogInWithMachine();
        var lesson = MenuTutorialManager.GetInstance();
        lesson.ActiveTutorialId = Protocol.Definitions.Tutorial.WORLD_1_1;
        // Sets the lesson to its fourth step by hand, so the test needn't play the speech before
        // it.
        lesson.ActiveDataId = lesson.ActiveTutorialId + 3; // Wren has spoken
        MenuWorldSelectMap.ChangeScene(manager: null, unlock_map_id_list: null, 1);
        m_game.Tap("Home Street");
        // The arrow must be up before the locked stage is opened, else its absence there would
        // prove nothing.
        m_game.FramesUntil(() => SceneStock.IsActiveScene(SceneID.WorldSelectStage) && lesson.ArrowObj.IsAlive());
        // Picks the second stage through the screen's own handler, as the lesson points at the
        // first one.
        MenuWorldSelectStage.GetFacade()!.OnSelectStage(100102, 0);
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.WorldStageInfo));
        m_game.Wait(60);
        m_game.See("Win the stages before it.");
        Assert.False(lesson.ArrowObj.IsAlive());
        MenuWorldStageInfo.GetFacade()!.OnClickedButtonClose();
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.WorldStageInfo));
        m_game.Wait(60);
        // The arrow comes back only after the locked stage's panel has closed, and shows that the
        // lesson has been taken up again and not dropped.
        Assert.True(lesson.ArrowObj.IsAlive());
    }

    [Fact]
    public void The_first_lesson_goes_on_for_who_came_past_the_list_of_maps()
    {
        m_game.LogInWithMachine();
        var lesson = MenuTutorialManager.GetInstance();
        lesson.ActiveTutorialId = Protocol.Definitions.Tutorial.WORLD_1_1;
        lesson.ActiveDataId = lesson.ActiveTutorialId + 1; // Home has pointed at the World
        // Goes straight onto the map with a stage named, so the list of maps, which the lesson
        // would have passed through, is never touched in this test.
        MenuWorldSelectMap.ChangeSceneWithProgressNo(manager: null, 1, 1010, 100101);
        m_game.See("people who think they're fast");
        // The speech comes first: though a stage was named, its panel must not lie over the
        // lesson.
        Assert.False(SceneStock.Contains(SceneID.WorldStageInfo));
    }

    /// <summary>
    /// Either of the two requests behind a map can fail, so each is refused in turn and must lead
    /// to the same place.
    /// </summary>
    [Theory]
    [InlineData("race/world/mapList")]
    [InlineData("race/world/stageList")]
    public void A_map_whose_stages_are_refused_leads_back_to_the_maps(string refused)
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Footer.ChangeScene("world");
        // The refusal must wait until the maps are listed, or it could hit the requests that bring
        // up the list itself.
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "Home Street") is not null);
        m_game.Refuse(path => path == refused);
        m_game.Tap("Home Street");
        m_game.Tap("OK");
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.WorldSelectMap) && !SceneStock.IsLoadingScene);
        // The number of messages isn't fixed, so all that are open are closed; with none the loop
        // does nothing.
        while (ScreenSearch.FindTouchable(m_game.App, "OK") is not null)
            m_game.Tap("OK");
        // Null lifts the refusal. The same touch must then work, which shows that the failure left
        // nothing behind that blocks the map.
        m_game.Refuse(null);
        m_game.Tap("Home Street");
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.WorldSelectStage));
    }

    [Fact]
    public void Missions_that_were_refused_arent_called_done()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Footer.ChangeScene("world");
        m_game.Tap("Home Street");
        m_game.Refuse(static path => path == "mission/campaignList");
        m_game.Tap("m_obj_mission");
        m_game.Tap("OK");
        // Gives a wrong message time to appear before its absence is checked.
        m_game.Wait(60);
        Assert.False(ScreenSearch.IsShown(m_game.App, "are done"));
        m_game.Refuse(null);
        // The second try must ask again and open the missions; a refused answer mustn't be kept as
        // an empty list.
        m_game.Tap("m_obj_mission");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.MissionTop));
    }

    [Fact]
    public void What_has_been_achieved_since_the_last_look_can_be_taken_at_once()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Footer.ChangeScene("world");
        m_game.Tap("Home Street");
        m_game.Tap("m_obj_mission");
        // This first look matters: it leaves the client with an answer of 0/10 that is out of date
        // once the server counts on.
        m_game.See("0/10");
        SceneStock.GetSceneObject(SceneID.MissionTop)!.FindFacade<MenuMissionTop>()!.OnClickedButtonClosed();
        m_game.Come(SceneID.WorldSelectStage);
        // Ten wins are written straight into the tally, which fills the mission from 0/10 to 10/10
        // without a race.
        m_game.OnServer(static request => request.Service<Tally>().Add("world.win.1010", 10));
        m_game.Ask(Api.MissionCountUpCheckShop, new()); // as after any race, kept answers are old
        m_game.Tap("m_obj_mission");
        m_game.See("10/10");
        m_game.Tap("Take all");
        // Once the reward is taken, the full mission must leave the screen.
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "10/10"));
    }

    /// <summary>Lost, looked around, won: the lesson may stand at any of its steps. Who doesn't follow it home but races on hears of the
    /// rollers that he won.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1000803)]
    [InlineData(1000805)]
    public void After_the_first_win_the_guide_praises_and_leads_on(int step)
    {
        m_game.LogInWithMachine();
        // Leaves out 1000800, so the lesson that follows the first win is still to come.
        m_game.SkipLessons(1000100, 1000200, 1000300, 1000400, 1000600, 1000700);
        m_game.WinStages(100101);
        m_game.Give((WRAPPED_ROLLERS, 1));
        var guide = MenuTutorialManager.GetInstance();
        // Step 0 means that no lesson is active; any other step belongs to 1000800, so 1000803 is
        // its third step and 1000805 its fifth.
        guide.ActiveTutorialId = step > 0 ? 1000800 : 0;
        guide.ActiveDataId = step;
        MenuWorldSelectMap.ChangeScene(manager: null, unlock_map_id_list: null, 1, select_map_id: 1010);
        m_game.See("First place");
        // Touches the same spot until the talk is over, so the test doesn't depend on how many
        // lines are spoken.
        while (SceneStock.Contains(SceneID.Talk))
        {
            m_game.Touch(new Vector2(450, 350));
            m_game.Wait(60);
        }
        // Goes on to the next stage instead of home. The hint about the rollers must then come on
        // the way to this race.
        MenuWorldSelectStage.GetFacade()!.OnSelectStage(100102, 0);
        m_game.Tap("To the race");
        m_game.See("Rollers hold you in");
    }

    [Fact]
    public void Won_rollers_arent_spoken_of_when_the_machine_has_better_ones()
    {
        const int KIT_ROLLERS = 15300100,
            GOOD_ROLLERS = 15300700;
        m_game.LogInWithMachine();
        // Unlike in the test before, 1000800 is skipped too, so the lesson can't be what speaks of
        // rollers here.
        m_game.SkipLessons(1000100, 1000200, 1000300, 1000400, 1000600, 1000700, 1000800);
        m_game.OnServer(static request =>
        {
            foreach (PartDocument part in request.Service<PartBox>().Loose.Where(static part => part.ItemId == KIT_ROLLERS))
            {
                // Changes what the part is and keeps the part itself, so the machine has better
                // rollers without being built again.
                part.ItemId = GOOD_ROLLERS;
                request.Store.Save(part);
            }
        });
        m_game.WinStages(100101);
        // Wins and parts were changed behind the client's back; without this it could judge the
        // machine by its old rollers.
        UserDataHolder.SetDirtyAll();
        m_game.Give((WRAPPED_ROLLERS, 1));
        MenuWorldSelectMap.ChangeScene(
            manager: null,
            unlock_map_id_list: null,
            1,
            select_map_id: 1010,
            select_stage_id: 100102,
            select_level: 1
        );
        m_game.Tap("To the race");
        // Some talk has to come first. Checked earlier, the missing words could merely mean that
        // nobody had spoken yet.
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Talk)); // a word on the course
        m_game.Wait(120);
        Assert.False(ScreenSearch.IsShown(m_game.App, "Rollers hold you in"));
    }

    [Fact]
    public void After_a_win_touches_at_one_place_lead_back_to_the_map()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        ToFirstStage();
        m_game.Tap("To the race");
        m_game.HearAdvice();
        m_game.Tap("m_obj_entry");
        m_game.Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        // Done once the race is on, as its entry exists by then; the last entry of the player is
        // the one being raced.
        m_game.OnServer(static request => WinEntry(request, request.Store.All<EntryDocument>(request.UserId).Last()));
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.RaceResultHUD));
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "Next") is not null);
        // The place is read once and never again: all further touches fall on this point, whatever
        // screen lies under it.
        Vector2 next = ScreenSearch.FindTouchable(m_game.App, "Next")!.Value.point;
        // Stops as soon as the map is back. Forty touches are the most it may take; after that the
        // check below fails and prints what was on the screen.
        for (int touches = 0; touches < 40 && !IsBack(); touches++)
            m_game.Touch(next);
        Assert.True(IsBack(), ScreenSearch.Dump(m_game.App));

        // The stage screen alone isn't enough, as it can be there while the cover still holds
        // touches back.
        static bool IsBack() => SceneStock.Contains(SceneID.WorldSelectStage) && !TouchCover.Instance!.IsLocked;
    }

    [Fact]
    public void A_stage_that_wants_stars_says_how_many()
    {
        m_game.LogInWithMachine();
        m_game.ClearMaps(1010, 1015);
        m_game.OnServer(static request =>
        {
            // Five stages, each won on one level, make the five stars that both texts below must
            // name.
            for (int stage = 100201; stage <= 100205; stage++)
                request.Store.Save(
                    new Server.Races.StageDocument
                    {
                        Owner = request.UserId,
                        Id = stage,
                        Won = [1],
                        Raced = true,
                    }
                );
        });
        MenuWorldSelectMap.ChangeScene(manager: null, unlock_map_id_list: null, 1);
        m_game.Tap("Harbour League");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.WorldSelectStage) && !SceneStock.IsLoadingScene);
        m_game.Wait(120);
        m_game.Tap("m_obj_challenge_unlock");
        m_game.See("5 of ");
        m_game.Tap("To the race");
        m_game.See("stars on this map. You have 5."); // how many, the balance decides
    }

    [Fact]
    public void The_third_stage_opens_the_season_cup_and_says_so()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Two stages are won on the server, the third in a race on the screen, as the news has to
        // come out of a result.
        m_game.WinStages(100101, 100102);
        UserDataHolder.SetDirtyAll();
        MenuWorldSelectMap.ChangeScene(
            manager: null,
            unlock_map_id_list: null,
            1,
            select_map_id: 1010,
            select_stage_id: 100103,
            select_level: 1
        );
        m_game.Tap("To the race");
        m_game.HearAdvice();
        // True means locked. Checked before the race and again after it, so that it's the third
        // win that opens the cup.
        Assert.True(MenuTutorialManager.CheckButtonLock(Protocol.Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP));
        m_game.Tap("m_obj_entry");
        m_game.Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        m_game.OnServer(static request => WinEntry(request, request.Store.All<EntryDocument>(request.UserId).Last()));
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, "Something new is open"));
        m_game.See("Season Cup");
        Assert.False(MenuTutorialManager.CheckButtonLock(Protocol.Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP));
    }

    /// <summary>Also on the highest level, where no experience is counted.</summary>
    [Theory]
    [InlineData(400_000)]
    [InlineData(100_000_000)]
    public void Automatic_play_races_without_a_touch_until_it_says_why_it_ends(int experience)
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Teach(experience); // a new level would fill up the stamina
        // Sets the stage as won on levels 1 to 30 and leaves 6 stamina. Exactly three races must
        // fit into that, which works out at 2 a race: 6, 4, 2, then 0 and the stop.
        m_game.OnServer(static request =>
        {
            request.Store.Save(
                new StageDocument
                {
                    Owner = request.UserId,
                    Id = 100101,
                    Won = [.. Enumerable.Range(1, 30)],
                    Raced = true,
                }
            );
            PlayerDocument player = request.Player;
            player.Stamina = new StaminaValue(6, request.Now);
            request.Store.Save(player);
        });
        // Comes before the walk to the stage, because building ends by marking the client's data
        // old.
        BuildMachine("D");
        int races = 0;
        ToFirstStage();
        m_game.Tap("level_up"); // from the highest level to the first
        m_game.Tap("m_obj_auto_play");
        m_game.Tap("To the race");
        m_game.HearAdvice();
        m_game.Tap("m_obj_entry");
        m_game.Tap("OK");
        // Each round waits for a race, wins it on the server and waits for it to end. The loop's
        // condition is asked again only when either the next race or the closing message is there,
        // so it can't look into the gap between two races.
        while (!ScreenSearch.IsShown(m_game.App, "Auto play has stopped"))
        {
            m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Race));
            races++;
            // Checked in each race: if every round left a screen behind, the count would grow past
            // the limit instead of staying level.
            Assert.InRange(m_game.LeftBehind().Count, 0, WAY_TO_RACE);
            m_game.OnServer(static request => WinEntry(request, request.Store.All<EntryDocument>(request.UserId).Last()));
            m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.Race));
            m_game.FramesUntil(() => SceneStock.Contains(SceneID.Race) || ScreenSearch.IsShown(m_game.App, "Auto play has stopped"));
        }
        m_game.See("the next race needs more stamina");
        // Counted by the scenes that came, so a race too many or too few fails even when the
        // message is right.
        Assert.Equal(3, races);
        Assert.Empty(m_game.LeftBehind());
    }

    /// <summary>On the highest level nothing is counted between the race and what comes then.</summary>
    [Fact]
    public void Without_automatic_play_no_race_follows()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Teach(100_000_000);
        m_game.ClearMaps(1010);
        ToFirstStage();
        m_game.Tap("To the race");
        m_game.HearAdvice();
        m_game.Tap("m_obj_entry");
        m_game.Tap("OK");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Race));
        m_game.OnServer(static request => WinEntry(request, request.Store.All<EntryDocument>(request.UserId).Last()));
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race));
        // Waits for whichever comes first, so an unwanted race is caught at once and not only when
        // the wait runs out.
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Race) || SceneStock.Contains(SceneID.WorldSelectStage));
        Assert.False(SceneStock.Contains(SceneID.Race));
    }

    /// <summary>
    /// Compares the rewards shown on a stage's panel with what the server pays for it, once for
    /// each kind of map.
    /// </summary>
    [Theory]
    [InlineData(WORLD_TYPE_NORMAL)]
    [InlineData(WORLD_TYPE_EVENT)]
    [InlineData(WORLD_TYPE_RESTRICTED)]
    [InlineData(WORLD_TYPE_CONTINUOUS_LIMITED)]
    public void A_win_pays_what_its_panel_has_shown(int type)
    {
        m_game.Time.Skip(TimeSpan.FromDays(5)); // on Saturday coins count more, and all kinds are open
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010, 1020);
        int map = 0;
        int stage = 0;
        int level = 2;
        List<int> races = [];
        // Finds the first open map of the wanted kind on the server, as the ids aren't fixed here,
        // and hands map, stage and races out through the captured variables.
        m_game.OnServer(request =>
        {
            var progress = new WorldProgress(request);
            WorldMap open = progress.Open.First(one => one.Type == type);
            map = open.Id;
            stage = open.Stages[0].raceWorldStageId;
            // A series counts all its stages, any other map just its first.
            races = [.. open.Stages.Take(open.IsContinuous ? open.Stages.Count : 1).Select(static row => row.raceWorldStageId)]; // a series is paid as a whole
            StageDocument state = progress.Stage(stage);
            state.Won = [1]; // the stars of the first level have been given
            request.Store.Save(state);
        });
        MenuWorldSelectMap.ChangeScene(
            manager: null,
            unlock_map_id_list: null,
            type,
            select_map_id: map,
            select_stage_id: stage,
            select_level: level
        );
        m_game.FramesUntil(static () => MenuWorldStageInfo.GetFacade() is not null && !SceneStock.IsLoadingScene);
        m_game.Wait(60);
        // Adds up both kinds of reward icons. The first character of the text is cut off before
        // parsing, so "x120" counts as 120.
        int shown = SceneStock
            .GetSceneObject(SceneID.WorldStageInfo)!
            .GetComponentsInChildren<IconParts>()
            .Where(static icon => icon.GameObject.Name is "m_icon_first_reward" or "m_icon_random_reward")
            .Sum(static icon => int.Parse(icon.Text[1..]));
        // Rules out zero, with which a panel that shows nothing and a race that pays nothing would
        // agree.
        Assert.InRange(shown, 1, 10_000);
        IEnumerable<SimpleItem> paid = Win(races, level);
        if (races.Count > 1) // the whole series brings something of its own
            paid = paid.Where(static item => item.itemId == Protocol.Definitions.Item.MONEY_COIN);
        // The panel shows the reward of one race: 120 shown on a series of five must pay 600 coins
        // in all.
        Assert.Equal(shown * races.Count, paid.Sum(static item => item.quantity));
    }

    /// <summary>
    /// Races without any screen: enters each stage by request, wins it on the server, and confirms
    /// all entries in one call, whose added items are the pay. One call is needed because a series
    /// is paid as a whole.
    /// </summary>
    private List<SimpleItem> Win(List<int> stages, int level)
    {
        List<RaceEntry> entries = [];
        foreach (int stage in stages)
        {
            RaceEntry entry = m_game
                .Ask(
                    Api.RaceEntryRace,
                    new()
                    {
                        raceUniqueId = WorldRaces.IdOf(stage),
                        raceCategory = Protocol.Definitions.RaceCategory.WORLD,
                        machineId = OwnMachine().machineId,
                        level = level,
                        worldBuffList =
                        [
                            .. m_game.Ask(Api.RaceWorldMapList, new()).worldBuffEventList.SelectMany(static found => found.worldBuffList),
                        ],
                    }
                )
                .raceEntry!;
            // Looked up by its id and not as the last one, as several entries are open before they
            // are confirmed.
            m_game.OnServer(request => WinEntry(request, request.Store.Find<EntryDocument>(request.UserId, entry.raceEntryId)!));
            entries.Add(entry);
        }
        return m_game.Ask(Api.RaceConfirmed, new() { raceUnconfirmedList = entries }).addItemList;
    }

    /// <summary>
    /// Turns a race into a win by giving the player's own lane the time 1. It must run after the
    /// entry was made and before its result is confirmed; it throws if no row starts on that lane.
    /// </summary>
    private static void WinEntry(Request request, EntryDocument run)
    {
        run.Rows.First(row => row.startLane == run.OwnLane).time = 1; // nobody is faster
        request.Store.Save(run);
    }

    [Fact]
    public void A_build_that_was_saved_after_a_race_is_put_on_again()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Remembered before anything is changed, as the build that has to come back at the end.
        List<int> raced = Parts();
        ToFirstStage();
        m_game.Tap("To the race");
        m_game.HearAdvice();
        m_game.Tap("m_obj_entry");
        m_game.Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.RaceResultHUD));
        m_game.Tap("Best build");
        m_game.Tap("OK");
        m_game.See("The build is saved.");
        m_game.Come(SceneID.WorldSelectStage);
        BuildMachine("E");
        // Without a real change here, the last check would hold even if the saved build were never
        // put on.
        Assert.NotEqual(raced, Parts());
        ToFirstStage();
        m_game.Tap("To the race");
        m_game.Tap("Best build");
        m_game.Tap("OK");
        m_game.Wait(60);
        // Compares the ids in their order too, as the server lists them, so the same parts at
        // other positions don't pass.
        Assert.Equal(raced, Parts());
    }

    /// <summary>Races that weren't finished have one time.</summary>
    [Fact]
    public void Only_the_same_build_counts_as_saved_already()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // The first offer is saved by hand. The same part again is reported as saved with no
        // question, and another part brings the question back.
        Offer(part: 1);
        m_game.Tap("OK");
        m_game.See("The build is saved.");
        m_game.Tap("OK");
        Offer(part: 1);
        m_game.See("The build is saved.");
        m_game.Tap("OK");
        Offer(part: 2);
        m_game.See("Save this build as the best one for this course?");

        // The two numbers are the same in each call, so the part alone tells the offers apart. The
        // windows are made anew each time, so what was saved can't be remembered in them.
        static void Offer(int part) =>
            new ResultWindows().OfferBestMachine([new PartsPresetData { positionId = 1, instanceItemId = part }], -1, 1001, ugc_id: 0);
    }

    /// <summary>
    /// Starts from the list of maps wherever the game stands, so it also serves for a second race.
    /// It ends on the stage's panel, where "To the race" can be touched.
    /// </summary>
    private void ToFirstStage()
    {
        MenuWorldSelectMap.ChangeScene(manager: null, unlock_map_id_list: null, 1);
        m_game.Tap("Home Street");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.WorldSelectStage) && !SceneStock.IsLoadingScene);
        m_game.Tap("m_obj_normal");
    }

    private List<int> Parts() => [.. OwnMachine().machinePartsSettingList.Select(static setting => setting.parts!.partsId)];

    /// <summary>
    /// Asks the server each time, so it shows what is really mounted and not what the client has
    /// kept. It throws without a machine, so a login with one must come first.
    /// </summary>
    private Machine OwnMachine() => m_game.Ask(Api.MachineMachineList, new()).machineList[0];

    /// <summary>Of the house's own designs: the player gets its parts, and drives it.</summary>
    private void BuildMachine(string name)
    {
        // An unknown name throws here, before anything has been given or changed.
        List<MachinePartsSetting> wanted = MachineBuild.Settings(
            ExampleRace.Machines(RaceCatalogue.Default).First(one => one.Name == name).Sheet
        );
        // The design names only kinds of parts, so one of each setting's kind is made first for
        // the player to own.
        m_game.OnServer(request => wanted.ForEach(setting => request.Service<PartBox>().Make(setting.parts!.partsId, 1)));
        Machine own = OwnMachine();
        // Turns the wanted kinds into settings for this machine; the answer, not the wish, is what
        // gets mounted below.
        List<MachinePartsSetting> built = m_game
            .Ask(Api.MachineBuildMachineSetting, new() { machineId = own.machineId, machinePartsSettingList = wanted })
            .machinePartsSettingList;
        m_game.Ask(
            Api.MachineUpdateMachineSetting,
            new()
            {
                machineId = own.machineId,
                machinePartsSettingList = built,
                purgePositionIdList = [.. own.machinePartsSettingList.Select(static setting => setting.positionId)],
            }
        );
        UserDataHolder.SetDirtyAll();
    }

    /// <summary>
    /// Lets days go by while a screen is open. The client counts from a base time of its own, so
    /// skipping the game's time alone would leave it on the old day until the server next answers.
    /// </summary>
    private void PassDays(int days)
    {
        m_game.Time.Skip(TimeSpan.FromDays(days));
        TimeUtility.SetBaseUnixTime(TimeUtility.GetNwoUnixTimeWithoutOffset()); // as with the next answer
    }

    [Fact]
    public void A_stage_shows_its_whole_cost_as_soon_as_the_bonus_has_ended()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        ToFirstStage();
        m_game.See("To the race");
        m_game.See("Half the stamina");
        // Checked while the bonus runs, so that the label's absence later really is a change.
        Assert.True(IsLess());
        PassDays(3);
        // Nothing is touched after the days have passed: the open panel has to notice the end by
        // itself.
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "Half the stamina"));
        Assert.False(IsLess());

        // Judged by the name of the label that carries the reduced cost, whatever number it shows.
        static bool IsLess() =>
            SceneStock
                .GetSceneObject(SceneID.WorldStageInfo)!
                .GetComponentsInChildren<Label>()
                .Any(static label => label.GameObject.Name == "m_text_stamina_cost_buff");
    }

    [Fact]
    public void A_map_that_has_closed_says_so_before_the_machine_is_chosen()
    {
        // The game starts on a Monday, so five days lead to Saturday, when the series is open. The
        // three days skipped later make it Tuesday.
        m_game.Time.Skip(TimeSpan.FromDays(5));
        m_game.LogInWithMachine();
        m_game.ClearMaps(1010, 1020);
        Footer.ChangeScene("world_limited");
        m_game.Tap("The Long Run");
        m_game.See("To the race");
        // The panel is already open when the map closes, so the touch that follows is made on an
        // offer that has run out.
        PassDays(3);
        m_game.Tap("To the race");
        m_game.See("The races here are over for now");
        m_game.Tap("OK");
        // Both must go: the panel of the closed map, and its entry in the list behind it.
        m_game.FramesUntil(() => !SceneStock.Contains(SceneID.WorldStageInfo) && !ScreenSearch.IsShown(m_game.App, "The Long Run"));
    }

    [Fact]
    public void The_errand_of_yesterday_makes_room_for_that_of_today()
    {
        m_game.LogInWithMachine();
        m_game.ClearMaps(1010, 1020);
        Footer.ChangeScene("world_limited");
        m_game.See("Motor Monday");
        // One day is enough, as an errand lasts only for its own day. It is still listed until the
        // touch finds it closed.
        PassDays(1);
        m_game.Tap("Motor Monday");
        m_game.See("The races here are over for now");
        m_game.Tap("OK");
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "Motor Monday"));
    }

    [Fact]
    public void Who_looks_at_the_list_while_the_day_begins_sees_its_errand()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010, 1020);
        m_game.ReadPlayer();
        Footer.ChangeScene("world_limited");
        m_game.See("Motor Monday");
        m_game.Wait(60); // it asks whether the day is still the one that home has greeted
        PassDays(1);
        // Unlike in the test before, the old errand isn't touched; the open list has to change
        // from Monday's to Tuesday's by itself.
        m_game.See("Polish Tuesday");
        Assert.False(ScreenSearch.IsShown(m_game.App, "Motor Monday"));
    }

    /// <summary>Also on the highest level, where no experience is counted.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(100_000_000)]
    public void A_series_is_run_watched_and_summed_up(int experience)
    {
        m_game.Time.Skip(TimeSpan.FromDays(5)); // it is held at weekends
        m_game.LogInWithMachine();
        m_game.Teach(experience);
        m_game.ClearMaps(1010, 1020);
        Footer.ChangeScene("world_limited");
        // The first try is refused on purpose: the message must be closed and the second touch
        // must still open the series.
        m_game.Refuse(static path => path == "race/world/continuousStageList");
        m_game.Tap("The Long Run");
        m_game.Tap("OK");
        m_game.Refuse(null);
        Assert.False(SceneStock.Contains(SceneID.WorldStageInfo)); // there are no races to show on it
        m_game.Tap("The Long Run");
        m_game.Tap("To the race");
        m_game.Tap("Not in this race"); // the power battery: nothing is to be chosen there
        m_game.Tap("m_obj_entry");
        m_game.Tap("OK");
        // The total is above zero only once the times are summed. Before the screen exists the
        // comparison with null is false, so the wait simply goes on.
        m_game.FramesUntil(static () => MenuWorldContinuousLimitedResult.GetFacade()?.TotalTime > 0);
        // Kept now, because the replay leaves this screen and the panel must later show this very
        // time.
        long total = MenuWorldContinuousLimitedResult.GetFacade()!.TotalTime;
        m_game.Wait(60);
        m_game.Tap("m_button_replay");
        // The replay has to lead back by itself, first to the result and then to the stage's
        // panel.
        m_game.Come(SceneID.Race);
        m_game.Come(SceneID.WorldContinuousLimitedResult);
        m_game.Come(SceneID.WorldStageInfo);
        m_game.See(RaceUtility.RaceTimeToString((int)total)); // the best time now
    }

    /// <summary>
    /// The first stage takes 60,000 each time and the limit is 180,000. A second one of 170,000
    /// counts in full: 230,000, not retired. One of 200,000 is over the limit and counts as
    /// 180,000: 240,000, retired. One of 50,000 with reason 2 was broken off, so its short time is
    /// replaced by the limit too: again 240,000, retired.
    /// </summary>
    [Theory]
    [InlineData(170_000, 0, 230_000, false)]
    [InlineData(200_000, 0, 240_000, true)]
    [InlineData(50_000, 2, 240_000, true)]
    public void A_stage_that_is_not_finished_in_time_counts_with_the_limit(int time, int reason, long total, bool has_retired) =>
        Assert.Equal(
            (total, has_retired),
            MenuWorldContinuousLimitedResult.SumTimes(
                [new() { time = 60_000 }, new() { time = time, raceResultAdviceTriggerId = reason }],
                180_000
            )
        );
}
