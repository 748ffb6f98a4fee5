using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Game.Driving;

namespace Tavrin.Tests.Play;

/// <summary>The machine stands on the desk of the workroom, or on its floor as large as a car, and is the garage's again
/// afterwards.</summary>
public sealed class TableTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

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
        m_game.FramesUntil(() => ScreenSearch.IsShown(m_game.App, "Take a picture") && Machine is { IsBuilding: false });
        m_game.Wait(5);
        float desk = Machine.Transform.Position.Y;
        m_game.Tap("close");
        m_game.Tap("Real size");
        m_game.Tap("Put it here");
        m_game.FramesUntil(() => ScreenSearch.IsShown(m_game.App, "Take a picture") && Machine is { IsBuilding: false });
        m_game.Wait(5);
        Assert.Equal(32, Machine.Transform.LocalScale.X);
        Assert.True(Machine.Transform.Position.Y < desk, "as large as a car, it stands on the desk");
        m_game.Tap("Take a picture");
        m_game.Tap("Save");
        m_game.See("Saved among your pictures");
        m_game.Tap("close");
        m_game.Tap("close");
        m_game.FramesUntil(() => MenuPitboxPreview.GetFacade() is { FlagSetup: true });
        m_game.FramesUntil(() => ScreenSearch.FindTouchable(m_game.App, "On the table") is not null); // nothing covers it any more
        Assert.Equal(
            (System.Numerics.Vector3.Zero, System.Numerics.Vector3.One),
            (Machine.Transform.LocalPosition, Machine.Transform.LocalScale)
        );
    }
}
