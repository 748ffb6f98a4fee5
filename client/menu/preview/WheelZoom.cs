namespace Tavrin.Client.Menu;

/// <summary>The mouse wheel over a view that fills the screen. Each turn brings it nearer by the same share, gliding.</summary>
internal sealed class WheelZoom
{
    private const float SHARE = 0.12f,
        STEP = 0.25f,
        LEAST = 0.01f;

    private float m_turns;

    /// <summary>The share of the distance that this frame goes nearer; 0 when nobody turns the wheel.</summary>
    public float Next()
    {
        m_turns += App.Current.Input.TakeWheel().Y;
        float part = Math.Abs(m_turns) < LEAST ? m_turns : m_turns * STEP;
        m_turns -= part;
        return 1 - MathF.Pow(1 - SHARE, part);
    }
}
