namespace Tavrin.Client.Race;

/// <summary>The battle against a rival that a race belongs to, as the result meets it. The menu has it.</summary>
public interface IRaceBattle
{
    bool HasResult { get; }

    /// <summary>The streak with this win; 0 when there is none to speak of.</summary>
    int WinsInRow { get; }

    /// <summary>Calls back when it is known whether the player can pay for a revenge.</summary>
    void PrepareResult(Action on_ready);

    /// <summary>Rivals show their machines to those who have paid for it.</summary>
    bool IsMachineKnown(string profile_id);

    /// <summary>False when there is nothing to show.</summary>
    bool OpenMachine(string profile_id, Action on_closed);

    bool NeedsLesson { get; }

    /// <summary>The first battles explain the key for a revenge.</summary>
    void Teach(bool has_won, Func<Button?> find_revenge_key, Action<bool> on_finished);

    /// <summary>Calls back when the player wants one, and may have it.</summary>
    void AskForRevenge(Action on_agreed);
}
