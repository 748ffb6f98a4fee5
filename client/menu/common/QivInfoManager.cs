/*
 * Caches two lookups over the player's data: part instance to machine slots, and position category
 * to owned or not. Setting a dirty flag only marks its cache; the matching Setup method must run
 * before the queries see new data, and it does nothing while the flag is false. The queries never
 * rebuild, so they answer from the last setup.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    /// <summary>Which machines use which part, and for which positions the player owns any. Both are found out anew when marked.</summary>
    public sealed class QivInfoManager
    {
        public Dictionary<long, List<int>> DicQivInfo { get; private set; } = [];
        public bool IsDirtyQivInfo { get; set; } = true;

        /// <summary>By position category.</summary>
        public List<bool>? ListFlagPosition { get; private set; }
        public bool IsDirtyFlagPosition { get; set; } = true;

        public void SetupQivInfo()
        {
            if (!IsDirtyQivInfo)
                return;
            IsDirtyQivInfo = false;
            DicQivInfo = [];
            // Slots are walked upwards, so the first entry of each list is the lowest slot with
            // that part.
            for (int slot = 0; slot < GetMachineCount(); slot++)
            {
                foreach (MachinePartsSetting setting in GetMachine(slot)?.machinePartsSettingList ?? [])
                {
                    if (setting.parts is not { instanceId: > 0 } parts)
                        continue;
                    if (!DicQivInfo.TryGetValue(parts.instanceId, out List<int>? slots))
                        DicQivInfo[parts.instanceId] = slots = [];
                    slots.Add(slot);
                }
            }
        }

        /// <summary>The first machine with the part, or the given one if it has it; else -1.</summary>
        public int GetQivInfo(long parts_instance_id, int slot = -1)
        {
            if (!DicQivInfo.TryGetValue(parts_instance_id, out List<int>? slots) || slots.Count == 0)
                return -1;
            // With slots [0, 2], the default gives 0, slot 2 gives 2 and slot 1 gives -1.
            return slot < 0 ? slots[0]
                : slots.Contains(slot) ? slot
                : -1;
        }

        /// <summary>
        /// One entry per setting, in the same order; a setting without a part looks up id 0, which
        /// setup never stores, and gives -1.
        /// </summary>
        public List<int> GetPitList(List<MachinePartsSetting> parts_settings) =>
            [.. parts_settings.Select(setting => GetQivInfo(setting.parts?.instanceId ?? 0))];

        public void SetupFlagPosition()
        {
            if (!IsDirtyFlagPosition)
                return;
            IsDirtyFlagPosition = false;
            ListFlagPosition = [.. new bool[(int)PositionCategoryIndex.Num]];
            foreach (Item parts in UserDataHolder.ItemListParts)
                if (ConvertPostionIdToPositionCategoryIndex(ConvertPartsIDtoPositionID(parts.itemId)) is >= 0 and var index)
                    ListFlagPosition[index] = true;
        }

        /// <summary>
        /// Also true before the first setup and for a position without a category, so false means
        /// that the last setup found no such part.
        /// </summary>
        public bool GetFlagPosition(int position_id) =>
            ListFlagPosition is not { } flags
            || ConvertPostionIdToPositionCategoryIndex(position_id) is not (>= 0 and var index)
            || flags[index];
    }
}
