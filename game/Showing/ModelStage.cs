/*
 * Sets up a small scene about a model and turns it. Show measures the model, hangs it under a
 * turntable, and adds light, floor and a camera whose distance follows from the model's size;
 * OnUpdate then turns the table in each frame. Without a window the model keeps its first turn
 * instead and gets a baked shadow.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Game.Showing;

/// <summary>Shows a model by itself: on a plain floor in soft light, turning, as large as the view.</summary>
public sealed class ModelStage : Component
{
    /// <summary>
    /// Angles are in degrees; a whole turn takes 12 seconds.
    /// </summary>
    private const float FieldOfView = 25,
        DegreesPerSecond = 30,
        FirstTurn = -35;
    /// <summary>
    /// The turntable, not the model itself. Show sets it right after adding the component, before a
    /// frame can reach OnUpdate.
    /// </summary>
    private Transform m_model = null!;

    public static void Show(GameObject model)
    {
        ModelStage stage = new GameObject("stage").AddComponent<ModelStage>();
        // The box around all renderers. A model without any gets a small one at the origin, so
        // that the distances below, all multiples of its size, don't become zero.
        Bounds? all = null;
        foreach (MeshRenderer renderer in model.GetComponentsInChildren<MeshRenderer>())
            all = all is { } known ? known.Include(renderer.Bounds) : renderer.Bounds;
        Bounds bounds = all ?? new Bounds(Vector3.Zero, new Vector3(0.1f));
        stage.m_model = new GameObject("turntable").Transform;
        // The pivot lies under the middle of the model at its lowest point: it turns about its own
        // upright axis, and the floor can take the same height.
        stage.m_model.Position = bounds.Center with { Y = bounds.Min.Y };
        model.Transform.SetParent(stage.m_model);

        Light light = new GameObject("light").AddComponent<Light>();
        light.Transform.Rotation = Rotations.Look(new Vector3(-0.5f, -0.95f, 0.45f), Vector3.UnitY);
        light.SunColor = new Vector3(1.9f, 1.82f, 1.7f);
        light.SkyColor = new Vector3(0.34f, 0.40f, 0.50f);
        light.GroundColor = new Vector3(0.16f, 0.15f, 0.17f);
        float size = bounds.Extents.Length();
        AddFloor(stage.m_model.Position, size * 20);

        Camera camera = new GameObject("camera").AddComponent<Camera>();
        camera.FieldOfView = FieldOfView;
        camera.BackgroundColor = Color.Parse("AEB4C0");
        // Both planes grow with the model, so small and large ones get the same depth precision.
        // The floor reaches 20 sizes to each side, its corners some 28, well within the far plane.
        camera.Near = size * 0.05f;
        camera.Far = size * 60;
        // Fits a ball of radius size into the view: with size 1 and a wide view 1 / sin 12.5° is
        // 4.62, and 0.92 of that 4.25. In a view narrower than high the width is the limit, so an
        // aspect of 0.5 doubles it to 8.5.
        float distance = size / MathF.Sin(FieldOfView / 2 * MathF.PI / 180) / Math.Min(camera.Aspect, 1) * 0.92f;
        camera.Transform.Position = bounds.Center + Vector3.Normalize(new Vector3(0, 0.42f, 1)) * distance;
        camera.Transform.LookAt(bounds.Center);
        // Comes after the measuring, which needs the unturned model, and before the bake, so that
        // the shadow belongs to the pose that is seen.
        stage.m_model.LocalAngles = new Vector3(0, FirstTurn, 0);
        if (App.Current.Options.IsHeadless)
            stage.m_model.AddComponent<SunShadow>().Bake(light); // on a turning model it would stand still
    }

    private static void AddFloor(Vector3 at, float half)
    {
        var floor = new GameObject("floor");
        // Slightly below the model, by 0.004 of its size, or faces at its very bottom would share
        // a plane with the floor and flicker.
        floor.Transform.Position = at - new Vector3(0, half * 0.0002f, 0);
        floor.AddComponent<MeshFilter>().Mesh = new Mesh
        {
            Positions = [new(-half, 0, -half), new(-half, 0, half), new(half, 0, half), new(half, 0, -half)],
            Indices = [0, 1, 2, 0, 2, 3],
        };
        var paint = new Material("Lit") { Color = Color.Parse("6C727E") };
        paint.Properties.SetVector("_Surface", new Vector4(0.35f, 0.25f, 0, 0));
        floor.AddComponent<MeshRenderer>().Material = paint;
    }

    protected override void OnUpdate()
    {
        // Without a window it stands still, so a picture doesn't depend on how many frames ran
        // before it.
        if (!App.Current.Options.IsHeadless)
            m_model.Rotate(new Vector3(0, DegreesPerSecond * App.Current.Clock.Delta, 0));
    }
}
