/*
 * Blends the image on the same object from one colour to another, with the component's own Enabled
 * flag as the sign that a fade is running. StartFade stores both colours and the duration, shows
 * the first colour and enables the component; OnUpdate then moves the colour on each frame.
 * Whoever waits for the end listens to OnEndFade, which SetColor also raises when it jumps
 * straight to a colour.
 */
namespace Tavrin.Client.Ui;

/// <summary>Moves the colour of the image beside it from one to another.</summary>
public sealed class FadeController : Component
{
    public Action<GameObject>? OnStartFade;
    public Action<GameObject>? OnEndFade;

    [SceneData]
    private Color m_start_color = Color.Clear;

    [SceneData]
    private Color m_target_color = Color.Black;

    [SceneData]
    private float m_lerp_time;
    private Image? m_screen_fade;
    private float m_process_time;

    private Image Screen => m_screen_fade ??= GetComponent<Image>()!;

    /// <summary>What it shows now.</summary>
    public Color Color => Screen.Color;

    protected override void OnCreated()
    {
        if (RectTransform is { } node)
        {
            node.AnchorMin = System.Numerics.Vector2.Zero;
            node.AnchorMax = System.Numerics.Vector2.One;
        }
    }

    protected override void OnEnabled() => m_process_time = 0;

    public void StartFade(Color target, float time) => StartFade(Screen.Color, target, time);

    public void StartFade(Color start, Color target, float time)
    {
        m_start_color = start;
        m_target_color = target;
        m_lerp_time = time;
        Screen.Color = start;
        OnStartFade?.Invoke(GameObject);
        if (time > 0)
            Enabled = true;
        else
            SetColor(target);
    }

    public void SetColor(Color color)
    {
        Screen.Color = color;
        Enabled = false;
        OnEndFade?.Invoke(GameObject);
    }

    protected override void OnUpdate()
    {
        if (m_lerp_time <= 0)
        {
            Enabled = false;
            return;
        } // nobody has asked for a fade yet
        m_process_time += App.Current.Clock.Delta;
        // With a duration of 0.2 and 0.05 passed, the colour is a quarter of the way.
        Screen.Color = Color.Lerp(m_start_color, m_target_color, m_process_time / m_lerp_time);
        if (m_process_time <= m_lerp_time)
            return;
        // Switched off before the callback, so that a listener which starts the next fade isn't
        // stopped by this line.
        Enabled = false;
        OnEndFade?.Invoke(GameObject);
    }
}
