namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    /// <summary>Can the player pay? If not, a box says so; its end is reported, not waited for.</summary>
    public static bool CheckMoneyItemCount(int item_id, int count, string error_title_text_id, Action? on_error_dialog_finished = null)
    {
        if (GetConsumeItemCount(item_id) >= count)
            return true;
        string message = item_id is Definitions.Item.MONEY_STAR_COIN or Definitions.Item.MONEY_FREE_STAR_COIN
            ? "TEXT_ID_NOT_ENOUGH_STARCOIN"
            : "TEXT_ID_NOT_ENOUGH_CONSUME";
        InstantiateMessageBoxOk(
            TextTable.GetText(message, GetTextLack(item_id, count)) + SourceOf(item_id),
            on_error_dialog_finished,
            error_title_text_id,
            flag_error_se: true
        );
        return false;
    }

    /// <summary>Who can't pay sees it on the question's main key; a touch still says what is missing.</summary>
    public static void ShowPayable(Ui.SelectDialog dialog, int item_id, int price) =>
        MenuTutorialManager.LookOff(dialog.ButtonLayout?.GetMainButtonObject(), GetConsumeItemCount(item_id) < price);

    /// <summary>"Coins (80 missing)", for texts that say what there isn't enough of.</summary>
    public static string GetTextLack(int item_id, int needed)
    {
        int missing = needed - GetConsumeItemCount(item_id);
        string name = GetItemName(item_id) ?? "";
        return missing < 1 ? name : TextTable.GetText("TEXT_ID_UI_MISSING", name, missing.ToCommaString());
    }

    /// <summary>What brings more of it, as a second line; nothing where everybody knows.</summary>
    private static string SourceOf(int item_id)
    {
        string id = "TEXT_ID_UI_MORE_OF_" + item_id,
            text = TextTable.GetText(id);
        return text == id ? "" : "\n" + text;
    }

    public static void InstantiateConfirmFavoriteCourse(string unique_id, Action<bool>? on_finished) =>
        InstantiateMessageBoxYesNo(
            "TEXT_ID_CONFIRM_FAVORITE_COURSE",
            yes =>
            {
                if (yes && SceneStock.GetActiveSceneObject() is { } scene)
                    RequestCourseFavoriteSave(scene, unique_id, on_finished);
                else
                    on_finished?.Invoke(false);
            },
            "TEXT_ID_FAVORITE_COURSE",
            flag_main_se: false
        );

    /// <summary>Back to the title, if the player really wants to.</summary>
    public static Ui.SelectDialog? InstantiateConfirmBackTitle(Action<bool>? on_finished = null) =>
        InstantiateMessageBoxYesNo(
            "TEXT_ID_OPTION_CONFIRM_TITLE",
            yes =>
            {
                bool goes = yes && SceneStock.GetActiveSceneObject() is not null;
                if (goes)
                {
                    SceneStock.GetActiveSceneObject()!.FadeScene(SceneID.Title);
                    SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
                }
                on_finished?.Invoke(goes);
            },
            "TEXT_ID_OPTION_TOP_TITLE",
            flag_main_se: false
        );
}
