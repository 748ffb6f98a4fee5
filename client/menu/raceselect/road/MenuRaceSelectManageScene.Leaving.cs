using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// A road ends on the screen where it began.
public sealed partial class MenuRaceSelectManageScene
{
    /// <param name="flag_pitbox">Home, wherever the road began: something went wrong.</param>
    internal void changeSceneBack(bool flag_pitbox)
    {
        if (flag_pitbox || m_manager.FlagBoot || !executeCheckRaceInfo() && !m_manager.Kind.ReturnToStart(this))
            PitBoxScene.ChangeScene(flag_force_request_banner_list: m_manager.FlagBoot);
    }

    /// <summary>Without a season there is nothing to go back to.</summary>
    private bool executeCheckRaceInfo()
    {
        if (m_manager.SelectRaceType != RaceType.SeasonCup || m_manager.SeasonInfo?.seasonId >= 1)
            return false;
        if (m_manager.SeasonInfo is null)
            changeSceneBack(true); // the server hasn't said, and why has been told
        else
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText("TEXT_ID_NO_RACE", TextTable.GetText("TEXT_ID_OFFICIAL_CUP")),
                () => changeSceneBack(true),
                flag_error_se: true
            );
        return true;
    }
}
