/*
 * Lets the player pick between the registered time and a new one. Setup gives the two
 * RankingResultPlates their data and OnClickedRankingResultPlate as callback, then calls that
 * method itself to mark the first choice. A tap on a plate moves the choice; a tap on the button
 * passes it to OnRecord together with an action that closes the dialog. The caller decides when to
 * run that action, and OnFinished is handed on with the closing.
 */
namespace Tavrin.Client.Menu;

/// <summary>Asks which of two times counts for the team: the one that is registered, or the new one.</summary>
public sealed class TeamTimeDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamTimeDialog";

    public sealed class Arg
    {
        /// <summary>Of the registered time, and of the race just run.</summary>
        public string CourseName = "",
            LastCourseName = "";
        public int ThisTimeRecord,
            LastTimeRecord;
        public UserCupRacerPlate.SetupParams ThisSetupParams = new(),
            LastSetupParams = new();
        public RankingResultPlate.Type ChosenAtFirst = RankingResultPlate.Type.Recorded;

        /// <summary>Gets what closes the dialog: it stays until then.</summary>
        public Action<RankingResultPlate.Type, Action>? OnRecord;
        public Action? OnFinished;
    }

    [SceneData]
    private Label m_text_title = null!,
        m_text_detail = null!;

    [SceneData]
    private TextTableText m_text_button = null!;

    [SceneData]
    private Animator m_animator = null!;

    /// <summary>The registered one, the new one.</summary>
    [SceneData]
    private RankingResultPlate[] m_ranking_result_plate_list = [];
    private Arg m_arg = null!;
    private RankingResultPlate.Type m_type;

    public static TeamTimeDialog? Instantiate(Arg arg)
    {
        TeamTimeDialog? made = OwnDialog.Open<TeamTimeDialog>(TEMPLATE_PATH);
        made?.Setup(arg);
        return made;
    }

    private void Setup(Arg arg)
    {
        m_arg = arg;
        m_text_title.Text = TextTable.GetText("TEXT_ID_TIME") + TextTable.GetText("TEXT_ID_PLOFILE_REGISTRATION");
        m_text_detail.Text =
            $"{TextTable.GetText("TEXT_ID_TEAM_BATTLE_RECORD_DETAIL")}\n{MenuUtility.GetColorText(TextTable.GetText("TEXT_ID_TEAM_BATTLE_RECORD_DETAIL_SUPPLEMENT"), "C42A1B")}";
        // The names cross over: CourseName goes with LastSetupParams, the registered time, and
        // LastCourseName with ThisSetupParams, the new one. A plate's position in the list must
        // equal its Type, since the choice is found by index.
        m_ranking_result_plate_list[0]
            .setParams(RankingResultPlate.Type.Recorded, arg.CourseName, arg.LastSetupParams, OnClickedRankingResultPlate);
        m_ranking_result_plate_list[1]
            .setParams(RankingResultPlate.Type.New, arg.LastCourseName, arg.ThisSetupParams, OnClickedRankingResultPlate);
        // Sets the button's text and the marks of both plates, which setParams leaves alone.
        OnClickedRankingResultPlate(arg.ChosenAtFirst);
    }

    /// <summary>
    /// New is 1, so it marks the second plate and unmarks the first. A type other than New gives
    /// the button the text for not recording.
    /// </summary>
    public void OnClickedRankingResultPlate(RankingResultPlate.Type type)
    {
        m_type = type;
        m_text_button.text = type == RankingResultPlate.Type.New ? "TEXT_ID_RECORD" : "TEXT_ID_NOT_RECORD";
        for (int i = 0; i < m_ranking_result_plate_list.Length; i++)
            m_ranking_result_plate_list[i].Choice = i == (int)type;
    }

    public void OnClickedButton()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_arg.OnRecord?.Invoke(m_type, () => this.CloseDialog(m_animator, m_arg.OnFinished));
    }
}

/// <summary>One of the two times, with its course and the place that it would have.</summary>
public sealed class RankingResultPlate : Component
{
    public enum Type
    {
        /// <summary>
        /// Recorded and New are also indexes into the dialog's list of plates, so their values 0
        /// and 1 must stay.
        /// </summary>
        Recorded,
        New,
        Num,
        Invalid,
    }

    [SceneData]
    private UIImageContainer m_image_ranking_icon = null!;

    [SceneData]
    private Label m_text_course_name = null!,
        m_text_ranking = null!;

    [SceneData]
    private UserCupRacerPlate m_user_cup_racer_plate = null!;

    [SceneData]
    private GameObject m_obj_choice = null!;

    /// <summary>Of a team only the best time on a course counts.</summary>
    [SceneData]
    private GameObject m_obj_spare = null!;
    private Type m_type;
    private Action<Type>? m_on_clicked;

    public bool Choice
    {
        set => m_obj_choice.SetActive(value);
    }

    public void setParams(Type type, string course_name, UserCupRacerPlate.SetupParams setup, Action<Type> on_clicked)
    {
        m_type = type;
        m_on_clicked = on_clicked;
        // Missing Data counts as place 0: no picture, no text, and m_obj_spare on. With 3
        // pictures, place 2 shows picture 1, while place 5 has no picture and is told as text.
        int rank = setup.Data?.rank ?? 0;
        bool has_picture = rank > 0 && rank <= m_image_ranking_icon.Count;
        m_image_ranking_icon.GameObject.SetActive(has_picture);
        m_image_ranking_icon.Index = rank - 1;
        m_text_ranking.ShowText(has_picture || rank < 1 ? "" : TextTable.GetText("TEXT_ID_RANK_TH", rank));
        m_obj_spare.SetActive(rank < 1);
        m_text_course_name.Text = course_name;
        m_user_cup_racer_plate.ChangeParameter(setup);
    }

    public void OnclickedPlate() => m_on_clicked?.Invoke(m_type);
}
