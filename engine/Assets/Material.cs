/*
 * Holds what a surface is drawn with: a shader name, property values, keywords and a place in the
 * draw order. Callers change Properties and Keywords directly, so Version is worked out on each
 * read from the property set's version, the count of setter calls and a sum over the keywords.
 * Write and Read are a pair that must keep the same order of values.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A shader's name with its values. Names of materials and shaders can be compared by code.</summary>
public sealed class Material : EngineObject
{
    private string m_shader,
        m_keyword_text = "";
    private int m_keyword_mark,
        m_queue = 2000,
        m_changes;

    public Material(string shader) => m_shader = shader;

    /// <summary>Name of the shader, such as "Lit"; unknown ones are said once and drawn plain.</summary>
    public string Shader
    {
        get => m_shader;
        set
        {
            m_shader = value;
            m_changes++;
        }
    }
    public PropertySet Properties { get; } = new();

    /// <summary>Another one after each change.</summary>
    internal int Version => Properties.Version + m_changes + KeywordMark;
    public HashSet<string> Keywords { get; } = [];

    /// <summary>All keywords in one text, made again only when they changed.</summary>
    internal string KeywordText
    {
        get
        {
            int mark = KeywordMark;
            if (m_keyword_mark != mark)
            {
                m_keyword_text = string.Join(' ', Keywords.Order(StringComparer.Ordinal));
                m_keyword_mark = mark;
            }
            return m_keyword_text;
        }
    }

    /// <summary>
    /// Adding the hashes makes the result independent of the set's order, and the mask keeps each
    /// term within 0 to 16777215. String hashes differ between processes, so the mark must not be
    /// stored. It can also fall when a keyword goes, so versions may only be compared for equality.
    /// </summary>
    private int KeywordMark
    {
        get
        {
            int mark = 0;
            if (Keywords.Count > 0)
                foreach (string keyword in Keywords)
                    mark += keyword.GetHashCode() & 0xffffff;
            return mark;
        }
    }

    /// <summary>Lower is drawn earlier; from 3000 on things are transparent and drawn from far to near.</summary>
    public int Queue
    {
        get => m_queue;
        set
        {
            m_queue = value;
            m_changes++;
        }
    }

    /// <summary>How many passes its shader has; 0 when it is unknown.</summary>
    public int PassCount => ShaderStore.PassCount(m_shader);

    public Color Color
    {
        get => Properties.GetColor("_Color");
        set => Properties.SetColor("_Color", value);
    }
    public Texture? MainTexture
    {
        get => Properties.GetTexture("_MainTex");
        set => Properties.SetTexture("_MainTex", value);
    }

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
        // A space parts the keywords, so one with a space inside would come back as two.
        w.Write(string.Join(' ', Keywords.Order(StringComparer.Ordinal)));
        w.Write(Properties.Values.Count);
        // Ordinal order keeps the bytes independent of the order in which the values were set.
        foreach ((string name, object value) in Properties.Values.OrderBy(v => v.Key, StringComparer.Ordinal))
        {
            w.Write(name);
            // Read loads the texture by this name, so it must be a path that the asset source
            // knows.
            NodeDataForm.WriteValue(value is Texture texture ? new AssetRef(texture.Name) : value, w);
        }
    }

    internal static Material Read(BinaryReader r, AssetSource assets)
    {
        string name = r.ReadString();
        // The constructor argument is evaluated before the initializers, so the shader is read
        // before the queue, as Write puts them.
        var material = new Material(r.ReadString()) { Name = name, Queue = r.ReadInt32() };
        material.Keywords.UnionWith(r.ReadString().Split(' ', StringSplitOptions.RemoveEmptyEntries));
        for (int i = r.ReadInt32(); i > 0; i--)
        {
            string property = r.ReadString();
            // A value of another kind is dropped only after its bytes are read, so the next
            // property still starts at the right place. An int 3 is kept as 3f.
            switch (NodeDataForm.ReadValue(r))
            {
                case float f:
                    material.Properties.SetFloat(property, f);
                    break;
                case int n:
                    material.Properties.SetFloat(property, n);
                    break;
                case Vector4 v:
                    material.Properties.SetVector(property, v);
                    break;
                case Color c:
                    material.Properties.SetColor(property, c);
                    break;
                case AssetRef a:
                    material.Properties.SetTexture(property, assets.Load<Texture>(a.Path));
                    break;
            }
        }
        return material;
    }
}
