/*
 * Offers the ways on from the own team's information: details, member list, battle history and
 * rental machine. The caller builds an Arg, adds its listeners to the event lists in it and passes
 * it to Instantiate, which keeps it and sets up the badge and the optional keys. Each key closes
 * the dialog and hands the matching list to CloseDialog as what comes afterwards.
 */
namespace Tavrin.Client.Menu;

/// <summary>The ways to what there is to know of the own team. The next screen comes when the dialog has gone.</summary>
public sealed class MenuTeamInfoDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamInfoDialog";

    public sealed class Arg(bool flag_badge_member_list, bool flag_active_history, bool flag_active_rental_body, RectTransform? parent)
    {
        public bool FlagBadgeMemberList { get; } = flag_badge_member_list;
        public bool FlagActiveHistory { get; } = flag_active_history;
        public bool FlagActiveRentalBody { get; } = flag_active_rental_body;
        public RectTransform? Parent { get; } = parent;
        /// <summary>
        /// The four lists belong to the caller's Arg and are read at the click. The dialog itself
        /// knows nothing of the screens behind them.
        /// </summary>
        public EventList OnDetail { get; } = new();
        public EventList OnMemberList { get; } = new();
        public EventList OnBattleHistory { get; } = new();
        public EventList OnRentalBody { get; } = new();
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_obj_badge_member_list = null!;

    [SceneData]
    private GameObject m_obj_history = null!;

    [SceneData]
    private GameObject m_obj_rental_body = null!;
    private Arg m_arg = null!;

    public static MenuTeamInfoDialog? Instantiate(Arg arg)
    {
        // Where no dialog could be opened the caller gets null, and nothing of the Arg is used.
        MenuTeamInfoDialog? made = OwnDialog.Open<MenuTeamInfoDialog>(TEMPLATE_PATH);
        if (made is null)
            return null;
        made.m_arg = arg;
        // Without a parent the dialog stays where its template puts it.
        if (arg.Parent != null)
            made.PlaceBelow(arg.Parent);
        made.m_obj_badge_member_list.SetActive(arg.FlagBadgeMemberList);
        made.m_obj_history.SetActive(arg.FlagActiveHistory);
        made.m_obj_rental_body.SetActive(arg.FlagActiveRentalBody);
        return made;
    }

    public void OnClickedButtonDetatil() => this.CloseDialog(m_animator, m_arg.OnDetail.Invoke);

    public void OnClickedButtonMemberList() => this.CloseDialog(m_animator, m_arg.OnMemberList.Invoke);

    public void OnClickedButtonBattleHistory() => this.CloseDialog(m_animator, m_arg.OnBattleHistory.Invoke);

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // No list is passed on here: closing leads nowhere else.
        this.CloseDialog(m_animator);
    }

    public void OnClickedButtonRentalBody()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        this.CloseDialog(m_animator, m_arg.OnRentalBody.Invoke);
    }
}
