/*
 * Puts one shared material on the graphics of its subtree and tells its shader where the mask
 * lies. OnEnabled collects the graphics, while a change of children only raises flags.
 * OnLateUpdate then does the work, but only when Transform.HasChanged is set, and clears it at the
 * end.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Lays a mask over everything below it: where its texture is clear, nothing shows.</summary>
[Order(850)]
public sealed class UIImageAlphaMask : Component
{
    private const string kMaskShaderName = "UI/AlphaMask",
        kMaskRectName = "_MaskRect",
        kMaskTransName = "_MaskTrans",
        kMaskTextureName = "_AlphaMaskTex";

    [SceneData]
    private Texture? m_alpha_mask_texture;
    private readonly List<Graphic> m_target_objects = [];
    private Material? m_mask_material;
    private bool m_changed_children;

    private bool IsMasking => IsActiveAndEnabled && m_alpha_mask_texture != null;

    protected override void OnEnabled()
    {
        if (!IsMasking)
            return;
        Collect();
        // Makes the next late update send the rectangle and matrix even if nothing has moved.
        Transform.HasChanged = true;
    }

    protected override void OnDisabled()
    {
        foreach (Graphic graphic in m_target_objects)
            if (graphic != null)
                graphic.Material = null;
        m_target_objects.Clear();
    }

    /// <summary>
    /// Several changes before a late update lead to one collection. HasChanged is raised too
    /// because OnLateUpdate returns early without it.
    /// </summary>
    protected override void OnChildrenChanged() => m_changed_children = Transform.HasChanged = true;

    private void Collect()
    {
        // Takes the material off the graphics held so far, or one that has left the subtree would
        // keep it.
        OnDisabled();
        if (m_mask_material is null)
        {
            m_mask_material = new Material(kMaskShaderName);
            m_mask_material.Properties.SetTexture(kMaskTextureName, m_alpha_mask_texture);
        }
        GameObject.GetComponentsInChildren(includeInactive: true, m_target_objects);
        foreach (Graphic graphic in m_target_objects)
            graphic.Material = m_mask_material;
    }

    protected override void OnLateUpdate()
    {
        if (!IsMasking || !Transform.HasChanged || RectTransform is not { } node)
            return;
        if (m_changed_children)
            Collect();
        m_changed_children = false;
        float scale = node.GameObject.GetComponentInParent<Canvas>(includeInactive: true)?.ScaleFactor ?? 1;
        // Pixels are counted from the window's middle and then divided by the canvas scale: at
        // 1920 x 1080 and scale 2, pixel (1160, 540) becomes (200, 0), then (100, 0).
        Vector2 middle = App.Current.Window.Size / 2;
        // The shader starts from pixels.
        Matrix4x4 pixels_to_world = Matrix4x4.CreateTranslation(-middle.X, -middle.Y, 0) * Matrix4x4.CreateScale(1 / scale, 1 / scale, 1);
        m_mask_material!.Properties.SetVector(kMaskRectName, new Vector4(node.Rect.Width, node.Rect.Height, node.Pivot.X, node.Pivot.Y));
        m_mask_material.Properties.SetMatrix(kMaskTransName, pixels_to_world * node.WorldToLocal);
        Transform.HasChanged = false;
    }
}
