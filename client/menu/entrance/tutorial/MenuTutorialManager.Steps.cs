/*
 * Finds the rows of the lesson table that are to be shown next. getActiveMasterData first follows
 * a lesson in progress by ActiveDataId; otherwise it goes through the player's open lessons by
 * ascending id and asks getStartTutorialMasterDataId whether one may begin. GetTutorialMasterList
 * then cuts out the group of rows. A start of 0 means that the lesson can't begin, null that there
 * is nothing to show. The searches don't move the active ids; that is left to the code that shows
 * the step.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>Which rows come next. What is shown at once goes up to the first button, page or end, and never across screens.</summary>
public sealed partial class MenuTutorialManager
{
    /// <summary>
    /// Null for an id without a row, which clearTutorial takes as a sign that no step is left.
    /// </summary>
    public static TutorialMaster? GetTutorialMaster(int master_id) => Rows.FirstOrDefault(row => row.id == master_id);

    public static List<TutorialMaster>? GetTutorialMasterList(int master_id)
    {
        List<TutorialMaster> group = [];
        foreach (TutorialMaster row in Rows.SkipWhile(row => row.id != master_id))
        {
            // Checked before adding, so a row of another lesson or screen stays out, while the
            // closing row below is added first. If 43 is the first row with a button, a start at
            // 41 gives 41 to 43.
            if (group is [var first, ..] && (row.tutorialId, row.startScene) != (first.tutorialId, first.startScene))
                break;
            group.Add(row);
            if (
                row.buttonId > 0
                || row.dialogType is Definitions.Tutorial.DIALOG_TYPE_WEBVIEW or Definitions.Tutorial.DIALOG_TYPE_FORCE_FINISH
            )
                break;
        }
        return group.Count > 0 ? group : null;
    }

    public static List<TutorialMaster>? GetActiveMasterData(string scene_name) =>
        GetInstance().getActiveMasterData(scene_name, 0, ignore_tutorial_id_list: null);

    /// <summary>Where a beginner goes next.</summary>
    public static TutorialMaster? GetNextStartScene() =>
        CheckBeginner() && GetActiveTutorialId() < 1
            ? GetInstance().getActiveMasterData(scene_name: null, 0, ignore_tutorial_id_list: null)?[0]
            : null;

    /// <summary>What the home screen reminds a beginner of.</summary>
    public static string GetReminderTextId()
    {
        if (!CheckBeginner())
            return "";
        int id = GetActiveTutorialId();
        // An empty name leaves the screen out of the search. If no lesson may start, for instance
        // because the level is too low, the id stays 0 and ends up in the text id.
        if (id < 1)
            id = GetInstance().getActiveMasterData(scene_name: "", 0, ignore_tutorial_id_list: null)?[0].tutorialId ?? id;
        return "TEXT_ID_TUTORIAL_" + id;
    }

    private List<TutorialMaster>? getActiveMasterData(string? scene_name, int search_start_tutorial_id, List<int>? ignore_tutorial_id_list)
    {
        // A lesson in progress keeps others from starting, even on a screen that isn't its own.
        // The search below is reached only if none is active or ActiveDataId has no row.
        if (ActiveTutorialId > 0 && GetTutorialMasterList(ActiveDataId) is { } next)
            return !string.IsNullOrEmpty(scene_name) && next[0].startScene == scene_name ? next : null; // it waits for its screen
        if (Player is not { notClearTutorialIdList: { Count: > 0 } open } player)
            return null;
        // Sorts the player's own list in place, so that lower ids are tried first.
        open.Sort();
        foreach (int id in open)
        {
            int start = getStartTutorialMasterDataId(id, player.level, search_start_tutorial_id, scene_name, ignore_tutorial_id_list);
            if (start != 0)
                return GetTutorialMasterList(start);
            // With 3, 5 and 8 open and a search from 5, a beginner passes over 3, but if 5 can't
            // start, 8 isn't tried. Other players get to 8.
            if (CheckBeginner() && id >= search_start_tutorial_id)
                return null; // one after the other, but for a lesson that a screen asks for
        }
        return null;
    }

    private static int getStartTutorialMasterDataId(
        int tutorial_id,
        int level,
        int search_start_tutorial_id,
        string? scene_name,
        List<int>? ignore_tutorial_id_list
    )
    {
        if (tutorial_id < search_start_tutorial_id || ignore_tutorial_id_list?.Contains(tutorial_id) == true)
            return 0;
        if (Rows.FirstOrDefault(row => row.tutorialId == tutorial_id) is not { } first || level < first.startLevel)
            return 0;
        // Without a screen only the level and the two id filters count; IsDue isn't asked.
        if (string.IsNullOrEmpty(scene_name))
            return first.id;
        return first.startScene == scene_name && IsDue(tutorial_id) ? first.id : 0;
    }

    /// <summary>
    /// Conditions beyond level and screen. The side story is never due, so a search by screen name
    /// doesn't start it.
    /// </summary>
    private static bool IsDue(int tutorial_id) =>
        tutorial_id switch
        {
            Definitions.Tutorial.BEGINNER_MISSION => UserDataHolder.UserInfo.HasUserFlag(FLAG_MISSION_BEGINNER),
            Definitions.Tutorial.SIDE_STORY_TUTORIAL_ID => false,
            Definitions.Tutorial.BEST_SEASON_RANK_FIRST_WIN => UserDataHolder.ItemListKeyItem.GetItemData(
                Definitions.Tutorial.TUTORIAL_BEST_SEASON_RANK_REWARD_ITEM_ID
            )
                is not null,
            _ => true,
        };

    private const int FLAG_MISSION_BEGINNER = 10;
}
