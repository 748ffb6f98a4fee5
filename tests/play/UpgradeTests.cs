/*
 * Checks what a player can do with a part's customize slots: roll a grade again, clear slots, fill
 * them, strengthen and evolve. Each test starts its own game, finds the machine's motor on the
 * server and mostly writes the slots it needs into the motor's document before Open shows the
 * upgrade list. Requests are refused for a while, or the document is changed behind the client's
 * back, to see that screens recover and costs stay right. Gifts and server changes have to precede
 * Open, unless the test is about a client that holds old data.
 */
using Tavrin.Client.Menu;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Garage;

namespace Tavrin.Tests.Play;

/// <summary>A part's customize slots, without a lesson.</summary>
public sealed class UpgradeTests
{
    [Fact]
    public void A_grade_is_rolled_as_often_as_wanted_and_the_slots_are_still_there()
    {
        const int motor_reset_card = 80400300,
            faster = 31037,
            great = 2;
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        long motor = 0;
        game.OnServer(request =>
        {
            // Positions holds the id of the player's own copy of the part, not its item id, and
            // both PartBox and Open work with that id.
            motor = request.Service<Machines>().All.Single().Positions[PositionId.MOTOR];
            PartDocument part = request.Service<PartBox>().Get(motor);
            part.Customize =
            [
                new CustomizeSlot
                {
                    customizeId = faster,
                    result = great,
                    customizeLevel = 1,
                },
            ];
            request.Store.Save(part);
        });
        // Nine cards and three rolls, the first one and two more, leave six. With one needed for
        // each roll, the dialog has to read "1/6" when it is opened again.
        game.Give((motor_reset_card, 9));
        Open(motor);
        game.Tap("m_obj_reset");
        game.Tap("OK");
        game.Tap("Roll again");
        game.Tap("Roll again");
        game.Wait(200);
        game.PressBack(); // rolls no more
        game.Tap("m_obj_reset");
        game.See("1/6");
        game.Tap("to_shop");
        game.Come(SceneID.Shop);
        // The way back from the shop has to lead to the upgrade list, with the slot's effect still
        // readable there.
        game.Tap("m_obj_back_mode_button_back");
        game.Come(SceneID.UpgradeList);
        game.See("First Polish");
    }

    [Fact]
    public void Effects_that_did_not_come_are_asked_for_again()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        long motor = 0;
        game.OnServer(request => motor = request.Service<Machines>().All.Single().Positions[PositionId.MOTOR]);
        // Only the list of effects is refused, so the upgrade list itself still opens.
        game.Refuse(static path => path == "customize/customizeList");
        Open(motor);
        game.Tap("OK");
        // Lifted after the failure was acknowledged. The tap on the empty slot then has to ask for
        // the list anew, or there would be no effect to choose.
        game.Refuse(null);
        game.Tap("Empty slot");
        game.Tap("m_back_mode_button_execute");
        game.See("Rev winding");
    }

    [Fact]
    public void A_spare_copy_clears_all_slots_of_a_part()
    {
        const int motor_reset_card = 80400300,
            faster = 31037;
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        long motor = 0;
        long spare = 0;
        game.OnServer(request =>
        {
            motor = request.Service<Machines>().All.Single().Positions[PositionId.MOTOR];
            PartDocument part = request.Service<PartBox>().Get(motor);
            // Both slots are filled at this rarity, which gives the count of 2 in the question.
            part.Rarity = 2;
            part.Customize =
            [
                new CustomizeSlot
                {
                    customizeId = faster,
                    result = 1,
                    customizeLevel = 1,
                },
                new CustomizeSlot
                {
                    slot = 1,
                    customizeId = faster,
                    result = 1,
                    customizeLevel = 1,
                },
            ];
            request.Store.Save(part);
            // The copy has the same item id and the same rarity, so it is offered as a spare. Its
            // mark brings up the extra warning after it is chosen.
            PartDocument copy = request.Service<PartBox>().Make(part.ItemId, 2);
            copy.Mark = 4;
            request.Store.Save(copy);
            spare = copy.Id;
        });
        game.Give((motor_reset_card, 3)); // four are needed, and the spare copy is worth one
        Open(motor);
        game.Tap("Clear all");
        // The grid doesn't exist until its dialog is open, and even then may not hold the copy
        // yet, so both are waited for.
        game.FramesUntil(() => Grid()?.GetItemInfo(spare, rarity: 2) is not null);
        game.Wait(60);
        // The copy's icon bears no text to tap, so its button is invoked directly. It is the first
        // icon of the first line.
        Grid()!.GetLineItemIcon(0, 0)!.GetComponentInParent<ButtonEx>()!.Clicked.Invoke();
        game.See("You marked it.");
        game.Tap("OK");
        game.Tap("Clear slots");
        game.See("Filled slots to clear: 2");
        // Refuses the clearing, but not the step before it that turns the copy into a card. After
        // the failure the player therefore holds four cards and needs no copy any more.
        game.Refuse(static path => path.Contains("customize", StringComparison.OrdinalIgnoreCase));
        game.Tap("OK");
        game.Tap("OK");
        game.Refuse(null);
        game.Tap("Clear all"); // the copy has gone, and its card is here
        game.See("No spare copy is needed.");
        game.Tap("Clear slots");
        game.See("Filled slots to clear: 2");
        game.Tap("OK");
        game.See("The slots of the part are empty again.");
        game.Tap("OK");
        game.FramesUntil(static () => SceneStock.Contains(SceneID.UpgradeList) && !SceneStock.IsLoadingScene);
        game.OnServer(request =>
        {
            Assert.Empty(request.Service<PartBox>().Get(motor).Customize);
            // The three given cards and the one from the copy are used up, so the failed try has
            // cost nothing twice.
            Assert.Equal(0, request.Ledger.Held(motor_reset_card));
            Assert.Null(request.Store.Find<PartDocument>(request.UserId, spare));
        });

        static MenuPitboxSelectItem? Grid() => MenuPitboxSelectItem.GetFacade();
    }

    [Fact]
    public void A_slot_is_cleared_and_all_empty_ones_are_filled_at_once()
    {
        const int motor_reset_card = 80400300,
            kit = 80100100,
            faster = 31037;
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        long motor = 0;
        game.OnServer(request =>
        {
            motor = request.Service<Machines>().All.Single().Positions[PositionId.MOTOR];
            PartDocument part = request.Service<PartBox>().Get(motor);
            // At this rarity the part has three slots, as the check at the end shows. Slot 0 is
            // filled, to be cleared first.
            part.Rarity = 3;
            part.Customize =
            [
                new CustomizeSlot
                {
                    customizeId = faster,
                    result = 1,
                    customizeLevel = 1,
                },
            ];
            request.Store.Save(part);
        });
        game.Give((motor_reset_card, 9), (kit, 99));
        Open(motor);
        HashSet<string> refused = [];
        // Refuses each of the two paths once. Add returns true only for a path that isn't in the
        // set yet, so the first "customize/delete" fails and the second goes through, and
        // "customize/executeBulk" likewise. Other paths never reach Add.
        game.Refuse(path => path is "customize/delete" or "customize/executeBulk" && refused.Add(path));
        game.Tap("to_clear");
        game.Tap("m_obj_button_clear");
        game.See("That didn't work.");
        game.Tap("OK");
        game.Tap("m_obj_button_clear"); // the question is still there
        game.See("The slot is empty again.");
        game.Tap("OK");
        game.OnServer(request => Assert.Empty(request.Service<PartBox>().Get(motor).Customize));
        game.Tap("Empty slot");
        game.Tap("m_back_mode_button_execute");
        game.Tap("Rev winding");
        game.Tap("Fill slots");
        game.See("How many empty slots should get this effect?");
        game.Tap("m_obj_button_max");
        game.Tap("m_obj_button_execute");
        game.See("Customize with this effect?");
        game.Tap("Try again after a failure");
        game.See("After a failure the next try starts at once");
        game.Tap("OK");
        game.See("Every try uses up items.");
        game.Tap("Cancel");
        // The dialog has to be gone before the next tap, which is meant for the button behind it.
        game.FramesUntil(() => !ScreenSearch.IsShown(game.App, "Every try uses up items."));
        game.Tap("m_obj_button_execute");
        game.See("Customize with this effect?");
        game.Tap("OK");
        game.See("That didn't work.");
        game.Tap("OK");
        // The first try was refused, so the same button has to bring up the question again with
        // the choice kept.
        game.Tap("m_obj_button_execute");
        game.See("Customize with this effect?");
        game.Tap("OK");
        game.FramesUntil(static () => SceneStock.Contains(SceneID.UpgradeResult) && !SceneStock.IsLoadingScene);
        game.OnServer(request =>
        {
            // The slots are sorted before they are compared, because the order in which they were
            // filled doesn't matter here.
            Assert.Equal([0, 1, 2], request.Service<PartBox>().Get(motor).Customize.Select(static slot => slot.slot).Order());
            // The number of tries isn't fixed, so the test compares the client's count with the
            // server's ledger instead of a number.
            Assert.Equal(request.Ledger.Held(kit), MenuUtility.GetConsumeItemCount(kit));
        });
        game.Tap("OK");
        game.See("Clear all");
        game.See("Rev winding");
    }

    /// <summary>The price in the question was that of the next step by then.</summary>
    [Fact]
    public void What_has_changed_on_another_device_is_shown_and_not_paid_for()
    {
        const int faster = 31037,
            polish = 80200100,
            material = 76000000;
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        game.Teach(400000);
        long motor = 0;
        game.OnServer(request => motor = request.Service<Machines>().All.Single().Positions[PositionId.MOTOR]);
        // Used here for the starting state, before the list is open. ReadPlayer then brings the
        // client up to date, so that only the later changes take it by surprise.
        OnAnotherDevice(static part =>
            part.Customize = [
                new CustomizeSlot
                {
                    customizeId = faster,
                    result = 1,
                    customizeLevel = 1,
                },
            ]
        );
        game.ReadPlayer();
        game.Give((polish, 99), (material, 99), (80100100, 99));
        (long, long) owned = default;
        // Taken after the gifts and before the first question, to prove later that neither refused
        // step was paid for.
        game.OnServer(request => owned = (request.Ledger.Held(polish), request.Ledger.Held(material)));
        Open(motor);
        game.Tap("First Polish");
        game.Tap("m_back_mode_button_execute");
        game.See("To which level?");
        // The question on screen was made for level 1, while the server now has 47. Confirming it
        // must not strengthen from there.
        OnAnotherDevice(static part => part.Customize[0].customizeLevel = 47);
        game.Tap("OK");
        game.See("This part has changed on another device.");
        Assert.False(ScreenSearch.IsShown(game.App, "47"));
        game.Tap("OK");
        game.See("47");
        game.Tap("Evolve");
        // The same trap for the rarity: the open question belongs to the rarity before this
        // change.
        OnAnotherDevice(static part => part.Rarity = 3);
        game.Tap("OK");
        game.See("This part has changed on another device.");
        game.Tap("OK");
        // The helper only reads here. Rarity 3 and level 47 are just what the other device set, so
        // neither confirmation went a step further.
        OnAnotherDevice(static part => Assert.Equal((3, 47), (part.Rarity, part.Customize[0].customizeLevel)));
        game.OnServer(request => Assert.Equal(owned, (request.Ledger.Held(polish), request.Ledger.Held(material))));

        // The client now knows the current state, so this time the step from 3 to 4 is really
        // made.
        game.Tap("Evolve");
        game.Tap("OK");
        game.See("Rarity 3 to rarity 4");
        game.Tap("OK");

        game.Tap("Empty slot");
        game.Tap("m_back_mode_button_execute");
        game.Tap("Rev winding");
        game.Tap("m_back_mode_button_execute");
        // Takes slot 1 while the player is about to fill it. Level 23 is a number that can be
        // recognized on the screen afterwards.
        OnAnotherDevice(static part =>
            part.Customize.Add(
                new CustomizeSlot
                {
                    slot = 1,
                    customizeId = faster,
                    result = 2,
                    customizeLevel = 23,
                }
            )
        );
        game.Tap("m_obj_button_execute");
        game.See("This slot is taken already.");
        game.Tap("OK");
        game.See("Clear all");
        game.See("23");

        // Changes the stored motor without telling the client. It uses the id in motor, so that
        // has to be set before the first call.
        void OnAnotherDevice(Action<PartDocument> change) =>
            game.OnServer(request =>
            {
                PartDocument part = request.Service<PartBox>().Get(motor);
                change(part);
                request.Store.Save(part);
            });
    }

    /// <summary>
    /// Opens the upgrade list at the motor's position with the given part chosen and no slot
    /// picked, as -1 says. The part is named by the id of the player's copy.
    /// </summary>
    private static void Open(long part) =>
        MenuUpgradeList.ChangeScene(
            manager: null,
            PositionId.MOTOR,
            part,
            MenuUpgradeList.MenuType.Invalid,
            select_slot: -1,
            item_compare: null,
            machine_setting: null,
            machine_setting_tuneup_default: null
        );
}
