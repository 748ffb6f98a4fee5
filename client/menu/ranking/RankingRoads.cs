using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

// The ways from a race into screens of rankings and of the storage.

public sealed partial class MenuRankingResult
{
    public enum RankingType { TeamBattle, SeasonCup }
    public static SceneRequest? ChangeScene(RankingType ranking_type, MenuRaceSelectManager manager, ApiTavrinResponseSeasonResult result) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RankingResult, ranking_type, manager, result);
}

public sealed partial class MenuInventoryGarageTop
{
    public static SceneRequest? ChangeScene(MenuPitboxManager garage, MenuRaceSelectManager manager, List<Protocol.Records.PartsPresetData> wanted) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.InventoryGarageTop, garage, manager, wanted);
}
