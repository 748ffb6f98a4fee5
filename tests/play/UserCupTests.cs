/*
 * Plays the user cup screens of a running game through taps and visible texts, and holds what is
 * shown against the server's own answers. Each test gets a fresh RunningGame, logged in and given
 * coins by the constructor, then opens a screen and picks a fitting cup with WaitForCups. SkipTo
 * moves the clock to a cup's deadlines, while OnServer edits stored documents behind the game's
 * back to set up states that play alone would rarely give. Enter and Watch walk the repeated ways
 * through entry and a race. The steps of a test build on each other, since each tap needs the
 * screen that the one before it left.
 */
using Tavrin.Client.Menu;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Tavrin.Server.Cups;
using Tavrin.Server.Stations;
using Lessons = Tavrin.Protocol.Definitions.Tutorial;

namespace Tavrin.Tests.Play;

/// <summary>The cups that racers hold: found, entered, followed to their end, and made.</summary>
public sealed class UserCupTests : IDisposable
{
    /// <summary>
    /// Used both as the item that the ledger gives and as the id by which Coins and the reward
    /// check look up amounts.
    /// </summary>
    private const int COINS = 60200100,
        MAP_THAT_OPENS_CUPS = 1015,
        PLAIN_LOOP = 1000;
    /// <summary>
    /// The name of an object, not a visible text; Tap is given either kind.
    /// </summary>
    private const string BACK = "m_obj_back_mode_button_back";

    private readonly RunningGame m_game = new();

    public UserCupTests()
    {
        m_game.LogInWithMachine();
        m_game.OnServer(static player => player.Ledger.Give(COINS, 10_000));
        m_game.ClearMaps(MAP_THAT_OPENS_CUPS);
    }

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void The_footer_leads_to_an_introduction_and_to_the_search()
    {
        MenuRaceSelectFriendMatchTop.ChangeScene(MenuRaceSelectManager.GetInstance()); // any screen with the footer
        Await(SceneID.FriendMatchTop);
        Tap("Race");
        Tap("User cups");
        Await(SceneID.Talk);
        // The lesson isn't skipped here, unlike in OpenTop, because its introduction is part of
        // what is tested.
        RaceSceneTests.PlayUntil(m_game, static () => MenuTutorialManager.CheckClear(Lessons.EDIT_CUP));
        // At least two sizes of cup are needed, so that filtering by one size further down must
        // leave some cups out.
        List<MinimumUserCup> open = WaitForCups(static cups => cups.DistinctBy(static cup => cup.plan!.capacity).Count() > 1);
        Tap("Find a cup");
        Tap("Refresh");
        See("Try again in a few seconds.");
        Tap("OK");
        Assert.Equal(open.Count, Plates);

        // A home that once gets no answer knows nothing new about its cup.
        Tap(open.MaxBy(static cup => cup.scheduleList[0].entryLimitAt)!.name);
        Await(SceneID.UserCupEntryTop);
        // The cup with the latest entry limit was opened, so it is still taking entrants after the
        // 1,500 frames without a server.
        m_game.SwitchServer(is_on: false);
        m_game.Wait(25 * 60);
        m_game.SwitchServer(is_on: true);
        Tap(BACK);
        Await(SceneID.UserCupSearchTop);
        m_game.Wait(5);
        // Time has run on during the waits, so the expected number is counted anew from the entry
        // limits instead of taken from the first list.
        Assert.Equal(open.Count(static cup => cup.scheduleList[0].entryLimitAt > TimeUtility.GetNowUnixTime()), Plates);

        int capacity = open[0].plan!.capacity;
        Tap("filter");
        Tap("Size of the cup");
        Tap("Room for 12");
        Tap($"Room for {capacity}");
        Tap("OK");
        m_game.Wait(60);
        Assert.Equal(open.Count(cup => cup.plan!.capacity == capacity), Plates);
        // Without this a filter that does nothing could pass, if all cups had the chosen size.
        // WaitForCups has ruled that out.
        Assert.NotEqual(open.Count, Plates);

        Tap("sort");
        Tap("Entry fee");
        Tap("Ascending");
        Tap("OK");
        See("Fee: lowest first");
        // Both choices must also reach LocalData, the size as a plain number and the order as the
        // number of its enum value.
        Assert.Equal(
            (capacity, (int)UserCupSortDialog.ResultType.SortEntryFee),
            (LocalData.GetInstance()!.UserCupFilterEntryCount, LocalData.GetInstance()!.UserCupSort)
        );

        Tap("info");
        Tap("Rewards");
        See("The host's share");
        Tap("OK");
        Tap("m_obj_arrow_r");
        See("Round 3");
        Tap("m_obj_arrow_r");
        See("No time");
        Tap("OK");

        // Refresh was turned down earlier for coming too soon. The pause lets this one through, so
        // that it meets the refused search and not that notice.
        m_game.Time.Skip(TimeSpan.FromSeconds(5));
        m_game.Refuse(static path => path == "userCup/simple/search");
        Tap("Refresh");
        Tap("OK");
        m_game.Wait(5);
        Assert.Equal(0, Plates);
        // A failed search also leaves no plates, but it mustn't be told as a search that found
        // nothing.
        Assert.False(ScreenSearch.IsShown(m_game.App, "No such cup"));
    }

    [Fact]
    public void A_cup_is_entered_and_followed_to_its_rewards()
    {
        OpenTop();
        // The fee must be above zero for the payment to show in Coins, the cup must be open to any
        // machine, and its name must differ from the next one's because it is tapped by name.
        MinimumUserCup cup = WaitForCups(static cups =>
            cups[0] is { entryFee.quantity: > 0 } && !cups[0].IsRegulationLimited() && cups[0].name != cups[1].name
        )[0];
        int coins = Coins;
        // The laps are changed in the server's document after the search, so seeing "Laps: 4"
        // proves that the home shows what the server holds now.
        m_game.OnServer(player =>
        {
            CupDocument held = player.Service<Cups>().Get(cup.userCupId);
            held.Laps = 4;
            player.Store.Save(held);
        });
        Tap("Find a cup");
        Tap(cup.name);
        Tap("Enter the cup");
        See("Laps: 4");
        Enter();
        // The subtraction also updates the local value, which the prize check at the end builds
        // on. With 10,000 coins and a fee of 200, both this check and that one start from 9,800.
        Assert.Equal(coins -= cup.entryFee!.quantity, Coins);

        // The home notices by itself that entries have closed, and that the round has been run.
        SkipTo(cup.scheduleList[0].entryLimitAt);
        See("About to start");
        SkipTo(cup.scheduleList[0].startAt);
        UserCupRaceResult first = Watch(cup.userCupId, 1);
        See("Round 2");
        See($"{first.winningPoint} pt");
        // The round counts as confirmed on the server once its race has been watched.
        Assert.Equal(1, Get(cup.userCupId).confirmedRound);

        Tap("m_obj_result_button");
        See("All races");
        Tap("m_obj_arrow_r");
        See("This round hasn't been run yet.");
        Tap(BACK);
        Tap("racers");
        Tap("m_detail_button");
        Tap("Machine info");
        Tap("OK");
        Tap("OK");
        Tap(BACK);
        Await(SceneID.UserCupEntryRaceList);

        // Away for the rest of it: the last race is shown, then the result.
        SkipTo(cup.endAt);
        See("Closed"); // the list notices by itself, too
        Tap(BACK);
        See("0/3"); // it holds no place any more
        Tap("Your cups");
        Tap(cup.name);
        Watch(cup.userCupId, cup.roundMax);
        Await(SceneID.UserCupResultInfo);
        // Read from the server after the last race, so the rank is the final one that the result
        // screen has to name.
        UserCupEntry own = Get(cup.userCupId).myEntry!;
        Tap("OK");
        See(own.rank < 1 ? "--" : $"#{own.rank}"); // who never came home has no place
        Tap("OK");
        Come(SceneID.UserCupEntryTop);
        Assert.Null(LocalData.GetInstance()!.OpenResult); // all was read
        if (own.rank > 3) // the first three have a picture
            See($"#{own.rank} of {cup.plan!.capacity}");
        // Both ends of a range count: a reward for places 2 to 5 fits rank 5 but not 6. A rank
        // outside all ranges finds no reward, and the next check then expects no coins beyond
        // those left after the fee.
        UserCupReward? prize = cup.plan!.rankingRewardList.Find(reward => reward.rangeStart <= own.rank && own.rank <= reward.rangeEnd);
        Assert.Equal(coins + (prize?.rewardList.Find(static item => item.itemId == COINS)?.quantity ?? 0), Coins);

        Tap(BACK);
        if (own.rank > 0)
            See($"Place {own.rank}");
        Tap(cup.name);
        Tap("about");
        Tap("m_obj_arrow_l");
        Tap("OK");
        Tap(BACK);
        Await(SceneID.UserCupHistoryRaceList);
    }

    [Fact]
    public void A_cup_is_made_from_a_plan_and_pays_its_owner()
    {
        OpenTop();
        Tap("Create a cup");
        // A plan needs a finished course. The two requests below make and save one directly,
        // without going through an editor, and the second try then gets past this notice.
        See("you have no finished one yet");
        Tap("Cancel");
        Course course = Ask(Api.MyCourseCreate, new() { courseId = 2, presetId = PLAIN_LOOP }).course!;
        Ask(Api.MyCourseSave, new() { course = course });
        int coins = Coins;
        Tap("Create a cup");
        m_game.Time.Skip(TimeSpan.FromHours(3)); // by then all starts on offer have passed
        Tap("info");
        See("About this plan");
        Tap("OK");
        Tap("m_cost_buttons");
        Tap(course.name);
        // Nothing is written yet, so this OK must be turned down and leave the form open for the
        // texts that follow.
        Tap("OK");
        See("Name and description can't be empty.");
        Tap("OK");
        m_game.Write("name", "Sunday Sprint");
        m_game.Write("description", "Three rounds, then cake.");
        Client.ClientStart.Open("tavrin://race?room_no=1234"); // a friend's link doesn't throw away what is written
        m_game.See("Home takes you to your friend's room");
        Tap("switch");
        m_game.Write("m_obj_id", "4711");
        Tap("Any motor");
        Tap("No top motors");
        Tap("m_dropdown_entry_fee");
        Tap("Coins: 200");
        Tap("OK");
        // The room key is shown filled up to eight digits, while the request and the search below
        // take plain 4711.
        See("00004711");
        Tap("OK");
        See("Create the cup?");
        Tap("OK");
        Tap("Enter the cup");
        See("Part rules");
        Enter();
        // Both making the cup and entering it lie between the two readings, so the 500 covers the
        // two together, including the fee of 200 chosen above.
        Assert.Equal(coins - 500, Coins);
        UserCup cup = Ask(Api.UserCupGetByRoomId, new() { roomId = 4711 }).userCup!;
        Assert.Equal(
            ("Sunday Sprint", "Three rounds, then cake.", 200, "No top motors"),
            (cup.name, cup.description, cup.entryFee!.quantity, cup.regulationDetailMotor!.name)
        );

        // Its room key finds it, and its owner needn't wait.
        Tap(BACK);
        Tap(BACK);
        Tap("Find a cup");
        m_game.Wait(200);
        m_game.Write("room", "4711");
        // A second entrant is written straight into the document so that the owner has a rival. It
        // gets the first entrant's machine, as no player stands behind it to choose one.
        m_game.OnServer(player =>
        {
            CupDocument held = player.Service<Cups>().Get(cup.userCupId);
            held.Entrants.Add(
                new CupEntrant
                {
                    UserId = -1,
                    Name = "A friend",
                    Machine = held.Entrants[0].Machine,
                }
            );
            player.Store.Save(held);
        });
        Tap("Start early");
        Tap("OK");
        See("About to start");
        // The cup is asked for again because it was started early; the copy read before that may
        // hold other times.
        SkipTo(Get(cup.userCupId).endAt);
        Watch(cup.userCupId, cup.roundMax);
        RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, "The host's share"));
        Tap("OK");
        See("This cup is over.");
        // At least 30 coins must have come back to the owner. From 10,000 at the start that means
        // 9,530 or more, and the upper end stays open because the exact income isn't fixed.
        Assert.InRange(Coins, coins - 500 + 30, int.MaxValue);
    }

    [Fact]
    public void What_opens_over_the_home_leads_back_and_polling_goes_on()
    {
        OpenTop();
        // Any answer suits, and the last cup is taken. The player never enters it, so the home is
        // seen as an onlooker sees it.
        MinimumUserCup cup = WaitForCups(static _ => true)[^1];
        MenuUserCupEntryTop.ChangeScene(manager: null, cup.userCupId);
        Tap("View course");
        Tap("m_close_button_obj");
        Tap("m_invite_keys");
        Tap("Cancel");
        Tap("help");
        Tap("Close");
        Tap("racers");
        Tap("m_detail_button");
        Tap("Profile");
        Await(SceneID.ProfileCard);
        Escape();
        Tap("OK");
        Tap("Cup chat");
        Tap("OK"); // the rules of the house
        Tap("m_input");
        m_game.App.Input.Type("Onwards!");
        Tap("send");
        Escape();
        // The chat itself shows the message too. Only when its scene is gone does finding the text
        // prove that the home shows it.
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.UserCupEntryChat));
        See("Onwards!");

        // Who only looks on isn't led anywhere, and can watch the winner of any race.
        SkipTo(cup.scheduleList[0].startAt);
        See("This cup takes no more machines.");
        Tap("m_obj_run");
        Tap("Watch");
        Await(SceneID.Race);
        Come(SceneID.RaceResultHUD);
        Come(SceneID.UserCupEntryRaceResult);
        See("All races");
        Tap(BACK);
        SkipTo(cup.endAt);
        See("Not entered");
        Tap(BACK);
        Await(SceneID.UserCupSearchTop);
    }

    [Fact]
    public void A_round_without_a_rival_is_told_once()
    {
        OpenTop();
        int id = WaitForCups(static cups => !cups[0].IsRegulationLimited())[0].userCupId;
        MenuUserCupEntryTop.ChangeScene(manager: null, id);
        Tap("Enter the cup");
        Enter();
        // A match with a single line is a round without a rival. It is written into the stored cup
        // while the home is open, so the home has to learn of it by polling, and the entrant's
        // points are set to match the line.
        m_game.OnServer(player =>
        {
            CupDocument cup = player.Service<Cups>().Get(id);
            cup.Rounds.Add([
                new CupMatch
                {
                    Lines =
                    [
                        new CupLine
                        {
                            Lane = 1,
                            Time = 20_000,
                            Points = 20,
                        },
                    ],
                },
            ]);
            cup.Entrants[0].Points = 20;
            player.Store.Save(cup);
        });
        See("There was no rival for you in round 1.");
        Tap("OK");
        See("20 pt");
        Tap("m_obj_result_button");
        See("No rival");
        // No race was run, so the result list must offer nothing to watch.
        Assert.False(ScreenSearch.IsShown(m_game.App, "Watch"));
    }

    /// <summary>
    /// The cup is planned from the station's race dialog, so no course is picked here, unlike in a
    /// plan begun from the cup menu.
    /// </summary>
    [Fact]
    public void A_cup_is_held_on_the_course_of_a_station()
    {
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        Tap("Bakery Bend");
        Tap("m_owner_name_text");
        Tap("m_button_race_dialog");
        Tap("Hold a cup");
        Tap("m_cost_buttons");
        m_game.Write("name", "Bakery cup");
        m_game.Write("description", "Bring rolls.");
        Tap("OK");
        Tap("OK"); // what it will be
        Tap("OK"); // its cost
        See("Racers are gathering");
        Tap(BACK);
        See("Your cup");
        Tap(BACK);
        Await(SceneID.UgcStationMain);
    }

    [Fact]
    public void Who_plans_a_cup_on_a_race_that_has_gone_is_back_at_its_station()
    {
        m_game.ReadPlayer();
        StationTests.Found(m_game, AccountRecord.Load().ID + 1, 1002);
        UgcStationMain.ChangeScene(StationTests.OWN_STATION);
        Tap("m_button_race_dialog");
        Tap("Hold a cup");
        Tap("m_cost_buttons");
        m_game.Write("name", "Yard cup");
        m_game.Write("description", "Bring rolls.");
        // The race is removed while the form is being filled in, so the plan is still open when
        // its course disappears. Only the OK that follows can bring this to light.
        m_game.OnServer(static player =>
        {
            StationDocument station = player.Store.Find<StationDocument>(0, StationTests.OWN_STATION)!;
            station.Races.Clear();
            player.Store.Save(station);
        });
        Tap("OK");
        Tap("OK"); // the race has gone
        Await(SceneID.UgcStationMain);
    }

    /// <summary>
    /// Counts in the active scene only, so the search screen must be in front when this is read.
    /// </summary>
    private static int Plates => SceneStock.GetActiveSceneObject()!.GetComponentsInChildren<UserCupRaceInfoPlate>().Length;

    /// <summary>As the game knows them.</summary>
    private int Coins
    {
        // Reading this can run frames: a stale item list is asked for anew, and the game is driven
        // until the answer is in. The number is therefore the client's own, brought up to date
        // first.
        get
        {
            UserDataBase money = UserDataHolder.GetItemListCategory(ItemID.GetCategory(COINS))!;
            if (money.NeedsSynchronize())
                money.Synchronize();
            m_game.FramesUntil(money.IsSynchronized);
            return MenuUtility.GetConsumeItemCount(COINS);
        }
    }

    /// <summary>
    /// Lessons are skipped first so that no introduction comes between the test and the cup
    /// screens.
    /// </summary>
    private void OpenTop()
    {
        m_game.SkipLessons();
        MenuUserCupTop.ChangeScene((MenuUserCupManager?)null);
        Await(SceneID.UserCupTop);
    }

    /// <summary>From the choice of a machine back to the cup's home.</summary>
    private void Enter()
    {
        Tap("Enter race");
        Tap("enter");
        Come(SceneID.UserCupEntryTop);
        See("You are in.");
    }

    /// <summary>The game leads into the player's race of a round; its result screen names the server's time.</summary>
    private UserCupRaceResult Watch(int cup_id, int round)
    {
        // Nothing is tapped to get here; the game must lead to the introduction on its own when a
        // round is due.
        Await(SceneID.UserCupRaceIntroduction);
        See($"Round {round}");
        // Gathers the racers of all matches in the round and takes the player's line. Single
        // throws if the player raced in none or more than one, so a wrong pairing fails here.
        UserCupRaceResult own = Ask(Api.UserCupRaceResult, new() { userCupId = cup_id, round = round })
            .matchResultList.SelectMany(static match => match.raceResultList)
            .Single(static racer => racer.profileId == UserDataHolder.UserInfo.Body.profileId);
        Await(SceneID.Race);
        Come(SceneID.RaceResultHUD);
        // Without a time above zero there is none to look for, and the wait would never be met.
        if (own.raceTimeMsec > 0)
            RaceSceneTests.PlayUntil(m_game, () => ScreenSearch.IsShown(m_game.App, MenuUserCupManager.RaceTimeToString(own.raceTimeMsec)));
        Come(SceneID.UserCupEntryTop);
        return own;
    }

    /// <summary>Lets time pass until the cups that take entrants, the newest first, are what a test needs.</summary>
    private List<MinimumUserCup> WaitForCups(Func<List<MinimumUserCup>, bool> suit)
    {
        var all = new ApiTavrinRequestUserCupSimpleSearch { filterRegulationGroupIdBody = -1, filterRegulationGroupIdMotor = -1 };
        // The clock moves on ten minutes after each try that doesn't suit, so 30 tries cover up to
        // five hours of game time. A first answer that suits costs no time at all.
        for (int tries = 0; tries < 30; tries++, m_game.Time.Skip(TimeSpan.FromMinutes(10)))
            if (Ask(Api.UserCupSimpleSearch, all).userCupList is var cups && suit(cups))
                return cups;
        throw new InvalidOperationException("The world holds no such cups.");
    }

    /// <summary>
    /// Asks the server each time, so the result reflects the present state and not a copy the game
    /// keeps.
    /// </summary>
    private UserCup Get(int cup_id) => Ask(Api.UserCupGet, new() { userCupId = cup_id }).userCup!;

    /// <summary>
    /// Goes one second beyond the given moment, so that it has surely passed. For a limit of 1,000
    /// with the clock at 940, it skips 61 seconds.
    /// </summary>
    private void SkipTo(long unix_time) => m_game.Time.Skip(DateTimeOffset.FromUnixTimeSeconds(unix_time + 1) - m_game.Time.Now);

    /// <summary>
    /// The command fixes both types, which lets callers write the request as a bare new() with its
    /// fields.
    /// </summary>
    private T Ask<TRequest, T>(Command<TRequest, T> command, TRequest request)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() => m_game.Ask(command, request);

    private void Tap(string what) => m_game.Tap(what);

    private void See(string text) => m_game.See(text);

    private void Come(SceneID scene) => m_game.Come(scene);

    /// <summary>
    /// A scene can be in stock while a change is still under way, so loading and closing must be
    /// over as well before it counts as reached.
    /// </summary>
    private static bool IsAt(SceneID scene) => SceneStock.Contains(scene) && !SceneStock.IsLoadingScene && !SceneStock.IsClosingScene;

    /// <summary>
    /// The 60 frames give a screen that has just opened time to settle before back is pressed.
    /// </summary>
    private void Escape()
    {
        m_game.Wait(60);
        m_game.PressBack();
    }

    /// <summary>The game gets there by itself.</summary>
    private void Await(SceneID scene)
    {
        // Looks before each frame, so being there already costs none, and gives up after 3,000.
        // The check below then fails with a dump of the screen where the game got stuck.
        for (int frame = 0; frame < 3000 && !IsAt(scene); frame++)
            m_game.Wait(1);
        Assert.True(IsAt(scene), $"{scene}\n{ScreenSearch.Dump(m_game.App)}");
    }
}
