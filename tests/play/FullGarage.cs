/*
 * Fills a player's places to their limits, for tests that need a crowded account. Fill works on
 * the server inside a request: it opens kits until the machine slots are taken, stows parts up to
 * the room of each storage, and then adds wrapped packages, gifts, presets and followed people.
 * FillLists goes through the game's own API instead and needs a logged-in player with a machine.
 * Items and amounts follow from loop counters, so the same masters give the same mixture.
 */
using System.Globalization;
using System.Text.Json;
using Tavrin.Client.Menu;
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Garage;
using Tavrin.Server.Items;
using Tavrin.Server.Profiles;
using Item = Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Tests.Play;

/// <summary>A player who never sells and never deletes: every place that can be full is full.</summary>
internal static class FullGarage
{
    private const int GIFTS = 75,
        KINDS_OF_MARKS = 10,
        FIRST_MARK = 4,
        BUILDS = 10,
        FOLLOWED = 100,
        FIRST_COURSE = 1000;

    public static void Fill(Request request)
    {
        IReadOnlyList<ItemUnopenedPartsParamMaster> packages = request.Server.Masters.Rows<ItemUnopenedPartsParamMaster>();
        // Kits come from the table of all items, and parts are the packages that are not kits. The
        // two are kept apart because opening a kit adds a machine, while parts are only looked
        // into by Stow.
        List<int> kits = [.. request.Server.Masters.Rows<ItemMaster>().Select(static row => row.itemId).Where(IsKit)],
            parts = [.. packages.Select(static row => row.itemId).Where(static id => !IsKit(id))];
        Machines machines = request.Service<Machines>();
        Wrapping wrapping = request.Service<Wrapping>();
        PartBox box = request.Service<PartBox>();

        int slots = request.Server.Levels.MachineSlots(request.Player.Level);
        // The machines are counted anew in each pass, so the loop ends only because every opened
        // kit adds one. Kits already owned count towards the slots.
        for (int i = 0; machines.All.Count() < slots; i++)
            wrapping.Open(kits[i % kits.Count], 1 + i % 5, 1);
        // The keys of this setting are storage numbers and the values are their room.
        foreach (JsonProperty storage in request.Server.Economy.Value("player.storage").EnumerateObject())
            Stow(int.Parse(storage.Name, CultureInfo.InvariantCulture), storage.Value.GetInt32());
        Stow(0, PartBox.Most);

        for (int i = 0; i < packages.Count; i++)
        {
            // Package i comes in 1 + i % 5 rarities with differing amounts. For i = 2 these are
            // rarities 1 to 3, with 4, 5 and 6 pieces.
            for (int rarity = 1; rarity <= 1 + i % 5; rarity++)
                request.Ledger.Give(packages[i].itemId, 1 + (i + rarity) % 7, rarity);
        }
        for (int i = 0; i < GIFTS; i++)
        {
            // Gifts take turns: a wrapped part, coins, a kit. Gift 3 is a part again, number 21 of
            // the list (counted round its length), with a quantity of 4.
            int item =
                i % 3 == 0 ? parts[i * 7 % parts.Count]
                : i % 3 == 1 ? Item.MONEY_COIN
                : kits[i % kits.Count];
            request.Presents.Send(
                "TEXT_ID_PRESENT_NO_ROOM",
                [
                    new SimpleItem
                    {
                        itemId = item,
                        quantity = 1 + i,
                        rarity = 1,
                    },
                ]
            );
        }
        // All presets hold the parts of this one machine and differ only in slot and name.
        // Positions with no part, stored as 0, are left out.
        MachineDocument first = machines.All.First();
        for (int slot = 1; slot <= BUILDS; slot++)
        {
            request.Store.Save(
                new PresetDocument
                {
                    Owner = request.UserId,
                    Id = slot,
                    Preset = new PartsPreset
                    {
                        slot = slot,
                        presetName = "Build " + slot,
                        presetDataList =
                        [
                            .. first
                                .Positions.Where(static at => at.Value > 0)
                                .Select(static at => new PartsPresetData { positionId = at.Key, instanceItemId = at.Value }),
                        ],
                    },
                }
            );
        }
        // If the server has fewer people than this, all of them are followed. Profile ids must be
        // numbers, as they become the document's id.
        foreach (Person person in request.Server.People.All.Take(FOLLOWED))
            request.Store.Save(
                new FollowDocument
                {
                    Owner = request.UserId,
                    Id = long.Parse(person.ProfileId, CultureInfo.InvariantCulture),
                    At = request.Now,
                }
            );

        static bool IsKit(int id) => ItemID.GetSubCategory(id) == Item.SUB_CATEGORY_UNOPENED_KIT;

        void Stow(int storage, int room)
        {
            // Starts from the number of parts already there, so only the missing ones are made and
            // a full storage is left alone.
            for (int i = request.Store.All<PartDocument>(request.UserId).Count(part => part.Storage == storage); i < room; i++)
            {
                int package = parts[i % parts.Count];
                // Only the first part of the package is used. The second argument changes after
                // seven parts: 0 to 6 get 1, 7 to 13 get 2, and after 6 it begins again with 1.
                PartDocument part = box.Make(wrapping.Parts(package).First(), 1 + i / 7 % 6);
                part.Storage = storage;
                // Every ninth part gets a mark, a single bit that moves up each time: part 0 has
                // 4, part 9 has 8, part 81 has 2048, and part 90 has 4 again. The division and
                // remainder are worked out before the shift.
                part.Mark = i % 9 == 0 ? FIRST_MARK << i / 9 % KINDS_OF_MARKS : 0;
                // Storage and mark are set after Make, so the part has to be saved with them.
                request.Store.Save(part);
            }
        }
    }

    /// <summary>Drafts of courses and kept diagnoses.</summary>
    public static void FillLists(RunningGame game)
    {
        // Slot 1 takes preset 1001, slot 4 takes 1004 and slot 5 goes back to 1000.
        for (int slot = 1; slot <= CourseDocument.OwnSlots; slot++)
            game.Ask(Api.MyCourseCreate, new() { courseId = slot, presetId = FIRST_COURSE + slot % 5 });
        // The diagnosis uses up this item, so it is given first. The result lands in the slot for
        // the latest one, from which the loop copies it into each of the slots after it.
        game.Give((Diagnose.DIAGNOSE_CONSUME_ITEM_ID, Diagnose.DIAGNOSE_CONSUME_ITEM_QUANTITY));
        game.Ask(Api.DiagnoseDiagnoseMachine, new() { machineId = (int)MenuUtility.GetMachine(0)!.machineId });
        for (int slot = Diagnose.BEFORE_DIAGNOSE_RESULT_SLOT + 1; slot <= Diagnose.DIAGNOSE_SLOT_MAX; slot++)
            game.Ask(
                Api.DiagnoseSaveDiagnoseHistory,
                new()
                {
                    diagnoseHistorySlot = Diagnose.BEFORE_DIAGNOSE_RESULT_SLOT,
                    saveDiagnoseHistorySlot = slot,
                    slotName = "Pebble " + slot,
                }
            );
    }
}
