namespace Tavrin.Client.Race;

/// <summary>Covers and uncovers the screen with a fader that several displays share. Which of both follows from what the fader
/// shows.</summary>
public sealed class FadeTrigger(FadeController? controller)
{
    public const float DefaultFadeTime = 0.2f;

    /// <summary>Its alpha says nothing: that follows from the direction.</summary>
    public Color FadeColor { get; set; } = FaderScene.Dark.WithAlpha(0);

    /// <summary>No fade of this trigger is running.</summary>
    public bool IsEnd { get; private set; } = true;

    /// <summary>The screen is covered, or is about to be.</summary>
    public bool IsFadeOut => controller != null && controller.GameObject.ActiveSelf;

    public void Start(float fade_time = DefaultFadeTime)
    {
        if (controller == null)
            return;
        bool uncovers = IsFadeOut;
        Color color = uncovers ? controller.Color : FadeColor; // it may have been covered in another one
        SetHandlers(hides_at_end: uncovers);
        controller.StartFade(color.WithAlpha(uncovers ? 1 : 0), color.WithAlpha(uncovers ? 0 : 1), fade_time);
    }

    /// <summary>Nothing if the screen can be seen.</summary>
    public void Uncover()
    {
        if (IsFadeOut)
            Start();
    }

    /// <summary>From one colour to another; the fader stays.</summary>
    public void StartColorFade(float fade_time, Color start_color, Color target_color)
    {
        if (controller == null)
            return;
        SetHandlers(hides_at_end: false);
        controller.StartFade(start_color, target_color, fade_time);
    }

    /// <summary>At once to the end of an uncovering (true) or a covering.</summary>
    public void ForceFadeEnd(bool is_fade_in)
    {
        if (controller == null)
            return;
        controller.SetColor(FadeColor.WithAlpha(is_fade_in ? 0 : 1));
        controller.GameObject.SetActive(!is_fade_in);
        IsEnd = true;
    }

    private void SetHandlers(bool hides_at_end)
    {
        controller!.OnStartFade = screen =>
        {
            screen.SetActive(true);
            IsEnd = false;
        };
        controller.OnEndFade = screen =>
        {
            if (hides_at_end)
                screen.SetActive(false);
            controller.OnStartFade = null;
            controller.OnEndFade = null;
            IsEnd = true;
        };
    }
}
