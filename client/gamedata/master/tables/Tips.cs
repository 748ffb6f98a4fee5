using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

/// <summary>Tips, drawn by weight. Without a table, or for a tip without a text, the numbered tips that ship with the game do.</summary>
public sealed class MasterDataTips : MasterDataBaseImpl<TipsMaster>
{
    private const string TIPS_TITLE_TEXT_ID_FORMAT = "TEXT_ID_TIPS_TITLE_{0}";
    private const string TIPS_BODY_TEXT_ID_FORMAT = "TEXT_ID_TIPS_BODY_{0}";
    private const int MostShipped = 100;

    /// <summary>The text ids of a tip's title and body; two empty ones when no tip has a weight.</summary>
    public (string Title, string Body) Lot()
    {
        if (Body is not { Count: > 0 })
            return lotFromTextTable();
        int at = MathUtility.Random.Next(Math.Max(1, Rows.Sum(row => row.weight)));
        foreach (TipsMaster row in Rows)
        {
            at -= row.weight;
            if (at < 0)
                return string.IsNullOrEmpty(TextTable.GetText(row.titleTextId)) ? lotFromTextTable() : (row.titleTextId, row.bodyTextId);
        }
        return ("", "");
    }

    private static (string Title, string Body) lotFromTextTable()
    {
        // Numbers from 0 on without gaps.
        int count = 0;
        while (count < MostShipped && Exists(TIPS_TITLE_TEXT_ID_FORMAT, count))
            count++;
        int number = MathUtility.Random.Next(Math.Max(1, count));
        while (number < count && !Exists(TIPS_BODY_TEXT_ID_FORMAT, number))
            number++;
        if (number >= count)
            number = 1;
        return (string.Format(TIPS_TITLE_TEXT_ID_FORMAT, number), string.Format(TIPS_BODY_TEXT_ID_FORMAT, number));
    }

    private static bool Exists(string format, int number) => string.Format(format, number) is var id && TextTable.GetText(id) != id;
}
