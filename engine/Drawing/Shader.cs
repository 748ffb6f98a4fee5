/*
 * Compiles one pass of a shader text and feeds its uniforms from property sets. The constructor
 * takes the directives out of the text, compiles and links the vertex and fragment parts, then
 * asks GL for the active uniforms. Those starting with "_" become slots, which Apply fills and
 * Signature hashes; samplers of other names are reached through Unit, other uniforms through
 * Location. Values declared with #object become macros instead of uniforms, so they get no slot
 * and don't count in the signature.
 */
using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;
using Silk.NET.OpenGL;

namespace Tavrin.Engine;

/// <summary>
/// A compiled shader with the places of its values. Properties start with "_"; what the engine sets itself doesn't.
/// Besides GLSL its text may say "#object _Name r g b a": a value of each object, with its default, that never splits a draw call,
/// "#picture _Name clear": what an unset picture shows ("clear", "room", "spot" or the path of a built-in texture),
/// and "#given _Name KEYWORD": objects that bring this value are drawn with the keyword, so that all others are spared its work.
/// </summary>
internal sealed class Shader
{
    public const int MostObjectValues = 5;
    private const string VertexMark = "#vertex\n",
        FragmentMark = "#fragment\n";
    private static int s_last_id;
    private readonly GL m_gl;
    private readonly Slot[] m_slots;
    private readonly Dictionary<string, int> m_locations = [],
        m_units = [];
    /// <summary>
    /// Names of default pictures by property id. TakeDirectives fills this and FindSlots reads it,
    /// so the directives have to be taken first.
    /// </summary>
    private readonly Dictionary<int, string> m_defaults = [];

    /// <summary>
    /// Unit has a meaning for pictures; for other types it is just where the counter stood.
    /// </summary>
    private readonly record struct Slot(int Property, int Location, UniformType Type, int Unit, string? Default);

    internal readonly record struct ObjectValue(int Property, Vector4 Default);

    /// <param name="pass">Which of the text's "#fragment" parts.</param>
    public Shader(GraphicsDevice device, string name, string source, string keywords, int pass = 0)
    {
        m_gl = device.Gl;
        Name = name;
        Id = Interlocked.Increment(ref s_last_id);
        source = TakeDirectives(source, out string defines);
        int vertex = source.IndexOf(VertexMark, StringComparison.Ordinal),
            fragment = source.IndexOf(FragmentMark, StringComparison.Ordinal);
        // A missing fragment mark gives -1, which is below any vertex mark that was found, so one
        // test covers both a missing part and a wrong order.
        if (vertex < 0 || fragment < vertex)
            throw new InvalidDataException($"shader '{name}' lacks its #vertex or #fragment part");
        // Pass 0 is the text between the first and second #fragment, pass 1 the text after the
        // second, and so on.
        string[] passes = source[(fragment + FragmentMark.Length)..].Split(FragmentMark);
        if (pass >= passes.Length)
            throw new InvalidDataException($"shader '{name}' has no pass {pass}");
        // GLSL wants #version before all else, so the defines follow it. Keywords "A B" become two
        // #define lines, and the text before #vertex goes into both parts.
        string head =
            "#version 330 core\n"
            + (device.IsSoftware ? "#define SOFTWARE\n" : "")
            + string.Concat(keywords.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(k => $"#define {k}\n"))
            + defines
            + source[..vertex];
        Program = m_gl.CreateProgram();
        // #line restarts the count, so that errors name lines of this part and not of the head put
        // before it.
        uint first = Compile(ShaderType.VertexShader, head + "#line 1\n" + source[(vertex + VertexMark.Length)..fragment]);
        uint second = Compile(ShaderType.FragmentShader, head + "#line 1\n" + passes[pass]);
        m_gl.AttachShader(Program, first);
        m_gl.AttachShader(Program, second);
        m_gl.LinkProgram(Program);
        if (m_gl.GetProgram(Program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidDataException($"shader '{name}' doesn't link: {OneLine(m_gl.GetProgramInfoLog(Program))}");
        // GL keeps attached shaders as long as the program needs them, so their names can be given
        // up once it is linked.
        m_gl.DeleteShader(first);
        m_gl.DeleteShader(second);
        m_slots = FindSlots();
    }

    public string Name { get; }
    public int Id { get; }
    public uint Program { get; }

    /// <summary>Values that each object brings with it.</summary>
    public ObjectValue[] ObjectValues { get; private set; } = [];

    /// <summary>Properties that ask for a keyword each.</summary>
    public (int property, string keyword)[] Given { get; private set; } = [];

    /// <summary>The same shader with keywords of <see cref="Given"/>, once it was needed; the bits of its place tell which.</summary>
    public Shader?[] Specials { get; private set; } = [];

    /// <summary>The keywords of a place in <see cref="Specials"/>, each after a space.</summary>
    public string KeywordsOf(int special) => string.Concat(Given.Where((_, i) => (special & 1 << i) != 0).Select(g => " " + g.keyword));

    /// <summary>A value that the engine sets itself; -1 when the shader doesn't use it.</summary>
    public int Location(string uniform)
    {
        // -1 is kept as well, so GL is asked once for each name, even one the shader lacks.
        if (!m_locations.TryGetValue(uniform, out int location))
            m_locations[uniform] = location = m_gl.GetUniformLocation(Program, uniform);
        return location;
    }

    /// <summary>The texture unit of a picture that the engine binds itself, or -1.</summary>
    public int Unit(string sampler) => m_units.GetValueOrDefault(sampler, -1);

    /// <summary>Sets all properties: the first set that has a value wins. The program must be in use.</summary>
    public void Apply(GraphicsDevice device, PropertySet? own, PropertySet? material, PropertySet globals, bool asLight = false)
    {
        foreach (ref readonly Slot slot in m_slots.AsSpan())
        {
            if (!Find(slot.Property, own, material, out PropertyValue value))
                globals.TryGet(slot.Property, out value);
            Set(device, slot, value, asLight);
        }
    }

    /// <summary>Equal for objects that one draw call can take together: same values for everything that isn't an object's own.</summary>
    public ulong Signature(PropertySet? own, PropertySet? material)
    {
        // Starting from Id keeps different shaders out of one call. Globals stay out, as one draw
        // pass uses the same set for all its items.
        ulong hash = 14695981039346656037UL + (ulong)Id;
        foreach (ref readonly Slot slot in m_slots.AsSpan())
        {
            // A value found in neither set adds nothing. The property's id is mixed in with each
            // value, so 1 in one property differs from 1 in another.
            if (!Find(slot.Property, own, material, out PropertyValue value))
                continue;
            Mix(ref hash, (ulong)slot.Property);
            // Objects count by identity, not content: two arrays with equal numbers split a draw
            // call, one shared array doesn't.
            if (value.Object is not null)
                Mix(
                    ref hash,
                    value.Object is EngineObject asset ? (ulong)asset.InstanceId << 32 : (ulong)RuntimeHelpers.GetHashCode(value.Object)
                );
            else
            {
                Vector4 v = value.Vector;
                // Reads the vector's 16 bytes as two 64-bit numbers, so values compare bit for bit
                // and even 0 and -0 differ.
                ref Vector128<ulong> bits = ref Unsafe.As<Vector4, Vector128<ulong>>(ref v);
                Mix(ref hash, bits[0]);
                Mix(ref hash, bits[1]);
            }
        }
        return hash;

        // Multiplying carries differences to the high bits, and the turn by 29 brings them down
        // again for the next value.
        static void Mix(ref ulong hash, ulong value) => hash = BitOperations.RotateLeft((hash ^ value) * 0x9E3779B97F4A7C15UL, 29);
    }

    private static bool Find(int property, PropertySet? own, PropertySet? material, out PropertyValue value)
    {
        if (own is not null && own.TryGet(property, out value))
            return true;
        if (material is not null && material.TryGet(property, out value))
            return true;
        value = default;
        return false;
    }

    private unsafe void Set(GraphicsDevice device, in Slot slot, in PropertyValue value, bool asLight)
    {
        // The type in the shader decides, not the value: an int or bool takes X cut to a whole
        // number, 2.9 becoming 2. Types without a case are left as they are.
        switch (slot.Type)
        {
            case UniformType.Float when value.Object is float[] floats:
                fixed (float* f = floats)
                    m_gl.Uniform1(slot.Location, (uint)floats.Length, f);
                break;
            case UniformType.Float:
                m_gl.Uniform1(slot.Location, value.Vector.X);
                break;
            case UniformType.Int or UniformType.Bool:
                m_gl.Uniform1(slot.Location, (int)value.Vector.X);
                break;
            case UniformType.FloatVec2:
                m_gl.Uniform2(slot.Location, value.Vector.X, value.Vector.Y);
                break;
            case UniformType.FloatVec3:
                m_gl.Uniform3(slot.Location, value.Vector.X, value.Vector.Y, value.Vector.Z);
                break;
            case UniformType.FloatVec4 when value.Object is Vector4[] vectors:
                fixed (Vector4* v = vectors)
                    m_gl.Uniform4(slot.Location, (uint)vectors.Length, (float*)v);
                break;
            case UniformType.FloatVec4:
                m_gl.Uniform4(slot.Location, value.Vector.X, value.Vector.Y, value.Vector.Z, value.Vector.W);
                break;
            case UniformType.FloatMat4:
                // Without a matrix the identity is set, as zeros would collapse all points into
                // one.
                Matrix4x4 matrix = value.Object is Matrix4x4 m ? m : Matrix4x4.Identity;
                // Not transposed: Matrix4x4 lies in memory row by row for row vectors, which GL
                // reads as columns for column vectors.
                m_gl.UniformMatrix4(slot.Location, 1, false, (float*)&matrix);
                break;
            case UniformType.Sampler2D:
                // A value that is missing or isn't a Texture gives way to the picture named by
                // #picture.
                Texture picture = (value.Object as Texture).OrNull() ?? device.DefaultPicture(slot.Default);
                device.BindPicture(slot.Unit, device.NameOf(picture, asLight));
                break;
        }
    }

    private uint Compile(ShaderType type, string source)
    {
        uint shader = m_gl.CreateShader(type);
        m_gl.ShaderSource(shader, source);
        m_gl.CompileShader(shader);
        if (m_gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0)
            return shader;
        string part = type == ShaderType.VertexShader ? "vertex" : "fragment";
        throw new InvalidDataException($"shader '{Name}' doesn't compile ({part} part): {OneLine(m_gl.GetShaderInfoLog(shader))}");
    }

    private string TakeDirectives(string source, out string defines)
    {
        defines = "";
        var values = new List<ObjectValue>();
        string[] lines = source.Split('\n');
        for (int i = 0; i < lines.Length; i++)
        {
            string[] words = lines[i].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words is ["#object", _, ..])
            {
                if (values.Count == MostObjectValues)
                    throw new InvalidDataException($"shader '{Name}' wants more than {MostObjectValues} values of each object");
                Vector4 standard = default;
                // Missing numbers stay 0 and those past the fourth are ignored: "#object _Tint 1
                // 0.5" gives (1, 0.5, 0, 0).
                for (int c = 0; c < Math.Min(words.Length - 2, 4); c++)
                    standard[c] = float.Parse(words[c + 2], CultureInfo.InvariantCulture);
                // The number is the value's place in ObjectValues, so the define has to be written
                // before the value is added: the first gets 0, the next 1.
                defines += $"#define {words[1]} object_value({values.Count})\n";
                values.Add(new ObjectValue(PropertySet.IdOf(words[1]), standard));
            }
            else if (words is ["#picture", _, _])
                m_defaults[PropertySet.IdOf(words[1])] = words[2];
            else if (words is ["#given", _, _])
                Given = [.. Given, (PropertySet.IdOf(words[1]), words[2])];
            else
                continue;
            // Emptied and not removed, so that the lines after it keep their numbers in error
            // logs.
            lines[i] = "";
        }
        ObjectValues = [.. values];
        // One place for each mix of keywords: two #given lines make 4, with 0 for none, 1 and 2
        // for one alone and 3 for both. Each further line doubles the array.
        Specials = new Shader?[1 << Given.Length];
        return string.Join('\n', lines);
    }

    private Slot[] FindSlots()
    {
        var slots = new List<Slot>();
        // Needed for Uniform1 below, which writes to the program in use.
        m_gl.UseProgram(Program);
        uint block = m_gl.GetUniformBlockIndex(Program, "Camera");
        // GL answers uint.MaxValue when the shader has no such block. Otherwise the block reads
        // from binding point 0.
        if (block != uint.MaxValue)
            m_gl.UniformBlockBinding(Program, block, 0);
        int count = m_gl.GetProgram(Program, ProgramPropertyARB.ActiveUniforms),
            unit = 0;
        for (uint i = 0; i < count; i++)
        {
            string name = m_gl.GetActiveUniform(Program, i, out _, out UniformType type);
            // GL reports an array as "_Name[0]"; without the end it matches the name that property
            // sets know.
            if (name.EndsWith("[0]", StringComparison.Ordinal))
                name = name[..^3];
            int location = m_gl.GetUniformLocation(Program, name);
            if (location < 0)
                continue; // a member of a block
            bool isPicture = type is UniformType.Sampler2D or UniformType.SamplerBuffer;
            // Each sampler gets a unit of its own once, here; later it is enough to bind a picture
            // to that unit. Buffers count too, or a picture could land on theirs.
            if (isPicture)
                m_gl.Uniform1(location, unit);
            if (name[0] == '_')
            {
                int property = PropertySet.IdOf(name);
                slots.Add(new Slot(property, location, type, unit, m_defaults.GetValueOrDefault(property)));
            }
            else if (isPicture)
                m_units[name] = unit;
            if (isPicture)
                unit++;
        }
        return [.. slots];
    }

    /// <summary>
    /// Cuts a log to its first three lines that aren't blank, so that it fits into the message of
    /// an exception.
    /// </summary>
    private static string OneLine(string log) =>
        string.Join("; ", log.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Take(3));
}
