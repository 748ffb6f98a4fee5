/*
 * Leads from a race into the world's map, stage and ranking screens, and holds the challenge
 * window and the board for a series of stages. The static methods go through the active scene
 * object and return null when there is none. The window wraps a message box that must be made
 * first, after which lines can be added to it.
 */
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Master;
using static Tavrin.Client.Menu.MenuRaceSelectAutoPlay;

namespace Tavrin.Client.Menu;

// The ways from a race into the world's screens.

public sealed partial class MenuWorldSelectMap
{
    /// <summary>
    /// The three selections are all ints and go on by position, so a swapped pair would still
    /// compile. Without a manager, null takes the place of the previous scene's info.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuWorldManager? manager, int select_world_type, FinishType autoplay_finish_type, int select_map_id = 0, int select_stage_id = 0, int select_level = 0) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldSelectMap, manager, null, select_world_type, autoplay_finish_type, select_map_id, select_stage_id, select_level, manager?.SelectPrevSceneInfo);
}

public sealed partial class MenuWorldSelectStage
{
    /// <summary>
    /// Unlike the map's method this one needs a manager, since it reads SelectPrevSceneInfo from it
    /// directly. That read happens only when there is an active scene object, because ?. skips the
    /// arguments as well.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuWorldManager manager, FinishType autoplay_finish_type, int select_map_id = 0, int select_stage_id = 0, int select_level = 0) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldSelectStage, manager, select_map_id, select_stage_id, select_level, null, autoplay_finish_type, manager.SelectPrevSceneInfo);
}

public sealed partial class MenuWorldRanking
{
    public enum RankingType { TimeAttack, WorldEvent, Class, National }
    public static SceneRequest? ChangeScene(object? manager, object? ranking, RankingType ranking_type) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldRanking, manager, ranking, ranking_type);
}

/// <summary>A window of the world map: a challenge that was met, and what it pays.</summary>
public sealed class MenuWorldDialog(SelectDialog dialog)
{
    public sealed class Arg(string title, string map_name, string button_text)
    {
        public string Title { get; } = title;
        public string MapName { get; } = map_name;
        public string ButtonText { get; } = button_text;
        public EventList OnClosed { get; } = new();
    }

    /// <summary>
    /// The window gets the Invoke of OnClosed as its button callback, so listeners belong on the
    /// Arg. The result is null when no message box was made, and callers must check for that.
    /// </summary>
    public static MenuWorldDialog? Instantiate(Arg arg) =>
        MenuUtility.InstantiateMessageBox(arg.Title, arg.MapName, true, arg.ButtonText, arg.OnClosed.Invoke, "", null) is { } made ? new MenuWorldDialog(made) : null;

    /// <summary>
    /// Adds one line for each level passed on the way from old_level to new_level, in the order of
    /// the list. The old level is left out and the new one counts: from 2 to 4 the rows of levels 3
    /// and 4 are shown. A null list or an unchanged level adds nothing.
    /// </summary>
    public void AddPartsChallenge(List<RaceWorldStageChallengeMaster>? challenges, int old_level, int new_level)
    {
        foreach (RaceWorldStageChallengeMaster met in (challenges ?? []).Where(row => row.level > old_level && row.level <= new_level))
            dialog.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(TextTable.GetText("TEXT_ID_LEVEL") + met.level));
    }

    /// <summary>
    /// Lets code press the main button; when OrNull gives null, the call does nothing.
    /// </summary>
    public void OnClickedButtonMain() => dialog.OrNull()?.OnClickedButtonMain();
}

/// <summary>The board of a series of stages.</summary>
public sealed partial class MenuWorldContinuousLimitedResult : Component
{
    public enum ResultType { WaitResult, Result }

    private Action<int>? m_on_replay;
    private Action? m_on_finished;

    public int TotalTime { get; private set; }
    public static MenuWorldContinuousLimitedResult? GetFacade() => SceneStock.GetSceneObject(SceneID.WorldContinuousLimitedResult)?.FindFacade<MenuWorldContinuousLimitedResult>();
    public static SceneRequest? OpenScene(MenuWorldManager? manager, ResultType result_type, Action<int> on_replay, Action on_finished) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WorldContinuousLimitedResult, manager, result_type, on_replay, on_finished);

    /// <summary>
    /// Only Result refreshes the view, so switching to WaitResult leaves it as it is.
    /// </summary>
    public void ChangeResultType(ResultType result_type) { if (result_type == ResultType.Result) UpdateView(); }
    public void UpdateView() { }
    public void SetButtonInteractable(bool is_interactable) => Enabled = is_interactable;
    public void StartAnimation(Action? on_finished, bool flag_close) => MenuUtility.WaitCount(1, on_finished);
    public void OnClickedButtonReplay(int race_no) => m_on_replay?.Invoke(race_no);
    public void OnClickedButtonClose() => m_on_finished?.Invoke();

    public void Close(Action? on_finished)
    {
        // The scene is found through this component's own GameObject, so the call closes the
        // board's scene and not whichever is active.
        SceneObject.Of(GameObject)?.CloseSelfScene();
        MenuUtility.WaitCount(1, on_finished);
    }
}
