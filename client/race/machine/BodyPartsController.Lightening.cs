using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>Panels that are cut out to save weight, and the meshes that fill their holes.</summary>
public sealed partial class BodyPartsController
{
    /// <summary>The colour of the mesh that each hole shall have, also while it is on its way; 0 = none.</summary>
    private readonly int[] m_mesh_colors = new int[LIGHTENING_TARGET_COUNT];

    public bool IsLightening(int index) => index is >= 0 and < LIGHTENING_TARGET_COUNT && (m_lightening_flag & 1 << index) != 0;

    private GameObject? LighteningLocator(int index) =>
        index is >= 0 and < LIGHTENING_TARGET_COUNT ? LocatorOf(PositionId.LIGHTENING_1 + index) : null;

    public void SetLightening(int index, bool is_lightening)
    {
        byte flag = (byte)(is_lightening ? m_lightening_flag | 1 << index : m_lightening_flag & ~(1 << index));
        if (flag == m_lightening_flag)
            return;
        m_lightening_flag = flag;
        applyLightening();
    }

    private void applyLightening()
    {
        for (int i = 0; i < LIGHTENING_TARGET_COUNT; i++)
            applyAttachPartsActive(PositionId.LIGHTENING_1 + i, !IsLightening(i));
    }

    /// <summary>In the preview a cut panel stays and is drawn as a ghost.</summary>
    public void ApplyLighteningEffect(int index)
    {
        if (LighteningLocator(index) is not { } locator)
            return;
        applyAttachPartsActive(PositionId.LIGHTENING_1 + index, is_active: true);
        if (IsLightening(index))
            locator.GetOrAddComponent<DepthMaterialComponent>();
        else
            locator.RemoveComponent<DepthMaterialComponent>();
    }

    public void RemoveAllLighteningEffect()
    {
        for (int i = 0; i < LIGHTENING_TARGET_COUNT; i++)
        {
            if (!IsLightening(i) || LighteningLocator(i) is not { } locator || !locator.HasComponent<DepthMaterialComponent>())
                continue;
            applyAttachPartsActive(PositionId.LIGHTENING_1 + i, is_active: false);
            locator.RemoveComponent<DepthMaterialComponent>();
        }
    }

    private GameObject? InsertOf(int index) =>
        LighteningLocator(index)?.Transform.Children.FirstOrDefault(c => IsMeshInsert(c.GameObject))?.GameObject;

    public bool CheckAttachMeshParts(int index) => IsLightening(index) && LighteningLocator(index) is not null;

    /// <summary>Fills the hole with a mesh of that colour, or recolours the one that is there.</summary>
    public bool AttachMeshParts(int index, int color_id, bool is_direct = false)
    {
        if (!IsLightening(index))
            return false;
        m_mesh_colors[index] = color_id;
        if (InsertOf(index) is { } insert)
        {
            insert.GetComponent<VertexColorController>()?.ApplyColor(color_id);
            return true;
        }
        if (LighteningLocator(index) is not { } locator)
            return false;
        m_attach_request.Add(MachinePartsFactory.CreatePartsOfMeshASync(m_body_item_id, m_base_mesh_id, (byte)index, handle =>
            {
                if (handle.Result is GameObject made && made != null)
                {
                    // Meanwhile the hole may have got its mesh from another request, or shall have none any more.
                    if (IsDestroyed || m_mesh_colors[index] == 0 || InsertOf(index) is not null)
                        RaceUtility.DestroyNode(made);
                    else
                    {
                        made.Transform.SetParent(locator.Transform, keepWorldPlacement: false);
                        made.GetComponent<VertexColorController>()?.ApplyColor(m_mesh_colors[index]);
                    }
                }
                m_attach_request.Remove(handle);
            }));
        return true;
    }

    public bool DetachMeshParts(int index)
    {
        if (index is >= 0 and < LIGHTENING_TARGET_COUNT)
            m_mesh_colors[index] = 0;
        if (InsertOf(index) is not { } insert)
            return false;
        RaceUtility.DestroyNode(insert);
        return true;
    }

    public void DetachAllMeshParts()
    {
        for (int i = 0; i < LIGHTENING_TARGET_COUNT; i++)
            DetachMeshParts(i);
    }
}
