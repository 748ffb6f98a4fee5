/*
 * Puts the questions and notices between choosing a stage and racing on it. InstantiateEntryDialog
 * goes through the obstacles in order (no map, no plays left, too little to pay with, a closed
 * map) and then asks; on_answered hears true after a yes that has passed a second check of map and
 * buffs. InstantiateRegulationDialog shows the rules and fetches them first when they are missing.
 * Both read the map and stage chosen in the manager, so the choice has to stand before they are
 * called.
 */
using Tavrin.Protocol.Commands;
using static Tavrin.Client.Menu.MenuRaceSelectAutoPlay;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

// Questions and notices before a race.
public sealed partial class MenuWorldManager
{
    /// <summary>Asks whether to enter the chosen stage, when that is possible at all.</summary>
    /// <param name="on_answered">Not called when the map has closed: the player is led away.</param>
    public SelectDialog? InstantiateEntryDialog(bool flag_retry, AutoModeType auto_mode, Action<bool> on_answered)
    {
        if (SelectMapData is not { } map)
        {
            // The answer comes before the method returns, so the caller can't count on having the
            // dialog by then.
            on_answered(false);
            return null;
        }
        // GetPlayCount gives 1 where no daily limit holds, so this stops limited maps alone: 0
        // left of 3 is refused, a maximum of 0 passes.
        if (GetPlayCount(map) < 1)
            return Refuse("TEXT_ID_WORLD_ERROR_PLAYABLE_COUNT");
        int item = GetConsumeItemId(map);
        bool is_stamina = MenuUtility.IsStamina(item);
        int cost = CalcConsumeCost(item, GetSelectStageConsumeCost(), GetActiveBuffList(true));
        if (MenuUtility.GetConsumeItemCount(item) < cost)
        {
            if (!is_stamina)
                return Refuse(TextTable.GetText("TEXT_ID_WORLD_ERROR_COST", MenuUtility.GetTextLack(item, cost)));
            // Null is returned though the answer is still to come: it follows as a no when the
            // stamina dialog is done.
            OpenHeaderStaminaDialog(cost, () => on_answered(false));
            return null;
        }
        if (!CheckActiveEvent())
            return null;
        ForgetEndedBuffs(); // the screen below has shown it, and the question names the cost
        // The map's type goes before a forced cost. A first entry to a continuous map paid in
        // stamina gives TEXT_ID_CONFIRM_ENTRY_CONTINUOUS_LIMITED_STAMINA, a retry elsewhere with
        // forced cost and another item TEXT_ID_CONFIRM_RETRY_ENTRY_GACHINKO_LIMITED_COST.
        string kind =
            map.worldType == WORLD_TYPE_CONTINUOUS_LIMITED ? "CONTINUOUS_LIMITED_"
            : map.costForceUse > 0 ? "GACHINKO_LIMITED_"
            : "";
        string question = TextTable.GetText(
            $"TEXT_ID_CONFIRM_{(flag_retry ? "RETRY_" : "")}ENTRY_{kind}{(is_stamina ? "STAMINA" : "COST")}",
            MenuUtility.GetItemName(item)
        );
        List<string> notes = [];
        if (flag_retry && !IsContinuousLimited && SelectStageData is { } stage) // after a win the next level stands there
            notes.Add($"{MenuUtility.GetWorldMapStageNameText(stage.raceWorldStageId)}, {GetLevelText(map, SelectStageLevel)}");
        if (auto_mode != AutoModeType.None)
            notes.Add(TextTable.GetText("TEXT_ID_AUTOPLAY_CONFIRM_ENTRY"));
        if (HasTakenBattery && (flag_retry || auto_mode != AutoModeType.None))
            notes.Add(TextTable.GetText(flag_retry ? "TEXT_ID_UI_WORLD_WITHOUT_BATTERY" : "TEXT_ID_UI_WORLD_BATTERY_FOR_FIRST"));
        string rest = string.Join('\n', notes);
        if (rest.Length > 0)
            question += "\n" + rest;
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
            question,
            yes =>
            {
                // The question may have stood open for long, so map and buffs are checked again. A
                // map closed by now gives no answer; an ended buff makes the price shown stale, so
                // everything is reloaded and the answer is no.
                if (!yes)
                    on_answered(false);
                else if (!CheckActiveEvent())
                    return;
                else if (!CheckBuffClosedTimestamp())
                    InstantiateClosedBuffDialog(() => on_answered(false));
                else
                {
                    SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Entry_Decide);
                    on_answered(true);
                }
            },
            flag_main_se: false
        );
        if (flag_retry)
            dialog.OrNull()?.LeadOn(); // the stage's window is below
        // The amount before buffs goes in, with a function that works out the price from the buffs
        // active when it is called. Free entries and forced costs skip this.
        if (map.costForceUse == 0 && GetSelectStageConsumeCost() is > 0 and var amount)
            dialog
                .OrNull()
                ?.GetComponentInChildren<QuestionLayout>()
                ?.ShowCost(item, amount, () => CalcConsumeCost(item, amount, GetActiveBuffList(is_stamina)), rest);
        if (is_stamina && map.costForceUse == 0)
            dialog.OrNull()?.TakeReturn(); // stamina comes back by itself, and the key before this question has named the cost
        return dialog;

        SelectDialog? Refuse(string text) => MenuUtility.InstantiateMessageBoxOk(text, () => on_answered(false), flag_error_se: true);
    }

    /// <summary>The rules of the chosen stage, in the same window as those of other races.</summary>
    public void InstantiateRegulationDialog()
    {
        (List<int>? categories, string? race) =
            SelectStageData is { } stage ? (stage.regulationCategoryList, stage.raceUniqueId)
            : SelectContinuousStageData is { } part ? (GetLastContinuousStageData()?.regulationCategoryList, part.raceUniqueId)
            : default;
        // In a series the categories come from its last stage, but the race from the chosen part.
        // Without categories, race or map nothing opens.
        if (categories is not { Count: > 0 } || string.IsNullOrEmpty(race) || SelectMapData is not { } map)
            return;
        // If one of the two lists is missing both are fetched, and a failed request opens no
        // window.
        if (SelectStagePartsRegulationList is not null && SelectStageEffectRegulationList is not null)
            Show();
        else
            RequestRegulationList(race, is_known =>
            {
                if (is_known)
                    Show();
            });

        void Show()
        {
            long opened = GetUnixtimeOpened(map);
            long closed = GetUnixtimeClosed(map);
            MenuRaceSelectManager.InstatiateRaceInfoDialog(
                IsContinuousLimited ? MenuRaceSelectManager.RaceType.WorldContinuousLimited : MenuRaceSelectManager.RaceType.World,
                CreateRaceInfo(),
                new ApiTavrinResponseRaceDetailInfo
                {
                    partsRegulationList = SelectStagePartsRegulationList ?? [],
                    effectRegulationList = SelectStageEffectRegulationList ?? [],
                },
                season_info: null,
                opened > 0 && closed > 0 ? MenuUtility.GetTextPeriod(opened, closed) : ""
            );
        }
    }

    /// <summary>Costs and rewards have changed: everything is fetched anew.</summary>
    public SelectDialog? InstantiateClosedBuffDialog(Action? on_finished) =>
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_WORLD_ATTENTION_CLOSED_BUFF", () =>
            RefleshSelectInfo(_ => on_finished?.Invoke(), 0, 0, SelectStageLevel)
        );

    /// <summary>
    /// The number is the whole price, not what is missing. Without the header a plain notice tells
    /// the lack instead.
    /// </summary>
    public static void OpenHeaderStaminaDialog(int needed, Action? on_finished)
    {
        if (SceneStock.GetSceneObject(SceneID.HeaderHUDRacerInfo)?.FindFacade<HeaderHUDRacerInfoScene>() is { } header)
            header.OnStaminaPressed(on_finished, is_before_race_entry: true, needed);
        else
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText("TEXT_ID_WORLD_ERROR_COST", MenuUtility.GetTextLack(MenuUtility.ItemIdStamina, needed)),
                on_finished,
                flag_error_se: true
            );
    }
}
