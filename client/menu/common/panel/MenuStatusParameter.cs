/*
 * Fills one status panel from a single Arg that is kept and overwritten, so a refresh starts from
 * that object. Instantiate stores the Arg and draws at once; ChangeStatus later replaces the lists
 * in it and draws again through UpdateView. UpdateView spreads the rows over two growing pools of
 * plates, then shows either a part's icon with its chassis marks or a machine's score. Taps on
 * plates and skill buttons open a MenuStatusDialog, except where ShowDetail holds it back.
 */
namespace Tavrin.Client.Menu;

/// <summary>The Parameter tab: main numbers with their ranks, minor ones below, and a machine's score or a part's icon.</summary>
public sealed class MenuStatusParameter : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusParameter";

    /// <summary>In the order of their keys.</summary>
    private static readonly string[] s_other_parameters = ["rollerAngle", "tireGripAcc", "brakeSpeed"];
    private const int POSITION_BODY = Protocol.Definitions.PositionId.BODY;

    public sealed class Arg
    {
        public RectTransform? Parent { get; set; }
        public List<StatusViewInfo>? StatusViewInfoList { get; set; }
        public List<StatusViewInfo>? StatusViewInfoCompareList { get; set; }
        public StatusViewInfo? ScoreViewInfo { get; set; }
        public StatusViewInfo? ScoreViewInfoCompare { get; set; }

        /// <summary>What the parameters are good enough for.</summary>
        public List<SkillViewInfo>? SkillViewInfoList { get; set; }

        /// <summary>A part or item; none for a machine.</summary>
        public MenuUtility.ItemInfo? ItemInfo { get; set; }

        /// <summary>Handed on to the item's information.</summary>
        public MenuStatusMain.Arg? Panel { get; set; }
        /// <summary>
        /// Makes the view treat the machine as a part even without ItemInfo: the body icon appears,
        /// the score hides and details stay closed.
        /// </summary>
        public bool IsInvalidRentalBody { get; set; }

        /// <summary>Ready-made rows, in place of the parameters.</summary>
        public List<BasicParameterInfo>? PvpRivalBasicParamList { get; set; }
    }

    [SceneData]
    private GameObject m_obj_total = null!;

    [SceneData]
    private Label m_text_total = null!;

    [SceneData]
    private Label m_text_total_up = null!;

    [SceneData]
    private Label m_text_total_down = null!;

    [SceneData]
    private UIImageContainer m_rank_image = null!;

    [SceneData]
    private RectTransform m_obj_status = null!;

    [SceneData]
    private RectTransform m_obj_sub_status = null!;

    /// <summary>
    /// Entry i belongs to key i of s_other_parameters and is hidden when no skill in the list
    /// carries that key.
    /// </summary>
    [SceneData]
    private List<GameObject?> m_obj_other = [];

    [SceneData]
    private GameObject m_obj_icon = null!;

    [SceneData]
    private IconParts m_icon = null!;

    [SceneData]
    private GameObject m_obj_propriety_chassis = null!;

    [SceneData]
    private GameObject m_obj_no_propriety_chassis = null!;

    [SceneData]
    private List<GameObject?> m_obj_propriety_chassis_on = [];

    [SceneData]
    private List<GameObject?> m_obj_propriety_chassis_off = [];
    private readonly List<MenuStatusParameterPlate> m_plates = [];
    private readonly List<MenuStatusParameterInfo> m_sub_plates = [];
    private Arg? m_arg;

    public static MenuStatusParameter? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuStatusParameter>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.UpdateView();
        return made;
    }

    /// <summary>
    /// Only stores the flag; the view follows at the next ChangeStatus, which leaves the flag
    /// untouched, so set it before that call.
    /// </summary>
    public void SetIsInvalidRentalBody(bool flag)
    {
        if (m_arg is not null)
            m_arg.IsInvalidRentalBody = flag;
    }

    /// <summary>
    /// Writes into the Arg given to Instantiate, not into a copy. The new values are all in place
    /// before UpdateView, which reads them together.
    /// </summary>
    internal void ChangeStatus(StatusLists shown, StatusLists compared, MenuStatusMain.Arg panel)
    {
        if (m_arg is not { } arg)
            return;
        arg.StatusViewInfoList = shown.Parameters;
        arg.ScoreViewInfo = shown.Score;
        arg.StatusViewInfoCompareList = compared.Parameters;
        arg.ScoreViewInfoCompare = compared.Score;
        // A rival's skills are not listed, which also hides the skill buttons, since
        // OtherParameter then finds nothing.
        arg.SkillViewInfoList = panel.PvpRivalBasicParamList is null ? shown.Skills : null;
        arg.ItemInfo = panel.ItemInfo;
        arg.Panel = panel;
        arg.PvpRivalBasicParamList = panel.PvpRivalBasicParamList;
        UpdateView();
    }

    private void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        // Ready-made rows win over the parameter list. With neither of them ShowRows is skipped
        // and the plates keep what they last showed.
        if (
            (
                arg.PvpRivalBasicParamList
                ?? (arg.StatusViewInfoList is { } list ? StatusUtility.GetBasicParameterInfoList(list, arg.ItemInfo?.ItemId ?? 0) : null)
            ) is
            { } rows
        )
            ShowRows(arg, rows);
        for (int i = 0; i < m_obj_other.Count; i++)
            m_obj_other[i].OrNull()?.SetActive(OtherParameter(i) is not null);
        // A rental body flagged invalid counts as a part although ItemInfo may be null, so code
        // below must not take is_part as proof of an item.
        bool is_part = arg.ItemInfo is not null || arg.IsInvalidRentalBody;
        m_obj_icon.SetActive(is_part);
        m_obj_propriety_chassis.SetActive(is_part);
        m_obj_no_propriety_chassis.SetActive(!is_part);
        m_obj_total.SetActive(!is_part && arg.ScoreViewInfo is not null);
        if (is_part)
            ShowPart(arg);
        else if (arg.ScoreViewInfo is { } score)
            ShowScore(score, arg.ScoreViewInfoCompare);
    }

    private void ShowRows(Arg arg, List<BasicParameterInfo> rows)
    {
        // Must run before the loop: the plates only read RaceParamRank from each row's total and
        // compute no rank themselves.
        if (arg.ItemInfo is not null || arg.IsInvalidRentalBody)
            StatusUtility.SetRaceParamRankOfParts(arg.ItemInfo?.ItemId ?? 0, rows);
        else
            StatusUtility.SetRaceParamRankOfMachine(rows);
        List<BasicParameterInfo> compared = arg.StatusViewInfoCompareList is { } list
            ? StatusUtility.GetBasicParameterInfoList(list, arg.ItemInfo?.ItemId ?? 0)
            : [];
        int main = 0,
            sub = 0;
        foreach (BasicParameterInfo row in rows)
        {
            // Partners are matched by raceBasicParamId, not by place in the list, so the two lists
            // may differ in order or length. A row without a partner gets null and shows no
            // difference.
            StatusViewInfo? other = compared.Find(info => info.BasicMaster.raceBasicParamId == row.BasicMaster.raceBasicParamId)?.Total;
            // Each row gets its own closure, while arg is the shared object: ShowDetail therefore
            // tests the flags as they are at the tap.
            Action clicked = () => ShowDetail(arg, row);
            if (row.BasicMaster.raceParamType == Protocol.Definitions.RaceParamType.RACE_PARAM_TYPE_BASIC)
            {
                // A new plate is made only when the pool is used up: five basic rows on the first
                // call make five plates, and a next call with five makes none. If making one
                // fails, the index stays, the row is left out and the next row tries again.
                if (main == m_plates.Count && MenuStatusParameterPlate.Instantiate(m_obj_status) is { } made)
                    m_plates.Add(made);
                if (main < m_plates.Count)
                    m_plates[main++].ChangeValue(row.Total, other, clicked, arg.ItemInfo?.ItemId ?? 0);
            }
            else
            {
                if (sub == m_sub_plates.Count && MenuStatusParameterInfo.Instantiate(m_obj_sub_status) is { } made)
                    m_sub_plates.Add(made);
                if (sub < m_sub_plates.Count)
                    m_sub_plates[sub++].ChangeValue(row.Total, clicked);
            }
        }
    }

    private static void ShowDetail(Arg arg, BasicParameterInfo row)
    {
        if (arg.IsInvalidRentalBody || arg.PvpRivalBasicParamList is not null)
            return; // nobody knows more of it
        MenuStatusDialog.Instantiate(new MenuStatusDialog.BasicParameterArg(row, arg.ItemInfo?.ItemId ?? 0, arg.ItemInfo is not null));
    }

    /// <summary>
    /// Button 1 looks for the skill whose raceParam is "tireGripAcc". A missing list or skill gives
    /// null, which hides the button and makes its tap do nothing.
    /// </summary>
    private SkillViewInfo? OtherParameter(int button) =>
        m_arg?.SkillViewInfoList?.Find(skill => skill.SkillMaster.raceParam == s_other_parameters.ElementAtOrDefault(button));

    /// <summary>Roller angle, pulling grip, brake.</summary>
    public void OnClickedOtherParameter(int button)
    {
        if (OtherParameter(button) is { } skill)
            MenuStatusDialog.Instantiate(new MenuStatusDialog.SkillArg(skill));
    }

    private void ShowPart(Arg arg)
    {
        if (arg.ItemInfo is { } item)
            MenuUtility.SetupIcon(
                m_icon,
                MenuUtility.ItemIconType.Rarity,
                item.InstanceId,
                item.ItemId,
                item.Rarity,
                item.Pit,
                text: "",
                is_checked: false,
                is_active: true,
                arg.Panel is { } panel
                    ? held =>
                        MenuUtility.OnHoldIcon(
                            held,
                            on_finished_inventory_info: null,
                            panel.CustomizeInstance,
                            panel.BodySkillSlotList,
                            panel.DressUpList,
                            panel.AwakeningSkillList,
                            panel.StyleOverLimitCount
                        )
                    : null,
                awakened_rank: item.Awakenedrank,
                ban: item.Ban
            );
        else
        {
            // No item here means the invalid rental body: it gets the plain body category icon,
            // and the click listeners are dropped so that a tap on it opens nothing.
            MenuUtility.SetupIconPartsCategory(m_icon, POSITION_BODY);
            m_icon.GetComponent<ButtonEx>()?.Clicked.RemoveAllListeners();
        }
        // Entry i says whether the part suits chassis mark i. With [true, false] and three marks,
        // mark 0 lights its on object, mark 1 its off object, and mark 2 neither.
        List<bool> fits = StatusUtility.CheckChassisType(arg.ItemInfo?.ItemId ?? 0);
        for (int i = 0; i < m_obj_propriety_chassis_on.Count; i++)
            m_obj_propriety_chassis_on[i].OrNull()?.SetActive(i < fits.Count && fits[i]);
        for (int i = 0; i < m_obj_propriety_chassis_off.Count; i++)
            m_obj_propriety_chassis_off[i].OrNull()?.SetActive(i < fits.Count && !fits[i]);
    }

    private void ShowScore(StatusViewInfo score, StatusViewInfo? compared)
    {
        // The total is rounded down, so 1234.9 counts as 1234, while the rank below is asked for
        // with the unrounded value.
        m_text_total.Text = ((int)MathF.Floor(score.CorrectionNum)).ToCommaString();
        // Taken from the shaped numbers: 120.5 against 118 puts "+2.5" in the up label, the
        // reverse "-2.5" in the down label, where the minus comes from the number itself. Equal
        // numbers, or nothing to compare with, empty both.
        float change = compared is null ? 0 : score.ShapeCorrectionNum - compared.ShapeCorrectionNum;
        m_text_total_up.ShowText(change > 0 ? $"+{change:G7}" : "");
        m_text_total_down.ShowText(change < 0 ? $"{change:G7}" : "");
        m_rank_image.ShowRank(StatusUtility.GetMachineBasicParamRank(0, score.CorrectionNum, score.Num, score.Correction));
    }
}
