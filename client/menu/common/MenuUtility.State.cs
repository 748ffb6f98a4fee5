using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The little that menus remember from screen to screen.
public static partial class MenuUtility
{
    public static MachineDetailInfo? CompareMachineDetail { get; set; }
    public static int SelectMachineSlotIndex { get; set; }

    /// <summary>The body that the player lends to the team: -1 not asked yet, 0 none.</summary>
    public static long PartsInstanceIdRentalBody { get; set; } = -1;

    /// <summary>A new player may come.</summary>
    public static void ResetInfo()
    {
        CompareMachineDetail = null;
        SortInfoManager.ForgetGarage();
        SelectMachineSlotIndex = 0;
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
            });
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
