/*
 * Plays the mission screens of a running game: following a mission to its place, taking rewards,
 * the change of day, and the way a player is led home to his first steps. All but the advice test
 * start with Begin, which leaves the player at home with the first-day list closed. TakeFirstStep
 * and DoFirstStep then raise happenings on the server; the former also collects the rewards, the
 * latter stops while the step still waits for its dialog. Open, Press and Touch work the lists by
 * screen position, while closing a list goes straight to its handler.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;
using PositionId = Tavrin.Protocol.Definitions.PositionId;
using Tutorial = Tavrin.Protocol.Definitions.Tutorial;

namespace Tavrin.Tests.Play;

public sealed class MissionTests : IDisposable
{
    /// <summary>
    /// The test framework builds a new instance of the class for each test case, so this game is
    /// fresh each time and nothing a test does to the player reaches another.
    /// </summary>
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_mission_leads_to_its_place_and_the_gauge_counts_what_was_taken()
    {
        Begin();
        Open("Today");
        Assert.Equal(0, Gauge);
        Press("Visit the shop");
        m_game.Come(SceneID.Shop);

        Footer.ChangeScene(Footer.SceneNameType.Pitbox);
        m_game.Come(SceneID.Pitbox);
        Open("Today");
        // The same key is pressed twice: the first time it led to the shop, now that the visit is
        // done it makes the gauge rise instead.
        Press("Visit the shop");
        // The wait ends on the first frame above zero, so the range asks only for a gauge that is
        // neither empty nor full. The exact count is checked as 1/6 in the list afterwards.
        m_game.FramesUntil(() => Gauge > 0);
        Assert.InRange(Gauge, 0.01f, 0.99f);
        SceneStock.GetSceneObject(SceneID.MissionTop)!.FindFacade<MenuMissionTop>()!.OnClickedButtonClosed();
        m_game.See("1/6"); // and so does the list
    }

    [Fact]
    public void A_step_that_is_done_makes_room_for_the_next_and_nobody_waits()
    {
        Begin();
        TakeFirstStep();
        bool has_waited = false;
        // The condition is also the probe: it runs again and again until the next mission stands
        // there and the cover lets touches through, and the |= keeps a wait that was seen only
        // once.
        m_game.FramesUntil(() =>
        {
            has_waited |= TouchCover.Instance!.IsSceneAwaited; // "Loading …" would cover what comes
            return ScreenSearch.IsShown(m_game.App, "Customize a part") && !TouchCover.Instance.IsLocked;
        });
        Assert.False(has_waited);
    }

    [Fact]
    public void A_first_effect_is_put_in_where_its_mission_leads()
    {
        Begin();
        TakeFirstStep();
        m_game.See("Customize a part");
        m_game.Tap("Go there");
        m_game.See("Empty slot");
    }

    [Fact]
    public void Who_has_no_motor_to_customize_is_led_to_the_motors()
    {
        Begin();
        TakeFirstStep();
        m_game.See("Customize a part");
        // The motor is taken off on the server, behind the client's back, so the client's own
        // machine list has to be synchronized before the key is tapped.
        long machine = m_game.Ask(Api.MachineMachineList, new()).machineList[0].machineId;
        m_game.Ask(Api.MachinePurgeMachineSetting, new() { machineId = machine, purgePositionIdList = [PositionId.MOTOR] });
        UserDataHolder.MachineList.Synchronize();
        // As long as there is no machine at all, the chain gives null, and null == false is false,
        // so the wait goes on. It ends only when a machine is there and has no motor.
        m_game.FramesUntil(static () =>
            MenuUtility.GetMachine(0)?.machinePartsSettingList.Exists(static part => part.positionId == PositionId.MOTOR) == false
        );
        m_game.Tap("Go there");
        m_game.Come(SceneID.TuneUpSettingList);
    }

    [Fact]
    public void Who_does_a_first_step_elsewhere_is_led_home_to_its_reward()
    {
        Begin();
        DoFirstStep();
        // The tap asks for the tune-up screen, but with a finished step waiting, the beginner
        // missions must come instead.
        m_game.Tap("Tune-up");
        m_game.Come(SceneID.MissionBeginner);
    }

    [Fact]
    public void Nobody_is_led_home_to_first_steps_that_he_has_seen_since()
    {
        Begin();
        DoFirstStep();
        // Here the player opens the list and takes the reward himself, which uses up the reason to
        // lead him home.
        m_game.Tap("First steps");
        m_game.Tap("Take all");
        m_game.Tap("OK");
        m_game.Come(SceneID.MissionBeginner);
        SceneStock.GetSceneObject(SceneID.MissionBeginner)!.FindFacade<MenuMissionTop>()!.OnClickedButtonClosed();
        m_game.Tap("Tune-up");
        m_game.Come(SceneID.TuneUpSetting);
        // Being led home could come some time after the screen has opened, so the test lingers
        // before it looks which scene is active.
        m_game.Wait(60);
        Assert.True(SceneStock.IsActiveScene(SceneID.TuneUpSetting));
    }

    [Fact]
    public void Nobody_is_led_home_from_where_he_has_just_gone_by_himself()
    {
        Begin();
        // The player is away from home before the step is done, and then walks to the tune-up by
        // himself. That walk must not be broken off, unlike the tap from home in the test before
        // the last.
        Footer.ChangeScene(Footer.SceneNameType.Labo);
        m_game.Come(SceneID.LaboTop);
        DoFirstStep();
        m_game.Tap("Machine");
        m_game.Tap("Tune-up");
        m_game.Come(SceneID.TuneUpSetting);
        m_game.Wait(60);
        Assert.True(SceneStock.IsActiveScene(SceneID.TuneUpSetting));
    }

    [Fact]
    public void Nobody_is_led_home_on_his_way_to_material()
    {
        Begin();
        // The tune-up is opened before the step is done, so that opening it can't already lead
        // home.
        m_game.Tap("Tune-up");
        m_game.Come(SceneID.TuneUpSetting);
        DoFirstStep();
        // The evolution list wants the instance of the fitted part, not its position. The first
        // machine must therefore have a motor, or the lookup throws.
        long motor = MenuUtility
            .GetMachine(0)!
            .machinePartsSettingList.Find(static part => part.positionId == PositionId.MOTOR)!
            .parts!.instanceId;
        MenuUpgradeList.ChangeScene(new MenuUpgradeList.ParamInfo { PositionId = PositionId.MOTOR, SelectQivId = motor });
        m_game.Tap("Evolve");
        m_game.See("to the next rarity");
        // The last material plate of the dialog is pressed by its handler. At least one plate must
        // be there, since the index from the end fails on an empty array.
        DialogRoot.GetInstance!.GetComponentsInChildren<MenuUpgradeEvolutionItemPlate>()[^1].OnClickObtain();
        m_game.Tap("Go there");
        m_game.Come(SceneID.WorldSelectStage);
        m_game.Wait(120);
        Assert.True(SceneStock.Contains(SceneID.WorldSelectStage));
    }

    [Fact]
    public void Nobody_is_led_home_from_a_build_that_is_not_kept_yet()
    {
        Begin();
        m_game.Tap("Tune-up");
        // The Storage key becoming touchable shows that the tune-up screen can be used; the
        // handler below is called directly and wouldn't wait for that itself.
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "Storage") is not null);
        m_game.Wait(30);
        MenuPitboxSelectPosition.GetFacade()!.OnClickedButtonIcon(PositionId.MOTOR);
        m_game.Come(SceneID.TuneUpSettingList);
        DoFirstStep();
        // Removing the motor brings the player back with a changed build that he hasn't saved.
        // Leading him home now would take him away from it, so the screen must stay and the save
        // key must still be there to tap.
        m_game.Tap("Remove");
        m_game.Come(SceneID.TuneUpSetting);
        m_game.Wait(60);
        Assert.True(SceneStock.IsActiveScene(SceneID.TuneUpSetting));
        m_game.Tap("Save build");
    }

    [Fact]
    public void The_season_cup_teaches_before_a_first_step_leads_home()
    {
        Begin();
        DoFirstStep();
        // This has to follow Begin, which skips the lessons; it leaves just this one to be heard.
        m_game.LeaveLessons(Tutorial.RACE_OFFICIAL_CLASS_RANKING);
        MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup);
        // The order is what counts: after the advice the cup must still be the active scene, and
        // only then may the first steps come.
        m_game.HearAdvice();
        Assert.True(SceneStock.IsActiveScene(SceneID.SeasonCupTop));
        m_game.Come(SceneID.MissionBeginner);
    }

    [Fact]
    public void An_open_list_learns_that_a_new_day_has_begun()
    {
        Begin();
        // Counting the visit on the server finishes the shop mission, so the list first shows 1/1
        // and the new day can be told by that count going away.
        m_game.Ask(Api.MissionCountUpCheckShop, new());
        // Only a campaign with an end time can run out, so others are passed over.
        MissionCampaign today = m_game.Ask(Api.MissionCampaignList, new()).campaignList.First(static one => one.endTime > 0);
        // The clock is set to 30 seconds before the campaign ends: with an end at 1000000 it would
        // stand at 999970. The list thus opens on the old day and sees the change while it is
        // open.
        m_game.Time.Skip(DateTimeOffset.FromUnixTimeSeconds(today.endTime - 30) - m_game.Time.Now);
        MenuMissionTop.OpenSceneByCampaignId(today.campaignId, on_finished: null, flag_beginner: false, flag_side_select: true);
        m_game.See("1/1");
        m_game.See("A new day has begun, and with it other missions.");
        m_game.Tap("OK");
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "1/1"));
        m_game.See("Visit the shop");
    }

    [Fact]
    public void So_does_the_list_of_campaigns()
    {
        Begin();
        m_game.Ask(Api.MissionCountUpCheckShop, new());
        MissionCampaign today = m_game.Ask(Api.MissionCampaignList, new()).campaignList.First(static one => one.endTime > 0);
        m_game.Time.Skip(DateTimeOffset.FromUnixTimeSeconds(today.endTime - 30) - m_game.Time.Now);
        m_game.ReadPlayer(); // and the time
        m_game.Tap("Missions");
        m_game.See("Today");
        m_game.See("A new day has begun, and with it other missions.");
        m_game.Tap("OK");
        // The list must still be there after the message, with a campaign of the same name in it.
        m_game.See("Today");
    }

    [Fact]
    public void Missions_that_cannot_be_read_are_not_shown_as_done()
    {
        Begin();
        Open("Today");
        // Only the reading of missions fails. The arrow asks for another campaign's missions, and
        // the OK closes the refusal that this brings.
        m_game.Refuse(static path => path == "mission/missionList");
        m_game.Tap("m_obj_arrow_r");
        m_game.Tap("OK");
        m_game.Refuse(null);
        m_game.See("Today");
        m_game.See("Visit the shop");
        // An unread list has nothing left to do in it, which mustn't be mistaken for everything
        // done: the open mission stands there and the gauge is empty.
        Assert.Equal(0, Gauge);
    }

    [Fact]
    public void A_hint_leads_to_the_missions_and_doesnt_cover_them()
    {
        Begin();
        m_game.Tap("To do");
        m_game.See("TO DO");
        m_game.Wait(60); // until it takes touches
        Footer.ChangeScene("mission");
        m_game.See("Today");
        Assert.False(SceneStock.Contains(SceneID.ReminderTop));
    }

    /// <summary>
    /// The two cases lie far to either side of the limit, so the test holds without knowing where
    /// exactly it is.
    /// </summary>
    [Theory]
    [InlineData(200, true)]
    [InlineData(400_000, false)]
    public void Advice_for_beginners_leaves_To_do_once_a_player_has_long_raced(int experience, bool is_advised)
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Teach(experience);
        // The experience is changed on the server, so the client must read the player again before
        // the hints are put together.
        m_game.ReadPlayer();
        List<Reminder> hints = [];
        MenuReminderManager.SetupReminderList(ref hints);
        Assert.Equal(
            is_advised,
            hints.Exists(static hint =>
                MenuReminderManager.GetReminderMaster(hint.reminderId)
                    is { reminderRuleId: Protocol.Definitions.Reminder.REMINDER_RULE_RACE_ANALYSIS }
            )
        );
    }

    [Fact]
    public void Every_mission_leads_to_a_place_that_is_there()
    {
        Begin();
        // The maps are cleared and the client's data marked as out of date before a link is
        // followed, so that the places are judged for a player who has come that far.
        m_game.ClearMaps(1010, 1020, 1030);
        UserDataHolder.SetDirtyAll();
        List<string> links = [],
            dead = [];
        // The links come from the server's own missions, without empty and repeated ones, so a
        // mission added there is tested without a change here.
        m_game.OnServer(request =>
            links.AddRange(
                request.Server.Missions.Missions.Select(static mission => mission.Scene).Where(static link => link.Length > 0).Distinct()
            )
        );
        foreach (string link in links)
        {
            // Each link starts from the Pitbox, because still standing there afterwards is one of
            // the two signs of a dead link. The other is a SelectDialog in any loaded scene.
            PitBoxScene.ChangeScene();
            m_game.Wait(150);
            Footer.ChangeScene(link);
            m_game.Wait(200);
            if (
                SceneStock.IsActiveScene(SceneID.Pitbox)
                || m_game
                    .App.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
                    .Any(static root => root.GetComponentInChildren<SelectDialog>() is not null)
            )
                dead.Add(link);
        }
        // Dead links are collected and checked at the end, so one run names them all instead of
        // stopping at the first.
        Assert.Empty(dead);
    }

    /// <summary>At home, after all that comes by itself on the first day.</summary>
    private void Begin()
    {
        // Lessons are skipped before going home, so that they don't come in the way there. The
        // beginner missions then open by themselves and must be waited for, or they would open
        // over whatever the test does next.
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.MissionBeginner); // behind the first day's gift
        SceneStock.GetSceneObject(SceneID.MissionBeginner)!.FindFacade<MenuMissionTop>()!.OnClickedButtonClosed();
    }

    /// <summary>All of it, with its rewards.</summary>
    private void TakeFirstStep()
    {
        m_game.OnServer(static request =>
        {
            // The six happenings together finish the whole step, so that Take all closes it and
            // the next one can come.
            foreach (string done in (string[])["race.win", "item.open", "machine.change", "draw.any", "world.stage.100103", "dressup.any"])
                request.Happenings.Raise(done);
        });
        m_game.Ask(Api.MissionCountUpCheckShop, new()); // what was kept before is old now
        m_game.Tap("First steps");
        m_game.Tap("Take all");
        m_game.Tap("OK");
    }

    /// <summary>
    /// Finishes a mission of the first steps without taking its reward. It returns once the monitor
    /// in the Resident scene wants to show its dialog; a test that went on sooner could change
    /// scenes before there was anything to lead home to.
    /// </summary>
    private void DoFirstStep()
    {
        m_game.ClearMaps(Protocol.Definitions.World.MAIN_STORY_FIRST_MAP);
        // The cleared map is known only to the server until the player is read again.
        m_game.ReadPlayer();
        m_game.OnServer(static request => request.Happenings.Raise("machine.change"));
        m_game.Ask(Api.MissionCountUpCheckShop, new()); // the next answer tells of it
        MissionAchievementMonitor monitor = SceneStock.GetSceneObject(SceneID.Resident)!.FindFacade<MissionAchievementMonitor>()!;
        m_game.FramesUntil(() => monitor.NeedsBeginnerDialog);
    }

    /// <summary>
    /// Reads how full the bar of the open campaign is, from 0 to 1. Images that are switched off
    /// are searched too. The MissionTop scene must be open, so Open comes first.
    /// </summary>
    private float Gauge =>
        SceneStock
            .GetSceneObject(SceneID.MissionTop)!
            .GetComponentsInChildren<Image>(true)
            .First(static image => image.GameObject.Name == "m_obj_progress_gauge")
            .FillAmount;

    /// <summary>
    /// Finds the campaign by the exact text of its label and touches that label. The waits before
    /// and after give the list and the opened campaign time to settle, since the touch itself
    /// doesn't wait for anything.
    /// </summary>
    private void Open(string campaign)
    {
        m_game.Tap("Missions");
        m_game.See(campaign);
        m_game.Wait(60);
        Touch(
            SceneStock
                .GetSceneObject(SceneID.MissionList)!
                .GetComponentsInChildren<Label>()
                .First(label => label.Text == campaign)
                .GameObject
        );
        m_game.Come(SceneID.MissionTop);
        m_game.Wait(60);
    }

    /// <summary>The key beside a mission.</summary>
    private void Press(string mission) =>
        Touch(
            SceneStock
                .GetSceneObject(SceneID.MissionTop)!
                .GetComponentsInChildren<MenuMissionPlate>()
                .First(plate => plate.GetComponentsInChildren<Label>().Any(label => label.Text == mission))
                .GetButtonObject(Button.FUNC_CHALLENGE)!
        );

    /// <summary>
    /// Touches just inside the corner with the smallest coordinates: for a place that begins at
    /// (100, 200) the touch falls on (103, 203).
    /// </summary>
    private void Touch(GameObject what) =>
        m_game.Touch(m_game.App.Interface.ScreenPlace(what.RectTransform!).Min + new System.Numerics.Vector2(3));
}
