/*
 * Draws a ring of thin lines just before the camera on the same object. OnCreated makes the line
 * objects once, and OnLateUpdate only moves and recolours them, at random, whenever the pause has
 * run out. A new Strength therefore shows at the next redraw, not at once.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Speed lines that run towards the middle, right before the lens: new ones twenty times a second.</summary>
public sealed class IntensiveLineComponent : Component
{
    private const int Lines = 18;
    private const float Pause = 0.05f,
        Away = 0.12f,
        Width = 0.0017f,
        Cover = 0.75f,
        Innermost = 0.36f;
    private readonly LineRenderer[] m_lines = new LineRenderer[Lines];
    private float m_rest;

    /// <summary>0 = none.</summary>
    public float Strength { get; set; }

    protected override void OnCreated()
    {
        for (int i = 0; i < Lines; i++)
        {
            var node = new GameObject("line");
            node.Transform.SetParent(Transform, keepWorldPlacement: false);
            m_lines[i] = node.AddComponent<LineRenderer>();
            // Points are relative to the camera's object, so the lines travel with it between two
            // redraws.
            m_lines[i].IsInWorld = false;
            m_lines[i].StartWidth = Width;
            m_lines[i].EndWidth = 0;
            m_lines[i].Points = new Vector3[2];
        }
    }

    protected override void OnLateUpdate()
    {
        if ((m_rest -= App.Current.Clock.Delta) > 0 || GetComponent<Camera>() is not { } camera)
            return;
        m_rest = Pause;
        // Half the picture's height at the distance Away: dividing by 360 halves the angle and
        // turns it into radians. A field of 60 gives 0.12 * tan 30° = 0.069.
        float high = Away * MathF.Tan(camera.FieldOfView * MathF.PI / 360),
            wide = high * camera.Aspect;
        for (int i = 0; i < Lines; i++)
        {
            // Each line keeps to its own 20° sector, so chance can't heap them up on one side.
            float angle = (i + MathUtility.Random.NextSingle()) * MathF.Tau / Lines,
                inner = Innermost + 0.2f * MathUtility.Random.NextSingle();
            // A factor of 1.6 starts the lines outside the picture, as a corner lies at 1.41. They
            // end between 0.58 and 0.9 of the way to the edge, which leaves the middle free.
            var way = new Vector3(MathF.Cos(angle) * wide * 1.6f, MathF.Sin(angle) * high * 1.6f, 0);
            (m_lines[i].Points[0], m_lines[i].Points[1]) = (way with { Z = Away }, (way * inner) with { Z = Away });
            (m_lines[i].StartColor, m_lines[i].EndColor) = (Color.White.WithAlpha(Cover * Strength), Color.White.WithAlpha(0));
        }
    }
}
