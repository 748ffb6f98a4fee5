/*
 * Builds the dialog with the player's record from the numbers in Arg. Instantiate stacks a
 * description and a scrolling list; the list begins with UgcRecordPlayedLayout and goes on with
 * rows of prefectures. A touch on a prefecture closes the dialog and passes its number to
 * OnSelectPrefecture. If the tournament can be entered, the layout also gets an action that lets
 * the player choose a home area and then enters.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the player has done at stations, and the levels of all prefectures: a touch on one leads there.</summary>
public static class UgcRecordPlayedDialog
{
    /// <summary>
    /// Must not exceed the slots of UgcPrefecturesLayout, whose Show leaves out infos beyond them.
    /// </summary>
    private const int PREFECTURES_IN_ROW = 3;

    public sealed class Arg
    {
        public int CreateUgcCount { get; set; }
        public int GuestPlayCount { get; set; }
        public int GuestNiceCount { get; set; }
        public int PlayCount { get; set; }
        public int CompleteCount { get; set; }
        public int StationMaxLevel { get; set; }
        public List<PrefectureLevelInfo> PrefectureLevelList { get; set; } = [];

        /// <summary>0 = none is selected on the map.</summary>
        public int ActivePrefectureCode { get; set; }
        /// <summary>
        /// From this level on a prefecture counts as full; IsMax compares against it.
        /// </summary>
        public int PrefectureMaxLevel { get; set; }
        public Action<int>? OnSelectPrefecture { get; set; }
        public int LastUgcAreaId { get; set; }
        public Action? OnSelectMyPrefecture { get; set; }

        /// <summary>
        /// An expMax of 0 counts as full too. Callers ask this before they divide by expMax, so it
        /// also guards against division by zero.
        /// </summary>
        public bool IsMax(PrefectureLevelInfo prefecture) => prefecture.level >= PrefectureMaxLevel || prefecture.expMax == 0;
    }

    public static SelectDialog? Instantiate(Arg arg)
    {
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_UGC_RECORD_PLAYED",
            "TEXT_ID_OK",
            on_execute: null,
            text_sub: "",
            on_sub: null,
            SelectDialog.DialogType.Ugc
        );
        if (dialog == null)
            return null;
        dialog.AddPartsObj(UgcUtility.Centered("TEXT_ID_UGC_RECORD_PLAYED_DESCRIPTION"));
        // Null when the tournament data is missing or cannot be entered; the layout then hides its
        // button.
        Action? register =
            UserDataHolder.UgcTournamentInfo is { HasBody: true } tournament && tournament.CanEntry() ? () => Register(arg, dialog) : null;
        // If the list or the layout cannot be made, the caller still gets a dialog, with the
        // description alone.
        if (
            ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Large)) is not { } list
            || UgcRecordPlayedLayout.Instantiate(arg, register) is not { } layout
        )
            return dialog;
        list.AddPlateObj(layout.GameObject);
        // Seven prefectures give rows of 3, 3 and 1. The gauge is cut to whole percents by integer
        // division: 45 of 70 gives 4500 / 70 = 64, so 0.64. An exp below expMax therefore stays
        // under 1, the value that marks a full prefecture in Show.
        foreach (PrefectureLevelInfo[] row in arg.PrefectureLevelList.Chunk(PREFECTURES_IN_ROW))
            if (
                UgcPrefecturesLayout.Instantiate(
                    [
                        .. row.Select(one => new UgcPrefecturesLayout.PrefectureInfo(
                            one.prefectureCode,
                            one.level,
                            arg.IsMax(one) ? 1 : one.exp * 100 / one.expMax / 100f
                        )),
                    ],
                    chosen => dialog.Close(() => arg.OnSelectPrefecture?.Invoke(chosen.PrefectureNo))
                ) is
                { } plates
            )
                list.AddPlateObj(plates.GameObject);
        dialog.AddPartsObj(list);
        return dialog;
    }

    private static void Register(Arg arg, SelectDialog dialog) =>
        UgcUtility.OpenSelectMyPrefectureDialog(
            area =>
            {
                // OrNull covers a dialog that is gone by the time an area is chosen. The
                // tournament is entered either way.
                dialog.OrNull()?.Close();
                UgcMap.EnterTournament(area, arg.OnSelectMyPrefecture, on_complete: null);
            },
            on_cancel: null
        );
}

/// <summary>Three prefectures with their levels.</summary>
public sealed class UgcPrefecturesLayout : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcPrefecturesLayout";

    public readonly record struct PrefectureInfo(int PrefectureNo, int Lv, float GaugeXScale);

    /// <summary>
    /// This array and the ones below run in parallel: one index is one slot, so each needs an entry
    /// for every slot that gets filled.
    /// </summary>
    [SceneData]
    private GameObject[] m_prefectures_obj = [];

    [SceneData]
    private Label[] m_prefectures_text = [];

    [SceneData]
    private Label[] m_level_text = [];

    [SceneData]
    private GameObject[] m_max_text_obj = [];

    [SceneData]
    private Image[] m_gauge = [];

    [SceneData]
    private Image[] m_image_plate = [];
    /// <summary>
    /// Kept so that OnClickedButtonPanel can turn a slot's index back into its prefecture.
    /// </summary>
    private List<PrefectureInfo> m_infos = [];
    private Action<PrefectureInfo>? m_on_select;

    public static UgcPrefecturesLayout? Instantiate(List<PrefectureInfo> infos, Action<PrefectureInfo>? on_select)
    {
        UgcPrefecturesLayout? made = Widget.Make<UgcPrefecturesLayout>(TEMPLATE_PATH);
        made?.Show(infos, on_select);
        return made;
    }

    private void Show(List<PrefectureInfo> infos, Action<PrefectureInfo>? on_select)
    {
        m_infos = infos;
        m_on_select = on_select;
        for (int i = 0; i < m_prefectures_obj.Length; i++)
        {
            // Slots without a prefecture are hidden, as in a last row that holds fewer than the
            // others.
            m_prefectures_obj[i].SetActive(i < infos.Count);
            if (i >= infos.Count)
                continue;
            PrefectureInfo info = infos[i];
            m_prefectures_text[i].Text = UgcUtility.PrefectureName(info.PrefectureNo);
            m_level_text[i].Text = TextTable.GetText("TEXT_ID_UGC_RECORD_PLAYED_PREFECTURE_LV", info.Lv);
            // A scale of exactly 1 stands for the highest level; there is no separate flag for it.
            m_max_text_obj[i].SetActive(info.GaugeXScale == 1);
            m_gauge[i].FillAmount = info.GaugeXScale;
            UgcUtility.LoadSpritePrefecturePlate(m_image_plate[i], info.Lv);
        }
    }

    public void OnClickedButtonPanel(int index)
    {
        // The cast turns a negative index into a very large number, so this one comparison rejects
        // both ends of the range.
        if ((uint)index < m_infos.Count)
            m_on_select?.Invoke(m_infos[index]);
    }
}
