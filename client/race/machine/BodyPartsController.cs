/*
 * Dresses a body and keeps what it wears in plain fields, which the apply methods turn into
 * material properties and visible nodes. A colour or sticker goes through ApplyColorAndSticker to
 * applyMaterial, which may load the sticker, and ends in applyProperties, which writes the
 * property set to the object. Wing, cowl and cut panels share applyAttachPartsActive, which shows
 * or hides what hangs on a locator. A builder sets BodyItemID before it dresses the body, because
 * without an item no sticker is loaded, and can watch IsFinishedAttachRequest until the loads are
 * done.
 */
using System.Numerics;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Race;

/// <summary>
/// A body's colour and sticker, its panels that can be cut out, its own wing and cowl, and how high it sits.
/// </summary>
public sealed partial class BodyPartsController : Component, IAttachRequestable
{
    public const int LIGHTENING_TARGET_COUNT = 4;
    private const string BODY_ROOT_NODE = "body_root",
        BODY_HINGE_NODE = "pos_hinge";

    /// <summary>
    /// 0 until the maker sets it. Sticker and mesh loads both go by this number.
    /// </summary>
    private int m_body_item_id;

    [SceneData]
    private BodyCharacter m_body_character;

    [SceneData]
    private Vector3 m_led_offset = new(0.01f, 0, 0);

    [SceneData]
    private int m_base_color_id;

    [SceneData]
    private short m_base_sticker_id;

    [SceneData]
    private byte m_sticker_pattern_id;

    [SceneData]
    private bool m_is_holo_sticker_body;

    [SceneData]
    private byte m_base_mesh_id;
    private PropertySet? m_material_properties;
    private Texture? m_body_sticker;
    private int m_color_id;
    private short m_sticker_id;
    /// <summary>
    /// One bit for each panel, lowest first: 5 (binary 0101) means that panels 0 and 2 are cut out.
    /// </summary>
    private byte m_lightening_flag;
    private bool m_is_detach_wing,
        m_is_detach_cowl,
        m_is_dirty;
    /// <summary>
    /// Holds sticker and mesh loads alike, so AbortRequest stops both.
    /// </summary>
    private readonly AttachRequests m_attach_request = new();

    /// <summary>The next colour is applied even when it is the same: another item may wear another sticker.</summary>
    public int BodyItemID
    {
        get => m_body_item_id;
        set => (m_body_item_id, m_is_dirty) = (value, true);
    }

    public static int LighteningTargetCount => LIGHTENING_TARGET_COUNT;
    public byte LighteningFlag => m_lightening_flag;
    public bool IsDetachWing => m_is_detach_wing;
    public bool IsDetachCowl => m_is_detach_cowl;
    public int BodyColorID => m_color_id;
    public short StickerID => m_sticker_id;
    public Vector3 LEDOffset => m_led_offset;
    public bool IsHoloStickerBody => m_is_holo_sticker_body;
    public BodyCharacter DefaultBodyCharacter => m_body_character;
    public bool IsFinishedAttachRequest => m_attach_request.IsFinished;

    public void AbortRequest()
    {
        // The paint comes with the sticker: the next builder that takes this body has to ask again.
        m_is_dirty |= !IsFinishedAttachRequest;
        // Must follow the line above: Abort drops the list, after which IsFinishedAttachRequest is
        // true and the unfinished load would go unnoticed.
        m_attach_request.Abort();
    }

    private Renderer? BaseRenderer => GetComponentInChildren<Renderer>(includeInactive: true);

    private GameObject? LocatorOf(int position) =>
        MachinePartsFactory.GetPartsLocator(GameObject, MachinePartsFactory.GetLocatorData(position).name1);

    protected override void OnCreated()
    {
        // Starts from a copy of the renderer's values, so that those which applyProperties doesn't
        // set are kept. Without a renderer the set stays null, and both applyMaterial and
        // applyProperties return at once.
        if (m_material_properties is null && BaseRenderer is { } renderer)
        {
            m_material_properties = new PropertySet();
            if (renderer.Properties is { } own)
                m_material_properties.CopyFrom(own);
        }
        m_color_id = m_base_color_id;
        m_sticker_id = m_base_sticker_id;
        applyLightening();
        applyAttachPartsActive(PositionId.BODY_OPTION_WING, !m_is_detach_wing);
        applyAttachPartsActive(PositionId.BODY_OPTION_COWL, !m_is_detach_cowl);
        applyMaterial();
    }

    protected override void OnDestroyed() => (m_material_properties, m_body_sticker) = (null, null);

    public string? GetMaterialName() => BaseRenderer?.Material.OrNull()?.Name;

    /// <summary>
    /// Hands out the set in use, not a copy; null before OnCreated and after OnDestroyed.
    /// </summary>
    public PropertySet? GetBodyMaterialProperties() => m_material_properties;

    // Colour and sticker

    public void ApplyColorID(int color_id) => ApplyColorAndSticker(color_id, m_sticker_id);

    public void ApplyStickerID(short sticker_id) => ApplyColorAndSticker(m_color_id, sticker_id);

    /// <summary>Below 1 means what the body comes with.</summary>
    public void ApplyColorAndSticker(int color_id, short sticker_id)
    {
        if (color_id < 1)
            color_id = m_base_color_id;
        if (sticker_id < 1)
            sticker_id = m_base_sticker_id;
        // Ids below 1 are resolved before this test: with base colour 3 worn, asking for colour 0
        // changes nothing, unless a new BodyItemID or an aborted load has set m_is_dirty.
        if (color_id == m_color_id && sticker_id == m_sticker_id && !m_is_dirty)
            return;
        m_color_id = color_id;
        m_sticker_id = sticker_id;
        m_is_dirty = false;
        applyMaterial();
    }

    private void applyMaterial()
    {
        if (m_material_properties is null)
            return;
        Material? base_material = BaseRenderer?.Material.OrNull();
        short sticker_id = m_sticker_id;
        // A copy doesn't know yet which item it is; its maker tells it and dresses it then.
        IHandle? request =
            m_body_item_id == 0 ? null : ResourceUtility.CreateBodySticker(m_body_item_id, m_sticker_pattern_id, sticker_id, handle =>
                {
                    if (IsDestroyed)
                        return;
                    // A sticker that was chosen later may have come sooner.
                    if (sticker_id == m_sticker_id && handle.Result is BodyDecalData decal)
                        m_body_sticker = decal.DecalTexture.OrNull()
                            ?? base_material.OrNull()?.Properties.GetTexture(ResourceUtility.TexturePropertyID);
                    // Runs also when the result is outdated or holds no decal: the colour is read
                    // afresh from m_color_id and goes on with the sticker that is already there.
                    applyProperties();
                    m_attach_request.Remove(handle);
                });
        // Without a load the colour goes on at once; otherwise it waits for the callback, so that
        // colour and sticker change together.
        if (request is null)
            applyProperties();
        else
            m_attach_request.Add(request);
    }

    private void applyProperties()
    {
        if (m_material_properties is null)
            return;
        // An id without a colour falls back on the material's own, and on magenta if there is no
        // material.
        if (!ResourceUtility.GetColor(m_color_id, out Color color, out _))
            color = BaseRenderer?.Material.OrNull()?.Properties.GetColor(ResourceUtility.ColorPropertyID) ?? new Color(1, 0, 1);
        m_material_properties.SetColor(ResourceUtility.ColorPropertyID, color);
        // With no sticker yet, the texture entry in the set stays as it is.
        if (m_body_sticker != null)
            m_material_properties.SetTexture(ResourceUtility.TexturePropertyID, m_body_sticker);
        m_material_properties.SetFloat(
            ResourceUtility.DecalTypePropertyID,
            ResourceUtility.ColorIDToDecalType(m_color_id, m_is_holo_sticker_body)
        );
        ResourceUtility.ApplyMaterialPropertyBlock(GameObject, m_material_properties, GetMaterialName());
    }

    /// <summary>Takes over how another body of the same model is dressed.</summary>
    public void CopyAndApplyDressupData(BodyPartsController source)
    {
        m_color_id = source.m_color_id;
        m_sticker_id = source.m_sticker_id;
        m_lightening_flag = source.m_lightening_flag;
        m_is_detach_wing = source.m_is_detach_wing;
        m_is_detach_cowl = source.m_is_detach_cowl;
        // The texture that is already loaded is shared, so a copy whose item id is still 0 wears
        // the sticker without a load.
        m_body_sticker = source.m_body_sticker;
        applyLightening();
        applyMaterial();
        applyAttachPartsActive(PositionId.BODY_OPTION_WING, !m_is_detach_wing);
        applyAttachPartsActive(PositionId.BODY_OPTION_COWL, !m_is_detach_cowl);
        // The hinge's state isn't kept in a field, so it is read from the source's node; a source
        // without one counts as shown.
        GameObject? hinge = source.GameObject.FindFirstChild(BODY_HINGE_NODE);
        GameObject.FindFirstChild(BODY_HINGE_NODE)?.SetActive(hinge?.ActiveSelf ?? true);
    }

    // Wing, cowl, driver

    public void SetIsDetachWing(bool is_detach) => SetDetached(ref m_is_detach_wing, is_detach, PositionId.BODY_OPTION_WING);

    public void SetIsDetachCowl(bool is_detach) => SetDetached(ref m_is_detach_cowl, is_detach, PositionId.BODY_OPTION_COWL);

    /// <summary>
    /// Takes the flag by reference so that wing and cowl share one path; a value that is already
    /// set leaves the nodes alone.
    /// </summary>
    private void SetDetached(ref bool flag, bool is_detach, int position)
    {
        if (flag == is_detach)
            return;
        flag = is_detach;
        applyAttachPartsActive(position, !is_detach);
    }

    public bool HasDriverLocator() => LocatorOf(PositionId.BODY_OPTION_DRIVER) is not null;

    public bool HasDefaultWing() => HasAttachParts(PositionId.BODY_OPTION_WING);

    public bool HasDefaultCowl() => HasAttachParts(PositionId.BODY_OPTION_COWL);

    private bool HasAttachParts(int position) => LocatorOf(position)?.Transform.Children.Any(c => !IsMeshInsert(c.GameObject)) ?? false;

    /// <summary>What the announcer calls the machine by.</summary>
    public BodyCharacter GetBodyCharacter() =>
        (short)m_body_character > 199 ? m_body_character
        : (BodyCharacter)ResourceUtility.GetCharacterColor(m_color_id) is var color and not BodyCharacter.INVALID ? color
        : m_body_character;

    /// <summary>Lifts the body over its chassis and tyres by the largest offset that applies; the hinge shows only when nothing
    /// does.</summary>
    public void ApplyBodyOffset(
        BodyOffsetScriptableObject.BodyOffsetData? offset_data,
        ChassisType chassis_type,
        IReadOnlyList<TireMaterialData.DiameterType>? diameter_types
    )
    {
        float offset = 0;
        bool show_hinge = true;
        if (offset_data is not null)
        {
            // A chassis row counts whatever its height and hides the hinge even at 0; a tyre row
            // counts only when it is higher. Chassis 0.001 with tyres 0.0008 and 0.002 gives
            // 0.002.
            if (Array.Find(offset_data.Chassis, c => c.Chassis == chassis_type) is { } on_chassis)
            {
                offset = on_chassis.Offset;
                show_hinge = false;
            }
            foreach (TireMaterialData.DiameterType diameter in diameter_types ?? [])
                if (Array.Find(offset_data.Tires, t => t.Diameter == diameter) is { } on_tires && on_tires.Offset > offset)
                {
                    offset = on_tires.Offset;
                    show_hinge = false;
                }
        }
        Transform root = (GameObject.FindFirstChild(BODY_ROOT_NODE) ?? GameObject).Transform;
        // Set even without data, so that a body moved to another chassis loses its old lift. Only
        // the height changes.
        root.LocalPosition = root.LocalPosition with { Y = offset };
        GameObject.FindFirstChild(BODY_HINGE_NODE)?.SetActive(show_hinge);
    }

    /// <summary>Meshes that were put into a hole are told by a digit at the start of their name.</summary>
    internal static bool IsMeshInsert(GameObject node) => node.Name.Length > 0 && char.IsAsciiDigit(node.Name[0]);

    /// <summary>
    /// Mesh inserts hang on the same locator as the panel they replace. They are passed over, or
    /// hiding the cut panel would hide its filling too.
    /// </summary>
    private void applyAttachPartsActive(int position, bool is_active)
    {
        if (LocatorOf(position) is not { } locator)
            return;
        foreach (Transform child in locator.Transform.Children)
            if (!IsMeshInsert(child.GameObject))
                child.GameObject.SetActive(is_active);
    }
}

/// <summary>One sticker.</summary>
public sealed class BodyDecalData : EngineObject
{
    /// <summary>
    /// May be null: applyMaterial then takes the texture of the body's material.
    /// </summary>
    [SceneData]
    public Texture? DecalTexture;
}
