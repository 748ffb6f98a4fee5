using Tavrin.Client.Menu;
using Tavrin.Client.Shell;
using RaceType = Tavrin.Client.Menu.MenuRaceSelectManager.RaceType;

namespace Tavrin.Game.Driving;

/// <summary>Roads of the race hub in the development launcher; log in first.</summary>
static class RoadMenu
{
    public static void AddGroup()
    {
        if (DebugLauncher.AddGroup("Race hub") is not { } roads) return;
        foreach ((string name, RaceType type) in new[] { ("Season cup", RaceType.SeasonCup), ("Match of friends", RaceType.FriendMatch) })
            roads.AddItem(name, () =>
            {
                MenuRaceSelectManageScene.ChangeScene(null, type);
                return true;
            });
    }
}
