namespace Tavrin.Client.Shell;

// When the new screen can be seen.
public sealed partial class StandingPicture
{
    /// <summary>For pictures of a few models that a screen is about.</summary>
    public const float SECONDS_FOR_MODELS = 2;

    private const float LONGEST_SECONDS = 4;
    private const int CALM_FRAMES = 2;

    private readonly AssetBundleStock m_asset_bundle_stock = DataAsset.Get<AssetBundleStock>();
    private GameObject? m_unseen;
    private Func<bool>? m_is_drawing;
    private float m_drawing_seconds;
    private int m_calm_frames;
    private bool m_has_waited;
    private double m_busy_until,
        m_answered;

    /// <summary>A screen that shows itself later than it opens.</summary>
    public void WaitFor(GameObject unseen) => m_unseen = unseen;

    /// <summary>A picture that the new screen has drawn for itself.</summary>
    /// <param name="seconds">The screen comes without it then.</param>
    public void WaitFor(Func<bool> is_drawing, float seconds = AssetBundleStock.SECONDS_FOR_PICTURES)
    {
        if (m_state is State.Standing)
            (m_is_drawing, m_drawing_seconds) = (is_drawing, seconds);
    }

    /// <summary>The new screen hasn't shown itself yet, and no window speaks for it.</summary>
    private bool IsUnseen => m_unseen.IsAlive() && !m_unseen.ActiveSelf && DialogRoot.GetInstance is not { Transform.ChildCount: > 0 };

    /// <summary>A new screen is seen with its pictures, if they don't take long.</summary>
    private bool AwaitsPictures =>
        m_asset_bundle_stock.IsReadingFiles && Now - m_busy_until < AssetBundleStock.SECONDS_FOR_PICTURES
        || Now - m_busy_until < m_drawing_seconds && m_is_drawing?.Invoke() == true;

    /// <summary>Asked once a frame.</summary>
    private bool IsReady(bool is_busy)
    {
        m_unseen = m_unseen.OrNull(); // it would keep its whole screen in memory
        if (is_busy || IsUnseen)
            m_busy_until = Now;
        m_calm_frames = is_busy || m_state is State.Standing && (IsUnseen || AwaitsPictures) ? 0 : m_calm_frames + 1;
        if (m_state is State.Standing && IsFade && SceneStock.Contains(SceneID.FaderScene))
            (m_calm_frames, m_since) = (0, Now);
        m_has_waited |= m_calm_frames == 0;
        if (HTTPQueue.IsServerResponse || ExceptionBoardHolder.HasException)
            m_answered = Now; // until then there is nothing to see below it, nor while the player is asked whether to try again
        bool is_late = Now - Math.Max(m_since, m_answered) > LONGEST_SECONDS;
        return m_calm_frames >= CALM_FRAMES || is_late || m_has_ground && IsFade;
    }
}
