namespace Tavrin.Client.Ui;

/// <summary>The player writes in a field as soon as its window opens. While a message of the server stands above that, as after a refusal,
/// the message has the keyboard first.</summary>
public sealed class KeyboardTurn : Component
{
    private const double SECONDS_OF_SECOND_CLICK = 0.5;
    private bool m_is_covered;
    private double m_given_at;

    private static bool IsBelowMessage => TouchCover.Instance is { ExceptionallyEnableTouchParent.ChildCount: > 0 };

    public static void Give(InputField field)
    {
        KeyboardTurn turn = field.GameObject.GetOrAddComponent<KeyboardTurn>();
        turn.m_is_covered = IsBelowMessage;
        turn.m_given_at = App.Current.Clock.UnscaledTime;
        if (!turn.m_is_covered)
            field.Focus();
    }

    protected override void OnUpdate()
    {
        bool was_covered = m_is_covered;
        m_is_covered = IsBelowMessage;
        // Who opens the window with a double click has its second one beside the field.
        bool is_lost = App.Current.Interface.Selected is null && App.Current.Clock.UnscaledTime - m_given_at < SECONDS_OF_SECOND_CLICK;
        if (!m_is_covered && (was_covered || is_lost))
            GetComponent<InputField>()?.Focus();
    }
}
