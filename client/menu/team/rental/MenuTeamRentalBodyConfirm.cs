using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A team mate's body in detail, and who lends it.</summary>
[SceneBehaviour]
public sealed class MenuTeamRentalBodyConfirm : Component
{
    [SceneData] private RectTransform m_obj_info = null!, m_obj_team_member_list = null!;
    private SceneObject m_scene_object = null!;
    private MenuTeamRentalBodyManager? m_team_rentalbody_manager;
    private UserRegistedBody? m_user_body;

    public static SceneRequest? ChangeScene(MenuTeamRentalBodyManager manager, UserRegistedBody body) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamRentalBodyConfirm, manager, body);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        (m_team_rentalbody_manager, m_user_body) = (args.FirstOrDefault() as MenuTeamRentalBodyManager, args.ElementAtOrDefault(1) as UserRegistedBody);
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        using var cover = new TouchCoverScope(SceneID.TeamRentalBodyConfirm);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        foreach (UserDataBase table in (UserDataBase[])[UserDataHolder.MachineList, UserDataHolder.ItemListParts]) if (table.NeedsSynchronize()) table.Synchronize();
        SceneRequest? footer = Footer.AddScene();
        var needs = new Needs(m_scene_object);
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        needs.Scene(footer);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonBack });
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.TeamRentalBodyConfirm;
        if (m_user_body is not { registedBodyItem: { } body, teamMember.userProfile: { } owner }) yield break;

        MenuStatusMain? status = MenuStatusMain.Instantiate(new MenuStatusMain.Arg(MenuStatusMain.SceneType.RegistRentalBody, MenuTeamRentalBodyManager.GetItemToItemInfo(body, false), null, m_obj_info)
        {
            CustomizeInstance = MenuTeamRentalBodyManager.GetCustomizeInstanceList(body), BodySkillSlotList = body.bodySkillList, DressUpList = body.dressUpList, AwakeningSkillList = body.awakeningSkillList,
            StyleOverLimitCount = MenuTeamRentalBodyManager.GetStyleLevelOverLimit(body), UserType = MenuStatusMain.UserType.Other,
        });
        status?.OnClickedButtonTab(0);
        TeamMemberPlate.Instantiate(m_obj_team_member_list)?.SetArg(new TeamMemberPlate.Arg(owner, (int)(m_team_rentalbody_manager?.GetTeamMemberPosition(owner.profileId) ?? 0))
        {
            IsMine = owner.profileId == UserDataHolder.UserInfo.Body.profileId,
            OnClickedAction = static profile_id =>
            {
                SoundUtility.PlayMenuSE_NORMALDECIDE();
                MenuTeamManager.OpenCard(null, profile_id, null, null);
            },
        });
    }

    private void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        MenuTeamRentalBody.ChangeScene(m_team_rentalbody_manager, null);
    }
}
