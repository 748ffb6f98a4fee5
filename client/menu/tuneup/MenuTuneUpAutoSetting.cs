/*
 * Shows a dialog in which the player picks a sort type, or a unit for each kind of part, and then
 * has the machine built from those choices. InstantiateAutoSettingDialog creates the object and
 * the dialog, and setup fills the dialog with check boxes. The boxes write into m_sort_info_list:
 * a type sets many entries at once through ChooseType, a single box sets one and moves the type to
 * the own mix. OK runs executeAutoSetting, and its result decides whether the dialog ends or comes
 * back. SortDataList, the rows of SortTypeDataList and m_check_box_units_list are joined by index,
 * so their order must stay the same.
 */
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>Builds the machine from the player's own parts. The player says what counts, for the whole machine or place by place.</summary>
public sealed partial class MenuTuneUpAutoSetting
{
    /// <summary>
    /// The numbers matter: they are stored as int in SelectUnitsId and form the end of a text id,
    /// so renumbering changes both.
    /// </summary>
    public enum SortUnitsId
    {
        Speed = 1,
        Power,
        Corner,
        Durability,
    }

    /// <summary>What parts of a kind may be chosen for.</summary>
    public sealed record SortData(PositionCategoryIndex PositionCategoryIndex, SortUnitsId[] SortUnitsIdList);

    private const SortUnitsId S = SortUnitsId.Speed,
        P = SortUnitsId.Power,
        C = SortUnitsId.Corner,
        D = SortUnitsId.Durability;
    /// <summary>
    /// Index of the empty last row of SortTypeDataList. It has to move along when a type is added
    /// before that row.
    /// </summary>
    private const int OWN_MIX = 4;
    /// <summary>
    /// The first unit of each array is the default for a kind without a choice, and the order is
    /// that of the boxes on screen.
    /// </summary>
    private static readonly SortUnitsId[] s_all = [S, D, C],
        s_drive = [S, P],
        s_hold = [S, C];

    /// <summary>
    /// Entry i belongs to column i of the type rows. A row may only name units its entry offers:
    /// the durability row gives Motor S and Stabilizer C, because s_drive and s_hold have no D.
    /// </summary>
    internal static readonly SortData[] SortDataList =
    [
        new(PositionCategoryIndex.Body, s_all),
        new(PositionCategoryIndex.BodyOptionWing, s_all),
        new(PositionCategoryIndex.Chassis, s_all),
        new(PositionCategoryIndex.Motor, s_drive),
        new(PositionCategoryIndex.Gear, s_drive),
        new(PositionCategoryIndex.WheelF, s_drive),
        new(PositionCategoryIndex.TireF, s_drive),
        new(PositionCategoryIndex.Accessory, s_drive),
        new(PositionCategoryIndex.PlateF, s_all),
        new(PositionCategoryIndex.PlateS, s_all),
        new(PositionCategoryIndex.PlateR, s_all),
        new(PositionCategoryIndex.Roller, s_all),
        new(PositionCategoryIndex.Extra, s_all),
        new(PositionCategoryIndex.Stabilizer, s_hold),
        new(PositionCategoryIndex.BrakeF, s_hold),
        new(PositionCategoryIndex.MassDamper, s_hold),
    ];

    /// <summary>One unit for each entry above; the last type is the player's own mix.</summary>
    internal static readonly SortUnitsId[][] SortTypeDataList =
    [
        [S, S, S, S, S, S, S, S, S, S, S, S, S, S, S, S],
        [S, S, S, P, P, P, P, P, S, S, S, S, S, S, S, S],
        [C, C, C, P, P, P, P, P, C, C, C, C, C, C, C, C],
        [D, D, D, S, S, S, S, S, D, D, D, D, D, C, C, C],
        [],
    ];

    private readonly MenuPitboxManager m_manager;
    private readonly List<MenuPitboxManager.AutoSettingSortInfo> m_sort_info_list;
    /// <summary>
    /// Holds a null where no box could be made, so that index i still means SortDataList[i].
    /// </summary>
    private readonly List<CheckBox?> m_check_box_units_list = [];

    /// <summary>Of the types above.</summary>
    private int m_type;

    /// <summary>
    /// The list is copied but its entries are not, so a changed unit is seen by the caller while an
    /// added entry is not. A null list becomes an empty one.
    /// </summary>
    private MenuTuneUpAutoSetting(MenuPitboxManager manager, List<MenuPitboxManager.AutoSettingSortInfo>? sort_info_list) =>
        (m_manager, m_sort_info_list) = (manager, [.. sort_info_list ?? []]);

    /// <param name="on_finished">True when the machine was built and kept.</param>
    public static SelectDialog? InstantiateAutoSettingDialog(
        MenuPitboxManager manager,
        List<MenuPitboxManager.AutoSettingSortInfo>? sort_info_list,
        Action<bool> on_finished
    )
    {
        var own = new MenuTuneUpAutoSetting(manager, sort_info_list);
        SelectDialog? dialog = null;
        dialog = InstantiateSelectDialog(
            "TEXT_ID_AUTO_SETTING",
            "TEXT_ID_OK",
            () =>
            {
                // Only hidden, since auto close is off and a build that isn't kept needs the same
                // dialog with its choices again.
                dialog!.GameObject.SetActive(false);
                own.executeAutoSetting(is_kept =>
                {
                    if (!is_kept)
                        dialog.OrNull()?.GameObject.SetActive(true); // for another try
                    else
                    {
                        SelectDialog.Destroy(dialog);
                        on_finished(true);
                    }
                });
            },
            "TEXT_ID_CANCEL",
            () =>
            {
                on_finished(false);
                dialog.OrNull()?.Close();
            },
            flag_button_auto_close: false
        );
        if (dialog is null)
            return null;
        own.setup(dialog);
        dialog.TakeReturn();
        return dialog;
    }

    private static string GetSortTypeName(int type) => TextTable.GetText("TEXT_ID_AUTO_SETTING_SORT_TYPE_" + type);

    /// <summary>
    /// The cast puts the number into the id, so Corner ends in 3; without it the name of the enum
    /// member would be appended.
    /// </summary>
    private static string GetStatusUnitsName(SortUnitsId unit) => TextTable.GetText("TEXT_ID_STATUS_UNITS_NAME_" + (int)unit);

    private void setup(SelectDialog dialog)
    {
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list)
            return;
        dialog.AddPartsObj(list);
        Add(list, TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleL, "TEXT_ID_AUTO_SETTING_SORT_TYPE_TITLE")));
        var types = CheckBox.Choose(Enumerable.Range(0, SortTypeDataList.Length).Select(GetSortTypeName), 0, on_selected: ChooseType);
        Add(list, types);
        Add(list, TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleL, "TEXT_ID_AUTO_SETTING_UNITS_TITLE")));
        foreach (SortData data in SortDataList)
        {
            MenuPitboxManager.AutoSettingSortInfo? choice = m_sort_info_list.Find(info =>
                info.PositionCategoryIndex == data.PositionCategoryIndex
            );
            // A kind without an entry starts with its first unit. That is Speed in all three
            // arrays, so an empty list matches type 0, which is ticked at the start.
            if (choice is null)
                m_sort_info_list.Add(
                    choice = new() { PositionCategoryIndex = data.PositionCategoryIndex, SelectUnitsId = (int)data.SortUnitsIdList[0] }
                );
            Add(
                list,
                TitleText.Instantiate(
                    new TitleText.Arg(
                        TitleText.TitleType.TitleS,
                        "TEXT_ID_POSITION_" + ConvertPositionCategoryIndexToPostionId((int)data.PositionCategoryIndex)
                    )
                )
            );
            // The boxes count positions in the kind's own array, not enum values: for s_hold,
            // index 1 is Corner, whose value is 3.
            var units = CheckBox.Choose(
                data.SortUnitsIdList.Select(GetStatusUnitsName),
                IndexOf(data, choice.SelectUnitsId),
                on_selected: index =>
                {
                    // ChooseType stores the unit before it ticks the box, so a callback from that
                    // tick ends here and doesn't turn the chosen type into the own mix.
                    if (choice.SelectUnitsId == (int)data.SortUnitsIdList[index])
                        return;
                    choice.SelectUnitsId = (int)data.SortUnitsIdList[index];
                    types.OrNull()?.SetCheckFlag(OWN_MIX, true);
                    m_type = OWN_MIX;
                }
            );
            m_check_box_units_list.Add(units);
            Add(list, units);
        }
    }

    private static void Add(ScrollList list, Component? plate)
    {
        if (plate.IsAlive())
            list.AddPlateObj(plate.GameObject);
    }

    /// <summary>
    /// A unit the kind doesn't offer gives -1, which is raised to 0: Durability in s_drive shows
    /// the first box, Speed.
    /// </summary>
    private static int IndexOf(SortData data, int unit) => Math.Max(0, Array.IndexOf(data.SortUnitsIdList, (SortUnitsId)unit));

    private void ChooseType(int type)
    {
        m_type = type;
        SortUnitsId[] units = SortTypeDataList[type];
        // The row's length sets the loop, so the empty row of the own mix leaves the player's
        // units as they are. Other rows need a box entry for each column, which setup has added by
        // its end.
        for (int i = 0; i < units.Length; i++)
        {
            if (m_sort_info_list.Find(info => info.PositionCategoryIndex == SortDataList[i].PositionCategoryIndex) is { } choice)
                choice.SelectUnitsId = (int)units[i];
            m_check_box_units_list[i].OrNull()?.SetCheckFlag(IndexOf(SortDataList[i], (int)units[i]), true);
        }
    }
}
