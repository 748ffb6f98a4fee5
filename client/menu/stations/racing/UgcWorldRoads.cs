using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The rankings of an event at a station are shown by the world's screens.</summary>
internal static class UgcWorldRoads
{
    public static SceneRequest? ShowTimeAttackResult(UgcRaceInfo race, bool is_own) =>
        MenuWorldRankingResultPlate.ChangeScene(MenuWorldRankingResultPlate.ResultType.UgcTimeAttack, race, is_own);

    public static SceneRequest? ShowRanking(UgcRaceInfo race) =>
        MenuWorldRanking.ChangeScene(race, response: null, reward_list: null, held_list: null);

    public static void ShowRewards(string name, string period, List<RangeRewardItem>? ranking, List<SimpleItem>? held) =>
        MenuWorldRankingDialog.Instantiate(
            new MenuWorldRankingDialog.Arg("TEXT_ID_WORLD_TIME_ATTACK_REWARD_TITLE", name, period, ranking, HeigherRank: 0, held)
        );
}
