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
        if (!race.IsAlive() || race.GetMachineObject(lane) is not { } machine || race.GetTemporaryCamera() is not { } camera)
            return null;
        (bool is_shown, Quaternion lies) = (machine.ActiveSelf, machine.Transform.Rotation);
        (Quaternion looks, float view, float near, bool had_haze, Color background) = (
            camera.Transform.Rotation,
            camera.FieldOfView,
            camera.Near,
            camera.HasHaze,
            camera.BackgroundColor
        );
        machine.SetActive(true);
        machine.Transform.Rotation = Quaternion.Identity;
        camera.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(2.5f, 0.42f, 0);
        (camera.FieldOfView, camera.Near, camera.HasHaze, camera.BackgroundColor) = (FIELD_OF_VIEW, NEAR, false, Color.Clear);
        Texture? picture = ObjectSnapshot.CaptureThumbnail(
            machine,
            camera,
            Vector3.Zero,
            ObjectSnapshot.GetDefaultThumnailLayer(),
            WIDTH,
            HEIGHT,
            is_alpha_adjusted: false
        );
        (camera.FieldOfView, camera.Near, camera.HasHaze, camera.BackgroundColor) = (view, near, had_haze, background);
        camera.Transform.Rotation = looks;
        machine.Transform.Rotation = lies;
        machine.SetActive(is_shown);
        return picture;
    }
}
