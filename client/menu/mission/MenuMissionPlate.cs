/*
 * Draws one mission as a plate and turns a press on its key into a callback. Instantiate builds a
 * plate from one of two templates, and ChangeInfo gives an existing plate another mission; both
 * keep their data in one Arg and end in UpdateView, which sets pose, texts, gauge, rewards and
 * key. The mission's status decides what is seen: OPEN can lead to the work, ACHIEVED takes the
 * reward, RECEIVED shows the finished stamp. An entrance needs two calls: FlagInAnimation freezes
 * the plate at the start of its clip, and StartAnimation with In lets it run.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using MissionRecord = Tavrin.Protocol.Records.MissionList;

namespace Tavrin.Client.Menu;

/// <summary>One mission: how far the player has come, what it pays, and a key that leads to the work or takes the reward.</summary>
public sealed class MenuMissionPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Mission/MenuMissionPlate",
        TEMPLATE_PATH_BEGINNER = "Menu/Mission/MissionBeginnerPlate";
    /// <summary>
    /// Compared directly with the status in the protocol's mission record, so these numbers can't
    /// be changed on this side alone.
    /// </summary>
    public const int OPEN = 0,
        ACHIEVED = 1,
        RECEIVED = 2;
    private const string STATE_NONE = "Mission_beginner_None",
        STATE_CLEAR = "Mission_beginner_Clear",
        STATE_GET = "Mission_beginner_Get",
        STATE_IN = "Mission_beginner_in",
        STATE_OUT = "Mission_beginner_out";

    public enum AnimationType
    {
        Get,
        In,
        Out,
        Num,
    }

    /// <summary>
    /// One mutable object per plate: ChangeInfo writes into it, and a pose that is still waiting
    /// reads its flag only when it runs.
    /// </summary>
    public sealed class Arg(
        MissionRecord? mission,
        Action<string>? on_challenge_scene,
        RectTransform? parent,
        bool flag_begginer,
        bool flag_in_animation
    )
    {
        public MissionRecord? MissionList { get; set; } = mission;
        public RectTransform? Parent { get; set; } = parent;
        public bool FlagBeginner { get; set; } = flag_begginer;
        public EventList<MissionRecord?> OnSelected { get; } = new();
        public Action<string>? OnChallengeScene { get; set; } = on_challenge_scene;

        /// <summary>Stands still before it comes in, until it is told to.</summary>
        public bool FlagInAnimation { get; set; } = flag_in_animation;
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Image m_image_plate = null!;

    /// <summary>Usual, achieved.</summary>
    [SceneData]
    private Sprite[] m_sprite_plate = [];

    [SceneData]
    private TextTableText m_text_info = null!;

    [SceneData]
    private Label m_text_gauge = null!;

    [SceneData]
    private IconParts[] m_icon_item = [];

    [SceneData]
    private Image m_obj_gauge = null!;

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private TextTableText m_text_button = null!;
    private Arg? m_arg;
    private Routine? m_wait;

    public MissionRecord? MissionList => m_arg?.MissionList;

    /// <summary>
    /// Adds no listener to OnSelected, so a plate takes no reward until ChangeInfo has been called
    /// as well.
    /// </summary>
    public static MenuMissionPlate? Instantiate(Arg? arg)
    {
        if (
            arg is null
            || Widget.Make<MenuMissionPlate>(arg.FlagBeginner ? TEMPLATE_PATH_BEGINNER : TEMPLATE_PATH, arg.Parent) is not { } made
        )
            return null;
        made.m_arg = arg;
        made.UpdateView(arg);
        return made;
    }

    public void ChangeInfo(
        MissionRecord? mission,
        Action<MissionRecord?> on_select,
        Action<string>? on_challenge_scene,
        bool flag_in_animation
    )
    {
        // Only a plate that didn't come from Instantiate lacks an Arg here. FlagBeginner isn't
        // updated below, as it belongs to the template that was built.
        m_arg ??= new Arg(mission, on_challenge_scene, parent: null, flag_begginer: false, flag_in_animation);
        m_arg.MissionList = mission;
        m_arg.FlagInAnimation = flag_in_animation;
        m_arg.OnChallengeScene = on_challenge_scene;
        // Plates are reused for other missions; without this a press would also report to the
        // listener of an earlier one.
        m_arg.OnSelected.RemoveAllListeners();
        m_arg.OnSelected.AddListener(on_select);
        UpdateView(m_arg);
    }

    private void UpdateView(Arg arg)
    {
        if (arg.MissionList is not { } mission)
            return;
        bool is_achieved = mission.status == ACHIEVED,
            has_way = mission.status == OPEN && !string.IsNullOrEmpty(mission.challengeScene);
        // A received mission starts its clip at time 1, the end, so the stamp is there at once
        // instead of being played again on each refresh.
        Pose(
            arg,
            mission.status switch
            {
                ACHIEVED => (STATE_CLEAR, 0f),
                RECEIVED => (STATE_GET, 1),
                _ => (STATE_NONE, 0),
            }
        );
        // Received missions stay only for beginners; elsewhere the plate hides itself, and the
        // rest needn't be filled in.
        GameObject.SetActive(mission.status is OPEN or ACHIEVED || mission.status == RECEIVED && arg.FlagBeginner);
        if (!GameObject.ActiveSelf)
            return;

        m_image_plate.Sprite = m_sprite_plate.ElementAtOrDefault(is_achieved ? 1 : 0);
        m_text_info.text = mission.missionTextId;
        m_text_gauge.Text = $"{((int)mission.count).ToCommaString()}/{((int)mission.clearCount).ToCommaString()}";
        // A goal of zero would divide by zero, so it gives an empty gauge. The count may pass the
        // goal: 7 of 5 is 1.4 and is cut to 1, while 2 of 5 fills 0.4.
        m_obj_gauge.FillAmount = mission.clearCount == 0 ? 0 : Math.Min(1, (float)mission.count / mission.clearCount);
        ShowRewards(arg, mission);
        m_obj_button.SetActive(is_achieved || has_way);
        m_text_button.text =
            is_achieved ? "TEXT_ID_ACCEPT"
            : has_way ? "TEXT_ID_CHALLANGE"
            : "";
        // The lock belongs to the way to the work. Once the mission is no longer open the key
        // takes a reward or is hidden, so a lock left from before has to go.
        if (has_way)
            MenuTutorialManager.UpdateViewLockObject(m_obj_button, MenuTutorialManager.ConvertSceneIdToButtonId(mission.challengeScene));
        else if (mission.status != OPEN)
            MenuTutorialManager.DestroyLockObject(m_obj_button);
    }

    private void Pose(Arg arg, (string state, float time) pose)
    {
        // Only the newest pose may be played; an older wait would otherwise put the state of a
        // former mission over it.
        CoroutineHelper.StopStaticCoroutine(m_wait);
        m_wait = MenuUtility.WaitActiveObject(
            m_animator.GameObject,
            () =>
            {
                // The entrance replaces the usual pose, held at its first frame by speed 0. The
                // flag is used up here, so a later refresh doesn't freeze the plate again.
                if (arg.FlagInAnimation)
                {
                    pose = (STATE_IN, 0);
                    m_animator.Speed = 0;
                    arg.FlagInAnimation = false;
                }
                m_animator.Play(pose.state, 0, pose.time);
            },
            wait_count: 0
        );
    }

    /// <summary>Beginners get one thing at a time: kits have a place of their own.</summary>
    private void ShowRewards(Arg arg, MissionRecord mission)
    {
        SimpleItem? first = mission.rewardList?.FirstOrDefault();
        for (int i = 0; i < m_icon_item.Length; i++)
        {
            // Usual plates put reward i into icon i: with two rewards and three icons the third is
            // hidden, and rewards beyond the icons aren't shown. Beginners see only the first
            // reward, in icon 1 if its category is unopened, else in icon 0.
            SimpleItem? item =
                !arg.FlagBeginner ? mission.rewardList?.ElementAtOrDefault(i)
                : first is not null && i == (ItemID.GetCategory(first.itemId) == Protocol.Definitions.Item.CATEGORY_UNOPENED ? 1 : 0)
                    ? first
                : null;
            m_icon_item[i].GameObject.SetActive(item is not null);
            if (item is not null)
                MenuUtility.SetupIcon(
                    m_icon_item[i],
                    MenuUtility.ItemIconType.Text,
                    instance_id: 0,
                    item.itemId,
                    item.rarity,
                    pit: -1,
                    MenuUtility.CountText(item.quantity),
                    is_checked: false,
                    !arg.FlagBeginner || mission.status != RECEIVED,
                    flag_no_frame: arg.FlagBeginner
                );
        }
    }

    public void StartAnimation(AnimationType type, Action? on_finished)
    {
        string? state = type switch
        {
            AnimationType.Get => STATE_GET,
            AnimationType.In => STATE_IN,
            AnimationType.Out => STATE_OUT,
            _ => null,
        };
        // A type without a clip still reports its end, so a caller that counts finished plates
        // doesn't wait forever.
        if (state is null)
        {
            on_finished?.Invoke();
            return;
        }
        // Undoes the speed 0 that the entrance pose left behind; without it the clip would stand
        // still.
        if (type == AnimationType.In)
            m_animator.Speed = 1;
        if (type == AnimationType.Get && m_arg?.FlagBeginner == true)
            SoundUtility.PlayMenuSE(OutGame_SE.Home_Getting_Present);
        MenuUtility.WaitAnimation(m_animator, state, layer_index: 0, Finish, flag_start: true);

        void Finish()
        {
            // The entrance took the place of the achieved pose, so that pose is restored before
            // the caller goes on.
            if (type == AnimationType.In && MissionList?.status == ACHIEVED)
                m_animator.Play(STATE_CLEAR);
            on_finished?.Invoke();
        }
    }

    public GameObject? GetButtonObject(int button_id) => button_id == Protocol.Definitions.Button.FUNC_CHALLENGE ? m_obj_button : null;

    /// <summary>
    /// Achieved missions hand themselves to OnSelected, open ones go to the work unless the
    /// tutorial lock takes the press, and received ones do nothing. The Arg can't be null past the
    /// first check, since the mission was read from it.
    /// </summary>
    public void OnClickedButton()
    {
        if (MissionList is not { } mission)
            return;
        if (mission.status == ACHIEVED)
        {
            m_arg!.OnSelected.Invoke(mission);
            SoundUtility.PlayMenuSE_NORMALDECIDE();
        }
        else if (
            mission.status == OPEN
            && !MenuTutorialManager.OnClickedButtonLock(MenuTutorialManager.ConvertSceneIdToButtonId(mission.challengeScene))
        )
            m_arg!.OnChallengeScene?.Invoke(mission.challengeScene);
    }

    /// <summary>
    /// The wait is a static coroutine, so it is stopped here by hand; its callback would otherwise
    /// reach for an animator that is gone.
    /// </summary>
    protected override void OnDestroyed() => CoroutineHelper.StopStaticCoroutine(m_wait);
}
