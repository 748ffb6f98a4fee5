namespace Tavrin.Client.Ui;

/// <summary>A texture that all shaders see under a name, and the one that they saw before.</summary>
[SceneData]
public sealed class ShaderTextureProperty
{
    public string m_name = "";
    public Texture? m_value;
    private Texture? m_restore_value;

    public ShaderTextureProperty() { }
    public ShaderTextureProperty(string name) => m_name = name;

    public void CaptureAndApply()
    {
        m_restore_value = App.Current.Drawing.Globals.GetTexture(m_name);
        Apply();
    }

    public void Apply() => App.Current.Drawing.Globals.SetTexture(m_name, m_value);
    public void Restore() => App.Current.Drawing.Globals.SetTexture(m_name, m_restore_value);
}
