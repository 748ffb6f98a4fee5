/*
 * Walks a running game along a list of roads, photographs the screen at the end of each and joins
 * the pictures into sheets. Draw_all_screens reads its settings from the environment, lets Prepare
 * fill the player's account, then calls Walk and Shoot for one road after another and Join for
 * each sheet. Walk returns to the home screen first, so a road doesn't depend on where the last
 * one ended, but the account is shared and keeps what earlier roads took or bought. Screens that
 * pop up by themselves are photographed and closed by Dismiss, which keeps them in the static
 * s_guests until the roads are done.
 */
using System.Runtime.CompilerServices;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Server;
using Tavrin.Server.Items;

namespace Tavrin.Tests.Play;

/// <summary>
/// Pictures of all screens side by side, for eyes, and their trees: tools/sheets starts it. A road is a link of the footer, #SceneID, the
/// id of a talk's text or @ and the number of a footer's tab, then what the player taps there; "<" is the back key, 540:960 a place on a
/// screen of 1080 x 1920, +24 lets so many hours pass at home.
/// </summary>
public sealed class ContactSheets
{
    /// <summary>
    /// A sheet holds 6 x 3 = 18 pictures. FRAMES_TO_REST is waited after loading has ended, so that
    /// a screen can settle before it is tapped or photographed.
    /// </summary>
    private const int COLUMNS = 6,
        ROWS = 3,
        FRAMES_TO_REST = 75;
    /// <summary>
    /// The order counts: it sets the place on the sheets, and a road sees what earlier ones changed
    /// in the account, as with "Take" before "Take all".
    /// </summary>
    internal static readonly string[] s_roads =
    [
        "pitbox",
        "@1",
        "@2",
        "@3",
        "@5",
        "world",
        "world_map",
        "world_map|m_obj_normal",
        "world_event",
        "season_cup",
        "season_cup|Enter",
        "pvp_course",
        "friend_match",
        "user_cup",
        "user_cup|Find a cup",
        "user_cup|Create a cup",
        "course_edit",
        "team",
        "team|Found a team",
        "team|Find a team",
        "setting",
        "setting_parts|m_obj_sort",
        "setting_parts",
        "setting_parts|Customize",
        "dress_up",
        "itemlist",
        "itemlist|Parts",
        "itemlist|Supplies",
        "itemlist|Tools",
        "itemlist|Evolution material",
        "workshop",
        "workshop|Awaken",
        "workshop|Pass on",
        "labo",
        "lottery",
        "shop",
        "shop|Limited",
        "exchange_shop",
        "exchange_shop|m_list_item_original",
        "mission",
        "ugc_map",
        "ugc_map|m_exp_name_text",
        "pitbox|Gifts",
        "pitbox|Options",
        "pitbox|Options|Sound",
        "pitbox|Options|Races",
        "pitbox|Options|Picture",
        "pitbox|m_obj_mayplate",
        "pitbox|m_obj_mayplate|Details",
        // dialogs
        "setting_parts|Rarity",
        "itemlist|Wrapped|m_obj_icon",
        "lottery|m_image_button",
        "season_cup|Enter|Enter race",
        "pitbox|Gifts|Take",
        "pitbox|Gifts|Take all",
        "shop|m_obj_price",
        "exchange_shop|m_list_item_original|m_obj_price",
        "setting|Rename",
        "setting|Auto build",
        "setting|Machine info",
        "dress_up|Colour",
        "dress_up|Lightening",
        "world_map|m_obj_normal|To the race",
        "season_cup|Trends",
    ];

    /// <summary>
    /// Filled by Dismiss in the middle of a walk and read by Draw_all_screens only after the last
    /// road.
    /// </summary>
    private static readonly List<(string name, uint[] pixels)> s_guests = [];

    /// <summary>
    /// A variable that is set but empty counts as not set. The name gets the prefix, so "SIZE"
    /// reads SHEETS_SIZE.
    /// </summary>
    private static string Setting(string name, string otherwise) =>
        Environment.GetEnvironmentVariable("SHEETS_" + name) is { Length: > 0 } value ? value : otherwise;

    /// <summary>
    /// The compiler fills in the path of this source file, so the result is two folders above it,
    /// whatever the working directory. Moving the file to another depth breaks this.
    /// </summary>
    private static string Root([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(Path.GetDirectoryName(here)!, "../.."));

    /// <summary>
    /// Explicit keeps it out of ordinary test runs; it has to be asked for by name.
    /// </summary>
    [Fact(Explicit = true)]
    public void Draw_all_screens()
    {
        string player = Setting("PLAYER", "rich"),
            only = Setting("ONLY", otherwise: "");
        int[] size = [.. Setting("SIZE", "540x960").Split('x').Select(int.Parse)];
        string folder = Path.Combine(Setting("FOLDER", Path.Combine(Root(), "build/sheets")), player);
        Directory.CreateDirectory(folder);
        using var game = new RunningGame(draws: true, size[0], size[1]);
        // Drawing is left out while walking, and Shoot turns it on just for its few frames.
        game.App.Drawing.SkipsFrames = true;
        Prepare(game, player);
        var shots = new List<(string road, uint[] pixels)>();
        // ONLY is a list of prefixes split at commas. Listed roads that start with one come first,
        // then the entries that match no listed road, walked as they stand: "team,#Talk" gives the
        // three team roads and then #Talk.
        foreach (
            string road in only.Length > 0
                ?
                [
                    .. s_roads.Where(r => only.Split(',').Any(o => r.StartsWith(o, StringComparison.Ordinal))),
                    .. only.Split(',').Where(o => !s_roads.Any(r => r.StartsWith(o, StringComparison.Ordinal))),
                ]
                : s_roads
        )
        {
            string problem = Walk(game, road);
            // The picture is taken even when the walk failed, and then shows where it got stuck.
            uint[] pixels = Shoot(game);
            shots.Add((road, pixels));
            // Anything but ASCII letters and digits becomes a dash, as "|" isn't allowed in file
            // names everywhere: "team|Find a team" is written as team-Find-a-team. Roads must
            // therefore differ in more than such signs to keep files of their own.
            string file = Path.Combine(folder, string.Concat(road.Select(c => char.IsAsciiLetterOrDigit(c) ? c : '-')));
            File.WriteAllBytes(file + ".png", Pictures.EncodePng(pixels, size[0], size[1]));
            File.WriteAllText(file + ".txt", ScreenSearch.Dump(game.App));
            // Prints sheet and place, both from 1: the 20th road has 19 before it, 19 / 18 + 1 = 2
            // and 19 % 18 + 1 = 2, so it reads 2:2. Guests are appended after the roads, which
            // keeps these numbers true.
            Console.WriteLine($"{(shots.Count - 1) / (COLUMNS * ROWS) + 1}:{(shots.Count - 1) % (COLUMNS * ROWS) + 1} {road} {problem}");
        }
        shots.AddRange(s_guests); // what came by itself, after the roads
        foreach ((string name, uint[] pixels) in s_guests)
            File.WriteAllBytes(Path.Combine(folder, $"guest-{name}.png"), Pictures.EncodePng(pixels, size[0], size[1]));
        for (int sheet = 0; sheet * COLUMNS * ROWS < shots.Count; sheet++)
        {
            (uint[] pixels, int width, int height) = Join(
                [.. shots.Skip(sheet * COLUMNS * ROWS).Take(COLUMNS * ROWS).Select(s => s.pixels)],
                size[0],
                size[1]
            );
            File.WriteAllBytes(Path.Combine(folder, $"sheet-{sheet + 1}.png"), Pictures.EncodePng(pixels, width, height));
        }
    }

    /// <summary>fresh: the first machine and all lessons still to come. middle: one map behind, some parts. rich: most of everything.
    /// member: rich, and in a team.</summary>
    internal static void Prepare(RunningGame game, string player)
    {
        game.LogInWithMachine();
        bool is_rich = player is "rich" or "member";
        if (player != "fresh")
        {
            game.Teach(is_rich ? 400_000 : 6000);
            game.ClearMaps(is_rich ? [1010, 1020, 1030] : [1010]);
            game.OnServer(request =>
            {
                PlayerDocument own = request.Player;
                // A fresh player never gets here and so keeps the lessons. The document is saved
                // before the ledger and the packages go on changing the account.
                own.Lessons.Clear();
                request.Store.Save(own);
                request.Ledger.Give(Item.MONEY_COIN, is_rich ? 500_000 : 4000);
                OpenPackages(request, is_rich ? 160 : 30);
            });
        }
        if (player == "member")
            game.Ask(Api.TeamJoinRequest, new() { teamId = 6 });
        // The account was changed on the server behind the client's back. Everything is marked
        // stale and fetched again, and no road may start before that has arrived.
        UserDataHolder.SetDirtyAll();
        UserDataHolder.UserInfo.Synchronize();
        game.FramesUntil(static () => UserDataHolder.UserInfo.IsSynchronized());
    }

    /// <summary>Spread over the whole catalogue; every fourth one stays wrapped.</summary>
    private static void OpenPackages(Request request, int count)
    {
        IReadOnlyList<ItemUnopenedPartsParamMaster> all = request.Server.Masters.Rows<ItemUnopenedPartsParamMaster>();
        foreach (
            ItemMaster stock in request
                .Server.Masters.Rows<ItemMaster>()
                .Where(static row => row.category is Item.CATEGORY_CONSUME_ITEM or Item.CATEGORY_CUSTOMIZE_ITEM or Item.CATEGORY_EVOLUTION)
        )
            request.Ledger.Give(stock.itemId, count / 10);
        foreach (
            ItemUnopenedPartsParamMaster kit in all.Where(static row => ItemID.GetSubCategory(row.itemId) == Item.SUB_CATEGORY_UNOPENED_KIT)
                .Take(count / 50)
        )
            request.Service<Wrapping>().Open(kit.itemId, 5, 1);
        for (int i = 0; i < count; i++)
        {
            // The index steps evenly through the rows: with 320 rows and a count of 160 it takes
            // each second one. The rarity runs from 1 to 6 and starts over. Wrapped packages fall
            // on i = 0, 4, 8, 12, so they only get the rarities 1, 5 and 3.
            int package = all[i * all.Count / count].itemId,
                rarity = 1 + i % 6;
            if (i % 4 == 0)
                request.Ledger.Give(package, 1, rarity);
            else
            {
                // A refused package is passed over and the loop goes on, so fewer may be opened
                // than were asked for.
                try
                {
                    request.Service<Wrapping>().Open(package, rarity, 1);
                }
                catch (Server.Refusal) { } // no place for another machine
            }
        }
    }

    /// <summary>What went wrong on the way, or nothing.</summary>
    internal static string Walk(RunningGame game, string road)
    {
        string[] steps = road.Split('|');
        // The counter runs on over the whole session, so only the difference at the end belongs to
        // this road.
        int errors = Log.Errors;
        try
        {
            // The menu and dialogs go first, as they may lie over the scene from the last road.
            // They are closed again after the rest, since home can bring up new ones.
            Footer.GetFacade()?.OnClickButtonTopModeCloseMenu();
            CloseDialogs();
            if (SceneStock.GetActiveSceneObject()?.SceneID != SceneID.Pitbox)
                PitBoxScene.ChangeScene(flag_force_update_machine: true);
            Rest(game);
            Dismiss(game);
            CloseDialogs(); // home may advertise something
            if (steps[0].StartsWith('@'))
                Footer.GetFacade()?.OnClickButtonTopMode(steps[0][1] - '0');
            else if (steps[0].StartsWith("TEXT_ID", StringComparison.Ordinal))
                game.Scene.OpenScene(SceneID.Talk, new TalkScene.Arg().SetText(steps[0]).SetBackGgoundType(TalkScene.BackgroundTypes.Full));
            else if (steps[0].StartsWith('#'))
                DebugScenes.Open(Enum.Parse<SceneID>(steps[0][1..]));
            else if (steps[0] != "pitbox")
            {
                Footer.ChangeScene(steps[0]);
                Rest(game);
                // A link that opens nothing leaves the player at home, and that is reported
                // instead of photographing home under another name.
                if (game.Scene.SceneID == SceneID.Pitbox)
                    return "leads nowhere";
            }
            Rest(game);
            // Roads with # or TEXT_ID may open the very scenes that Dismiss would close, such as a
            // talk, so it is left out for them.
            if (steps[0][0] is not ('#' or 'T'))
                Dismiss(game);
            foreach (string step in steps.Skip(1))
            {
                if (step == "<")
                {
                    game.PressBack();
                    Rest(game);
                    continue;
                }
                if (step[0] == '+')
                {
                    // Parsing accepts the leading sign, so "+24" is 24 hours. Home is then entered
                    // anew and cleared of whatever the later time brings up.
                    game.Time.Skip(TimeSpan.FromHours(double.Parse(step)));
                    PitBoxScene.ChangeScene(flag_force_update_machine: true);
                    Rest(game);
                    Dismiss(game);
                    continue;
                }
                // Only two numbers around one colon are a place. A label that happens to contain a
                // colon falls through and is searched for as text.
                if (step.Split(':') is [var x, var y] && float.TryParse(x, out float right) && float.TryParse(y, out float down))
                {
                    float scale = game.App.Window.Width / 1080f;
                    // Roads count down from the top, the window counts up from the bottom. In a
                    // window of 540 x 960 the scale is 0.5, and 540:960 becomes (270, 960 - 480 =
                    // 480), the middle.
                    game.Touch(new System.Numerics.Vector2(right * scale, game.App.Window.Height - down * scale));
                    Rest(game);
                    continue;
                }
                // Looked for before the tap, so that a missing target ends the walk with a message
                // that names it.
                if (ScreenSearch.FindTouchable(game.App, step) is null)
                    return $"no '{step}'";
                game.Tap(step);
                Rest(game);
            }
            return Log.Errors > errors ? $"{Log.Errors - errors} errors were logged" : "";
        }
        catch (Exception e)
        {
            // One bad road must not end the whole run, so the first line of the message becomes
            // the result.
            return e.Message.Split('\n')[0];
        }
    }

    internal static void CloseDialogs()
    {
        // The children are copied first, so the loop doesn't run over a list that destroying may
        // change. Without a dialog root there is nothing to do.
        foreach (Transform dialog in Client.Shell.DialogRoot.GetInstance?.Transform.Children.ToArray() ?? [])
            EngineObject.Destroy(dialog.GameObject);
    }

    internal static void Rest(RunningGame game)
    {
        // Runs at least 3 frames, because a scene change just asked for may not show in the flags
        // yet, and at most 1200. Reaching the limit is no error: the walk goes on with whatever is
        // on the screen.
        for (
            int frame = 0;
            frame < 1200
                && (
                    frame < 3
                    || SceneStock.IsLoadingScene
                    || SceneStock.IsClosingScene
                    || TouchCover.Instance is { IsSceneSetUpLocked: true }
                );
            frame++
        )
            game.App.RunFrame();
        game.Wait(FRAMES_TO_REST);
    }

    /// <summary>Talks, news and gifts that come by themselves.</summary>
    internal static void Dismiss(RunningGame game)
    {
        SceneID[] guests =
        [
            SceneID.Talk,
            SceneID.LoginBonusTop,
            SceneID.NotificationDemo,
            SceneID.WebView,
            SceneID.TopBanner,
            SceneID.ReminderTop,
            SceneID.MissionBeginner,
        ];
        // Two rounds in a row without a guest end the loop, and a new guest sets the count back to
        // 0. The limit of 30 rounds stops a guest that can't be closed.
        int quiet = 0; // one often follows another
        for (int round = 0; round < 30 && quiet < 2; round++)
        {
            // Find returns the default SceneID when none of them is open, so the default value
            // must never be put in the list.
            SceneID guest = Array.Find(guests, SceneStock.Contains);
            quiet = guest == default ? quiet + 1 : 0;
            // Taken before the guest is closed. One that needs several rounds is photographed in
            // each, with the round in its name.
            if (quiet == 0)
                s_guests.Add(($"{guest}-{round}", Shoot(game)));
            // Talks go first because they are skipped by a call and need no key. The words below
            // are tried in order, and only while a guest is open, so that home's own buttons
            // aren't tapped.
            if (SceneStock.Contains(SceneID.Talk))
                SceneStock.GetSceneObject(SceneID.Talk)?.GetComponentInChildren<TalkScene>()?.SkipAll();
            else if (
                quiet == 0
                && Array.Find((string[])["OK", "Close", "Skip"], key => ScreenSearch.FindTouchable(game.App, key) is not null) is { } key
            )
                game.Tap(key);
            else if (SceneStock.Contains(SceneID.MissionBeginner))
                game.PressBack();
            else if (MenuPitboxNotificationDemo.GetFacade() is { } news)
            {
                if (ScreenSearch.IsShown(game.App, "To the draw"))
                    news.OnTappedLast();
                else
                    news.OnClickedButtonSkip();
                game.Wait(FRAMES_TO_REST);
            }
            Rest(game);
        }
    }

    internal static uint[] Shoot(RunningGame game)
    {
        game.App.Drawing.SkipsFrames = false;
        uint[] pixels = [];
        // The reading has to happen inside the frame loop, so a routine does it and hands the
        // pixels back through the captured local.
        Routine shot = game.App.Routines.Start(Read());
        while (!shot.IsOver)
            game.App.RunFrame();
        game.App.Drawing.SkipsFrames = true;
        return pixels;

        System.Collections.IEnumerator Read()
        {
            yield return null;
            yield return null; // views show what was drawn a frame before
            yield return WaitEndOfFrame.Instance;
            pixels = game.App.Drawing.ReadWindow();
        }
    }

    /// <summary>At half size, row after row from the top left.</summary>
    private static (uint[] pixels, int width, int height) Join(uint[][] shots, int width, int height)
    {
        const int GAP = 6;
        // At 540 x 960 a picture shrinks to 270 x 480 and takes 276 x 486 with its gap, so a full
        // sheet is 1656 x 1458. With fewer than six pictures the sheet is only as wide as they
        // need.
        int half_width = width / 2,
            half_height = height / 2,
            columns = Math.Min(COLUMNS, shots.Length),
            rows = (shots.Length + COLUMNS - 1) / COLUMNS;
        int all_width = columns * (half_width + GAP),
            all_height = rows * (half_height + GAP);
        uint[] all = new uint[all_width * all_height];
        for (int s = 0; s < shots.Length; s++)
        for (int y = 0; y < half_height; y++)
        for (int x = 0; x < half_width; x++)
        {
            uint Pixel(int dx, int dy) => shots[s][(y * 2 + dy) * width + x * 2 + dx];
            uint mean = 0;
            // Averages each of the four bytes of a pixel over a 2 x 2 block. The sum is at most 4
            // x 255 = 1020, and a quarter of it fits the byte again, so nothing spills into the
            // next channel.
            for (int shift = 0; shift < 32; shift += 8)
                mean |=
                    (
                        (Pixel(0, 0) >> shift & 255)
                        + (Pixel(1, 0) >> shift & 255)
                        + (Pixel(0, 1) >> shift & 255)
                        + (Pixel(1, 1) >> shift & 255)
                    ) / 4
                    << shift;
            // Pixel rows count from the bottom, so the first row of pictures gets the highest
            // band. With three rows, picture 7 lies in band 3 - 1 - 7 / 6 = 1 and column 7 % 6 =
            // 1, and starts at x = 276, y = 486.
            all[((rows - 1 - s / COLUMNS) * (half_height + GAP) + y) * all_width + s % COLUMNS * (half_width + GAP) + x] = mean;
        }
        return (all, all_width, all_height);
    }
}
