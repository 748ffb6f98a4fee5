using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Changes the triangles of the graphic beside it.</summary>
public abstract class GraphicEffect : Component, IMeshEffect
{
    protected Graphic? Target => GetComponent<Graphic>();

    protected override void OnEnabled() => Target?.MarkDirty();

    protected override void OnDisabled() => Target?.MarkDirty();

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Target?.MarkDirty();
    }

    public abstract void Change(List<UiVertex> triangles);

    /// <summary>Puts a coloured copy under the triangles from a start on: the graphic itself stays last, so it lies on top.</summary>
    protected static void AddShifted(List<UiVertex> triangles, ref int start, Vector2 shift, Color color, bool uses_alpha)
    {
        int end = triangles.Count;
        for (int i = start; i < end; i++)
        {
            UiVertex v = triangles[i];
            triangles.Add(v);
            triangles[i] = v with { Position = v.Position + shift, Color = uses_alpha ? color.WithAlpha(color.A * v.Color.A) : color };
        }
        start = end;
    }
}
