using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The little that menus remember from screen to screen.
public static partial class MenuUtility
{
    private const int NOT_READ = -1;

    public static MachineDetailInfo? CompareMachineDetail { get; set; }
    private static int s_select_machine_slot_index = NOT_READ;

    /// <summary>The machine in use, also at the next start. At home it may be a kit, behind the machines.</summary>
    public static int SelectMachineSlotIndex
    {
        get
        {
            if (
                s_select_machine_slot_index == NOT_READ
                && GetMachineCount() is > 0 and int machines
                && LocalData.GetInstance() is { } settings
            )
                s_select_machine_slot_index = settings.MachineSlot < machines ? settings.MachineSlot : 0;
            return Math.Max(0, s_select_machine_slot_index);
        }
        set
        {
            s_select_machine_slot_index = value;
            if (value < GetMachineCount() && LocalData.GetInstance() is { } settings && settings.MachineSlot != value)
                LocalData.Change(settings => settings.MachineSlot = value);
        }
    }

    /// <summary>Home may show a kit that isn't built yet: whoever needs a machine takes the one that stood there before.</summary>
    public static void TakeMachineInPlaceOfKit()
    {
        if (GetMachineCount() is > 0 and int machines && s_select_machine_slot_index >= machines)
            s_select_machine_slot_index = NOT_READ;
    }

    /// <summary>The body that the player lends to the team: -1 not asked yet, 0 none.</summary>
    public static long PartsInstanceIdRentalBody { get; set; } = -1;

    /// <summary>A new player may come.</summary>
    public static void ResetInfo()
    {
        CompareMachineDetail = null;
        SortInfoManager.ForgetGarage();
        MenuInventoryList.ForgetTwins();
        s_select_machine_slot_index = NOT_READ;
        PartsInstanceIdRentalBody = -1;
        Footer.BadgeManager.BadgeListLocal = null;
        UgcUtility.RetryUgcRaceType = MenuRaceSelectManager.RaceType.Invalid;
        MenuWorldStageInfo.ForgetLesson();
        MenuPvpRaceSelectMachineManager.ForgetChoice();
    }

    public static void SetupPartsInstanceIdRentalBody(SceneObject? scene_object, Action? on_finished)
    {
        int team = UserDataHolder.UserInfo.Body.myTeamId;
        if (team < 1)
            PartsInstanceIdRentalBody = 0;
        if (PartsInstanceIdRentalBody >= 0)
        {
            on_finished?.Invoke();
            return;
        }
        scene_object
            .OrNull()
            ?.Send(Api.TeamRentalList, new() { teamid = team }, response =>
            {
                SetupPartsInstanceIdRentalBody(response?.userRegistedBodyList);
                on_finished?.Invoke();
            }).IsRefresh = true; // only a mark would be missing
    }

    public static void SetupPartsInstanceIdRentalBody(List<UserRegistedBody>? registered_bodies)
    {
        string profile = UserDataHolder.UserInfo.Body.profileId;
        PartsInstanceIdRentalBody = registered_bodies
            ?.Find(body => body.teamMember?.userProfile?.profileId == profile)
            ?.registedBodyItem?.instanceItemId
            ?? 0;
    }
}
