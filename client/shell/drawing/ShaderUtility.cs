/*
 * Wraps the global shader properties of the drawing service and skips calls with an empty name or
 * a negative level. ShaderTextureProperty builds on it to put a texture under a name and bring
 * back what was there before, and TexturePropertyComponent ties those two steps to its own
 * creation and destruction. InitializeShaderProperty is an asset that sets a list of textures and
 * the global level in one go. Levels for single shaders are kept in a table here, apart from the
 * global one.
 */
namespace Tavrin.Client.Shell;

/// <summary>Values that all shaders see, and levels of detail as one number: the main one times 1000 and the sub one.</summary>
public static class ShaderUtility
{
    public const int SHADER_LOD_SPLIT = 1000;
    private const string GLOBAL_LOD = "_DetailLevel";
    /// <summary>
    /// Main level 600 and sub level 250, as ComposeShaderLOD(600, 250) would give; the answer as
    /// long as no global level is set.
    /// </summary>
    private const int DEFAULT_LOD = 600_250;
    private static readonly Dictionary<string, int> s_shader_lods = [];
    private static PropertySet Globals => App.Current.Drawing.Globals;

    /// <summary>
    /// Null is passed on as a value; an empty name is what makes the call do nothing.
    /// </summary>
    public static void SetGlobalTexture(string name, Texture? texture)
    {
        if (name.Length > 0)
            Globals.SetTexture(name, texture);
    }

    public static Texture? GetGlobalTexture(string name) => name.Length > 0 ? Globals.GetTexture(name) : null;

    public static void SetGlobalColor(string name, Color color)
    {
        if (name.Length > 0)
            Globals.SetColor(name, color);
    }

    /// <summary>
    /// A colour that was not set reads as Color.Clear, the same as an empty name.
    /// </summary>
    public static Color GetGlobalColor(string name) => name.Length > 0 && Globals.Has(name) ? Globals.GetColor(name) : Color.Clear;

    public static void SetGlobalShaderLOD(int lod)
    {
        // A negative level leaves the present one alone; InitShaderLOD relies on this with its
        // default of -1.
        if (lod >= 0)
            Globals.SetFloat(GLOBAL_LOD, lod);
    }

    /// <summary>
    /// Stored as a float, which holds whole numbers exactly up to 16,777,216, far above the default
    /// of 600,250.
    /// </summary>
    public static int GetGlobalShaderLOD() => Globals.Has(GLOBAL_LOD) ? (int)Globals.GetFloat(GLOBAL_LOD) : DEFAULT_LOD;

    public static void SetShaderLOD(string shader_name, int lod)
    {
        if (lod >= 0 && shader_name.Length > 0)
            s_shader_lods[shader_name] = lod;
    }

    /// <summary>
    /// -1 stands for a shader without an entry; it can't be mistaken for a level, as SetShaderLOD
    /// takes none below 0.
    /// </summary>
    public static int GetShaderLOD(string shader_name) => s_shader_lods.GetValueOrDefault(shader_name, -1);

    /// <summary>
    /// The sub level must stay from 0 to 999 to come back unchanged: 1 and 1200 make 2200, which is
    /// taken apart as 2 and 200.
    /// </summary>
    public static int ComposeShaderLOD(int main, int sub) => main * SHADER_LOD_SPLIT + sub;

    public static void DecomposeShaderLOD(int lod, out int main, out int sub) =>
        (main, sub) = (lod / SHADER_LOD_SPLIT, lod % SHADER_LOD_SPLIT);

    // Materials name their shader, which is found anew each time it is drawn: nothing has to be bound again after a load.
    public static void ResetShaderOnMaterial(Material? material) { }

    public static void ResetShaderOnRenderer(GameObject? target) { }

    public static void ResetShaderOnRendererEditor(GameObject? target) { }

    public static void ResetShaderOnUIImage(GameObject? target) { }
}

/// <summary>A texture that all shaders see, with what stood there before.</summary>
[SceneData]
public sealed class ShaderTextureProperty
{
    public string m_name = "";
    public Texture? m_value;
    /// <summary>
    /// What Capture found, null if it has not run; Restore then sets null.
    /// </summary>
    private Texture? m_restore_value;

    public ShaderTextureProperty() { }

    public ShaderTextureProperty(string name) => m_name = name;

    public string Name
    {
        get => m_name;
        set => m_name = value;
    }
    public Texture? Value
    {
        get => m_value;
        set => m_value = value;
    }

    public void Apply() => ShaderUtility.SetGlobalTexture(m_name, m_value);

    public void Capture() => m_restore_value = ShaderUtility.GetGlobalTexture(m_name);

    /// <summary>
    /// Writes to the name as it is now, so the name must not change between Capture and Restore.
    /// </summary>
    public void Restore() => ShaderUtility.SetGlobalTexture(m_name, m_restore_value);

    public void CaptureAndApply()
    {
        // Has to come first: after Apply, the texture read back would be this one and the earlier
        // one would be lost.
        Capture();
        Apply();
    }
}

/// <summary>Shows a texture to all shaders while it exists.</summary>
public sealed class TexturePropertyComponent : Component
{
    [SceneData]
    private ShaderTextureProperty m_texture_property = new();

    protected override void OnCreated() => m_texture_property.CaptureAndApply();

    /// <summary>
    /// If several of these share a name, they must go in reverse order of creation for the first
    /// texture to return.
    /// </summary>
    protected override void OnDestroyed() => m_texture_property.Restore();
}

/// <summary>Textures and level of detail that stand for all shaders from the start.</summary>
public sealed class InitializeShaderProperty : DataAsset
{
    [SceneData]
    public sealed class GlobalTexture
    {
        public string Name = "";
        public Texture? Value;
    }

    [SceneData]
    public List<GlobalTexture> Textures = [];

    [SceneData]
    public int InitShaderLOD = -1;
    private static InitializeShaderProperty? s_init_property_cache;

    public static InitializeShaderProperty? Load(string path) =>
        path.Length == 0 ? null : App.Current.Assets.TryLoad<InitializeShaderProperty>(path);

    /// <summary>
    /// The asset applied last, or null before the first Apply.
    /// </summary>
    public static InitializeShaderProperty? Applied => s_init_property_cache;

    public void Apply()
    {
        s_init_property_cache = this;
        // Entries run in order, so of two with the same name the later one stands.
        foreach (GlobalTexture texture in Textures)
            ShaderUtility.SetGlobalTexture(texture.Name, texture.Value);
        ShaderUtility.SetGlobalShaderLOD(InitShaderLOD);
    }
}
