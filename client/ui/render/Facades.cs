/*
 * Repeats one mesh along a line or around a rectangle and draws the copies in a single instanced
 * call. FacadeObjectData supplies mesh, material and the size of a copy; FacadeComponent holds the
 * scene's settings and calls its FacadeBridge on every update. The base class then asks the bridge
 * for matrices, the bridge picks the layout from the component's current fields, and the layout
 * fills an array that is kept between frames. Nothing is drawn until SetUp has handed over the
 * data.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>What a facade repeats.</summary>
public sealed class FacadeObjectData : EngineObject
{
    [SceneData]
    private Mesh? m_mesh;

    [SceneData]
    private Material? m_material;

    [SceneData]
    private Vector3 m_unit_size = Vector3.One;

    public Mesh? FacadeMesh => m_mesh;
    public Material? FacadeMaterial => m_material;

    /// <summary>Length and width of one copy.</summary>
    public Vector3 UnitSize => m_unit_size;
}

/// <summary>Draws many copies of one mesh in a single call, along a line or round a rectangle.</summary>
public abstract class FacadeBaseObject
{
    private FacadeObjectData? m_facade_data;
    private readonly PropertySet m_property_block = new();
    /// <summary>
    /// Kept between frames so that a steady layout allocates nothing. It only grows, so entries
    /// beyond the current count may be left over from a longer layout, and the draw call takes just
    /// the first count of them.
    /// </summary>
    private Matrix4x4[] m_draw_matrix_list = [];

    public int DrawLayer { get; set; }
    public bool IsSetupped => m_facade_data is not null;
    /// <summary>
    /// Zero without data, which makes both layouts return before they divide by it.
    /// </summary>
    public Vector3 GetUnitSize => m_facade_data?.UnitSize ?? Vector3.Zero;

    public void SetFacadeData(FacadeObjectData? data) => m_facade_data = data;

    /// <summary>Once a frame.</summary>
    public void UpdateObject()
    {
        if (m_facade_data is not { FacadeMesh: { } mesh, FacadeMaterial: { } material })
            return;
        // Starts from zero in each frame, because the layouts reserve room for their own copies
        // only and append at count.
        int count = 0;
        updateFacadeObject(ref m_draw_matrix_list, ref count, m_property_block);
        if (count > 0)
            App.Current.Drawing.DrawInstances(mesh, material, m_draw_matrix_list.AsSpan(0, count), DrawLayer, m_property_block);
    }

    /// <summary>
    /// Implementations write matrices from index count on and raise count by as many. The array
    /// comes by reference since growing it puts a new one in its place; a count left at zero draws
    /// nothing.
    /// </summary>
    protected abstract void updateFacadeObject(ref Matrix4x4[] matrices, ref int count, PropertySet properties);

    protected static void resizeMatrixList(ref Matrix4x4[] matrices, int count)
    {
        if (matrices.Length < count)
            Array.Resize(ref matrices, count);
    }

    /// <summary>Copies ahead of a place; answers where the next one would stand.</summary>
    private static Vector3 AddSide(
        Matrix4x4[] matrices,
        ref int count,
        int copies,
        Vector3 start,
        Quaternion rotation,
        Vector3 scale,
        float step
    )
    {
        // System.Numerics multiplies row vectors, so the left factor acts first: a copy is scaled
        // along its own axes and then turned. The other order would skew copies of uneven scale.
        Matrix4x4 turned = Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(rotation);
        // One step along the turned Z axis. The scale isn't applied to it, so it changes the size
        // of the copies but not their spacing.
        var ahead = Vector3.Transform(new Vector3(0, 0, step), rotation);
        for (int i = 0; i < copies; i++)
        {
            Matrix4x4 place = turned;
            place.Translation = start + ahead * i;
            matrices[count++] = place;
        }
        return start + ahead * copies;
    }

    /// <summary>
    /// Only whole copies are placed: a length of 10 with a unit of 3 gives 3 copies, and the last 1
    /// stays empty. A length shorter than one unit gives none.
    /// </summary>
    protected void LayOutLine(ref Matrix4x4[] matrices, ref int count, Transform at, Vector3 offset, float length)
    {
        Vector3 unit = GetUnitSize;
        if (unit.Z <= 0)
            return;
        int copies = (int)(length / unit.Z);
        resizeMatrixList(ref matrices, copies);
        AddSide(matrices, ref count, copies, at.Position + Vector3.Transform(offset, at.Rotation), at.Rotation, at.WorldScale, unit.Z);
    }

    /// <summary>Four sides end to end, each turned by a quarter.</summary>
    protected void LayOutRectangle(ref Matrix4x4[] matrices, ref int count, Transform at, Vector3 offset, float length_x, float length_z)
    {
        Vector3 unit = GetUnitSize;
        if (unit.X <= 0 || unit.Z <= 0)
            return;
        int across = (int)(length_x / unit.X),
            along = (int)(length_z / unit.Z);
        // Room for all four sides at once, as opposite sides have equal numbers: 5 across and 3
        // along need 16 places. AddSide doesn't check the array's length.
        resizeMatrixList(ref matrices, 2 * (across + along));
        Vector3 corner = at.Position + Vector3.Transform(offset, at.Rotation);
        // Each side begins where the one before it ended, so the order of the sides matters. The
        // quarter turn stands to the right of the object's rotation and so acts first, about the
        // object's own upright axis.
        for (int side = 0; side < 4; side++)
            corner = AddSide(
                matrices,
                ref count,
                side % 2 == 0 ? across : along,
                corner,
                at.Rotation * Rotations.FromAngles(new Vector3(0, side * 90, 0)),
                at.WorldScale,
                unit.Z
            );
    }
}

/// <summary>Places a facade in a scene.</summary>
public sealed class FacadeComponent : Component
{
    public enum DrawType
    {
        DrawLine,
        DrawRect,
    }

    [SceneData]
    private FacadeObjectData? m_fadace_data;

    [SceneData]
    private DrawType m_draw_type;

    [SceneData]
    private float m_draw_length_x = 1;

    [SceneData]
    private float m_draw_length_z = 1;

    [SceneData]
    private Vector3 m_offset;

    /// <summary>
    /// Negative values are raised to 0 in SetUp, so the default of -1 draws on layer 0.
    /// </summary>
    [SceneData]
    private int m_draw_layer = -1;
    private FacadeBridge? m_facade_object;

    public DrawType DrawFacadeType
    {
        get => m_draw_type;
        set => m_draw_type = value;
    }
    public float DrawLengthX
    {
        get => m_draw_length_x;
        set => m_draw_length_x = value;
    }
    public float DrawLengthZ
    {
        get => m_draw_length_z;
        set => m_draw_length_z = value;
    }
    public Vector3 DrawOffset
    {
        get => m_offset;
        set => m_offset = value;
    }
    public int DrawLayer
    {
        get => m_draw_layer;
        // The layer is copied into the bridge, so a change has to be passed on. Type, lengths and
        // offset need no such step: the bridge reads them from the component in every frame.
        set
        {
            m_draw_layer = value;
            SetUp();
        }
    }

    protected override void OnFirstFrame() => SetUp();

    protected override void OnUpdate() => m_facade_object?.UpdateObject();

    /// <summary>
    /// May run before the first frame through the DrawLayer setter, and more than once; the bridge
    /// is made the first time and kept after that.
    /// </summary>
    private void SetUp()
    {
        m_facade_object ??= new FacadeBridge(this);
        m_facade_object.SetFacadeData(m_fadace_data);
        m_facade_object.DrawLayer = Math.Max(0, m_draw_layer);
    }

    private sealed class FacadeBridge(FacadeComponent parent) : FacadeBaseObject
    {
        protected override void updateFacadeObject(ref Matrix4x4[] matrices, ref int count, PropertySet properties)
        {
            if (parent.m_draw_type == DrawType.DrawLine)
                LayOutLine(ref matrices, ref count, parent.Transform, parent.m_offset, parent.m_draw_length_z);
            else
                LayOutRectangle(ref matrices, ref count, parent.Transform, parent.m_offset, parent.m_draw_length_x, parent.m_draw_length_z);
        }
    }
}
