/*
 * Checks the table on which the player turns through the kits: a swipe changes the kit unless a
 * dialog covers the table, and choosing the kit of a machine already owned brings a message.
 * OpenTable has to run first, since Kit reads its label from the open SelectKit scene. Both tests
 * tell kits apart by the text of that label.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

public sealed class KitTableTests(RunningGame game) : IClassFixture<RunningGame>
{
    /// <summary>Whoever turned the table behind a dialog took another kit than the one he had read about.</summary>
    [Fact]
    public void A_swipe_turns_the_kits_unless_a_dialog_lies_over_them()
    {
        OpenTable();
        string first = Kit();
        Swipe();
        string second = Kit();
        Assert.NotEqual(first, second);

        MenuPitboxSelectKitDetailDialog dialog = MenuPitboxSelectKitDetailDialog.Instantiate(20102200)!;
        game.Wait(60);
        Swipe();
        Assert.Equal(second, Kit());
        dialog.OnClose();
        game.Wait(60);
        // The same swipe works again once the dialog is closed, so it was the dialog that held the
        // table still.
        Swipe();
        Assert.NotEqual(second, Kit());
    }

    /// <summary>The kit in front is the one that many began with.</summary>
    [Fact]
    public void Who_takes_the_kit_of_his_own_machine_is_told_that_he_has_it()
    {
        OpenTable();
        List<MachinePartsSetting> parts = MenuUtility.GetMachine(0)!.machinePartsSettingList;
        int body = parts.Find(static one => one.positionId == PositionId.BODY)!.parts!.partsId;
        // The last five digits of the body's number lead to the kit: a body ending in 02700 gives
        // 20102700. The result is a text ID, and it is compared with what the name label holds.
        string own = "TEXT_ID_SELECT_MACHINE_NAME_" + (20100000 + body % 100000);
        MenuPitboxSelectKit table = SceneStock.GetSceneObject(SceneID.SelectKit)!.GameObject.GetComponentInChildren<MenuPitboxSelectKit>()!;
        var told = new List<string>();
        // Notes the kit in front whenever the message appears, then closes what was opened and
        // turns one further. The list must hold the own kit exactly once, so a message at a wrong
        // kit fails as well as a missing one.
        for (int i = 0; i < 4; i++)
        {
            table.OnClickedButtonDecide();
            game.Wait(60);
            if (
                DialogRoot
                    .GetInstance!.GetComponentsInChildren<Label>()
                    .Any(static one => one.Text.Contains("You have this machine", StringComparison.Ordinal))
            )
                told.Add(Kit());
            game.PressBack();
            game.Wait(60);
            table.OnClickedButtonArrow(1);
            game.Wait(60);
        }
        Assert.Equal([own], told);
    }

    /// <summary>
    /// Logs in only if there is no machine yet, because the game is shared and the other test may
    /// have done so already.
    /// </summary>
    private void OpenTable()
    {
        if (MenuUtility.GetMachineCount() < 1)
        {
            game.LogInWithMachine();
            game.SkipLessons();
        }
        MenuPitboxSelectKit.ChangeScene(MenuPitboxSelectKit.SceneType.PitboxSelectKit, 0);
        game.FramesUntil(static () => SceneStock.Contains(SceneID.SelectKit) && !SceneStock.IsLoadingScene);
        game.Wait(60);
    }

    private static string Kit() =>
        SceneStock
            .GetSceneObject(SceneID.SelectKit)!
            .GameObject.GetComponentsInChildren<Label>(includeInactive: true)
            .First(static label => label.GameObject.Name == "m_text_kit_name")
            .Text;

    /// <summary>
    /// Begins at 60% of the width and moves left six times by 20, one frame apart, 120 in all. The
    /// finger is lifted where the last move ended, and 60 frames let the table come to rest before
    /// Kit is read.
    /// </summary>
    private void Swipe()
    {
        var at = new Vector2(game.App.Window.Width * 0.6f, game.App.Window.Height * 0.5f);
        game.App.Input.Touch(0, at, TouchPhase.Began);
        for (int i = 0; i < 6; i++)
        {
            game.Wait(1);
            game.App.Input.Touch(0, at -= new Vector2(20, 0), TouchPhase.Moved);
        }
        game.Wait(1);
        game.App.Input.Touch(0, at, TouchPhase.Ended);
        game.Wait(60);
    }
}
