namespace Tavrin.Server;

/// <summary>What the player reads for a code. The list stands in refusals.txt.</summary>
internal static class RefusalTexts
{
    private static readonly Dictionary<int, string> s_texts = Read();

    public static string For(int code) => s_texts.GetValueOrDefault(code, s_texts[0]);

    private static Dictionary<int, string> Read()
    {
        Dictionary<int, string> texts = [];
        foreach (string line in Resources.Lines("refusals.txt"))
        {
            string[] parts = line.Split(' ', 2);
            texts[int.Parse(parts[0])] = parts.Length > 1 ? parts[1].Replace("\\n", "\n") + " " : ""; // the game glues the code to it
        }
        return texts;
    }
}
