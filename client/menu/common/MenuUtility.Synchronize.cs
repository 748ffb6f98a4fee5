using System.Collections;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// Waits until a table of the player is up to date; after a failure, which was told, it goes on with the old contents. The wait ends with
// the scene that asks; its callback is then never called.
public static partial class MenuUtility
{
    public static Routine? WaitSynchronizeMachine(SceneObject? scene_object, bool flag_set_dirty, Action? on_finished) =>
        WaitFor(scene_object, UserDataHolder.MachineList, flag_set_dirty, on_finished);

    public static Routine? WaitSynchronizeItem(SceneObject? scene_object, int category, bool flag_set_dirty, Action? on_finished) =>
        WaitFor(scene_object, UserDataHolder.GetItemListCategory(category), flag_set_dirty, on_finished);

    public static Routine? WaitSynchronizeItemStorage(SceneObject? scene_object, int number, bool flag_set_dirty, Action? on_finished) =>
        WaitFor(scene_object, UserDataHolder.StorageItemListStock.Get(number), flag_set_dirty, on_finished);

    public static Routine? WaitSynchronizeItemStorage(SceneObject? scene_object, bool flag_set_dirty, Action? on_finished) =>
        WaitFor(scene_object, UserDataHolder.StorageItemListStock, flag_set_dirty, on_finished);

    public static Routine? WaitSynchronizeUserInfo(SceneObject? scene_object, bool flag_set_dirty, Action? on_finished) =>
        WaitFor(scene_object, UserDataHolder.UserInfo, flag_set_dirty, on_finished);

    /// <summary>For a table that only one question needs.</summary>
    internal static Routine? WaitSynchronize(UserDataBase table, bool flag_set_dirty, Action on_finished) =>
        WaitFor(SceneStock.GetActiveSceneObject(), table, flag_set_dirty, on_finished);

    private static Routine? WaitFor(SceneObject? scene_object, UserDataBase? table, bool flag_set_dirty, Action? on_finished)
    {
        return !scene_object.IsAlive() ? null : scene_object.StartRoutine(Wait());

        IEnumerator Wait()
        {
            if (table is not null)
            {
                if (flag_set_dirty)
                    table.SetDirty();
                if (table.NeedsSynchronize())
                {
                    table.Synchronize();
                    while (table.IsSynchronizing())
                        yield return null;
                }
            }
            on_finished.SafeInvoke();
        }
    }

    /// <summary>A price holds for a part as it was shown, and the player may have changed it on another device since. Then nothing is paid:
    /// he sees how it is now.</summary>
    internal static void WhenStillAsShown(
        SceneObject? scene_object,
        Item part,
        Func<Item, bool> is_as_shown,
        Action on_unchanged,
        Action<Item> on_changed
    )
    {
        UserDataHolder.ItemListParts.SetDirty(part.itemId);
        WaitSynchronizeItem(scene_object, Definitions.Item.CATEGORY_PARTS, flag_set_dirty: false, () =>
        {
            if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(part.instanceItemId) is not { } now || is_as_shown(now))
                on_unchanged();
            else
                WaitSynchronizeAllIfNeeds(() => InstantiateMessageBoxOk("TEXT_ID_UI_PART_CHANGED", () => on_changed(now)));
        });
    }

    /// <summary>Every kind of item. Goes on when the scene has gone.</summary>
    public static Routine? WaitSynchronizeAllIfNeeds(Action? on_finished)
    {
        UserDataHolder.ItemList.SynchronizeAllIfNeeds();
        return on_finished is null ? null : CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            while (UserDataHolder.ItemList.IsSynchronizingAny())
                yield return null;
            on_finished.SafeInvoke();
        }
    }
}
