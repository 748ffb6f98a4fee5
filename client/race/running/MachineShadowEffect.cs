/*
 * Draws the shadow spot below a machine and sets its strength, visibility and texture. Instantiate
 * makes it from a prefab under the given parent; colour and texture then go through the property
 * set that Initialize gives to the renderer. Until a renderer has been found, the setters change
 * nothing on screen.
 */
namespace Tavrin.Client.Race;

/// <summary>The dark spot itself: how strong it is, and its shape for a machine with or without wheels.</summary>
public sealed class MachineShadowEffect : Component
{
    private const string RESOURCE_PATH = "Race/Common/Prefabs/machine_shadow",
        SHADOW_TEXTURE_PATH = "Race/Common/Textures/static_shadow_slim";
    private const string COLOR_PROPERTY = "_Color",
        TEXTURE_PROPERTY = "_MainTex";
    private const float MIN_ALPHA = 0,
        MAX_ALPHA = 0.75f;
    private const byte DEFAULT_SHADOW_TYPE = 0,
        EXTEND_SHADOW_TYPE = 1;

    /// <summary>
    /// Set together with m_renderer, so where this is not null the renderer was found too.
    /// </summary>
    private PropertySet? m_property_block;
    private Renderer? m_renderer;
    private Color m_shadow_color;
    private byte m_shadow_type;

    public bool IsVisible
    {
        get => m_renderer.OrNull()?.Enabled ?? false;
        set
        {
            if (m_renderer != null)
                m_renderer.Enabled = value;
        }
    }

    /// <summary>
    /// Gives null if the prefab cannot be loaded, so the caller must do without a shadow.
    /// </summary>
    public static MachineShadowEffect? Instantiate(GameObject parent)
    {
        if (App.Current.Assets.Load<GameObject>(RESOURCE_PATH) is not { } template)
            return null;
        MachineShadowEffect effect = Instantiate(template, parent.Transform).GetOrAddComponent<MachineShadowEffect>();
        effect.Initialize();
        return effect;
    }

    protected override void OnEnabled() => Initialize();

    private void Initialize()
    {
        // Reached from both OnEnabled and Instantiate; the first call that finds a renderer does
        // the work, and later ones return here.
        if (m_renderer is not null || GetComponent<Renderer>() is not { } renderer)
            return;
        m_renderer = renderer;
        renderer.Properties = m_property_block = new PropertySet();
        m_shadow_color = renderer.Material.OrNull()?.Properties.GetColor(COLOR_PROPERTY) ?? Color.Black;
    }

    public void SetShadowAlpha(float alpha)
    {
        // MachineShadow passes 1 minus twice the height, so the spot keeps its full 0.75 up to a
        // height of 0.125 and is gone at 0.5.
        m_shadow_color = m_shadow_color.WithAlpha(Math.Clamp(alpha, MIN_ALPHA, MAX_ALPHA));
        m_property_block?.SetColor(COLOR_PROPERTY, m_shadow_color);
    }

    /// <summary>Without both pairs of wheels the shadow is slimmer.</summary>
    public void RequestChangeShadowType(bool has_front_wheel, bool has_rear_wheel)
    {
        byte wanted = has_front_wheel && has_rear_wheel ? DEFAULT_SHADOW_TYPE : EXTEND_SHADOW_TYPE;
        // Without a property set the wanted type is not recorded, so the same request can still
        // take effect later.
        if (wanted == m_shadow_type || m_property_block is null)
            return;
        m_property_block.SetTexture(
            TEXTURE_PROPERTY,
            wanted == DEFAULT_SHADOW_TYPE ? m_renderer!.Material?.MainTexture : App.Current.Assets.Load<Texture>(SHADOW_TEXTURE_PATH)
        );
        m_shadow_type = wanted;
    }

    protected override void OnDestroyed() => m_property_block = null;
}
