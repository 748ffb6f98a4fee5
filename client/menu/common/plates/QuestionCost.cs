namespace Tavrin.Client.Menu;

public static class QuestionCost
{
    /// <summary>What it costs and what remains, in place of a sentence about it.</summary>
    /// <param name="rest">What else there is to say; null: all that the question says already.</param>
    public static void ShowCost(this QuestionLayout question, int item_id, int amount, int less, string? rest = "") =>
        GatsLayout.Instantiate(new GatsLayout.Arg(item_id, amount, less, flag_text_color_white: true, question.MakePlaceForCost(rest)));

    /// <param name="less">A bonus may end while the question stands.</param>
    public static void ShowCost(this QuestionLayout question, int item_id, int amount, Func<int> less, string rest) =>
        GatsLayout
            .Instantiate(new GatsLayout.Arg(item_id, amount, less(), flag_text_color_white: true, question.MakePlaceForCost(rest)))
            ?.Follow(less);
}
