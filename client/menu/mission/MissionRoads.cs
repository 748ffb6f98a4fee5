using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using UserFlag = Tavrin.Protocol.Definitions.UserFlag;

namespace Tavrin.Client.Menu;

// What the season cup needs of missions.

public sealed partial class MenuMissionManager
{
    public List<MissionCampaign>? CampaignList { get; private set; }
    public SceneObject? SceneObject { get; set; }
    public static MenuMissionManager GetInstance() => new();

    public static bool CheckFlagMissionBeginner() => UserDataHolder.UserInfo.HasUserFlag(UserFlag.USER_MISSION_BEGINNER);
    public static bool CheckFlagMissionComeback() => UserDataHolder.UserInfo.HasUserFlag(UserFlag.MISSION_COMEBACK_30) || UserDataHolder.UserInfo.HasUserFlag(UserFlag.MISSION_COMEBACK_60)
        || UserDataHolder.UserInfo.HasUserFlag(UserFlag.MISSION_COMEBACK_90);

    public void RequestCampaignList(Action<bool>? on_recieved) => SceneObject.OrNull()?.Send<ApiTavrinResponseMissionCampaignList>("mission/campaignList", new ApiTavrinRequestMissionCampaignList(), answer =>
    {
        if (answer is not null) CampaignList = answer.campaignList;
        on_recieved.SafeInvoke(answer is not null);
    });

    public int ConvertCampaignIdToIndex(int campaign_id) => CampaignList?.FindIndex(campaign => campaign.campaignId == campaign_id) ?? -1;
    public void RequestMissionCountUpCheckShop() => SceneObject.OrNull()?.Send<ApiTavrinResponseMissionCountUpCheckShop>("mission/countUp/checkShop", new ApiTavrinRequestMissionCountUpCheckShop(), null);
    public void RequestMissionCountUpCheckHintsTipsRaceOfficial() =>
        SceneObject.OrNull()?.Send<ApiTavrinResponseMissionCountUpCheckHintsTipsRaceOfficial>("mission/countUp/checkHintsTipsRaceOfficial", new ApiTavrinRequestMissionCountUpCheckHintsTipsRaceOfficial(), null);
}

public sealed partial class MenuMissionTop
{
    public static SceneRequest? OpenScene(Action<bool>? on_finished, int select_index, MenuMissionManager? manager, bool flag_beginner, bool flag_comeback, bool flag_side_select, int prev_scene_id = -1, object? prev_manager = null) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.MissionTop, on_finished, select_index, manager, flag_beginner, flag_comeback, flag_side_select, prev_scene_id, prev_manager);
}
