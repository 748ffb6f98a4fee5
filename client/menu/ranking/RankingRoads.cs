using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

// The ways from a race into screens of rankings.

public sealed partial class MenuRankingResult
{
    public enum RankingType { TeamBattle, SeasonCup }
    public static SceneRequest? ChangeScene(RankingType ranking_type, MenuRaceSelectManager manager, ApiTavrinResponseSeasonResult result) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RankingResult, ranking_type, manager, result);
}
