/*
 * Checks that views which borrow the screen or the machine give them back: a mission's banner
 * after a picture, and the garage's machine after it stood on a desk and on the floor. Each test
 * logs in itself and enters the tune-up scene, then goes on by tapping keys by their text. Scenes
 * and machines are built over several frames, so conditions are awaited with FramesUntil before
 * anything is measured.
 */
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>The machine stands on the desk of the workroom, or on its floor as large as a car, and is the garage's again
/// afterwards.</summary>
public sealed class TableTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void A_missions_banner_isnt_on_a_picture_and_comes_again_after_it()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        m_game.Come(SceneID.TuneUpSetting);
        MissionAchievementDisplay.Flush();
        MissionAchievementDisplay display = SceneStock
            .GetSceneObject(SceneID.Resident)!
            .GameObject.GetComponentInChildren<MissionAchievementDisplay>(includeInactive: true)!;
        CanvasGroup banner = display.GetComponentInChildren<CanvasGroup>()!;
        display.Enqueue(new() { missionNameTextId = "TEXT_ID_MISSION_3203" });
        m_game.FramesUntil(() => banner.Alpha == 1);
        // The alpha is read with no frame in between, so the routine has to hide the banner in its
        // first step, before a picture could be taken with it.
        m_game.App.Routines.Start(ScreenCaptureUtil.CaptureScreenWithMark(hidden: null, is_play_camera_se: false));
        Assert.Equal(0, banner.Alpha);
        m_game.Tap("Cancel");
        m_game.FramesUntil(() => banner.Alpha == 1);
    }

    /// <summary>
    /// Looked up anew at each use, so it follows the facade of the moment while scenes change. It
    /// throws when there is none.
    /// </summary>
    private static MachineSettingBuilder Machine => ModelMachine.GetFacade()!.SettingBuilder!;

    [Fact]
    public void A_machine_is_put_on_the_table_and_taken_back()
    {
        m_game.LogInWithMachine();
        MenuTuneUpSetting.ChangeScene(null);
        m_game.Tap("Full view");
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "On the table") is not null);
        m_game.Touch(ScreenSearch.FindTouchable(m_game.App, "On the table")!.Value.point); // the keys go away after a while
        m_game.Tap("Put it here");
        // The key may show while the machine is still being built, so both are awaited before its
        // position is read.
        m_game.FramesUntil(() => ScreenSearch.IsShown(m_game.App, "Take a picture") && Machine is { IsBuilding: false });
        m_game.Wait(5);
        float desk = Machine.Transform.Position.Y;
        m_game.Tap("close");
        m_game.Tap("Real size");
        m_game.Tap("Put it here");
        m_game.FramesUntil(() => ScreenSearch.IsShown(m_game.App, "Take a picture") && Machine is { IsBuilding: false });
        m_game.Wait(5);
        // A scale of 32 is what real size means here, against the 1 that the garage uses.
        Assert.Equal(32, Machine.Transform.LocalScale.X);
        Assert.True(Machine.Transform.Position.Y < desk, "as large as a car, it stands on the desk");
        m_game.Tap("Take a picture");
        m_game.Tap("Save");
        m_game.See("Saved among your pictures");
        m_game.Tap("close");
        m_game.Tap("close");
        m_game.FramesUntil(() => MenuPitboxPreview.GetFacade() is { FlagSetup: true });
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "On the table") is not null); // nothing covers it any more
        // Neither the place on the floor nor the scale of 32 may stay behind in the garage.
        Assert.Equal(
            (System.Numerics.Vector3.Zero, System.Numerics.Vector3.One),
            (Machine.Transform.LocalPosition, Machine.Transform.LocalScale)
        );
    }
}
