/*
 * Replaces the materials of a section's renderers with one flat material and puts the old look
 * back when the component is destroyed. The first ChangeColor goes through ready, which saves the
 * old look and makes the swap; later calls only set the colour in the property set handed to those
 * renderers. If no colour was chosen before the first frame, the default is applied. The flat
 * material is shared between sections and counted.
 */
namespace Tavrin.Client.Race;

/// <summary>Shows a whole section in one flat colour while it is there.</summary>
public sealed class SectionColorChanger : Component
{
    public static readonly Color DEFAULT_COLOR = new(1, 1, 1, 0.4f);

    /// <summary>The one material of all tinted sections, for as long as there is any.</summary>
    private static class NoDecaleMaterialHolder
    {
        private const string NODECAL_SHADER = "Tavrin ES30/BG NoDecal";
        private static Material? s_material;
        private static int s_count;

        public static Material Take()
        {
            s_count++;
            return s_material ??= new Material(NODECAL_SHADER) { Name = "flat section" };
        }

        public static void Release()
        {
            // The last release destroys the material, and clearing the field lets the next Take
            // make a new one.
            if (--s_count > 0)
                return;
            Destroy(s_material);
            s_material = null;
        }
    }

    private readonly PropertySet m_current_properties = new();
    /// <summary>
    /// Null as long as the section wears its own look. It also tells that one Take is held, so
    /// ready and OnDestroyed keep Take and Release in pairs.
    /// </summary>
    private List<(Renderer renderer, Material?[] materials, PropertySet? properties)>? m_backup;

    public Color CurrentColor { get; private set; }

    public void ChangeColorRGB(float r, float g, float b) => ChangeColor(new Color(r, g, b, DEFAULT_COLOR.A));

    public void ResetColor() => ChangeColor(DEFAULT_COLOR);

    /// <summary>All three from 0 to 1.</summary>
    public void ChangeColorHSV(float h, float s, float v)
    {
        ChangeColorRGB(Channel(5), Channel(3), Channel(1));

        // Gives one channel from the hue's place on a ring of six sectors. For h 0, s 1, v 1 the
        // sectors 5, 3 and 1 give clamped values 0, 1 and 1, hence 1, 0 and 0: red. Only the
        // fraction of h counts, so 1.25 is the same as 0.25.
        float Channel(int sector)
        {
            float at = (sector + (h - MathF.Floor(h)) * 6) % 6;
            return v - v * s * Math.Clamp(Math.Min(at, 4 - at), 0, 1);
        }
    }

    public void ChangeColor(Color color)
    {
        // An equal colour may be skipped only after the swap; before it, CurrentColor is a mere
        // default that could match by chance.
        if (m_backup is not null && color == CurrentColor)
            return;
        ready();
        CurrentColor = color;
        m_current_properties.SetColor(ResourceUtility.ColorPropertyID, color);
    }

    protected override void OnFirstFrame()
    {
        if (m_backup is null)
            ResetColor();
    }

    /// <summary>Takes the section's own look off, its parts with colours of their own included.</summary>
    private void ready()
    {
        if (m_backup is not null)
            return;
        m_backup = [];
        Material plain = NoDecaleMaterialHolder.Take();
        m_current_properties.SetTexture(
            ResourceUtility.EnvTexturePropertyID,
            App.Current.Assets.TryLoad<Texture>(ResourceUtility.DefaultEnvMapPath)
        );
        foreach (Renderer renderer in GetComponentsInChildren<Renderer>())
        {
            // Props hanging on the piece keep their own look.
            if (renderer.GetComponentInParent<PropObject>() is not null)
                continue;
            m_backup.Add((renderer, renderer.Materials, renderer.Properties));
            renderer.Materials = [plain];
            renderer.Properties = m_current_properties;
        }
    }

    protected override void OnDestroyed()
    {
        // Without a swap no material was taken, so there is none to release.
        if (m_backup is null)
            return;
        // Renderers destroyed since the swap are passed over.
        foreach ((Renderer renderer, Material?[] materials, PropertySet? properties) in m_backup)
            if (renderer != null)
            {
                renderer.Materials = materials;
                renderer.Properties = properties;
            }
        m_backup = null;
        NoDecaleMaterialHolder.Release();
        // Comes after the saved look is back, which would otherwise overwrite what these parts
        // apply.
        foreach (SectionSubColorProperty part in GetComponentsInChildren<SectionSubColorProperty>())
            part.ApplyMaterial();
    }
}
