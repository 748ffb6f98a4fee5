/*
 * Shows a player's PvP standing from one PvpInfo record. SetPvpInfo stores the record, chooses
 * between the panels for points, promotion series and grade limit, and hands over to SetBP,
 * SetPromoteLog or SetGradeLimit to fill the chosen one. Presses on the two buttons are passed on
 * as events, so the owner of the header decides what they open.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Where the player stands: the grade, and on the way to the next one the points, the series that decides it, or that it isn't
/// open yet.</summary>
public sealed class MenuPvpHeader : Component
{
    [SceneData]
    private MenuPvpSeasonImage m_season_image_header = null!;

    [SceneData]
    private ButtonEx m_button_regulation = null!;

    [SceneData]
    private ButtonEx m_button_reward = null!;

    [SceneData]
    private MenuPvpEmblemParent m_emblem_parent = null!;

    [SceneData]
    private Label m_text_grade_name = null!;

    [SceneData]
    private GameObject m_bp = null!;

    [SceneData]
    private Label m_text_bp = null!;

    [SceneData]
    private Label m_text_bp_next = null!;

    [SceneData]
    private Image m_image_bp_gauge = null!;

    [SceneData]
    private GameObject m_promotion = null!;

    /// <summary>One for each race of the series.</summary>
    [SceneData]
    private Image[] m_image_mark = [];

    [SceneData]
    private Sprite m_sprite_win = null!;

    [SceneData]
    private Sprite m_sprite_lose = null!;

    [SceneData]
    private GameObject m_go_grade_upper_limit = null!;

    [SceneData]
    private GameObject m_text_grade_upper_limit1 = null!;

    [SceneData]
    private Label m_text_grade_upper_limit1_date = null!;

    [SceneData]
    private GameObject m_image_grade_upper_limit2 = null!;

    public PvpInfo? PvpInfo { get; private set; }

    public event Action? onClickedRegulation,
        onClickedReward;

    protected override void OnCreated()
    {
        m_button_regulation.Clicked.AddListener(() => onClickedRegulation?.Invoke());
        m_button_reward.Clicked.AddListener(() => onClickedReward?.Invoke());
        // A record may have been set before this runs, and then it stays; otherwise the panels are
        // cleared of what the scene shows by default.
        if (PvpInfo is null)
            SetPvpInfo(null);
    }

    public void SetRegulationVisible(bool is_visible) => m_button_regulation.GameObject.SetActive(is_visible);

    public void SetRewardVisible(bool is_visible) => m_button_reward.GameObject.SetActive(is_visible);

    public void SetPvpInfo(PvpInfo? info)
    {
        PvpInfo = info;
        m_season_image_header.GameObject.SetActive(info is not null);
        // The three conditions exclude one another, and a null record meets none of them, so
        // without a record the panels are hidden. A limit status of 1 or 2 goes before the
        // promotion, whatever the latter says.
        m_bp.SetActive(info is { bpLimitStatus: 0, promotion: < 1 });
        m_promotion.SetActive(info is { bpLimitStatus: 0, promotion: >= 1 });
        m_go_grade_upper_limit.SetActive(info is { bpLimitStatus: 1 or 2 });
        if (info is null)
            return;
        m_season_image_header.SetSeasonId(info.seasonId);
        m_emblem_parent.SetEmblemAndLevel(info.emblemId, info.emblemLevel);
        m_text_grade_name.Text = GradeName(info.emblemName, info.emblemLevel);
        if (info.bpLimitStatus != 0)
            SetGradeLimit(info.bpLimitStatus, info.gradeOpenAt);
        else if (info.promotion < 1)
            SetBP(info);
        else
            SetPromoteLog(info.promotionLog);
    }

    /// <summary>
    /// Trailing blanks of the name are cut so that one space stands before the level: level 3 adds
    /// " 3", level 0 adds nothing.
    /// </summary>
    internal static string GradeName(string name, int level) => TextTable.GetText(name).TrimEnd() + (level >= 1 ? " " + level : "");

    private void SetGradeLimit(int limit, long open_at)
    {
        // Status 1 shows the text with the opening date, status 2 the image instead. The date is
        // written in both cases but stays hidden for 2.
        m_text_grade_upper_limit1.SetActive(limit == 1);
        m_text_grade_upper_limit1_date.GameObject.SetActive(limit == 1);
        m_image_grade_upper_limit2.SetActive(limit == 2);
        DateTime at = TimeUtility.ConvertLocalFromUnixTime(open_at);
        m_text_grade_upper_limit1_date.Text = TextTable.GetText(
            "TEXT_ID_PVP_HEADER_GRADE_LIMIT1_DATE",
            at.Year,
            at.Month,
            at.Day,
            at.Hour,
            at.Minute
        );
    }

    private void SetBP(PvpInfo info)
    {
        m_text_bp.Text = info.battlePoint.ToString();
        m_text_bp_next.Text = info.nextPromotionBattlePoint.ToString();
        // The second number is what is still lacking, so the whole way is the sum: 300 points with
        // 700 to go fill the gauge to 0.3. A sum of zero leaves it empty instead of dividing by
        // it.
        int all = info.battlePoint + info.nextPromotionBattlePoint;
        m_image_bp_gauge.FillAmount = all > 0 ? (float)info.battlePoint / all : 0;
    }

    private void SetPromoteLog(List<int> log)
    {
        // Runs over the marks, not the log: with three marks and a log of [1, 0] the first shows a
        // win, the second a loss, and the third is hidden. Entries beyond the last mark are passed
        // over.
        for (int i = 0; i < m_image_mark.Length; i++)
        {
            m_image_mark[i].GameObject.SetActive(i < log.Count);
            if (i < log.Count)
                m_image_mark[i].Sprite = log[i] != 0 ? m_sprite_win : m_sprite_lose;
        }
    }
}
