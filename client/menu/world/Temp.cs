/*
 * Asks the active scene object to change to the world's ranking and result plate scenes, and holds
 * the board for a series of stages. The static methods hand their arguments on by position and
 * return null when there is no active scene object. The board reports back through two callbacks,
 * one for a replay and one for closing.
 */
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
namespace Tavrin.Client.Menu;
public sealed partial class MenuWorldRankingResultPlate
{
    public enum ResultType { Invalid = -1, WorldTimeAttack, UgcTimeAttack, Num }
    public static SceneRequest? ChangeScene(ResultType type, object? manager, bool flag_owner) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldRankingResultPlate, type, manager, flag_owner);
}
public sealed partial class MenuWorldRanking
{
    public enum RankingType { None, World, Class, National, UgcTimeAttack, Num }
    /// <summary>
    /// Passing the ranking type as a third argument picks the overload below, so the two don't call
    /// themselves in a circle.
    /// </summary>
    public static SceneRequest? ChangeScene(MenuWorldManager? manager, object? response) => ChangeScene(manager, response, RankingType.World);
    public static SceneRequest? ChangeScene(object? manager, object? ranking, RankingType ranking_type) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.WorldRanking, manager, ranking, ranking_type, null, null);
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
    /// WaitResult changes nothing here; only Result refreshes the view.
    /// </summary>
    public void ChangeResultType(ResultType result_type) { if (result_type == ResultType.Result) UpdateView(); }
    public void UpdateView() { }
    public void SetButtonInteractable(bool is_interactable) => Enabled = is_interactable;
    public void StartAnimation(Action? on_finished, bool flag_close) => MenuUtility.WaitCount(1, on_finished);
    /// <summary>
    /// The race number goes to the callback as it came, and without a callback the tap does
    /// nothing.
    /// </summary>
    public void OnClickedButtonReplay(int race_no) => m_on_replay?.Invoke(race_no);
    public void OnClickedButtonClose() => m_on_finished?.Invoke();

    public void Close(Action? on_finished)
    {
        // Closing is requested before the wait starts. Without a scene object that step is
        // skipped, but on_finished is still handed to WaitCount, so a caller that waits for it
        // isn't left hanging by this line.
        SceneObject.Of(GameObject)?.CloseSelfScene();
        MenuUtility.WaitCount(1, on_finished);
    }
}
