/*
 * Builds two reward lists for a season, one by grade and one by points, and the plate that shows a
 * grade in the first. Both entry methods send a request through the scene, open the shared
 * MenuRaceSelectDialog in the callback by way of Open, and then add one part after another to it.
 * Nothing is kept between calls, so each opening asks the server again. Without a live scene, an
 * answer or a dialog, the method ends with nothing shown.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What a season gives: for grades, and for speed points.</summary>
public static class MenuPvpRewardDialogs
{
    /// <param name="own_grade">The list begins there.</param>
    /// <param name="is_over">Nothing can be reached any more.</param>
    public static void OpenGradeRewardDialog(SceneObject? scene, int season_id, int own_grade, bool is_over)
    {
        // The season is sent with the request, while own_grade and is_over stay here and take
        // effect in the callback, on the data that has come back.
        if (scene.IsAlive())
            scene.Send(Api.PvpGradeReward, new() { pvpSeasonId = season_id }, answer =>
            {
                // The row to start from is the index of own_grade in the answer: with grades 5, 4,
                // 3 and an own grade of 4 it is 1. FindIndex gives -1 when no entry has that
                // grade, and this goes to the dialog unchanged. The null test has to come first,
                // since the arguments of Open read the answer.
                if (
                    answer is null
                    || Open(
                        answer.name,
                        answer.firstAt,
                        answer.lastAt,
                        "TEXT_ID_GRADE_REWARD",
                        is_over ? "TEXT_ID_UI_PVP_SEASON_END" : "TEXT_ID_MILE_REWARD_DESCRIPTION",
                        answer.gradeRewardList.FindIndex(grade => grade.grade == own_grade)
                    )
                        is not { } dialog
                )
                    return;
                // Plates go in by the order of the answer, which keeps the row found above
                // pointing at the player's own grade.
                foreach (GradeReward grade in answer.gradeRewardList)
                    dialog.AddPartsObj(MenuPvpGradeRewardPlate.Instantiate(grade)?.GameObject);
            });
    }

    /// <param name="remain">Points to the next reward; 0 when all have been reached.</param>
    /// <param name="is_over">Nothing can be reached any more.</param>
    public static void OpenBpRewardDialog(SceneObject? scene, int remain, int season_id, bool is_over)
    {
        if (scene.IsAlive())
            scene.Send(Api.PvpGekisouReward, new() { pvpSeasonId = season_id }, answer =>
            {
                // Having reached everything wins over the season's end: remain 0 with is_over true
                // still gives the RESULT text. MISSED needs both an ended season and at least one
                // point to go. The text is made before the answer is tested, as it rests on the
                // parameters alone.
                string info = TextTable.GetText(
                    remain < 1 ? "TEXT_ID_GEKISOU_REWARD_ITEM_RESULT"
                        : is_over ? "TEXT_ID_GEKISOU_REWARD_ITEM_MISSED"
                        : "TEXT_ID_GEKISOU_REWARD_ITEM",
                    remain
                );
                // SelectMany counts steps, not icons, so with reachedCount 2 the icons of steps 0
                // and 1 are checked, however many a step yields. Chunk then cuts the flat row into
                // plates of five: 12 icons make plates of 5, 5 and 2.
                if (answer is null || Open(answer.name, answer.firstAt, answer.lastAt, "TEXT_ID_GEKISOU_REWARD", info) is not { } dialog)
                    return;
                // One icon a step, in the order in which they are reached.
                foreach (
                    TypePlate.IconInfo[] line in answer
                        .rewardList.SelectMany(
                            (step, at) =>
                                MenuUtility.GetItemIconInfoList([step]).Select(icon => icon with { flag_check = at < answer.reachedCount })
                        )
                        .Chunk(5)
                )
                    dialog.AddPartsObj(TypePlate.Instantiate(new TypePlate.Arg { InfoList = [.. line] })?.GameObject);
            });
    }

    /// <summary>
    /// Season and title come in as text keys and are looked up here, whereas info is passed on as
    /// it was given. A first_row of 0 starts at the top, which the point rewards rely on.
    /// </summary>
    private static MenuRaceSelectDialog? Open(string season, long first_at, long last_at, string title, string info, int first_row = 0) =>
        MenuRaceSelectDialog.Instantiate(
            new MenuRaceSelectDialog.Arg(
                TextTable.GetText(season),
                $"{TextTable.GetText("TEXT_ID_PVP_HOLDING_PERIOD")}: {MenuUtility.GetTextPeriod(first_at, last_at)}",
                TextTable.GetText(title),
                info
            )
            {
                FirstRow = first_row,
            }
        );
}

/// <summary>A grade and what reaching it gives.</summary>
public sealed class MenuPvpGradeRewardPlate : Component
{
    [SceneData]
    private MenuPvpEmblemParent m_emblem_parent = null!;

    [SceneData]
    private Label m_text_mile = null!;

    [SceneData]
    private Label m_text_reward = null!;

    [SceneData]
    private IconParts m_icon = null!;

    /// <summary>
    /// Makes the plate and fills it in one go, so a caller gets it ready to be added. The result is
    /// null when the widget could not be made.
    /// </summary>
    public static MenuPvpGradeRewardPlate? Instantiate(GradeReward grade)
    {
        MenuPvpGradeRewardPlate? made = Widget.Make<MenuPvpGradeRewardPlate>("Menu/Pvp/MenuPvpGradeRewardPlate");
        made?.Show(grade);
        return made;
    }

    /// <summary>
    /// The text names all rewards of the grade, but the icon has room for the first one; the others
    /// are reached by a press on it.
    /// </summary>
    private void Show(GradeReward grade)
    {
        SimpleItem? first = grade.rewardList.FirstOrDefault();
        m_emblem_parent.SetEmblemAndLevel(grade.emblemId, grade.emblemLevel);
        m_text_mile.Text = MenuPvpHeader.GradeName(grade.emblemName, grade.emblemLevel);
        m_text_reward.Text = string.Join(", ", grade.rewardList.Select(static item => MenuUtility.GetItemName(item.itemId)));
        // A grade without rewards hides the icon and stops here, leaving its reward text empty,
        // because the join of no names is an empty string.
        m_icon.GameObject.SetActive(first is not null);
        if (first is null)
            return;
        MenuUtility.SetupIcon(
            m_icon,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            first.itemId,
            first.rarity,
            pit: -1,
            MenuUtility.CountText(first.quantity)
        );
        // With a single item the icon already tells everything, so the button is switched on from
        // two items up. The listener gets its own copy of the list when pressed.
        if (grade.rewardList.Count <= 1 || m_icon.GetComponent<ButtonEx>() is not { } button)
            return;
        button.Enabled = true;
        button.Clicked.SetListener(() =>
            MenuUtility.InstantiateConfirmItemList(
                "TEXT_ID_REWARD_DETAIL",
                [.. grade.rewardList],
                "TEXT_ID_OK",
                on_main: null,
                text_close: "",
                on_close: null
            )
        );
    }
}
