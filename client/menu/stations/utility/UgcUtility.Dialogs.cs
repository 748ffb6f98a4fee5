/*
 * Builds the dialogs for choosing a home prefecture and the tags of a station, and finds the
 * rewards and the plate sprite of a prefecture. The prefecture choice takes two steps: a list
 * grouped by region, then a confirmation whose cancel opens the list anew. The tag dialog keeps
 * its own list of flags beside the check boxes and returns it, so a caller can pass it in again
 * and go on from there. Results reach callers through callbacks, after the opening method has
 * returned.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

// Choosing a prefecture for the tournament, and tags for a station.
public static partial class UgcUtility
{
    private const float PREFECTURE_CELL = 240,
        TAG_CELL = 404;

    /// <summary>The first level of each plate.</summary>
    private static readonly int[] PlateSpriteLevel = [1, 10, 30, 50, 70, 90];

    public sealed class SelectStationTagDialogArg
    {
        public string title = "",
            explanation = "",
            on_over_tag_count_limit = "";
        /// <summary>
        /// Ids count from 1, while the lists of texts and flags count from 0: tag 3 is at index 2.
        /// Read when selected is null or empty.
        /// </summary>
        public List<int>? tag_ids;
        public Action<List<bool>>? on_ok;
        public Action? on_cancel;

        /// <summary>OK waits for a tag.</summary>
        public bool needs_tag;

        /// <summary>What an earlier call gave back: the dialog goes on from there.</summary>
        public List<string>? tag_texts;
        /// <summary>
        /// Goes with tag_texts: the same index means the same tag in both, so they need the same
        /// length.
        /// </summary>
        public List<bool>? selected;
    }

    public static void OpenSelectMyPrefectureDialog(Action<int>? on_decide, Action? on_cancel)
    {
        if (
            MasterDataHolder.MasterDataUgcArea?.ExtractDataByTournamentAreaGroupId(UserDataHolder.UgcTournamentInfo.TournamentAreaGroupId)
            is not { } areas
        )
            return;
        (int area_id, string name) chosen = (0, "");
        // One box per region. Each allows a single choice within itself, so the boxes need this
        // list to clear one another.
        List<CheckBox> boxes = [];
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_UI_TITLE_HOME_AREA",
            "TEXT_ID_OK",
            () =>
                openConfermMyPrefectureDialog(
                    () => on_decide?.Invoke(chosen.area_id),
                    () => OpenSelectMyPrefectureDialog(on_decide, on_cancel),
                    chosen.name
                ),
            "TEXT_ID_CANCEL",
            on_cancel
        );
        if (dialog == null)
            return;
        ButtonEx? decide = dialog.GetButtonObject(Button.FUNC_YES).OrNull()?.GetComponent<ButtonEx>();
        // OK stays off until a prefecture is picked, which keeps area 0 with its empty name from
        // going on to the confirmation.
        if (decide.IsAlive())
            decide.IsInteractable = false;
        dialog.AddPartsObj(
            Centered(
                TextTable.GetText(
                    "TEXT_ID_UGC_RECORD_PLAYED_SELECT_MY_PREFECTURE_DESCRIPTION",
                    MenuUtility.GetTextDate(UserDataHolder.UgcTournamentInfo.EntryClosedAt)
                )
            )
        );
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list)
            return;
        dialog.AddPartsObj(list);
        list.AddPlateObj(
            TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleL, "TEXT_ID_UGC_RECORD_PLAYED_MY_PREFECTURE"))!.GameObject
        );
        list.AddPlateObj(MenuUtility.InstantiateSpacer()!.GameObject);
        foreach (IGrouping<int, UgcAreaMaster> region in areas.GroupBy(static area => area.ugcRegionId).OrderBy(static group => group.Key))
        {
            // names is built from rows in the same order, so the index a check box reports fits
            // both.
            List<UgcAreaMaster> rows = [.. region.OrderBy(static area => area.prefectureCode)];
            List<string?> names = [.. rows.Select(static area => PrefectureName(area.prefectureCode))];
            list.AddPlateObj(
                TitleText
                    .Instantiate(
                        new TitleText.Arg(
                            TitleText.TitleType.TitleS,
                            MasterDataHolder.MasterDataUgcRegion?.GetData(region.Key)?.regionName ?? ""
                        )
                    )!
                    .GameObject
            );
            var arg = new CheckBox.Arg(names, [.. names.Select(static _ => false)], flag_multi: false, parent: null, PREFECTURE_CELL);
            if (CheckBox.Instantiate(arg) is not { } box)
                continue;
            arg.OnSelected.AddListener(index =>
            {
                if (decide.IsAlive())
                    decide.IsInteractable = true;
                chosen = (rows[index].ugcAreaId, names[index] ?? "");
                // Leaves one tick in the whole dialog: picking in one region takes away the tick
                // of the others. The box just tapped is left out, as its choice is the new one.
                foreach (CheckBox other in boxes)
                    if (other != box)
                        other.SetCheckFlag(other.Chosen, false);
            });
            boxes.Add(box);
            list.AddPlateObj(box.GameObject);
        }
    }

    private static void openConfermMyPrefectureDialog(Action on_ok, Action on_cancel, string my_prefecture)
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            TextTable.GetText("TEXT_ID_UGC_RECORD_PLAYED_MY_PREFECTURE"),
            "TEXT_ID_OK",
            on_ok,
            "TEXT_ID_CANCEL",
            on_cancel
        );
        dialog?.AddPartsObj(Centered("TEXT_ID_UGC_RECORD_PLAYED_SELECT_MY_PREFECTURE_CONFIRMATION"));
        dialog?.AddPartsObj(MenuUtility.InstantiateSpacer());
        dialog?.AddPartsObj(Centered(my_prefecture));
    }

    internal static TextLayout? Centered(string text) => TextLayout.Instantiate(new TextLayout.Arg(text, flag_center: true));

    /// <summary>
    /// Empty for an unknown code, and also when the master data is not there.
    /// </summary>
    internal static string PrefectureName(int code) => MasterDataHolder.MasterDataUgcPrefecture?.GetData(code)?.prefectureName ?? "";

    /// <summary>Gives back the lists that the dialog works on, so that the next one can go on from them.</summary>
    public static (List<string>? tag_texts, List<bool>? selected) OpenSelectStationTagDialog(SelectStationTagDialogArg arg)
    {
        var dialog_arg = new SelectDialog.Arg(
            arg.title,
            "TEXT_ID_OK",
            "TEXT_ID_CANCEL",
            flag_button_se: false,
            flag_sub_button_se: false,
            flag_button_auto_close: false
        );
        // Without a dialog the caller gets its own lists back, so passing them in again works the
        // same.
        if (SelectDialog.Instantiate(dialog_arg) is not { } dialog)
            return (arg.tag_texts, arg.selected);
        int count = MasterDataHolder.MasterDataUgcTag?.GetTagCount() ?? 0;
        // Known texts are used again. Otherwise they are made from ids 1 to count: with 3 tags,
        // GetTagText runs for 1, 2 and 3.
        List<string> texts = arg.tag_texts is { Count: > 0 } known ? known : [.. Enumerable.Range(1, count).Select(GetTagText)];
        // The earlier flags are the very list that is changed below, not a copy, so the caller's
        // list follows the taps. The tag ids count for the first opening.
        List<bool> flags = arg.selected is { Count: > 0 } before
            ? before
            : [.. Enumerable.Range(1, count).Select(id => arg.tag_ids?.Contains(id) == true)];
        if (arg.explanation.Length > 0)
            dialog.AddPartsObj(Centered(arg.explanation));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        // The box gets copies of both lists. Its ticks and flags are therefore separate, and each
        // tap has to bring them together again.
        var box_arg = new CheckBox.Arg([.. texts], [.. flags], flag_multi: true, parent: null, TAG_CELL);
        var box = CheckBox.Instantiate(box_arg);
        box_arg.OnSelected.AddListener(index =>
        {
            // Taking a tag away is allowed at any count; adding one is refused once the limit is
            // reached.
            if (flags[index])
                flags[index] = false;
            else if (flags.Count(static flag => flag) >= STATION_TAG_COUNT_LIMIT)
                MenuUtility.InstantiateMessageBoxOk(arg.on_over_tag_count_limit);
            else
                flags[index] = true;
            // Needed above all after a refusal: the flag stayed false, and this sets the box's
            // tick to match.
            box.OrNull()?.SetCheckFlag(index, flags[index]);
            UpdateDecide();
        });
        dialog.AddPartsObj(box);
        UpdateDecide();
        dialog_arg.OnMainButton.AddListener(() =>
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            // Taps cannot pass the limit, but tag_ids or selected may have brought in more than
            // that. The dialog then stays open, since automatic closing is off, and the user can
            // take some away.
            if (flags.Count(static flag => flag) > STATION_TAG_COUNT_LIMIT)
            {
                MenuUtility.InstantiateMessageBoxOk(arg.on_over_tag_count_limit);
                return;
            }
            // on_ok receives the working list itself, with one flag per tag; the tag id is the
            // index + 1.
            arg.on_ok?.Invoke(flags);
            dialog.Close();
        });
        dialog_arg.OnSubButton.AddListener(() =>
        {
            SoundUtility.PlayMenuSE_TAPCANCEL();
            arg.on_cancel?.Invoke();
            dialog.Close();
        });
        // Returned while the dialog is still open; later taps go on changing the flags in this
        // list.
        return (texts, flags);

        void UpdateDecide()
        {
            // Run once at the start and after each tap, so that OK follows the flags when a tag is
            // required.
            if (dialog.GetButtonObject(Button.FUNC_YES).OrNull()?.GetComponent<ButtonEx>() is { } decide)
                decide.IsInteractable = !arg.needs_tag || flags.Contains(item: true);
        }
    }

    /// <summary>
    /// Goes from the symbol to its prefecture and on to the rewards; null when one of them is not
    /// found.
    /// </summary>
    public static List<RaceRewardItem>? GetPrefectureRewardItemList(int symbol_id) =>
        MasterDataHolder.MasterDataUgcSymbol?.GetData(symbol_id) is { } symbol
            ? MasterDataHolder.MasterDataUgcPrefecture?.GetData(symbol.prefectureCode)?.rewardList
            : null;

    /// <summary>
    /// Up to level 100 this is the position, from 1, of the last threshold reached: level 9 gives
    /// 1, level 10 gives 2, and level 45 passes 1, 10 and 30 and gives 3. Levels below 1 are sorted
    /// out first as -1; the search would make them 0.
    /// </summary>
    public static int GetPrefecturePlateSpriteIndex(int level) =>
        level < 1 ? -1
        : level > 100 ? 7 + (level - 1) / 20
        : Array.FindLastIndex(PlateSpriteLevel, first => first <= level) + 1;

    /// <summary>
    /// The index is padded to three digits in the sprite name: level 45 loads Ugc_LevelM003, or
    /// Ugc_LevelL003 when large.
    /// </summary>
    public static void LoadSpritePrefecturePlate(Image? image, int level, bool flag_large = false, Action<Sprite?>? on_finished = null) =>
        MenuUtility.LoadSprite(
            image,
            BUNDLE_UGC,
            "Texture/",
            $"Ugc_Level{(flag_large ? 'L' : 'M')}{GetPrefecturePlateSpriteIndex(level):000}",
            on_finished
        );
}
