using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The bodies that team mates lend each other, and the player's own.</summary>
[SceneBehaviour]
public sealed class MenuTeamRentalBody : Component
{
    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private ScrollView m_scroll_rect = null!;
    [SceneData] private GameObject m_obj_empty_list = null!;
    [SceneData] private MenuTeamRentalBodySelectedBodyPanel m_rental_body_selected_body_panel = null!;
    private SceneObject m_scene_object = null!;
    private MenuTeamRentalBodyManager m_team_rentalbody_manager = null!;

    public static SceneRequest? ChangeScene(MenuTeamRentalBodyManager? manager, MenuTeamManager? team_manager) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamRentalBody, manager, team_manager);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_obj_base.SetActive(false);
        m_team_rentalbody_manager = args.FirstOrDefault() as MenuTeamRentalBodyManager ?? new(args.ElementAtOrDefault(1) as MenuTeamManager ?? MenuTeamManager.GetInstance());
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        using var cover = new TouchCoverScope(SceneID.TeamRentalBody);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        SceneRequest? footer = Footer.AddScene();
        foreach (UserDataBase table in (UserDataBase[])[UserDataHolder.MachineList, UserDataHolder.ItemListParts]) if (table.NeedsSynchronize()) table.Synchronize();
        bool is_answered = false;
        m_team_rentalbody_manager.RequestTeamRegistedBody(m_scene_object, _ => is_answered = true);
        var needs = new Needs(m_scene_object);
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        needs.Until(() => is_answered);
        needs.Scene(footer);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonBack });
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.TeamRentalBody;
        if (m_team_rentalbody_manager.GetTeamRegistedBodyList() is not { } bodies)
        {
            MenuTeamTop.ChangeScene(m_team_rentalbody_manager.menuTeamManager, false);
            yield break;
        }
        m_obj_base.SetActive(true);
        m_obj_empty_list.SetActive(bodies.Count == 0);
        m_rental_body_selected_body_panel.OnClickSelectIcon = OnClickSelectIcon;
        m_rental_body_selected_body_panel.SetBody(m_team_rentalbody_manager.selfBodyItem);
        ReuseScrollList list = m_scroll_rect.GetComponent<ReuseScrollList>()!;
        list.OnUpdateItemAction = (index, item) => { if (bodies.ElementAtOrDefault(index) is { } body) item.GetComponent<TeamRentalBodyPlate>()?.SetBody(body, () => OnClickRentalBodyPlate(body)); };
        list.ItemCount = bodies.Count;
    }

    private void OnClickRentalBodyPlate(UserRegistedBody body)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuTeamRentalBodyConfirm.ChangeScene(m_team_rentalbody_manager, body);
    }

    private void OnClickSelectIcon()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuTeamRentalBodySelectItem.ChangeScene(m_team_rentalbody_manager);
    }

    public void OnClickedButtonHelp() => m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.RentalBody);

    private void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        MenuTeamTop.ChangeScene(m_team_rentalbody_manager.menuTeamManager, false);
    }
}
