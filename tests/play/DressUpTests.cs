/*
 * Plays the dressing of the machine: colours, stickers, cut panels, meshes, body options and a
 * second body worn over the real one. Its checks rest on two views that must be kept apart: Shown
 * and Builder read the model on the screen, including what is being tried, while Stored and
 * StoredDressUp read the setup that was applied. A test usually gives the items, walks in from
 * home or opens a screen directly, chooses icons, and compares both views before and after
 * applying. Arrive has to come before a look at the model, which may still be under construction
 * after a change of scene.
 */
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Tests.Play;

/// <summary>A player dresses the machine: what is tried shows at once, and only what is applied stays.</summary>
public sealed class DressUpTests : IDisposable
{
    /// <summary>
    /// The last digit comes back as the number on the model: SKY ends in 3 and shows as BodyColorID
    /// 3, LEAF as 4, YELLOW_MESH as colour 2.
    /// </summary>
    private const int SKY = 50400003,
        LEAF = 50400004,
        STRIPE = 50500001,
        YELLOW_MESH = 50600002,
        FRAME_KIT = 80100300;
    /// <summary>
    /// WRAPPED isn't an item but the distance from a part's id to that of its wrapped form:
    /// 11200100 + 10000000 = 21200100 is the wrapped LIGHT.
    /// </summary>
    private const int PEBBLE = 10201200,
        SPLINTER = 10202700,
        OTHER_CHASSIS = 12000200,
        DRIVER = 11100100,
        LIGHT = 11200100,
        WRAPPED = 10000000;

    private readonly RunningGame m_game = new();

    public DressUpTests()
    {
        m_game.LogInWithMachine();
    }

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// Null when nothing is stored at the position, which is how the tests tell that a part was
    /// taken off or was only tried.
    /// </summary>
    private static MachineParts? Stored(int position) =>
        MenuUtility.GetMachine(0)!.machinePartsSettingList.Find(one => one.positionId == position)?.parts;

    /// <summary>
    /// Type 10 is the colour, 20 the sticker and 30 the mesh. Null means not applied; the body
    /// itself has to be stored.
    /// </summary>
    private static long? StoredDressUp(int type) => Stored(BODY)!.dressUpList.Find(one => one.type == type)?.value;

    /// <summary>
    /// Fetched anew at each use, because the model can be replaced when the scene changes. It fails
    /// while there is no model.
    /// </summary>
    private static MachineSettingBuilder Builder => ModelMachine.GetFacade()!.SettingBuilder!;
    private static BodyPartsController Shown => Builder.GetChassisObject()!.GetComponentInChildren<BodyPartsController>()!;

    private IEnumerable<T> InScenes<T>()
        where T : Component =>
        m_game
            .App.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
            .SelectMany(static root => root.GetComponentsInChildren<T>(true));

    private void Tap(params string[] keys) => Array.ForEach(keys, m_game.Tap);

    private void Back() => m_game.Tap("m_obj_back_mode_button_back");

    /// <summary>Its keys are gone again before a test's tap has come to rest.</summary>
    private static void ClosePreview() => MenuPitboxPreview.GetFacade()!.OnClickedButtonClose();

    /// <summary>The screen is in front, takes touches, and its machine stands.</summary>
    private void Arrive(SceneID scene)
    {
        m_game.FramesUntil(() => SceneStock.GetActiveSceneObject()?.SceneID == scene, 3000);
        // The build flag is read only after this pause, so that a build which starts shortly after
        // the scene comes to the front isn't missed.
        m_game.Wait(90);
        m_game.FramesUntil(static () => ModelMachine.GetFacade() is { FlagWaitBuildMachine: false }, 3000);
    }

    /// <summary>
    /// Icons have no caption to tap, so the one with this id is searched in the selection grids and
    /// its object renamed, for example to "icon 50400003", to give Tap a name to find.
    /// </summary>
    private void Choose(int item_id)
    {
        // Set inside the condition at each try, so it isn't null once the wait has ended.
        IconParts? icon = null;
        m_game.FramesUntil(
            () =>
                (
                    icon = InScenes<MenuPitboxSelectItem>()
                        .SelectMany(static grid => grid.GetComponentsInChildren<IconParts>())
                        .FirstOrDefault(one => one.IconId == item_id)
                )
                    is not null,
            3000
        );
        m_game.Wait(30);
        icon!.GameObject.Name = "icon " + item_id;
        m_game.Tap(icon.GameObject.Name);
    }

    /// <summary>
    /// Gives the wrapped form of each part and unpacks it, so that the player owns a real part with
    /// an instance of its own.
    /// </summary>
    private void Unwrap(params int[] parts)
    {
        m_game.Give([.. parts.Select(static id => (id + WRAPPED, 1))]);
        m_game.Unpack([.. parts.Select(static id => id + WRAPPED)]);
    }

    private void WalkFromHome()
    {
        PitBoxScene.ChangeScene();
        GoHome();
        Tap("Machine", "Dress-up");
        Arrive(SceneID.DressUpTop);
    }

    private void GoHome()
    {
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Pitbox), 3000);
        // The day's news and presents come first.
        for (int calm = 0, round = 0; calm < 4 && round < 100; round++)
        {
            m_game.Wait(30);
            string? key = Array.Find(["Close", "OK", "SKIP"], key => ScreenSearch.FindTouchable(m_game.App, key) is not null);
            calm = key is null && SceneStock.GetActiveSceneObject()?.SceneID == SceneID.Pitbox ? calm + 1 : 0;
            if (key is not null)
                Tap(key);
            else if (m_game.Scene.SceneID is SceneID.MissionTop or SceneID.MissionBeginner)
                m_game.Scene.CloseSelfScene();
        }
        Arrive(SceneID.Pitbox);
    }

    [Fact]
    public void A_body_is_painted_stickered_cut_and_meshed()
    {
        m_game.Teach(3000);
        m_game.Give((SKY, 2), (STRIPE, 1), (YELLOW_MESH, 1), (FRAME_KIT, 2));
        WalkFromHome();
        Tap("Colour");
        Choose(SKY);
        Assert.Equal(3, Shown.BodyColorID);
        // The model already wears the colour, but nothing is applied until Paint is confirmed.
        Assert.Null(StoredDressUp(10));
        Tap("Paint");
        Tap("OK", "OK", "Stripes");
        Choose(STRIPE);
        Tap("Apply sticker", "OK", "OK", "Cut panels");
        Tap("Nose");
        Tap("m_back_mode_button_execute");
        Assert.True(ScreenSearch.IsShown(m_game.App, "It uses up: Frame tools x2"));
        Tap("m_button_execute");
        m_game.FramesUntil(() => ScreenSearch.IsShown(m_game.App, "The body is lighter"), 3000);
        Assert.True(ScreenSearch.IsShown(m_game.App, "Weight"));
        Tap("OK");
        Assert.True(ScreenSearch.IsShown(m_game.App, "Needs racer level 20"));
        Back();
        Tap("Fill a cut-out");
        Tap("Nose");
        // This colour was not given to the player: it is tried first so that the check below shows
        // the later choice replacing it. Assert.Single expects one mesh, for the one panel that is
        // cut.
        Choose(YELLOW_MESH + 1);
        Choose(YELLOW_MESH);
        Assert.Equal(2, Assert.Single(Shown.GetComponentsInChildren<VertexColorController>()).GetColorID());
        Tap("Fit mesh", "OK", "OK");
        Arrive(SceneID.DressUpLightening);
        Back();
        Arrive(SceneID.DressUpTop);
        Back();
        GoHome();

        Assert.Equal([SKY, STRIPE, YELLOW_MESH], [StoredDressUp(10), StoredDressUp(20), StoredDressUp(30)]);
        // Of two SKY one was used for painting, and the cut took both frame kits.
        Assert.Equal((1, 0), (MenuUtility.GetConsumeItemCount(SKY), MenuUtility.GetConsumeItemCount(FRAME_KIT)));
        Assert.Equal((3, 1, 1), (Shown.BodyColorID, Shown.StickerID, Shown.LighteningFlag));
        Assert.Equal(2, Shown.GetComponentInChildren<VertexColorController>()!.GetColorID());

        Tap("Tune-up");
        BodyPartsController[] racing = Race();
        Assert.Contains(racing, static body => body is { BodyColorID: 3, StickerID: 1, LighteningFlag: 1 });
    }

    /// <summary>
    /// Has to be called where "Test run" can be tapped, and leaves the game in the race.
    /// </summary>
    private BodyPartsController[] Race()
    {
        Tap("Test run");
        BodyPartsController[] bodies = [];
        // The bodies are gathered inside the condition, so the array returned is the one from the
        // moment when the race and its display were there and at least one body stood.
        RaceSceneTests.PlayUntil(m_game, () =>
            SceneStock.Contains(SceneID.Race)
            && SceneStock.Contains(SceneID.RaceInRaceHUD)
            && (bodies = [.. InScenes<BodyPartsController>()]).Length > 0
        );
        return bodies;
    }

    [Fact]
    public void A_panel_that_was_cut_on_another_device_is_open_here_too()
    {
        m_game.Teach(12000);
        m_game.Give((FRAME_KIT, 20));
        WalkFromHome();
        Tap("Cut panels", "Nose", "m_back_mode_button_execute");
        // Cuts the nose by request while the confirmation is still open here, as another device
        // would. The client learns of it only when its own cut is refused.
        m_game.Ask(Api.DressUpLightening, new() { instanceItemId = Stored(BODY)!.instanceId, dressUpType = 30 });
        Tap("m_button_execute");
        m_game.See("This body can't be cut there.");
        Tap("OK");
        m_game.See("Lightening: done");
        Tap("Left side");
        // The flags add up: the nose alone is 1, as the other tests show, and the left side brings
        // it to 3.
        Assert.Equal(3, Shown.LighteningFlag); // both panels
    }

    [Fact]
    public void What_is_only_tried_goes_to_the_shop_and_back_but_not_home()
    {
        m_game.Teach(12000);
        m_game.Give((FRAME_KIT, 8));
        WalkFromHome();
        // Read before anything is tried, to compare with once the player is home again.
        int own = Shown.BodyColorID;
        Tap("Colour");
        Choose(LEAF);
        // LEAF was never given, so instead of painting the game offers the shop.
        Tap("Paint");
        Tap("Open shop");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Shop), 3000);
        m_game.Wait(200);
        Back();
        Arrive(SceneID.DressUpSelectItem);
        Assert.Equal(4, Shown.BodyColorID);
        Back();
        Tap("Cut panels", "Left side", "Tail", "Full view");
        m_game.Wait(60);
        ClosePreview();
        m_game.Wait(60);
        Tap("Nose");
        // Trying another panel replaces the one tried before: after the left side, the tail and a
        // visit to the full view, only the nose is open.
        Assert.Equal(1, Shown.LighteningFlag);
        Back();
        Arrive(SceneID.DressUpTop);
        // Leaving the cutting screen drops the tried cut, while the tried colour stays as long as
        // the player is dressing the machine.
        Assert.Equal((4, 0), (Shown.BodyColorID, Shown.LighteningFlag));
        Tap("Full view", "m_ar_button_obj");
        Assert.True(ScreenSearch.IsShown(m_game.App, "Only what is applied can go on the table"));
        Tap("OK");
        ClosePreview();
        Back();
        GoHome();
        Assert.Equal(own, Shown.BodyColorID);
        Assert.Empty(Stored(BODY)!.dressUpList);

        // The same way as before, but with nothing left that is only tried, so the table opens
        // this time.
        Tap("Machine", "Dress-up", "Full view", "m_ar_button_obj");
        m_game.FramesUntil(() => ScreenSearch.IsShown(m_game.App, "Put it here"), 3000);
        Tap("close");
        // The preview is set up again after the return, and closing it any earlier would act on
        // one that isn't ready.
        m_game.FramesUntil(
            static () => SceneStock.Contains(SceneID.DressUpTop) && MenuPitboxPreview.GetFacade() is { FlagSetup: true },
            3000
        );
        ClosePreview();
        Tap("Colour");
        Arrive(SceneID.DressUpSelectItem);
    }

    [Fact]
    public void Cuts_that_did_not_come_are_asked_for_again()
    {
        m_game.SkipLessons();
        m_game.Refuse(static path => path == "dressUp/dressUpList");
        // With null for the list the screen has to ask the server itself, and that request is
        // being refused.
        MenuDressUpTop.ChangeScene(manager: null, dress_up_list: null, lightening_limit: 0);
        Tap("OK", "Cut panels"); // in vain
        Tap("OK");
        // Lifts the refusal, so the same tap now leads on.
        m_game.Refuse(null);
        Tap("Cut panels");
        Arrive(SceneID.DressUpLightening);
        m_game.See("Left side");
    }

    [Fact]
    public void A_light_that_the_server_keeps_is_taken_off_only_on_the_model()
    {
        Unwrap(LIGHT);
        m_game.SkipLessons();
        MenuDressUpLightening.ChangeScene(
            manager: null,
            MenuDressUpLightening.MenuType.BodyOption,
            dress_up_list: null,
            lightening_limit: 0,
            visual_body_manager: null
        );
        Tap("Light");
        Choose(LIGHT);
        Tap("Equip", "Light");
        // From here the server refuses to take the light off, so the model and the stored setup
        // drift apart.
        m_game.Refuse(static path => path == "machine/purgeMachineSetting");
        Tap("Remove", "OK");
        m_game.Refuse(null);
        Assert.Null(Builder.GetPartsSetting(BODY_OPTION_LED));
        Back();
        // The light's name is back on the previous screen, since it is still stored.
        m_game.See(MenuUtility.GetItemName(LIGHT)!);
    }

    [Fact]
    public void Options_go_on_and_off()
    {
        Unwrap(DRIVER);
        m_game.Give((LIGHT + WRAPPED, 1));
        WalkFromHome();
        Tap("Body options");
        Tap("Light", "Wrapped");
        Arrive(SceneID.InventoryList);
        Choose(LIGHT + WRAPPED);
        Tap("m_back_mode_button_execute");
        // Unpacking may play something in between, so the wait asks for both the part in the
        // inventory and a back key that can be touched.
        RaceSceneTests.PlayUntil(m_game, () =>
            UserDataHolder.ItemListParts.GetItemQuantity(LIGHT) > 0
            && ScreenSearch.FindTouchable(m_game.App, "m_obj_back_mode_button_back") is not null
        );
        Assert.False(ScreenSearch.IsShown(m_game.App, "Light")); // it was the last wrapped one: its category has gone
        Back();
        Choose(LIGHT);
        m_game.Wait(60);
        Tap("Equip", "Driver");
        Choose(DRIVER);
        // Leaves without Equip, so the driver must be gone from the model as well.
        Back();
        Arrive(SceneID.DressUpLightening);
        Assert.Null(Builder.GetPartsSetting(BODY_OPTION_DRIVER));
        Tap("Driver");
        Choose(DRIVER);
        Tap("Equip", "Cowl", "Rear wing");
        Arrive(SceneID.DressUpLightening);
        Assert.Equal([LIGHT, DRIVER], [Stored(BODY_OPTION_LED)?.partsId, Stored(BODY_OPTION_DRIVER)?.partsId]);
        // For the cowl and the wing a stored entry means that the piece is taken off the body.
        Assert.True(
            Shown is { IsDetachCowl: true, IsDetachWing: true }
                && Stored(BODY_OPTION_COWL) is not null
                && Stored(BODY_OPTION_WING) is not null
        );
        // A second tap on the cowl puts it back and clears its entry.
        Tap("Cowl", "Light", "Remove");
        Arrive(SceneID.DressUpLightening);
        Assert.True(!Shown.IsDetachCowl && Stored(BODY_OPTION_COWL) is null && Stored(BODY_OPTION_LED) is null);
        // After all the changes the model's settings and the stored ones must not differ.
        Assert.False(
            MenuUtility.CheckChangeQiv(
                Builder.GetSettingsResult()!.machinePartsSettingList,
                MenuUtility.GetMachine(0)!.machinePartsSettingList
            )
        );
    }

    [Fact]
    public void A_second_body_is_seen_everywhere_and_changes_no_real_part()
    {
        Unwrap(SPLINTER, OTHER_CHASSIS, DRIVER);
        WalkFromHome();
        Tap("Wear another body");
        Tap("body");
        Choose(SPLINTER);
        Arrive(SceneID.VisualBodySelectItem);
        Assert.Equal(SPLINTER, Shown.BodyItemID);
        Back();
        // Confirms leaving without Select, which drops the body that was tried.
        Tap("OK");
        Arrive(SceneID.VisualBody);
        Assert.Equal(PEBBLE, Shown.BodyItemID);
        Tap("body", "Wrapped");
        Arrive(SceneID.InventoryList);
        Back();
        Choose(SPLINTER);
        Tap("Select");
        Arrive(SceneID.VisualBody);
        Tap("chassis");
        Choose(OTHER_CHASSIS);
        Tap("Select");
        Tap("Body options", "Driver");
        Choose(DRIVER);
        Tap("Equip", "Rear wing");
        Back();
        Arrive(SceneID.VisualBody);
        // The real positions keep the Pebble and no options, while the look goes to the VISUAL
        // positions. A wing left off the look is stored as an item id of its own, not as null.
        Assert.Equal(
            [PEBBLE, null, null, SPLINTER, OTHER_CHASSIS, DRIVER, MenuUtility.ItemIdBodyOptionWingRemove],
            new[]
            {
                BODY,
                BODY_OPTION_DRIVER,
                BODY_OPTION_WING,
                VISUAL_BODY,
                VISUAL_CHASSIS,
                VISUAL_BODY_OPTION_DRIVER,
                VISUAL_BODY_OPTION_WING,
            }.Select(static position => Stored(position)?.partsId)
        );

        Tap("Remove");
        Back();
        Tap("OK"); // dropped, not saved
        Arrive(SceneID.DressUpTop);
        // The dress-up and the tune-up show the real body; home and the race show the look, which
        // was kept because the removal was dropped.
        Assert.Equal(PEBBLE, Shown.BodyItemID);
        Back();
        GoHome();
        Assert.Equal(SPLINTER, Shown.BodyItemID);

        Tap("Machine", "Tune-up");
        Arrive(SceneID.TuneUpSetting);
        Assert.Equal(PEBBLE, Shown.BodyItemID);
        Assert.False(Footer.GetFacade()!.ExecuteButtonInteractable);
        Assert.Contains(Race(), static body => body.BodyItemID == SPLINTER);
    }

    /// <summary>They stayed on, and were refused for ever.</summary>
    [Fact]
    public void A_look_that_another_device_has_recycled_comes_off_once_it_is_refused()
    {
        Unwrap(SPLINTER, DRIVER);
        WalkFromHome();
        Tap("Wear another body", "body");
        Choose(SPLINTER);
        // Comes between choosing and Select, so the body is still on the model when the server no
        // longer has it.
        Recycle(BODY);
        Tap("Select", "OK");
        Arrive(SceneID.VisualBody);
        Assert.Equal(PEBBLE, Shown.BodyItemID);
        Back();
        Tap("Body options", "Driver");
        Choose(DRIVER);
        Recycle(BODY_OPTION_DRIVER);
        Tap("Equip", "OK");
        Arrive(SceneID.DressUpLightening);
        Assert.Null(Builder.GetPartsSetting(BODY_OPTION_DRIVER));

        void Recycle(int position)
        {
            // Taken from the model's setting and not from the stored one, so the piece that is
            // being tried is the one sold.
            MachineParts worn = Builder.GetPartsSetting(position)!.parts!;
            m_game.Ask(
                Api.ItemSellInstanceItem,
                new() { sellInstanceItemList = [new() { instanceItemId = worn.instanceId, itemId = worn.partsId }] }
            );
        }
    }

    [Fact]
    public void A_second_body_is_set_from_the_tune_up_and_taken_off_for_good()
    {
        Unwrap(SPLINTER);
        MenuTuneUpSetting.ChangeScene(null);
        Tap("m_obj_visual_body", "body");
        Choose(SPLINTER);
        Tap("Select");
        Arrive(SceneID.VisualBody);
        Assert.NotNull(Stored(VISUAL_BODY));
        // "Save look" makes the removal last, unlike leaving with Back.
        Tap("Remove", "Save look");
        Back();
        Arrive(SceneID.TuneUpSetting);
        Assert.True(Stored(VISUAL_BODY) is null && Stored(VISUAL_CHASSIS) is null && Shown.BodyItemID == PEBBLE);
    }

    [Fact]
    public void The_back_key_closes_the_machine_info_before_it_leaves_the_tune_up()
    {
        m_game.SkipLessons();
        MenuTuneUpSetting.ChangeScene(null);
        Arrive(SceneID.TuneUpSetting);
        Tap("Machine info");
        m_game.FramesUntil(IsInfoOpen, 300);
        m_game.Wait(60);
        Assert.False(ScreenSearch.IsShown(m_game.App, "Machine score")); // half of it would look out from behind
        PressBack();
        // Checked at once, since PressBack already waits for 90. The first press may close the
        // panel but must not leave the scene.
        Assert.False(IsInfoOpen());
        m_game.Wait(2);
        Assert.True(ScreenSearch.IsShown(m_game.App, "Machine score"));
        Assert.Equal(SceneID.TuneUpSetting, SceneStock.GetActiveSceneObject()?.SceneID);
        PressBack();
        m_game.FramesUntil(static () => SceneStock.GetActiveSceneObject()?.SceneID != SceneID.TuneUpSetting, 600);

        // The panel may exist without being visible, because InScenes also collects inactive
        // objects, so its activity has to be checked.
        bool IsInfoOpen() => InScenes<MenuStatusMain>().Any(static panel => panel.GameObject.ActiveInHierarchy);
    }

    private void PressBack()
    {
        m_game.PressBack();
        m_game.Wait(90);
    }
}
