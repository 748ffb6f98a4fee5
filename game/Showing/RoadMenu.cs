/*
 * Adds three groups of entries to the development launcher, each entry opening a menu scene. A
 * chosen entry starts Open as a routine, which logs in, reads the machine list and the user info,
 * gets a first machine through TakeKit if the count is below one, and only then changes the scene.
 * The order matters because the count is taken from tables that Read has just synchronized.
 */
using System.Collections;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using RaceType = Tavrin.Client.Menu.MenuRaceSelectManager.RaceType;

namespace Tavrin.Game.Showing;

/// <summary>Roads into the menus in the development launcher. They log in, and a new player gets a machine.</summary>
internal static class RoadMenu
{
    private const int FIRST_KIT = 1;
    /// <summary>
    /// Each link serves twice: as the entry's label and as the argument of Footer.ChangeScene.
    /// </summary>
    private static readonly string[] s_places =
    [
        "lottery",
        "shop",
        "itemlist",
        "dress_up",
        "labo",
        "mission",
        "world",
        "course_edit",
        "user_cup",
        "team",
        "exchange_shop",
        "workshop",
        "pvp_course",
        "ugc_map",
        "ugc_mystation",
    ];

    public static void AddGroup()
    {
        AddGroup(
            "Race hub",
            ("Season cup", () => MenuRaceSelectManageScene.ChangeScene(manager: null, RaceType.SeasonCup)),
            ("Match of friends", () => MenuRaceSelectManageScene.ChangeScene(manager: null, RaceType.FriendMatch)),
            ("Battles", () => MenuRaceSelectManageScene.ChangeScene(manager: null, RaceType.Pvp))
        );
        AddGroup("Garage", ("Home", () => PitBoxScene.ChangeScene()), ("Tune-up", () => MenuTuneUpSetting.ChangeScene(null)));
        // Everything that the footer leads to, also what a new player hasn't opened yet.
        AddGroup("Places", [.. s_places.Select(static link => (link, (Action)(() => Footer.ChangeScene(link))))]);
    }

    private static void AddGroup(string group, params (string name, Action open)[] entries)
    {
        // Without a group from the launcher the entries are dropped and nothing else happens.
        if (DebugLauncher.AddGroup(group) is not { } roads)
            return;
        foreach ((string name, Action open) in entries)
            roads.AddItem(name, () =>
            {
                // Only starts the routine; the entry returns true without waiting for the login or
                // the scene.
                App.Current.Routines.Start(Open(open));
                return true;
            });
    }

    private static IEnumerator Open(Action open)
    {
        yield return DebugAccount.LogIn();
        foreach (UserDataBase table in new UserDataBase[] { UserDataHolder.MachineList, UserDataHolder.UserInfo })
            yield return Read(table);
        if (MenuUtility.GetMachineCount() < 1)
            yield return TakeKit();
        open();
    }

    private static IEnumerator Read(UserDataBase table)
    {
        // The table is marked dirty before the request, then the routine waits frame by frame
        // until it is synchronized.
        table.SetDirty();
        table.Synchronize();
        while (!table.IsSynchronized())
            yield return null;
    }

    private static IEnumerator TakeKit()
    {
        SceneObject scene = SceneStock.GetActiveSceneObject()!;
        HTTPConnection chosen = scene.HTTPRequest(Api.TutorialMachineSelect, new() { selectId = FIRST_KIT });
        while (!chosen.IsComplete)
            yield return null;
        // The choice has to be complete before this read, since the kit's id and rarity for the
        // next request come from the list.
        yield return Read(UserDataHolder.ItemListUnopenedParts);
        // With no unopened kit this routine ends early, and Open still goes on to the scene.
        if (UserDataHolder.ItemListUnopenedParts.ElementAtOrDefault(0) is not { } kit)
            yield break;
        HTTPConnection built = scene.HTTPRequest(
            Api.ItemConsume,
            new()
            {
                consumeItemList =
                [
                    new ConsumeItem
                    {
                        itemId = kit.itemId,
                        rarity = kit.rarity,
                        consumeQuantity = 1,
                    },
                ],
            }
        );
        while (!built.IsComplete)
            yield return null;
        yield return Read(UserDataHolder.MachineList);
        // Comes after the read, so the machine list is marked dirty again along with the rest.
        UserDataHolder.SetDirtyAll();
    }
}
