/*
 * Adds a launcher group whose items log in, bring the player's tables up to date and change to the
 * race selection scene with the chosen race type. The work runs as a routine: Open waits for the
 * login, then for Read on each table, and goes through TakeKit only when the player has no
 * machine.
 */
using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Menu;
using Tavrin.Client.Shell;
using Tavrin.Engine;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using RaceType = Tavrin.Client.Menu.MenuRaceSelectManager.RaceType;

namespace Tavrin.Game.Driving;

/// <summary>Roads of the race hub in the development launcher. They log in, and a new player gets a machine.</summary>
static class RoadMenu
{
    private const int FIRST_KIT = 1;

    public static void AddGroup()
    {
        if (DebugLauncher.AddGroup("Race hub") is not { } roads) return;
        foreach ((string name, RaceType type) in new[] { ("Season cup", RaceType.SeasonCup), ("Match of friends", RaceType.FriendMatch) })
            roads.AddItem(name, () =>
            {
                // The item answers at once, while the login and the requests go on over later
                // frames.
                App.Current.Routines.Start(Open(type));
                return true;
            });
    }

    private static IEnumerator Open(RaceType type)
    {
        yield return DebugAccount.LogIn();
        foreach (UserDataBase table in new UserDataBase[] { UserDataHolder.MachineList, UserDataHolder.UserInfo }) yield return Read(table);
        // Relies on the machine list read just above.
        if (MenuUtility.GetMachineCount() < 1) yield return TakeKit();
        MenuRaceSelectManageScene.ChangeScene(null, type);
    }

    private static IEnumerator Read(UserDataBase table)
    {
        table.SetDirty();
        table.Synchronize();
        while (!table.IsSynchronized()) yield return null;
    }

    /// <summary>
    /// The order matters: the selection must be answered before the unopened parts are read,
    /// because the second request consumes the first entry of that list.
    /// </summary>
    private static IEnumerator TakeKit()
    {
        SceneObject scene = SceneStock.GetActiveSceneObject()!;
        var chosen = scene.HTTPRequest<ApiTavrinResponseTutorialMachineSelect>("tutorial/machineSelect", new ApiTavrinRequestTutorialMachineSelect { selectId = FIRST_KIT });
        while (!chosen.IsComplete) yield return null;
        yield return Read(UserDataHolder.ItemListUnopenedParts);
        // With no unopened parts the routine stops here, and Open still changes the scene.
        if (UserDataHolder.ItemListUnopenedParts.ElementAtOrDefault(0) is not { } kit) yield break;
        var built = scene.HTTPRequest<ApiTavrinResponseItemConsume>("item/consume",
            new ApiTavrinRequestItemConsume { consumeItemList = [new ConsumeItem { itemId = kit.itemId, rarity = kit.rarity, consumeQuantity = 1 }] });
        while (!built.IsComplete) yield return null;
        yield return Read(UserDataHolder.MachineList);
        UserDataHolder.SetDirtyAll();
    }
}
