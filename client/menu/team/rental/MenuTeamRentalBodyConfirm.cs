/*
 * Shows one lent body in the shared status panel, with its owner's plate beside it. ChangeScene
 * hands over the rental manager and the chosen body, Gather stores them, and Setup builds both
 * parts from the body's own record. Going back returns the same manager, so the list reappears
 * where it was left.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A team mate's body in detail, and who lends it.</summary>
[SceneBehaviour]
public sealed class MenuTeamRentalBodyConfirm : MenuScreen
{
    private sealed record Opening(MenuTeamRentalBodyManager Manager, UserRegistedBody Body);

    [SceneData]
    private RectTransform m_obj_info = null!,
        m_obj_team_member_list = null!;
    /// <summary>
    /// Both stay null when the scene opens without an Opening, so the code below allows for it.
    /// </summary>
    private MenuTeamRentalBodyManager? m_team_rentalbody_manager;
    private UserRegistedBody? m_user_body;

    public static SceneRequest? ChangeScene(MenuTeamRentalBodyManager manager, UserRegistedBody body) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamRentalBodyConfirm, new Opening(manager, body));

    protected override void Gather(Needs needs, object?[] arg)
    {
        if (arg.FirstOrDefault() is Opening opening)
            (m_team_rentalbody_manager, m_user_body) = opening;
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonBack });
    }

    protected override void Setup()
    {
        // Body item, team member and profile must all be there. If one is missing neither part is
        // built, but the back button from Gather remains.
        if (m_user_body is not { registedBodyItem: { } body, teamMember.userProfile: { } owner })
            return;

        // Skills, dress-up and customizing are passed in from the lent item, since they belong to
        // another player's part.
        var status = MenuStatusMain.Instantiate(
            new MenuStatusMain.Arg(
                MenuStatusMain.SceneType.RegistRentalBody,
                MenuTeamRentalBodyManager.GetItemToItemInfo(body, flag_check: false),
                item_info_compare: null,
                m_obj_info
            )
            {
                CustomizeInstance = MenuTeamRentalBodyManager.GetCustomizeInstanceList(body),
                BodySkillSlotList = body.bodySkillList,
                DressUpList = body.dressUpList,
                AwakeningSkillList = body.awakeningSkillList,
                StyleOverLimitCount = MenuTeamRentalBodyManager.GetStyleLevelOverLimit(body),
                UserType = MenuStatusMain.UserType.Other,
            }
        );
        status?.OnClickedButtonTab(0);
        // The position is looked up by profile id in the manager's list and falls back to 0
        // without a manager or a match. No OnClickedManage is given, so the plate hides that
        // button.
        TeamMemberPlate
            .Instantiate(m_obj_team_member_list)
            ?.SetArg(
                new TeamMemberPlate.Arg(owner, (int)(m_team_rentalbody_manager?.GetTeamMemberPosition(owner.profileId) ?? 0))
                {
                    // Makes the plate mark the player's own entry and turn off its detail button.
                    IsMine = owner.profileId == UserDataHolder.UserInfo.Body.profileId,
                    OnClickedAction = static profile_id =>
                    {
                        SoundUtility.PlayMenuSE_NORMALDECIDE();
                        MenuTeamManager.OpenCard(profile_manager: null, profile_id, first: null);
                    },
                }
            );
    }

    private void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // team_manager may be null, as the list screen reads it only without a rental manager; if
        // both are null it takes MenuTeamManager's instance.
        MenuTeamRentalBody.ChangeScene(m_team_rentalbody_manager, team_manager: null);
    }
}
