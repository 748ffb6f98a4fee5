/*
 * Writes the period, the round and their dates over a team battle screen. AddScene packs manager
 * and type into an Opening, which OnInitializeEnd unpacks for Show; an instance that is already
 * there gets Show directly. Show alone fills the labels, so both ways lead to the same view.
 */
namespace Tavrin.Client.Menu;

/// <summary>Over the battle's screens: which period and round it is, and when.</summary>
[SceneBehaviour]
public sealed class MenuTeamBattleCommon : Component
{
    public enum CommonType
    {
        Invalid = -1,
        TeamBattle,
        Ranking,
        Num,
    }

    private sealed record Opening(MenuTeamManager Manager, CommonType Type);

    [SceneData]
    private GameObject m_obj_help = null!;

    [SceneData]
    private Label m_text_period_round = null!,
        m_text_round_openat_closeat = null!;
    private SceneObject m_scene_object = null!;

    /// <summary>One that stands already would keep what it was made for.</summary>
    public static SceneRequest? AddScene(MenuTeamManager manager, CommonType common_type)
    {
        if (SceneStock.GetActiveSceneObject() is not { } scene)
            return null;
        if (SceneStock.GetSceneObject(SceneID.TeamBattleCommon)?.FindFacade<MenuTeamBattleCommon>() is { } shown)
            shown.Show(manager, common_type);
        return scene.AddSceneWithTag(SceneID.TeamBattleCommon, new Opening(manager, common_type));
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        // Without an Opening nothing is filled in, and the objects stay as the scene has them.
        if (args.FirstOrDefault() is Opening opening)
            Show(opening.Manager, opening.Type);
    }

    private void Show(MenuTeamManager? manager, CommonType type)
    {
        // Any type but TeamBattle is treated as the ranking and gets the number and dates of the
        // whole period.
        bool is_battle = type == CommonType.TeamBattle;
        // Done before the check for a round, so that the help button is hidden without one too.
        // The labels then keep the text they had.
        m_obj_help.SetActive(is_battle && manager?.TeamBattleTop is not null);
        if (manager?.TeamBattleTop is not { } round)
            return;
        m_text_period_round.Text = is_battle
            ? MenuTeamManager.GetTextPeriodAndRound(round.periodNo, round.roundNo)
            : TextTable.GetText("TEXT_ID_COURS", round.periodNo);
        m_text_round_openat_closeat.Text = is_battle
            ? MenuUtility.GetTextPeriod(round.roundOpenedAt, round.roundClosedAt)
            : MenuUtility.GetTextPeriod(round.periodOpenedAt, round.periodClosedAt);
    }

    public void OnClickedButtonHelp()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, URLList.Destination.RankingHijack);
    }
}
