/*
 * Drives PreviewBirdEyeCamera with made-up finger input and checks that the course bounds and the
 * height limits hold. The steps share one camera, so each starts from where the last one left it.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Race;

public sealed class BirdEyeCameraTests
{
    [Fact]
    public void Fingers_push_and_zoom_the_preview_but_never_lose_the_course()
    {
        var camera = new PreviewBirdEyeCamera();
        Quaternion down = Rotations.FromAngles(90, 0, 0);
        camera.Initialize(new Vector3(0, 10, 0), down, 54, camera_param: null, new Bounds(Vector3.Zero, new Vector3(4, 0, 6)));
        Update(
            new()
            {
                IsInput = true,
                IsMove = true,
                MoveDiff = new Vector2(10_000, 0),
            }
        );
        // The camera moves against the fingers, and a push of 10,000 ends at -4.
        Assert.Equal(-4, camera.Position.X, 0.001f);
        Update(
            new()
            {
                IsInput = true,
                IsZoom = true,
                ZoomDiff = 100_000,
            }
        );
        Assert.Equal(3, camera.Position.Y, 0.001f);
        Update(
            new()
            {
                IsInput = true,
                IsZoom = true,
                ZoomDiff = -100_000,
            }
        );
        // Zooming starts at height 10 and is held between 3 and 18, however large the difference.
        Assert.Equal(18, camera.Position.Y, 0.001f);
        // The inactive update makes the camera forget the push, so the next active one without
        // input is back at X 0.
        camera.Update(target_object: null, default, is_active: false);
        Update(default);
        Assert.Equal(0, camera.Position.X, 0.001f);

        void Update(InputController.InputData fingers) => camera.Update(target_object: null, fingers, is_active: true);
    }
}
