using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>A dialog that tells something in steps: it comes in when it has been laid out, and goes by itself when the last step has
/// ended.</summary>
public abstract class MenuPvpDialog : Component
{
    private const int FRAMES_TO_LAY_OUT = 3;

    private readonly ChainSequence m_seq = new();
    private bool m_is_shown;

    protected static T? Open<T>(string name)
        where T : MenuPvpDialog => OwnDialog.Open<T>("Menu/Pvp/" + name);

    /// <summary>Calls back only when it was seen to its end.</summary>
    protected void Play(Action? end, params Chain?[] steps) => Play(end, goes_then: true, steps);

    protected void Play(Action? end, bool goes_then, params Chain?[] steps)
    {
        m_seq.Clear();
        if (!m_is_shown)
        {
            GameObject.SetActive(false);
            DialogShade.Await();
            m_seq.Add(new ChainWaitFrame(FRAMES_TO_LAY_OUT)).Add(new ChainAction(() => GameObject.SetActive(true)));
            m_is_shown = true;
        }
        foreach (Chain step in steps.OfType<Chain>())
            m_seq.Add(step);
        m_seq.Add(
            new ChainAction(
                (bool is_skipped) =>
                {
                    if (goes_then && !IsDestroyed)
                        Destroy(GameObject);
                    if (!is_skipped)
                        end?.Invoke();
                }
            )
        );
        m_seq.Start();
    }

    protected override void OnDestroyed() => m_seq.Clear();

    /// <summary>In place of the way out: what is seen now stands until the next screen is ready.</summary>
    protected Chain Stand()
    {
        var step = new ChainWork();
        step.onStart = () => StartRoutine(Wait());
        return step;

        IEnumerator Wait()
        {
            yield return StandingPicture.StandFromNow();
            step.Finish();
        }
    }

    /// <summary>A number that runs up or down, with its sound; skipped it jumps to the end.</summary>
    internal static Chain CountUp(float seconds, int from, int to, Action<int> show)
    {
        var step = new ChainWork();
        double begun = 0;
        step.onStart = () =>
        {
            begun = App.Current.Clock.UnscaledTime;
            show(from);
        };
        step.onUpdate = () =>
        {
            float share = (float)(App.Current.Clock.UnscaledTime - begun) / seconds;
            bool is_over = share >= 1 || from == to;
            show(is_over ? to : (int)float.Lerp(from, to, share));
            if (is_over)
                step.Finish();
            else
                SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_Gage_Reel);
        };
        step.onSkip = () => show(to);
        return step;
    }
}
