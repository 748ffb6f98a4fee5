/*
 * Plays the lessons around a motor's customize slot from their start on the world map to their end
 * in the upgrade list, and checks what the server has stored. Server documents and happenings put
 * the player at the point where a lesson is due, and the client's data is then marked dirty so
 * that it notices. Follow taps through a lesson until a given condition holds, and Motor finds the
 * one motor that the tests change and examine. The shorter tests check when a lesson is dropped
 * without being played, and when it is told again.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Definitions;
using Tavrin.Server;
using Tavrin.Server.Garage;
using Tavrin.Server.Missions;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Play;

/// <summary>A motor's first slot is filled and strengthened under Bruna's eyes. She pays for both.</summary>
public sealed class UpgradeLessonTests : IDisposable
{
    /// <summary>
    /// MOTORS is compared with an item id divided by 100000, so it covers the ids 13100000 to
    /// 13199999. The other three are passed on whole.
    /// </summary>
    private const int HOME_STREET = 1010,
        GRAVEL_PIT = 190101,
        LONG_ATTIC = 190102,
        MOTORS = 131;
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void The_first_slot_is_filled_and_then_strengthened_for_free()
    {
        m_game.LogInWithMachine();
        m_game.Teach(100000);
        m_game.ClearMaps(HOME_STREET);
        m_game.WinStages(GRAVEL_PIT);
        m_game.LeaveLessons(Tutorial.CUSTOMIZE, Tutorial.CUSTOMIZE_INDUCTION, Tutorial.CUSTOMIZE_LIMIT);
        m_game.OnServer(static request =>
        {
            PartDocument motor = Motor(request);
            // The lesson is bound to this item, so the motor on the machine is turned into it
            // before the client reads its data again.
            motor.ItemId = Tutorial.TUTORIAL_CUSTOMIZE_ITEM_ID;
            request.Store.Save(motor);
        });
        UserDataHolder.SetDirtyAll();

        MenuWorldSelectMap.ChangeScene(manager: null, unlock_map_id_list: null, World.WORLD_TYPE_NORMAL);
        m_game.Tap("Old Town Evenings");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.WorldSelectStage) && !SceneStock.IsLoadingScene);
        m_game.Wait(200);
        // Selects the stage through the scene's own handler, which is why loading had to end
        // first.
        MenuWorldSelectStage.GetFacade()!.OnSelectStage(LONG_ATTIC, 0);
        m_game.Tap("To the race");
        Follow(static () => MenuTutorialManager.CheckClear(Tutorial.CUSTOMIZE));
        m_game.Tap("OK"); // what came of it
        m_game.Wait(120);
        Assert.False(SceneStock.Contains(SceneID.Talk)); // there is nothing to strengthen again
        // Single also proves that only one slot was filled, however many taps Follow made.
        m_game.OnServer(static request => Assert.Equal(1, Motor(request).Customize.Single().customizeLevel));

        // Reports the stage as if it had been driven, which makes the second lesson due without a
        // race.
        m_game.OnServer(static request => request.Happenings.Raise($"world.stage.{LONG_ATTIC}"));
        UserDataHolder.SetDirtyAll();
        PitBoxScene.ChangeScene();
        Follow(static () => SceneStock.Contains(SceneID.UpgradeResult));
        m_game.See("Level 1 to level 50");
        Assert.False(ScreenSearch.IsShown(m_game.App, "Used up"));
        m_game.OnServer(static request => request.Happenings.Raise("machine.change"));
        m_game.Ask(Api.MissionCountUpCheckShop, new()); // tells of a first step, whose reward waits at home
        m_game.Wait(30);
        m_game.Tap("OK");
        m_game.FramesUntil(static () => MenuTutorialManager.GetActiveTutorialId() == 0);
        m_game.Wait(120);
        Assert.True(SceneStock.IsActiveScene(SceneID.UpgradeList)); // the lesson ends first, and without words
        m_game.OnServer(static request =>
        {
            // The two steps are counted differently: one customization counts 1, while
            // strengthening from level 1 to 50 leaves the count at 50.
            Assert.Equal(50, Motor(request).Customize.Single().customizeLevel);
            Assert.Equal(1, request.Service<Tally>().Count("customize.done", Counters.Ever)); // missions count what lessons teach
            Assert.Equal(50, request.Service<Tally>().Count("strengthen.to", Counters.Ever));
        });

        long id = 0;
        m_game.OnServer(request =>
        {
            PartDocument motor = Motor(request);
            motor.Customize.Single().customizeLevel = 40; // the player has risen since
            request.Store.Save(motor);
            id = motor.Id;
        });
        UserDataHolder.SetDirtyAll();
        MenuUpgradeList.ChangeScene(new MenuUpgradeList.ParamInfo { PositionId = PositionId.MOTOR, SelectQivId = id });
        m_game.Come(SceneID.Talk);
    }

    [Fact]
    public void Who_has_filled_that_motors_slot_already_needs_no_lesson()
    {
        m_game.LogInWithMachine();
        m_game.OnServer(static request =>
        {
            // The first happening names the motor's own item, which leaves the lesson in place.
            // Only the tutorial's item removes it, together with the introduction to it.
            request.Happenings.Raise("customized", detail: Motor(request).ItemId);
            Assert.Contains(Tutorial.CUSTOMIZE, request.Player.Lessons);
            request.Happenings.Raise("customized", detail: Tutorial.TUTORIAL_CUSTOMIZE_ITEM_ID);
            Assert.DoesNotContain(Tutorial.CUSTOMIZE, request.Player.Lessons);
            Assert.DoesNotContain(Tutorial.CUSTOMIZE_INDUCTION, request.Player.Lessons);
        });
    }

    [Fact]
    public void Bruna_says_once_what_an_evolution_brings()
    {
        const int EVOLUTION = 5000800;
        m_game.LogInWithMachine();
        m_game.LeaveLessons(EVOLUTION);
        long motor = 0;
        m_game.OnServer(request => motor = Motor(request).Id);
        MenuUpgradeList.ChangeScene(new MenuUpgradeList.ParamInfo { PositionId = PositionId.MOTOR, SelectQivId = motor });
        // With this request refused, the client can't report the lesson as done, so the next
        // "Evolve" tells it again. Once the refusal is lifted, the second telling is recorded, and
        // the third "Evolve" goes straight to the question.
        m_game.Refuse(static path => path == "tutorial/clear");
        m_game.Tap("Evolve");
        m_game.See("one more slot");
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Talk));
        m_game.Tap("OK"); // to the refusal
        m_game.Wait(60);
        m_game.Tap("Cancel"); // the window can be reached all the same
        m_game.Refuse(null);
        m_game.Tap("Evolve");
        m_game.See("one more slot");
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Talk));
        m_game.Tap("Cancel");
        m_game.Tap("Evolve");
        m_game.See("to the next rarity");
        m_game.Wait(60);
        Assert.False(SceneStock.Contains(SceneID.Talk));
    }

    /// <summary>
    /// Expects exactly one machine with exactly one motor, and throws otherwise. Positions without
    /// a part hold no positive id and are dropped before Get is called. The division then finds the
    /// motor, as 13100000 / 100000 gives 131.
    /// </summary>
    private static PartDocument Motor(Request request)
    {
        PartBox parts = request.Service<PartBox>();
        return request
            .Service<Machines>()
            .All.Single()
            .Positions.Values.Where(static id => id > 0)
            .Select(parts.Get)
            .Single(static part => part.ItemId / 100000 == MOTORS);
    }

    /// <summary>Taps where the arrow points, and through whatever is said.</summary>
    private void Follow(Func<bool> is_done)
    {
        // The arrow stands beside its target, so its centre alone may miss. A touch 40 away on
        // each of the four sides finds the target without knowing which way the arrow points.
        Vector2[] sides = [new(0, -40), new(0, 40), new(-40, 0), new(40, 0)];
        // Gives up after 100 rounds, so a stuck lesson fails with a dump of the screen instead of
        // hanging.
        for (int round = 0; round < 100 && !is_done(); round++)
        {
            m_game.Wait(60);
            if (MenuTutorialManager.GetInstance().ArrowObj is { RectTransform: { } arrow } shown && shown.IsAlive())
            {
                Vector2 point = m_game.App.Interface.ScreenPlace(arrow).Center;
                // A touch that hits may remove the arrow, so it is checked again before the next
                // side. Otherwise the remaining touches would land on whatever came after it.
                foreach (Vector2 side in sides)
                    if (shown.IsAlive())
                        m_game.Touch(point + side);
            }
            else if ((ScreenSearch.FindTouchable(m_game.App, "OK") ?? ScreenSearch.FindTouchable(m_game.App, "Close")) is { } key)
                m_game.Touch(key.point);
            else
                m_game.Touch(m_game.App.Window.Size / 2);
        }
        Assert.True(is_done(), ScreenSearch.Dump(m_game.App));
    }
}
