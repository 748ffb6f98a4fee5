using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A part of a texture for the interface: its place, its pivot and the borders of its 9 slices, in pixels.</summary>
public sealed class Sprite : EngineObject
{
    public Sprite(Texture? texture, Rect? place = null, Vector2? pivot = null, Vector4 border = default, float unitsPerPixel = 1)
    {
        Texture = texture;
        Place = place ?? new Rect(0, 0, texture?.Width ?? 0, texture?.Height ?? 0);
        Pivot = pivot ?? new Vector2(0.5f);
        Border = border;
        UnitsPerPixel = unitsPerPixel;
    }

    public Texture? Texture { get; }

    /// <summary>In the texture, y up.</summary>
    public Rect Place { get; }
    public Vector2 Pivot { get; }

    /// <summary>Left, bottom, right, top: these edges keep their size when the sprite is stretched.</summary>
    public Vector4 Border { get; }
    public float UnitsPerPixel { get; }

    /// <summary>Size in canvas units when nothing else is said.</summary>
    public Vector2 Size => Place.Size * UnitsPerPixel;

    /// <summary>Takes the text colour around it.</summary>
    public bool IsGlyph { get; init; }

    /// <summary>The form for larger places, from this length of their shorter side on: plates with a deeper cut.</summary>
    public Sprite? Larger { get; init; }
    public float LargerFrom { get; init; }

    public Sprite ForSize(float shorterSide) =>
        Larger is { IsDestroyed: false } next && shorterSide >= LargerFrom ? next.ForSize(shorterSide) : this;

    internal void Write(BinaryWriter w)
    {
        w.Write(Texture?.Name ?? "");
        w.Write(new Vector4(Place.X, Place.Y, Place.Width, Place.Height));
        w.Write(Border);
        w.Write(new Vector4(Pivot.X, Pivot.Y, UnitsPerPixel, IsGlyph ? 1 : 0));
        w.Write(Larger?.Name ?? "");
        w.Write(LargerFrom);
    }

    internal static Sprite Read(BinaryReader r, AssetSource assets)
    {
        Texture? texture = assets.Load<Texture>(r.ReadString(), asLight: false);
        Vector4 place = r.ReadVector4(),
            border = r.ReadVector4(),
            rest = r.ReadVector4();
        Sprite? larger = assets.Load<Sprite>(r.ReadString());
        return new Sprite(texture, new Rect(place.X, place.Y, place.Z, place.W), new Vector2(rest.X, rest.Y), border, rest.Z)
        {
            IsGlyph = rest.W != 0,
            Larger = larger,
            LargerFrom = r.ReadSingle(),
        };
    }
}
