/*
 * Draws one stage on the map and plays its unlocking and its stars. Instantiate attaches an Arg
 * and ChangeInfo fills the icon from it; later updates pass through ChangeInfo again, which keeps
 * Arg, challenge list and view in step. A stage without a place on the map hides its icon. Stars
 * are created on first use below their slots and hold their own met flag, so a star that is
 * already lit isn't animated twice. The animation methods call on_finished even when there is
 * nothing to play, since callers chain their next step to it.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

/// <summary>A stage on its map: who races there, how far the player has come, and whether it is open.</summary>
public sealed class MenuWorldStageIcon : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldStageIcon";
    /// <summary>
    /// Names of animator states, so they must match those in the template.
    /// </summary>
    private const string LOCKED = "IconLock",
        UNLOCKED = "IconUnLock",
        NEW = "IconNew_Loop";

    /// <summary>
    /// Shared with the caller and mutable: ChangeInfo writes the new stage into this same object,
    /// and OnSelected later reports the stage found in it.
    /// </summary>
    public sealed class Arg(RaceWorldStage? stage_data, bool flag_timeattack, RectTransform? parent)
    {
        public RaceWorldStage? StageData { get; set; } = stage_data;
        public bool FlagTimeAttack { get; set; } = flag_timeattack;
        public RectTransform? Parent { get; set; } = parent;
        public EventList<RaceWorldStage?> OnSelected { get; } = new();
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_obj_normal = null!;

    [SceneData]
    private Image m_image_character_normal = null!;

    [SceneData]
    private GameObject m_obj_level_normal = null!;

    [SceneData]
    private Label m_text_level_title_normal = null!;

    [SceneData]
    private Label m_text_level_normal = null!;

    [SceneData]
    private GameObject m_obj_clear_normal = null!;

    [SceneData]
    private GameObject m_obj_new_normal = null!;

    [SceneData]
    private GameObject m_obj_boss = null!;

    [SceneData]
    private Image m_image_character_boss = null!;

    [SceneData]
    private GameObject m_obj_level_boss = null!;

    [SceneData]
    private Label m_text_level_title_boss = null!;

    [SceneData]
    private Label m_text_level_boss = null!;

    [SceneData]
    private GameObject m_obj_clear_boss = null!;

    [SceneData]
    private GameObject m_obj_new_boss = null!;

    [SceneData]
    private GameObject m_obj_talk = null!;

    /// <summary>How much is left of a talk's mark when it was heard.</summary>
    private const float HEARD = 0.5f;

    [SceneData]
    private GameObject m_obj_level = null!;

    [SceneData]
    private GameObject m_obj_lock = null!;

    [SceneData]
    private GameObject m_obj_new = null!;

    [SceneData]
    private RectTransform[] m_obj_challenge_list = [];

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private GameObject m_obj_challenge_unlock = null!;

    [SceneData]
    private Label[] m_text_challenge_unlock = [];

    [SceneData]
    private GameObject m_obj_ranking_icon = null!;
    private Arg? m_arg;
    /// <summary>
    /// Belongs to the current StageData; ShowStars counts the met challenges against it.
    /// </summary>
    private List<RaceWorldStageChallengeMaster> m_stage_challenge_master = [];

    /// <summary>
    /// 0 while the icon has no stage.
    /// </summary>
    public int StageId => m_arg?.StageData?.raceWorldStageId ?? 0;

    public static MenuWorldStageIcon? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuWorldStageIcon>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // Must be set before ChangeInfo, which does nothing without it.
        made.m_arg = arg;
        made.ChangeInfo(arg.StageData, arg.FlagTimeAttack);
        return made;
    }

    public void ChangeInfo(RaceWorldStage? stage_data, bool flag_timeattack)
    {
        if (m_arg is null)
            return;
        m_arg.StageData = stage_data;
        m_arg.FlagTimeAttack = flag_timeattack;
        // Fetched before UpdateView, because the stars are counted with it. No stage or no master
        // data gives an empty list.
        m_stage_challenge_master = stage_data is null ? [] : MenuWorldManager.GetStageChallengeMaster(stage_data.raceWorldStageId) ?? [];
        UpdateView(m_arg);
    }

    /// <summary>How the same stage stands after a race.</summary>
    public void Renew(RaceWorldStage stage) => ChangeInfo(stage, m_arg?.FlagTimeAttack == true);

    private void UpdateView(Arg arg)
    {
        // Without stage data or a position the whole icon is switched off; a later ChangeInfo with
        // both turns it on again.
        if (arg.StageData is not { } stage || MasterDataHolder.RaceWorldStagePosition?.GetData(stage.raceWorldStageId) is not { } place)
        {
            GameObject.SetActive(false);
            return;
        }
        Transform.LocalPosition = new(MenuWorldSelectStage.PlaceOf(place), 0);
        Transform.LocalScale = System.Numerics.Vector3.One;
        GameObject.SetActive(true);

        RaceWorldStageMaster? master = MasterDataHolder.RaceWorldStage?.GetWorldStage(stage.raceWorldStageId);
        // Without a master row, is_normal and is_boss are both false and the talk mark is off too,
        // so none of the three forms is shown.
        bool is_normal = master?.stageType == STAGE_TYPE_RACE,
            is_boss = master?.stageType == STAGE_TYPE_BOSS_RACE;
        // A locked stage never counts as new, whatever its newStatus says.
        bool is_clear = stage.clearStatus == STAGE_CLEAR_STATUS_CLEARED,
            is_open = stage.unlockStatus == STAGE_UNLOCK_STATUS_UNLOCK,
            is_new = is_open && stage.newStatus == STAGE_NEW_STATUS_NEW;
        int level = MenuWorldManager.GetClearStageLevelMax(stage);
        m_obj_normal.SetActive(is_normal);
        m_obj_boss.SetActive(is_boss);
        m_obj_talk.SetActive(master?.stageType == STAGE_TYPE_CONVERSATION);
        // The CanvasGroup is added on the first call and found again on later ones.
        m_obj_talk.GetOrAddComponent<CanvasGroup>().Alpha = is_clear ? HEARD : 1;
        string face = master is null ? "" : $"World_Icn_{master.npcImageId}_Round";
        // The form that isn't shown gets an empty name, so the face is asked for once and not
        // twice.
        LoadFace(m_image_character_normal, is_normal ? face : "");
        LoadFace(m_image_character_boss, is_boss ? face : "");
        KeyTouch.Set(m_obj_button, is_new && !is_clear); // the next step on this map
        m_obj_new_normal.SetActive(is_normal && is_new);
        m_obj_new_boss.SetActive(is_boss && is_new);
        // The level gives way to the new mark and needs a cleared level: open, no longer new and
        // level 3 shows it, level 0 doesn't.
        m_obj_level_normal.SetActive(is_normal && is_open && !is_new && level > 0);
        m_obj_level_boss.SetActive(is_boss && is_open && !is_new && level > 0);
        m_obj_clear_normal.SetActive(is_clear);
        m_obj_clear_boss.SetActive(is_clear);
        // Both forms get the same texts, since just one of them is visible. Once the stage is
        // cleared they turn yellow through a colour tag.
        m_text_level_title_normal.Text = m_text_level_title_boss.Text = Colored(TextTable.GetText("TEXT_ID_LEVEL"));
        m_text_level_normal.Text = m_text_level_boss.Text = Colored(level.ToString());
        m_obj_ranking_icon.SetActive(arg.FlagTimeAttack);
        // Talks skip this, so no star is created for them.
        if (is_normal || is_boss)
            ShowStars(stage);
        UpdateLock(stage);

        string Colored(string text) => is_clear ? $"<color=#ffff00>{text}</color>" : text;
    }

    private static void LoadFace(Image image, string name) =>
        MenuUtility.LoadSprite(image, MenuWorldSelectMap.BUNDLE_WORLD, "Texture/", name);

    // Locks

    private void UpdateLock(RaceWorldStage stage)
    {
        // The number is looked up for the status LOCK alone, whereas the lock itself appears for
        // everything but UNLOCK. Of several matching conditions the last row counts, and none
        // gives 0, which hides the number.
        int needed = stage.unlockStatus == STAGE_UNLOCK_STATUS_LOCK ? GetStageUnlockChallengeNum(stage.raceWorldStageId) : 0;
        SetActiveLock(stage.unlockStatus != STAGE_UNLOCK_STATUS_UNLOCK);
        m_obj_challenge_unlock.SetActive(needed >= 1);
        // One label for each digit, units first: 12 puts 2 into the first label and 1 into the
        // second, while 7 leaves the second empty.
        if (m_text_challenge_unlock.Length > 0)
            m_text_challenge_unlock[0].Text = (needed % 10).ToString();
        if (m_text_challenge_unlock.Length > 1)
            m_text_challenge_unlock[1].ShowText(needed > 9 ? (needed / 10).ToString() : "");
    }

    /// <summary>Challenges of the map that must be met before the stage opens.</summary>
    internal static int GetStageUnlockChallengeNum(int stage_id) =>
        MasterDataHolder
            .RaceWorldStageUnlockCondition?.Rows.LastOrDefault(row =>
                row.raceWorldStageId == stage_id && row.unlockType == STAGE_UNLOCK_TYPE_CLEARED_CHALLENGE_NUM
            )
            ?.value
        ?? 0;

    public void SetActiveLock(bool flag_lock)
    {
        // The state is played once the animator's object is active. The stage is looked at only
        // then, so a change made while waiting is taken into account.
        MenuUtility.WaitActiveObject(m_animator.GameObject, () =>
        {
            // A start time of 1 jumps to the end of the state, so a locked or cleared stage
            // appears settled without playing its movement. An open stage that isn't cleared plays
            // NEW.
            if (flag_lock)
                m_animator.Play(LOCKED, 0, 1);
            else if (MenuWorldManager.CheckStageClear(m_arg?.StageData))
                m_animator.Play(UNLOCKED, 0, 1);
            else
                m_animator.Play(NEW, 0);
        });
    }

    public void StartAnimationUnlock(Action? on_finished)
    {
        // Nothing to unlock, but the caller's chain must go on.
        if (m_arg is null)
        {
            on_finished?.Invoke();
            return;
        }
        SoundUtility.PlayMenuSE(OutGame_SE.Velkr_World_Unlock_New_Stage);
        MenuUtility.WaitAnimation(
            m_animator,
            UNLOCKED,
            layer_index: 0,
            () =>
            {
                // If the icon is gone after the first animation, the second can't be played;
                // on_finished still has to run, or the sequence behind it would stop.
                if (IsDestroyed)
                    on_finished?.Invoke();
                else
                    MenuUtility.WaitAnimation(m_animator, NEW, layer_index: 0, on_finished, flag_start: true);
            },
            flag_start: true
        );
    }

    // Stars: one for each challenge that is met.

    private void ShowStars(RaceWorldStage stage)
    {
        // Stars fill from the left, whichever challenges were met: a count of 2 on three slots
        // lights 0 and 1 and leaves 2 dark.
        int count = MenuWorldManager.GetClearStageChallengeCount(stage, m_stage_challenge_master);
        for (int i = 0; i < m_obj_challenge_list.Length; i++)
            StarOf(i)?.ChangeInfo(i < count);
    }

    /// <summary>
    /// The cast turns a negative index into a huge number, so one comparison rejects both ends: -1
    /// becomes 4294967295. An existing star in the slot is reused, so repeated calls don't pile up
    /// stars.
    /// </summary>
    private MenuWorldStageIconStar? StarOf(int index) =>
        (uint)index >= (uint)m_obj_challenge_list.Length
            ? null
            : m_obj_challenge_list[index].FirstChild<MenuWorldStageIconStar>()
                ?? MenuWorldStageIconStar.Instantiate(new MenuWorldStageIconStar.Arg(flag_clear: false, m_obj_challenge_list[index]));

    /// <summary>Stars up to this one come, those that aren't there yet.</summary>
    public void StartAnimationChallenge(int index, Action? on_finished)
    {
        // The loop below calls on_finished from its round for index, so cases that can't be played
        // have to report here.
        if (index < 0 || m_arg?.StageData is null || m_obj_challenge_list.Length == 0)
        {
            on_finished?.Invoke();
            return;
        }
        for (int i = 0; i <= index; i++)
        {
            // The callback goes with the star at index alone and so runs once. For index 2 with
            // star 0 already lit, stars 1 and 2 come together and the second of them reports. If
            // the star at index is lit or its slot doesn't exist, the callback runs straight away.
            Action? finished = i == index ? on_finished : null;
            if (StarOf(i) is { } star && !star.CheckFlagClear())
                star.StartAnimation(finished);
            else
                finished?.Invoke();
        }
    }

    /// <summary>
    /// Hands over the stage held at the moment of the click, so a renewed icon reports its new
    /// data.
    /// </summary>
    public void OnClickedButton() => m_arg?.OnSelected.Invoke(m_arg.StageData);

    public GameObject? GetButtonObject(int button_id) => button_id == Protocol.Definitions.Button.WORLD_STAGE_TOP ? m_obj_button : null;

    public GameObject GetLevelObject() => m_obj_level;

    public GameObject GetLockObject() => m_obj_lock;

    public GameObject GetNewObject() => m_obj_new;
}

/// <summary>A star of a stage: one of its challenges is met.</summary>
public sealed class MenuWorldStageIconStar : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldStageIconStar";

    public sealed class Arg(bool flag_clear, RectTransform? parent)
    {
        public bool FlagClear { get; set; } = flag_clear;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Animator m_animator = null!;
    private Arg? m_arg;
    /// <summary>
    /// Set by StartAnimation and cleared when the animation has ended; it tells a star that is just
    /// coming from one that has long been there.
    /// </summary>
    private bool m_flag_animation;

    public static MenuWorldStageIconStar? Instantiate(Arg arg)
    {
        MenuWorldStageIconStar? made = Widget.Make<MenuWorldStageIconStar>(TEMPLATE_PATH, arg.Parent);
        // The star keeps the state of its template until ChangeInfo or StartAnimation is called.
        if (made is not null)
            made.m_arg = arg;
        return made;
    }

    public bool CheckFlagClear() => m_arg?.FlagClear == true;

    public void ChangeInfo(bool flag_clear)
    {
        if (m_arg is null)
            return;
        // The flag has to be written first, because SetAnimation reads it to choose between hiding
        // and showing.
        m_arg.FlagClear = flag_clear;
        SetAnimation(null);
    }

    public void StartAnimation(Action? on_finished)
    {
        // Without an Arg there is no flag to set, but SetAnimation still passes on_finished on.
        if (m_arg is not null)
        {
            m_arg.FlagClear = true;
            m_flag_animation = true;
        }
        SetAnimation(on_finished);
    }

    private void SetAnimation(Action? on_finished)
    {
        if (!CheckFlagClear())
        {
            // An unmet star is hidden; one that has no Arg yet stays visible.
            GameObject.SetActive(m_arg is null);
            on_finished?.Invoke();
            return;
        }
        GameObject.SetActive(true);
        // Copied because the callback below may run later, and sound and movement have to agree on
        // the same answer.
        bool comes = m_flag_animation;
        if (comes)
            SoundUtility.PlayMenuSE(OutGame_SE.Velkr_World_Get_Star);
        MenuUtility.WaitActiveObject(m_animator.GameObject, () =>
        {
            // A coming star plays from the start at normal speed. One already earned is placed at
            // the end with speed 0, which holds the last picture.
            m_animator.Speed = comes ? 1 : 0;
            m_animator.Play("IconStar", 0, comes ? 0 : 1);
            MenuUtility.WaitAnimation(m_animator, "IconStar", 0, () =>
            {
                m_flag_animation = false;
                on_finished?.Invoke();
            });
        });
    }
}
