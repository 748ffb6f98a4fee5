using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

// The ways from a race into screens of rankings.

public sealed partial class MenuRankingResult
{
    public enum RankingType { TeamBattle, SeasonCup }
    /// <param name="rank">0 = the screen asks for the period's result.</param>
    public static SceneRequest? ChangeScene(RankingType ranking_type, int higher_rank, object manager, bool flag_simple, int rank, int point) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RankingResult, ranking_type, higher_rank, manager, flag_simple, rank, point);
    public static SceneRequest? ChangeScene(RankingType ranking_type, MenuRaceSelectManager manager, ApiTavrinResponseSeasonResult result) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RankingResult, ranking_type, manager, result);
}
