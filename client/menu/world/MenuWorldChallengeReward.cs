/*
 * Shows one challenge of a world stage as a line of text, an icon with the first reward, and a
 * star. Instantiate makes the widget from its template, stores the argument and draws it;
 * ChangeInfo writes new values into that stored argument and draws again. The star is a clip
 * frozen at its first or last frame until StartGetAcnimation lets it run with its sound.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One challenge of a stage: the level to win, what it pays, and a star once it is met.</summary>
public sealed class MenuWorldChallengeReward : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldChallengeReward";
    private const string STAR = "StarGet_On";

    public sealed class Arg(int level, List<SimpleItem>? item_info_list, bool flag_clear, RectTransform? parent)
    {
        public int ChallengeLevel { get; set; } = level;
        public List<SimpleItem>? ItemInfoList { get; set; } = item_info_list;
        public bool FlagClear { get; set; } = flag_clear;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text = null!;

    [SceneData]
    private IconParts m_icon = null!;
    private Arg? m_arg;

    public static MenuWorldChallengeReward? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuWorldChallengeReward>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // The caller's object itself is kept, so a later ChangeInfo also changes what the caller
        // holds.
        made.m_arg = arg;
        made.UpdateView(arg);
        return made;
    }

    public void ChangeInfo(int level, List<SimpleItem>? item_info_list, bool flag_clear)
    {
        if (m_arg is null)
            return;
        m_arg.ChallengeLevel = level;
        m_arg.ItemInfoList = item_info_list;
        m_arg.FlagClear = flag_clear;
        UpdateView(m_arg);
    }

    private void UpdateView(Arg arg)
    {
        string text = TextTable.GetText("TEXT_ID_WORLD_CHALLENGE_DESCRIPTION", arg.ChallengeLevel);
        m_text.Text = arg.FlagClear ? $"<color=#717272>{text}</color>" : text;
        // The callback reads the argument when it runs, so values set by ChangeInfo in the
        // meantime are the ones that count.
        MenuUtility.WaitActiveObject(m_animator.GameObject, () =>
        {
            // Normalized time 1 is the end of the clip and 0 its start; speed 0 then holds that
            // frame, so a met challenge shows its star without playing it.
            m_animator.Play(STAR, 0, arg.FlagClear ? 1 : 0);
            m_animator.Speed = 0;
        });
        m_icon.GameObject.SetActive(arg.ItemInfoList is not null);
        if (arg.ItemInfoList?.FirstOrDefault() is not { } item)
            return;
        string count = MenuUtility.CountText(item.quantity);
        MenuUtility.SetupIcon(
            m_icon,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            item.itemId,
            item.rarity,
            pit: -1,
            arg.FlagClear ? $"<color=#676767>{count}</color>" : count,
            is_checked: false,
            !arg.FlagClear
        );
    }

    public void StartGetAcnimation(Action? on_finished)
    {
        MenuUtility.WaitActiveObject(
            m_animator.GameObject,
            () =>
            {
                // UpdateView has left the speed at 0; without this the clip would stand still and
                // its end would not be reached.
                m_animator.Speed = 1;
                SoundUtility.PlayMenuSE(OutGame_SE.Velkr_World_Get_Star);
                MenuUtility.WaitAnimation(m_animator, STAR, layer_index: 0, on_finished, flag_start: true);
            },
            wait_count: 2
        );
    }
}
