/*
 * Shows the terms of one cup plan in a dialog: its name, its prizes by place, and rows for rounds,
 * capacity, period, bodies, motors and fee. Instantiate opens the dialog and hands it an Arg, from
 * which setArg fills the whole view once. The Arg is kept, because the reward key calls back into
 * it later. Nothing here changes the plan: the keys run the caller's action or close the dialog.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;

namespace Tavrin.Client.Menu;

/// <summary>What a plan gives, and what its owner may choose.</summary>
public sealed class UserCupPlanInfoDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupPlanInfoDialog";

    public sealed record Arg(
        UserCupPlan Plan,
        long PlanStartAtTop,
        long PlanStartAtEnd,
        RegulationList? RegulationBodyList,
        RegulationList? RegulationMotorList,
        Action? OnRewardDetail
    );

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_title = null!;

    [SceneData]
    private UserCupRewardIcon[] m_icons = [];

    [SceneData]
    private ButtonEx m_reward_button = null!;

    [SceneData]
    private RectTransform m_regulation_content = null!;
    private Arg m_arg = null!;

    public static void Instantiate(Arg arg) => OwnDialog.Open<UserCupPlanInfoDialog>(TEMPLATE_PATH)?.setArg(arg);

    private void setArg(Arg arg)
    {
        m_arg = arg;
        UserCupPlan plan = arg.Plan;
        m_title.Text = TextTable.GetText(plan.name);
        // Place in the array stands for rank: index 0 asks for the prize of rank 1, so the scene
        // has to list the icons in order of rank.
        for (int i = 0; i < m_icons.Length; i++)
            m_icons[i].Show(plan.GetRankingRewardRecommendItem(i + 1), i + 1);
        m_reward_button.IsInteractable = arg.OnRewardDetail is not null;
        setRegulationPlate("TEXT_ID_NEW_RACE_RACE_NUM_1", [TextTable.GetText("TEXT_ID_NEW_RACE_RACE_NUM_2", plan.roundMax)]);
        setRegulationPlate("TEXT_ID_NEW_RACE_CAPACITY_1", [TextTable.GetText("TEXT_ID_NEW_RACE_CAPACITY_2", 1, plan.capacity)]);
        setRegulationPlate(
            "TEXT_ID_NEW_RACE_DATETIME",
            [GetPeriodDateTimeText(arg.PlanStartAtTop, arg.PlanStartAtEnd, DateTimeTextType.VeryShort)]
        );
        // Without a list there are no rows, and since the caption sits on the first row, it is
        // missing too.
        setRegulationPlate("TEXT_ID_NEW_RACE_BODY", arg.RegulationBodyList?.GetNameList() ?? []);
        setRegulationPlate("TEXT_ID_NEW_RACE_MOTOR", arg.RegulationMotorList?.GetNameList() ?? []);
        setRegulationPlate("TEXT_ID_NEW_RACE_GUEST_ENTRY_FEE", plan.entryFeeList.Select(static fee => GetFeeText(fee.quantity)));
    }

    /// <summary>Only the first of its rows has the caption.</summary>
    private void setRegulationPlate(string label, IEnumerable<string> rows)
    {
        // Two rows A and B give a line with the caption and A, then one with an empty caption and
        // B.
        foreach ((int index, string row) in rows.Index())
            UserCupLine.Instantiate(index == 0 ? label : "", row, m_regulation_content);
    }

    public void OnClickedButtonRewardDetail()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The dialog stays open beneath whatever the caller shows.
        m_arg.OnRewardDetail?.Invoke();
    }

    public void OnClickedButtonDecide()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        this.CloseDialog(m_animator);
    }
}
