/*
 * Compares each item with the mesh, place, material and properties it was last made from, and
 * redoes only what differs. Refresh is the entry: it takes an object number, writes the place, and
 * calls Reshape for new geometry and Dress for new looks. Reshape only marks and queues the item;
 * Upload moves the triangles to the card, either called directly or through UploadWaiting, which
 * works off the queue within a budget. Release returns everything an item holds, after which
 * Refresh can fill it again.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Keeps items in line with their meshes, places and materials, and gives them room on the graphics card.</summary>
internal sealed class DrawItems(GraphicsDevice device)
{
    private static readonly int s_cull = PropertySet.IdOf("_Cull"),
        s_depth_write = PropertySet.IdOf("_DepthWrite"),
        s_depth_test = PropertySet.IdOf("_DepthTest");

    /// <summary>
    /// Checked before each item, so the last one may overshoot: with items of 15,000 and 10,000
    /// vertices both go up, and a third waits for the next call.
    /// </summary>
    private const int VerticesAFrame = 20_000;

    /// <summary>Seconds; a frame of this age takes one item only.</summary>
    private const double BusyFrame = 0.004;
    private readonly Dictionary<ulong, int> m_looks = [];
    private readonly Queue<DrawItem> m_waiting = new();

    public GeometryStore Geometry { get; } = new(device.Gl);
    public ObjectTable Objects { get; } = new(device.Gl);

    /// <summary>False when there is nothing to draw.</summary>
    public bool Refresh(DrawItem item, Mesh? mesh, Material? material, PropertySet? properties, in Matrix4x4 place, int placeVersion)
    {
        if (mesh is null || mesh.IsDestroyed || mesh.Indices.Length == 0 || mesh.Positions.Length == 0)
        {
            Release(item);
            return false;
        }
        if (item.Number < 0)
        {
            item.Number = Objects.Take();
            // Any version but the wanted one makes the item count as moved, so a new number gets
            // its place written.
            item.PlaceVersion = placeVersion - 1;
        }

        bool moved = item.PlaceVersion != placeVersion,
            mirrored = item.IsMirrored;
        // A negative determinant means the place mirrors the mesh and turns its triangles' winding
        // round. Scale (-1, 1, 1) gives -1 and is mirrored; (-1, -1, 1) gives 1 and is not.
        if (moved)
            mirrored = place.GetDeterminant() < 0;
        bool reshaped = !ReferenceEquals(item.Mesh, mesh) || item.MeshVersion != mesh.Version;
        // Indices are taken for a mesh and a winding together, so a flip alone also needs new
        // ones.
        if (reshaped || mirrored != item.IsMirrored)
            Reshape(item, mesh, mirrored);
        // The box depends on the mesh as well as the place, so a changed mesh renews it even for
        // an item that stood still.
        if (moved || reshaped)
        {
            item.PlaceVersion = placeVersion;
            Objects.SetPlace(item.Number, place);
            Bounds box = mesh.Bounds.Transform(place);
            item.Center = box.Center;
            item.Extents = box.Extents;
        }
        // A changed version catches edits made inside the same material or property set; null
        // counts as version 0.
        if (
            !ReferenceEquals(item.Material, material)
            || !ReferenceEquals(item.Properties, properties)
            || item.MaterialVersion != (material?.Version ?? 0)
            || item.PropertiesVersion != (properties?.Version ?? 0)
        )
            Dress(item, material, properties);
        return true;
    }

    public void Release(DrawItem item)
    {
        if (item.Number < 0)
            return;
        if (item.FirstVertex >= 0)
            Geometry.GiveVertices(item.FirstVertex, item.VertexCount);
        // Needs the mesh and winding the indices were taken with, so it must run before those
        // fields are cleared or changed.
        if (item.Indices is not null)
            Geometry.GiveIndices(item.Mesh!, item.IsMirrored, item.Indices);
        Objects.Give(item.Number);
        item.Number = -1;
        item.FirstVertex = -1;
        item.Indices = null;
        item.Mesh = null;
        item.Material = null;
        item.MaterialVersion = -1; // whatever it shows next, it is dressed anew
        item.Properties = null;
        item.Shader = null;
        // The item may still be in the queue; UploadWaiting drops entries that no longer wait.
        item.Waits = false;
    }

    /// <summary>What is seen is uploaded when it is drawn. The rest follows little by little, before a camera turns to it; much of it is
    /// gone by then.</summary>
    private void Reshape(DrawItem item, Mesh mesh, bool mirrored)
    {
        // Given back under the old mesh and winding, before both are overwritten. The vertices are
        // kept, since Upload can write over them if the count stays the same.
        if (item.Indices is not null)
            Geometry.GiveIndices(item.Mesh!, item.IsMirrored, item.Indices);
        item.Mesh = mesh;
        item.MeshVersion = mesh.Version;
        item.IsMirrored = mirrored;
        item.Indices = null;
        // With no indices counted, the old range can't be drawn until Upload has set a new one.
        item.IndexCount = 0;
        if (!item.Waits)
            m_waiting.Enqueue(item);
        item.Waits = true;
    }

    public void UploadWaiting()
    {
        int vertices = VerticesAFrame;
        // The first upload ignores the frame's age, so the queue moves on even in busy frames.
        // Entries that no longer wait cost none of the budget.
        while (
            vertices > 0
            && (vertices == VerticesAFrame || App.Current.Clock.FrameAge < BusyFrame)
            && m_waiting.TryDequeue(out DrawItem? item)
        )
            if (item.Waits)
            {
                Upload(item);
                vertices -= item.VertexCount;
            }
    }

    /// <summary>
    /// Needs an item that Refresh has given a mesh and a number. Clearing Waits makes a queue entry
    /// left behind harmless.
    /// </summary>
    public void Upload(DrawItem item)
    {
        Mesh mesh = item.Mesh!;
        int count = mesh.Positions.Length;
        if (item.FirstVertex >= 0 && item.VertexCount == count)
            Geometry.WriteVertices(mesh, item.Number, item.FirstVertex);
        else
        {
            if (item.FirstVertex >= 0)
                Geometry.GiveVertices(item.FirstVertex, item.VertexCount);
            item.FirstVertex = Geometry.TakeVertices(mesh, item.Number);
            item.VertexCount = count;
        }
        // A mesh without parts is drawn whole as part 0: 36 indices give (0, 36). A part beyond
        // the list gives (0, 0) and draws nothing.
        item.Indices = Geometry.TakeIndices(mesh, item.IsMirrored);
        (int start, int length) =
            item.Part < mesh.Parts.Length ? mesh.Parts[item.Part]
            : item.Part == 0 ? (0, mesh.Indices.Length)
            : (0, 0);
        item.FirstIndex = item.Indices.Start + start;
        item.IndexCount = length;
        item.Waits = false;
    }

    private void Dress(DrawItem item, Material? material, PropertySet? properties)
    {
        item.Material = material;
        item.MaterialVersion = material?.Version ?? 0;
        item.Properties = properties;
        item.PropertiesVersion = properties?.Version ?? 0;
        PropertySet? values = material?.Properties;
        Shader shader = device.Shaders.Find(material?.Shader ?? "Lit", material?.KeywordText ?? "");
        // One bit for each listed property that the item or its material sets: the first and third
        // give binary 101, so 5. That number picks the shader variant, which is looked up once and
        // then kept in Specials.
        int special = 0;
        for (int i = 0; i < shader.Given.Length; i++)
        {
            int given = shader.Given[i].property;
            if (properties is not null && properties.TryGet(given, out _) || values is not null && values.TryGet(given, out _))
                special |= 1 << i;
        }
        if (special != 0)
            shader = shader.Specials[special] ??= device.Shaders.Find(shader.Name, material?.KeywordText + shader.KeywordsOf(special));
        item.Shader = shader;
        for (int i = 0; i < shader.ObjectValues.Length; i++)
        {
            (int property, Vector4 standard) = shader.ObjectValues[i];
            PropertyValue value = default;
            // The item's own properties win over the material's, and those over the shader's
            // standard value. From a list the item takes the entry at its Instance, or zero past
            // the end.
            bool known =
                properties is not null && properties.TryGet(property, out value)
                || values is not null && values.TryGet(property, out value);
            Objects.SetValue(
                item.Number,
                i,
                !known
                    ? standard
                    : value.Object switch
                    {
                        float[] list => new Vector4(item.Instance < list.Length ? list[item.Instance] : 0, 0, 0, 0),
                        Vector4[] list => item.Instance < list.Length ? list[item.Instance] : default,
                        _ => value.Vector,
                    }
            );
        }
        int queue = material?.Queue ?? 2000;
        // These three switches are read from the material alone; the same names in the item's
        // properties have no effect here. Depth writing is off by default from queue 3000 on.
        item.IsTwoSided = Flag(values, s_cull, 1) == 0;
        item.HasNoDepthWrite = Flag(values, s_depth_write, queue >= 3000 ? 0 : 1) == 0;
        item.HasNoDepthTest = Flag(values, s_depth_test, 1) == 0;
        item.Queue = queue;
        // Times 8 frees the low three bits for the switches: a shader signature of 5, two-sided
        // and without depth test, gives 40 + 1 + 4 = 45.
        item.Signature =
            shader.Signature(properties, values) * 8
            + (item.IsTwoSided ? 1u : 0)
            + (item.HasNoDepthWrite ? 2u : 0)
            + (item.HasNoDepthTest ? 4u : 0);
        // Looks are drawn in the order in which they first appeared, so that the same run gives the same picture.
        if (m_looks.Count > 4096)
            m_looks.Clear();
        // The count is read before the entry is added, so the first look gets 0. After the map was
        // cleared, numbering starts at 0 again.
        if (!m_looks.TryGetValue(item.Signature, out item.Look))
            m_looks[item.Signature] = item.Look = m_looks.Count;
    }

    private static float Flag(PropertySet? values, int property, float standard) =>
        values is not null && values.TryGet(property, out PropertyValue value) ? value.Vector.X : standard;
}
