using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Values for a shader by name; "_Color", "_MainTex" and the like.</summary>
public class PropertySet
{
    private readonly Dictionary<string, object> m_values = [];

    public IReadOnlyDictionary<string, object> Values => m_values;
    /// <summary>Grows with each change.</summary>
    public int Version { get; private set; }

    public void SetFloat(string name, float value) => Set(name, value);
    public void SetVector(string name, Vector4 value) => Set(name, value);
    public void SetColor(string name, Color value) => Set(name, value);
    public void SetMatrix(string name, Matrix4x4 value) => Set(name, value);
    public void SetTexture(string name, Texture? value) { if (value is null) Remove(name); else Set(name, value); }
    public void SetFloats(string name, float[] value) => Set(name, value);
    public void SetVectors(string name, Vector4[] value) => Set(name, value);

    public float GetFloat(string name) => m_values.TryGetValue(name, out object? v) && v is float f ? f : 0;
    public Vector4 GetVector(string name) => m_values.TryGetValue(name, out object? v) ? v is Vector4 x ? x : v is Color c ? new Vector4(c.R, c.G, c.B, c.A) : default : default;
    public Color GetColor(string name) => m_values.TryGetValue(name, out object? v) ? v is Color c ? c : v is Vector4 x ? new Color(x.X, x.Y, x.Z, x.W) : Color.White : Color.White;
    public Texture? GetTexture(string name) => m_values.TryGetValue(name, out object? v) ? (v as Texture).OrNull() : null;
    public bool Has(string name) => m_values.ContainsKey(name);
    public void Remove(string name) { if (m_values.Remove(name)) Version++; }
    public void Clear() { m_values.Clear(); Version++; }
    public void CopyFrom(PropertySet other) { foreach ((string name, object value) in other.m_values) m_values[name] = value; Version++; }

    private void Set(string name, object value)
    {
        m_values[name] = value;
        Version++;
    }
}

/// <summary>A shader's name with its values. Names of materials and shaders can be compared by code.</summary>
public sealed class Material : EngineObject
{
    public Material(string shader) => Shader = shader;

    /// <summary>Name of the shader, such as "Lit"; unknown ones are said once and drawn plain.</summary>
    public string Shader { get; set; }
    public PropertySet Properties { get; } = new();
    public HashSet<string> Keywords { get; } = [];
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
