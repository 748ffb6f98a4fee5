/*
 * Builds a grid of choice cells and keeps which of them are checked. All state lies in the Arg
 * that Instantiate stores: clicks, SetCheckFlag and ChangeList alter its lists and then call
 * UpdateView, which redraws each cell from them. UpdateView gets its cells from CellGrid, lets
 * ShowContent fill in text or picture, and hides cells beyond the count. Only a click raises
 * OnSelected; changes made by code stay silent.
 */
namespace Tavrin.Client.Ui;

/// <summary>A grid of choices from texts, sprites or pictures of a bundle; one or several can be checked.</summary>
public sealed class CheckBox : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/CheckBox";
    private const float CELL_HEIGHT = 64;

    /// <summary>
    /// The values are child positions in the cell template, so their order must match the
    /// template's children.
    /// </summary>
    private enum Child
    {
        Image,
        Text,
        Mark,
    }

    public sealed class Arg
    {
        public Arg(List<string?>? text_list, List<bool>? check_list, bool flag_multi, RectTransform? parent, float button_cell_width = 0)
            : this(asset_bundle_path: "", asset_bundle_file_path: "", text_list, check_list, flag_multi, parent, button_cell_width) { }

        public Arg(
            string asset_bundle_path,
            string asset_bundle_file_path,
            List<string?>? image_names,
            List<bool>? check_list,
            bool flag_multi,
            RectTransform? parent,
            float button_cell_width = 0
        )
        {
            AssetBundlePath = asset_bundle_path;
            AssetBundleFilePath = asset_bundle_file_path;
            // Null has to stay null: UpdateView then counts the sprites instead and takes the wide
            // cell.
            TextList = image_names is null ? null : [.. image_names];
            // The copy keeps clicks from changing the caller's list; null becomes an empty list,
            // which UpdateView fills up with false.
            CheckList = [.. check_list ?? []];
            FlagMulti = flag_multi;
            Parent = parent;
            ButtonCellWidth = button_cell_width;
        }

        /// <summary>
        /// Passes no names, so that the number of cells comes from the sprites. The sprite list is
        /// kept and not copied: a later change to it shows at the next UpdateView.
        /// </summary>
        public Arg(List<Sprite?>? sprite_list, List<bool>? check_list, bool flag_multi, RectTransform? parent, float button_cell_width = 0)
            : this(
                asset_bundle_path: "",
                asset_bundle_file_path: "",
                image_names: null,
                check_list,
                flag_multi,
                parent,
                button_cell_width
            ) => SpriteList = sprite_list;

        public string AssetBundlePath { get; set; }
        public string AssetBundleFilePath { get; set; }
        public List<string?>? TextList { get; set; }
        public List<Sprite?>? SpriteList { get; set; }
        public List<bool> CheckList { get; set; }
        public bool FlagMulti { get; set; }
        public RectTransform? Parent { get; set; }

        /// <summary>0 = by the number of cells.</summary>
        public float ButtonCellWidth { get; set; }

        /// <summary>Above 0: pictures fill their cells.</summary>
        public float ButtonCellHeight { get; set; }
        public EventList<int> OnSelected { get; } = new();
    }

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;

    [SceneData]
    private Sprite? m_sprite_on;

    [SceneData]
    private Sprite? m_sprite_off;

    [SceneData]
    private Sprite? m_sprite_on_multi;

    [SceneData]
    private Sprite? m_sprite_off_multi;
    private Arg? m_arg;

    public static CheckBox? Instantiate(Arg arg)
    {
        CheckBox? made = Widget.Make<CheckBox>(TEMPLATE_PATH);
        if (made is null)
            return null;
        // Must come before UpdateView, which does nothing without an Arg. The caller's own object
        // is kept, so its OnSelected can still get listeners afterwards.
        made.m_arg = arg;
        made.PlaceBelow(arg.Parent);
        made.UpdateView();
        return made;
    }

    /// <summary>One of several texts.</summary>
    /// <param name="cell_width">0 = by their number.</param>
    public static CheckBox? Choose(
        IEnumerable<string> texts,
        int chosen,
        RectTransform? parent = null,
        float cell_width = 0,
        Action<int>? on_selected = null
    )
    {
        List<string?> all = [.. texts];
        // Exactly the entry at the chosen place becomes true; with -1, or a place past the end,
        // nothing is checked at first.
        var arg = new Arg(all, [.. all.Select((_, i) => i == chosen)], flag_multi: false, parent, cell_width);
        if (on_selected is not null)
            arg.OnSelected.AddListener(on_selected);
        return Instantiate(arg);
    }

    /// <summary>The one that is checked; -1 for none.</summary>
    public int Chosen => m_arg?.CheckList.IndexOf(true) ?? -1;

    /// <summary>
    /// Both lists are copied and the cells redrawn; OnSelected is not raised. A check list shorter
    /// than the texts is filled up with false by UpdateView.
    /// </summary>
    public void ChangeList(List<string?> text_list, List<bool> check_list)
    {
        if (m_arg is null)
            return;
        m_arg.TextList = [.. text_list];
        m_arg.CheckList = [.. check_list];
        UpdateView();
    }

    /// <summary>
    /// Hands out the live list, not a copy: writing to it changes the state, but the cells show
    /// that only after the next UpdateView.
    /// </summary>
    public List<bool>? GetCheckList() => m_arg?.CheckList;

    /// <summary>
    /// Is false for a single choice whatever is checked, and true for a multiple choice with an
    /// empty check list.
    /// </summary>
    public bool IsAllChecked() => m_arg is { FlagMulti: true } arg && !arg.CheckList.Contains(false);

    public bool IsValid() => m_arg?.CheckList.Contains(true) ?? false;

    /// <summary>
    /// A single choice moves the check to the index, so clicking the checked cell again leaves it
    /// checked. A multiple choice flips that one entry and ignores an index out of range.
    /// </summary>
    public void OnClickedButton(int index)
    {
        if (m_arg is not { } arg)
            return;
        if (!arg.FlagMulti)
            CheckOnly(arg, index);
        else if ((uint)index < arg.CheckList.Count)
            arg.CheckList[index] = !arg.CheckList[index];
        // State and view are brought up to date before the listeners run, so they can read Chosen
        // or GetCheckList and find the new choice.
        UpdateView();
        arg.OnSelected.Invoke(index);
    }

    /// <summary>Below 0 means all, in multiple choice only. Nobody is told.</summary>
    public void SetCheckFlag(int index, bool flag)
    {
        if (m_arg is not { } arg)
            return;
        // Four cases: a negative index sets every entry in multiple choice; an index past the end
        // or an unchanged flag ends without redrawing; checking in single choice clears the
        // others; anything else sets one entry. Clearing the checked entry of a single choice
        // therefore leaves none.
        if (index < 0)
        {
            if (!arg.FlagMulti)
                return;
            for (int i = 0; i < arg.CheckList.Count; i++)
                arg.CheckList[i] = flag;
        }
        else if (index >= arg.CheckList.Count || arg.CheckList[index] == flag)
            return;
        else if (!arg.FlagMulti && flag)
            CheckOnly(arg, index);
        else
            arg.CheckList[index] = flag;
        UpdateView();
    }

    /// <summary>
    /// Writes every entry, so an index that matches none, such as -1, clears them all.
    /// </summary>
    private static void CheckOnly(Arg arg, int index)
    {
        for (int i = 0; i < arg.CheckList.Count; i++)
            arg.CheckList[i] = i == index;
    }

    private void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        // Texts win over sprites; with neither list the count is 0 and every cell gets hidden.
        int count = arg.TextList?.Count ?? arg.SpriteList?.Count ?? 0;
        // A width given by the caller wins. Otherwise sprites get the wide cell and texts go by
        // their number: 7 texts make cells 160 wide, 6 make them 200.
        CellGrid.SetCellSize(
            m_obj_parent,
            arg.ButtonCellWidth != 0 ? arg.ButtonCellWidth
                : arg.TextList is null ? CellGrid.WIDTH_WIDE
                : CellGrid.WidthFor(count),
            arg.ButtonCellHeight > 0 ? arg.ButtonCellHeight : CELL_HEIGHT
        );
        for (int i = 0; i < count; i++)
        {
            // Lambdas share the one variable of a for loop; without this copy every cell would
            // report the final value of i.
            int index = i;
            // Makes sure that the entry read below exists. Surplus entries are not cut off.
            while (arg.CheckList.Count <= i)
                arg.CheckList.Add(false);
            if (CellGrid.Cell(m_obj_parent, m_obj_button, i, () => OnClickedButton(index)) is not { } cell)
                continue;
            ShowContent(arg, cell, i);
            bool is_checked = arg.CheckList[i];
            // The mark belongs to multiple choice; a single choice shows its state by the
            // background alone.
            if ((int)Child.Mark < cell.Transform.ChildCount)
                cell.Transform.GetChild((int)Child.Mark).GameObject.SetActive(arg.FlagMulti && is_checked);
            // The pair named multi belongs to the single choice.
            Sprite? back = arg.FlagMulti
                ? is_checked
                    ? m_sprite_on
                    : m_sprite_off
                : is_checked
                    ? m_sprite_on_multi
                    : m_sprite_off_multi;
            if (cell.GetComponent<Image>() is { } image && back != null)
                image.Sprite = back;
        }
        CellGrid.HideFrom(m_obj_parent, count);
    }

    /// <summary>
    /// Chooses one source per cell: with a bundle path the entries of TextList are picture names to
    /// load, else a sprite list supplies the picture, else the entry is shown as text. Either child
    /// may be missing from the template, and is then skipped.
    /// </summary>
    private static void ShowContent(Arg arg, GameObject cell, int index)
    {
        Image? picture = CellGrid.Child<Image>(cell, (int)Child.Image);
        Label? label = CellGrid.Child<Label>(cell, (int)Child.Text);
        string? text = arg.TextList is { } texts && index < texts.Count ? texts[index] : null;
        bool from_bundle = arg.AssetBundlePath.Length > 0,
            from_sprites = !from_bundle && arg.SpriteList is not null;
        Sprite? sprite = from_sprites && index < arg.SpriteList!.Count ? arg.SpriteList[index] : null;
        if (label is not null)
        {
            label.GameObject.SetActive(!from_bundle && !from_sprites && text is not null);
            if (label.GameObject.ActiveSelf)
                label.Text = text!;
        }
        if (picture is null)
            return;
        picture.GameObject.SetActive(sprite != null);
        // A square 24 smaller than the shorter side of the cell: 200 by 100 gives 76.
        if (arg.ButtonCellHeight > 0)
            picture.RectTransform?.SetSize(new System.Numerics.Vector2(Math.Min(arg.ButtonCellWidth, arg.ButtonCellHeight) - 24));
        if (sprite != null)
            picture.Sprite = sprite;
        if (from_bundle && text is not null)
            BundleSprites.LoadSprite(
                picture,
                "Assets/Data/Bundle/xxxxx" + arg.AssetBundlePath,
                arg.AssetBundleFilePath,
                text,
                on_finished: null
            );
    }
}
