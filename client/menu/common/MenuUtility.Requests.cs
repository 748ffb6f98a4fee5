/*
 * Sends small requests for a screen and hands the outcome to a callback. The yes-or-no calls go
 * through Tell, which answers false for a scene that is gone and otherwise says whether a response
 * came. RequestFavorite builds on the two status calls, picks one by where the part is kept, and
 * changes the local item only after success. RequestItemConsume and RequestBadgeList call Send
 * themselves because they hand back data, with null for failure. The badge request may run a
 * second time, after a check of the presents.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Small calls that many screens need. Each answers once; errors are shown by the queue.
public static partial class MenuUtility
{
    /// <summary>
    /// Turns a response into a bool: null counts as failure, and the content isn't looked at. For a
    /// scene that is gone the callback runs before this method returns, so callers must be ready
    /// for an answer during the call itself.
    /// </summary>
    private static void Tell<TRequest, T>(SceneObject? scene, Command<TRequest, T> command, TRequest request, Action<bool>? on_recieved)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (!scene.IsAlive())
            on_recieved?.Invoke(false);
        else
            scene.Send(command, request, response => on_recieved?.Invoke(response is not null));
    }

    /// <summary>
    /// RequestFavorite shows how the pair is used: status names the mark, and value is 1 to set it
    /// or 0 to clear it. The local item isn't touched here, so the caller has to bring it up to
    /// date after a true answer.
    /// </summary>
    public static void RequestItemUpdateStatus(
        SceneObject? scene_object,
        long instatnce_id,
        int item_id,
        int status,
        int value,
        Action<bool> on_recieved
    ) =>
        Tell(
            scene_object,
            Api.ItemUpdateStatus,
            new()
            {
                instanceItemId = instatnce_id,
                itemId = item_id,
                status = status,
                value = value,
            },
            on_recieved
        );

    /// <summary>
    /// Carries the same fields as RequestItemUpdateStatus but through the storage command. The
    /// caller has to know where the part is kept, as nothing here looks it up.
    /// </summary>
    public static void RequestStorageItemUpdateStatus(
        SceneObject? scene_object,
        long instatnce_id,
        int item_id,
        int status,
        int value,
        Action<bool> on_recieved
    ) =>
        Tell(
            scene_object,
            Api.StorageUpdateStatus,
            new()
            {
                instanceItemId = instatnce_id,
                itemId = item_id,
                status = status,
                value = value,
            },
            on_recieved
        );

    /// <summary>Sets a part's mark, or clears the one it has.</summary>
    public static void RequestFavorite(SceneObject? scene_object, long instance_id, int favorite, Action<bool> on_finished)
    {
        // Storage is searched only when the owned parts don't have the instance. Which search
        // found it also decides the command further down, so owned is kept apart from item.
        Item? owned = UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id),
            item = owned ?? GetItemDataStorage(instance_id);
        if (item is null)
        {
            on_finished(false);
            return;
        }
        // Setting sends the new mark with 1. Clearing sends the mark that the item has now with 0,
        // because favorite is 0 then and names none.
        int current = GetFavorite(item),
            status = favorite != 0 ? favorite : current,
            value = favorite != 0 ? 1 : 0;
        if (owned is not null)
            RequestItemUpdateStatus(scene_object, item.instanceItemId, item.itemId, status, value, Take);
        else
            RequestStorageItemUpdateStatus(scene_object, item.instanceItemId, item.itemId, status, value, Take);

        void Take(bool done)
        {
            // A failed request leaves the local item untouched, and the caller still gets its
            // answer below.
            if (done)
            {
                // Takes out the old mark's bits, puts in the new ones and leaves the rest: with
                // status 9, current 8 and favorite 4, 9 & ~8 is 1 and 1 | 4 is 5. With favorite 0
                // it would stay at 1.
                item.status = item.status & ~current | favorite;
                SetDirty(item.itemId);
            }
            on_finished(done);
        }
    }

    /// <summary>Opens boxes, uses tickets. Answers what came out; null when it has failed.</summary>
    public static void RequestItemConsume(
        SceneObject? scene_object,
        List<ConsumeItem> item_list,
        Action<List<Item>?> on_recieved,
        bool is_force_back_to_title_on_error = false
    )
    {
        if (!scene_object.IsAlive())
        {
            on_recieved(null);
            return;
        }
        scene_object
            .Send(Api.ItemConsume, new() { consumeItemList = item_list }, response =>
            {
                // The first item alone picks the sound, so a mixed list sounds like its first
                // entry. An empty list or a failed call is silent.
                if (response is not null && item_list.FirstOrDefault() is { } first)
                    SoundUtility.PlayMenuSE(
                        ItemID.GetSubCategory(first.itemId) == Definitions.Item.SUB_CATEGORY_UNOPENED_KIT
                            ? OutGame_SE.Unboxing_KitBox
                            : OutGame_SE.Unwrapping_Parts
                    );
                on_recieved(response?.addItemList);
            })
            .IsForceBackToTitleOnError = is_force_back_to_title_on_error;
    }

    /// <summary>What the red marks of the navigation tell. When the server has new tables, presents are counted first and the list is asked
    /// for once more.</summary>
    /// <param name="is_awaited">Otherwise the player goes on meanwhile.</param>
    public static void RequestBadgeList(
        SceneObject? scene_object,
        List<int>? rule_id_list,
        Action<List<Badge>?>? on_recieved,
        bool is_retry = false,
        bool is_awaited = true
    )
    {
        if (!scene_object.IsAlive())
        {
            on_recieved?.Invoke(null);
            return;
        }
        // The ids are copied into the request, so adding to rule_id_list further down doesn't
        // alter the one already made.
        HTTPConnection call = scene_object.Send(Api.BadgeBadgeList, new() { ruleIds = [.. rule_id_list ?? []] }, response =>
        {
            // Ends here unless a first answer carries the cache reset badge. is_retry prevents a
            // third round: should the badge still be there, the list is handed over as it is
            // instead of being asked for again and again.
            if (
                is_retry
                || response is null
                || !response.badgeList.Exists(badge => badge.ruleId == Definitions.Badge.CLIENT_MASTER_CACHE_RESET)
            )
            {
                on_recieved?.Invoke(response?.badgeList);
                return;
            }
            scene_object.Send(Api.PresentCheckPresent, request: null, checked_presents =>
            {
                if (checked_presents is null)
                {
                    on_recieved?.Invoke(null);
                    return;
                }
                // Adds to the caller's own list, which keeps the extra id afterwards. With a null
                // list there is nothing to add to, and the second request goes out without ids
                // like the first.
                rule_id_list?.Add(Definitions.Badge.RULE_PRESENT_NOT_RECEIVED_COUNT);
                RequestBadgeList(scene_object, rule_id_list, on_recieved, is_retry: true, is_awaited);
            });
        });
        // Both rounds get these two flags, since the second one passes through here too; the
        // present check between them gets neither.
        call.IsRefresh = true;
        call.IsUnawaited = !is_awaited;
    }

    /// <summary>
    /// The value goes out as addCount, an amount to add and not a new total.
    /// </summary>
    public static void RequestCountUpReminder(
        SceneObject? scene_object,
        int rule_id,
        string rule_param,
        int value,
        Action<bool>? on_recieved
    ) =>
        Tell(
            scene_object,
            Api.ReminderCountUpReminder,
            new()
            {
                reminderRuleId = rule_id,
                reminderRuleParam = rule_param,
                addCount = value,
            },
            on_recieved
        );

    /// <summary>
    /// A missing id passes null for the scene, which makes Tell answer false without sending. The
    /// id still needs its fallback, because the request is built before Tell looks at the scene.
    /// </summary>
    public static void RequestCourseFavoriteSave(SceneObject? scene_object, string? unique_id, Action<bool>? on_recieved) =>
        Tell(
            string.IsNullOrEmpty(unique_id) ? null : scene_object,
            Api.RaceCourseFavoriteSave,
            new() { raceUniqueId = unique_id ?? "", isForceRacePracticeDefault = 1 },
            on_recieved
        );

    // Names go through the active scene; without one nothing is sent and nobody called.
    public static void RequestUpdateMachineName(long machine_id, string name, Action<bool>? on_recieved)
    {
        // Tell would answer false for a missing scene but isn't reached then, so a screen must not
        // stay locked until on_recieved comes.
        if (SceneStock.GetActiveSceneObject() is { } scene)
            Tell(scene, Api.MachineUpdateMachineName, new() { machineId = machine_id, machineName = name }, on_recieved);
    }

    public static void RequestUpdateUserName(string name, Action<bool>? on_recieved)
    {
        if (SceneStock.GetActiveSceneObject() is { } scene)
            Tell(scene, Api.UserUpdateUserName, new() { name = name }, on_recieved);
    }
}
