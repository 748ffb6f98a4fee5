using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>The colours that a scenery or a body colour puts into a model's marked surfaces.</summary>
public sealed record Dress(
    uint Main = 0xF0F0F0,
    uint Base = 0x0F8FCB,
    uint Accent = 0xFF6A2A,
    uint Floor = 0x8C94A0,
    Picture? Sticker = null,
    Picture? FloorPattern = null,
    Picture? Texture = null
)
{
    public static readonly Dress Shop = new();
    public static readonly Dress Stadium = new(Base: 0xE8336A, Accent: 0x28C8F0, Floor: 0x586280);
    public static readonly Dress Garden = new(Base: 0xF07A12, Accent: 0x2E6FE0, Floor: 0x9A9C9C);
}

public sealed record Placed(ModelMesh Mesh, Matrix4x4 Place, Dress Dress);

/// <summary>Where the eye is and what it looks at; the field is vertical, in degrees.</summary>
public sealed record Eye(Vector3 From, Vector3 At, float Field, float Near = .02f)
{
    public Vector3 Up { get; init; } = Vector3.UnitY;
}

/// <summary>Models, light and eye for one picture, drawn without a graphics card.</summary>
public sealed class Stage
{
    public List<Placed> Models { get; } = [];
    public required Eye Eye { get; init; }
    public Light Light { get; init; } = Light.Garage;
    public Func<Vector3, Vector3> Around { get; init; } = Surroundings.Studio;

    /// <summary>sRGB colour behind the models, or none for a transparent ground.</summary>
    public uint? Back { get; init; }

    /// <summary>Pixels are drawn this many times finer in both directions and averaged.</summary>
    public int Fine { get; init; } = 3;

    /// <summary>Rays to the sun for each drawn pixel: 0 draws no shadows.</summary>
    public int ShadowRays { get; init; } = 1;

    /// <summary>Height of a plain ground that takes shadows and nothing else; none without.</summary>
    public float? Ground { get; init; }

    public Stage Add(ModelMesh mesh, Matrix4x4? place = null, Dress? dress = null)
    {
        Models.Add(new Placed(mesh, place ?? Matrix4x4.Identity, dress ?? Dress.Shop));
        return this;
    }

    public Picture Draw(int width, int height) => new Rasteriser(this, width * Fine, height * Fine).Draw().Shrunk(Fine);
}
