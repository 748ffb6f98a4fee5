using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>What a built object answers while parts of it are still on their way.</summary>
public interface IAttachRequestable
{
    void AbortRequest();
    bool IsFinishedAttachRequest { get; }
}

/// <summary>A built course: its pieces in driving order, and everything that belongs to them.</summary>
public sealed partial class Course : Component, IAttachRequestable
{
    private CourseBoundVolume m_bounds = null!;
    private GameObject? m_bg_object,
        m_ambient_shadow_plane;
    private PropManageList? m_prop_manage_list;
    private Section[]? m_cached_sections;

    /// <summary>The node whose direct children are the pieces.</summary>
    public GameObject SectionsObject { get; private set; } = null!;
    public PropManageList PropManageList => m_prop_manage_list ??= new PropManageList(this);
    public CameraPlacementList? CameraList { get; set; }

    protected override void OnCreated()
    {
        Enabled = false;
        SectionsObject = new GameObject("sections");
        SectionsObject.Transform.SetParent(Transform, keepWorldPlacement: false);
        m_bounds = SectionsObject.AddComponent<CourseBoundVolume>();
    }

    public void Clear()
    {
        RemoveAllSections();
        SetBackGround(null);
    }

    // Pieces

    public void RemoveAllSections()
    {
        PropManageList.Clear();
        m_cached_sections = null;
        for (int i = SectionsObject.Transform.ChildCount - 1; i >= 0; i--)
            RemoveSection(i);
        SectionsObject.Transform.SetPositionAndRotation(Vector3.Zero, Quaternion.Identity);
        m_bounds.SetDirty();
        DestroyStartSection();
        AttachAmbientShadowPlane(null);
    }

    public void AddSection(GameObject? node, int sibling)
    {
        if (node == null || node.GetComponent<ISection>() is not { } section)
            return;
        node.Transform.SetParent(SectionsObject.Transform);
        if (sibling >= 0)
            node.Transform.SiblingIndex = sibling;
        section.ReadySectionBound();
        m_bounds.SetDirty();
    }

    public void RemoveSection(int sibling)
    {
        if (GetChildOfSections(sibling) is not { } node || node.GetComponent<ISection>() is null)
            return;
        RaceUtility.DestroyNode(node);
        m_bounds.SetDirty();
    }

    private Section[] AllSections => m_cached_sections ?? SectionsObject.GetComponentsInChildren<Section>(includeInactive: true);

    public Section? GetSection(int index) => AllSections is var all && (uint)index < (uint)all.Length ? all[index] : null;

    public int GetSectionCount() => AllSections.Length;

    public Section[]? GetAllSection() => AllSections is { Length: > 0 } all ? all : null;

    /// <summary>From here on the pieces are taken from a fixed list.</summary>
    public void CacheSectionList() => m_cached_sections = SectionsObject.GetComponentsInChildren<Section>(includeInactive: true);

    public int GetChildCountOfSections() => SectionsObject.Transform.ChildCount;

    public GameObject? GetChildOfSections(int index) =>
        (uint)index < (uint)GetChildCountOfSections() ? SectionsObject.Transform.GetChild(index).GameObject : null;

    // What stands around them

    public void SetBackGround(GameObject? node)
    {
        if (m_bg_object != null)
        {
            m_bg_object.Transform.SetParent(null);
            // The new one was made while the old one stood, and has taken that one's picture for what was there before.
            BGObject? successor = node.OrNull()?.GetComponent<BGObject>();
            successor?.SetEnableEnvTexture(false);
            m_bg_object.GetComponent<BGObject>()?.ReleaseEnvTexture();
            successor?.PublishEnvTexture();
            Destroy(m_bg_object);
        }
        m_bg_object = node;
        AdjustPositionBGObject();
    }

    public GameObject? GetBackGround() => m_bg_object.OrNull();

    public Collider? GetBGObjectCollider() => GetBackGround()?.GetComponent<Collider>();

    /// <summary>What would stand in the way of a view from above is hidden.</summary>
    public bool IsBirdEyeCulling { get; private set; }

    public void SetBirdEyeCulling(bool is_culling)
    {
        IsBirdEyeCulling = is_culling;
        GetBackGround()?.GetComponent<BGObject>()?.SetVisibleSpecifyObject(!is_culling);
        SpecifyCullingTag.SetVisible(SectionsObject, !is_culling);
        if (m_shadow_from_above != null)
            m_shadow_from_above.Enabled = is_culling;
    }

    public void AttachAmbientShadowPlane(GameObject? node)
    {
        RaceUtility.DestroyNode(m_ambient_shadow_plane);
        m_ambient_shadow_plane = node;
        if (node != null)
            node.Transform.SetParent(Transform);
    }

    public GameObject? GetAmbientShadowPlane() => m_ambient_shadow_plane.OrNull();

    /// <summary>Last step before a race: gimmicks that act as one are thinned out, and pieces don't move any more.</summary>
    public void ReadyRaceBuild()
    {
        adjustGimmickGroup();
        // An arch is open in the middle, and a pillar thin: no camera needs another place for them. The start gate has a beam.
        foreach (
            MeshFilter thing in GetComponentsInChildren<PropObject>()
                .Where(static prop => prop.PropType is not (PropObject.PropObjectType.Gate or PropObject.PropObjectType.PillarProp))
                .SelectMany(static prop => prop.GetComponentsInChildren<MeshFilter>())
                .Concat(SectionsObject.GetComponentsInChildren<SpecifyCullingTag>().Select(static gate => gate.GetComponent<MeshFilter>()!))
        )
        {
            var sight = new GameObject("sight") { Layer = RaceLayer.Things };
            sight.Transform.SetParent(thing.Transform, keepWorldPlacement: false);
            MeshCollider shape = sight.AddComponent<MeshCollider>();
            shape.Mesh = thing.Mesh;
            shape.IsTrigger = true; // cameras ask for it, machines don't
        }
        foreach (Section section in GetComponentsInChildren<Section>())
            section.GameObject.IsStatic = true;
    }

    public void ReleaseSectionBound()
    {
        foreach (SectionBoundVolume bound in SectionsObject.GetComponentsInChildren<SectionBoundVolume>(includeInactive: true))
            Destroy(bound);
    }
}
