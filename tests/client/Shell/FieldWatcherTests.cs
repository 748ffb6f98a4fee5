/*
 * Checks the debug overlay that writes the marked fields of components into a Label. The tests
 * build plain engine objects, switch the static FieldWatcher on, run one frame and read the text.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Shell;

public sealed class FieldWatcherTests : ClientTest
{
    private class Moving : Component
    {
        [FieldWatch]
        private int m_speed = 5;
        public int Twice => m_speed * 2;
    }

    private sealed class Wheel : Moving
    {
        /// <summary>
        /// Side is marked and Teeth isn't, so only Side may appear, next to the private m_speed
        /// from the base class.
        /// </summary>
        [FieldWatch]
        public string Side = "left";
        public int Teeth = 8;
    }

    public override void Dispose()
    {
        // The flag is static and would otherwise carry over into the next test.
        DebugLauncher.IsOffered = false;
        base.Dispose();
    }

    [Fact]
    public void Marked_fields_are_shown_from_the_camera_on()
    {
        DebugLauncher.IsOffered = true;
        Label shown = new GameObject("overlay", typeof(RectTransform), typeof(Label), typeof(FieldWatcher)).GetComponent<Label>()!;
        new GameObject("far", typeof(Moving)).Transform.Position = new Vector3(0, 0, 9);
        new GameObject("near", typeof(Wheel));
        new GameObject("off", typeof(Wheel)).SetActive(false);
        FieldWatcher.IsWatch = true;
        Frames(1);
        // Nearest comes first: near is at 0 and far at z 9. The inactive object is left out.
        Assert.Equal("near\n  Side = left\n  m_speed = 5\nfar\n  m_speed = 5", shown.Text);

        FieldWatcher.TargetCamera = new GameObject("camera", typeof(Camera)).GetComponent<Camera>();
        // From z 10, far is 1 away and near is 10, so the order turns round.
        FieldWatcher.TargetCamera!.Transform.Position = new Vector3(0, 0, 10);
        Frames(1);
        Assert.StartsWith("far", shown.Text);
        FieldWatcher.IsWatch = false;
        Assert.Equal("", shown.Text);
    }

    [Fact]
    public void Players_have_no_overlay()
    {
        var overlay = new GameObject("overlay", typeof(RectTransform), typeof(Label), typeof(FieldWatcher));
        FieldWatcher.IsWatch = true;
        Frames(1);
        // Without the offer, the overlay removes itself and the watch request is dropped.
        Assert.True(overlay.IsDestroyed && FieldWatcher.TargetCamera is null && !FieldWatcher.IsWatch);
    }
}
