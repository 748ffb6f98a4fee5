/*
 * Handles the buttons that lead from the choice of a machine to the tune-up screen, to the rules
 * or back, leaving to the race's Kind what differs between races.
 */
namespace Tavrin.Client.Menu;

// Ways from the choice of a machine: to the tune-up screen, to the rules, back.
public sealed partial class MenuRaceSelectMachine
{
    public void OnClickedButtonSetting()
    {
        if (m_manager is not { } road)
            return;
        // If the race has rules but PartsRules is still null, they are fetched first and
        // OpenTuneUp follows as the callback. Without rules or a selected race it opens at once.
        if (GetRegulationCategoryList() is { Count: > 0 } && road is { Kind.PartsRules: null, SelectRaceInfo: { } race })
            road.Kind.FetchRules(race, OpenTuneUp);
        else
            OpenTuneUp();
    }

    private void OpenTuneUp()
    {
        MenuTuneUpSetting.ChangeScene(
            manager: null,
            flag_preview: false,
            m_manager,
            flag_open_status: false,
            selected_style_condition_index: 0,
            (int)SceneID.RaceSelectMachine
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonRegulation()
    {
        instantiateRaceInfoDialog();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void instantiateRaceInfoDialog()
    {
        if (m_manager is { SelectRaceInfo: { } race } road)
            road.Kind.ShowRules(race);
    }

    public void OnClickedButtonClose()
    {
        // GoBack has the last word: if it returns false, the entry info is kept and the scene
        // stays open.
        if (m_manager is not { } road || !road.Kind.GoBack())
            return;
        road.ClearEntryInfo();
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }
}
