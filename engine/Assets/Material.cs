using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A shader's name with its values. Names of materials and shaders can be compared by code.</summary>
public sealed class Material : EngineObject
{
    public Material(string shader) => Shader = shader;

    /// <summary>Name of the shader, such as "Lit"; unknown ones are said once and drawn plain.</summary>
    public string Shader { get; set; }
    public PropertySet Properties { get; } = new();
    public HashSet<string> Keywords { get; } = [];
    /// <summary>All keywords in one text, made again only when their number changed.</summary>
    internal string KeywordText
    {
        get
        {
            if (m_keyword_count != Keywords.Count) (m_keyword_text, m_keyword_count) = (string.Join(' ', Keywords.Order(StringComparer.Ordinal)), Keywords.Count);
            return m_keyword_text;
        }
    }
    private string m_keyword_text = "";
    private int m_keyword_count;
    /// <summary>Lower is drawn earlier; from 3000 on things are transparent and drawn from far to near.</summary>
    public int Queue { get; set; } = 2000;

    public Color Color { get => Properties.GetColor("_Color"); set => Properties.SetColor("_Color", value); }
    public Texture? MainTexture { get => Properties.GetTexture("_MainTex"); set => Properties.SetTexture("_MainTex", value); }

    public Material Clone()
    {
        var copy = new Material(Shader) { Name = Name, Queue = Queue };
        copy.Properties.CopyFrom(Properties);
        copy.Keywords.UnionWith(Keywords);
        return copy;
    }

    internal void Write(BinaryWriter w)
    {
        w.Write(Name);
        w.Write(Shader);
        w.Write(Queue);
        w.Write(string.Join(' ', Keywords.Order(StringComparer.Ordinal)));
        w.Write(Properties.Values.Count);
        foreach ((string name, object value) in Properties.Values.OrderBy(v => v.Key, StringComparer.Ordinal))
        {
            w.Write(name);
            NodeDataForm.WriteValue(value is Texture texture ? new AssetRef(texture.Name) : value, w);
        }
    }

    internal static Material Read(BinaryReader r, AssetSource assets)
    {
        string name = r.ReadString();
        var material = new Material(r.ReadString()) { Name = name, Queue = r.ReadInt32() };
        material.Keywords.UnionWith(r.ReadString().Split(' ', StringSplitOptions.RemoveEmptyEntries));
        for (int i = r.ReadInt32(); i > 0; i--)
        {
            string property = r.ReadString();
            switch (NodeDataForm.ReadValue(r))
            {
                case float f: material.Properties.SetFloat(property, f); break;
                case int n: material.Properties.SetFloat(property, n); break;
                case Vector4 v: material.Properties.SetVector(property, v); break;
                case Color c: material.Properties.SetColor(property, c); break;
                case AssetRef a: material.Properties.SetTexture(property, assets.Load<Texture>(a.Path)); break;
            }
        }
        return material;
    }
}
