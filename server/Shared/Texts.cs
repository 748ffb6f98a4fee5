namespace Tavrin.Server;

/// <summary>What players may write where others can read it.</summary>
static class Texts
{
    /// <summary>Rich text is drawn by tags, so a name could otherwise dress up as a message of the game.</summary>
    public static bool IsAllowed(string text, bool severalLines = false)
        => !text.Any(letter => letter is '<' or '>' || char.IsControl(letter) && !(severalLines && letter is '\n' or '\r'));
}
