using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What the screens of lent bodies hand on: the bodies of the team mates, the player's own, and the way back to where it
/// began.</summary>
public sealed class MenuTeamRentalBodyManager(MenuTeamManager teammanager)
{
    public enum BackMode
    {
        None,
        MenuTuneUpSettingList,
        MenuInventoryList,
    }

    /// <summary>The item list as it was left.</summary>
    public sealed class BackMenuInventoryListParam
    {
        public MenuInventoryList.ListType listType;
        public MenuInventoryList.TabType tabType;
        public int selectCategoryType;
        public long selectDetailId;
        public object? prevManager;
        public MenuUtility.ItemInfo? selectItemInfo;
    }

    private List<UserRegistedBody>? m_registed_body_list;

    public MenuTeamManager menuTeamManager { get; } = teammanager;

    /// <summary>The body that the player lends, or is about to.</summary>
    public Item? selfBodyItem { get; set; }
    public BackMode backMode { get; private set; }
    public BackMenuInventoryListParam? backMenuInventoryListParam { get; private set; }
    public MenuPitboxManager? backPitboxManager { get; set; }

    /// <summary>The team's screen from which the player looked at the bodies, and where he left their list (1 = top).</summary>
    public SceneID BackScene { get; init; } = SceneID.TeamTop;
    public float ListPlace { get; set; } = 1;
    private (bool IsKept, Item? Body) m_choice;

    /// <summary>Over the way to the wrapped parts.</summary>
    public void KeepChoice(Item? body)
    {
        m_choice = (true, body);
        if (backMenuInventoryListParam is { } list)
            list.selectItemInfo = GetItemToItemInfo(body, flag_check: true);
    }

    public Item? TakeChoice()
    {
        Item? body = m_choice.IsKept ? m_choice.Body : selfBodyItem;
        m_choice = default;
        return body;
    }

    public List<UserRegistedBody>? GetTeamRegistedBodyList() => m_registed_body_list;

    /// <summary>The own body is no row of the list: it stands in its own place. Null when the call has failed.</summary>
    public void RequestTeamRegistedBody(SceneObject scene, Action<List<UserRegistedBody>?> on_recieved) =>
        scene.Send(Api.TeamRentalList, new() { teamid = menuTeamManager.TeamInfo?.userTeamId ?? 0 }, answer =>
        {
            m_registed_body_list = answer?.userRegistedBodyList;
            if (m_registed_body_list is { } list)
            {
                MenuUtility.SetupPartsInstanceIdRentalBody(list);
                UserRegistedBody? own = list.Find(static body =>
                    body.teamMember?.userProfile?.profileId == UserDataHolder.UserInfo.Body.profileId
                );
                selfBodyItem = own?.registedBodyItem;
                if (own is not null)
                    list.Remove(own);
            }
            on_recieved.SafeInvoke(m_registed_body_list);
        });

    public void SetBackTuneUpSettingList(MenuPitboxManager? pitbox_manager) =>
        (backMode, backPitboxManager) = (BackMode.MenuTuneUpSettingList, pitbox_manager);

    public void SetBackInventoryList(MenuPitboxManager? pitbox_manager, BackMenuInventoryListParam param) =>
        (backMode, backPitboxManager, backMenuInventoryListParam) = (BackMode.MenuInventoryList, pitbox_manager, param);

    public void SetSelfBodyItemFromItemInfo(MenuUtility.ItemInfo? info)
    {
        if (info is not null)
            selfBodyItem = UserDataHolder.ItemListParts.GetItemDataByInstanceID(info.InstanceId);
    }

    public static MenuUtility.ItemInfo? GetItemToItemInfo(Item? item, bool flag_check) =>
        item is null ? null : new MenuUtility.ItemInfo(item.instanceItemId, item.itemId, item.rarity, pit: -1, awaked_rank: 0, flag_check);

    /// <summary>For the status panel, which would look among the player's own parts.</summary>
    public static List<CustomizeInstance>? GetCustomizeInstanceList(Item? item) =>
        item is null
            ? null
            :
            [
                new CustomizeInstance
                {
                    instanceId = item.instanceItemId,
                    slotMax = item.rarity,
                    customizeSlotList = item.customizeList,
                },
            ];

    public static int GetStyleLevelOverLimit(Item? item) => item?.styleLevelOverLimitCount ?? 0;

    public Item? GetMachinePartsFromItem(long instance_id) =>
        m_registed_body_list?.Find(body => body.registedBodyItem?.instanceItemId == instance_id)?.registedBodyItem;

    public MenuTeamManager.Position GetTeamMemberPosition(string profile_id) =>
        (MenuTeamManager.Position)(
            m_registed_body_list?.Find(body => body.teamMember?.userProfile?.profileId == profile_id)?.teamMember?.position ?? 0
        );
}
