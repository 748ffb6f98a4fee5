/*
 * Lets the owner choose which race carries the isHome mark. The button opens a dialog with one
 * entry per slot that holds a race, and a press leads to Recommend, at once or, while the station
 * calls for the stamp rally, after a yes to a question. Recommend asks the server first; the local
 * slots, the rally flag and the view follow only when an answer comes back.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The race that visitors see first.
public sealed partial class UgcRaceList
{
    public void OnClickedButtonRecommendation()
    {
        UgcRaceSlot? shown = Slots.Find(static slot => slot.isHome);
        var arg = new SelectDialog.Arg("TEXT_ID_UI_SHOW_FIRST", button_text: "", "TEXT_ID_CANCEL");
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return;
        dialog.AddPartsObj(
            UgcUtility.Centered(
                TextTable.GetText("TEXT_ID_UGC_CONFIRM_RECOMMENDATION", shown?.slot ?? 1, shown?.raceInfo.FirstOrDefault()?.name ?? "")
            )
        );
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        foreach (UgcRaceSlot slot in Slots)
        {
            if (slot.raceInfo.FirstOrDefault() is not { } race)
                continue;
            var key = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Large, $"{slot.slot}: {race.name}");
            key.OnExecuteMain.AddListener(() =>
            {
                // The race that is already first needs no request, so its button only closes the
                // dialog.
                if (slot == shown)
                    dialog.Close();
                else if (!IsCallingForRally)
                    Recommend(slot, race, dialog);
                else
                {
                    SelectDialog? question = MenuUtility.InstantiateMessageBoxYesNo(
                        "TEXT_ID_UGC_STATION_STAMPRALLY_AD_FLAG_INVALIDATED",
                        yes =>
                        {
                            if (yes)
                                Recommend(slot, race, dialog);
                        }
                    );
                    question?.WarnOfLoss();
                    question?.LeadOn();
                }
            });
            dialog.AddPartsObj(ButtonLayout.Instantiate(key));
            dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        }
    }

    private void Recommend(UgcRaceSlot chosen, UgcRaceInfo race, SelectDialog dialog) =>
        UgcUtility.Ask(Api.UgcRecommendation, new() { ugcId = race.ugcId }, (answer, call) =>
        {
            if (answer is null)
            {
                // After a refusal the dialog stays open for another choice, but when the race is
                // gone it closes, because its buttons were built from the old slots.
                if (TakeAwayIfGone(call))
                    dialog.OrNull()?.Close();
                return;
            }
            UgcStationDataStockHolder.GetInstance().RaceSlotList.SetDirty();
            LowerFlag();
            // The mark is moved by hand, so that UpdateView shows the new choice without waiting
            // for the slots to be read again.
            Slots.ForEach(slot => slot.isHome = slot == chosen);
            dialog.OrNull()?.Close();
            if (!IsDestroyed)
                UpdateView();
        });
}
