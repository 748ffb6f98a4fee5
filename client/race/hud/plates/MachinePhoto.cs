/*
 * Takes a still picture of the machine in a given lane by borrowing the race's temporary camera.
 * Take saves the state of both objects, poses them, lets ObjectSnapshot capture, then puts back
 * what it saved. The live scene is altered in between, so any further setting changed here needs
 * its own save and restore.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A machine alone, from the front and above, as its row shows it.</summary>
public static class MachinePhoto
{
    private const int WIDTH = 220,
        HEIGHT = 160;
    private const float FIELD_OF_VIEW = 36,
        NEAR = 0.02f;

    /// <summary>The race's spare camera is borrowed, and the machine turned for a moment.</summary>
    public static Texture? Take(RaceManager? race, int lane)
    {
        // A missing race, machine or camera gives null before anything has been touched.
        if (!race.IsAlive() || race.GetMachineObject(lane) is not { } machine || race.GetTemporaryCamera() is not { } camera)
            return null;
        bool is_shown = machine.ActiveSelf;
        Quaternion lies = machine.Transform.Rotation;
        Quaternion looks = camera.Transform.Rotation;
        float view = camera.FieldOfView;
        float near = camera.Near;
        bool had_haze = camera.HasHaze;
        Color background = camera.BackgroundColor;
        machine.SetActive(true);
        // With the machine's own heading removed, the fixed camera turn, 2.5 rad of yaw (about 143
        // degrees) and 0.42 rad of pitch (about 24), sees it from the same side wherever it faced.
        machine.Transform.Rotation = Quaternion.Identity;
        camera.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(2.5f, 0.42f, 0);
        camera.FieldOfView = FIELD_OF_VIEW;
        camera.Near = NEAR;
        camera.HasHaze = false;
        camera.BackgroundColor = Color.Clear;
        Texture? picture = ObjectSnapshot.CaptureThumbnail(
            machine,
            camera,
            Vector3.Zero,
            ObjectSnapshot.GetDefaultThumnailLayer(),
            WIDTH,
            HEIGHT,
            is_alpha_adjusted: false
        );
        camera.FieldOfView = view;
        camera.Near = near;
        camera.HasHaze = had_haze;
        camera.BackgroundColor = background;
        camera.Transform.Rotation = looks;
        machine.Transform.Rotation = lies;
        machine.SetActive(is_shown);
        return picture;
    }
}
