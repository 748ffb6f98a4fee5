/*
 * Checks which parts the recycling screens let go of, for single parts and for a heap of several
 * hundred. Each test makes parts on the server through OnServer and then has the client read its
 * lists again, because the client's copies don't follow such a change by themselves. The sell
 * lists are opened directly or through the inventory, and the outcome is read off the screen or,
 * after the bulk recycling, from the server's part box. The game belongs to one test, since xUnit
 * builds the class anew for each.
 */
using Tavrin.Client.Menu;
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Server;

namespace Tavrin.Tests.Play;

/// <summary>A garage that is nearly full.</summary>
public sealed class SpareTwinsTests : IDisposable
{
    private const int MOTOR = 13100300,
        RARE_MOTOR = 13100600,
        FRONT_WHEEL = 14000100,
        MANY = 400;

    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void Nobody_gives_away_the_last_motor()
    {
        m_game.LogInWithMachine();
        // Makes another motor beside the machine's own: the test needs a motors[1].
        m_game.OnServer(static request => request.Service<PartBox>().Make(MOTOR, 1));
        m_game.Refresh(UserDataHolder.ItemListParts);
        List<MenuUtility.ItemInfo> motors = Owned(Item.SUB_CATEGORY_PARTS_MOTOR);
        Assert.NotNull(MenuInventoryList.InstantiateSellList(motors[..1], quantity_list: null, on_execute: null, on_close: null));
        // The list opens while one motor stays behind; offering every motor gives no list but a
        // refusal.
        Assert.Null(MenuInventoryList.InstantiateSellList(motors, quantity_list: null, on_execute: null, on_close: null));
        m_game.See("Every machine needs this: Motor");
        m_game.OnServer(request =>
        {
            PartDocument stored = request.Service<PartBox>().Get(motors[1].InstanceId);
            stored.Storage = Item.STORAGE_NUMBER_FREE;
            request.Store.Save(stored);
        });
        m_game.Refresh(UserDataHolder.ItemListParts);
        // The part was moved on the server, so the storage list has to be marked stale as well as
        // the parts list.
        UserDataHolder.StorageItemListStock.SetDirty();
        MenuInventoryList.InstantiateSellList(motors[..1], quantity_list: null, on_execute: null, on_close: null);
        m_game.See("Really recycle?"); // the other one lies in a storage
    }

    [Fact]
    public void Spare_front_wheels_are_none_for_the_rear()
    {
        m_game.LogInWithMachine();
        // Only the front kind gets a spare here, while every rear wheel is offered below; a count
        // that lumped the wheels together would let them go.
        m_game.OnServer(static request => request.Service<PartBox>().Make(FRONT_WHEEL, 1));
        m_game.Refresh(UserDataHolder.ItemListParts);
        MenuInventoryList.InstantiateSellList(
            Owned(Item.SUB_CATEGORY_PARTS_WHEEL_REAR),
            quantity_list: null,
            on_execute: null,
            on_close: null
        );
        m_game.See("Every machine needs this: Rear wheel");
    }

    /// <summary>
    /// Reads the client's copy, so a Refresh has to come first after parts were made on the server.
    /// </summary>
    private static List<MenuUtility.ItemInfo> Owned(int sub_category) =>
        [
            .. UserDataHolder
                .ItemListParts.Where(part => ItemID.GetSubCategory(part.itemId) == sub_category)
                .Select(static part => new MenuUtility.ItemInfo(
                    part.instanceItemId,
                    part.itemId,
                    part.rarity,
                    pit: -1,
                    awaked_rank: 0,
                    flag_check: false
                )),
        ];

    [Fact]
    public void Whoever_recycles_may_give_away_all_spare_twins_at_once()
    {
        m_game.LogInWithMachine();
        m_game.OnServer(static request =>
        {
            for (int i = 0; i < MANY; i++)
                request.Service<PartBox>().Make(MOTOR, 1);
            // The second argument is no count: five calls with 5 leave five rare motors at the
            // end.
            for (int i = 0; i < 5; i++)
                request.Service<PartBox>().Make(RARE_MOTOR, 5);
        });
        m_game.Refresh(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        long[] motors =
        [
            .. UserDataHolder.ItemListParts.Where(static part => part.itemId == MOTOR).Select(static part => part.instanceItemId),
        ];
        long mounted = motors[^1],
            saved = motors[^2];
        m_game.Ask(
            Api.PresetRegister,
            new()
            {
                isNew = true,
                presetDataList = new()
                {
                    slot = 1,
                    presetName = "Quick one",
                    presetDataList = [new() { positionId = PositionId.MOTOR, instanceItemId = saved }],
                },
            }
        );
        // Recycling the saved motor by itself brings a warning, and Cancel keeps it for the bulk
        // run below.
        MenuPitboxManager.CheckConfirmSelectParts(
            MenuPitboxManager.ConfirmType.Recycling,
            "TEXT_ID_RECYCLING_ITEM_CONFIRM",
            saved,
            MOTOR,
            rarity: 1,
            static _ => { }
        );
        m_game.See("A build preset needs it.");
        m_game.Tap("Cancel");
        m_game.Ask(
            Api.MachineUpdateMachineSetting,
            new()
            {
                machineId = MenuUtility.GetMachine(0)!.machineId,
                machinePartsSettingList =
                [
                    new()
                    {
                        positionId = PositionId.MOTOR,
                        parts = new() { instanceId = mounted, partsId = MOTOR },
                    },
                ],
            }
        );
        // Ask went past the machine screens, so the client's machine list has to be marked stale
        // by hand.
        UserDataHolder.MachineList.SetDirty();
        Footer.ChangeScene("itemlist");
        m_game.Tap("Parts");
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.InventoryList) && !SceneStock.IsLoadingScene);
        m_game.Tap("Recycle");
        m_game.See("Recycle these?");
        m_game.Tap("OK");
        m_game.See("It can't be undone");
        m_game.Tap("OK");
        m_game.Wait(300);
        m_game.OnServer(request =>
        {
            // MANY made 400 twins; the two that remain are the mounted one and the one that the
            // preset names.
            Assert.Equal(2, request.Service<PartBox>().Loose.Count(static part => part.ItemId == MOTOR));
            Assert.True(request.Service<PartBox>().IsUsed(request.Service<PartBox>().Get(mounted)));
            Assert.Equal(saved, request.Service<PartBox>().Get(saved).Id); // a saved build has it
            // The rare twins are spare too, yet the bulk choice leaves all five alone.
            Assert.Equal(5, request.Service<PartBox>().Loose.Count(static part => part.ItemId == RARE_MOTOR));
        });
    }
}
