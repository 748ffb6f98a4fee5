using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Type = Tavrin.Client.Race.RaceSceneArgs.Type;

namespace Tavrin.Tests.Play;

/// <summary>A race from its entry to the way back to the menus, with the player's fingers and the server's answers.</summary>
public sealed class RaceSceneTests : IDisposable
{
    private const int WorldCategory = 4,
        Motors = 131,
        TooFast = 13100600; // no kit holds it in the first curve
    private readonly RunningGame m_game = new();

    public void Dispose()
    {
        WebRequest.Faults = null;
        m_game.Dispose();
    }

    [Fact]
    public void A_race_that_was_entered_ends_with_the_servers_result()
    {
        m_game.LogInWithMachine();
        bool is_closed = false;
        RaceEntry entry = Enter(() => is_closed = true);
        PlayUntil(m_game, () => SceneStock.Contains(SceneID.RaceInRaceHUD));
        Assert.Contains(
            m_game
                .App.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
                .SelectMany(static root => root.GetComponentsInChildren<MachineSEController>()),
            static machine => machine.GetComponent<SoundPlayer>()!.IsPlayingAnything()
        );
        m_game.App.Notify(Hook.Paused, value: true); // the window is hidden
        double time = m_game.App.Clock.Time;
        m_game.Wait(60);
        Assert.Equal(time, m_game.App.Clock.Time);
        m_game.App.Notify(Hook.Paused);
        m_game.Wait(60);
        Assert.InRange(m_game.App.Clock.Time, time + 0.5, time + 2);
        PlayUntil(m_game, () => SceneStock.Contains(SceneID.RaceResultHUD));

        ApiTavrinResponseRaceResultInfo result = Ask(
            Api.RaceResultInfo,
            new() { raceEntryId = entry.raceEntryId, raceCategory = WorldCategory }
        );
        PlayUntil(m_game, () =>
            ScreenSearch.IsShown(m_game.App, RaceUtility.RaceTimeToString(result.raceResultInfoList.Max(static row => row.time)))
        );
        foreach (RaceResultMachine row in result.raceResultInfoList.Where(static row => row.time > 0))
            Assert.True(ScreenSearch.IsShown(m_game.App, RaceUtility.RaceTimeToString(row.time)), $"place {row.position}: {row.time}");
        PlayUntil(m_game, () => is_closed);
    }

    [Fact]
    public void A_line_that_drops_during_the_race_asks_nothing_before_its_end()
    {
        m_game.LogInWithMachine();
        Enter(static () => { });
        bool is_lost = false;
        WebRequest.Faults = address =>
            address.EndsWith("/race/resultInfo", StringComparison.Ordinal) && (is_lost = true) ? WebFault.NeverCame : WebFault.None;
        PlayUntil(m_game, () => is_lost && SceneStock.Contains(SceneID.RaceInRaceHUD));
        m_game.Wait(120);
        Assert.False(ScreenSearch.IsShown(m_game.App, "Try again"));
        WebRequest.Faults = null;
        PlayUntil(m_game, static () => SceneStock.Contains(SceneID.RaceResultHUD));
        Assert.True(SceneStock.Contains(SceneID.RaceResultHUD));
    }

    [Fact]
    public void Who_flies_off_reads_the_servers_reason()
    {
        m_game.LogInWithMachine();
        UserDataHolder.UserInfo.Synchronize();
        m_game.FramesUntil(static () => UserDataHolder.UserInfo.IsSynchronized());
        m_game.OnServer(static request =>
        {
            PartBox parts = request.Service<PartBox>();
            PartDocument motor = request
                .Service<Server.Garage.Machines>()
                .All.Single()
                .Positions.Values.Where(static id => id > 0)
                .Select(parts.Get)
                .Single(static part => part.ItemId / 100000 == Motors);
            motor.ItemId = TooFast;
            request.Store.Save(motor);
        });
        Enter(static () => { });
        PlayUntil(m_game, static () => SceneStock.Contains(SceneID.RaceInRaceHUD));
        m_game.FramesUntil(static () => Band() is not null);
        Assert.Contains(
            RaceUtility.GetTextDataForRetirePlate(RetireReason.Curve),
            Band()!.GetComponentsInChildren<Label>(includeInactive: false).Select(static label => label.Text)
        );

        static GameObject? Band() =>
            SceneStock.GetSceneObject(SceneID.RaceInRaceHUD)?.GameObject.FindFirstChild("out") is { ActiveInHierarchy: true } band
                ? band
                : null;
    }

    /// <summary>Into the first race of the World.</summary>
    private RaceEntry Enter(Action on_closed)
    {
        long machine = Ask(Api.MachineMachineList).machineList[0].machineId;
        IEnumerable<RaceWorldBuff> buffs = Ask(Api.RaceWorldMapList).worldBuffEventList.SelectMany(static found => found.worldBuffList);
        RaceEntry entry = Ask(
            Api.RaceEntryRace,
            new()
            {
                raceUniqueId = "world:100101",
                raceCategory = WorldCategory,
                machineId = machine,
                level = 1,
                worldBuffList = [.. buffs],
            }
        ).raceEntry!;
        ApiTavrinResponseRacePreResult film = Ask(
            Api.RacePreResult,
            new()
            {
                raceEntryId = entry.raceEntryId,
                raceCategory = WorldCategory,
                startType = 1,
                requestCount = 1,
            }
        );
        m_game.Scene.FadeScene(
            SceneID.Race,
            Color.Black,
            [
                new RaceSceneManager.SceneArgs
                {
                    RaceType = Type.WORLD_RACE,
                    RaceEntryData = entry,
                    RaceResult = film.raceResultData,
                    NpcMessageList = film.startMessageList,
                },
                on_closed,
            ]
        );
        return entry;
    }

    [Theory, InlineData(Type.TUTORIAL_1), InlineData(Type.TUTORIAL_2)]
    public void A_new_player_comes_through_the_first_races(Type type)
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        bool is_closed = false;
        m_game.Scene.FadeScene(
            SceneID.Race,
            Color.White,
            [
                new RaceSceneManager.SceneArgs { RaceType = type, RaceTutorialID = type == Type.TUTORIAL_1 ? 1000100 : 1000200 },
                (Action)(() => is_closed = true),
            ]
        );
        PlayUntil(m_game, () => SceneStock.Contains(SceneID.RaceResultHUD));
        PlayUntil(m_game, () => is_closed);
    }

    private T Ask<TRequest, T>(Command<TRequest, T> command, TRequest? request = null)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        HTTPConnection call = HTTPQueue.Enqueue(command, request);
        m_game.FramesUntil(() => call.IsComplete);
        Assert.True(call.IsSuccess, $"{command}: {call.Result}");
        return (T)call.Response!;
    }

    /// <summary>Holds the start button while the lamp is red (but not for ever: somebody may be explaining it), and otherwise taps whatever
    /// leads on.</summary>
    internal static void PlayUntil(RunningGame game, Func<bool> is_done)
    {
        InputService input = game.App.Input;
        string[] ways = ["m_hold_button", "Show me", "SKIP", "Next", "OK"];
        Vector2? held = null;
        int since = 0;
        for (int frame = 0; frame < 20000 && !is_done(); frame++)
        {
            game.App.RunFrame();
            if (held is { } finger)
            {
                bool is_signal = SceneStock.Contains(SceneID.RaceStartHUD);
                if (is_signal && !IsBlue() && frame - since < 300)
                    continue;
                input.Touch(0, finger, TouchPhase.Ended);
                held = null;
            }
            else if (frame % 30 == 0)
            {
                // At home the next thing comes by itself, and "Next stage" would lead away from it.
                held = ways.Where(static way => way != "Next" || !SceneStock.IsActiveScene(SceneID.Pitbox))
                    .Select(way => ScreenSearch.FindTouchable(game.App, way))
                    .FirstOrDefault(static found => found is { } key && IsKey(key.node))
                    ?.point
                    ?? game.App.Window.Size / 2;
                input.Touch(0, held.Value, TouchPhase.Began);
                since = frame;
            }
        }
        if (held is { } last)
            input.Touch(0, last, TouchPhase.Cancelled); // or it would press on what stands there now
        Assert.True(is_done(), ScreenSearch.Dump(game.App));
    }

    /// <summary>Somebody may say "Next", too.</summary>
    private static bool IsKey(RectTransform node) =>
        node.GameObject.GetComponent<Label>() is null || node.GameObject.GetComponentInParent<IPointerClick>() is not null;

    private static bool IsBlue() =>
        SceneStock.GetSceneObject(SceneID.RaceStartHUD)?.GameObject.FindFirstChild("m_image_blue") is { ActiveInHierarchy: true };
}
