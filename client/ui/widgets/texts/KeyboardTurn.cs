namespace Tavrin.Client.Ui;

/// <summary>The player writes in a field as soon as its window opens. While a message of the server stands above that, as after a refusal,
/// the message has the keyboard first.</summary>
public sealed class KeyboardTurn : Component
{
    private bool m_is_covered;

    private static bool IsBelowMessage => TouchCover.Instance is { ExceptionallyEnableTouchParent.ChildCount: > 0 };

    public static void Give(InputField field)
    {
        KeyboardTurn turn = field.GameObject.GetOrAddComponent<KeyboardTurn>();
        turn.m_is_covered = IsBelowMessage;
        if (!turn.m_is_covered)
            field.Focus();
    }

    protected override void OnUpdate()
    {
        bool was_covered = m_is_covered;
        m_is_covered = IsBelowMessage;
        if (was_covered && !m_is_covered)
            GetComponent<InputField>()?.Focus();
    }
}
