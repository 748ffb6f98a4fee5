using Tavrin.Protocol.Records;
using UserFlag = Tavrin.Protocol.Definitions.UserFlag;

namespace Tavrin.Client.Menu;

/// <summary>The mission campaigns and what has been fetched of their missions; one call to the server at a time.</summary>
public sealed class MenuMissionManager
{
    public enum MissionType
    {
        Normal,
        Event,
        NewComer,
        ComeBack,
        Num,
    }

    private const int ACHIEVED = 1;

    public sealed class MissionCampaignData
    {
        public MissionCampaign? Campaign { get; set; }

        /// <summary>Null = not fetched.</summary>
        public List<MissionList>? MissionList { get; set; }

        /// <summary>Every reward was taken.</summary>
        public bool IsDone => MissionList?.TrueForAll(static mission => mission.status == MenuMissionPlate.RECEIVED) == true;

        /// <summary>With the time of a campaign its missions end, and others begin.</summary>
        public bool HasEnded => Campaign is { endTime: > 0 } shown && TimeUtility.GetNowUnixTime() >= shown.endTime;
        public int CampaignId => Campaign?.campaignId ?? 0;
        public long AchievedLastUpdateTime => Campaign?.achievedLastUpdateTime ?? 0;

        /// <summary>One of the three steps for beginners.</summary>
        public bool IsBeginner => Campaign is { missionListType: >= FIRST_STEP and <= LAST_STEP };
    }

    /// <summary>Kinds of campaigns that are steps for beginners.</summary>
    public const int FIRST_STEP = 6,
        LAST_STEP = 8;

    public SceneObject? SceneObject { get; set; }
    public List<MissionCampaignData>? CampaignList { get; set; }
    private readonly SingleRequest m_requests = new();

    public static MenuMissionManager GetInstance() => new();

    public static bool CheckFlagMissionBeginner() => UserDataHolder.UserInfo.HasUserFlag(UserFlag.USER_MISSION_BEGINNER);

    public static bool CheckFlagMissionComeback() =>
        UserDataHolder.UserInfo.HasUserFlag(UserFlag.MISSION_COMEBACK_30)
        || UserDataHolder.UserInfo.HasUserFlag(UserFlag.MISSION_COMEBACK_60)
        || UserDataHolder.UserInfo.HasUserFlag(UserFlag.MISSION_COMEBACK_90);

    // Calls

    public void RequestCampaignList(Action<bool>? on_recieved) => m_requests.Send(SceneObject, Api.MissionCampaignList, new(), answer =>
        {
            if (answer is not null)
                CampaignList = Merge(answer.campaignList, CampaignList);
            on_recieved.SafeInvoke(answer is not null);
        });

    /// <summary>Missions that were fetched stay as long as nothing has happened in their campaign.</summary>
    internal static List<MissionCampaignData> Merge(List<MissionCampaign>? received, List<MissionCampaignData>? known) =>
        [
            .. (received ?? [])
                .OfType<MissionCampaign>()
                .Select(campaign => new MissionCampaignData
                {
                    Campaign = campaign,
                    MissionList = known
                        ?.Find(old =>
                            old.CampaignId == campaign.campaignId && old.AchievedLastUpdateTime == campaign.achievedLastUpdateTime
                        )
                        ?.MissionList,
                }),
        ];

    /// <returns>Whether the server is asked; what is known answers at once.</returns>
    public bool RequestMissionList(int campain_id, bool flag_force, Action<bool>? on_recieved)
    {
        MissionCampaignData? campaign = m_requests.IsBusy ? null : CampaignList?.Find(one => one.CampaignId == campain_id);
        if (campaign is null || !flag_force && campaign.MissionList is not null)
        {
            on_recieved.SafeInvoke(campaign is not null);
            return false;
        }
        return m_requests.Send(SceneObject, Api.MissionMissionList, new() { campaignId = campain_id }, answer =>
        {
            if (answer is not null)
                campaign.MissionList = answer.missionList;
            if (answer?.missionList is { } missions && campaign.Campaign is { } shown)
                shown.isUnReceiveMissions = missions.Exists(static mission => mission.status == ACHIEVED); // the campaigns may be older
            on_recieved.SafeInvoke(answer is not null);
        }) is not null;
    }

    /// <summary>Whoever has seen since what waits there isn't led home to it.</summary>
    public static void ForgetFirstSteps() =>
        SceneStock.GetSceneObject(SceneID.Resident).OrNull()?.FindFacade<MissionAchievementMonitor>()?.ClearBeginnerDialogToast();

    /// <summary>A reward was taken: fewer wait behind the marks of home and its key.</summary>
    public static void RefreshMarks(Action? on_known = null)
    {
        if (SceneStock.GetActiveSceneObject() is { } scene)
            Footer
                .BadgeManager.GetInstance()
                .RequestBadgeList(scene, [Protocol.Definitions.Badge.RULE_MISSION_COMPLETE_COUNT], _ =>
                {
                    Footer.GetFacade()?.UpdateView();
                    on_known?.Invoke();
                });
    }

    public void RequestClearMission(int campaign_id, int mission_id, Action<List<SimpleItem>?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.MissionClearMission, new() { campaignId = campaign_id, missionId = mission_id }, answer =>
            on_recieved.SafeInvoke(answer?.addItemList)
        );

    /// <param name="campaign_id">0 = all of them.</param>
    public void RequestAllClearMission(int campaign_id, Action<List<int>?, List<SimpleItem>?>? on_recieved) =>
        m_requests.Send(SceneObject, Api.MissionAllClearMission, new() { campaignId = campaign_id }, answer =>
            on_recieved.SafeInvoke(answer?.receivedMissionIds, answer?.addItemList)
        );

    // Visits that missions count.
    public void RequestMissionCountUpCheckShop() => m_requests.Send(SceneObject, Api.MissionCountUpCheckShop, new(), static _ => { });

    public void RequestMissionCountUpCheckHintsTipsRaceOfficial() =>
        m_requests.Send(SceneObject, Api.MissionCountUpCheckHintsTipsRaceOfficial, new(), static _ => { });

    // The list

    public int ConvertIndexToCampaignId(int index) => CampaignList?.ElementAtOrDefault(index)?.CampaignId ?? 0;

    public int ConvertCampaignIdToIndex(int campaign_id) => CampaignList?.FindIndex(campaign => campaign.CampaignId == campaign_id) ?? -1;

    /// <summary>They are fetched anew when they are needed.</summary>
    public void RemoveMission(int campaign_id)
    {
        if (CampaignList?.Find(one => one.CampaignId == campaign_id) is { } campaign)
            campaign.MissionList = null;
    }

    /// <summary>Missions whose reward was taken are done; those that count them count on.</summary>
    public void RemoveMission(int campaign_id, List<int>? remove_mission_id_list)
    {
        if (remove_mission_id_list is null || CampaignList?.Find(one => one.CampaignId == campaign_id)?.MissionList is not { } missions)
            return;
        foreach (MissionList mission in missions.Where(mission => remove_mission_id_list.Contains(mission.missionId)))
            mission.status = MenuMissionPlate.RECEIVED;
        List<MissionList> open = missions.FindAll(static mission => mission.status != MenuMissionPlate.RECEIVED);
        int left = open.Count;
        foreach (MissionList mission in open.Where(static mission => mission.isClearMissionCountUpTrigger))
        {
            left--;
            mission.count = (uint)Math.Max(0, (long)mission.clearCount - left);
            if (mission.count >= mission.clearCount)
                mission.status = ACHIEVED;
        }
    }

    /// <summary>Takes over what the server has paid: items are fetched anew, money at once, for the header shows it.</summary>
    internal static void TakeRewards(List<SimpleItem> rewards)
    {
        bool has_money = false;
        foreach (SimpleItem item in rewards.OfType<SimpleItem>())
            has_money |= MenuUtility.SetDirty(item.itemId) == Protocol.Definitions.Item.CATEGORY_MONEY;
        if (has_money)
            UserDataHolder.ItemListMoney.Synchronize();
    }
}
