/*
 * Plays the diagnosis through a RunningGame: it logs in, opens the "labo" scene from the footer,
 * taps keys by caption or object name and waits for texts on the screen. Both played tests start a
 * game of their own and share no state, while the theory calls the formatting functions directly,
 * without a game. A step starts on the screen that the one before it left open, so the order of
 * taps matters.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol.Commands;
using static Tavrin.Protocol.Definitions.Diagnose;

namespace Tavrin.Tests.Play;

/// <summary>The laboratory: measuring, keeping and comparing.</summary>
public sealed class DiagnosisTests
{
    private static int Cards => UserDataHolder.ItemListConsumeItem.GetItemQuantity(DIAGNOSE_CONSUME_ITEM_ID);

    [Fact]
    public void A_result_is_saved_compared_renamed_and_read_again()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.ClearMaps(1010, 1020);
        Footer.ChangeScene("labo");
        game.See("0/6");
        int cards = Cards;
        game.Tap("diagnose");
        game.Tap("OK");
        game.See("km/h");

        game.Tap("Save result");
        Name(game, "Select", "First");
        game.Tap("Compare");
        game.See("No other result is saved to compare with."); // only its own copy
        game.Tap("OK");
        game.Tap("m_obj_back_mode_button_back");
        // The run fills slot 1 by itself and the save adds slot 2, hence two entries after one
        // diagnosis. The second run below leaves the count at 2/6.
        game.See("2/6");
        game.Time.Skip(TimeSpan.FromMinutes(1));
        game.Tap("diagnose");
        game.Tap("OK");
        game.See("km/h");
        game.Tap("Compare");
        game.Tap("Select");
        game.See("same");
        game.Tap("Back to result");
        Assert.False(ScreenSearch.IsShown(game.App, "same"));

        game.Tap("m_obj_back_mode_button_back");
        game.See("2/6");
        // Two runs cost two cards; saving and comparing cost none.
        Assert.Equal(cards - 2, Cards);
        game.Tap("Results");
        Name(game, "Rename", "Second");
        ApiTavrinResponseDiagnoseUserDiagnoseHistoryList kept = game.Ask(Api.DiagnoseUserDiagnoseHistoryList, new());
        Assert.Equal(
            [(1, "Pebble"), (2, "Second")],
            kept.diagnoseHistorySlotList.Select(static slot => (slot.diagnoseHistorySlot, slot.diagnoseName))
        );

        game.Tap("Select");
        game.Tap("OK");
        game.See("km/h");
        Assert.False(SceneStock.Contains(SceneID.LaboAnalyse));
    }

    private static void Name(RunningGame game, string key, string name)
    {
        game.Tap(key);
        // The input field is looked up without a null check, so the scene has to be there and
        // loaded first.
        game.FramesUntil(static () => SceneStock.Contains(SceneID.Naming) && !SceneStock.IsLoadingScene);
        SceneStock.GetSceneObject(SceneID.Naming)!.GetComponentInChildren<InputField>()!.Text = name;
        game.Tap("OK");
        game.Tap("OK"); // really?
        game.See($"\"{name}\"");
        game.Tap("OK");
    }

    [Fact]
    public void Without_a_card_the_way_leads_to_the_shop_and_back()
    {
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.ClearMaps(1010, 1020);
        game.OnServer(static request => request.Ledger.Pay(DIAGNOSE_CONSUME_ITEM_ID, 3));
        Footer.ChangeScene("labo");
        game.Tap("diagnose");
        game.See("no diagnosis card left");
        game.Tap("OK");
        game.Come(SceneID.Shop);
        game.Tap("m_obj_back_mode_button_back");
        game.See("0/6");
    }

    /// <summary>
    /// Both values go through the format before they are subtracted: 9.99 and 9.01 lie 0.98 apart,
    /// yet the expected text is empty. In "{0} F1" the F1 stands outside the braces and sets no
    /// precision, so 1.25 against 1 gives +0.25.
    /// </summary>
    [Theory]
    [InlineData(12.36f, 12.19f, "{0:F1} km/h", "+0.2")]
    [InlineData(12.1f, 12.3f, "{0:F1} km/h", "-0.2")]
    [InlineData(12.34f, 12.24f, "{0:F2} s", "+0.10")]
    [InlineData(9.99f, 9.01f, "{0:F0}", "")]
    [InlineData(1.25f, 1f, "{0} F1", "+0.25")]
    public void A_difference_is_that_of_the_values_as_they_are_shown(float own, float other, string format, string difference) =>
        Assert.Equal(
            difference,
            LaboDetailItem.GetTextDifference(LaboDetailItem.convParameter(own, format), LaboDetailItem.convParameter(other, format))
        );
}
