/*
 * Sends what the player does with machines, items, dress-up, presets and storage to the server and
 * hands the outcome to a callback. Send passes the whole answer to a lambda that picks out the
 * fields, where null means that the call failed; Ask passes on only yes or no. After a change to a
 * machine's parts the local machine list and the parts info are marked as out of date before the
 * callback runs. The update by slot works out the difference to the stored machine, sends it
 * through the update by machine id and can then wait until the machines have been fetched again.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Calls to the server, one at a time. Errors are shown by the queue; who asked only hears that it didn't work.
public sealed partial class MenuPitboxManager
{
    /// <summary>
    /// Shared by the calls here except RequestOpenItem, RequestStorageCount and
    /// RequestStorageExist. A new call that changes something belongs here too, or it can run
    /// beside another one.
    /// </summary>
    private readonly SingleRequest m_requests = new();

    // Machines

    public void RequestMachineUpdateSetting(
        long machine_id,
        List<MachinePartsSetting>? parts_setting,
        List<int>? purge_list,
        Action<bool>? on_recieved
    )
    {
        // A missing parts list fails at once and nothing is sent. A missing purge list is fine and
        // goes out as an empty one.
        if (parts_setting is null)
        {
            on_recieved?.Invoke(false);
            return;
        }
        m_requests.Send(
            SceneObject,
            Api.MachineUpdateMachineSetting,
            new()
            {
                machineId = machine_id,
                machinePartsSettingList = parts_setting,
                purgePositionIdList = purge_list ?? [],
            },
            answer =>
            {
                // Only an answer shows that the server took the change; after a failure the local
                // data stays as it is, unmarked.
                if (answer is not null)
                {
                    // Both marks are set before the callback, so a caller that looks at the
                    // machines from there already finds them marked.
                    UserDataHolder.MachineList.SetDirty();
                    MarkMachines();
                }
                on_recieved?.Invoke(answer is not null);
            }
        );
    }

    /// <summary>Keeps what has changed in a slot. Answers (false, true) when nothing has; with synchronising, whether the machines came
    /// back whole.</summary>
    public void RequestMachineUpdateSetting(
        int slot_index,
        List<MachinePartsSetting> setting_list,
        bool flag_synchronize_machine,
        Action<(bool is_saved, bool is_synchronized)>? on_finished
    )
    {
        // An empty slot and an unchanged build end here in the same way, without a call: nothing
        // saved, nothing out of step.
        if (
            MenuUtility.GetMachine(slot_index) is not { } machine
            || !MenuUtility.CheckChangeQiv(setting_list, machine.machinePartsSettingList)
        )
        {
            on_finished?.Invoke((false, true));
            return;
        }
        // Only the difference goes to the server: parts to put on in one list, positions to clear
        // in the other.
        CreateChangeSettingList(slot_index, setting_list, out List<MachinePartsSetting>? equip, out List<int>? purge);
        RequestMachineUpdateSetting(machine.machineId, equip, purge, is_saved =>
        {
            // Looked up again because the answer comes later than the first look. The copy keeps
            // the caller's further edits to setting_list out of the stored machine.
            if (is_saved && MenuUtility.GetMachine(slot_index) is { } kept)
                kept.machinePartsSettingList = setting_list.DeepClone()!; // the next look at the machines may be refused
            // The second value is false here because no synchronising took place, not because it
            // failed. A refused save is synchronised as well when that was asked for, so (false,
            // true) can also mean refused but fetched whole.
            if (!flag_synchronize_machine || SceneObject == null)
                on_finished?.Invoke((is_saved, false));
            else
                MenuUtility.WaitSynchronizeMachine(SceneObject, flag_set_dirty: true, () =>
                {
                    // Set up anew from the fetched machines before the caller hears, who may ask
                    // at once where a part sits.
                    QivInfoManager?.SetupQivInfo();
                    on_finished?.Invoke((is_saved, !UserDataHolder.MachineList.IsSynchronizeError()));
                });
        });
    }

    /// <summary>
    /// Sets the flag only; nothing is fetched or rebuilt here. Without a QivInfoManager there is
    /// nothing to mark.
    /// </summary>
    private void MarkMachines()
    {
        if (QivInfoManager is { } parts)
            parts.IsDirtyQivInfo = true;
    }

    /// <summary>
    /// Clears one position together with those of further settings. Null entries drop out: position
    /// 7 with the settings [9, null] sends [7, 9], and a null list sends just [7].
    /// </summary>
    public void RequestMachinePurgeMachineSetting(
        long machine_id,
        int position_id,
        List<MachinePartsSetting?>? purge_setting,
        Action<bool>? on_recieved
    ) =>
        m_requests.Send(
            SceneObject,
            Api.MachinePurgeMachineSetting,
            new()
            {
                machineId = machine_id,
                purgePositionIdList =
                [
                    position_id,
                    .. (purge_setting ?? []).OfType<MachinePartsSetting>().Select(static setting => setting.positionId),
                ],
            },
            answer =>
            {
                // The same two marks as after an update, since parts have left a machine here too.
                if (answer is not null)
                {
                    UserDataHolder.MachineList.SetDirty();
                    MarkMachines();
                }
                on_recieved?.Invoke(answer is not null);
            }
        );

    /// <summary>Asks for a machine near to the chosen one that drives well in the race it is for, or everywhere, and what that brings.
    /// Without an answer there is none.</summary>
    public HTTPConnection? RequestMachineBuildSetting(
        int slot_index,
        MachineSetting chosen,
        List<PartsWish> wishes,
        Action<MachineSetting?, ApiTavrinResponseMachineBuildMachineSetting?> on_recieved
    )
    {
        // With no machine in the slot the callback runs before the method returns, and there is no
        // connection to hold.
        if (MenuUtility.GetMachine(slot_index) is not { } machine)
        {
            on_recieved(null, null);
            return null;
        }
        // Race is set only when the garage was entered to choose a machine for a race; otherwise
        // the request carries no race.
        return m_requests.Send(
            SceneObject,
            Api.MachineBuildMachineSetting,
            new()
            {
                machineId = machine.machineId,
                raceUniqueId = Race?.SelectRaceInfo?.raceUniqueId ?? "",
                machinePartsSettingList = chosen.machinePartsSettingList,
                partsWishList = wishes,
            },
            answer =>
            {
                // A copy, so the build that the player has chosen stays untouched while he
                // compares or declines.
                MachineSetting? built = answer is null ? null : chosen.DeepClone();
                // When built is null the right side isn't evaluated at all, which is why answer
                // can be used there without a check. The parts come from the answer, those at
                // visual body positions from the chosen build, so the looks stay.
                built?.machinePartsSettingList = [
                    .. answer!.machinePartsSettingList,
                    .. chosen.machinePartsSettingList.Where(static one => MachinePositions.IsVisualBodyPartsPosition(one.positionId)),
                ];
                // Both values are null after a failure and both are set after success.
                on_recieved(built, answer);
            }
        );
    }

    /// <summary>The call has room for small ids only; another machine must never go in place of a large one.</summary>
    public void RequestDeleteMachine(long machine_id, Action<bool>? on_recieved)
    {
        // The cast below would cut off the upper bits: 4294967301 would become 5, the id of some
        // other machine. Such an id is refused without a call.
        if (machine_id is < int.MinValue or > int.MaxValue)
            on_recieved?.Invoke(false);
        else
            m_requests.Ask(SceneObject, Api.MachineDeleteMachine, new() { machineId = (int)machine_id }, on_recieved);
    }

    // Items

    public void RequestSellInstanceItem(List<SimpleInstanceItem> list, Action<List<Item>?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.ItemSellInstanceItem, new() { sellInstanceItemList = list }, answer =>
            on_recieved?.Invoke(answer?.addItemList)
        );

    /// <summary>
    /// Takes items by kind where RequestSellInstanceItem takes single owned ones. The callback gets
    /// what the sale has brought in, or null when it failed.
    /// </summary>
    public void RequestSellItem(List<SimpleItem> list, Action<List<Item>?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.ItemSellItem, new() { sellItemList = list }, answer => on_recieved?.Invoke(answer?.addItemList));

    /// <summary>
    /// Goes through MenuUtility and not through m_requests. OrNull turns a scene object that has
    /// been destroyed into a real null.
    /// </summary>
    public void RequestOpenItem(List<ConsumeItem> item_list, Action<List<Item>?>? on_recieved) =>
        MenuUtility.RequestItemConsume(SceneObject.OrNull(), item_list, opened =>
        {
            // Only a successful opening sets this flag, which is another one than MarkMachines
            // sets. It is set before the callback, so the caller already works with the mark in
            // place.
            if (opened is not null && QivInfoManager is { } parts)
                parts.IsDirtyFlagPosition = true;
            on_recieved?.Invoke(opened);
        });

    /// <summary>
    /// Tells only whether it worked; the changed item isn't handed back.
    /// </summary>
    public void RequestEvolutionItem(long instance_item_id, Action<bool>? on_recieved) =>
        m_requests.Ask(SceneObject, Api.ItemEvolution, new() { instanceItemId = instance_item_id }, on_recieved);

    // Dress-up

    public void RequestDressUpDressUpList(int body_item_id, Action<List<DressUp>?, int>? on_recieved) =>
        m_requests.Send(SceneObject, Api.DressUpDressUpList, new() { itemId = body_item_id }, answer =>
            on_recieved?.Invoke(answer?.dressUpList, answer?.lighteningLimit ?? 0)
        );

    /// <summary>
    /// body_qiv_id is the instance id of an owned body, while RequestDressUpDressUpList takes the
    /// item id of its kind. A failure gives (false, null).
    /// </summary>
    public void RequestDressUpLightening(long body_qiv_id, int dress_up_type, Action<bool, List<MachineDressUp>?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.DressUpLightening, new() { instanceItemId = body_qiv_id, dressUpType = dress_up_type }, answer =>
            on_recieved?.Invoke(answer is not null, answer?.dressUpList)
        );

    /// <summary>
    /// Names the body, the dress-up type and the item to be used up; all three have to fit together
    /// in one request.
    /// </summary>
    public void RequestDressUpStylingMesh(long body_qiv_id, int dress_up_type, int consume_item_id, Action<bool>? on_recieved) =>
        m_requests.Ask(
            SceneObject,
            Api.DressUpStylingMesh,
            new()
            {
                instanceItemId = body_qiv_id,
                dressUpType = dress_up_type,
                consumeItemId = consume_item_id,
            },
            on_recieved
        );

    /// <summary>
    /// No dress-up type goes along, unlike with lightening and mesh: the body and the item used up
    /// are all that is sent.
    /// </summary>
    public void RequestDressUpColoring(long body_qiv_id, int consume_item_id, Action<bool>? on_recieved) =>
        m_requests.Ask(
            SceneObject,
            Api.DressUpColoring,
            new() { instanceItemId = body_qiv_id, consumeItemId = consume_item_id },
            on_recieved
        );

    /// <summary>
    /// Built like the colouring call; only the endpoint differs, so take care not to swap the two.
    /// </summary>
    public void RequestDressUpSticker(long body_qiv_id, int consume_item_id, Action<bool>? on_recieved) =>
        m_requests.Ask(
            SceneObject,
            Api.DressUpSticker,
            new() { instanceItemId = body_qiv_id, consumeItemId = consume_item_id },
            on_recieved
        );

    // Kept builds

    public void RequestPresetPresetList(Action<int, List<PartsPresetList>?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.PresetPresetList, new(), answer =>
        {
            // Works on the list inside the answer before it is passed on, so the caller gets it
            // with those parts already taken out. A failure reaches him as 0 slots and a null
            // list.
            RemoveUnnecessaryVisualBodyParts(answer?.presetList);
            on_recieved?.Invoke(answer?.slotMax ?? 0, answer?.presetList);
        });

    /// <param name="qiv_type">The kind of build; 0 = all of a machine.</param>
    public void RequestPresetUpdatePresetName(int qiv_type, int slot, string name, Action<bool>? on_recieved) =>
        m_requests.Ask(
            SceneObject,
            Api.PresetUpdatePresetName,
            new()
            {
                presetTypeId = qiv_type,
                slot = slot,
                presetName = name,
            },
            on_recieved
        );

    /// <param name="is_new">Its place was empty, as far as the player has seen.</param>
    public void RequestPresetRegistor(int qiv_type, PartsPreset preset, bool is_new, Action<bool>? on_recieved) =>
        m_requests.Ask(
            SceneObject,
            Api.PresetRegister,
            new()
            {
                presetTypeId = qiv_type,
                presetDataList = preset,
                isNew = is_new,
            },
            on_recieved
        );

    /// <summary>
    /// Type and slot together name the preset, as when it is renamed; the slot alone isn't enough.
    /// </summary>
    public void RequestPresetDelete(int qiv_type, int slot, Action<bool>? on_recieved) =>
        m_requests.Ask(SceneObject, Api.PresetDelete, new() { presetTypeId = qiv_type, slot = slot }, on_recieved);

    // Storage: questions may run beside another call

    public HTTPConnection? RequestStorageCount(Action<List<StorageInfo>?>? on_received)
    {
        // Sent straight from the scene object, so it doesn't wait for m_requests. The connection
        // is returned for the caller to hold.
        if (SceneObject.IsAlive())
            return SceneObject.Send(Api.StorageCount, new(), answer => on_received?.Invoke(answer?.storageInfo));
        // The callback runs before the method returns null, so a caller must not count on having
        // the connection by then.
        on_received?.Invoke(null);
        return null;
    }

    /// <summary>
    /// Null means that there was no answer, whether the scene is gone or the call failed; it
    /// doesn't mean that the parts aren't in storage.
    /// </summary>
    public void RequestStorageExist(List<long> instance_item_id, Action<List<StorageItem>?>? on_received)
    {
        if (!SceneObject.IsAlive())
            on_received?.Invoke(null);
        else
            SceneObject.Send(Api.StorageExist, new() { instanceItemId = instance_item_id }, answer =>
                on_received?.Invoke(answer?.itemList)
            );
    }

    /// <summary>
    /// Both directions travel in one request and get one answer, so a swap isn't split into two
    /// calls. It changes what the player has and therefore goes through m_requests, unlike the two
    /// questions above.
    /// </summary>
    public void RequestStorageInOut(
        int storage_number,
        List<SimpleInstanceItem> in_item_list,
        List<SimpleInstanceItem> out_item_list,
        Action<bool>? on_received
    ) =>
        m_requests.Ask(
            SceneObject,
            Api.StorageInOut,
            new()
            {
                storageNumber = storage_number,
                inItemList = in_item_list,
                outItemList = out_item_list,
            },
            on_received
        );

    /// <summary>
    /// Sells straight out of storage through an endpoint of its own; the list and the outcome have
    /// the same form as in RequestSellInstanceItem.
    /// </summary>
    public void RequestStorageSellInstanceItem(List<SimpleInstanceItem> sell_instance_item_list, Action<List<Item>?>? on_received) =>
        m_requests.Send(SceneObject, Api.StorageSellInstanceItem, new() { sellInstanceItemList = sell_instance_item_list }, answer =>
            on_received?.Invoke(answer?.addItemList)
        );

    // Home

    public void RequestBannerList(Action<List<Banner>?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.BannerBannerList, new(), answer => on_recieved?.Invoke(answer?.bannerList));

    /// <summary>A draw's logo, background, character and best items.</summary>
    public void RequestNotificationDemo(int lottery_campaign_id, Action<string, string, string, List<PickupItem>?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.LotteryLotteryInfo, new() { campaignId = lottery_campaign_id }, answer =>
            on_recieved?.Invoke(
                answer?.lotteryData?.logoImageId ?? "",
                answer?.lotteryData?.image ?? "",
                answer?.lotteryData?.characterImageId ?? "",
                answer?.lotteryData?.pickupItemList
            )
        );

    /// <summary>
    /// Sends no data of its own; the callback learns only whether the server agreed.
    /// </summary>
    public void RequestSkipTutorial(Action<bool>? on_recieved) => m_requests.Ask(SceneObject, Api.TutorialSkip, new(), on_recieved);
}
