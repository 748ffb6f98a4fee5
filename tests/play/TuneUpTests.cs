/*
 * Plays the screens on which a machine's parts are taken off, chosen, scored and saved, including
 * presets and the automatic build. A test logs in, often changes the player's stock directly on
 * the server, marks the client's data dirty and only then opens the screen. Two states matter
 * throughout: Stored reads the machine as it is kept, while the MachineSettingBuilder behind
 * MenuPitboxMachineSlot holds the build being tried. OpenPlace leads from the list of places to
 * the parts of one place, and the icon helpers find a part there and touch it. Results arrive some
 * frames later, so they are polled with FramesUntil.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Tavrin.Racing;

namespace Tavrin.Tests.Play;

/// <summary>A machine's parts are changed and kept, with what a new player has.</summary>
public sealed class TuneUpTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// The part at a place of the kept machine, not of the build being tried. Null stands both for
    /// a place missing from the list and for one without a part; if there is no machine setting at
    /// all, the call throws, so it needs loaded data.
    /// </summary>
    private static MachineParts? Stored(int position) =>
        MenuUtility.CreateMachineSetting(0)!.machinePartsSettingList.Find(one => one.positionId == position)?.parts;

    /// <summary>
    /// Opens the part list of one place. It waits until the places are active and Storage can be
    /// touched, so it can also be called right after a removal or a save. The click handler is
    /// called directly, so the place needn't be scrolled into view.
    /// </summary>
    private void OpenPlace(int position)
    {
        m_game.FramesUntil(() =>
            MenuPitboxSelectPosition.GetFacade() is { GameObject.ActiveInHierarchy: true }
            && ScreenSearch.FindTouchable(m_game.App, "Storage") is not null
        );
        m_game.Wait(30);
        MenuPitboxSelectPosition.GetFacade()!.OnClickedButtonIcon(position);
    }

    [Fact]
    public void A_part_comes_off_and_goes_on_again()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.MOTOR);
        // The instance id is kept, not the kind of part, so that the last check accepts only the
        // very same motor.
        long motor = Stored(PositionId.MOTOR)!.instanceId;
        m_game.Tap("Remove");
        m_game.Tap("Save build");
        // The removal shows here only after the save; until then Stored still gives the old motor.
        m_game.FramesUntil(() => Stored(PositionId.MOTOR) is null);
        m_game.Tap("OK"); // it can't race like that
        OpenPlace(PositionId.MOTOR);
        m_game.Tap("m_icon_image");
        m_game.Tap("Save build");
        m_game.FramesUntil(() => Stored(PositionId.MOTOR)?.instanceId == motor);
    }

    [Fact]
    public void The_lesson_on_style_leads_to_the_style_of_the_machine()
    {
        m_game.LogInWithMachine();
        m_game.Teach(6000);
        m_game.LeaveLessons(Tutorial.STYLE);
        MenuTuneUpSetting.ChangeScene(null);
        m_game.HearAdvice();
        m_game.Tap("Machine info");
        m_game.Tap("Style");
        m_game.HearAdvice();
        m_game.See("Style points");
        // The lesson counts as done only after both pieces of advice, one on entering and one at
        // the style.
        m_game.FramesUntil(static () => MenuTutorialManager.CheckClear(Tutorial.STYLE));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_part_that_another_device_has_recycled_comes_off_once_the_build_is_refused(bool is_kept_with_the_machine)
    {
        const int MOTOR = 13100600;
        // Filled in by the callback on the server and read by the lambdas below.
        long part = 0;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(request => part = request.Service<Server.PartBox>().Make(MOTOR, 3).Id);
        // The part was made without a request of the client, so the client's data has to be marked
        // dirty before the screen reads it.
        UserDataHolder.SetDirtyAll();
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.MOTOR);
        IconParts? icon = null;
        // The search and the assignment share one condition: the wait ends with the icon found and
        // keeps it for the touch below.
        m_game.FramesUntil(() => (icon = Icons().FirstOrDefault(one => one.PartsInstanceId == part)) is not null);
        m_game.Wait(60);
        // The icon's place on the screen is read after the wait, so the touch goes where the icon
        // stands by then.
        m_game.Touch(m_game.App.Interface.ScreenPlace(icon!.RectTransform!).Center);
        m_game.FramesUntil(() => Tried() == part);
        // In one case the part is merely chosen in the list, in the other it is also equipped.
        // Both have to end alike.
        if (is_kept_with_the_machine)
            m_game.Tap("Equip");
        // Sold by a plain request behind the screen's back, so the build being tried still holds a
        // part that the server no longer has.
        m_game.Ask(Api.ItemSellInstanceItem, new() { sellInstanceItemList = [new() { instanceItemId = part, itemId = MOTOR }] });
        m_game.Tap("Save build");
        m_game.Tap("OK"); // it isn't there any more
        // After the refusal the tried build falls back to the motor of the kept machine, which was
        // never replaced.
        m_game.FramesUntil(() => Tried() == Stored(PositionId.MOTOR)!.instanceId);

        static IEnumerable<IconParts> Icons() => MenuPitboxSelectItem.GetFacade()?.GetComponentsInChildren<IconParts>() ?? [];
        // The motor in the build being tried. A missing link in the chain gives null, which equals
        // no part's id, so it can be polled before the screen is complete.
        static long? Tried() =>
            MenuPitboxMachineSlot
                .GetFacade()
                ?.Manager?.MachineSettingBuilder?.GetSettingsResult()
                ?.machinePartsSettingList.Find(static one => one.positionId == PositionId.MOTOR)
                ?.parts?.instanceId;
    }

    [Fact]
    public void Both_parts_of_a_new_pair_go_on_when_the_first_of_the_list_is_taken_each_time_and_can_change_places()
    {
        const int WRAPPED_ROLLERS = 25300400;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Rarity 3 is what tells the new rollers from the old ones in the check after saving.
        m_game.OnServer(static request => request.Service<Server.Items.Wrapping>().Open(WRAPPED_ROLLERS, rarity: 3, 1));
        UserDataHolder.SetDirtyAll();
        MenuTuneUpSetting.ChangeScene(null);
        // Once the data is dirty the setting can be null for a while, and the list of places below
        // needs it.
        m_game.FramesUntil(static () => MenuUtility.CreateMachineSetting(0) is not null);
        // The places are found by what sits there: those whose part belongs to the roller
        // category. A place without a part counts as item 0.
        List<int> places =
        [
            .. MenuUtility
                .CreateMachineSetting(0)!
                .machinePartsSettingList.Where(static one =>
                    ItemID.GetSubCategory(one.parts?.partsId ?? 0) == Protocol.Definitions.Item.SUB_CATEGORY_PARTS_ROLLER
                )
                .Select(static one => one.positionId),
        ];
        Assert.Equal(2, places.Count);
        // One part can't fill both places, so the second round succeeds only if the list then
        // begins with the other part of the pair.
        foreach (int place in places)
        {
            OpenPlace(place);
            IconParts? first = null;
            m_game.FramesUntil(() => (first = MenuPitboxSelectItem.GetFacade()?.GetComponentInChildren<IconParts>()) is not null);
            m_game.Wait(60);
            m_game.Touch(m_game.App.Interface.ScreenPlace(first!.RectTransform!).Center);
            m_game.Tap("Equip");
        }
        m_game.Tap("Save build");
        // Both places are asked in the same frame; a single new roller isn't enough.
        m_game.FramesUntil(() => places.TrueForAll(static place => Stored(place)?.rarity == 3));

        // The one from the other place leaves none empty.
        long first_part = Stored(places[0])!.instanceId,
            second_part = Stored(places[1])!.instanceId;
        OpenPlace(places[0]);
        // The part sought is worn at the other place, and the list of this place has to offer it
        // all the same.
        m_game.FramesUntil(() => MenuPitboxSelectItem.GetFacade()?.GetItemInfo(second_part, 0)?.Icon is not null);
        m_game.Wait(60);
        m_game.Touch(
            m_game.App.Interface.ScreenPlace(MenuPitboxSelectItem.GetFacade()!.GetItemInfo(second_part, 0)!.Icon!.RectTransform!).Center
        );
        m_game.Tap("Save build");
        // With parts A and B at the two places, choosing B for the first has to end as B and A,
        // not as B and an empty place.
        m_game.FramesUntil(() => Stored(places[0])?.instanceId == second_part && Stored(places[1])?.instanceId == first_part);
    }

    [Fact]
    public void The_parts_of_the_next_place_are_scored_with_the_changes_that_are_not_kept_yet()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.MOTOR);
        // Not saved on purpose: from here on the kept machine has a motor and the tried build has
        // none.
        m_game.Tap("Remove");
        OpenPlace(PositionId.GEAR);
        string kept = MenuPitboxMachineSlot.ScoreOf(slot: 0),
            tried = MenuPitboxMachineSlot.ScoreOf(MenuPitboxMachineSlot.GetFacade()!.Manager!.MachineSettingBuilder!.GetSettingsResult()!);
        // Were both scores equal, the next check couldn't tell which build the list had used.
        Assert.NotEqual(kept, tried);
        SeeWornAt(PositionId.GEAR, tried);
    }

    /// <summary>A machine is as high as its rear tyres.</summary>
    [Fact]
    public void A_worn_tyre_is_scored_as_its_machine_is()
    {
        const int RUBBER_29 = 24200300;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static request =>
        {
            Server.MachineDocument machine = request.Store.All<Server.MachineDocument>(request.UserId)[0];
            // The tyre is put straight into the stored document, which changes the front place
            // alone. Open returns a list, and its first entry is the part to wear.
            machine.Positions[PositionId.FRONT_TIRE] = request.Service<Server.Items.Wrapping>().Open(RUBBER_29, rarity: 1, 1)[0].Id;
            request.Store.Save(machine);
        });
        UserDataHolder.SetDirtyAll();
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.FRONT_TIRE);
        // The tyre is already on the kept machine, so its icon has to show the very score of that
        // machine.
        SeeWornAt(PositionId.FRONT_TIRE, MenuPitboxMachineSlot.ScoreOf(slot: 0));
    }

    /// <summary>Nose, tail and a fifth accessory come off with it.</summary>
    [Fact]
    public void The_score_under_a_chassis_is_the_one_that_the_machine_has_with_it()
    {
        const int WITH_UNITS = 12000400,
            WITHOUT = 12000200;
        long other = 0;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Dresses the stored machine in a chassis with nose, tail and a fifth accessory, and lays
        // another chassis into the box. Just the id of the loose one leaves the callback, as it is
        // the one chosen later.
        m_game.OnServer(request =>
        {
            Server.PartBox box = request.Service<Server.PartBox>();
            Server.MachineDocument machine = request.Store.All<Server.MachineDocument>(request.UserId)[0];
            foreach (
                (int place, int part) in ((int, int)[])
                    [
                        (PositionId.CHASSIS, WITH_UNITS),
                        (PositionId.NOSE_UNIT, 12100100),
                        (PositionId.TAIL_UNIT, 12200200),
                        (PositionId.ACCESSORY_5, 12300200),
                    ]
            )
                machine.Positions[place] = box.Make(part, 5).Id;
            request.Store.Save(machine);
            other = box.Make(WITHOUT, 3).Id;
        });
        UserDataHolder.SetDirtyAll();
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.CHASSIS);
        IconParts? icon = null;
        m_game.FramesUntil(() => (icon = MenuPitboxSelectItem.GetFacade()?.GetItemInfo(other, 0)?.Icon) is not null);
        m_game.Wait(60);
        // The labels are read before the touch: they are what the list promised, to be held
        // against the build that really comes of it.
        List<string> told = [.. icon!.GetComponentsInChildren<Label>().Select(static label => label.Text)];
        m_game.Touch(m_game.App.Interface.ScreenPlace(icon.RectTransform!).Center);
        m_game.Tap("OK"); // they come off
        MachineSetting tried = MenuPitboxMachineSlot.GetFacade()!.Manager!.MachineSettingBuilder!.GetSettingsResult()!;
        // Makes sure that the accessory is gone from the tried build; with it still there, the
        // scores compared next would belong to another machine.
        Assert.DoesNotContain(tried.machinePartsSettingList, static one => one.positionId == PositionId.ACCESSORY_5);
        Assert.Contains(MenuPitboxMachineSlot.ScoreOf(tried), told);
    }

    /// <summary>
    /// Checks the score under the icon of the part that the kept machine wears at a place. The list
    /// of that place has to be open, and Stored must have a part there, or the search throws. A
    /// label has to equal the score as a whole, because Contains compares entries of a collection
    /// here.
    /// </summary>
    private void SeeWornAt(int position, string score)
    {
        IconParts? worn = null;
        m_game.FramesUntil(() =>
            (
                worn = MenuPitboxSelectItem
                    .GetFacade()
                    ?.GetComponentsInChildren<IconParts>()
                    .FirstOrDefault(icon => icon.PartsInstanceId == Stored(position)!.instanceId)
            )
                is not null
        );
        m_game.Wait(60);
        Assert.Contains(score, worn!.GetComponentsInChildren<Label>().Select(static label => label.Text));
    }

    /// <summary>They stand in one line.</summary>
    [Fact]
    public void Of_all_wheels_those_of_the_axle_are_bright()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.FRONT_WHEEL);
        List<IconParts> icons = [];
        // The list is read anew on each try and may still be missing or empty; more than one icon
        // is needed for a comparison.
        m_game.FramesUntil(() => (icons = [.. MenuPitboxSelectItem.GetFacade()?.GetComponentsInChildren<IconParts>() ?? []]).Count > 1);
        // An icon has to be active exactly when the position derived from its part is the front
        // wheel, so a wrong bright one fails as well as a wrong dark one.
        Assert.All(icons, static icon =>
            Assert.Equal(MenuUtility.ConvertPartsIDtoPositionID(icon.IconId) == PositionId.FRONT_WHEEL, icon.IsActive)
        );
        // Without a dark icon the check above could pass on a list that holds nothing but front
        // wheels.
        Assert.Contains(icons, static icon => !icon.IsActive);
    }

    [Fact]
    public void A_build_whose_name_is_refused_is_kept_under_another_one()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuPresetQiv.ChangeScene(null);
        m_game.Come(SceneID.PresetQiv);
        m_game.Tap("Save here");
        Name("Shit car");
        m_game.See("This name can't be used.");
        m_game.Tap("OK");
        m_game.See("Shit car"); // only the word has to go
        Name("Fast car");
        m_game.See("Fast car");
        // Assert.Single also shows that the refused attempt left no preset behind on the server.
        m_game.OnServer(static request =>
            Assert.Equal("Fast car", Assert.Single(request.Store.All<Server.Garage.PresetDocument>(request.UserId)).Preset.presetName)
        );

        // Enters a name in the naming window and confirms it twice. It waits until the scene is
        // active and no longer loading, so it serves for the first opening and for the return
        // after a refusal.
        void Name(string name)
        {
            m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.Naming) && !SceneStock.IsLoadingScene);
            m_game.Scene.GetComponentInChildren<InputField>()!.Text = name;
            m_game.Tap("OK");
            m_game.Tap("OK"); // sure
        }
    }

    [Fact]
    public void A_build_that_another_device_has_kept_is_not_replaced_unseen()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuPresetQiv.ChangeScene(null);
        m_game.Come(SceneID.PresetQiv);
        // Registered after the preset screen has come up, so the screen still takes slot 1 for
        // free when Save here is tapped.
        m_game.Ask(
            Api.PresetRegister,
            new()
            {
                presetDataList = new()
                {
                    slot = 1,
                    presetName = "Fast car",
                    presetDataList = [new() { positionId = PositionId.BODY, instanceItemId = 2 }],
                },
            }
        );
        m_game.Tap("Save here");
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.Naming) && !SceneStock.IsLoadingScene);
        m_game.Tap("OK");
        m_game.Tap("OK"); // sure
        m_game.See("This place isn't free any more.");
        m_game.Tap("OK");
        // After the refusal the screen has to show the build that took the place.
        m_game.See("Fast car");
    }

    [Fact]
    public void The_way_to_the_missing_parts_of_a_preset_asks_about_a_build_that_is_not_saved()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // The preset names a body and a motor, and instance 999 is the part that the player lacks.
        // That makes Try on offer both the rest and the way to the storage.
        m_game.Ask(
            Api.PresetRegister,
            new()
            {
                presetDataList = new()
                {
                    slot = 1,
                    presetName = "Old car",
                    presetDataList =
                    [
                        new() { positionId = PositionId.BODY, instanceItemId = 2 },
                        new() { positionId = PositionId.MOTOR, instanceItemId = 999 },
                    ],
                },
            }
        );
        MenuPresetQiv.ChangeScene(null);
        m_game.Come(SceneID.PresetQiv);
        m_game.Tap("Try on");
        m_game.Tap("Equip the rest"); // for a look: it isn't on the stored machine
        // The second time there is an unsaved look on the machine, so the way to the storage has
        // to ask first.
        m_game.Tap("Try on");
        m_game.Tap("Open storage");
        m_game.See("You changed this build");
        m_game.Tap("Cancel");
        Assert.True(SceneStock.IsActiveScene(SceneID.PresetQiv));
    }

    [Fact]
    public void A_preset_takes_no_look_off_the_machine()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        m_game.See("Storage");
        // Worked on as a deep clone, so the entry added below doesn't get into the setting that it
        // came from.
        List<MachinePartsSetting> worn = MenuUtility.CreateMachineSetting(0).DeepClone()!.machinePartsSettingList;
        MachineParts body = worn.Find(static one => one.positionId == PositionId.BODY)!.parts!;
        worn.Add(new() { positionId = PositionId.VISUAL_BODY, parts = body });
        // The preset names the body alone, so the look worn over it has to be added to what is put
        // on.
        Assert.Equal([PositionId.BODY, PositionId.VISUAL_BODY], PutBack(PositionId.BODY));
        // A look in the preset itself takes precedence: VISUAL_CHASSIS stays and the worn
        // VISUAL_BODY isn't added.
        Assert.Equal([PositionId.BODY, PositionId.VISUAL_CHASSIS], PutBack(PositionId.BODY, PositionId.VISUAL_CHASSIS)); // it has its own

        // Gives the places that the check hands on for a preset of the given places. The same body
        // stands at each of them, as the places alone are compared. The callback has to run before
        // the check returns; otherwise the list stays empty and the comparison fails.
        List<int> PutBack(params int[] places)
        {
            List<int> found = [];
            MenuPresetQiv.CheckExistPresetParts(
                title: "",
                [.. places.Select(place => new PartsPresetData { positionId = place, instanceItemId = body.instanceId })],
                worn,
                (parts, _) => found = [.. parts!.Select(static one => one.positionId)]
            );
            return found;
        }
    }

    [Fact]
    public void All_places_come_into_one_picture()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        m_game.Tap("m_obj_capture");
        string folder = FileIO.CreateFilePath("pictures");
        // The folder is asked for first, since GetFiles throws when it doesn't exist.
        m_game.FramesUntil(() => Directory.Exists(folder) && Directory.GetFiles(folder, "*.png").Length > 0);
        m_game.Wait(2);
        // Single also demands that the whole list became one file and not several.
        var picture = Texture.FromImage(File.ReadAllBytes(Directory.GetFiles(folder, "*.png").Single()));
        // The cast keeps the fraction; dividing the integers would make 1 of a ratio such as 1.9
        // and let it pass.
        Assert.InRange((float)picture.Height / picture.Width, 1f, 1.3f); // the view shows half of that
        Assert.Equal(1, MenuPitboxSelectPosition.GetFacade()!.GetScrollPos());
    }

    [Fact]
    public void The_places_tell_the_names_of_their_parts_when_asked()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        m_game.Tap("m_obj_disp"); // how far they are customized
        string motor = MenuUtility.GetItemName(Stored(PositionId.MOTOR)!.partsId)!;
        // The name must be absent first, or finding it after the second tap would prove nothing.
        Assert.False(ScreenSearch.IsShown(m_game.App, motor));
        m_game.Tap("m_obj_disp");
        m_game.See(motor);
    }

    [Fact]
    public void The_workshop_builds_a_machine_keeps_it_and_has_nothing_to_add()
    {
        m_game.LogInWithMachine();
        long machine = m_game.Ask(Api.MachineMachineList, new()).machineList[0].machineId;
        // Takes the motor off on the server, so the automatic build has a gap to fill.
        m_game.Ask(Api.MachinePurgeMachineSetting, new() { machineId = machine, purgePositionIdList = [PositionId.MOTOR] });
        UserDataHolder.SetDirtyAll();
        MenuTuneUpSetting.ChangeScene(null);
        // The first attempt is refused at the build request alone; passing null below lifts the
        // refusal for the second.
        m_game.Refuse(static path => path == "machine/buildMachineSetting");
        m_game.Tap("Auto build");
        m_game.Tap("OK"); // what counts
        m_game.Tap("OK"); // it didn't work, and nothing is proposed
        m_game.Refuse(null);
        m_game.Tap("OK"); // what counts
        m_game.See("Speed: "); // before and after
        m_game.Tap("OK"); // the list of parts
        // Waited for before the last OK, as the run after it must start from a machine that is
        // already complete.
        m_game.FramesUntil(() => Stored(PositionId.MOTOR) is not null);
        m_game.Tap("OK");
        m_game.Tap("Auto build");
        m_game.Tap("OK");
        // The same parts are there as before, so a second run finds nothing better to put on.
        m_game.See("No parts of yours");
    }

    [Fact]
    public void The_automatic_build_can_be_left_while_it_works()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        m_game.Tap("Auto build");
        int usual = WebRequest.HeadlessFrames;
        // With so high a value the answer stays out long enough to see the message and tap Cancel.
        // The setting is static, so the usual value is put back before further requests.
        WebRequest.HeadlessFrames = 100_000;
        m_game.Tap("OK"); // what counts
        m_game.See("Your parts race");
        m_game.Tap("Cancel");
        WebRequest.HeadlessFrames = usual;
        m_game.Tap("Cancel"); // nothing was built
        // An answer to this request shows that the cancelled one no longer holds up the queue.
        m_game.Ask(Api.MachineMachineList, new()); // and nothing stands before the next call
        Assert.False(ScreenSearch.IsShown(m_game.App, "Your parts race"));
    }

    [Fact]
    public void The_automatic_build_names_the_values_that_the_machines_panel_shows()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        m_game.Tap("Machine info");
        MachineSetting machine = MenuUtility.CreateMachineSetting(0)!;
        // Runs through the ids from straight speed to durability, both included, and so relies on
        // these constants following one another without a gap.
        for (int basic = Diagnose.DIAGNOSE_BASIC_PARAMETER_STRAIGHT_SPEED; basic <= Diagnose.DIAGNOSE_BASIC_PARAMETER_DURABILITY; basic++)
            m_game.See(MenuPitboxMachineSlot.BasicOf(machine, basic).ToCommaString()); // its body's skill adds to some
    }

    [Fact]
    public void Leaving_asks_about_a_build_that_is_not_kept()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.MOTOR);
        m_game.Tap("Remove");
        // Home is tapped only when the places are back after the removal.
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "Storage") is not null);
        m_game.Tap("Home");
        m_game.See("Leave without saving?");
        m_game.Tap("Don't save");
        m_game.Come(SceneID.Pitbox);
        // Leaving without saving is tried first, because it keeps the motor; after Save and leave
        // there would be none to remove for the other case.
        Assert.NotNull(Stored(PositionId.MOTOR));
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.MOTOR);
        m_game.Tap("Remove");
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "Storage") is not null);
        m_game.Tap("Home");
        m_game.Tap("Save and leave");
        m_game.Come(SceneID.Pitbox);
        Assert.Null(Stored(PositionId.MOTOR));
    }

    [Fact]
    public void A_cup_that_the_team_is_told_of_asks_about_a_build_that_is_not_kept()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.ClearMaps(1010, 1015);
        int team = m_game.FoundTeam();
        m_game.ReadPlayer();
        m_game.Time.Skip(TimeSpan.FromHours(3)); // some racer of the world holds a cup by then
        int cup = m_game
            .Ask(Api.UserCupSimpleSearch, new() { filterRegulationGroupIdBody = -1, filterRegulationGroupIdMotor = -1 })
            .userCupList[^1]
            .userCupId;
        // Puts the invitation into the team's room from the server's side. The cup's id travels
        // with it, and News offers it for joining.
        m_game.OnServer(request =>
            request
                .Service<Server.Rooms>()
                .Tell($"team:{team}", "inviteUserCup", "TEXT_ID_USER_CUP_INVITATION", new() { ["userCupId"] = cup })
        );
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.MOTOR);
        m_game.Tap("Remove");
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "Storage") is not null);
        // The chat is opened on top of this scene, so the unsaved build still lies below when Join
        // wants to lead away.
        SceneObject tuneup = SceneStock.GetActiveSceneObject()!;
        MenuUserCupEntryChat.OpenScene(tuneup, new MenuChatManager { SceneObject = tuneup }, ChatType.Team, team, "Two wheels", "");
        m_game.Tap("OK"); // the rules of the house
        m_game.Tap("News");
        m_game.Tap("Join");
        m_game.See("Leave without saving?");
        Assert.False(SceneStock.Contains(SceneID.UserCupEntryChat)); // an answer may lead on from the screen itself
        m_game.Tap("Save and leave");
        m_game.Come(SceneID.UserCupEntryTop);
        // The answer has to do both: lead on to the cup and keep the build without its motor.
        Assert.Null(Stored(PositionId.MOTOR));
    }

    [Fact]
    public void Every_place_lists_the_parts_that_fit_it()
    {
        m_game.LogInWithMachine();
        // Each part is spread into one pair for each place it fits, so a part for two places is
        // checked twice. The category derived from the item has to equal the one derived from the
        // place; rear categories are turned into their front ones first, as the item's category
        // doesn't tell them apart.
        Assert.All(
            RaceCatalogue.Default.Parts.Values.SelectMany(static part => part.Positions, static (part, place) => (part.ItemId, place)),
            static fit =>
                Assert.Equal(
                    MenuUtility.PositionCategoryOf(fit.ItemId),
                    MenuUtility.ConvertPositionCategoryIndexRearToFront(MenuUtility.ConvertPostionIdToPositionCategoryIndex(fit.place))
                )
        );
    }

    [Fact]
    public void A_mass_damper_has_its_place()
    {
        const int wrapped_bob = 25500200;
        m_game.LogInWithMachine();
        m_game.OnServer(static request => request.Service<Server.Items.Wrapping>().Open(wrapped_bob, 1, 1));
        Client.GameData.UserDataHolder.SetDirtyAll();
        MenuTuneUpSetting.ChangeScene(null);
        OpenPlace(PositionId.FRONT_MASSDAMPER);
        m_game.Tap("m_icon_image");
        m_game.Tap("Save build");
        // Whichever part lands there will do; what counts is that the place can be filled and is
        // kept.
        m_game.FramesUntil(static () => Stored(PositionId.FRONT_MASSDAMPER) is not null);
    }

    [Fact]
    public void A_chassis_changed_for_a_lent_body_leads_back_to_the_bodies()
    {
        m_game.LogInWithMachine();
        var garage = MenuPitboxManager.Instantiate();
        // The way back is set by hand instead of walking through the race menus: the manager and
        // the scene to return to are what the back button goes by.
        garage.PrevManager = new MenuPvpManager(new MenuRaceSelectManager());
        garage.PrevSceneId = (int)SceneID.PvpRentalBody;
        MenuTuneUpSettingList.ChangeScene(garage, PositionId.CHASSIS);
        m_game.Come(SceneID.TuneUpSettingList);
        m_game.Tap("m_obj_back_mode_button_back");
        m_game.Come(SceneID.PvpRentalBody);
    }

    [Fact]
    public void A_chassis_of_three_pieces_brings_its_ends_and_others_can_be_chosen_first()
    {
        const int chassis = 12000400,
            tail = 12200100;
        // Two noses and a single tail are made, so there is a choice for the nose and none for the
        // tail.
        int[] noses = [12100100, 12100200];
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(request =>
        {
            foreach (int part in (int[])[chassis, tail, .. noses])
                request.Service<Server.PartBox>().Make(part, 1);
        });
        Client.GameData.UserDataHolder.SetDirtyAll();
        MenuTuneUpSettingList.ChangeScene(manager: null, PositionId.CHASSIS);
        m_game.Come(SceneID.TuneUpSettingList);
        TapPart(chassis);
        m_game.See("Equip these too");
        MachinePartsSetting? brought = MenuPitboxMachineSlot
            .GetFacade()!
            .Manager!.MachineSettingBuilder!.GetPartsSetting(PositionId.NOSE_UNIT);
        // Takes the nose that wasn't proposed: if 12100100 was brought, this is 12100200. Single
        // throws if neither was proposed, because both would then differ.
        int other_nose = noses.Single(nose => nose != brought?.parts?.partsId);
        m_game.Tap("Change");
        TapPart(other_nose);
        m_game.Tap("Select");
        m_game.Tap("OK"); // asked once more, with what was chosen
        m_game.Tap("Save build");
        // The chassis is waited for, and nose and tail are compared afterwards, as the three are
        // kept by the same save.
        m_game.FramesUntil(static () => Stored(PositionId.CHASSIS)?.partsId == chassis);
        Assert.Equal((other_nose, tail), (Stored(PositionId.NOSE_UNIT)?.partsId, Stored(PositionId.TAIL_UNIT)?.partsId));
    }

    /// <summary>
    /// Touches the part of a given kind in the open list. Icons know only the instance, so the kind
    /// is looked up in the client's item list; an unknown instance gives null and matches nothing.
    /// The waits let the list settle before its place is read, and the screen answer before the
    /// next step.
    /// </summary>
    private void TapPart(int item_id)
    {
        IconParts? icon = null;
        m_game.FramesUntil(() =>
            (
                icon = MenuPitboxSelectItem
                    .GetFacade()
                    ?.GetComponentsInChildren<IconParts>()
                    .FirstOrDefault(icon =>
                        Client.GameData.UserDataHolder.ItemListParts.GetItemDataByInstanceID(icon.PartsInstanceId)?.itemId == item_id
                    )
            )
                is not null
        );
        m_game.Wait(60);
        m_game.Touch(m_game.App.Interface.ScreenPlace(icon!.RectTransform!).Center);
        m_game.Wait(60);
    }

    [Fact]
    public void A_raised_style_limit_opens_a_mark()
    {
        const int wrapped_sawfish = 20203400;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static request =>
        {
            // Two of the same kind are needed, since one is used up in raising the other's limit.
            for (int i = 0; i < 2; i++)
                request.Service<Server.Items.Wrapping>().Open(wrapped_sawfish, 7, 1);
        });
        Client.GameData.UserDataHolder.SetDirtyAll();
        MenuTuneUpSettingList.ChangeScene(manager: null, PositionId.BODY);
        m_game.Come(SceneID.TuneUpSettingList);
        TapFirstPart();
        m_game.Tap("Style limit");
        m_game.Come(SceneID.InventoryList);
        TapFirstPart();
        m_game.Tap("OK"); // it is a valuable part
        m_game.Tap("Raise limit");
        m_game.Tap("OK");
        m_game.See("Style limit: 10 to 11");
        // Polled through the result scene; a scene, component or mark that isn't there yet just
        // means another frame.
        m_game.FramesUntil(static () =>
            SceneStock
                .GetSceneObject(SceneID.EvolutionResult)
                ?.GetComponentInChildren<MenuUpgradeResultLevelOverLimit>()
                ?.GameObject.FindFirstChild("mark")
                is { ActiveInHierarchy: true }
        );

        // Nothing is left to raise it once more.
        Protocol.Records.Item body = Client.GameData.UserDataHolder.ItemListParts.Single(static part => part.rarity == 7);
        // The menu's data is built directly, without opening it. The callbacks can be null, as the
        // list of buttons is read and none is pressed.
        var ways = new MenuPitboxSubMenu.Arg(
            MenuUtility.PositionCategoryIndex.Body,
            new MenuUtility.ItemInfo(body.instanceItemId, body.itemId, body.rarity, pit: -1, awaked_rank: 0, flag_check: false),
            on_customize: null,
            on_evolution: null,
            on_tradition: null,
            on_transplant: null,
            on_awakening: null,
            on_style_lv_over_limit: null,
            parent: null
        );
        Assert.False(
            ways.ButtonInfoList.Single(static way => way.ButtonType == MenuPitboxSubMenu.ButtonType.StyleLvOverLimit).FlagActiveBadge
        );
    }

    /// <summary>
    /// Touches the first part of whichever list is loaded. It searches the roots of all loaded
    /// scenes instead of asking GetFacade, and serves both the tuning list and the inventory.
    /// </summary>
    private void TapFirstPart()
    {
        IconParts? icon = null;
        m_game.FramesUntil(() =>
            (
                icon = m_game
                    .App.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
                    .SelectMany(static root => root.GetComponentsInChildren<MenuPitboxSelectItem>())
                    .SelectMany(static grid => grid.GetComponentsInChildren<IconParts>())
                    .FirstOrDefault()
            )
                is not null
        );
        m_game.Wait(60);
        m_game.Touch(m_game.App.Interface.ScreenPlace(icon!.RectTransform!).Center);
    }

    [Fact]
    public void Back_from_a_part_the_places_stand_where_they_were_left()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuTuneUpSetting.ChangeScene(null);
        // Position 0 is set by hand; it differs from 1, where the places stand after the picture
        // of them has been taken.
        Places().SetScrollPos(0);
        OpenPlace(PositionId.REAR_BRAKE);
        m_game.Come(SceneID.TuneUpSettingList);
        m_game.Tap("m_obj_back_mode_button_back");
        Assert.Equal(0, Places().GetScrollPos(), 0.01f);

        // Fetches the places afresh once they are active, since it is used before they are left
        // and again after coming back.
        MenuPitboxSelectPosition Places()
        {
            m_game.FramesUntil(static () => MenuPitboxSelectPosition.GetFacade() is { GameObject.ActiveInHierarchy: true });
            m_game.Wait(30);
            return MenuPitboxSelectPosition.GetFacade()!;
        }
    }

    [Fact]
    public void A_flick_lets_the_machine_on_the_desk_turn_on()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuTuneUpSetting.ChangeScene(null);
        m_game.Come(SceneID.TuneUpSetting);
        m_game.Tap("Full view");
        m_game.Tap("On the table");
        m_game.Tap("m_object_machine_button");
        m_game.Wait(60);
        System.Numerics.Vector2 finger = new(m_game.App.Window.Width / 2f, m_game.App.Window.Height / 2f);
        m_game.App.Input.Touch(0, finger, TouchPhase.Began);
        for (int i = 0; i < 4; i++)
        {
            m_game.Wait(1);
            // The sum is assigned and passed on at once: four steps of 20 move the finger 80 to
            // the right, with a wait before each so that the game sees a movement and not a jump.
            m_game.App.Input.Touch(0, finger += new System.Numerics.Vector2(20, 0), TouchPhase.Moved);
        }
        m_game.Wait(1);
        m_game.App.Input.Touch(0, finger, TouchPhase.Ended);
        m_game.Wait(2);
        // Measured after the release, so the turning by the drag itself doesn't count.
        float let_go = Yaw;
        m_game.Wait(10);
        // The third argument is a tolerance: the machine has to have turned on by more than 1
        // while no finger touched it.
        Assert.NotEqual(let_go, Yaw, 1f);
    }

    /// <summary>
    /// Read from the model at each access, so two readings at different times can be compared. It
    /// needs a machine on show and throws without one.
    /// </summary>
    private static float Yaw => ModelMachine.GetFacade()!.SettingBuilder!.Transform.Angles.Y;
}
