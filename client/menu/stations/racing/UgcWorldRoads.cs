using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The rankings of an event at a station are shown by the world's screens.</summary>
internal static class UgcWorldRoads
{
    /// <summary>The player is at a station's event, though the stations' own bar has gone.</summary>
    public static bool IsRankingShown =>
        SceneStock.GetSceneObject(SceneID.WorldRanking)?.FindFacade<MenuWorldRanking>() is { StationRace: not null }
        || SceneStock.GetSceneObject(SceneID.WorldRankingResultPlate)?.FindFacade<MenuWorldRankingResultPlate>()
            is { UgcRaceInfo: not null };

    public static SceneRequest? ShowTimeAttackResult(UgcRaceInfo race, bool is_own) =>
        MenuWorldRankingResultPlate.ChangeScene(MenuWorldRankingResultPlate.ResultType.UgcTimeAttack, race, is_own);

    /// <summary>Others race on meanwhile: the ranking says how many there are now.</summary>
    public static void ShowRanking(UgcRaceInfo race)
    {
        UgcStationDataRaceSlotList races = UgcStationDataStockHolder.GetInstance().RaceSlotList;
        races.SetDirty();
        races.Synchronize(answer =>
        {
            if (answer.IsError)
                return;
            UgcRaceInfo now = UgcUtility.GetCurrentRaceInfo(UgcUtility.FindRaceInfoIndex(race.ugcId)) ?? race;
            MenuWorldRanking.ChangeScene(now, response: null, reward_list: null, held_list: null);
        });
    }

    public static void ShowRewards(string name, string period, List<RangeRewardItem>? ranking, List<SimpleItem>? held) =>
        MenuWorldRankingDialog.Instantiate(
            new MenuWorldRankingDialog.Arg("TEXT_ID_WORLD_TIME_ATTACK_REWARD_TITLE", name, period, ranking, HeigherRank: 0, held)
        );
}
