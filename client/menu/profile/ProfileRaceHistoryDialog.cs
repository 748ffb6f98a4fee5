/*
 * Shows race results in a scroll list that asks for its rows by index. Instantiate opens the
 * dialog and hands the races to Show, which leaves a callback with the list; each call of it fills
 * one row from the captured races. The OK button destroys the dialog's object.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A player's latest races of one kind.</summary>
public sealed class ProfileRaceHistoryDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Profile/ProfileRaceHistoryDialog";

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_obj_no_list_text = null!;

    public static ProfileRaceHistoryDialog? Instantiate(List<RaceResult>? races)
    {
        ProfileRaceHistoryDialog? made = OwnDialog.Open<ProfileRaceHistoryDialog>(TEMPLATE_PATH);
        // A caller without a list gets the same view as one with an empty list. If the dialog
        // cannot be opened, nothing is shown and the result is null.
        made?.Show(races ?? []);
        return made;
    }

    private void Show(List<RaceResult> races)
    {
        ReuseScrollList list = m_scroll_rect.GetComponent<ReuseScrollList>()!;
        // Set before ItemCount, so that rows asked for by the new count already find it.
        // ElementAtOrDefault keeps an index outside the list, such as 3 with three races, from
        // throwing.
        list.OnUpdateItemAction = (index, row) =>
        {
            if (races.ElementAtOrDefault(index) is { } race)
                row.GetComponent<MenuRaceSelectResultPlate>()
                    ?.SetArg(
                        new MenuRaceSelectResultPlate.Arg(
                            race.raceCategory,
                            race.raceName,
                            race.machineName,
                            race.position,
                            race.time,
                            race.entryUnixTime,
                            race.eventName,
                            race.courseName
                        )
                        {
                            Mode = MenuRaceSelectResultPlate.PlateMode.ProfileHistory,
                        }
                    );
        };
        list.ItemCount = races.Count;
        m_obj_no_list_text.SetActive(races.Count == 0);
    }

    public void OnClickedButtonOk()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
        EngineObject.Destroy(GameObject);
    }
}
