/*
 * Shows one racer as a ranking row and plays its motions. Instantiate makes the row and
 * ChangeParameter fills it; that can be called again for another racer, so the nested trophy and
 * class widgets are reused when they exist. ShowOrder, ShowRacer and ShowClass each fill one part,
 * and Wire sets up the keys. ChangeAnimation starts a motion, which OnUpdate watches until it has
 * ended and then reports through OnEndAnimation. ListIndex is what the callbacks get, so it must
 * follow the row when the list is reordered.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A racer in a ranking: place, name, machine, class or team, and what the ranking counts. Rows can move when a place
/// changes.</summary>
public sealed class UserCupRacerPlate : Component
{
    /// <summary>
    /// Point and Time both read winningPoint, as points or as a race time; with Speed both texts
    /// stay empty.
    /// </summary>
    public enum ResultType
    {
        Point,
        Time,
        Speed,
    }

    /// <summary>
    /// The names are passed to the animator as state names, so renaming one here breaks its motion
    /// unless the animator is changed too.
    /// </summary>
    public enum AnimState
    {
        Racer_Stay,
        Racer_In,
        Racer_Out,
        Racer_Down,
        Racer_Up,
    }

    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupRacerPlate";

    public struct BaseParams
    {
        public int ListIndex;
        public RectTransform? Parent;
    }

    public sealed class SetupParams
    {
        public UserCupEntry? Data;
        public bool IsRankDisp;

        /// <summary>Worse places are a plain number, without an emblem.</summary>
        public int RankLimit;
        public ResultType ResultType;

        /// <summary>Both get the row's index; without one its key isn't there.</summary>
        public Action<int>? OnProfile,
            OnDetail;

        /// <summary>Its emblem stands in place of the class.</summary>
        public Team? TeamData;
        public bool IsInVisibleBaseObject,
            IsInVisibleRaceOrder,
            IsInVisibleTimeRanking;
        public BaseParams Base;
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private GameObject m_is_player = null!;

    [SceneData]
    private GameObject m_obj_race_order = null!;

    [SceneData]
    private UIImageContainer m_race_order_image = null!;

    /// <summary>Places without a picture of their own.</summary>
    [SceneData]
    private Label m_text_race_order = null!;

    [SceneData]
    private RectTransform m_racer_class_node = null!;

    [SceneData]
    private Image m_team_emblem_plate = null!;

    [SceneData]
    private Label m_racer_name = null!;

    [SceneData]
    private RectTransform m_trophy = null!;

    [SceneData]
    private Image m_my_plate = null!;

    [SceneData]
    private Label m_machine_name = null!;

    [SceneData]
    private GameObject m_time_ranking_obj = null!;

    [SceneData]
    private Label m_race_time_text = null!;

    [SceneData]
    private Label m_potential_text = null!;

    [SceneData]
    private ButtonEx m_profile_button = null!;

    [SceneData]
    private ButtonEx m_detail_button = null!;
    private ClassLayout? m_class_layout;
    private bool m_is_moving;

    public int ListIndex { get; set; }

    /// <summary>Once a motion has ended.</summary>
    public Action<int>? OnEndAnimation { get; set; }

    public static UserCupRacerPlate? Instantiate(SetupParams setup)
    {
        UserCupRacerPlate? made = Widget.Make<UserCupRacerPlate>(TEMPLATE_PATH);
        made?.ChangeParameter(setup);
        return made;
    }

    public void ChangeParameter(SetupParams setup)
    {
        this.PlaceBelow(setup.Base.Parent);
        ListIndex = setup.Base.ListIndex;
        // Without an entry the row is only placed and numbered; everything else stays as it was.
        if (setup.Data is not { } entry)
            return;
        m_obj_base.SetActive(!setup.IsInVisibleBaseObject);
        m_obj_race_order.SetActive(!setup.IsInVisibleRaceOrder);
        m_time_ranking_obj.SetActive(!setup.IsInVisibleTimeRanking);
        m_is_player.SetActive(entry.isMine);
        ShowOrder(setup.IsRankDisp ? entry.rank : 0, setup.RankLimit);
        ShowRacer(entry);
        m_race_time_text.ShowText(setup.ResultType == ResultType.Time ? RaceUtility.RaceTimeToString(entry.winningPoint) : "");
        m_potential_text.ShowText(
            setup.ResultType == ResultType.Point ? TextTable.GetText("TEXT_ID_ENTRY_HOME_PROGRESS_POINT_1", entry.winningPoint) : ""
        );
        MenuTeamManager.InstantiateTeamEmblem(
            m_team_emblem_plate,
            setup.TeamData?.emblem,
            setup.TeamData?.shortName,
            TeamEmblemPlate.EmblemSize.Normal
        );
        m_team_emblem_plate.GameObject.SetActive(setup.TeamData is not null);
        ShowClass(setup.TeamData is null ? entry.machine?.classLevel?.image : null);
        Wire(m_profile_button, setup.OnProfile);
        Wire(m_detail_button, setup.OnDetail);
    }

    private void ShowOrder(int rank, int limit)
    {
        // With a limit of 10 and 4 pictures, place 3 shows picture 3, place 7 shows picture 0 with
        // "7" written as text, and place 12 only the text "12". Picture 0 is thus kept for places
        // without one of their own.
        bool has_emblem = rank > 0 && rank <= limit,
            has_picture = has_emblem && rank < m_race_order_image.Count;
        m_race_order_image.GameObject.SetActive(has_emblem);
        if (has_emblem)
            m_race_order_image.Index = has_picture ? rank : 0;
        m_text_race_order.ShowText(rank > 0 && !has_picture ? rank.ToString() : "");
    }

    private void ShowRacer(UserCupEntry entry)
    {
        UserDisplayData? shown = entry.machine?.userDisplayData;
        m_racer_name.Text = entry.userName;
        m_machine_name.Text = entry.machine?.name ?? "";
        int trophy = shown?.trophyId ?? 0;
        // The node is hidden for no trophy and for the NPC default, but the plate below is filled
        // all the same.
        m_trophy.GameObject.SetActive(trophy is not (0 or Protocol.Definitions.Item.DEFAULT_ITEM_NPC_TROPHY_ID));
        // A second run finds the plate made by the first and changes it, rather than adding
        // another child.
        if (m_trophy.ChildCount > 0 && m_trophy.GetChild(0).GetComponent<TrophyPlate>() is { } plate)
            plate.ChangeInfo(trophy);
        else
            TrophyPlate.Instantiate(new TrophyPlate.Arg(trophy, m_trophy));
        // Hidden first, so that a reused row doesn't go on showing the former racer's plate during
        // the loading.
        m_my_plate.GameObject.SetActive(false);
        MenuUtility.LoadMyPlateSprite(m_my_plate, shown?.myPlateId ?? 0, IconSpriteType.Large);
    }

    private void ShowClass(string? image)
    {
        m_racer_class_node.GameObject.SetActive(!string.IsNullOrEmpty(image));
        if (string.IsNullOrEmpty(image))
            return;
        // Fill is only needed once, when the layout is made; later images go into the same layout.
        if (m_class_layout.IsAlive())
            m_class_layout.ChangeInfo(image);
        else if ((m_class_layout = ClassLayout.Instantiate(new ClassLayout.Arg(image, m_racer_class_node)))?.RectTransform is { } emblem)
            emblem.Fill();
    }

    private void Wire(ButtonEx key, Action<int>? action)
    {
        key.GameObject.SetActive(action is not null);
        // ListIndex is read at the click, not here: a row wired at 4 and later set to 3 reports 3.
        key.Clicked.SetListener(action is null ? null : () => action(ListIndex));
    }

    public void ChangeAnimation(AnimState new_state, float normalizedTime)
    {
        m_animator.Play(new_state.ToString(), 0, normalizedTime);
        m_is_moving = true;
    }

    protected override void OnUpdate()
    {
        // A normalized time of 1 means the state has played through once.
        if (!m_is_moving || m_animator.GetState(0).NormalizedTime < 1)
            return;
        // Cleared before the callback, which may call ChangeAnimation; the other way round the new
        // motion's end would go unnoticed.
        m_is_moving = false;
        OnEndAnimation?.Invoke(ListIndex);
    }
}
