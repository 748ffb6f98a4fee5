/*
 * Builds the dialog that shows a new time above the recorded one and offers to replace the record.
 * Nothing is stored when it opens: only the main button writes the build and the new time to a
 * cache and then confirms it with a message.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class MenuRaceSelectManager
{
    /// <summary>Shows what this race would replace, and keeps the build if the player says so.</summary>
    /// <param name="ugc_id">Not 0: for one race of a station, otherwise for the course.</param>
    public static SelectDialog? InstantiateBestMachineRegistorDialog(
        long new_time,
        long new_date,
        long old_time,
        long old_date,
        int count,
        int most,
        int course_id,
        long ugc_id,
        List<PartsPresetData> build
    )
    {
        var arg = new SelectDialog.Arg("TEXT_ID_BEST_MACHINE_REGISTOR", "TEXT_ID_OK", "TEXT_ID_CANCEL");
        arg.OnMainButton.AddListener(() =>
        {
            // The id decides both the cache and the key: with 0 the build is kept for course_id,
            // with 42 it is kept for station race 42 and course_id is not used.
            if (ugc_id != 0)
                CacheDataHolder.BestMachineUgc.Record(ugc_id, build, new_time);
            else
                CacheDataHolder.BestMachine.Record(course_id, build, new_time);
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_BEST_MACHINE_RESULT"));
        });
        // The caller gets null if no dialog could be made, and must check for it.
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return null;
        dialog.AddPartsObj(
            MenuUtility.InstantiateTextLeftLayout(
                TextTable.GetText(
                    ugc_id != 0
                        ? "TEXT_ID_BEST_MACHINE_REGISTOR_DESCRIPTION_AND_UGC_ANNOTATION"
                        : "TEXT_ID_BEST_MACHINE_REGISTOR_DESCRIPTION"
                )
            )
        );
        // The order of these calls is the order of the parts: new time, arrow, old time. The
        // numbers count and most go into the heading of the old one.
        dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(TextTable.GetText("TEXT_ID_BEST_MACHINE_NEW")));
        dialog.AddPartsObj(BestMachineSlot.Instantiate(new BestMachineSlot.Arg(new_time, new_date)));
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer(Spacer.SpacerType.Arrow));
        dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(TextTable.GetText("TEXT_ID_BEST_MACHINE_OLD", count, most)));
        dialog.AddPartsObj(BestMachineSlot.Instantiate(new BestMachineSlot.Arg(old_time, old_date)));
        return dialog;
    }
}
