/*
 * Plays through the stations on the map as a player would: finding them, racing there, founding
 * one, events, the tournament, lists and lessons. A test logs in, skips or leaves lessons, often
 * puts a station into the server's store with Found, and then taps through the screens and waits
 * for words or scenes. Changes made with OnServer or Ask go past the screens, so the client has to
 * read the player or a list again, unless the test is about a client that doesn't know yet. Refuse
 * and WebRequest.Faults make requests fail on purpose. Each test has its own game.
 */
using System.Numerics;
using Tavrin.Client.MapObject;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server.Stations;

namespace Tavrin.Tests.Play;

/// <summary>From the map to a station, into its race and back.</summary>
public sealed class StationTests : IDisposable
{
    /// <summary>
    /// xUnit builds the class once for each test, so no station, clock or player is carried from
    /// one test to the next.
    /// </summary>
    private readonly RunningGame m_game = new();

    public void Dispose()
    {
        // The faults are static and would go on refusing addresses in the next test; here they are
        // cleared even if a test fails halfway.
        WebRequest.Faults = null;
        m_game.Dispose();
    }

    [Fact]
    public void A_station_is_found_and_raced_at()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        Tap("Bakery Bend");
        Tap("m_owner_name_text");
        Tap("m_button_race_dialog");
        Tap("m_owner_battle_button");
        Tap("m_obj_button_entry");
        Tap("Enter race");
        Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        // A race that was won goes straight to the question whether it was liked; a lost one shows
        // advice first, and that has to be closed before the question can come.
        RaceSceneTests.PlayUntil(m_game, static () =>
            SceneStock.Contains(SceneID.UgcRaceNice) || SceneStock.Contains(SceneID.RaceAdviceDialog)
        );
        if (SceneStock.Contains(SceneID.RaceAdviceDialog))
            Tap("Close"); // the race was lost
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.UgcRaceNice));
        Tap("m_obj_button_ok");
        // The stamp card lies over the station after this first race, and the race button can't be
        // tapped before it is closed.
        LookAtStamp();
        Tap("m_button_race_dialog");
    }

    /// <summary>
    /// The order matters: battery on, entry cancelled, battery off, another look at the machines,
    /// then the real entry. A choice remembered from the cancelled entry would use up one of the
    /// two batteries.
    /// </summary>
    [Fact]
    public void A_battery_that_was_switched_off_after_a_cancelled_entry_stays_in_the_box()
    {
        const int KIT = 20102200,
            BATTERY = MenuRaceSelectManager.BatteryItemIdPower;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Teach(20_000); // room for another machine
        m_game.Give((KIT, 1), (BATTERY, 2));
        m_game.Unpack(KIT);
        m_game.Refresh(UserDataHolder.MachineList);
        UgcMap.ChangeScene();
        Tap("Bakery Bend");
        Tap("m_owner_name_text");
        Tap("m_button_race_dialog");
        Tap("m_owner_battle_button");
        Tap("m_obj_button_entry");
        Tap("m_obj_battery");
        Tap("Enter race");
        Tap("Cancel");
        Tap("m_obj_battery");
        Tap("m_obj_arrow_r");
        Tap("Enter race");
        Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        // Asks the server's ledger and not the screen, since only the ledger tells whether a
        // battery was really used.
        m_game.OnServer(static player => Assert.Equal(2, player.Ledger.Held(BATTERY)));
    }

    [Fact]
    public void The_best_build_of_a_race_on_a_players_course_can_be_kept()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // The host is the player's own number plus one, so the station belongs to somebody else
        // and its race can be entered as a guest.
        Found(m_game, AccountRecord.Load().ID + 1, 1002);
        m_game.OnServer(static player =>
        {
            StationDocument station = player.Store.Find<StationDocument>(0, OWN_STATION)!;
            // Found takes its courses from the catalogue; another profile on them makes them count
            // as courses of a player.
            foreach (StationRace race in station.Races)
                race.Course.profileId = "somebody";
            player.Store.Save(station);
        });
        UgcStationMain.ChangeScene(OWN_STATION);
        Tap("m_button_race_dialog");
        Tap("m_owner_battle_button");
        Tap("m_obj_button_entry");
        Tap("Enter race");
        Tap("OK");
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.RaceResultHUD));
        m_game.Tap("Best build");
        m_game.Tap("OK");
        m_game.See("The build is saved.");
    }

    /// <summary>The first race at a station of the rally's region stamps the card.</summary>
    private void LookAtStamp()
    {
        // Call this only after a race that earns a stamp: without one the list doesn't come, and
        // the wait fails.
        m_game.Come(SceneID.UgcStationList);
        UgcStationList.GetFacade()!.CloseScene();
    }

    /// <summary>
    /// The race numbers follow from this one: 1001 * 1000 + 1 = 1001001 is the first race, 1001002
    /// the second.
    /// </summary>
    internal const long OWN_STATION = 1001;
    private const long OWN_RACE = OWN_STATION * 1000 + 1;

    /// <summary>A station of a player, with a race on each course.</summary>
    internal static void Found(RunningGame game, long host, params int[] courses) =>
        game.OnServer(player =>
        {
            // Takes the first place on which no station stands, because two stations can't share a
            // symbol; if every place were taken, First would throw.
            int place = player
                .Server.Masters.Rows<UgcSymbolMaster>()
                .First(place => player.Server.Stations.On(place.symbolId) is null)
                .symbolId;
            // Courses 1002 and 1004 give races 1001001 and 1001002 in slots 1 and 2, named Round 1
            // and Round 2, with the first one shown. The machine to race against is a copy of the
            // first one of the player who is logged in, whoever the host is, so LogInWithMachine
            // has to come before.
            player.Store.Save(
                new StationDocument
                {
                    Id = OWN_STATION,
                    Key = StationDocument.KeyOf(place),
                    Name = "Back Yard",
                    Host = host,
                    SymbolId = place,
                    Shown = OWN_RACE,
                    LastRace = courses.Length,
                    Races =
                    [
                        .. courses.Select(
                            (course, i) =>
                                new StationRace
                                {
                                    Id = OWN_RACE + i,
                                    Slot = i + 1,
                                    Name = $"Round {i + 1}",
                                    Course = Racing.RaceCatalogue.Default.Courses[course].Record(),
                                    Laps = 1,
                                    IsOwnCourse = true,
                                    Machine = player
                                        .Service<Server.Garage.Machines>()
                                        .Copy(player.Store.All<Server.MachineDocument>(player.UserId)[0]),
                                }
                        ),
                    ],
                }
            );
            // Station and host point at each other: the station names its host, and the host's own
            // document must name the station.
            TravellerDocument traveller = player.Service<Server.Stations.Stations>().Of(host);
            traveller.StationId = OWN_STATION;
            player.Store.Save(traveller);
        });

    /// <summary>
    /// The client learns of the rally from the news in the pit box, so the way leads through there
    /// before the station opens.
    /// </summary>
    [Fact]
    public void Who_calls_for_the_rally_reads_which_sections_the_race_needs()
    {
        // The course has to lack a kind of section that the rally asks for; otherwise the second
        // message below would have no cause.
        const int WITHOUT_WAVES = 1010;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID, WITHOUT_WAVES);
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene(); // the news there tell of the rally
        m_game.Come(SceneID.Pitbox);
        UgcStationMain.ChangeScene(OWN_STATION);
        Tap("m_set_stamprally_ad_button_display");
        m_game.See("at least 1 of each");
        Tap("OK");
        m_game.See("lacks some of these sections");
    }

    /// <summary>
    /// Covers two ways for a liked race to vanish: it is deleted alone, or its whole station goes.
    /// Each has its own message and leads to its own screen.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_like_for_what_has_gone_is_answered_once(bool is_station_gone)
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID + 1, 1002);
        int machine = (int)m_game.Ask(Api.MachineMachineList, new()).machineList[0].machineId;
        // Enters through the interface of the server instead of the screens, so the question about
        // liking can be opened without driving the race.
        RaceEntry entry = m_game.Ask(Api.RaceUgcBattleEntryRace, new() { machineId = machine, ugcId = OWN_RACE }).raceEntry!;
        // No station screen was opened before, so the current station has to be named by hand.
        UgcStationDataStockHolder.GetInstance().CurrentStationId = OWN_STATION;
        UgcRaceNice
            .OpenScene(new UgcRaceInfo { ugcId = OWN_RACE, courseCreatorType = 1 }, MenuRaceSelectManager.GetInstance(), entry)!
            .AddFinishedEvent(static _ => UgcStationMain.ChangeScene(OWN_STATION)); // as after a race
        m_game.Come(SceneID.UgcRaceNice);
        Tap("m_obj_button_nice");
        // The race goes between the tap on the like and its confirmation: the screen still offers
        // what the server no longer has.
        m_game.OnServer(player =>
        {
            StationDocument station = player.Store.Find<StationDocument>(0, OWN_STATION)!;
            station.Races.Clear();
            if (is_station_gone)
                player.Store.Delete(station);
            else
                player.Store.Save(station);
        });
        Tap("m_obj_button_ok");
        m_game.See(is_station_gone ? "This station no longer exists." : "This race no longer exists.");
        m_game.Wait(60);
        Tap("OK");
        // If only the race is gone, the question still stands after the message and has to be
        // closed; if the station is gone, it leaves by itself.
        if (!is_station_gone)
            Tap("m_obj_button_ok");
        m_game.Come(is_station_gone ? SceneID.UgcMap : SceneID.UgcStationMain);
        // A second message or a further change of scene would show up during this pause, and the
        // two checks below would catch it.
        m_game.Wait(300);
        Assert.Equal(is_station_gone ? SceneID.UgcMap : SceneID.UgcStationMain, m_game.Scene.SceneID);
        Assert.Null(ScreenSearch.FindTouchable(m_game.App, "OK"));
    }

    /// <summary>
    /// Both cases act on a race that the client still lists: one tries to delete it, the other
    /// tries to put it first. Either try must end with the same message and take the race off the
    /// list.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_race_that_was_deleted_on_another_device_leaves_the_list_with_the_next_try(bool is_to_be_deleted)
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID, 1002, 1004);
        m_game.ReadPlayer();
        UgcStationMain.ChangeScene(OWN_STATION);
        Tap("My races");
        m_game.See("Round 2");
        // Goes to the server directly, as another device would, so the list on the screen still
        // holds Round 2.
        m_game.Ask(Api.UgcDelete, new() { ugcId = OWN_RACE + 1 });
        if (is_to_be_deleted)
        {
            // The plates stand in the order of the slots, so index 1 is Round 2, the race that was
            // just deleted.
            m_game.Scene.GameObject.GetComponentsInChildren<UgcCoursePlate>().ElementAt(1).OnClickedDelete();
            m_game.See("Delete this race?");
            Tap("OK");
        }
        else
        {
            Tap("Which race comes first?");
            m_game.See("2: Round 2");
            Tap("2: Round 2");
        }
        m_game.See("This race doesn't exist any more.");
        Tap("OK");
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "Round 2"));
    }

    [Fact]
    public void Who_stands_at_a_station_sees_its_races_go_and_come()
    {
        const string NONE = "No race here at the moment.";
        // Holds the races while the station has none; Exchange swaps this list with the station's.
        List<StationRace> races = [];
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID, 1002);
        m_game.ReadPlayer();
        UgcStationMain.ChangeScene(OWN_STATION);
        m_game.See("Round 1");
        m_game.Wait(120); // the first look at who is there
        // The first exchange leaves the station with an empty list and no race shown, and keeps
        // Round 1 aside.
        Exchange(shown: 0);
        m_game.See(NONE);
        // The second one puts Round 1 back. No scene is changed in between, so the open screen has
        // to notice both by itself.
        Exchange(OWN_RACE);
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, NONE));

        void Exchange(long shown) =>
            m_game.OnServer(player =>
            {
                // The tuple swaps both lists in one step; the right side is read before anything
                // is assigned, so neither list gets lost.
                StationDocument station = player.Service<Server.Stations.Stations>().Get(OWN_STATION);
                (station.Races, races, station.Shown) = (races, station.Races, shown);
                player.Store.Save(station);
            });
    }

    /// <summary>
    /// The hour makes the station stale, the request for it is refused, and the screen must ask
    /// again without the player doing anything.
    /// </summary>
    [Fact]
    public void A_station_that_was_refused_at_the_hour_is_up_to_date_soon()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID, 1002);
        m_game.ReadPlayer();
        UgcStationMain.ChangeScene(OWN_STATION);
        m_game.See("Round 1");
        m_game.Wait(120); // the first look at who is there
        int refused = 0;
        // Counts while it refuses: other paths stop at the first half of the condition, and for
        // the home request ++refused > 0 holds from the first one on.
        m_game.Refuse(command => command == Api.UgcStationHome.Path && ++refused > 0);
        m_game.Time.Skip(TimeSpan.FromHours(1));
        // Noted after the skip, so only an answer that came after the hour can satisfy the last
        // wait.
        long hour = TimeUtility.GetNowUnixTime();
        m_game.Wait(120);
        // Without a refusal the test would prove nothing, since the request might not have been
        // sent at all.
        Assert.NotEqual(0, refused);
        m_game.Refuse(null);
        m_game.FramesUntil(() => UgcStationDataStockHolder.GetInstance().Home.GetLastSyncDate() >= hour, 6000);
    }

    [Fact]
    public void An_event_that_ends_leaves_the_list_that_stands()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID, 1002);
        // The event is over but its results still count: it ran from 900 to 800 seconds ago, and
        // the results stay for another 600 seconds.
        m_game.OnServer(static player =>
        {
            StationDocument station = player.Store.Find<StationDocument>(0, OWN_STATION)!;
            station.Races[0].Event = new StationEvent
            {
                PlanId = 1,
                Name = "Crumb chase",
                Start = player.Now - 900,
                Finish = player.Now - 800,
                ResultEnd = player.Now + 600,
            };
            player.Store.Save(station);
        });
        m_game.ReadPlayer();
        UgcStationMain.ChangeScene(OWN_STATION);
        Tap("My races");
        m_game.See("Crumb chase");
        // Eleven minutes are 660 seconds, just past the 600 for which the results stay. The list
        // is not opened again, so it has to drop the event while it stands.
        m_game.Time.Skip(TimeSpan.FromMinutes(11));
        m_game.See("Race details");
        Tap("Race details");
        m_game.See("No rules");
    }

    /// <summary>
    /// The station's host is the player himself, which is the only thing that should keep the like
    /// button away.
    /// </summary>
    [Fact]
    public void Nobody_is_asked_to_like_his_own_race()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID, 1002);
        m_game.ReadPlayer();
        UgcStationDataStockHolder.GetInstance().CurrentStationId = OWN_STATION;
        UgcRaceNice.OpenScene(
            new UgcRaceInfo { ugcId = OWN_RACE, courseCreatorType = 1 },
            MenuRaceSelectManager.GetInstance(),
            new RaceEntry()
        );
        m_game.Come(SceneID.UgcRaceNice);
        // The OK button shows that the screen has been built; a like button that merely came late
        // would still turn up during the pause after it.
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "m_obj_button_ok") is not null);
        m_game.Wait(30);
        Assert.Null(ScreenSearch.FindTouchable(m_game.App, "m_obj_button_nice"));
    }

    [Fact]
    public void Free_places_that_nobody_can_tell_now_are_found_at_the_next_try()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        // Only the file with the free places is refused, so the map itself goes on loading.
        WebRequest.Faults = static address =>
            address.Contains(Protocol.Definitions.UgcMap.EMPTY_SYMBOL_LIST_FILE_NAME) ? WebFault.Refused : WebFault.None;
        Tap("Free places");
        m_game.See("The free places can't be looked up");
        // With the line sound again, the second tap has to send a new request and not repeat the
        // failure it remembers.
        WebRequest.Faults = null;
        Tap("OK");
        Tap("Free places");
        m_game.Come(SceneID.UgcStationList);
    }

    [Fact]
    public void Stations_whose_documents_got_lost_stand_in_the_list_all_the_same()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        HashSet<string> lost = [];
        // Add is true only for an address not met before, so each document is refused once and a
        // second try gets through. The part after the question mark is cut off, so a repeated
        // request with another query counts as the same document.
        WebRequest.Faults = address => address.Contains("/symbols/") && lost.Add(address.Split('?')[0]) ? WebFault.Refused : WebFault.None;
        UgcStationDataListPopular stations = DataAsset.Get<UgcStationDataListPopular>();
        stations.Synchronize();
        // The list is complete before the documents of its symbols are, so the wait covers both.
        m_game.FramesUntil(() => stations.IsSynchronized() && !DataAsset.Get<UgcStationSymbolDataStock>().IsSynchronizing());
        // Proves that documents were refused at all; an empty set would let the check below pass
        // for nothing.
        Assert.NotEmpty(lost);
        Assert.Equal(stations.PlaceCount, stations.CurrentRequestedCount);
    }

    [Fact]
    public void A_list_that_is_asked_for_again_names_each_station_once()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcStationDataListNewEvent events = DataAsset.Get<UgcStationDataListNewEvent>();
        UgcStationDataListPopular stations = DataAsset.Get<UgcStationDataListPopular>();
        Read();
        // Marks the lists stale without emptying them, so a second reading that merely added its
        // answer would name stations twice.
        UserDataHolder.SetDirtyAll(); // as on a new day
        Read();
        // Distinct keeps the first of equal entries in their order, so both sides agree only if
        // nothing stands in the list twice.
        Assert.Equal(events.StationInfoList.Distinct(), events.StationInfoList);
        // After two readings the count is still one page of 20 and not 40; the next page comes
        // only when SynchronizeMore asks for it.
        Assert.Equal(20, stations.PlaceCount);
        stations.SynchronizeMore();
        m_game.FramesUntil(stations.IsSynchronized);
        Assert.Equal(40, stations.StationInfoList.Distinct().Count());

        // Waits for the symbols' documents too, so the next reading doesn't begin while they are
        // still on their way.
        void Read()
        {
            events.Synchronize();
            stations.Synchronize();
            m_game.FramesUntil(() =>
                events.IsSynchronized() && stations.IsSynchronized() && !DataAsset.Get<UgcStationSymbolDataStock>().IsSynchronizing()
            );
        }
    }

    [Fact]
    public void The_first_look_at_the_map_shows_where_the_stamps_are()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        PitBoxScene.ChangeScene();
        m_game.Come(SceneID.MissionBeginner); // behind the first day's gift
        UgcMap.ChangeScene();
        m_game.Come(SceneID.UgcMap);
        // The balloons have to come without a touch on the map; more than two must stand there
        // before 600 runs out.
        m_game.FramesUntil(() => m_game.Scene.GameObject.GetComponentsInChildren<SymbolObjectBalloon>().Count() > 2, 600);
    }

    /// <summary>
    /// The line is dead only while the map moves to a new region. When it is back, nobody touches
    /// the map, so the missing marks have to be asked for again by the map itself.
    /// </summary>
    [Fact]
    public void Marks_that_a_dead_line_kept_back_come_by_themselves()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        m_game.Come(SceneID.UgcMap);
        MapObjectManager map = UgcMap.GetFacade()!.MapManager;
        m_game.FramesUntil(() => map is { IsInitialized: true, IsFetching: false });
        int here = map.GetNearestSymbol()!.latitude;
        // Looks for the official place farthest north or south of here, so that its marks can't
        // have been loaded with the first view. The cast to long keeps the difference from
        // overflowing.
        UgcSymbolMaster far = MasterDataHolder
            .MasterDataUgcSymbol!.Rows.Where(static place => GeoCodeUtility.IsOfficialSymbol(place))
            .MaxBy(place => Math.Abs((long)place.latitude - here))!;
        m_game.SwitchServer(false);
        map.MoveMap(far.latitude, far.longitude);
        m_game.Wait(60);
        m_game.FramesUntil(() => !map.IsFetching);
        // First makes sure that the mark is missing; if it were there already, its coming later
        // would say nothing.
        Assert.Null(map.GetSymbolObjectTransform(far.symbolId));
        m_game.SwitchServer(true);
        m_game.FramesUntil(() => map.GetSymbolObjectTransform(far.symbolId) is not null);
    }

    /// <summary>
    /// One mark is followed through a drag, a drag back, two pinches and the wheel, and its place
    /// on the screen is compared after each. Then the marks are touched one by one, and last the
    /// list lies over the map.
    /// </summary>
    [Fact]
    public void The_map_follows_the_hand_and_every_mark_answers()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        m_game.Come(SceneID.UgcMap);
        MapObjectManager map = UgcMap.GetFacade()!.MapManager;
        // The drags and touches need several marks on the screen, and these come only as their
        // documents arrive.
        m_game.FramesUntil(() => Marks().Count > 3);
        m_game.Wait(60);

        Vector2 middle = m_game.App.Window.Size / 2;
        int mark = Nearest().ID;
        // The place before anything moves; the drag back and the pinch back are both measured
        // against it.
        Vector2 from = Head(mark),
            way = new(60, 90);
        Drag(new Vector2(90, 250), way); // beside the frame, too
        Assert.True(Vector2.Distance(from + way, Head(mark)) < 12, $"{from} {way} {Head(mark)}");
        // The way is about 108 long, so 90 steps move the finger by only about 1.2 each. It starts
        // on a mark, and so slow a start must not be taken for a tap that opens the list.
        Drag(Head(mark), -way, steps: 90); // a slow hand that happens to take the map at a mark moves it too
        Assert.True(Vector2.Distance(from, Head(mark)) < 12, $"{from} {Head(mark)}");
        Assert.False(SceneStock.Contains(SceneID.UgcStationList));

        Vector2 beside = Head(mark) + new Vector2(30, 0);
        float zoom = map.CurrentZoom;
        // The fingers go from 60 to 90 on either side of the middle, one and a half times as far
        // apart. A zoom level doubles the scale, so the zoom grows by log2(1.5), about 0.58.
        Pinch(60, 90, steps: 90); // a slow hand again
        Assert.Equal(zoom + MathF.Log2(1.5f), map.CurrentZoom, 0.03f);
        // The opposite pinch must bring back both the zoom and the place of the mark, this time
        // with a quick hand.
        Pinch(90, 60, steps: 10);
        Assert.Equal(zoom, map.CurrentZoom, 0.03f);
        Assert.True(Vector2.Distance(from, Head(mark)) < 12, $"{from} {Head(mark)}");

        // The wheel turns 30 beside the mark. If the map zooms about the mouse, the mark stays
        // near it; zooming about the middle could carry it away.
        m_game.App.Input.TurnWheel(beside, Vector2.UnitY);
        m_game.Wait(60);
        Assert.True(map.CurrentZoom > zoom);
        Assert.False(SceneStock.Contains(SceneID.UgcStationList));
        Assert.True(Vector2.Distance(beside, Head(mark)) < 90, "The map zooms about the mouse.");

        // The part of the screen without buttons, in units of the interface so that it fits the
        // window's size. A mark outside could lie under a key, and the touch would hit that
        // instead.
        var free_of_keys = Rect.FromMinMax(middle - new Vector2(490, 550) * m_game.Unit, middle + new Vector2(330, 600) * m_game.Unit);
        foreach (SymbolData one in Marks())
        {
            if (!free_of_keys.Contains(Head(one.ID)))
                continue;
            // The place is worked out anew for each mark, because opening and closing the list may
            // move the map.
            m_game.Touch(Head(one.ID));
            m_game.FramesUntil(static () => SceneStock.Contains(SceneID.UgcStationList) && !SceneStock.IsLoadingScene);
            UgcStationList.GetFacade()!.CloseScene();
            m_game.Come(SceneID.UgcMap);
            m_game.Wait(60);
        }

        m_game.Touch(Head(Nearest().ID));
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.UgcStationList) && !SceneStock.IsLoadingScene);
        m_game.Wait(60);
        // While the list is open the wheel must not close it, but a drag over the map, just below,
        // must.
        m_game.App.Input.TurnWheel(middle, Vector2.UnitY);
        m_game.Wait(60);
        Assert.True(SceneStock.Contains(SceneID.UgcStationList));
        Drag(middle, way);
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.UgcStationList));

        List<SymbolData> Marks()
        {
            List<SymbolData> shown = [];
            map.CollectVisibleSymbolData(shown);
            return shown;
        }

        // Judges by where the marks appear on the screen and not by their coordinates on the map.
        SymbolData Nearest() => Marks().MinBy(one => Vector2.Distance(Head(one.ID), middle))!;

        // The picture's upper half, where everybody points.
        Vector2 Head(int symbol)
        {
            // The mark has to be on the map, or there is no transform to look in; the first
            // enabled image is taken as the pin.
            Image pin = map.GetSymbolObjectTransform(symbol)!.GetComponentsInChildren<Image>().First(static image => image.Enabled);
            Rect place = m_game.App.Interface.ScreenPlace(pin.RectTransform!);
            // A pin at (100, 200) that is 40 wide and 50 high gives (120, 230).
            return place.Min + place.Size * new Vector2(0.5f, 0.6f);
        }

        void Pinch(float aside, float to, int steps)
        {
            // Makes two passes more than there are steps: with 10 steps, pass 0 puts the fingers
            // down, 1 to 10 move them and 11 lifts them. Min keeps the last pass at the end point,
            // so the fingers don't jump as they lift.
            for (int step = 0; step <= steps + 1; step++)
            {
                var half = new Vector2(float.Lerp(aside, to, Math.Min(1, (float)step / steps)), 0);
                TouchPhase phase =
                    step == 0 ? TouchPhase.Began
                    : step > steps ? TouchPhase.Ended
                    : TouchPhase.Moved;
                // Both fingers move within the same pass and lie evenly about the middle, so the
                // pinch changes the zoom without dragging the map along.
                m_game.App.Input.Touch(0, middle - half, phase);
                m_game.App.Input.Touch(1, middle + half, phase);
                m_game.Wait(1);
            }
            m_game.Wait(60);
        }

        void Drag(Vector2 at, Vector2 by, int steps = 10)
        {
            m_game.App.Input.Touch(0, at, TouchPhase.Began);
            m_game.Wait(2);
            for (int step = 1; step <= steps; step++)
            {
                // The last step lands exactly on the end of the way: with 10 steps, step 5 is
                // halfway and step 10 is at + by.
                m_game.App.Input.Touch(0, at + by * step / steps, TouchPhase.Moved);
                m_game.Wait(1);
            }
            // The finger rests before it lifts, and the map gets time to come to a stop before
            // anyone measures.
            m_game.Wait(5);
            m_game.App.Input.Touch(0, at + by, TouchPhase.Ended);
            m_game.Wait(60);
        }
    }

    [Fact]
    public void No_name_on_the_map_covers_another_or_a_mark()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        m_game.Come(SceneID.UgcMap);
        int most = 0;
        // Three zooms, since the marks stand closer or wider apart at each and the names have to
        // find room anew.
        foreach (float zoom in (float[])[9.2f, 10, 11])
        {
            UgcMap.GetFacade()!.MapManager.StartMapZoom(zoom, 0.1f);
            m_game.Wait(180);
            SymbolObject[] marks = m_game.Scene.GameObject.GetComponentsInChildren<SymbolObject>();
            // Starts with the pins, cut down to their solid part: a pin 40 wide and 50 high counts
            // as 20 wide, 10 in from the left, and 45 high. The pattern with var matches every
            // value, so the default is not reached.
            List<Rect> places =
            [
                .. marks.Select(mark =>
                    Place(mark.GetComponentsInChildren<Image>().First(static image => image.Enabled)) is var pin
                        ? new Rect(pin.X + pin.Width / 4, pin.Y, pin.Width / 2, pin.Height * 0.9f)
                        : default
                ),
            ];
            // Only names that are really shown count; labels that were hidden for lack of room are
            // passed over.
            foreach (Label name in marks.SelectMany(static mark => mark.GetComponentsInChildren<Label>()))
                if (name is { GameObject.Name: "m_name_text", GameObject.ActiveInHierarchy: true })
                {
                    Rect place = Place(name);
                    // Each name is held against the pins and against the names before it, and only
                    // then joins them, so every pair is compared once and no name is compared with
                    // itself.
                    Assert.DoesNotContain(places, place.Overlaps);
                    places.Add(place);
                }
            // The list holds pins and names, so taking away the number of marks leaves the names.
            most = Math.Max(most, places.Count - marks.Length);
        }
        // A map that hid nearly every name would pass the checks above, so at least one zoom has
        // to show more than six.
        Assert.True(most > 6, $"{most} names");

        Rect Place(Graphic of) => m_game.App.Interface.ScreenPlace(of.RectTransform!);
    }

    [Fact]
    public void A_list_of_stations_shows_their_courses_as_often_as_it_is_asked()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        Tap("Bakery Bend");
        // The second round is the point: the button is tapped twice in each, once to show the
        // courses and once to hide them, and the pictures have to come back.
        for (int look = 0; look < 2; look++)
        {
            Tap("m_obj_disp_button");
            m_game.FramesUntil(static () =>
                UgcStationList
                    .GetFacade()!
                    .GetComponentsInChildren<Image>()
                    .Any(static image => image.GameObject is { Name: "m_course_image", ActiveInHierarchy: true })
            );
            Tap("m_obj_disp_button");
        }
    }

    /// <summary>
    /// The first search succeeds and fills the list; the second is refused. The old station must be
    /// gone then, and the list must not count as up to date.
    /// </summary>
    [Fact]
    public void A_refused_search_doesnt_show_what_the_last_one_found()
    {
        UgcStationDataListByIds found = DataAsset.Get<UgcStationDataListByIds>();
        m_game.LogInWithMachine();
        Search(1);
        m_game.FramesUntil(() => found.StationInfoList.Count == 1);
        m_game.Refuse(static path => path == "ugc/station/list/ids");
        Search(2);
        Tap("OK"); // the refusal
        Assert.Empty(found.StationInfoList);
        Assert.False(found.IsSynchronized());

        void Search(long station)
        {
            found.StationId = station;
            found.Synchronize();
        }
    }

    [Fact]
    public void A_filtered_list_goes_on_and_a_refused_one_says_nothing()
    {
        UgcStationListContents contents = DataAsset.Get<UgcStationListContents>();
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        m_game.Come(SceneID.UgcMap);
        // Opens the list as a search, because the filter button is tapped there.
        UgcStationList.AddSceneAsSearch(UgcStationListContents.ListGroup.Type.SearchGroup);
        m_game.Come(SceneID.UgcStationList);
        contents.SelectContentType = UgcStationListContents.ContentType.New;
        Tap("m_obj_filter_button");
        m_game.Wait(60);
        // The filter dialog lies on top of the others, so its scroll view is the last one found.
        ScrollView choices = DialogRoot.GetInstance!.GetComponentsInChildren<ScrollView>().Last();
        // Scrolls to one end for the first choice and to the other for the second, since a tap
        // needs its target on the screen.
        choices.NormalizedPosition = Vector2.Zero;
        Tap("No places");
        choices.NormalizedPosition = Vector2.One;
        Tap("Tavrin Bay");
        Tap("OK");
        // More than 20 means that the list went on past its first page with the filter still set.
        m_game.FramesUntil(static () => DataAsset.Get<UgcStationDataListNew>().StationInfoList.Count > 20);

        m_game.Refuse(static path => path == "ugc/station/list/kind");
        contents.SelectContentType = UgcStationListContents.ContentType.Popular;
        Tap("OK");
        // Leaves time for the list to ask by itself again and bring the refusal a second time. It
        // must neither do that nor claim that there are no stations, which it can't know.
        m_game.Wait(600);
        Assert.Null(ScreenSearch.FindTouchable(m_game.App, "OK"));
        Assert.False(ScreenSearch.IsShown(m_game.App, "No stations here."));
        m_game.Refuse(null);
        // The refused list isn't asked for again while it stands; going to another tab and back
        // does that.
        Tap("On the rise");
        Tap("Popular");
        m_game.FramesUntil(static () => DataAsset.Get<UgcStationDataListPopular>().StationInfoList.Count > 0);
    }

    /// <summary>
    /// The way back is what counts: from the list of events to the map, and from the world's stages
    /// to the map as well, not to the world's own screens.
    /// </summary>
    [Fact]
    public void An_event_of_the_world_is_found_at_the_stations_and_leads_back()
    {
        m_game.LogInWithMachine();
        m_game.ClearMaps(1010);
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        m_game.Tap("Events");
        m_game.See("Stages");
        Back(); // closes the list, not the map
        m_game.Tap("Events");
        m_game.Tap("Stages");
        m_game.Come(SceneID.WorldSelectStage);
        Back();
        m_game.Come(SceneID.UgcMap);

        // The pauses on both sides let a screen finish opening before the key is pressed and
        // finish closing before the next tap.
        void Back()
        {
            m_game.Wait(30);
            m_game.PressBack();
            m_game.Wait(30);
        }
    }

    [Fact]
    public void What_is_on_at_the_stations_stands_above_their_lists()
    {
        m_game.LogInWithMachine();
        m_game.ClearMaps(1010, 1020);
        m_game.SkipLessons();
        PitBoxScene.ChangeScene();
        // The banners are asked for in the pit box, so the map must not open before that request
        // is made.
        m_game.FramesUntil(static () => DataAsset.Get<BannerList>().FlagRequested);
        UgcMap.ChangeScene();
        m_game.Tap("Favourites");
        m_game.See("No favourites yet");
        // Checked only once the words of the empty list are there, since on a list still loading a
        // missing banner would mean nothing.
        Assert.Null(ScreenSearch.FindTouchable(m_game.App, "m_image_banner_next"));
        m_game.Tap("Find");
        m_game.Tap("m_image_banner_next");
        // The banner has to take the list away with it, not open something behind it.
        m_game.FramesUntil(static () => UgcStationList.GetFacade() is null);
    }

    [Fact]
    public void A_banner_leads_from_a_station_to_the_map_and_its_marks_open_a_list_there()
    {
        m_game.LogInWithMachine();
        m_game.ClearMaps(1010, 1020);
        m_game.SkipLessons();
        PitBoxScene.ChangeScene();
        m_game.FramesUntil(static () => DataAsset.Get<BannerList>().FlagRequested);
        // Begins at a station and not on the map, so the banner has to change the scene before the
        // rally's lesson can speak there.
        UgcStationMain.ChangeScene(1);
        m_game.See("The Old Depot");
        m_game.Tap("Find");
        m_game.Tap("m_image_banner_next");
        Listen("Stamp rally!");
        // After the banner's lesson the marks have to answer again: the tap opens a list, and the
        // next one a station from it.
        m_game.Tap("Market Hall");
        m_game.Tap("m_owner_name_text");
    }

    [Fact]
    public void The_weekend_tournament_is_entered_from_the_map()
    {
        m_game.Time.Skip(TimeSpan.FromDays(5)); // Saturday
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcMap.ChangeScene();
        m_game.Come(SceneID.Talk);
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Talk));
        m_game.Tap("Marbleford"); // in another region
        m_game.Tap("Ash Moor");
        // Two regions were tapped one after the other, yet only one box is valid: the second
        // choice takes the place of the first.
        Assert.Single(DialogRoot.GetInstance!.GetComponentsInChildren<CheckBox>(), static region => region.IsValid());
        foreach (string key in (string[])["OK", "OK", "OK", "OK"])
            m_game.Tap(key); // chosen, sure, entered, the gift
        m_game.FramesUntil(static () => UserDataHolder.UgcTournamentInfo.EntryedAreaId == 2);
    }

    /// <summary>
    /// Two things want to speak on the map at once, the rally's lesson and the tournament. The
    /// lesson goes first, and the tournament has to wait for the next visit without pulling the
    /// player away from the station he chose.
    /// </summary>
    [Fact]
    public void A_lesson_on_the_map_puts_the_tournament_off_and_not_the_way_to_a_station()
    {
        m_game.Time.Skip(TimeSpan.FromDays(5)); // Saturday
        m_game.LogInWithMachine();
        m_game.ClearMaps(1010, 1020);
        m_game.OnServer(static request => request.Happenings.Raise("visited")); // the first time, which opens lessons
        PitBoxScene.ChangeScene();
        m_game.Wait(100);
        m_game.LeaveLessons(Protocol.Definitions.Tutorial.UGC_STAMP_RALLY);
        UgcMap.ChangeScene();
        Listen("Stamp rally!");
        Tap("Bakery Bend");
        Tap("m_owner_name_text");
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.UgcStationMain));
        m_game.Wait(120);
        // A tournament notice that had only been delayed would have taken the player back to the
        // map by now.
        Assert.True(SceneStock.IsActiveScene(SceneID.UgcStationMain));
        UgcMap.ChangeScene();
        m_game.See("The station tournament is open");
    }

    /// <summary>Both need the one model of a course.</summary>
    [Fact]
    public void A_look_at_a_course_delays_its_picture_and_no_more()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcStationMain.ChangeScene(131);
        m_game.Come(SceneID.UgcStationMain);
        m_game.See("Race here");
        UgcStationMain station = UgcStationMain.GetFacade()!;
        station.OnClickedButtonRaceDialog(); // asks for the other courses' pictures
        station.OnClickedButtonHide();
        m_game.Come(SceneID.RaceSelectPreview);
        // Noted while the preview is open; it can't be zero, or the comparison below would hold
        // for nothing.
        int waiting = station.GetThumnailQueueSize();
        Assert.NotEqual(0, waiting);
        m_game.Wait(60);
        // The preview holds the model, so not one picture may be made meanwhile; after it closes,
        // the queue has to run empty.
        Assert.Equal(waiting, station.GetThumnailQueueSize());
        Tap("m_close_button_obj");
        m_game.FramesUntil(() => station.GetThumnailQueueSize() == 0);

        // Nor does one from which the player is called away.
        Footer.ChangeScene("course_edit");
        m_game.Come(SceneID.CourseEditTop);
        MenuRaceSelectPreview.OpenScene(ExampleRace.Run(1001, 1, ["A"]).Record.courseData);
        m_game.Come(SceneID.RaceSelectPreview);
        // Leaves through the footer instead of the close button, so the preview must hand back the
        // model when it is torn down as well.
        Footer.ChangeScene("pvp_course");
        m_game.Come(SceneID.PvpTop);
        m_game.FramesUntil(static () => ModelCourse.GetFacade() is { IsFree: true }, 600);
    }

    /// <summary>An official station clears its track for the tournament, and opens it by itself.</summary>
    [Fact]
    public void A_station_waits_for_the_tournament()
    {
        const long OFFICIAL = 131;
        const int AREA = 1; // around the station
        // Jumps to 600 seconds before the start: if it is 7200 seconds away, the clock skips 6600.
        m_game.OnServer(server =>
            m_game.Time.Skip(TimeSpan.FromSeconds(server.Server.Stations.Tournament(server.Now).Start - 600 - server.Now))
        );
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        LocalData.GetInstance()!.UgcTournamentEntryCloseAt = long.MaxValue; // he knows of it
        UgcUtility.RequestUgcTournamentEntry(AREA, on_finished: null);
        UgcStationMain.ChangeScene(OFFICIAL);
        m_game.See("The official tournament begins soon");
        // 660 seconds later the tournament has been running for a minute. The station stays open
        // meanwhile, so it has to change by itself.
        m_game.Time.Skip(TimeSpan.FromMinutes(11));
        Tap("m_button_race_dialog");
        m_game.See("Course record");
        m_game.See("Official tournament");
    }

    [Fact]
    public void A_station_without_its_keeper_sends_guests_away_and_is_set_up_again_elsewhere()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Teach(40_000);
        ApiTavrinRequestUgcStationCreate place = new() { symbolIconId = 20001, name = "Corner Post" };
        long abandoned = 0;
        m_game.OnServer(request =>
        {
            Server.GameServer server = request.Server;
            // Looks among the server's own people for a station without a keeper; First throws if
            // there is none.
            abandoned = server.People.All.Select(server.Stations.Of).First(static station => station is { IsGhost: true })!.Id;
            // Music and place are looked up on the server, because the request needs numbers that
            // exist and a symbol on which nothing stands.
            place.bgmId = server.Masters.Rows<BgmMaster>().First(static music => music.flag == 1).bgmId;
            place.symbolId = server.Masters.Rows<UgcSymbolMaster>().First(symbol => server.Stations.On(symbol.symbolId) is null).symbolId;
        });
        UgcStationMain.ChangeScene(abandoned);
        m_game.See("Nobody looks after this station");
        Tap("OK");
        m_game.Come(SceneID.UgcMap);

        long own = m_game.Ask(Api.UgcStationCreate, place).stationId;
        // Turns the new station into one that has lost its place: it is marked as a ghost, and
        // without its key it no longer holds the symbol.
        m_game.OnServer(request =>
        {
            StationDocument station = request.Store.Find<StationDocument>(0, own)!;
            station.IsGhost = true;
            station.Key = null;
            request.Store.Save(station);
        });
        // The client still has the answer from before. The cached response has to go first, or
        // marking the record stale could bring the old one back.
        UserDataHolder.UserInfo.DiscardHTTPResponseCache();
        UserDataHolder.UserInfo.SetDirty();
        UserDataHolder.UserInfo.Synchronize();
        m_game.FramesUntil(UserDataHolder.UserInfo.IsSynchronized);
        UgcMap.ChangeScene();
        m_game.See("Your station lost its place");
        foreach (string key in (string[])["OK", "Free places", "Move here", "OK", "OK", "OK", "OK"])
            Tap(key);
        // The number is the same as before, so the station was moved and not founded anew.
        m_game.FramesUntil(() => UserDataHolder.UserInfo.Body?.myStationId == own);
    }

    [Fact]
    public void A_noted_event_tells_its_result()
    {
        // Moves the clock to an hour at which the station has an event to enter; the taps below
        // depend on it.
        m_game.Time.Skip(TimeSpan.FromHours(60));
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcStationMain.ChangeScene(1); // The Old Depot
        foreach (
            string key in (string[])
                ["here besides you", "OK", "m_button_race_dialog", "To the event", "m_obj_button_entry", "Enter race", "OK"]
        )
            m_game.Tap(key);
        m_game.Come(SceneID.UgcRaceNice);
        foreach (string key in (string[])["m_notice_event_button", "OK", "OK", "m_obj_button_ok"])
            m_game.Tap(key);
        LookAtStamp();
        Tap("m_button_race_dialog");
        Tap("To the event");
        m_game.Come(SceneID.UgcRaceInfo);
        m_game.See("For every race");
        Assert.DoesNotContain(m_game.Scene.GameObject.GetComponentsInChildren<Transform>(), static node =>
            node.GameObject.Name == "m_pit_image"
        ); // no reward is built into a machine

        // A day later the event is over, so the ranking that is opened now belongs to the past and
        // the day's change interrupts the screen.
        m_game.Time.Skip(TimeSpan.FromHours(24));
        m_game.Tap("m_ranking_button");
        m_game.Tap("m_obj_back_mode_button_back");
        foreach (string key in (string[])["OK", "OK"]) // a new day: home, with its gifts
            m_game.Tap(key);
        UgcMap.ChangeScene();
        m_game.HearAdvice(); // on the rally
        // The result is looked for by way of the noted events, which is where the note taken
        // before the race has to turn up.
        foreach (string key in (string[])["Favourites", "Noted events", "The Old Depot"])
            m_game.Tap(key);
        m_game.See("THE RESULT IS OUT");
        m_game.Come(SceneID.WorldRanking);
        m_game.Tap("Ranking rewards");
        m_game.See("For the keeper");
    }

    [Fact]
    public void A_noted_event_goes_with_its_station()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        int place = m_game.Ask(Api.UgcStationListIds, new() { stationIds = [1] }).symbolIdList[0];
        // The note names station 1001 at a place where station 1 stands. Its last time lies a day
        // ahead, so if it disappears, that is because of the station and not because it has run
        // out.
        long now = TimeUtility.GetNowUnixTime();
        CacheDataHolder.UgcStationNoticeEvent.Add(place, 1001, now - 900, now - 300, now + 86400); // another one stands there by now
        UgcMap.ChangeScene();
        Tap("Favourites");
        Tap("Noted events");
        m_game.FramesUntil(static () => CacheDataHolder.UgcStationNoticeEvent.Count() == 0);
    }

    [Fact]
    public void A_station_that_is_home_no_longer_stays_on_the_screen()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Ask(Api.UgcStationFavoriteAdd, new() { stationId = 1 });
        // Two steps make a station the home: first it becomes a favourite, then a regular one.
        // ReadPlayer then tells the client.
        m_game.Ask(Api.UgcStationRegular, new() { stationId = 1 });
        m_game.ReadPlayer();
        UgcStationMain.ChangeScene(1);
        Tap("m_station_favorate_on_button");
        Tap("OK");
        m_game.FramesUntil(static () => !UgcStationDataStockHolder.GetInstance().HasHomeStation);
        // Only the mark as home may go; the station that the player is looking at must keep its
        // contents.
        Assert.Equal("The Old Depot", UgcStationDataStockHolder.GetInstance().Home.Body?.name);
    }

    [Fact]
    public void A_station_that_nobody_could_tell_of_isnt_shown_as_the_last_one()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        UgcStationMain.ChangeScene(1);
        m_game.See("The Old Depot");
        // The first station has been loaded by now, so its contents are at hand and could wrongly
        // be shown for the second.
        m_game.Refuse(static path => path == "ugc/station/home");
        UgcStationMain.ChangeScene(2);
        Tap("OK"); // the refusal
        m_game.Refuse(null);
        m_game.Come(SceneID.UgcMap);
    }

    /// <summary>
    /// Follows one keeper from the empty place to a race and its event, with a refused request, a
    /// start that passes meanwhile and a visit to the chat on the way. Every part builds on the one
    /// before, so a tap that fails early stops the rest.
    /// </summary>
    [Fact]
    public void An_own_station_is_founded_and_gets_a_race_with_an_event()
    {
        m_game.LogInWithMachine();
        m_game.Teach(40_000);
        m_game.ReadPlayer();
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
        Tap("No top motors");
        Tap("OK");
        Tap("OK"); // it needs a test run
        Tap("Enter race");
        Tap("OK"); // what it will be
        Tap("OK"); // with these settings?
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        // The test run ends in the list of races, so its coming shows that the race was accepted.
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.UgcRaceList));
        Assert.Equal("Round the table", Race.name);

        // Pays for the event's fee. The coins are given on the server, so the client's purse has
        // to be marked stale afterwards.
        m_game.OnServer(static owner => owner.Ledger.Give(Protocol.Definitions.Item.MONEY_COIN, 50_000));
        MenuUtility.SetDirty(Protocol.Definitions.Item.MONEY_COIN);
        m_game.Refuse(static path => path == "ugc/timeAttackPlanList");
        Tap("m_no_event_display");
        Tap("OK"); // without plans the station is there again
        m_game.Refuse(null);
        Tap("m_no_event_display");
        Tap("m_cost1_button");
        m_game.Write("name", "Crumb chase");
        m_game.Write("description", "Fastest lap wins.");
        // The rule was chosen for the race and not for the event, so the event must have taken it
        // over.
        Assert.True(ScreenSearch.IsShown(m_game.App, "No top motors"));
        m_game.Time.Skip(TimeSpan.FromHours(1)); // its start passes meanwhile, and the next ones are offered
        // The first attempt is turned down, because the hour that passed has overtaken the chosen
        // start, and takes one OK more. The second goes through with a start that is offered anew.
        for (int attempt = 0; attempt < 2; attempt++)
        {
            Tap("OK");
            Tap("OK"); // what it will be
            Tap("OK"); // the fee
            if (attempt == 0)
                Tap("OK"); // too late
        }
        Tap("m_obj_button_create");
        // Single also checks that the failed attempt left no second event behind.
        Assert.Equal("Crumb chase", Race.timeAttack.Single().name);

        Tap("OK");
        UgcStationDataStockHolder.GetInstance().Reset(); // as when the game has just begun
        UgcMap.ChangeScene();
        m_game.Come(SceneID.UgcMap);
        Footer.ChangeScene(Footer.SceneNameType.UgcMyStation);
        m_game.See("Round the table"); // the event has yet to begin
        Assert.True(SceneStock.Contains(SceneID.UgcStationMain));

        // Guests read of it in the station's chat.
        m_game.ClearMaps(1010, 1020, 1030);
        m_game.Time.Skip(TimeSpan.FromHours(1));
        Tap("m_chat_top");
        Tap("OK"); // the rules of the house
        Tap("News");
        m_game.See("Opened a new race: Round the table");
        m_game.See("Announced a time attack: Crumb chase");
        Tap("Join");
        m_game.See("Fastest lap wins.");
        // The entry led to the race; the chat has another window for cups, and that must not open
        // for an event of a station.
        Assert.False(SceneStock.Contains(SceneID.UserCupEntryChat));
    }

    [Fact]
    public void A_new_station_can_be_named_although_an_answer_was_lost()
    {
        m_game.LogInWithMachine();
        m_game.Teach(40_000);
        m_game.ReadPlayer();
        UgcMap.ChangeScene();
        Tap("Free places");
        Tap("Build here");
        // The station is founded on the server, but the answer that would show it is refused, so
        // the client stands there without its contents.
        m_game.Refuse(static path => path == "ugc/station/home");
        Tap("OK");
        Tap("OK"); // the refusal
        m_game.Refuse(null);
        m_game.Write("Station name", "Corner Post");
        Tap("OK");
        // The name must have reached the station that was founded, although the first look at it
        // failed.
        m_game.FramesUntil(static () => UgcStationDataStockHolder.GetInstance().Home.Body?.name == "Corner Post");
    }

    /// <summary>
    /// The bar is to be seen only while the station is in front: a dialog, a list and a profile
    /// each cover it, and it comes back once they are gone.
    /// </summary>
    [Fact]
    public void The_bar_tells_what_is_said_at_each_station_while_nothing_lies_over_it()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID, 1001);
        m_game.ReadPlayer();
        UgcStationMain.ChangeScene(1);
        m_game.FramesUntil(IsTold);
        Tap("m_button_race_dialog");
        Assert.False(IsTold());
        Tap("My station"); // from one straight to the next
        m_game.FramesUntil(static () => UgcStationDataStockHolder.GetInstance().CurrentIsMyStation);
        m_game.Come(SceneID.UgcStationMain);
        m_game.Wait(120);
        Assert.True(IsTold());
        Tap("Find");
        m_game.Come(SceneID.UgcStationList);
        m_game.Wait(5);
        Assert.False(IsTold());
        Tap("Find"); // closes it
        m_game.FramesUntil(IsTold);
        Tap("m_owner_icon_parent");
        m_game.Come(SceneID.UgcStationProfile);
        m_game.Wait(5);
        Assert.False(IsTold());
        Tap("Map");
        m_game.Come(SceneID.UgcMap);
        Assert.False(IsTold());

        // FindTouchable asks whether a tap would reach the bar, so one that is still drawn under
        // another window doesn't count.
        bool IsTold() => ScreenSearch.FindTouchable(m_game.App, "m_chat_top") is not null;
    }

    /// <summary>
    /// The first race of the first entry at the current station, from the client's copy; it throws
    /// while no race is loaded.
    /// </summary>
    private static Protocol.Records.UgcRaceInfo Race => UgcUtility.GetCurrentRaceInfoList()![0].raceInfo[0];

    /// <summary>Wren says a word at each new place, and every key answers afterwards.</summary>
    [Fact]
    public void The_lessons_of_the_stations_never_hold_the_player()
    {
        m_game.LogInWithMachine();
        m_game.Teach(400_000);
        m_game.ClearMaps(1010, 1020, 1030);
        m_game.LeaveLessons(4009000, 4009100, 4009150, 4009500, 4009600, 4009900, 4010000);
        UgcMap.ChangeScene();
        Listen("Every mark is a station");
        MapObjectManager map = UgcMap.GetFacade()!.MapManager;
        m_game.FramesUntil(() => map.CurrentZoom == 8); // from the whole country to the own region
        m_game.FramesUntil(static () => MenuTutorialManager.GetInstance().ArrowObj.IsAlive()); // to a first station
        // Zooms in with no time for the movement, so that the marks stand apart before one is
        // tapped.
        map.StartMapZoom(10, 0);
        Tap("Bakery Bend");
        // The arrow has done its work with the first tap on a mark and must not point at anything
        // from then on.
        Assert.False(MenuTutorialManager.GetInstance().ArrowObj.IsAlive());
        Tap("m_owner_name_text");
        Listen("Here you race the keeper");
        Tap("Map");
        Tap("For you");
        Listen("have a challenge for you");
        Tap("Map");
        Tap("Free places");
        Listen("open a station of your own");
        Tap("Build here");
        m_game.See("OK");
    }

    [Fact]
    public void The_arrow_to_a_first_station_doesnt_stand_over_a_list()
    {
        m_game.LogInWithMachine();
        m_game.Teach(400_000);
        m_game.ClearMaps(1010, 1020, 1030);
        m_game.LeaveLessons(4009150);
        UgcMap.ChangeScene();
        // The arrow has to be there first; otherwise its absence over the list would prove
        // nothing.
        m_game.FramesUntil(static () => MenuTutorialManager.GetInstance().ArrowObj.IsAlive());
        Tap("Find");
        m_game.See("On the rise");
        Assert.False(MenuTutorialManager.GetInstance().ArrowObj.IsAlive());
    }

    [Fact]
    public void Who_has_been_at_a_station_isnt_led_to_a_first_one()
    {
        m_game.LogInWithMachine();
        m_game.Teach(400_000);
        m_game.ClearMaps(1010, 1020, 1030);
        m_game.LeaveLessons(4009000, 4009100, 4009150);
        // Opens the station without the map, so the map's first lesson is still to come although a
        // station has been visited.
        UgcStationMain.ChangeScene(1);
        m_game.See("The Old Depot");
        Tap("Map");
        Listen("Every mark is a station");
        m_game.FramesUntil(static () => UgcMap.GetFacade()!.MapManager.CurrentZoom == 8);
        // The arrow would follow once the map has reached the region, so the pause gives it the
        // chance to appear wrongly.
        m_game.Wait(120);
        Assert.False(MenuTutorialManager.GetInstance().ArrowObj.IsAlive());
    }

    [Fact]
    public void The_keeper_of_a_first_race_hears_who_meets_his_visitors()
    {
        m_game.LogInWithMachine();
        m_game.Teach(400_000);
        m_game.ClearMaps(1010, 1020, 1030);
        m_game.SkipLessons();
        Found(m_game, AccountRecord.Load().ID, 1002);
        m_game.ReadPlayer();
        UgcMap.ChangeScene();
        Tap("My station");
        m_game.Come(SceneID.UgcStationMain);
        // Left open only now, so that the earlier visit to the station can't set the lesson off.
        m_game.LeaveLessons(Protocol.Definitions.Tutorial.UGC_CREATE_RACE);
        UgcStationMain.ChangeScene(race_info: null, flag_open_race_list: true, flag_race_result_owner_battle: false); // the race was made
        Listen("Visitors race the machine you chose");
        m_game.Come(SceneID.UgcRaceList);
        // After the lesson the back key and the button for the races must both work, which shows
        // that nothing is still held.
        m_game.PressBack();
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.UgcRaceList));
        Tap("My races");
        m_game.Come(SceneID.UgcRaceList);
    }

    [Fact]
    public void Stations_of_the_challenge_that_another_device_has_changed_too_often_are_counted_anew()
    {
        m_game.LogInWithMachine();
        m_game.Teach(400_000);
        m_game.ClearMaps(1010, 1020, 1030);
        m_game.SkipLessons();
        m_game.ReadPlayer();
        UgcMap.ChangeScene();
        Tap("For you");
        Tap("Challenge");
        m_game.OnServer(static request =>
        {
            StationChallenge challenge = request.Service<StationChallenge>();
            // Uses up the day's draws on the server alone, so the client still offers the button
            // for them.
            while (challenge.ResetsLeft > 0)
                challenge.Reset();
        });
        Tap("Other stations");
        Tap("OK");
        m_game.See("You can't draw other stations any more today");
        Tap("OK");
        // The refusal has to correct the count as well: the button stays in the list but can't be
        // pressed any more.
        m_game.FramesUntil(static () =>
            UgcStationList
                .GetFacade()!
                .GetComponentsInChildren<ButtonEx>()
                .Any(static key => key.GameObject.Name == "m_change_station_button" && !key.IsInteractable)
        );
    }

    /// <summary>
    /// Waits for a lesson's words, plays on until the talk is over and pauses, so the next tap
    /// doesn't hit the closing window.
    /// </summary>
    private void Listen(string words)
    {
        m_game.See(words);
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Talk));
        m_game.Wait(60);
    }

    [Fact]
    public void Levels_that_have_risen_are_told_and_then_explained()
    {
        const int TAVRIN_BAY = 13;
        m_game.LogInWithMachine();
        m_game.Teach(400_000);
        m_game.ClearMaps(1010, 1020);
        ApiTavrinRequestUgcStationCreate place = new() { symbolIconId = 20001, name = "Corner Post" };
        m_game.OnServer(request =>
        {
            place.bgmId = request.Server.Masters.Rows<BgmMaster>().First(static music => music.flag == 1).bgmId;
            place.symbolId = request
                .Server.Masters.Rows<UgcSymbolMaster>()
                .First(symbol => request.Server.Stations.On(symbol.symbolId) is null)
                .symbolId;
        });
        long own = m_game.Ask(Api.UgcStationCreate, place).stationId;
        m_game.LeaveLessons(4009400, 4009900, 4010100);
        m_game.OnServer(request =>
        {
            Stations stations = request.Service<Server.Stations.Stations>();
            StationDocument station = stations.Find(own)!;
            // Changes station and region on the server, past the screens: 150 more experience
            // lifts the station from level 1 to 2, and 90 does so for the region.
            station.Exp += 150;
            request.Store.Save(station);
            stations.Learn(TAVRIN_BAY, 90);
        });
        m_game.ReadPlayer();
        PitBoxScene.ChangeScene(); // the news there tell of the rally
        m_game.Come(SceneID.Pitbox);
        UgcMap.ChangeScene();
        m_game.See("Tavrin Bay: level 1 to 2");
        Tap("OK");
        Listen("raise the level of their region");
        Tap("For you");
        Tap("My station");
        Tap("Level up");
        m_game.See("Station level: 1 to 2");
        m_game.Wait(60);
        // The news of the level is still open, and the lesson that explains it must not speak over
        // it.
        Assert.False(SceneStock.Contains(SceneID.Talk), "The lesson waits for the player.");
        Assert.Equal(1000, LocalData.GetInstance()!.OpenResult!.rewards.Single().quantity); // if the game were closed now
        Tap("OK");
        // The stored result is cleared only when the player has confirmed it, so it can't be told
        // twice.
        Assert.Null(LocalData.GetInstance()!.OpenResult);
        Listen("raise the level of your station");
        Tap("Map");
        Listen("Stamp rally!");
        Tap("Find");
    }

    private void Tap(string what) => m_game.Tap(what);
}
