/*
 * Offers the plans from which a cup or an event can be made, and hands the choice to the next
 * scene. A null m_race_info means a cup; otherwise it is the race that the event will be held on.
 * Ask fetches the plans and then the tables of the items they cost, Setup builds a panel for each
 * plan, and a tap ends in ChooseCup or ChooseEvent. A cup's choice is written into the manager's
 * CreateInfo, while an event's travels in a new CreateEventInfo. Nothing is paid here: CanPay only
 * compares the price with what the player holds.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The first step towards a cup, or towards an event on a station's race: a plan, and how to pay for it.</summary>
[SceneBehaviour]
public sealed class MenuUserCupCreatePlanSelect : UserCupCreateScreen
{
    private sealed record ForEvent(UgcRaceInfo? Race, uint StartAt) : Opening;

    [SceneData]
    private RectTransform m_content = null!;

    [SceneData]
    private GameObject m_obj_no_plan = null!;

    /// <summary>Set for an event.</summary>
    private UgcRaceInfo? m_race_info;
    /// <summary>
    /// 0 when no start has been chosen yet; it is passed on unchanged in StartAt.
    /// </summary>
    private uint m_start_at;
    /// <summary>
    /// Stays empty for a cup, so that Ask and Setup get nothing from it.
    /// </summary>
    private List<UgcTimeAttackPlan> m_time_attack_plans = [];
    private List<RaceRegulationDetail>? m_regulation_details;
    private List<RaceRegulationEffect>? m_regulation_effects;

    private protected override Footer.ChangeSelectInfo FooterInfo =>
        BackTo(() =>
        {
            if (!m_manager.ReturnToStation())
                MenuUserCupTop.ChangeScene(m_manager);
        });

    public static SceneRequest? ChangeScene(MenuUserCupManager manager) => Change(SceneID.UserCupCreatePlanSelect, manager);

    /// <param name="start_at">Chosen already, by who comes back for another plan.</param>
    public static SceneRequest? ChangeScene(UgcRaceInfo? race_info, uint start_at = 0) =>
        Change(SceneID.UserCupCreatePlanSelect, new ForEvent(race_info, start_at));

    private protected override void ReadOpening(Opening opening)
    {
        // Opened with the manager alone, the race stays null and the screen works for a cup.
        if (opening is ForEvent made)
            (m_race_info, m_start_at) = made;
    }

    private protected override void AddBar(Needs needs)
    {
        if (m_race_info is null)
        {
            base.AddBar(needs);
            return;
        }
        // An event is made from within a station, so the common bar is closed and the station's
        // own takes its place, with both its actions leading back there.
        m_scene_object.CloseSceneWithTag(SceneID.Footer);
        needs.Bar(UgcFooter.AddScene(), static () => UgcFooter.GetFacade()?.ChangeInfo(ToStation, ToStation));
    }

    private static void ToStation() =>
        UgcStationMain.ChangeScene(race_info: null, flag_open_race_list: true, flag_race_result_owner_battle: false);

    /// <summary>
    /// Returns true only when it has changed the scene itself, which is the case for an event.
    /// </summary>
    protected override bool TakeWayBack()
    {
        if (m_race_info is not null)
            ToStation();
        return m_race_info is not null;
    }

    private protected override void Ask(Needs needs)
    {
        if (m_race_info is null)
            needs.Answer(m_manager.RequestUserCupPlanList);
        else
            AskForEventPlans(needs, m_race_info);
        // Has to wait for the answers above, because the fee categories come from the plans they
        // bring. Union drops a category that cups and events share, and OfType drops one that has
        // no table.
        needs.Then(() =>
        {
            IEnumerable<int> fee_categories = m_time_attack_plans
                .SelectMany(static plan => plan.timeAttackPlanFeeList)
                .Select(static fee => ItemID.GetCategory(fee.itemId));
            needs.Table(
                m_manager
                    .GetUserCupPlanCostCategoryList()
                    .Union(fee_categories)
                    .Select(UserDataHolder.GetItemListCategory)
                    .OfType<UserDataBase>()
                    .ToArray()
            );
        });
    }

    /// <summary>Also the race's rules: without them no event can be made.</summary>
    private void AskForEventPlans(Needs needs, UgcRaceInfo race)
    {
        needs.Answer(
            (Action<bool> done) =>
                UgcUtility.RequstUgcDetailInfo(race.ugcId, regulation_details: null, regulation_effects: null, (code, details, effects) =>
                {
                    (m_regulation_details, m_regulation_effects) = (details, effects);
                    // The rules are stored before done is called, since done lets the scene go on.
                    done(code == ErrorCode.SUCCESS_RESULT);
                })
        );
        needs.Answer((Action<bool> done) => UgcUtility.RequestUgcTimeAttackPlanList(UgcUtility.GetCurrentStationid(), (is_known, answer) =>
                {
                    long now = TimeUtility.GetNowUnixTime();
                    // Both ends count: a plan whose closedAt equals now is still offered. A
                    // missing answer gives an empty list, not null.
                    m_time_attack_plans = answer?.timeAttackPlanList.FindAll(plan => plan.openedAt <= now && now <= plan.closedAt) ?? [];
                    done(is_known);
                }));
    }

    protected override void Setup()
    {
        Show();
        // With foreach each lambda keeps its own index. The variable of a for loop would be
        // shared, and a later tap would choose PlanNum, one past the last plan.
        foreach (int index in Enumerable.Range(0, m_manager.PlanNum))
        {
            UserCupPlan plan = m_manager.GetUserCupPlan(index)!;
            UserCupPlanPlate.Instantiate(
                new UserCupPlanPlate.Arg(plan, m_content, cost => ChooseCup(index, plan.costList[cost]), () => OpenPlanInfo(plan))
            );
        }
        foreach (UgcTimeAttackPlan plan in m_time_attack_plans)
            UgcPlanPanel.Instantiate(new UgcPlanPanel.Arg(m_content, plan, fee => ChooseEvent(plan, fee)));
        // Comes after both loops, because it counts the panels that they have put into the
        // content.
        m_obj_no_plan.SetActive(m_content.ChildCount == 0);
    }

    private void ChooseCup(int plan_no, SimpleItem cost)
    {
        if (
            !CanPay(
                cost.itemId,
                cost.quantity,
                IsStarCoin(cost.itemId) ? "TEXT_ID_RACE_STAR_COIN_SHORTAGE_TEXT" : "TEXT_ID_RACE_TICKET_SHORTAGE_TEXT"
            )
        )
            return;
        MenuUserCupManager.UserCupCreate cup = m_manager.CreateInfo;
        // The detail screen finds the plan by this number and takes the price from Cost, so both
        // must be set before the scene changes.
        cup.PlanNo = plan_no;
        cup.Cost = cost;
        // The draft is shared and may hold an earlier choice. Without CourseParam the id goes back
        // to 0 and the course to null, and the null sends the player to choose a course.
        cup.UgcId = m_manager.CourseParam?.UgcId ?? 0;
        cup.Course = m_manager.CourseParam?.Course;
        if (cup.Course is null)
            MenuUserCupCreateCourseSelect.ChangeScene(m_manager);
        else
            MenuUserCupCreateDetailSetting.ChangeScene(m_manager);
    }

    private void ChooseEvent(UgcTimeAttackPlan plan, int fee_index)
    {
        // The index is a position in this plan's fee list. It is passed on with the plan, and
        // ConfirmEvent uses it on the same list, so the list must keep its order.
        UgcTimeAttackPlanFee fee = plan.timeAttackPlanFeeList[fee_index];
        string shortage =
            IsStarCoin(fee.itemId) ? "TEXT_ID_UGC_TIME_ATTACK_STAR_COIN_SHORTAGE_TEXT"
            : IsCoin(fee.itemId) ? "TEXT_ID_UGC_TIME_ATTACK_COIN_SHORTAGE_TEXT"
            : "TEXT_ID_RACE_TICKET_SHORTAGE_TEXT";
        if (!CanPay(fee.itemId, fee.quantity, shortage))
            return;
        MenuUserCupCreateDetailSetting.ChangeScene(
            new UgcCreateRace.CreateEventInfo
            {
                RaceInfo = m_race_info,
                Plan = plan,
                FeeIndex = fee_index,
                StartAt = m_start_at,
                RegulationDetails = m_regulation_details,
                RegulationEffects = m_regulation_effects,
            }
        );
    }

    /// <summary>Tells the player when not.</summary>
    private static bool CanPay(int item_id, int quantity, string shortage_text)
    {
        // Holding exactly the price is enough: 3 held covers a price of 3, 2 doesn't. Nothing is
        // set aside, so the count can still change before the payment.
        bool has_enough = MenuUtility.GetConsumeItemCount(item_id) >= quantity;
        if (has_enough)
            SoundUtility.PlayMenuSE_NORMALDECIDE();
        else
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText(shortage_text, MenuUtility.GetTextLack(item_id, quantity)),
                flag_error_se: true
            );
        return has_enough;
    }

    private void OpenPlanInfo(UserCupPlan plan)
    {
        // Without any start there is no period to show, so the dialog stays shut.
        if (m_manager.PlanStartAtList is not { Count: > 0 } starts)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // While the first start lies ahead, the list at hand will do. Once it is reached, the
        // current second included, the list is fetched again before the dialog opens.
        if (starts[0] > TimeUtility.GetNowUnixTime())
            ShowPlanInfo(plan, starts);
        else // the screen has stood open for so long
            m_manager.RequestUserCupPlanList(is_known =>
            {
                if (is_known && this != null)
                    ShowPlanInfo(plan, m_manager.PlanStartAtList);
            });
    }

    /// <summary>
    /// Needs at least one start, and the list in ascending order, since its first and last entries
    /// serve as the ends of the period. A plan without rewards passes null in place of the action
    /// that opens the reward list.
    /// </summary>
    private void ShowPlanInfo(UserCupPlan plan, List<uint> starts) =>
        UserCupPlanInfoDialog.Instantiate(
            new UserCupPlanInfoDialog.Arg(
                plan,
                starts[0],
                starts[^1],
                m_manager.RegulationBodyList,
                m_manager.RegulationMotorList,
                plan.IsReward()
                    ? () => UserCupRewardListDialog.Instantiate(new UserCupRewardListDialog.Arg(plan, 1, TextTable.GetText(plan.name)))
                    : null
            )
        );
}
