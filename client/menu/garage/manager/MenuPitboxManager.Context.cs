using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// The garage in the middle of another feature: its music, its chat, its rules.
public sealed partial class MenuPitboxManager
{
    private const int BGM_WORLD = 41,
        BGM_TEAM_BATTLE = 63,
        BLOCK_TEAM_GARAGE = 4,
        BLOCK_GARAGE = 3,
        BLOCK_HOME = 5;

    /// <summary>The race that a machine is chosen for.</summary>
    private MenuRaceSelectManager? Race => PrevSceneId == (int)SceneID.RaceSelectMachine ? PrevManager as MenuRaceSelectManager : null;

    public void SetupBgm(bool flag_home)
    {
        switch (Race?.SelectRaceType)
        {
            case RaceType.TeamBattleTestRun or RaceType.TeamBattleAttack:
                if (SoundUtility.GetCurrentBgmID() != BGM_TEAM_BATTLE)
                    SoundUtility.PlayBGMWithBlock(BGM_TEAM_BATTLE, BLOCK_TEAM_GARAGE);
                else if (SoundUtility.GetCurrentBGMBlockIndex() != BLOCK_TEAM_GARAGE)
                    SoundUtility.SetBGMBlockIndex(BLOCK_TEAM_GARAGE);
                return;
            case RaceType.World or RaceType.WorldContinuousLimited:
                SoundUtility.PlayBGM(BGM_WORLD + ((Race.PrevManager as MenuWorldManager)?.SelectMapData?.bgmId ?? 0));
                return;
        }
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Home);
        bool is_garage = SoundUtility.GetCurrentBGMBlockIndex() is BLOCK_GARAGE or BLOCK_GARAGE + 1;
        if (is_garage == flag_home)
            SoundUtility.SetBGMBlockIndex(flag_home ? BLOCK_HOME : BLOCK_GARAGE);
    }

    private MenuPvpCourseManager? Pvp =>
        (SceneID)PrevSceneId is SceneID.PvpRaceSelectMachine or SceneID.PvpRentalBody
            ? (PrevManager as MenuPvpManager)?.pvpCourseManager
            : null;

    public List<RaceRegulationDetail>? GetRacePartsRegulationList() => Race?.GetPartsRegulationList() ?? Pvp?.GetRacePartsRegulationList();

    public List<RaceRegulationEffect>? GetRaceEffectRegulationList() =>
        Race?.GetEffectRegulationList() ?? Pvp?.GetRaceEffectRegulationList();

    /// <summary>Who tunes for a team battle goes on talking with the team. False when there is none: then the footer's chat
    /// stops.</summary>
    public bool RestartTeamChat()
    {
        object? team =
            PrevSceneId == (int)SceneID.TeamBattleMain ? PrevManager
            : Race is { SelectRaceType: RaceType.TeamBattleTestRun or RaceType.TeamBattleAttack } race ? race.PrevManager
            : null;
        if (team is not MenuTeamManager { TeamInfo: { } own } || Footer.GetChatTop() is not { } chat)
            return false;
        chat.StartTeamChat(own);
        return true;
    }

    /// <summary>Before a way to the world map for a part: it must not lead back to where the garage was entered.</summary>
    public void ClearEvolutionItemWorldInfo()
    {
        object? world = (SceneID)PrevSceneId switch
        {
            SceneID.WorldSelectStage => PrevManager,
            SceneID.WorldSelectMap => (PrevManager as MenuWorldSelectMap.ParamInfo)?.Manager,
            _ => Race is { SelectRaceType: RaceType.World or RaceType.WorldContinuousLimited } race ? race.PrevManager : null,
        };
        if (world is MenuWorldManager map)
            map.SelectPrevSceneInfo = null;
    }

    /// <summary>Parts are never used up.</summary>
    public List<MenuUtility.PartsUseCount>? GetPartsUseCountList() => null;
}
