/*
 * Rewrites a label on every update with the time left until a given end; calling Show again for
 * that label reuses its component.
 */
namespace Tavrin.Client.Ui;

/// <summary>Keeps a label at how long something still lasts.</summary>
public sealed class Countdown : Component
{
    private Label m_label = null!;
    private long m_end;

    public static void Show(Label label, long end)
    {
        Countdown own = label.GameObject.GetOrAddComponent<Countdown>();
        (own.m_label, own.m_end) = (label, end);
        own.OnUpdate();
    }

    protected override void OnUpdate() => m_label.Text = TimeLimit.GetTimeLimitText(m_end, flag_second: false);
}
