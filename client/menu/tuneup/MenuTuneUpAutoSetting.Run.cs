/*
 * Builds a machine automatically from the player's parts. executeAutoSetting keeps a backup,
 * empties the builder, lets Fill set the places in order and sends the result with the player's
 * wishes to the server. Its answer is loaded into the builder, and Confirm weighs it against the
 * backup and proposes it or explains why not. Keep saves an accepted machine, while
 * cancelAutoSetting brings the backup back. The ways through end in on_finished, with true only
 * when the new machine is kept.
 */
using System.Globalization;
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

// The machine is taken apart from the chassis on and built anew, place by place. The server tries it out and changes what keeps it from
// driving well. It is shown once, at the end.
public sealed partial class MenuTuneUpAutoSetting
{
    /// <summary>
    /// The first goes to SetAutoPart as a limit, the second is kept by Fill, and the third is the
    /// chassis type that takes a nose and a tail unit.
    /// </summary>
    private const int MAX_LASERS = 4,
        MAX_ROLLERS = 3,
        CHASSIS_WITH_ENDS = 4;

    /// <summary>What players notice in their races.</summary>
    private const int FELT_MSEC = 50,
        TRADE_MSEC = 500,
        FELT_BP = 500;

    /// <summary>A place, and one that is filled together with it.</summary>
    private static readonly (int position, int child)[] AutoPositionList =
    [
        (CHASSIS, BODY),
        (EXTRA_PARTS, INVALID),
        (BODY_OPTION_WING, INVALID),
        (FRONT_WHEEL, FRONT_TIRE),
        (REAR_WHEEL, REAR_TIRE),
        (MOTOR, INVALID),
        (GEAR, INVALID),
        (FRONT_PLATE, INVALID),
        (SIDE_PLATE, INVALID),
        (REAR_PLATE, INVALID),
        (SIDE_STABILIZER, INVALID),
        (FRONT_STABILIZER, INVALID),
        (REAR_STABILIZER, INVALID),
        (FRONT_ROLLER_BOTTOM, INVALID),
        (REAR_ROLLER_MIDDLE, INVALID),
        (HIGHMOUNT_ROLLER, INVALID),
        (REAR_ROLLER_TOP, INVALID),
        (FRONT_ROLLER_TOP, INVALID),
        (SIDE_ROLLER_BOTTOM, INVALID),
        (REAR_BRAKE, INVALID),
        (FRONT_BRAKE, INVALID),
        (ACCESSORY, INVALID),
        (ACCESSORY_2, INVALID),
        (ACCESSORY_3, INVALID),
        (ACCESSORY_4, INVALID),
        (ACCESSORY_5, INVALID),
        (FRONT_MASSDAMPER, INVALID),
        (SIDE_MASSDAMPER, INVALID),
        (REAR_MASSDAMPER, INVALID),
    ];

    /// <summary>
    /// The candidates for each category, filled anew at each run. FillWheelsFromBothAxles may
    /// replace the front lists by ones for both axles.
    /// </summary>
    private Dictionary<PositionCategoryIndex, List<Item>> m_parts_dic = [];

    private static PositionCategoryIndex CategoryOf(int position) =>
        (PositionCategoryIndex)ConvertPostionIdToPositionCategoryIndex(position);

    private void executeAutoSetting(Action<bool> on_finished)
    {
        // The backup must be a deep copy: the builder's own setting is emptied and refilled below,
        // and a cancel needs the old one whole.
        if (m_manager.MachineSettingBuilder is not { } builder || builder.GetSettingsResult().DeepClone() is not { } backup)
        {
            on_finished(false);
            return;
        }
        m_manager.SetupAutoPartsList(m_sort_info_list, out m_parts_dic);
        // Stays on while parts are taken off and put on, and is switched off again in both ways
        // out of the answer below.
        builder.IsSettingOnly = true;
        // A part is passed over for the place where it sits already: without this the second best would follow the best.
        foreach (
            int position in builder
                .GetSettingsResult()!
                .machinePartsSettingList.Select(static one => one.positionId)
                .Where(static position => !RaceUtility.IsVisualBodyPartsPosition(position))
                .ToList()
        )
            builder.RemoveParts(position, out _);
        Fill(builder);
        m_manager.GetDressupPartsList(
            builder.GetSettingsResult()?.machinePartsSettingList,
            backup.machinePartsSettingList,
            out List<MachinePartsSetting> plain_options
        );
        foreach (MachinePartsSetting option in plain_options)
            builder.SetParts(option.positionId, option.parts, out _);
        HTTPConnection? call = null;
        // The call doesn't exist yet, but its callback needs tell_end. So TellWork gets a function
        // that reads the variable later, when it has been assigned.
        Action tell_end = TellWork(() => call);
        call = m_manager.RequestMachineBuildSetting(SelectMachineSlotIndex, builder.GetSettingsResult()!, Wishes(), (driving, answer) =>
        {
            tell_end();
            if (driving is null || answer is null)
            {
                builder.IsSettingOnly = false;
                cancelAutoSetting(backup, on_finished); // nobody knows how it drives
                return;
            }
            // Has to come before Setup, so that the builder takes over the list with the parts
            // already back in their places.
            KeepPlaces(driving.machinePartsSettingList, backup.machinePartsSettingList);
            // Only the setting is loaded here; the objects are built once, by the next call.
            builder.Setup(driving, is_setting_only: true);
            builder.BuildObject();
            builder.IsSettingOnly = false;
            Confirm(builder.GetSettingsResult()!, backup, answer, on_finished);
        });
    }

    /// <summary>Two alike parts stay where they sat: changed about, they would be shown as new ones.</summary>
    private static void KeepPlaces(List<MachinePartsSetting> built, List<MachinePartsSetting> before)
    {
        foreach (MachinePartsSetting old in before)
        {
            // A swap is allowed only between parts that can't be told apart: same id, same rarity
            // and neither of them worked on. Otherwise it would change the machine that the server
            // has tried out.
            if (
                old.parts is not { instanceId: > 0 } part
                || built.Find(one => one.positionId == old.positionId) is not { parts: { } other } place
                || other.partsId != part.partsId
                || other.rarity != part.rarity
                || !IsAsItCame(other)
                || !IsAsItCame(part)
            )
                continue;
            // The replaced part goes where the old one had been moved to, so that no part sits in
            // two places. With A in front and B behind before, and B in front and A behind now,
            // the first step gives A the front and B the rear again.
            if (built.Find(one => one.parts?.instanceId == part.instanceId) is { } moved)
                moved.parts = other;
            place.parts = part;
        }

        static bool IsAsItCame(MachineParts part) =>
            UserDataHolder.ItemListParts.FirstOrDefault(item => item.instanceItemId == part.instanceId)
                is {
                    evolutionLevel: 0,
                    styleLevelOverLimitCount: 0,
                    customizeList: not { Count: > 0 },
                    bodySkillList: not { Count: > 0 },
                    awakeningSkillList: not { Count: > 0 },
                    dressUpList: not { Count: > 0 }
                };
    }

    /// <summary>With many parts the server needs some seconds: who waits longer than for other answers reads what for, and needn't.</summary>
    private static Action TellWork(Func<HTTPConnection?> get_call)
    {
        const int USUAL_MSEC = 400;
        bool is_over = false;
        SelectDialog? window = null;
        WaitMilliSecond(USUAL_MSEC, () =>
        {
            // An answer within 400 ms sets is_over first, and no window flashes up.
            if (is_over || get_call() is not { } call)
                return;
            call.IsUnawaited = true; // the key below can be touched
            window = InstantiateMessageBox(
                "TEXT_ID_AUTO_SETTING",
                "TEXT_ID_AUTO_SETTING_WORKS",
                flag_message_center: true,
                text_main: "",
                on_main: null,
                "TEXT_ID_CANCEL",
                () => HTTPQueue.Cancel(call)
            );
        });
        // To be called when the answer comes, whether or not the window was opened: it also stops
        // one that is still to appear.
        return () =>
        {
            is_over = true;
            SelectDialog.Destroy(window);
        };
    }

    /// <summary>What the player chose for each place, so that it outlives what the server changes.</summary>
    private List<PartsWish> Wishes()
    {
        List<PartsWish> wishes = [];
        foreach (
            int position in AutoPositionList
                .SelectMany(static row => new[] { row.position, row.child })
                .Concat([NOSE_UNIT, TAIL_UNIT])
                .Where(static position => position != INVALID)
        )
        {
            PositionCategoryIndex category = MenuPitboxManager.ChosenCategoryOf(CategoryOf(position));
            // Places whose category has no choice are left out, and the server gets no wish for
            // them.
            if (m_sort_info_list.Find(info => info.PositionCategoryIndex == category) is { } choice)
                wishes.Add(new() { positionId = position, raceBasicParamId = BasicOf((SortUnitsId)choice.SelectUnitsId) });
        }
        return wishes;
    }

    /// <summary>
    /// Speed has no case of its own: it and units without a case give the straight speed.
    /// </summary>
    private static int BasicOf(SortUnitsId unit) =>
        unit switch
        {
            SortUnitsId.Power => Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_DASH,
            SortUnitsId.Corner => Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_CORNER_SPEED,
            SortUnitsId.Durability => Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_DURABILITY,
            _ => Definitions.Diagnose.DIAGNOSE_BASIC_PARAMETER_STRAIGHT_SPEED,
        };

    /// <summary>They only add weight to a machine that is built for its speed.</summary>
    private bool WantsDampers =>
        m_sort_info_list.Find(static info => info.PositionCategoryIndex == PositionCategoryIndex.MassDamper)
            is { SelectUnitsId: not (int)SortUnitsId.Speed };

    private void Fill(MachineSettingBuilder builder)
    {
        int rollers = 0;
        // Both are overwritten when the loop reaches the wheels, and tell whether each axle got
        // its parts.
        bool has_front = true,
            has_rear = true;
        foreach ((int position, int child) in AutoPositionList)
        {
            bool is_roller = position is >= FRONT_ROLLER_TOP and <= HIGHMOUNT_ROLLER;
            // The range tests rely on the roller ids lying side by side, and the damper ids as
            // well.
            if (is_roller && rollers >= MAX_ROLLERS || position is >= FRONT_MASSDAMPER and <= REAR_MASSDAMPER && !WantsDampers)
                continue;
            bool is_set = setAutoPart(position, CategoryOf(position), child, CategoryOf(child));
            // Only places that were really filled count, so one without a usable part leaves its
            // turn to a later row.
            if (is_roller && is_set)
                rollers++;
            if (position == FRONT_WHEEL)
                has_front = is_set;
            else if (position == REAR_WHEEL)
                has_rear = is_set;
        }
        // An axle can stay empty because its own list has nothing left that can be set, while the
        // other axle's list still has.
        if (!has_front || !has_rear)
            FillWheelsFromBothAxles(builder, has_front, has_rear);
        // Asked after the loop, when the chassis is chosen. Without one, or with one of another
        // type, there are no ends to fill.
        if (
            builder.GetPartsSetting(CHASSIS)?.parts is not { } chassis
            || !StatusUtility.CheckChassisType(chassis.partsId, CHASSIS_WITH_ENDS)
        )
            return;
        setAutoPart(NOSE_UNIT, CategoryOf(NOSE_UNIT), INVALID, PositionCategoryIndex.Invalid);
        setAutoPart(TAIL_UNIT, CategoryOf(TAIL_UNIT), INVALID, PositionCategoryIndex.Invalid);
    }

    /// <summary>
    /// Answers whether the place was filled. A category without candidates is passed as null, and
    /// the second list only where the row has a child.
    /// </summary>
    private bool setAutoPart(int position, PositionCategoryIndex category, int child, PositionCategoryIndex child_category) =>
        m_manager.SetAutoPart(
            m_parts_dic.GetValueOrDefault(category),
            position,
            child == INVALID ? null : m_parts_dic.GetValueOrDefault(child_category),
            child,
            MAX_LASERS,
            out _
        );

    private void FillWheelsFromBothAxles(MachineSettingBuilder builder, bool has_front, bool has_rear)
    {
        // The choice for the front tires decides the order for both axles in the merged lists.
        ItemRaceParamUnitsMaster? units = m_sort_info_list.Find(static info => info.PositionCategoryIndex == PositionCategoryIndex.TireF)
            is { } choice
            ? MasterDataHolder.ItemRaceParamUnits?.GetItemRaceParamUnits(choice.SelectUnitsId)
            : null;
        Merge(PositionCategoryIndex.WheelF, PositionCategoryIndex.WheelR);
        Merge(PositionCategoryIndex.TireF, PositionCategoryIndex.TireR);
        if (!has_front)
            Again(FRONT_WHEEL, FRONT_TIRE);
        if (!has_rear)
            Again(REAR_WHEEL, REAR_TIRE);

        void Merge(PositionCategoryIndex front, PositionCategoryIndex rear)
        {
            // Without a rear list there is nothing to add, and the front list stays as it is.
            if (!m_parts_dic.TryGetValue(rear, out List<Item>? others))
                return;
            List<Item> all = [.. m_parts_dic.GetValueOrDefault(front) ?? [], .. others];
            // The sort info is made once for each item instead of at each comparison. The instance
            // ids serve as keys, so they must differ across both lists.
            var cache = all.ToDictionary(static item => item.instanceItemId, m_manager.CreatePartsSortInfo);
            all.Sort((a, b) => m_manager.SortAutoSetting(a, b, cache, units));
            m_parts_dic[front] = all;
        }

        void Again(int wheel, int tyre)
        {
            builder.RemoveParts(wheel, out _);
            // The front categories are meant for the rear axle too, since Merge stores the joined
            // lists under them. The wheel place is cleared first, so a half-filled one doesn't
            // stand in the way.
            setAutoPart(wheel, PositionCategoryIndex.WheelF, tyre, PositionCategoryIndex.TireF);
        }
    }

    /// <summary>
    /// Unopened kits don't count; they aren't what the hint is about.
    /// </summary>
    private static bool HasWrappedParts() =>
        UserDataHolder.ItemListUnopenedParts.Any(static item =>
            item.quantity > 0 && ItemID.GetSubCategory(item.itemId) != Definitions.Item.SUB_CATEGORY_UNOPENED_KIT
        );

    private void Confirm(
        MachineSetting built,
        MachineSetting backup,
        ApiTavrinResponseMachineBuildMachineSetting answer,
        Action<bool> on_finished
    )
    {
        List<MachinePartsSetting>? stored = GetMachine(SelectMachineSlotIndex)?.machinePartsSettingList;
        bool could_race = RaceUtility.HasRequirePartsSetting(stored) && RaceUtility.HasRequirePartsSetting(backup.machinePartsSettingList),
            wins_races = answer.gainMsec >= FELT_MSEC || answer.finishGainBp >= FELT_BP;
        string values = Values(built, backup, wins_races, out int change);
        // Who asked for something else than speed gives it away only for a good deal of time.
        bool is_poor_trade = change < 0 && m_type is > 0 and < OWN_MIX && answer.gainMsec < TRADE_MSEC && answer.finishGainBp < FELT_BP;
        // The server compares with the saved machine, and another may stand on the bench.
        bool is_saved = stored is not null && !CheckChangeQiv(backup.machinePartsSettingList, stored),
            is_better = change > 0 || wins_races && !is_poor_trade || !is_saved;
        // Even a better verdict proposes nothing if the parts are the same as before.
        if (!is_better || !CheckChangeQiv(built.machinePartsSettingList, backup.machinePartsSettingList))
        {
            string reason = TextTable.GetText(wins_races && is_poor_trade ? "TEXT_ID_AUTO_SETTING_BEST" : "TEXT_ID_AUTO_SETTING_SAME");
            InstantiateMessageBoxOk(HasWrappedParts() ? $"{reason}\n{TextTable.GetText("TEXT_ID_AUTO_SETTING_WRAPPED")}" : reason);
            cancelAutoSetting(backup, on_finished);
            return;
        }
        string races =
            could_race ? (is_saved ? "" : TextTable.GetText("TEXT_ID_UI_AGAINST_SAVED_BUILD") + "\n") + Races(answer) + "\n"
            : RaceUtility.HasRequirePartsSetting(built.machinePartsSettingList) ? TextTable.GetText("TEXT_ID_AUTO_SETTING_COMPLETE") + "\n"
            : "";
        InstantiateSelectPlateList(
            "TEXT_ID_AUTO_SETTING",
            Plates(built.machinePartsSettingList, backup.machinePartsSettingList),
            "TEXT_ID_OK",
            () => Keep(built, backup, on_finished),
            "TEXT_ID_CANCEL",
            () => cancelAutoSetting(backup, on_finished),
            values + races + TextTable.GetText("TEXT_ID_CONFIRM_AUTO_SETTING"),
            flag_main_button_se: false
        );
    }

    /// <summary>What changes, what comes off, and last what stays.</summary>
    private List<GameObject?> Plates(List<MachinePartsSetting> built, List<MachinePartsSetting> before)
    {
        // Splits the new machine into changed (false) and unchanged (true) parts; a group without
        // entries reads as empty.
        ILookup<bool, (MachinePartsSetting part, string change)> parts = built
            .Where(IsOwned)
            .Select(part => (part, change: ChangeAt(part, before.Find(one => one.positionId == part.positionId))))
            .ToLookup(static row => row.change == "");
        IEnumerable<(MachinePartsSetting, string)> off = before
            .Where(old => IsOwned(old) && !built.Exists(part => part.positionId == old.positionId && IsOwned(part)))
            .Select(static old => (old, TextTable.GetText("TEXT_ID_AUTO_SETTING_OFF")));
        return [.. parts[false].Concat(off).Concat(parts[true]).Select(Plate)];

        static bool IsOwned(MachinePartsSetting one) => one.parts is { instanceId: > 0 };

        GameObject? Plate((MachinePartsSetting part, string change) row)
        {
            long id = row.part.parts!.instanceId;
            return QivPlate
                .Instantiate(
                    new QivPlate.Arg(
                        id,
                        m_manager.QivInfoManager?.GetQivInfo(id) ?? -1,
                        row.part.positionId,
                        text_status: row.change,
                        flag_position_name_detail: true
                    )
                )
                ?.GameObject;
        }
    }

    /// <summary>Nothing for a part that stays.</summary>
    private static string ChangeAt(MachinePartsSetting part, MachinePartsSetting? old) =>
        old?.parts is not { instanceId: > 0 } before ? TextTable.GetText("TEXT_ID_AUTO_SETTING_ADDED")
        : before.instanceId == part.parts!.instanceId ? ""
        : before.partsId == part.parts.partsId && before.rarity != part.parts.rarity
            ? TextTable.GetText("TEXT_ID_AUTO_SETTING_RARITY", before.rarity)
        : TextTable.GetText("TEXT_ID_AUTO_SETTING_INSTEAD", GetItemName(before.partsId) ?? "");

    /// <summary>A line with the value that was asked for, before and after: it may fall where others make races faster. None where it stays.
    /// </summary>
    private string Values(MachineSetting built, MachineSetting backup, bool wins_races, out int change)
    {
        bool is_mix = m_type == OWN_MIX;
        int before = ValueOf(backup),
            after = ValueOf(built);
        // For 1,200 before and 1,150 after it is -50; with a win in races the line then speaks of
        // a loss. Confirm uses the sign to judge the trade.
        change = after - before;
        return after == before ? ""
            : is_mix ? Line("TEXT_ID_AUTO_SETTING_SCORE", before.ToCommaString(), after.ToCommaString())
            : Line(
                after < before && wins_races ? "TEXT_ID_AUTO_SETTING_LOSS" : "TEXT_ID_AUTO_SETTING_GAIN",
                GetSortTypeName(m_type),
                before.ToCommaString(),
                after.ToCommaString()
            );

        int ValueOf(MachineSetting machine) =>
            is_mix ? MenuPitboxMachineSlot.TotalOf(machine) : MenuPitboxMachineSlot.BasicOf(machine, BasicOf(SortUnitsId.Speed + m_type));

        static string Line(string text, params object[] values) => TextTable.GetText(text, values) + "\n";
    }

    /// <summary>What that does to races: a slower machine is only proposed instead of one that often leaves the track.</summary>
    private static string Races(ApiTavrinResponseMachineBuildMachineSetting answer)
    {
        bool is_safer = answer.finishGainBp >= FELT_BP;
        if (is_safer && answer.gainMsec == 0) // the old one has never reached the goal
            return TextTable.GetText("TEXT_ID_AUTO_SETTING_SAFER");
        // The direction is in the text and the number has no sign: 1200 gives "1.2" and faster,
        // -300 gives "0.3" and slower. From -49 to 49 the machines count as equally fast.
        string time = TextTable.GetText(
            answer.gainMsec >= FELT_MSEC ? "TEXT_ID_AUTO_SETTING_FASTER"
                : answer.gainMsec <= -FELT_MSEC ? "TEXT_ID_AUTO_SETTING_SLOWER"
                : "TEXT_ID_AUTO_SETTING_AS_FAST",
            (Math.Abs(answer.gainMsec) / 1000f).ToString("0.0#", CultureInfo.InvariantCulture)
        );
        return is_safer ? time + "\n" + TextTable.GetText("TEXT_ID_AUTO_SETTING_SAFER") : time;
    }

    private void Keep(MachineSetting built, MachineSetting backup, Action<bool> on_finished)
    {
        if (GetMachine(SelectMachineSlotIndex) is not { } stored)
            on_finished(false);
        else if (!CheckChangeQiv(built.machinePartsSettingList, stored.machinePartsSettingList))
            Finish();
        else
            m_manager.RequestMachineUpdateSetting(
                SelectMachineSlotIndex,
                built.machinePartsSettingList,
                flag_synchronize_machine: true,
                answer =>
                {
                    if (answer.is_saved)
                        Finish();
                    else
                        cancelAutoSetting(backup, on_finished);
                }
            );

        void Finish()
        {
            InstantiateMessageBoxOk("TEXT_ID_FINISH_AUTO_SETTING");
            Shell.SoundUtility.PlayMenuSE(OutGame_SE.Setting_Compile_Compose_Sound);
            on_finished(true);
        }
    }

    private void cancelAutoSetting(MachineSetting backup, Action<bool> on_finished)
    {
        // With a panel the caller hears of the end only after the old machine is back. Without one
        // there is nothing to redraw, and it is told at once.
        if (m_manager.MachineSlot.OrNull() is { } panel)
            panel.ChangeMachineSetting(backup, _ => on_finished(false), with_machine_shadow: true);
        else
            on_finished(false);
    }
}
