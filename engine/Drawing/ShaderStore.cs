using System.Text;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// Shaders by name. A shader is one text with a "#vertex" and a "#fragment" part; "#include name" takes in another text, keywords arrive as defines.
/// The engine's own lie in Drawing/Shaders; others come from packs as texts under "Shaders/".
/// </summary>
internal sealed class ShaderStore(GraphicsDevice device)
{
    private const string Fallback = "Plain";
    private readonly Dictionary<(string name, string keywords), Shader> m_shaders = [];

    /// <summary>Always something to draw with: an unknown or broken shader is said once and replaced by a plain one.</summary>
    public Shader Find(string name, string keywords = "")
    {
        if (m_shaders.TryGetValue((name, keywords), out Shader? known)) return known;
        Shader shader;
        if (ReadSource(name) is not { } source)
        {
            Log.Once(LogLevel.Error, $"unknown shader '{name}', drawn plain");
            shader = Find(Fallback);
        }
        else
        {
            try { shader = new Shader(device, name, Expand(source, name, 0), keywords); }
            catch (InvalidDataException e) when (name != Fallback)
            {
                Log.Once(LogLevel.Error, e.Message);
                shader = Find(Fallback);
            }
        }
        return m_shaders[(name, keywords)] = shader;
    }

    private static string? ReadSource(string name)
    {
        using Stream? own = typeof(ShaderStore).Assembly.GetManifestResourceStream("Shaders/" + name);
        if (own is null) return App.Current.Assets.TryLoad<TextAsset>("Shaders/" + name)?.Text;
        using var reader = new StreamReader(own);
        return reader.ReadToEnd();
    }

    private static string Expand(string source, string name, int depth)
    {
        if (depth > 8) throw new InvalidDataException($"shader '{name}' includes itself");
        var text = new StringBuilder();
        foreach (string line in source.Split('\n'))
        {
            if (!line.StartsWith("#include ", StringComparison.Ordinal)) { text.Append(line).Append('\n'); continue; }
            string other = line[9..].Trim();
            text.Append(Expand(ReadSource(other) ?? throw new InvalidDataException($"shader '{name}' includes '{other}', which doesn't exist"), name, depth + 1));
        }
        return text.ToString();
    }
}

/// <summary>A compiled shader with the places of its values.</summary>
internal sealed class Shader
{
    private const string VertexMark = "#vertex\n", FragmentMark = "#fragment\n";
    private readonly GL m_gl;
    private readonly Slot[] m_slots;
    private readonly Dictionary<string, int> m_locations = [];

    private readonly record struct Slot(int Property, int Location, UniformType Type, int Unit);

    public Shader(GraphicsDevice device, string name, string source, string keywords)
    {
        (m_gl, Name) = (device.Gl, name);
        int vertex = source.IndexOf(VertexMark, StringComparison.Ordinal), fragment = source.IndexOf(FragmentMark, StringComparison.Ordinal);
        if (vertex < 0 || fragment < vertex) throw new InvalidDataException($"shader '{name}' lacks its #vertex or #fragment part");
        string head = "#version 330 core\n" + string.Concat(keywords.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(k => $"#define {k}\n")) + source[..vertex];
        Program = m_gl.CreateProgram();
        uint first = Compile(ShaderType.VertexShader, head + "#line 1\n" + source[(vertex + VertexMark.Length)..fragment]);
        uint second = Compile(ShaderType.FragmentShader, head + "#line 1\n" + source[(fragment + FragmentMark.Length)..]);
        m_gl.AttachShader(Program, first);
        m_gl.AttachShader(Program, second);
        m_gl.LinkProgram(Program);
        if (m_gl.GetProgram(Program, ProgramPropertyARB.LinkStatus) == 0) throw new InvalidDataException($"shader '{name}' doesn't link: {OneLine(m_gl.GetProgramInfoLog(Program))}");
        m_gl.DeleteShader(first);
        m_gl.DeleteShader(second);
        m_slots = FindSlots();
    }

    public string Name { get; }
    public uint Program { get; }

    /// <summary>A value that the engine sets itself; -1 when the shader doesn't use it.</summary>
    public int Location(string uniform)
    {
        if (!m_locations.TryGetValue(uniform, out int location)) m_locations[uniform] = location = m_gl.GetUniformLocation(Program, uniform);
        return location;
    }

    /// <summary>Sets all properties: the first set that has a value wins. The program must be in use.</summary>
    public void Apply(GraphicsDevice device, PropertySet? own, PropertySet? material, PropertySet globals, bool asLight)
    {
        foreach (ref readonly Slot slot in m_slots.AsSpan())
        {
            PropertyValue value = default;
            if ((own is null || !own.TryGet(slot.Property, out value)) && (material is null || !material.TryGet(slot.Property, out value))) globals.TryGet(slot.Property, out value);
            Set(device, slot, value, asLight);
        }
    }

    private unsafe void Set(GraphicsDevice device, in Slot slot, in PropertyValue value, bool asLight)
    {
        switch (slot.Type)
        {
            case UniformType.Float when value.Object is float[] floats:
                fixed (float* f = floats) m_gl.Uniform1(slot.Location, (uint)floats.Length, f);
                break;
            case UniformType.Float: m_gl.Uniform1(slot.Location, value.Vector.X); break;
            case UniformType.Int or UniformType.Bool: m_gl.Uniform1(slot.Location, (int)value.Vector.X); break;
            case UniformType.FloatVec2: m_gl.Uniform2(slot.Location, value.Vector.X, value.Vector.Y); break;
            case UniformType.FloatVec3: m_gl.Uniform3(slot.Location, value.Vector.X, value.Vector.Y, value.Vector.Z); break;
            case UniformType.FloatVec4 when value.Object is System.Numerics.Vector4[] vectors:
                fixed (System.Numerics.Vector4* v = vectors) m_gl.Uniform4(slot.Location, (uint)vectors.Length, (float*)v);
                break;
            case UniformType.FloatVec4: m_gl.Uniform4(slot.Location, value.Vector.X, value.Vector.Y, value.Vector.Z, value.Vector.W); break;
            case UniformType.FloatMat4:
                System.Numerics.Matrix4x4 matrix = value.Object is System.Numerics.Matrix4x4 m ? m : System.Numerics.Matrix4x4.Identity;
                m_gl.UniformMatrix4(slot.Location, 1, false, (float*)&matrix);
                break;
            case UniformType.Sampler2D:
                uint name = device.NameOf((value.Object as Texture).OrNull() ?? device.White, asLight);
                m_gl.ActiveTexture(TextureUnit.Texture0 + slot.Unit);
                m_gl.BindTexture(TextureTarget.Texture2D, name);
                break;
        }
    }

    private uint Compile(ShaderType type, string source)
    {
        uint shader = m_gl.CreateShader(type);
        m_gl.ShaderSource(shader, source);
        m_gl.CompileShader(shader);
        if (m_gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0) return shader;
        string part = type == ShaderType.VertexShader ? "vertex" : "fragment";
        throw new InvalidDataException($"shader '{Name}' doesn't compile ({part} part): {OneLine(m_gl.GetShaderInfoLog(shader))}");
    }

    /// <summary>Properties start with "_"; what the engine sets itself doesn't.</summary>
    private Slot[] FindSlots()
    {
        var slots = new List<Slot>();
        m_gl.UseProgram(Program);
        int count = m_gl.GetProgram(Program, ProgramPropertyARB.ActiveUniforms), unit = 0;
        for (uint i = 0; i < count; i++)
        {
            string name = m_gl.GetActiveUniform(Program, i, out _, out UniformType type);
            if (name.EndsWith("[0]", StringComparison.Ordinal)) name = name[..^3];
            int location = m_gl.GetUniformLocation(Program, name);
            if (type is UniformType.Sampler2D or UniformType.SamplerBuffer) m_gl.Uniform1(location, unit++);
            if (name[0] == '_') slots.Add(new Slot(PropertySet.IdOf(name), location, type, unit - 1));
            else if (type is UniformType.Sampler2D or UniformType.SamplerBuffer) m_units[name] = unit - 1;
        }
        return [.. slots];
    }

    private readonly Dictionary<string, int> m_units = [];

    /// <summary>The texture unit of a picture that the engine binds itself, or -1.</summary>
    public int Unit(string sampler) => m_units.GetValueOrDefault(sampler, -1);

    private static string OneLine(string log) => string.Join("; ", log.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Take(3));
}
