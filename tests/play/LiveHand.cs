using System.Globalization;
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Game.Showing;
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Cups;
using Tavrin.Server.Pvp;
using Tavrin.Server.Races;
using Tavrin.Server.Stations;

namespace Tavrin.Tests.Play;

/// <summary>
/// The running game for somebody who looks after each step and then decides: tools/hand starts it and hands over the steps. The game stands
/// still meanwhile. Besides what scripts know:
/// <code>
/// as NAME                    goes on as another player of the same server, made at first
/// by NAME COMMAND {JSON}     another one sends a command while this one's screen stands; its answer is told
/// delete NAME                deletes another one's account
/// give ITEM N                less than nothing takes it away
/// hoard                      fills all that can be full: garage, box of parts, storages, saved builds, gifts, followed racers
/// crown                      has won, earned and taken all there is, and holds as much of everything as can be held
/// teach N                    gives experience
/// raise COUNTER N            counts so much for missions and titles, as "raise race.win 10"
/// learn N M, unlearn         gives lessons back by their numbers; skips them all
/// course [N], station        gives a finished course, or N; a station with two races
/// clear MAP, boss MAP        wins a map of the World by its number; leaves its last race
/// levels N PLACE             wins the first N levels of a stage, or of all stages of a map
/// win                        wins the race that was just entered; a run against the clock once it has begun
/// champion                   wins the cup whose rounds are over
/// grade N POINTS SPEED       how the player stands in PvP
/// season POINTS MS [CLASS]   and in the season cup
/// stamps N [new]             fills so many places on the rally's cards; new ones come down on its page
/// luck RARITY                all draws give parts of that rarity
/// open SCENE                 goes to a screen
/// dismiss                    closes what comes by itself at home
/// deny PATH                  the server refuses all commands whose path contains that; without a path none
/// cut PATH                   the same, but it does them, and their answers get lost; from then on each step tells what it has asked for
/// slow SECONDS               so long takes each answer; without a number as usual
/// pace N SECONDS             the game draws so many pictures a second, and now and then none for so long; without numbers as usual
/// shake N TAPS               a tap slips by so many canvas units, and comes so often
/// server off, server on      the server ends and starts again
/// film SECONDS EVERY [STEP]  a picture so often from the beginning of that step on, as the player sees it: 7-00.png, 7-01.png and so on
/// listen                     from then on each step tells which sounds began in it, with their seconds since then
/// window W H                 resizes the window up to its first size
/// fingers X1 Y1 X2 Y2 G1 G2  moves two of them, at first G1 and at last G2 to both sides of their middle
/// </code>
/// </summary>
public sealed class LiveHand
{
    private const int FRAMES_TO_REST = 30,
        PLAIN_LOOP = 1000,
        LONGEST_ANSWER = 1500;
    private const double LONG_WAIT = .2, // the frames between such pictures needn't be drawn
        SHORTLY_BEFORE = .05;
    private readonly Dictionary<string, (AccountRecord Account, string Settings)> m_players = [];
    private readonly HashSet<(string Name, double Start)> m_heard = [];
    private readonly List<string> m_asked = [];
    private SoundRecording? m_sounds;
    private string m_now = "first",
        m_answer = "";
    private ScriptRunner m_runner = null!;
    private int m_pace = 60;

    [Fact(Explicit = true)]
    public void Play()
    {
        string folder = Environment.GetEnvironmentVariable("HAND_FOLDER")!,
            player = Environment.GetEnvironmentVariable("HAND_PLAYER")!;
        int[] size = [.. Environment.GetEnvironmentVariable("HAND_SIZE")!.Split('x').Select(int.Parse)];
        string data = Path.Combine(folder, "data"),
            clock = Path.Combine(data, "clock");
        bool comes_back = File.Exists(clock);
        using var game = new RunningGame(
            draws: true,
            size[0],
            size[1],
            folder: data,
            beginning: comes_back ? DateTimeOffset.Parse(File.ReadAllText(clock), CultureInfo.InvariantCulture) : null
        );
        game.App.Drawing.SkipsFrames = true;
        RaceMenu.Register(game.App); // races of any kind, course and machine: key F12
        if (player != "new" && !comes_back)
        {
            ContactSheets.Prepare(game, player);
            PitBoxScene.ChangeScene(flag_force_update_machine: true);
        }
        string players = Path.Combine(data, "players");
        if (comes_back && File.Exists(players))
            Meet(File.ReadAllLines(players));
        ScriptRunner runner = m_runner = new ScriptRunner(game.App, new Script(Path.Combine(folder, "steps"), []));
        File.AppendAllText(Path.Combine(folder, "log"), "begun\n");
        for (int number = 0; !game.App.IsQuitting; number++)
        {
            string line = RunningGame.Await(() => Next(folder, number));
            if (line == "end")
                break;
            bool goes_on = line.EndsWith('!');
            game.App.Drawing.SkipsFrames = !goes_on; // the change between two screens is made of drawn ones
            int errors = Log.Errors;
            string? problem;
            try
            {
                problem =
                    line.StartsWith("film ", StringComparison.Ordinal) ? Film(game, runner, folder, number, line.TrimEnd('!', ' '))
                    : Own(game, player, line.TrimEnd('!', ' ')) ? null
                    : runner.Try(Script.Read("steps", number, line.TrimEnd('!', ' ')));
            }
            catch (Exception e)
            {
                problem = e.Message;
            }
            if (!goes_on)
                Rest(game);
            runner.Try(Script.Read("steps", number, $"shot {number}.png"));
            if (Log.Errors > errors)
                problem += $" ({Log.Errors - errors} errors were logged)";
            string scenes = string.Join('+', SceneStock.SCENE_IDS.Where(SceneStock.Contains));
            File.WriteAllText(clock, game.Time.Now.ToString("O", CultureInfo.InvariantCulture));
            File.AppendAllText(
                Path.Combine(folder, "log"),
                $"{number}.png {line}: {problem ?? "done"} [{scenes}]{Heard()}{m_answer} {string.Join(' ', m_asked)}\n"
            );
            m_asked.Clear();
            m_answer = "";
        }
        Keep();
        File.WriteAllLines(
            players,
            [m_now, .. m_players.SelectMany(static known => (string[])[known.Key, Json.Write(known.Value.Account), known.Value.Settings])]
        );
    }

    /// <summary>Who played on this data before; the last one is logged in.</summary>
    private void Meet(string[] lines)
    {
        m_now = lines[0];
        for (int i = 1; i + 2 < lines.Length; i += 3)
            m_players[lines[i]] = (Json.Read<AccountRecord>(lines[i + 1])!, lines[i + 2]);
    }

    /// <summary>Music by its number: pieces that aren't made yet sound like the home screen's.</summary>
    private string Heard() =>
        m_sounds is null
            ? ""
            : $" music {BGMPlayer.GetCurrentBgmID()}"
                + string.Concat(
                    m_sounds
                        .Cues.OrderBy(static cue => cue.Start)
                        .Where(cue => m_heard.Add((cue.Name, cue.Start)))
                        .Select(static cue => string.Create(CultureInfo.InvariantCulture, $" {cue.Name}@{cue.Start:0.0}"))
                );

    private static async Task<string> Next(string folder, int number)
    {
        string file = Path.Combine(folder, "steps");
        while (true)
        {
            string text = File.Exists(file) ? await File.ReadAllTextAsync(file) : "";
            string[] lines = text[..(text.LastIndexOf('\n') + 1)].Split('\n');
            if (number < lines.Length - 1)
                return lines[number].Trim();
            await Task.Delay(30);
        }
    }

    private bool Own(RunningGame game, string player, string line)
    {
        string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        int Number(int word) => int.Parse(words[word], CultureInfo.InvariantCulture);
        switch (words.FirstOrDefault())
        {
            case "as":
                Rest(game); // what a screen that still opens asks would be asked without an account
                Keep();
                Become(game, player, m_now = words[1]);
                return true;
            case "delete":
                Keep();
                game.OnServer(request =>
                    Server.Web.Farewell.Remove(new Server.Request(request.Server, request.Store, m_players[words[1]].Account.ID))
                );
                return true;
            case "by":
                Keep();
                Send(game, m_players[words[1]].Account.ID, words[2], string.Join(' ', words[3..]));
                return true;
            case "give":
                game.Give((int.Parse(words[1], CultureInfo.InvariantCulture), int.Parse(words[2], CultureInfo.InvariantCulture)));
                return true;
            case "hoard":
                game.OnServer(FullGarage.Fill);
                FullGarage.FillLists(game);
                UserDataHolder.SetDirtyAll();
                game.ReadPlayer();
                return true;
            case "crown":
                Crown(game);
                return true;
            case "clear":
                game.ClearMaps(int.Parse(words[1], CultureInfo.InvariantCulture));
                return true;
            case "levels":
                game.OnServer(request =>
                {
                    WorldMaps world = request.Server.World;
                    foreach (RaceWorldStageMaster row in world.Map(Number(2))?.Stages ?? [world.Stage(Number(2))!])
                        if (row.stageType != Protocol.Definitions.World.STAGE_TYPE_CONVERSATION)
                        {
                            StageDocument stage = request.Service<WorldProgress>().Stage(row.raceWorldStageId);
                            (stage.Won, stage.Raced) = ([.. Enumerable.Range(1, Number(1))], true);
                            request.Store.Save(stage);
                        }
                });
                return true;
            case "boss":
                game.OnServer(request => LeaveTheBoss(request, Number(1)));
                return true;
            case "grade":
                game.OnServer(request =>
                {
                    PvpCard card = request.Service<PvpCard>();
                    (card.Now.Grade, card.Now.BattlePoints, card.Now.RunFast, card.Now.Strength) = (Number(1), Number(2), Number(3), .01);
                    (card.Now.Battles, card.Now.Wins, card.Now.Finishes) = (20, 18, 20);
                    card.Save();
                });
                return true;
            case "season":
                game.OnServer(request =>
                {
                    SeasonCardDocument card = request.Service<Seasons>().Card;
                    (card.RacerPoint, card.BestTime) = (Number(1), Number(2));
                    if (words.Length > 3)
                        card.Class = card.BestClass = Number(3);
                    (card.Miles, card.Runs, card.Wins, card.BestStreak) = (5000, 20, 18, 9);
                    request.Store.Save(card);
                });
                return true;
            case "win":
                game.OnServer(WinLastRace);
                return true;
            case "champion":
                game.OnServer(request =>
                {
                    Cups cups = request.Service<Cups>();
                    CupDocument cup = cups.Get(cups.Unrewarded.First(static held => held.Cup.IsOver).Cup.Id);
                    CupEntrant own = cups.Mine(cup)!;
                    (own.Points, own.Wins) = (20 * cup.Rounds.Count, cup.Rounds.Count);
                    foreach (CupEntrant ahead in cup.Entrants.Where(other => other.Rank < own.Rank))
                        ahead.Rank++;
                    own.Rank = 1;
                    request.Store.Save(cup);
                });
                return true;
            case "stamps":
                game.OnServer(request =>
                {
                    RallyDocument rally = request.Service<Server.Stations.StampRally>().Own;
                    for (int i = 0; i < Number(1); i++)
                        rally.Stamps.Add(
                            new Stamp
                            {
                                StationId = -1 - rally.Stamps.Count,
                                StationName = "Elsewhere",
                                At = request.Now,
                                IsSeen = words.Length < 3,
                            }
                        );
                    request.Store.Save(rally);
                });
                return true;
            case "luck":
                game.OnServer(request =>
                {
                    foreach (
                        List<(int, int)> odds in request
                            .Server.Draws.Campaigns.SelectMany(static campaign => campaign.Options)
                            .SelectMany(static option => (List<(int, int)>[])[option.Odds, option.LastOdds])
                            .Where(static odds => odds.Count > 0)
                    )
                    {
                        odds.Clear();
                        odds.Add((Number(1), 1));
                    }
                });
                return true;
            case "raise":
                game.OnServer(request => request.Happenings.Raise(words[1], Number(2)));
                return true;
            case "teach":
                game.Teach(Number(1));
                return true;
            case "course":
                for (int place = 2; place < 2 + (words.Length > 1 ? Number(1) : 1); place++)
                {
                    Course course = game.Ask(Api.MyCourseCreate, new() { courseId = place, presetId = PLAIN_LOOP }).course!;
                    game.Ask(Api.MyCourseSave, new() { course = course });
                }
                return true;
            case "station":
                StationTests.Found(game, AccountRecord.Load().ID, PLAIN_LOOP + 2, PLAIN_LOOP + 4);
                game.ReadPlayer();
                return true;
            case "dismiss":
                ContactSheets.Dismiss(game);
                return true;
            case "open":
                DebugScenes.Open(Enum.Parse<SceneID>(words[1]));
                return true;
            case "deny":
                game.Refuse(words.Length > 1 ? path => path.Contains(words[1], StringComparison.OrdinalIgnoreCase) : null);
                return true;
            case "cut":
                WebRequest.Faults = address =>
                {
                    string path = new Uri(address).AbsolutePath;
                    m_asked.Add(path);
                    return words.Length > 1 && path.Contains(words[1], StringComparison.OrdinalIgnoreCase)
                        ? WebFault.NeverCame
                        : WebFault.None;
                };
                return true;
            case "learn":
                game.OnServer(request =>
                {
                    request.Player.Lessons.AddRange(words[1..].Select(int.Parse).Except(request.Player.Lessons).ToList());
                    request.Store.Save(request.Player);
                });
                UserDataHolder.UserInfo.DiscardHTTPResponseCache();
                game.ReadPlayer();
                return true;
            case "server":
                game.SwitchServer(words[1] == "on");
                return true;
            case "slow":
                WebRequest.HeadlessFrames = words.Length > 1 ? (int)(m_pace * float.Parse(words[1], CultureInfo.InvariantCulture)) : 2;
                return true;
            case "pace":
                m_pace = words.Length > 1 ? Number(1) : 60;
                game.Time.Pace = words.Length > 1 ? Stutter(m_pace, float.Parse(words[2], CultureInfo.InvariantCulture)) : null;
                return true;
            case "shake":
                (m_runner.Slip, m_runner.Taps) = (Number(1), Number(2));
                return true;
            case "fingers":
                MoveTwoFingers(game, [.. words[1..].Select(static word => float.Parse(word, CultureInfo.InvariantCulture))]);
                return true;
            case "window":
                game.App.Window.Resize(Number(1), Number(2));
                return true;
            case "listen":
                m_sounds = game.Listen();
                return true;
            case "unlearn":
                game.SkipLessons();
                return true;
            default:
                return false;
        }
    }

    private static string? Film(RunningGame game, ScriptRunner runner, string folder, int number, string line)
    {
        string[] words = line.Split(' ', 4, StringSplitOptions.RemoveEmptyEntries);
        double begun = game.App.Clock.UnscaledTime,
            seconds = double.Parse(words[1], CultureInfo.InvariantCulture),
            every = double.Parse(words[2], CultureInfo.InvariantCulture);
        int taken = 0;
        game.App.Drawing.SkipsFrames = false;
        string? problem = words.Length > 3 ? runner.Try(Script.Read("steps", number, words[3]), Look) : null;
        while (game.App.Clock.UnscaledTime < begun + seconds)
        {
            game.App.Drawing.SkipsFrames = every > LONG_WAIT && game.App.Clock.UnscaledTime < begun + taken * every - SHORTLY_BEFORE;
            game.App.RunFrame();
            Look();
        }
        game.App.Drawing.SkipsFrames = true;
        return problem;

        void Look()
        {
            if (game.App.Clock.UnscaledTime < begun + taken * every || taken * every > seconds)
                return;
            byte[] picture = Pictures.EncodePng(game.App.Drawing.ReadWindow(), game.App.Window.Width, game.App.Window.Height);
            File.WriteAllBytes(Path.Combine(folder, $"{number}-{taken++:00}.png"), picture);
        }
    }

    /// <summary>Frames of an old machine: none is as long as the next.</summary>
    private static Func<double> Stutter(int pace, double longest)
    {
        const int BETWEEN = 25;
        var random = new Random(1);
        return () => random.Next(BETWEEN) == 0 ? longest : (0.7 + 0.6 * random.NextDouble()) / pace;
    }

    private void Keep() => m_players[m_now] = (AccountRecord.Load(), Json.Write(LocalData.GetInstance()!));

    private void Send(RunningGame game, uint player, string path, string body) =>
        game.OnServer(request =>
        {
            Server.Route route = request.Server.Routes.Find(path) ?? throw new ArgumentException("no command " + path);
            ApiTavrinRequest record = route.Command.NewRequest();
            if (body.Length > 0)
                Json.Overwrite(body, record);
            string answer = Json.Write(route.Run(new Server.Request(request.Server, request.Store, player), record));
            m_answer = " " + answer[..Math.Min(answer.Length, LONGEST_ANSWER)];
        });

    private void Become(RunningGame game, string player, string name)
    {
        ContactSheets.CloseDialogs(); // the other one's
        UserDataHolder.UserInfo.DiscardHTTPResponseCache();
        UgcStationDataStockHolder.GetInstance().Reset();
        MenuUtility.ResetInfo();
        Footer.BadgeManager.Reset();
        if (m_players.TryGetValue(name, out (AccountRecord Account, string Settings) known))
        {
            HTTPQueue.SetAccountRecord(known.Account);
            AccountRecord.Save(known.Account);
            Json.Overwrite(known.Settings, LocalData.GetInstance()!);
            LocalData.Save();
            Routine login = game.App.Routines.Start(DebugAccount.LogIn());
            game.FramesUntil(() => login.IsOver);
            game.ReadPlayer();
        }
        else
        {
            DebugScenes.Open(SceneID.Title); // other screens would go on asking without an account
            Rest(game);
            AccountRecord.Clear();
            LocalData.Create();
            HTTPQueue.SetAccountRecord(null);
            ContactSheets.Prepare(game, player);
            game.OnServer(request =>
            {
                request.Player.Name = name;
                request.Store.Save(request.Player);
            });
        }
        UserDataHolder.SetDirtyAll();
        PitBoxScene.ChangeScene(flag_force_update_machine: true);
    }

    /// <param name="way">From x, y to x, y, and how far the fingers are from there at first and at last.</param>
    private static void MoveTwoFingers(RunningGame game, float[] way)
    {
        const int FRAMES = 20;
        float scale = game.App.Window.Width / 1080f;
        for (int frame = 0; frame <= FRAMES; frame++)
        {
            float part = (float)frame / FRAMES;
            var middle = Vector2.Lerp(new Vector2(way[0], way[1]), new Vector2(way[2], way[3]), part);
            var aside = new Vector2(way[4] + (way[5] - way[4]) * part, 0);
            TouchPhase phase =
                frame == 0 ? TouchPhase.Began
                : frame == FRAMES ? TouchPhase.Ended
                : TouchPhase.Moved;
            game.App.Input.Touch(0, Screen(middle - aside), phase);
            game.App.Input.Touch(1, Screen(middle + aside), phase);
            game.App.RunFrame();
        }

        Vector2 Screen(Vector2 place) => new(place.X * scale, game.App.Window.Height - place.Y * scale);
    }

    private static void LeaveTheBoss(Request request, int map_id)
    {
        WorldProgress progress = request.Service<WorldProgress>();
        WorldMap map = request.Server.World.Map(map_id)!;
        int boss = map.Stages.First(static row => row.isMapClear == 1).raceWorldStageId;
        foreach (RaceWorldStageMaster row in map.Stages)
        {
            StageDocument stage = progress.Stage(row.raceWorldStageId);
            bool is_left = row.isMapClear == 1 || request.Server.World.Conditions[row.raceWorldStageId].Any(needed => needed.value == boss);
            (stage.Won, stage.Raced) = (is_left ? [] : [1, 2, 3], !is_left);
            request.Store.Save(stage);
        }
        MapDocument standing = progress.Map(map);
        standing.Cleared = false;
        standing.LastStage = map
            .Stages.Last(static row => row.isMapClear != 1 && row.stageType != Protocol.Definitions.World.STAGE_TYPE_CONVERSATION)
            .raceWorldStageId;
        request.Store.Save(standing);
    }

    /// <summary>Some months in one step.</summary>
    private static void Crown(RunningGame game)
    {
        const int PLENTY = 100_000;
        game.Teach(PLENTY * 10);
        game.OnServer(request =>
        {
            WorldProgress progress = request.Service<WorldProgress>();
            foreach (WorldMap map in request.Server.World.All.Where(static map => map.Type == Protocol.Definitions.World.WORLD_TYPE_NORMAL))
            {
                foreach (RaceWorldStageMaster row in map.Stages)
                {
                    StageDocument stage = progress.Stage(row.raceWorldStageId);
                    stage.Won = [.. Enumerable.Range(1, request.Server.World.LevelsOf(row.raceWorldStageId))];
                    stage.Raced = true;
                    request.Store.Save(stage);
                }
                MapDocument standing = progress.Map(map);
                (standing.Cleared, standing.LastStage) = (true, map.Stages[^1].raceWorldStageId);
                request.Store.Save(standing);
            }
            foreach (ItemMaster item in request.Server.Masters.Rows<ItemMaster>())
                if (
                    item.category
                    is Protocol.Definitions.Item.CATEGORY_MONEY
                        or Protocol.Definitions.Item.CATEGORY_CONSUME_ITEM
                        or Protocol.Definitions.Item.CATEGORY_CUSTOMIZE_ITEM
                        or Protocol.Definitions.Item.CATEGORY_EVOLUTION
                )
                    request.Ledger.Give(item.itemId, Protocol.Definitions.Item.MAX_QUANTITY_OF_ITEM - 1 - request.Ledger.Held(item.itemId));
            var rules = new Server.Garage.CustomizeRules(request.Server.Masters, request.Server.Economy);
            foreach (long id in request.Service<Server.Garage.Machines>().All.SelectMany(static machine => machine.Positions.Values))
                if (request.Store.Find<PartDocument>(request.UserId, id) is { } part)
                    Perfect(request, rules, part);
            foreach (
                string counter in request
                    .Server.Missions.Counting.Select(static missions => missions.Key)
                    .Concat(request.Server.Missions.Titles.Select(static titles => titles.Key))
                    .Distinct()
                    .Where(static counter => !counter.StartsWith("mission.", StringComparison.Ordinal))
            )
                request.Service<Server.Missions.Tally>().Reach(counter, PLENTY);
        });
        if (game.Ask(Api.MissionCampaignList, new()).campaignList.Exists(static campaign => campaign.isUnReceiveMissions))
            game.Ask(Api.MissionAllClearMission, new());
        UserDataHolder.SetDirtyAll();
        UserDataHolder.UserInfo.DiscardHTTPResponseCache();
        game.ReadPlayer();
    }

    /// <summary>Highest rarity, and the best of everything in each slot.</summary>
    private static void Perfect(Request request, Server.Garage.CustomizeRules rules, PartDocument part)
    {
        const int RARITY = 7,
            BEST = 3,
            RAISED = 5;
        (part.Rarity, part.Evolution, part.OverLimit) = (RARITY, RARITY - part.BaseRarity, RAISED);
        List<Protocol.Records.Customize> effects = rules.For(part.ItemId, request.Player.Level);
        part.Customize =
        [
            .. Enumerable
                .Range(0, RARITY)
                .Select(slot => (slot, effect: effects.Find(effect => effect.limitedSlot == slot) ?? effects.FirstOrDefault()))
                .Where(static filled => filled.effect is not null)
                .Select(filled => new CustomizeSlot
                {
                    slot = filled.slot,
                    customizeId = filled.effect!.customizeId,
                    result = BEST,
                    customizeLevel = rules.HighestLevel(filled.effect.customizeId),
                }),
        ];
        int group = request.Server.Masters.Find<ItemPartsAwakeningParamMaster>(part.ItemId)?.skillGroupId ?? 0;
        part.Awakening =
        [
            .. request
                .Server.Masters.Rows<AwakeningSkillMaster>()
                .Where(skill => skill.skillGroupId == group)
                .Take(request.Server.Masters.Find<ItemPartsAwakeningParamMaster>(part.ItemId)?.skillSlotMax ?? 0)
                .Select(
                    static (skill, slot) =>
                        new AwakeningSkillSlot
                        {
                            slot = slot,
                            skillId = skill.skillId,
                            skillLevel = Protocol.Definitions.Awakening.MAX_LEVEL,
                        }
                ),
        ];
        request.Store.Save(part);
    }

    private static void WinLastRace(Request request)
    {
        EntryDocument race = request
            .Service<RaceEntries>()
            .All.Where(static entry => entry.Payment is null)
            .MaxBy(static entry => entry.Id)!;
        RaceResultMachine own = race.Rows.First(row => row.startLane == race.OwnLane);
        own.time = race.Rows.Where(static row => row.time > 0).Select(static row => row.time).DefaultIfEmpty(30_000).Min() * 3 / 4;
        request.Store.Save(race);
    }

    private static void Rest(RunningGame game)
    {
        for (int frame = 0; frame < 1200 && (frame < 3 || SceneStock.IsLoadingScene || SceneStock.IsClosingScene); frame++)
            game.App.RunFrame();
        game.Wait(FRAMES_TO_REST);
    }
}
