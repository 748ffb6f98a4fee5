/*
 * Handles the answer to an awakening or a strengthening. Both paths first let IsRefused deal with
 * a missing slot, then write the new skill into the player's data, mark the spent items dirty,
 * wait for the synchronisation and close the window. Only after that does the follow-up open: film
 * and result for an awakening, the strengthening result otherwise. The opener's callback gets true
 * at the end of it, or false after a refusal.
 */
using System.Diagnostics.CodeAnalysis;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// The answer: the player's things as they are now, then film and result.
public sealed partial class MenuWorkshopAwakeningDialog
{
    /// <summary>What the window counts may be used up on another device: the player goes back to the choice, which is shown anew.</summary>
    private bool IsRefused([NotNullWhen(false)] AwakeningSkillSlot? slot)
    {
        // Written on success too, so an earlier refusal doesn't linger;
        // WorkshopScreen.SeeWhatIsLeft reads it to fetch the tables again.
        m_select_info.IsRefused = slot is null;
        if (slot is null && !IsDestroyed)
            Close(() => m_on_finished.SafeInvoke(false));
        return slot is null;
    }

    private void Awakened(AwakeningSkillSlot? slot)
    {
        // IsRefused comes first so that the selection is marked even when the window is already
        // gone.
        if (IsRefused(slot) || IsDestroyed)
            return;
        PutOnMachine(slot);
        if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_select_info.BaseInstanceId) is { } part)
        {
            Put(part.awakeningSkillList, slot);
            UserDataHolder.ItemListParts.SetItemData(part);
            UserDataHolder.ItemListParts.SetDirty(part);
        }
        // The film's state name is built from the rank, so it mustn't fall below 1.
        int rank = Math.Max(1, RankOf(m_select_info.SelectId));
        SpendAll();
        MenuUtility.WaitSynchronizeItem(m_scene_object, CATEGORY_CUSTOMIZE_ITEM, flag_set_dirty: false, () =>
            Close(() => ShowAwakened(rank))
        );
    }

    private void ShowAwakened(int rank)
    {
        // The callbacks below run after this window is destroyed, so they work on locals rather
        // than on its fields.
        MenuPitboxManager manager = m_manager;
        SelectInfo info = m_select_info;
        Action<bool>? on_finished = m_on_finished;
        MenuWorkshopAwakeningCutin.OpenScene(manager, info, rank, () => MenuWorkshopAwakeningResult.OpenScene(manager, info, rank, () =>
            {
                on_finished.SafeInvoke(true);
                MenuUtility.WaitCount(1, MenuWorkshopAwakeningCutin.CloseScene);
            }));
    }

    private void Strengthened(AwakeningSkillSlot? slot)
    {
        if (IsRefused(slot) || IsDestroyed)
            return;
        PutOnMachine(slot);
        MenuUtility.SetDirty(m_select_info.BaseItemInfo!.SimpleItem!.itemId);
        SpendAll();
        int rank = Math.Max(1, RankOf(slot.skillId));
        Action<bool>? on_finished = m_on_finished;
        // Each wait starts when the one before has ended, and the window closes after the third,
        // so the result opens with all three categories synchronised.
        MenuUtility.WaitSynchronizeItem(m_scene_object, CATEGORY_CUSTOMIZE_ITEM, flag_set_dirty: false, () =>
            MenuUtility.WaitSynchronizeItem(m_scene_object, CATEGORY_PARTS, flag_set_dirty: false, () =>
                MenuUtility.WaitSynchronizeItem(m_scene_object, CATEGORY_UNOPENED, flag_set_dirty: false, () =>
                    Close(() => WorkshopRoads.ShowStrengthened(rank, slot.skillId, slot.skillLevel, () => on_finished.SafeInvoke(true)))
                )
            )
        );
    }

    private void SpendAll()
    {
        foreach (SelectItemInfo spent in (m_select_info.ConsumeItemInfoList ?? []).Concat(m_select_info.AwakeningConsumeItemList ?? []))
            if (spent.SimpleItem is { } item)
                MenuUtility.SetDirty(item.itemId);
        // Has to follow the loop, which still reads what was consumed.
        m_select_info.ClearConsumed();
    }

    /// <summary>The machine on the table has the part, maybe.</summary>
    private void PutOnMachine(AwakeningSkillSlot slot)
    {
        MachineParts? part = MenuUtility
            .GetMachine(MenuUtility.SelectMachineSlotIndex)
            ?.machinePartsSettingList.Find(setting => setting.parts?.instanceId == m_select_info.BaseInstanceId)
            ?.parts;
        if (part is not null)
            Put(part.awakeningSkillList ??= [], slot);
    }

    internal static void Put(List<AwakeningSkillSlot> skills, AwakeningSkillSlot slot)
    {
        // Removing by slot number keeps one entry for the slot, even if the same answer is put
        // twice. With slots 0 and 1 held, an answer for slot 1 leaves 0 and adds the new 1 at the
        // end.
        skills.RemoveAll(one => one.slot == slot.slot);
        skills.Add(
            new AwakeningSkillSlot
            {
                slot = slot.slot,
                skillId = slot.skillId,
                skillLevel = slot.skillLevel,
            }
        );
    }
}
