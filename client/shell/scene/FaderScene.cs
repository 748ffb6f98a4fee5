/*
 * Runs a scene change as a state machine that OnUpdate steps once a frame. OnInitializeEnd takes
 * the target from the transit point and starts FadeOut; then come Closing, Loading, Wait while the
 * next scene opens, FadeIn, and Wait again as the fader closes itself. The transit point's NextID
 * is read afresh at each step, which lets LeadToTitle change the target on the way. An error sends
 * the machine back to Loading, where it holds until it is redirected.
 */
namespace Tavrin.Client.Shell;

/// <summary>
/// Covers the screen, closes what is left behind, opens the next scene and uncovers it. Runs on real time, so a paused game fades
/// too. The cover takes every touch while it is shown.
/// </summary>
[SceneBehaviour]
public sealed class FaderScene : Component
{
    /// <summary>Between two pictures it gets dark: white ones hurt in a dark room.</summary>
    public static readonly Color Dark = Color.Parse("062B28");

    private enum State
    {
        /// <summary>
        /// Idle, and the default: before initialization, while the next scene is being opened, and
        /// after the fade has ended.
        /// </summary>
        Wait,
        Closing,
        Loading,
        FadeOut,
        FadeIn,
    }

    [SceneData]
    private Image m_fade_image = null!;

    [SceneData]
    private float m_fadeout_time = 0.2f;

    [SceneData]
    private float m_fadein_time = 0.2f;

    private SceneObject m_scene_object = null!;
    private TransitPointScene m_transit_point_scene = null!;
    private State m_state;
    private double m_fade_started;
    /// <summary>
    /// True when the standing picture took over the way out; FadeOut then ends at its first update
    /// and the cover stays transparent, though it still takes touches.
    /// </summary>
    private bool m_is_delayed;
    private SceneLoader.ReserveRequest? m_load_operation;
    private SceneRequest? m_next_request;

    private static double Now => App.Current.Clock.UnscaledTime;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        // Without a transit point or its arguments the state stays Wait and no fade starts.
        if (scene.TransitPoint is not { } transit || args.Length < TransitPointScene.ARG_COUNT)
            return;
        m_transit_point_scene = transit;
        // The colour is an optional extra argument right behind the transit point's own.
        Color color = args.Length > TransitPointScene.ARG_COUNT && args[TransitPointScene.ARG_COUNT] is Color given ? given : Dark;
        m_fade_image.Color = color.WithAlpha(0);
        m_fade_image.Enabled = true;
        m_fade_image.TakesTouches = true;
        m_is_delayed = StandingPicture.Instance?.Delay(transit.PrevObject, transit.NextID, color) == true;
        (m_state, m_fade_started) = (State.FadeOut, Now);
    }

    protected override void OnUpdate()
    {
        double elapsed = Now - m_fade_started;
        switch (m_state)
        {
            case State.FadeOut when elapsed < m_fadeout_time && !m_is_delayed:
                m_fade_image.Alpha = (float)(elapsed / m_fadeout_time);
                break;
            case State.FadeOut:
                m_fade_image.Alpha = m_is_delayed ? 0 : 1;
                // The old scenes are closed only now that the cover is up; Closing then waits for
                // them to be gone before it reserves the next one.
                if (m_transit_point_scene.PrevObject.IsAlive())
                    m_transit_point_scene.PrevObject.CloseSelfScene();
                SceneStock.ReturnSceneCategoryTagNotMatched(m_transit_point_scene.NextID);
                m_transit_point_scene.OnClosingPrevScene();
                m_state = State.Closing;
                break;
            case State.Closing when !SceneStock.IsClosingScene:
                m_load_operation = SceneStock.ReserveScene(m_transit_point_scene.NextID);
                m_state = State.Loading;
                break;
            // The pattern also lets a null reservation through, so a scene for which none was made
            // is still opened.
            case State.Loading when m_load_operation is not { progress: < 0.9f } && !IsHeldByError:
                OpenNext();
                break;
            // LeadToTitle ignores Wait, so a refused request has to go back to Loading to be
            // redirected.
            case State.Wait when m_next_request is { IsRefused: true }:
                m_next_request = null; // dropped by an error
                m_state = State.Loading;
                break;
            case State.FadeIn when elapsed < m_fadein_time:
                m_fade_image.Alpha = 1 - (float)(elapsed / m_fadein_time);
                break;
            case State.FadeIn:
                m_fade_image.Alpha = 0;
                m_fade_image.Enabled = false;
                m_fade_image.TakesTouches = false;
                m_state = State.Wait;
                m_scene_object.CloseSelfScene();
                break;
        }
    }

    /// <summary>An error was posted on the way: the next scene would be refused, so the cover waits to be led to the title.</summary>
    private bool IsHeldByError =>
        (ErrorTransition.IsInProgress || ExceptionBoardHolder.HasError) && m_transit_point_scene.NextID != SceneID.Title;

    private void OpenNext()
    {
        double requested = Now;
        // Leaving Loading before the request is made keeps the next update from opening the scene
        // a second time.
        m_state = State.Wait;
        m_next_request = m_scene_object.OpenScene(m_transit_point_scene.NextID, m_transit_point_scene.Arg);
        m_next_request.OnLoadEnd.AddListener(loaded =>
        {
            m_next_request = null;
            // A failed load of the title isn't reported, since there is nowhere further to lead;
            // the cover just fades in.
            if (loaded == null && m_transit_point_scene.NextID != SceneID.Title)
            {
                ExceptionBoardHolder.NotifyException(ExceptionBoard.ExceptionType.UnknownError);
                m_state = State.Loading;
                return;
            }
            bool is_opened = StandingPicture.Instance?.Open(m_transit_point_scene.NextID, m_fade_image.Color.WithAlpha(1)) == true;
            m_state = State.FadeIn;
            // Time spent opening counts as part of the fade: with 0.2 s to fade and 0.15 s to
            // open, the first step already has alpha 0.25. A start of 0 makes the elapsed time so
            // long that the cover goes at once.
            m_fade_started = is_opened ? 0 : requested;
        });
    }

    /// <summary>Turns a fade that has not opened its next scene yet towards the title.</summary>
    internal void LeadToTitle()
    {
        if (!m_transit_point_scene.IsAlive() || m_transit_point_scene.NextID == SceneID.Title || m_state is State.FadeIn or State.Wait)
            return;
        // Before Loading nothing is reserved and a new NextID is enough. Here the old scene's
        // reservation has to be cancelled, and going back to Closing makes the title get one of
        // its own.
        if (m_state == State.Loading)
        {
            SceneStock.CancelReserve(m_transit_point_scene.NextID);
            m_state = State.Closing;
        }
        m_transit_point_scene.NextID = SceneID.Title;
        m_transit_point_scene.Arg = [];
    }
}
