/*
 * Lets the player pick an icon and then a background colour, and hands the caller one composed id.
 * ChooseIcon fills the first dialog with rows of ProfileUserIconLayout, whose icons report taps to
 * onSelectedIcon; m_last_select_icon carries the choice to the main button, which opens
 * ChooseColour. There a check box redraws a ProfileUserIconPreview at each selection, and the main
 * button composes the id and calls back if it differs from the current one.
 */
namespace Tavrin.Client.Menu;

/// <summary>The choice of the player's icon in two steps: the picture, then the colour behind it.</summary>
public sealed class ProfileUserIconDialog
{
    private const int COLOURS = 12;
    private const float COLOUR_CELL = 192; // four in a row

    private readonly string m_current_user_icon_id;
    private readonly Action<string> m_on_select_user_icon_id;
    /// <summary>
    /// Null until ChooseIcon marks a first icon; the first dialog's button relies on that mark.
    /// </summary>
    private ProfileUserIcon? m_last_select_icon;

    private ProfileUserIconDialog(string user_icon_id, Action<string> on_select) =>
        (m_current_user_icon_id, m_on_select_user_icon_id) = (user_icon_id, on_select);

    /// <param name="on_select">Gets the new icon's id; not called when nothing has changed.</param>
    public static void Instantiate(string user_icon_id, Action<string> on_select) =>
        new ProfileUserIconDialog(user_icon_id, on_select).ChooseIcon();

    private void ChooseIcon()
    {
        int[] icons = createIconIDList();
        // The count is tested before Open, so with no icons to offer no dialog appears and no lock
        // is taken.
        if (
            icons.Length == 0
            || Open("TEXT_ID_PROFILE_USER_ICON_SELECT_TITLE", "TEXT_ID_PROFILE_USER_ICON_NEXT", () =>
                ChooseColour(m_last_select_icon!.IconID)
            )
                is not { } dialog
        )
            return;
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg(TextTable.GetText("TEXT_ID_PROFILE_USER_ICON_SELECT"))));
        var list = ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large));
        dialog.AddPartsObj(list);
        // Icons are cut into rows of four: ten make rows of 4, 4 and 2. The result is flat again,
        // so when each icon has its widget, a position in icons is also the position in made.
        ProfileUserIcon[] made =
        [
            .. icons
                .Chunk(ProfileUserIconLayout.MaxIconCount)
                .SelectMany(row =>
                {
                    var line = ProfileUserIconLayout.Instantiate(row, onSelectedIcon);
                    if (line is not null)
                        list?.AddPlateObj(line.GameObject);
                    return line?.Icons ?? [];
                }),
        ];
        UgcUserIcon.DecomposeUserIconID(m_current_user_icon_id, out int icon_id, out _);
        // An icon that is not on offer gives -1, which is raised to 0, so the first one is marked
        // instead.
        int current = Math.Max(0, Array.IndexOf(icons, icon_id));
        onSelectedIcon(made[current]);
        // Index 6 lies in row 6 / 4 = 1, counted from 0, and the list starts there.
        list?.FirstInView = current / ProfileUserIconLayout.MaxIconCount;
    }

    /// <summary>Those with a colour in their id are other people's.</summary>
    private static int[] createIconIDList() =>
        [
            .. (MasterDataHolder.MasterDataUserIcon?.Rows ?? [])
                .Select(static row =>
                {
                    // An id holds picture and colour together. Both are needed for the filter
                    // below, and after it just the picture's number goes on.
                    UgcUserIcon.DecomposeUserIconID(row.userIconId, out int icon_id, out int colour);
                    return (icon_id, colour);
                })
                .Where(static icon => icon.colour == 0)
                .Select(static icon => icon.icon_id),
        ];

    private void onSelectedIcon(ProfileUserIcon icon)
    {
        // The old mark is cleared before the new one is set; the other way round, a second tap on
        // the same icon would leave it unmarked.
        m_last_select_icon.OrNull()?.SetSelected(false);
        icon.SetSelected(true);
        m_last_select_icon = icon;
    }

    private void ChooseColour(int icon_id)
    {
        UgcUserIcon.DecomposeUserIconID(m_current_user_icon_id, out _, out int current);
        // An id without a colour gives 0, which becomes 1, the first colour; 15 would become 12.
        current = Math.Clamp(current, 1, COLOURS);
        // Declared ahead of the dialog because the button's callback captures it. The box is made
        // further down, and the callback reads it when the button is pressed.
        CheckBox? box = null;
        SelectDialog? dialog = Open("TEXT_ID_PROFILE_BGCOLOR_SELECT_TITLE", "TEXT_ID_OK", () =>
        {
            string chosen = With(box?.Chosen ?? -1);
            if (chosen != m_current_user_icon_id)
                m_on_select_user_icon_id(chosen);
        });
        var preview = ProfileUserIconPreview.Instantiate(With(current - 1));
        dialog?.AddPartsObj(preview);
        box = CheckBox.Choose(
            Enumerable.Range(1, COLOURS).Select(static colour => $"TEXT_ID_PROFILE_BGCOLOR_ID_{colour}"),
            current - 1,
            cell_width: COLOUR_CELL,
            on_selected: chosen => preview?.Show(With(chosen))
        );
        dialog?.AddPartsObj(box);

        // The box counts from 0 and the id from 1: a current colour of 5 goes into the box as 4,
        // and With(4) composes 5 again. The picture is the newly chosen one, so the preview starts
        // with it on the old colour.
        string With(int colour) => UgcUserIcon.ComposeUserIconID(icon_id, colour + 1);
    }

    /// <summary>Nothing can be tapped until the dialog has opened.</summary>
    private static SelectDialog? Open(string title, string button, Action on_button)
    {
        SelectDialog.Arg arg = new(title, button, "TEXT_ID_CANCEL", flag_button_auto_close: true);
        IDisposable opening = MenuScreen.LockWhileOpening(arg);
        arg.OnMainButton.AddListener(on_button);
        var dialog = SelectDialog.Instantiate(arg);
        // Without a dialog there is no opening that could end the lock, so it is released here.
        if (dialog is null)
            opening.Dispose();
        return dialog;
    }
}

/// <summary>The chosen face on the colour that is being chosen: a colour's name alone tells little.</summary>
public sealed class ProfileUserIconPreview : Component
{
    public const string TEMPLATE_PATH = "Menu/Profile/ProfileUserIconPreview";

    [SceneData]
    private RectTransform m_face = null!;
    private UgcUserIcon? m_icon;

    public static ProfileUserIconPreview? Instantiate(string user_icon_id)
    {
        ProfileUserIconPreview? made = Widget.Make<ProfileUserIconPreview>(TEMPLATE_PATH);
        made?.Show(user_icon_id);
        return made;
    }

    /// <summary>
    /// The icon widget is made at the first call and kept, so a change of colour only gives it
    /// another id.
    /// </summary>
    public void Show(string user_icon_id) => (m_icon ??= UgcUserIcon.Instantiate(m_face)).SetUserIconId(user_icon_id);
}

/// <summary>A row of icons to choose from.</summary>
public sealed class ProfileUserIconLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Profile/ProfileUserIconLayout";
    public const int MaxIconCount = 4;

    [SceneData]
    private RectTransform[] m_root_list = [];

    public IReadOnlyList<ProfileUserIcon> Icons { get; private set; } = [];

    public static ProfileUserIconLayout? Instantiate(IReadOnlyList<int> icon_ids, Action<ProfileUserIcon> on_selected)
    {
        if (icon_ids.Count == 0 || Widget.Make<ProfileUserIconLayout>(TEMPLATE_PATH) is not { } made)
            return null;
        // Zip stops at the shorter side: a last row of 2 ids fills two places and leaves the
        // others empty. OfType drops icons that could not be made.
        made.Icons =
        [
            .. made
                .m_root_list.Zip(icon_ids, (place, icon_id) => ProfileUserIcon.Instantiate(icon_id, place, on_selected))
                .OfType<ProfileUserIcon>(),
        ];
        return made;
    }
}

/// <summary>
/// One icon that can be tapped. It does not mark itself but reports the tap, so that the dialog can
/// clear the previous mark first.
/// </summary>
public sealed class ProfileUserIcon : Component
{
    public const string TEMPLATE_PATH = "Menu/Profile/ProfileUserIcon";

    [SceneData]
    private Image m_icon_image = null!,
        m_check_image = null!;
    private Action<ProfileUserIcon> m_on_selected = null!;

    public int IconID { get; private set; }

    public static ProfileUserIcon? Instantiate(int icon_id, Transform parent, Action<ProfileUserIcon> on_selected)
    {
        if (Widget.Make<ProfileUserIcon>(TEMPLATE_PATH, parent) is not { } made)
            return null;
        made.IconID = icon_id;
        // A tap calls this without a null test, so it must be set before the icon is handed out.
        made.m_on_selected = on_selected;
        MenuUtility.LoadUserIconSprite(made.m_icon_image, icon_id);
        made.SetSelected(false);
        return made;
    }

    public void SetSelected(bool flag) => m_check_image.Enabled = flag;

    public void OnClickedButton()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        m_on_selected(this);
    }
}
