/*
 * Lists the bodies on loan in the team and leads to the detail and selection screens. ChangeScene
 * packs the managers into an Opening, Gather unpacks it and asks for the list, and Setup draws
 * what came. The rental manager is handed on to the screens opened from here and carries the list,
 * the own body and the scroll place, so coming back with the same one restores the view.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The bodies that team mates lend each other, and the player's own.</summary>
[SceneBehaviour]
public sealed class MenuTeamRentalBody : MenuScreen
{
    /// <summary>
    /// Manager comes from a screen that already has one. Teams is used only to build a new one when
    /// Manager is null.
    /// </summary>
    private sealed record Opening(MenuTeamRentalBodyManager? Manager, MenuTeamManager? Teams);

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_obj_empty_list = null!;

    [SceneData]
    private MenuTeamRentalBodySelectedBodyPanel m_rental_body_selected_body_panel = null!;
    private MenuTeamRentalBodyManager m_team_rentalbody_manager = null!;

    private ReuseScrollList List => m_scroll_rect.GetComponent<ReuseScrollList>()!;

    public static SceneRequest? ChangeScene(MenuTeamRentalBodyManager? manager, MenuTeamManager? team_manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamRentalBody, new Opening(manager, team_manager));

    protected override void Gather(Needs needs, object?[] arg)
    {
        var opening = arg.FirstOrDefault() as Opening;
        // A new manager starts with the list at its top and the team's top screen as the way back.
        m_team_rentalbody_manager = opening?.Manager ?? new(opening?.Teams ?? MenuTeamManager.GetInstance());
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        // Reports done even when the call has failed. The failure shows up in Setup as a null
        // list.
        needs.Answer((Action done) => m_team_rentalbody_manager.RequestTeamRegistedBody(m_scene_object, _ => done()));
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonBack });
    }

    protected override void Setup()
    {
        // Null means a failed call and leads back to the team's top screen. An empty list is a
        // valid answer and shows the notice instead. The own body isn't counted, as the manager
        // has taken it out.
        if (m_team_rentalbody_manager.GetTeamRegistedBodyList() is not { } bodies)
        {
            MenuTeamTop.ChangeScene(m_team_rentalbody_manager.menuTeamManager, flag_auto_home: false);
            return;
        }
        m_obj_empty_list.SetActive(bodies.Count == 0);
        m_rental_body_selected_body_panel.OnClickSelectIcon = OnClickSelectIcon;
        m_rental_body_selected_body_panel.SetBody(m_team_rentalbody_manager.selfBodyItem);
        // Set before ItemCount, so that the list can fill its rows as soon as it has any. Items
        // are reused, so each fill sets both the body and the click for the index it now stands
        // for. ScrollPos comes last, when the length is known.
        List.OnUpdateItemAction = (index, item) =>
        {
            if (bodies.ElementAtOrDefault(index) is { } body)
                item.GetComponent<TeamRentalBodyPlate>()?.SetBody(body, () => OnClickRentalBodyPlate(body));
        };
        List.ItemCount = bodies.Count;
        List.ScrollPos = m_team_rentalbody_manager.ListPlace;
    }

    private void OnClickRentalBodyPlate(UserRegistedBody body)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Stored before the scene changes, for Setup to read on return.
        m_team_rentalbody_manager.ListPlace = List.ScrollPos;
        MenuTeamRentalBodyConfirm.ChangeScene(m_team_rentalbody_manager, body);
    }

    private void OnClickSelectIcon()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_team_rentalbody_manager.ListPlace = List.ScrollPos;
        MenuTeamRentalBodySelectItem.ChangeScene(m_team_rentalbody_manager);
    }

    public void OnClickedButtonHelp() => m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.RentalBody);

    private void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        MenuTeamManager teams = m_team_rentalbody_manager.menuTeamManager;
        // Goes back to the team screen named in the manager. Any value without an arm of its own,
        // TeamTop among them, ends at the top screen.
        _ = m_team_rentalbody_manager.BackScene switch
        {
            SceneID.TeamHome => MenuTeamHome.ChangeScene(teams),
            SceneID.TeamBattleTeamInfo => MenuTeamBattleTeamInfo.ChangeScene(teams, 0),
            _ => MenuTeamTop.ChangeScene(teams, flag_auto_home: false),
        };
    }
}
