/*
 * Keeps the plans and rules that the server offers and makes a cup from the player's choices.
 * RequestUserCupPlanList has to succeed first, because the choices arrive as positions in its
 * lists. Confirming and creating both go through CreateRequest, which turns those positions into
 * ids and takes the rest from CreateInfo. A choice that can't be resolved ends in an error code
 * without a request.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Plans, the rules that a cup may have, and making one.
public sealed partial class MenuUserCupManager
{
    /// <summary>
    /// Replaced as a whole by a successful RequestUserCupPlanList; a failed one keeps the former
    /// plans.
    /// </summary>
    private List<UserCupPlan> m_plan_list = [];

    public MenuEditCourseManager? EditCourseManager { get; set; }
    public UserCupCreate CreateInfo { get; set; } = new();
    public List<uint> PlanStartAtList { get; private set; } = [];
    /// <summary>
    /// Null until setRegulationList has run, which replaces this list and the motor list together.
    /// CreateRequest gives null until then.
    /// </summary>
    public RegulationList? RegulationBodyList { get; private set; }
    public RegulationList? RegulationMotorList { get; private set; }
    public int PlanNum => m_plan_list.Count;

    /// <summary>
    /// Null for a negative position as well as for one past the end, so callers can pass an
    /// unchecked choice.
    /// </summary>
    public UserCupPlan? GetUserCupPlan(int index) => m_plan_list.ElementAtOrDefault(index);

    /// <summary>
    /// Gathers the costs of all plans into their item categories, without repeats and in ascending
    /// order: 5, 2, 5 becomes 2, 5.
    /// </summary>
    public IEnumerable<int> GetUserCupPlanCostCategoryList() =>
        m_plan_list.SelectMany(static plan => plan.costList).Select(static cost => ItemID.GetCategory(cost.itemId)).Distinct().Order();

    /// <summary>Its first choice is "no rule".</summary>
    public static RegulationList CreatetRegulationList(IEnumerable<RaceRegulationGroup> groups, RegulationType type)
    {
        // The empty group goes in first, so position 0 means "no rule" and the first real group is
        // at 1. Code that picks by position has to count with this shift.
        var list = new RegulationList(group => GetRegulationName(group, type));
        list.AddDetail(new RaceRegulationGroup());
        list.AddRangeDetail(groups);
        return list;
    }

    /// <summary>
    /// Only id and name are carried over; the list needs no more to show a rule and to send it.
    /// </summary>
    private static RaceRegulationGroup GroupOf(RaceRegulationDetail detail) =>
        new() { raceRegulationGroupId = detail.raceRegulationGroupId, name = detail.name };

    private void setRegulationList(List<RaceRegulationDetail> bodies, List<RaceRegulationDetail> motors)
    {
        RegulationBodyList = CreatetRegulationList(bodies.Select(GroupOf), RegulationType.Body);
        RegulationMotorList = CreatetRegulationList(motors.Select(GroupOf), RegulationType.Moter);
    }

    public void RequestUserCupPlanList(Action<bool>? on_recieved) => m_request.Send(SceneObject, Api.UserCupPlanList, new(), answer =>
        {
            // The lists are in place before the callback runs, so it can read them at once. On
            // failure it gets false and the old lists remain.
            if (answer is not null)
            {
                m_plan_list = answer.planList;
                PlanStartAtList = answer.startAtList;
                setRegulationList(answer.regulationDetailBodyList, answer.regulationDetailMotorList);
            }
            on_recieved.SafeInvoke(answer is not null);
        });

    /// <param name="on_recieved">Gets the cup as it would be, or the error code.</param>
    public void RequestUserCupConfirmCreate(
        uint start_at,
        int limit_machine_body_no,
        int limit_machine_motor_no,
        int entry_fee_no,
        Action<UserCup?, int> on_recieved
    )
    {
        // An invalid choice calls back before this method returns, so the caller must be ready for
        // the answer by then. A valid one is copied through JSON into the confirm request, which
        // relies on both request types naming their fields alike.
        if (CreateRequest(start_at, limit_machine_body_no, limit_machine_motor_no, entry_fee_no) is not { } create)
            on_recieved(null, ErrorCode.ERROR_RESULT);
        // the same fields
        else
            m_request.Send(
                SceneObject,
                Api.UserCupConfirmCreate,
                Json.Read<ApiTavrinRequestUserCupConfirmCreate>(Json.WriteBytes(create))!,
                (answer, code) => on_recieved.SafeInvoke(answer?.userCup, code)
            );
    }

    /// <param name="on_recieved">Gets the error code; after 0 the player looks at the new cup.</param>
    public void RequestUserCupCreate(
        uint start_at,
        int limit_machine_body_no,
        int limit_machine_motor_no,
        int entry_fee_no,
        Action<int> on_recieved
    )
    {
        if (CreateRequest(start_at, limit_machine_body_no, limit_machine_motor_no, entry_fee_no) is not { } create)
            on_recieved(ErrorCode.ERROR_RESULT);
        else
            m_request.Send(SceneObject, Api.UserCupCreate, create, (answer, code) =>
            {
                // Set before the callback, so that a caller moving on to the cup's home finds the
                // new cup. Without a cup in the answer the former one stays.
                UserCupEnterHome = answer?.userCup ?? UserCupEnterHome;
                on_recieved.SafeInvoke(code);
            });
    }

    /// <summary>Null when one of the choices isn't on offer.</summary>
    private ApiTavrinRequestUserCupCreate? CreateRequest(uint start_at, int body_no, int motor_no, int fee_no)
    {
        // Each lookup gives null when it fails: with three fees, fee_no 3 is past the end and the
        // whole request is null.
        if (
            GetUserCupPlan(CreateInfo.PlanNo) is not { } plan
            || plan.entryFeeList.ElementAtOrDefault(fee_no) is not { } fee
            || CreateInfo.Cost is not { } cost
        )
            return null;
        // These are positions in the regulation lists, not group ids; 0 picks "no rule" and passes
        // as a valid choice.
        if (RegulationBodyList?.GetDetail(body_no) is not { } body || RegulationMotorList?.GetDetail(motor_no) is not { } motor)
            return null;
        // The room code is sent only while NeedID is set. Otherwise OpenToAll goes out, whatever
        // code CreateInfo still holds.
        return new ApiTavrinRequestUserCupCreate
        {
            planId = plan.planId,
            myCourseId = CreateInfo.CourseId,
            ugcId = CreateInfo.UgcId,
            startAt = start_at,
            name = CreateInfo.CupName,
            description = CreateInfo.CupComment,
            roomId = CreateInfo.NeedID ? CreateInfo.RoomCode : CupKey.OpenToAll,
            regulationGroupIdBody = body.raceRegulationGroupId,
            regulationGroupIdMotor = motor.raceRegulationGroupId,
            costItemId = cost.itemId,
            costItemRarity = cost.rarity,
            costItemQuantity = cost.quantity,
            entryFeeItemId = fee.itemId,
            entryFeeItemRarity = fee.rarity,
            entryFeeItemQuantity = fee.quantity,
        };
    }
}
