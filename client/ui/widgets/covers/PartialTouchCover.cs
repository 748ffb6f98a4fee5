/*
 * Lays a graphic over the resident canvas for a guided step and decides what can still be touched.
 * The button variant wraps each target in a ManagedObject, lifts them at once or after the motions
 * around them, and checks every frame whether one can still be reached; the full-screen variant
 * waits for a tap and calls its handler. Both write CommonInput.Enabled every frame, from a value
 * saved at creation and given back on destruction. OnDestroyed also puts back what was lifted, so
 * destroying the object is enough to end a step.
 */
using System.Collections;

namespace Tavrin.Client.Ui;

/// <summary>
/// The cover of guided steps: either the screen is toned down but for a few buttons that are lifted above it, or a tap anywhere
/// goes on. The common input rests while it is there.
/// </summary>
public sealed partial class PartialTouchCover : Graphic
{
    private static readonly Color BG_COLOR_NORMAL = new(0, 0, 0, 0),
        BG_COLOR_TONEDOWN = new(0.1f, 0.1f, 0.1f, 0.5f);
    private const string EXCEPTIONALLY_PARENT = "ExceptionallyTouchParent";

    public sealed class ArgsForButton
    {
        public List<Button?> ClickablesList = [];
        public List<GameObject>? SiblingList;
        public RectTransform? CursorObject;

        /// <summary>A click on a lifted button ends the cover.</summary>
        public bool IsAutoDestroy;
        public bool IsDisableHighLight;

        /// <summary>Lifts the objects themselves instead of copies.</summary>
        public bool IsReferenceType;

        /// <summary>A copy shows the source's own children.</summary>
        public bool IsTruncateChildren;

        /// <summary>Waits until the motions around the buttons have ended.</summary>
        public bool IsDelayResister;
        public bool IsWatchEndAnimation;
    }

    public sealed class ArgsForFullScreen
    {
        public Action? OnClick;
        public bool IsAutoDestroy;
    }

    private readonly List<ManagedObject> m_clickable_list = [];
    private RectTransform? m_partial_touch_node,
        m_cursor_object;
    private CanvasGroup? m_cover_group;
    private TouchCover? m_touch_cover;
    private Action? m_on_click_fullscreen;
    /// <summary>
    /// m_is_lifted stays true once EnableButton has run, even while the cover stands aside;
    /// m_is_aside tells whether the objects are back in their places for now.
    /// </summary>
    private bool m_is_auto_destroy,
        m_backup_input,
        m_is_start_tap,
        m_is_lifted,
        m_is_aside;
    private int m_down_frame;

    public bool IsEnableCommonInput { get; set; }

    /// <summary>
    /// Null when the list is empty or its first entry is missing, even if later ones exist. Missing
    /// entries after the first are just left out by SetUp.
    /// </summary>
    public static PartialTouchCover? Instantiate(ArgsForButton? args)
    {
        if (args is null || args.ClickablesList.Count == 0 || args.ClickablesList[0] == null || Make() is not { } cover)
            return null;
        cover.SetUp(args);
        return cover;
    }

    public static PartialTouchCover? Instantiate(ArgsForFullScreen? args)
    {
        if (args is null || Make() is not { } cover)
            return null;
        cover.Color = BG_COLOR_NORMAL;
        cover.m_on_click_fullscreen = args.OnClick;
        // Added behind OnClick, so the handler runs before the cover is destroyed. It also makes a
        // tap count when no OnClick was given.
        if (args.IsAutoDestroy)
            cover.m_on_click_fullscreen += () => Destroy(cover.GameObject);
        KeyTouch.Set(cover.GameObject, args.OnClick is not null);
        return cover;
    }

    private static PartialTouchCover? Make()
    {
        if (SceneStock.GetSceneObject(SceneID.Resident)?.SceneCanvas is not { } canvas)
            return null;
        var node = new GameObject(nameof(PartialTouchCover), typeof(RectTransform));
        node.Transform.SetParent(canvas.Transform, keepWorldPlacement: false);
        node.RectTransform!.Fill();
        // First among the canvas's children, so that the node for lifted objects comes later in
        // the order and isn't covered.
        node.Transform.SetAsFirstSibling();
        node.AddComponent<Bleed>();
        return node.AddComponent<PartialTouchCover>();
    }

    /// <summary>
    /// Has to be read here, before the first OnUpdate overwrites the switch.
    /// </summary>
    protected override void OnCreated() => m_backup_input = CommonInput.Enabled;

    protected override void Fill(List<UiVertex> triangles)
    {
        // Only the drawing is left out. A clear cover, as in the full-screen variant, can still
        // take touches, which TakesTouches controls.
        if (Color.A <= 0 || m_is_aside || RectTransform is not { } node)
            return;
        Rect place = App.Current.Interface.DrawnRect(node);
        System.Numerics.Vector2 low = place.Min,
            high = place.Max;
        UiVertex a = new(low, Color, default),
            b = new(low with { Y = high.Y }, Color, default),
            c = new(high, Color, default),
            d = new(high with { Y = low.Y }, Color, default);
        // Two triangles that share the diagonal from a to c make up the rectangle.
        triangles.AddRange([a, b, c, c, d, a]);
    }

    private void SetUp(ArgsForButton args)
    {
        foreach (Button? button in args.ClickablesList)
            if (button.IsAlive())
                m_clickable_list.Add(
                    new ManagedObject(button.GameObject, args.IsReferenceType, args.IsTruncateChildren, MotionAround(button))
                );
        foreach (GameObject sibling in args.SiblingList ?? [])
            m_clickable_list.Add(new ManagedObject(sibling, args.IsReferenceType, args.IsTruncateChildren, parent_animator: null));
        GameObject canvas = Transform.Parent!.GameObject;
        m_partial_touch_node = canvas.FindFirstChild(EXCEPTIONALLY_PARENT)?.RectTransform;
        m_touch_cover = TouchCover.Instance;
        // Runs beside the lifting and doesn't hold it up: the objects may already hang on the node
        // while an earlier cover's group is still there.
        if (m_partial_touch_node is not null && m_touch_cover is not null)
            StartRoutine(TakeCoverGroup());
        m_cursor_object = args.CursorObject;
        m_is_auto_destroy = args.IsAutoDestroy;
        Color = args.IsDisableHighLight ? BG_COLOR_NORMAL : BG_COLOR_TONEDOWN;
        if (!args.IsDisableHighLight)
            DialogShade.Lift();
        if (args.IsDelayResister)
            StartRoutine(WaitForMotions());
        else
            EnableButton();
    }

    /// <summary>What still brings the button to its place. A button's own motions don't matter.</summary>
    private static Animator? MotionAround(Button button) =>
        button.Transform.Parent?.GameObject.GetComponentInParent<Animator>(includeInactive: true) is { Enabled: true } animator
        && !animator.GetState().IsLooping
            ? animator
            : null;

    /// <summary>One cover at a time holds the switch of the lifted objects.</summary>
    private IEnumerator TakeCoverGroup()
    {
        // A group on the node belongs to another cover, which removes it in its OnDestroyed.
        // Waiting for that keeps two covers from setting one switch.
        while (m_partial_touch_node.IsAlive() && m_partial_touch_node.GetComponent<CanvasGroup>() is not null)
            yield return null;
        // The node may have gone during the wait.
        if (!m_partial_touch_node.IsAlive())
            yield break;
        m_cover_group = m_partial_touch_node.GameObject.AddComponent<CanvasGroup>();
        // Closed at first; OnUpdate sets it anew each frame from the server locks.
        m_cover_group.TakesTouches = false;
    }

    private IEnumerator WaitForMotions()
    {
        // Remembers the state each motion is in now, as a change of state counts as its end, too.
        List<(Animator animator, int hash)> watched =
        [
            .. m_clickable_list.Select(static m => m.ParentAnimator).OfType<Animator>().Select(static a => (a, a.GetState().FullPathHash)),
        ];
        while (watched.Count > 0 || StandingPicture.IsOldSeen || DialogRoot.IsBelowMessage) // what is lifted would lie over these
        {
            yield return null;
            // A motion at 0.4 in its remembered state is waited for; at 1 or above, in another
            // state, or with its animator gone, it is dropped.
            watched.RemoveAll(w =>
                w.animator == null || w.animator.GetState() is var now && (now.FullPathHash != w.hash || now.NormalizedTime >= 1)
            );
        }
        EnableButton();
    }

    /// <summary>Who can't reach any of the buttons must not be kept from the rest.</summary>
    private void StandAsideOrCover()
    {
        if (m_clickable_list.TrueForAll(static one => one.Source == null))
        {
            Destroy(GameObject);
            return;
        }
        // One reachable object is enough to keep the cover. Before the lifting, the place on the
        // screen isn't asked for, as the object may still be moving in.
        bool is_aside = !m_clickable_list.Exists(one => one.IsInReach(m_is_lifted));
        // The rest is for a change only; otherwise everything would be taken down or lifted anew
        // each frame.
        if (m_is_aside == is_aside)
            return;
        m_is_aside = is_aside;
        TakesTouches = !is_aside;
        MarkDirty();
        // While WaitForMotions still runs, nothing is lifted, so there is nothing to put back; the
        // lifting is left to that routine.
        if (!m_is_lifted)
            return;
        if (is_aside)
            DisableButton();
        else
            EnableButton();
    }

    /// <summary>Lifts everything.</summary>
    public void EnableButton()
    {
        m_is_lifted = true;
        // Objects that are lifted already skip the call. The cover is handed over only when a
        // click is to end it.
        foreach (ManagedObject one in m_clickable_list)
            one.Enable(m_partial_touch_node, m_is_auto_destroy ? this : null);
        if (m_cursor_object.IsAlive())
            m_cursor_object.SetParent(m_partial_touch_node);
    }

    /// <summary>Puts everything back.</summary>
    public void DisableButton()
    {
        foreach (ManagedObject one in m_clickable_list)
            one.Disable();
        // The cursor is only detached, not destroyed, so that EnableButton can show it again.
        if (m_cursor_object.IsAlive())
            m_cursor_object.SetParent(null);
    }

    protected override void OnUpdate()
    {
        if (m_clickable_list.Count > 0)
            StandAsideOrCover();
        // Standing aside gives the common input its saved value back, as the player has to get on
        // without the lifted buttons.
        CommonInput.Enabled = m_is_aside ? m_backup_input : IsEnableCommonInput;
        if (m_touch_cover.IsAlive() && m_cover_group.IsAlive())
            m_cover_group.TakesTouches =
                ExceptionBoardHolder.HasException // the question about it stands there, too, and calls wait for its answer
                || !m_touch_cover.IsLockedBy(TouchCover.LockFactor.ServerResponse | TouchCover.LockFactor.ServerConnecting);
        if (m_on_click_fullscreen is null)
            return;
        // Looks for a finger that is still down. When there is none, the empty result fails the
        // DownFrame test and the release branch gets its turn.
        if (
            App.Current.Input.Touches.FirstOrDefault(t => t.Phase is not (TouchPhase.Ended or TouchPhase.Cancelled)) is
            { DownFrame: > 0 } touch
        )
        {
            m_is_start_tap = true;
            // The press is remembered, not the release: down in frame 100 and gone in frame 106
            // asks TakeClick about frame 100.
            m_down_frame = touch.DownFrame;
        }
        else if (m_is_start_tap)
        {
            // Reached once per tap, in the first frame without a live touch. A cancelled touch
            // ends up here like a lifted finger.
            m_is_start_tap = false;
            if (!ButtonEx.TakeClick(m_down_frame))
                return; // a second tap doesn't turn the page that the first one has completed
            SoundStock.OnTapped(App.Current.Clock.FrameNumber);
            // Comes last, since the handler may destroy this cover.
            m_on_click_fullscreen();
        }
    }

    protected override void OnDestroyed()
    {
        // Needs the list, so it comes before Clear. On a cover that never lifted anything, each
        // object just returns early.
        DisableButton();
        CommonInput.Enabled = m_backup_input;
        // DisableButton has left the cursor without a parent, so nothing else would take it along.
        Destroy(m_cursor_object.OrNull()?.GameObject);
        // Frees the shared node for the next cover that waits in TakeCoverGroup.
        Destroy(m_cover_group);
        m_clickable_list.Clear();
    }
}
