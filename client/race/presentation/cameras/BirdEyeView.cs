/*
 * Aims a camera down at a box, turns it to suit the picture's shape, then has CameraUtility work
 * out the position from that rotation and the lens, so field of view and near plane must be set
 * before the call.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

public static class BirdEyeView
{
    /// <summary>Straight above a box, which lies along the longer side of the picture and fits into it. 0 = the window's size.</summary>
    public static void SetBirdEyeCamera(Camera target_camera, Bounds target_bounds, float screen_width, float screen_height)
    {
        float width = screen_width > 0 ? screen_width : App.Current.Window.Width,
            height = screen_height > 0 ? screen_height : App.Current.Window.Height;
        Quaternion rotation = Rotations.FromAngles(new Vector3(89.9f, 0, 0));
        Vector3 size = target_bounds.Size;
        // A picture of 720 by 1280 and a box 10 long in X and 4 in Z get the quarter turn; a
        // square picture or box gets none.
        if (width < height && size.X > size.Z || width > height && size.X < size.Z)
            rotation *= Rotations.FromAngles(new Vector3(0, 0, -90));
        target_camera.Transform.SetPositionAndRotation(Vector3.UnitY, rotation);
        target_camera.Transform.LocalPosition = CameraUtility.CalculateKeepInSightPosition(
            target_bounds,
            target_camera.Transform.LocalRotation,
            target_camera.FieldOfView,
            target_camera.Near,
            width,
            height
        );
    }
}
