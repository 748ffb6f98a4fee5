/*
 * Builds the dialog in which the player changes a list's setting, and writes the choice back into
 * the SortInfo that it was given. KindOf tells which filter groups, sorts and orders to offer;
 * InstantiateSortDialog turns them into check boxes with local functions that share the variables
 * at its top. Ticks and the all-or-none buttons end in ShowAllState, which keeps the button texts
 * right. OK leads to Confirm, which has InstantiateMessageBoxErrorFilter look for groups with
 * nothing ticked, and only then changes the setting, runs the caller's action and closes the
 * dialog.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

// The dialog in which the player sorts and narrows a list.
public static partial class MenuSortSetting
{
    private const string BUNDLE = "/Menu/Common",
        FOLDER = "Texture/";

    /// <summary>Words stand two in a row.</summary>
    private const float PICTURE_CELL_WIDTH = 106,
        TEXT_CELL_WIDTH = 400;

    /// <summary>
    /// The text names what a press will do, not the present state: when all is ticked, the button
    /// offers to clear.
    /// </summary>
    public static string GetTextIdFilterButtonAllCheck(bool flag_all_check) => flag_all_check ? "TEXT_ID_CLEAR_CHECK" : "TEXT_ID_ALL_CHECK";

    /// <summary>Changes the setting in place and hands it on; nothing happens on cancel.</summary>
    /// <param name="style_master">The machine's style: its attributes can be chosen at once.</param>
    public static SelectDialog? InstantiateSortDialog(
        MenuType menu_type,
        SortInfo info,
        Action<SortInfo>? execute_action,
        StyleMaster? style_master = null
    )
    {
        ListKind kind = KindOf(menu_type);
        List<(FilterGroup group, CheckBox box)> filters = [];
        // Null from the start because OK's listener captures both through Confirm before AddChoice
        // fills them. They stay null when the kind offers no such choice.
        CheckBox? sorts = null,
            orders = null;
        // Set only when an attribute group is added; for other kinds ShowAllState skips it.
        Action? show_attribute_keys = null;
        string title =
            kind.Sorts.Length == 0 ? "TEXT_ID_FILTER"
            : kind.Filters.Length == 0 ? "TEXT_ID_SORT"
            : "TEXT_ID_UI_TITLE_SORT";
        // The buttons don't close the dialog by themselves: after OK it must be able to open again
        // when a group was left empty.
        var arg = new SelectDialog.Arg(
            title,
            "TEXT_ID_OK",
            "TEXT_ID_CANCEL",
            check_button_text: GetTextIdFilterButtonAllCheck(true),
            flag_button_auto_close: false
        );
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return null;
        arg.OnSubButton.AddListener(() => dialog.Close());
        arg.OnMainButton.AddListener(() => dialog.StartCloseAnimation(Confirm));
        arg.OnCheckButton.AddListener(() => SetAll(!IsAllChecked()));
        if (kind.Filters.Length > 0)
            AddHeading("TEXT_ID_FILTER");
        foreach (FilterGroup group in kind.Filters)
            AddFilter(group);
        // With no sorts FirstOrDefault gives a default pair, which goes unused because AddChoice
        // returns before it looks at the standard.
        sorts = AddChoice("TEXT_ID_SORT", kind.Sorts, info.Sort, kind.Sorts.FirstOrDefault().value);
        if (kind.Order != ResultType.Invalid)
            orders = AddChoice(
                "TEXT_ID_ORDER",
                Orders,
                info.Order,
                menu_type == MenuType.SortUnopenedAwakeningConsume ? ResultType.OrderAscending : ResultType.OrderDescending
            );
        // Replaces the check button's first text, which was set as if all were ticked, whatever
        // the setting holds.
        ShowAllState();
        dialog.TakeReturn();
        return dialog;

        void AddHeading(string heading)
        {
            if (heading != title) // the window says it already
                dialog.AddPartsObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleL, heading)));
        }

        void AddFilter(FilterGroup group)
        {
            dialog.AddPartsObj(TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, group.Title)));
            List<string?> labels = [.. group.Buttons.Select(button => button.label)];
            // Without a stored filter each button starts ticked, in line with CheckFilter, which
            // shows everything then.
            List<bool> checks = [.. group.Buttons.Select(button => info.Filter?.Contains(button.value) ?? true)];
            CheckBox.Arg buttons = group.IsPictures
                ? PictureButtons(labels, checks, flag_multi: true)
                : new(labels, checks, flag_multi: true, parent: null, TEXT_CELL_WIDTH);
            buttons.OnSelected.AddListener(ShowAllState);
            if (CheckBox.Instantiate(buttons) is not { } box)
                return;
            filters.Add((group, box));
            dialog.AddPartsObj(box);
            if (group.Title == "TEXT_ID_ATTRIBUTE")
                AddAttributeKeys(group, box);
        }

        // All of the attributes or none, and those of the machine's style.
        void AddAttributeKeys(FilterGroup group, CheckBox box)
        {
            // The key for all or none is the last: index 1 behind the style key, or index 0 when
            // there is no style. Its text stays empty until show_attribute_keys fills it in.
            List<string?> texts = style_master is null ? [""] : ["TEXT_ID_SYNERGY_TARGET", ""];
            int all = texts.Count - 1;
            var keys = ButtonGridLayout.Instantiate(
                new ButtonGridLayout.Arg(
                    texts,
                    key =>
                    {
                        if (key < all)
                            CheckStyle(group, box);
                        else
                            box.SetCheckFlag(index: -1, !box.IsAllChecked());
                        ShowAllState();
                    },
                    null
                )
            );
            dialog.AddPartsObj(keys);
            show_attribute_keys = () => keys.OrNull()?.ChangeText(all, GetTextIdFilterButtonAllCheck(box.IsAllChecked()));
        }

        // The attributes that earn the machine's style points.
        void CheckStyle(FilterGroup group, CheckBox box)
        {
            // Button values are attribute numbers shifted by FilterAttribute0 (7), so value 12 is
            // attribute 5. Buttons outside the wanted list are cleared; a style that yields no
            // list therefore clears the whole group.
            List<int> wanted = MenuUtility.GetStyleAttributeList(style_master) ?? [];
            for (int i = 0; i < group.Buttons.Length; i++)
                box.SetCheckFlag(i, wanted.Contains(group.Buttons[i].value - ResultType.FilterAttribute0));
        }

        CheckBox? AddChoice(string heading, (string label, ResultType value)[] buttons, ResultType current, ResultType standard)
        {
            if (buttons.Length == 0)
                return null;
            // The setting may hold a value that this kind of list doesn't offer. The standard one
            // is taken then, so that a button is found to preselect.
            if (!Array.Exists(buttons, button => button.value == current))
                current = standard;
            AddHeading(heading);
            var box = CheckBox.Choose(
                buttons.Select(button => button.label),
                Array.FindIndex(buttons, button => button.value == current),
                cell_width: TEXT_CELL_WIDTH
            );
            dialog.AddPartsObj(box);
            return box;
        }

        // Also true when there are no filters, which is why ShowAllState looks at the count first
        // and blanks the text.
        bool IsAllChecked() => filters.TrueForAll(filter => filter.box.IsAllChecked());

        void ShowAllState()
        {
            dialog.ButtonLayout?.ChangeButtonCheckText(filters.Count == 0 ? "" : GetTextIdFilterButtonAllCheck(IsAllChecked()));
            show_attribute_keys?.Invoke();
        }

        void SetAll(bool flag)
        {
            // Index -1 addresses all buttons of a box at once.
            foreach ((_, CheckBox box) in filters)
                box.SetCheckFlag(index: -1, flag);
            ShowAllState();
        }

        // Handed to the close animation that OK starts. When a group is empty the dialog opens
        // again and info is still as it was.
        void Confirm() =>
            InstantiateMessageBoxErrorFilter(
                [.. filters.Select(filter => (new List<CheckBox> { filter.box }, filter.group.Title))],
                is_valid =>
                {
                    if (!is_valid)
                    {
                        dialog.StartOpenAnimation();
                        return;
                    }
                    // Flags and buttons share their index because AddFilter made the box from
                    // group.Buttons in order. The values of all groups go into one flat list; this
                    // works because the groups' number ranges don't overlap.
                    info.Filter =
                    [
                        .. filters
                            .SelectMany(filter => filter.group.Buttons.Where((_, i) => filter.box.GetCheckList()![i]))
                            .Select(button => button.value),
                    ];
                    info.Sort = Chosen(sorts, kind.Sorts, ResultType.Invalid);
                    info.Order = Chosen(orders, Orders, ResultType.OrderDescending);
                    execute_action?.Invoke(info);
                    dialog.Close();
                }
            );
    }

    private static CheckBox.Arg PictureButtons(List<string?> pictures, List<bool> checks, bool flag_multi) =>
        new(BUNDLE, FOLDER, pictures, checks, flag_multi, parent: null, PICTURE_CELL_WIDTH);

    /// <summary>One of the marks that parts can carry; the last button stands for none.</summary>
    internal static CheckBox? MarkButtons(int current)
    {
        // Must follow the order of the buttons in s_favorite, marks 1 to 11 and then none. Hence
        // the 0 at the end: a current mark of 0 ticks the last button.
        List<bool> checks = [.. MenuUtility.FavoriteList.Skip(1).Append(0).Select(mark => mark == current)];
        return CheckBox.Instantiate(PictureButtons([.. s_favorite.Buttons.Select(button => button.label)], checks, flag_multi: false));
    }

    /// <summary>
    /// The index is only meaningful for the array that the box was built from, so callers pass the
    /// same one. No box, or a negative index, gives the fallback.
    /// </summary>
    private static ResultType Chosen(CheckBox? box, (string label, ResultType value)[] buttons, ResultType none) =>
        box?.Chosen is >= 0 and var index ? buttons[index].value : none;

    /// <summary>A group without any choice would hide everything: says which, and reports false.</summary>
    public static void InstantiateMessageBoxErrorFilter(List<(List<CheckBox> boxes, string title)> groups, Action<bool> on_finished)
    {
        // One valid box is enough for its group, so a group may be spread over several boxes. With
        // nothing to complain about, on_finished runs at once, before this method returns;
        // otherwise it waits for the player to close the message.
        List<string> empty =
        [
            .. groups.Where(group => !group.boxes.Exists(box => box.IsValid())).Select(group => TextTable.GetText(group.title)),
        ];
        if (empty.Count == 0)
            on_finished(true);
        else
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText("TEXT_ID_FILTER_ERROR") + string.Concat(empty.Select(title => "\n· " + title)),
                () => on_finished(false)
            );
    }
}
