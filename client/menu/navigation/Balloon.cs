/*
 * Shows one BalloonInfo at a time, with the image and the text that stand at its type's index, and
 * hides the others. With several infos Animate waits for the out animation, whose end moves
 * m_select_index on and calls UpdateView, which calls Animate again: so the round keeps itself
 * going. ChangeInfo can swap the list in the middle of it. Before Instantiate has set m_arg,
 * nothing is shown.
 */
namespace Tavrin.Client.Menu;

/// <summary>A speech balloon over a button; several texts take turns.</summary>
public sealed class Balloon : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/Balloon",
        BalloonImageNameRaceResult = "CM_FooterBalloon0_Race",
        BalloonImageNameCupResult = "CM_FooterBalloon0_Cup";
    private const string STATE_NONE = "None",
        STATE_IN = "CM_Balloon_In",
        STATE_OUT = "CM_Balloon_Out";

    /// <summary>
    /// The values are indexes into m_image and m_text, so both lists must keep this order. Invalid,
    /// at -1, matches no index and so hides everything.
    /// </summary>
    public enum BalloonType
    {
        Normal,
        Large,
        Shop,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Being a record it is compared by its values, which ChangeInfo relies on.
    /// </summary>
    public sealed record BalloonInfo(BalloonType BalloonType, string Text, string ImageName);

    public sealed class Arg(List<BalloonInfo> info_list, RectTransform? parent)
    {
        public Arg(BalloonType type, string text, string image_name, RectTransform? parent)
            : this([new(type, text, image_name)], parent) { }

        public List<BalloonInfo> InfoList { get; set; } = info_list;
        public RectTransform? Parent { get; set; } = parent;
    }

    /// <summary>By type.</summary>
    [SceneData]
    private List<Image?> m_image = [];

    [SceneData]
    private List<TextTableText?> m_text = [];

    [SceneData]
    private Animator m_animator = null!;
    private Arg? m_arg;
    private int m_select_index;
    /// <summary>
    /// Set only while an out animation is awaited; ChangeInfo takes it as the sign that the round
    /// is running.
    /// </summary>
    private Routine? m_wait_out;

    public static Balloon? Instantiate(Arg arg)
    {
        if (Widget.Make<Balloon>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // OnEnabled may have run before this, with no m_arg to show, so the view is set once more.
        made.m_arg = arg;
        made.UpdateView();
        return made;
    }

    public void ChangeInfo(List<BalloonInfo> info_list)
    {
        if (m_arg is null)
            return;
        // Keeps the animation running if the text on show stays at its index. At index 1, going
        // from A, B to A, B, C goes on and C follows; going to B, A starts again with A.
        bool goes_on =
            m_wait_out is not null
            && info_list.Count > 1
            && info_list.ElementAtOrDefault(m_select_index) is { } shown
            && shown == m_arg.InfoList.ElementAtOrDefault(m_select_index);
        m_arg.InfoList = info_list;
        if (goes_on)
            return;
        if (m_select_index >= info_list.Count)
            m_select_index = 0;
        UpdateView();
    }

    /// <summary>
    /// Animate does nothing while the object is inactive, so the round has to be started here.
    /// </summary>
    protected override void OnEnabled() => UpdateView();

    /// <summary>
    /// The static routine isn't bound to this component and must be stopped by hand.
    /// </summary>
    protected override void OnDestroyed() => CoroutineHelper.StopStaticCoroutine(m_wait_out);

    private void UpdateView()
    {
        BalloonInfo? shown = m_select_index < m_arg?.InfoList.Count ? m_arg.InfoList[m_select_index] : null;
        for (int i = 0; i < m_image.Count; i++)
        {
            if (i == (int)(shown?.BalloonType ?? BalloonType.Invalid))
                MenuUtility.LoadCommonSprite(m_image[i], shown!.ImageName);
            else
                m_image[i].OrNull()?.GameObject.SetActive(false);
        }
        for (int i = 0; i < m_text.Count; i++)
        {
            bool is_shown = i == (int)(shown?.BalloonType ?? BalloonType.Invalid);
            if (is_shown && m_text[i] is { } text)
                text.text = shown!.Text;
            m_text[i].OrNull()?.GameObject.SetActive(is_shown);
        }
        Animate();
    }

    private void Animate()
    {
        if (m_arg is null || !GameObject.ActiveInHierarchy)
            return;
        // Two waits at once would both move the index on.
        CoroutineHelper.StopStaticCoroutine(m_wait_out);
        m_wait_out = null;
        m_animator.Play(m_arg.InfoList.Count > 1 ? STATE_IN : STATE_NONE);
        if (m_arg.InfoList.Count > 1)
            m_wait_out = MenuUtility.WaitAnimation(m_animator, STATE_OUT, 0, () => // it goes out by itself
            {
                m_wait_out = null;
                // The list may have been emptied during the wait, and a remainder by 0 would
                // throw.
                if (IsDestroyed || m_arg.InfoList.Count == 0)
                    return;
                m_select_index = (m_select_index + 1) % m_arg.InfoList.Count;
                UpdateView();
            });
    }
}
