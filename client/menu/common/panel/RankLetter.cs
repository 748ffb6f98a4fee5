namespace Tavrin.Client.Menu;

/// <summary>Which letter stands for a rank.</summary>
internal static class RankLetter
{
    private static readonly int[] s_ranks = [10, 20, 30, 40, 50, 60, 70, 75, 80, 90, 100, 110];

    /// <summary>Hidden for what is no rank.</summary>
    public static void ShowRank(this UIImageContainer? letter, int rank)
    {
        if (!letter.IsAlive())
            return;
        int index = Array.IndexOf(s_ranks, rank);
        letter.GameObject.SetActive(index >= 0);
        if (index >= 0)
            letter.Index = index;
    }

    /// <summary>Minor values and details know only the whole ranks up to A.</summary>
    public static void ShowDetailRank(this UIImageContainer? letter, int rank) => letter.ShowRank(rank <= 80 && rank % 10 == 0 ? rank : 0);
}
