using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>
/// "mission/achievementNoticeList". Sent by the resident mission monitor when a successful response's header carries the
/// mission-notice flag; the response is parsed into the monitor's own record.
/// </summary>
public class ApiTavrinResponseMissionAchievementNoticeList : ApiTavrinResponse
{
    public List<MissionToast> missionToastList = []; // mission achievements to announce
}

/// <summary>"mission/allClearMission"</summary>
public class ApiTavrinRequestMissionAllClearMission : ApiTavrinRequest
{
    public int campaignId; // the mission campaign
}

/// <summary>"mission/allClearMission"</summary>
public class ApiTavrinResponseMissionAllClearMission : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // rewards received
    public List<int> receivedMissionIds = []; // missions whose rewards were received
}

/// <summary>"mission/campaignList"</summary>
public class ApiTavrinRequestMissionCampaignList : ApiTavrinRequest;

/// <summary>"mission/campaignList"</summary>
public class ApiTavrinResponseMissionCampaignList : ApiTavrinResponse
{
    public List<MissionCampaign> campaignList = []; // the mission campaigns
}

/// <summary>"mission/clearMission"</summary>
public class ApiTavrinRequestMissionClearMission : ApiTavrinRequest
{
    public int campaignId; // the mission campaign
    public int missionId; // the mission whose reward is taken
}

/// <summary>"mission/clearMission"</summary>
public class ApiTavrinResponseMissionClearMission : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // rewards received
}

/// <summary>"mission/countUp/checkHintsTipsRaceOfficial"</summary>
public class ApiTavrinRequestMissionCountUpCheckHintsTipsRaceOfficial : ApiTavrinRequest;

/// <summary>"mission/countUp/checkHintsTipsRaceOfficial"</summary>
public class ApiTavrinResponseMissionCountUpCheckHintsTipsRaceOfficial : ApiTavrinResponse;

/// <summary>"mission/countUp/checkShop"</summary>
public class ApiTavrinRequestMissionCountUpCheckShop : ApiTavrinRequest;

/// <summary>"mission/countUp/checkShop"</summary>
public class ApiTavrinResponseMissionCountUpCheckShop : ApiTavrinResponse;

/// <summary>"mission/missionList"</summary>
public class ApiTavrinRequestMissionMissionList : ApiTavrinRequest
{
    public int campaignId; // the mission campaign
}

/// <summary>"mission/missionList"</summary>
public class ApiTavrinResponseMissionMissionList : ApiTavrinResponse
{
    public List<MissionList> missionList = []; // the campaign's missions
}
