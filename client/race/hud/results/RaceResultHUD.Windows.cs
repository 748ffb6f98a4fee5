/*
 * Opens the windows that lie over a race result and keeps the screen beneath from reacting
 * meanwhile. The detail chooser and the analysis take the lock through LockForWindow, and
 * OnCloseSubWindow releases it, either as a window's close callback or called directly. A detail
 * click runs through OnClickDetail, which gets the options from DetailsOf, lets the player choose
 * and acts on the choice in ShowDetail. Keeping the build takes no lock here, and its static entry
 * also serves the practice result.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Windows over the result: a racer's details, lap times, the analysis, keeping the build.</summary>
public sealed partial class RaceResultHUD
{
    private enum DetailType
    {
        Profile,
        Comparison,
        Analyze,
    }

    /// <summary>
    /// Needs an existing button panel: OnClickDetail checks for it itself, DisplayAnalyze through
    /// IsButtonLocked. OnCloseSubWindow undoes the two locks but not the change of the autoplay
    /// mode.
    /// </summary>
    private void LockForWindow()
    {
        m_result_buttons!.IsLock = true;
        m_canvas_group.TakesTouches = false;
        IRaceAutoPlay.Current?.ChangeModeNone();
    }

    private void OnCloseSubWindow()
    {
        // A window can report its closing after this screen is gone.
        if (this == null)
            return;
        m_canvas_group.TakesTouches = true;
        if (m_result_buttons != null)
            m_result_buttons.IsLock = false;
    }

    private void OnClickDetail(int list_index)
    {
        // SettingList has to run parallel to Rows, since one index reads both. The lock and the
        // active scene are checked so that a click can't open a second window over the first.
        if (
            m_args.SettingList is not { } settings
            || list_index >= settings.Count
            || m_result_buttons == null
            || m_result_buttons.IsLock
            || SceneStock.GetActiveSceneObject() != m_scene_object
        )
            return;
        RankData row = Rows[list_index];
        List<DetailType> options = DetailsOf(row);
        if (options.Count == 0)
            return;
        LockForWindow();
        // The captions keep the order of options, so the selected index leads back to the right
        // DetailType.
        MessageBox.Choose(
            "TEXT_ID_DETAIL",
            [
                .. options.Select(static option =>
                    option switch
                    {
                        DetailType.Profile => "TEXT_ID_OPTION_TOP_PROFILE",
                        DetailType.Comparison => "TEXT_ID_MACHINE_COMPARISON",
                        _ => "TEXT_ID_TIME_DETAIL",
                    }
                ),
            ],
            selected => ShowDetail(options[selected], row, settings[list_index]),
            OnCloseSubWindow
        );
    }

    private List<DetailType> DetailsOf(RankData row)
    {
        var options = new List<DetailType>();
        // In a PvP battle a racer counts as a player even without a profile id. Outside one,
        // another player's row with an id gives Profile and Comparison, the own row only
        // Comparison, and an NPC neither; lap lists add Analyze to each.
        bool is_player = !row.IsNpc && (IsPvp || row.ProfileID.Length > 0);
        if (is_player && !row.IsOwn)
            options.Add(DetailType.Profile);
        // Another racer's machine in a PvP battle can be compared only if the battle knows it.
        if (is_player && (!IsPvp || row.IsOwn || m_args.PvpManager!.IsMachineKnown(row.ProfileID)))
            options.Add(DetailType.Comparison);
        if (m_args.LaneLapList is not null)
            options.Add(DetailType.Analyze);
        return options;
    }

    private void ShowDetail(DetailType detail, RankData row, MachineSetting setting)
    {
        switch (detail)
        {
            case DetailType.Profile:
                IResultWindows.Current.OpenProfile(row.ProfileID);
                // OpenProfile takes no close callback, so the lock is released right away.
                OnCloseSubWindow();
                break;
            // Has to stand before the plain Comparison case, which would otherwise take these rows
            // too. A false result means no callback is relied on, and the lock is released here.
            case DetailType.Comparison when IsPvp && !row.IsOwn:
                if (!m_args.PvpManager!.OpenMachine(row.ProfileID, OnCloseSubWindow))
                    OnCloseSubWindow();
                break;
            case DetailType.Comparison:
                if (!IResultWindows.Current.OpenMachine(setting, OnCloseSubWindow))
                    OnCloseSubWindow();
                break;
            default:
                DisplayTimeDetail(row);
                OnCloseSubWindow();
                break;
        }
    }

    private void DisplayTimeDetail(RankData row)
    {
        // The list is present because DetailsOf offers this option only then. A lane without laps
        // opens nothing, and ShowDetail still releases the lock.
        if (!m_args.LaneLapList!.TryGetValue(row.LaneNo, out List<long>? laps))
            return;
        if (SelectDialog.Instantiate(new SelectDialog.Arg("TEXT_ID_TIME_DETAIL", button_text: "", "TEXT_ID_CLOSE")) is not { } dialog)
            return;
        dialog.AddPartsObj(
            RaceResultLapTime.Instantiate(new RaceResultLapTime.Arg(laps, row.ResultTime, row.MaxSpeed, row.AverageSpeed, row.ResultRank))
        );
    }

    private void DisplayAnalyze()
    {
        if (IsButtonLocked || m_args.AnalyzeData is not { BaseData: { } own } analysis)
            return;
        // The solo display takes only the base lane. Otherwise the base lane joins the others only
        // if there is further data of the same base: with lanes 1, 2, 3 and base 2, that gives 1,
        // 2, 3 with it and 1, 3 without.
        byte[] lanes = m_args.IsDisplaySoloAnalize
            ? [own.LaneNo]
            : [.. Rows.Where(row => row.LaneNo != own.LaneNo || analysis.HasDataOfSameBase()).Select(static row => (byte)row.LaneNo)];
        LockForWindow();
        m_scene_object.OpenScene(
            SceneID.RaceSpeedMapHUD,
            new RaceSpeedMapHUD.SceneArgs
            {
                RenderCamera = m_args.Manager.OrNull()?.GetTemporaryCamera(),
                CourseObject = m_args.Manager.OrNull()?.GetCourse(),
                SpeedMapData = analysis,
                TargetLaneNoList = lanes,
                RankDataList = Rows,
                OnClose = OnCloseSubWindow,
                ActivatedAwakeningSkills = m_args.ActivatedAwakeningSkills,
            }
        );
    }

    private void OnRegisterBestMachine()
    {
        OpenRegisterBestMachimeDialog(Rows, m_args.SettingList, m_args.UgcIdForBestMachineRegister, m_args.CourseIdForBestMachineRegister);
        IRaceAutoPlay.Current?.ChangeModeNone();
    }

    /// <summary>Offers to keep the own build as the best one of this course, or of this race of a station.</summary>
    public static void OpenRegisterBestMachimeDialog(List<RankData>? rows, List<MachineSetting>? settings, long ugc_id, int course_id)
    {
        // Null rows give -1 and end here, as does an own row without a setting at the same index.
        int own = rows?.FindIndex(static row => row.IsOwn) ?? -1;
        if (own < 0 || settings is null || own >= settings.Count)
            return;
        // A position without a part is kept in the build with instance id 0.
        List<PartsPresetData> build =
        [
            .. settings[own]
                .machinePartsSettingList.Select(static part => new PartsPresetData
                {
                    positionId = part.positionId,
                    instanceItemId = part.parts?.instanceId ?? 0,
                }),
        ];
        IResultWindows.Current.OfferBestMachine(build, rows![own].ResultTime, course_id, ugc_id);
    }
}
