using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

// The ways to the results of cups and team battles.

public sealed partial class MenuUserCupResultInfo
{
    public enum ResultType { Invalid = -1, UserCup, TeamBattle, Num }
    public static SceneRequest? ChangeScene(ResultType result_type, object manager, int user_cup_id, bool flag_reward) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UserCupResultInfo, result_type, manager, user_cup_id, flag_reward);
}
