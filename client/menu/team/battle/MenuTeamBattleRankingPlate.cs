/*
 * Fills one row of a ranking list from the record in its Arg: a team with points, a racer with a
 * time, or a racer with season points. Instantiate makes the widget and SetArg stores the Arg and
 * calls UpdateView, which picks texts, pictures and buttons by the record's type and hands
 * PlayState to MenuUtility to set the animator. A row with FlagWaitSlideAnimation stands still
 * until one of the two slide methods runs it, clears the flag and draws the row again. Taps go
 * back to the caller through the Arg's callbacks.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The row of every ranking: a team in its battle, a racer by time, or a racer in a season's class.</summary>
public sealed class MenuTeamBattleRankingPlate : Component
{
    public enum PlateType
    {
        Invalid = -1,
        Team,
        RacerTimeAttack,
        RacerSeasonClass,
        Num,
    }

    public const string TEMPLATE_PATH = "Menu/Team/TeamBattleRankingPlate";
    /// <summary>
    /// BEYOND is the picture shared by rows without a valid place and rows past OutOfRangeRank.
    /// From FIRST_TEXT_RANK on a place is told in digits; places 1 to 3 have pictures of their own.
    /// </summary>
    private const int BEYOND = 1,
        FIRST_TEXT_RANK = 4;

    public sealed class Arg
    {
        /// <summary>A <see cref="TeamBattleHijackPeriodRanking"/>, <see cref="TimeAttackRank"/> or <see
        /// cref="SeasonClassRanking"/>.</summary>
        public object? Ranking { get; set; }
        /// <summary>
        /// Worked out from Ranking on each read, so the two can't disagree. A new kind of record
        /// needs a case here and in UpdateView, and in ProfileId if it is a racer.
        /// </summary>
        public PlateType PlateType =>
            Ranking switch
            {
                TeamBattleHijackPeriodRanking => PlateType.Team,
                TimeAttackRank => PlateType.RacerTimeAttack,
                SeasonClassRanking => PlateType.RacerSeasonClass,
                _ => PlateType.Invalid,
            };

        /// <summary>The last place that counts as one of the best: so far each has a badge.</summary>
        public int HigherRank { get; set; }
        public bool FlagOwn { get; set; }
        public Action<int>? OnClickedButtonDetailTeam { get; set; }
        public Action<string>? OnClickedButtonDetailRacer { get; set; }
        public RectTransform? Parent { get; set; }

        /// <summary>Stands at the start of its way in until that is played.</summary>
        public bool FlagWaitSlideAnimation { get; set; }
        public bool DarkFlg { get; set; }

        /// <summary>In place of the key for details.</summary>
        public bool UseInviteButton { get; set; }
        public Action<string>? OnClickedButtonInvite { get; set; }

        /// <summary>Places behind it are only "beyond"; 0 = all are told.</summary>
        public int OutOfRangeRank { get; set; }
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private UIImageContainer m_image_plate = null!;

    [SceneData]
    private Image m_emblem = null!;

    [SceneData]
    private Label m_text_name = null!,
        m_text_rank = null!,
        m_text_rank_plain = null!,
        m_text_point = null!;

    [SceneData]
    private RectTransform m_obj_my_plate = null!;

    [SceneData]
    private UIImageContainer m_image_rank = null!,
        m_image_rank_ef = null!;

    [SceneData]
    private ButtonEx m_button_detail = null!,
        m_button_invite = null!;

    [SceneData]
    private GraphicsGrayout m_graphics_grayout = null!;

    public Arg GetArg { get; private set; } = new();
    public ButtonEx GetButtonDetail => m_button_detail;
    public GraphicsGrayout getGraphicsGrayout => m_graphics_grayout;

    public static MenuTeamBattleRankingPlate? Instantiate(Arg arg)
    {
        MenuTeamBattleRankingPlate? made = Widget.Make<MenuTeamBattleRankingPlate>(TEMPLATE_PATH, arg.Parent);
        made?.SetArg(arg);
        return made;
    }

    /// <summary>
    /// Keeps the Arg itself, not a copy: startAnimation later clears FlagWaitSlideAnimation in the
    /// caller's object, so an Arg used again for another row no longer waits.
    /// </summary>
    public void SetArg(Arg arg)
    {
        GetArg = arg;
        UpdateView();
    }

    /// <summary>
    /// Empty for a team or no record; ShowRacer then hides the details key.
    /// </summary>
    private string ProfileId =>
        GetArg.Ranking switch
        {
            TimeAttackRank racer => racer.profileId,
            SeasonClassRanking racer => racer.profileId,
            _ => "",
        };

    /// <summary>
    /// Can be called again on a used row. With a null or unknown Ranking no case matches, and the
    /// texts stay as they were.
    /// </summary>
    public void UpdateView()
    {
        m_graphics_grayout.grayout = false;
        MenuUtility.WaitActiveObject(GameObject, PlayState);
        switch (GetArg.Ranking)
        {
            case TeamBattleHijackPeriodRanking team:
                ShowTeam(team);
                ShowRank(team.rank);
                break;
            case TimeAttackRank racer:
                // A time below 1 means none and is formatted as -1. For season points only a
                // negative total means none: -1 gives "--", while 0 is told as a number.
                ShowRacer(racer.userName, racer.userDisplayData, RaceUtility.RaceTimeToString(racer.time < 1 ? -1 : racer.time));
                ShowRank(racer.rank);
                break;
            case SeasonClassRanking racer:
                ShowRacer(
                    racer.userName,
                    racer.userDisplayData,
                    TextTable.GetText("TEXT_ID_TEAM_BATTLE_POINT", racer.racerPoint < 0 ? "--" : racer.racerPoint.ToCommaString())
                );
                ShowRank(racer.rank);
                break;
        }
        if (!GetArg.DarkFlg)
            return;
        // Colours are collected after the switch, when a MyPlate that ShowRacer may have created
        // is already in the row, and before the gray goes on, so that they are the normal ones.
        m_graphics_grayout.CollectInteractiveGraphicsColor();
        m_graphics_grayout.grayout = true;
    }

    /// <summary>
    /// Runs as a callback, so it checks that the row still exists and reads the Arg as it is by
    /// then.
    /// </summary>
    private void PlayState()
    {
        if (this == null)
            return;
        // Speed 0 holds the start of RankingSlide on layer 0 until startAnimation sets the speed
        // back to 1. Layer 1 carries the mark of the own row.
        m_animator.Speed = GetArg.FlagWaitSlideAnimation ? 0 : 1;
        m_animator.Play(GetArg.FlagWaitSlideAnimation ? "RankingSlide" : "TeamBattleRankingPlate_MyTeam_Off", 0);
        m_animator.Play(GetArg.FlagOwn ? "TeamBattleRankingPlate_MyTeam_On" : "TeamBattleRankingPlate_MyTeam_Off", 1);
    }

    /// <summary>
    /// A row may have shown a racer before, so the racer's plate and the invite key are hidden too.
    /// Unlike a racer's, the details key shows even on the own row.
    /// </summary>
    private void ShowTeam(TeamBattleHijackPeriodRanking team)
    {
        m_text_name.ShowText(team.name);
        m_obj_my_plate.GameObject.SetActive(false);
        m_emblem.GameObject.SetActive(true);
        MenuTeamManager.InstantiateTeamEmblem(m_emblem, team.emblem, team.shortName, TeamEmblemPlate.EmblemSize.Normal);
        m_text_point.Text = TextTable.GetText("TEXT_ID_TEAM_BATTLE_POINT", team.point.ToCommaString());
        m_button_detail.GameObject.SetActive(true);
        m_button_invite.GameObject.SetActive(false);
    }

    /// <summary>
    /// The name is told by a MyPlate inside the row, so the plain name label is emptied. An empty
    /// name hides the plate and creates none.
    /// </summary>
    private void ShowRacer(string name, UserDisplayData? shown, string value)
    {
        m_text_name.ShowText("");
        m_emblem.GameObject.SetActive(false);
        m_obj_my_plate.GameObject.SetActive(name.Length > 0);
        int plate = shown?.myPlateId ?? 0;
        int trophy = shown?.trophyId ?? 0;
        // A plate made for an earlier record is changed in place; a new one at each update would
        // pile up under m_obj_my_plate.
        if (m_obj_my_plate.ChildCount > 0 && m_obj_my_plate.GetChild(0).GetComponent<MyPlate>() is { } made)
            made.ChangeInfo(plate, trophy, name);
        else if (name.Length > 0)
            MyPlate.Instantiate(new MyPlate.Arg(plate, trophy, name, m_obj_my_plate));
        m_text_point.Text = value;
        // UseInviteButton picks which of the two keys may show; the own row has neither.
        m_button_detail.GameObject.SetActive(GetArg is { FlagOwn: false, UseInviteButton: false } && ProfileId.Length > 0);
        m_button_invite.GameObject.SetActive(GetArg is { FlagOwn: false, UseInviteButton: true });
        MenuTutorialManager.LookOff(m_button_invite.GameObject, GetArg.DarkFlg);
    }

    /// <summary>
    /// With HigherRank 10 and OutOfRangeRank 100, place 2 shows picture 3 without text, place 7
    /// picture 0 with "7" on the badge, place 50 only the plain "50", and place 101 picture BEYOND
    /// with "100+".
    /// </summary>
    private void ShowRank(int rank)
    {
        // The cast turns a negative place into a huge number, so one comparison sends negative and
        // too large places alike to plate 0.
        m_image_plate.Index = (uint)rank < m_image_plate.Count ? rank : 0;
        bool is_beyond = GetArg.OutOfRangeRank != 0 && rank > GetArg.OutOfRangeRank;
        int picture =
            rank < 1 || is_beyond ? BEYOND
            : rank < FIRST_TEXT_RANK ? rank + 1
            : 0;
        m_image_rank.Index = picture;
        m_image_rank_ef.Index = picture;
        string text =
            rank < 1 ? "--"
            : is_beyond ? GetArg.OutOfRangeRank + "+"
            : rank >= FIRST_TEXT_RANK ? rank.ToString()
            : "";
        // A place below 1 also passes the HigherRank test when that is 0 or more, so its "--"
        // stands on the badge.
        bool has_badge = is_beyond || rank <= GetArg.HigherRank;
        m_image_rank.GameObject.SetActive(has_badge);
        m_text_rank.ShowText(has_badge ? text : "");
        m_text_rank_plain.ShowText(has_badge ? "" : text);
    }

    public void StartSlideAnimation(Action? on_finished) => startAnimation("RankingSlide", on_finished);

    public void StartSlideDownAnimation(Action? on_finished) => startAnimation("RankingSlide_Down", on_finished);

    /// <summary>
    /// Speed goes back to 1 because PlayState may have stopped it. The flag is cleared before
    /// UpdateView runs at the end, or PlayState would put the row back to the start of its way in.
    /// </summary>
    private void startAnimation(string state, Action? on_finished) =>
        MenuUtility.WaitActiveObject(
            GameObject,
            () =>
            {
                m_animator.Speed = 1;
                GetArg.FlagWaitSlideAnimation = false;
                MenuUtility.WaitAnimation(
                    m_animator,
                    state,
                    layer_index: 0,
                    () =>
                    {
                        UpdateView();
                        on_finished.SafeInvoke();
                    },
                    flag_start: true
                );
            },
            flag_start: true,
            3
        );

    /// <summary>In a window, where a whole row leaves no room for the name.</summary>
    public void ShowOnlyWho()
    {
        // Holds through later updates: these set only the label's text and the key's own active
        // state, which is why the key's parent is hidden and not the key.
        m_text_point.GameObject.SetActive(false);
        m_button_detail.Transform.Parent!.GameObject.SetActive(false);
    }

    public void SetDetailButtonInteractable(bool flag) => m_button_detail.IsInteractable = flag;

    public void OnClickedButtonDetail()
    {
        if (GetArg.Ranking is TeamBattleHijackPeriodRanking team)
            GetArg.OnClickedButtonDetailTeam?.Invoke(team.userTeamId);
        else
            GetArg.OnClickedButtonDetailRacer?.Invoke(ProfileId);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonInvite()
    {
        GetArg.OnClickedButtonInvite?.Invoke(ProfileId);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
