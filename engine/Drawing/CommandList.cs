using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Where a command draws to or reads from: the camera's own picture, a temporary one by name, or a texture.</summary>
public readonly record struct DrawTarget
{
    private DrawTarget(string? name, Texture? texture) => (Name, Texture) = (name, texture);

    internal string? Name { get; }
    internal Texture? Texture { get; }
    internal bool IsCamera => Name is null && Texture is null;

    public static DrawTarget Camera => default;

    public static implicit operator DrawTarget(string temporary) => new(temporary, texture: null);

    public static implicit operator DrawTarget(Texture texture) => new(name: null, texture);
}

/// <summary>
/// Drawing commands, recorded once and run by a camera at a moment of its drawing (<see cref="Camera.AddCommands"/>) or at once (<see
/// cref="DrawingService.Run"/>).
/// Temporary pictures are taken and released by name within a run.
/// </summary>
public sealed class CommandList(string name = "") : IDisposable
{
    internal enum Kind
    {
        Target,
        Clear,
        View,
        Mesh,
        Renderer,
        Take,
        Release,
        Copy,
        Value,
        Texture,
        Keyword,
    }

    internal struct Command
    {
        public Kind Kind;
        public DrawTarget From,
            To;
        public Material? Material;
        public int Pass,
            Width,
            Height;
        public bool Flag,
            SecondFlag;
        public string? Name;
        public PropertyValue Value;
        public Matrix4x4 Place,
            Projection;
        public DrawItem? Item;
        public Renderer? Renderer;
    }

    private Command[] m_commands = new Command[8];
    private int m_count;

    public string Name { get; } = name;
    public bool IsEmpty => m_count == 0;
    internal Span<Command> Commands => m_commands.AsSpan(0, m_count);

    public void Clear()
    {
        foreach (ref Command command in Commands)
            if (command.Item is not null)
                App.Current.Drawing.GiveItem(command.Item);
        Array.Clear(m_commands, 0, m_count);
        m_count = 0;
    }

    /// <summary>What follows draws here. A picture with depth can take over the camera's, so that what the camera drew still
    /// covers.</summary>
    public void SetTarget(DrawTarget target, bool takesCameraDepth = false)
    {
        ref Command command = ref Add(Kind.Target);
        command.To = target;
        command.Flag = takesCameraDepth;
    }

    public void ClearTarget(bool clearsColor, bool clearsDepth, Color color = default)
    {
        ref Command command = ref Add(Kind.Clear);
        command.Flag = clearsColor;
        command.SecondFlag = clearsDepth;
        command.Value = new PropertyValue(PropertyKind.Color, new Vector4(color.R, color.G, color.B, color.A));
    }

    /// <summary>Other matrices for the meshes that follow; they end with the list.</summary>
    public void SetView(Matrix4x4 view, Matrix4x4 projection)
    {
        ref Command command = ref Add(Kind.View);
        command.Place = view;
        command.Projection = projection;
    }

    public void DrawMesh(Mesh mesh, Matrix4x4 place, Material material, int part = 0, PropertySet? properties = null)
    {
        ref Command command = ref Add(Kind.Mesh);
        command.Item = App.Current.Drawing.TakeItem();
        command.Item.Part = part;
        command.Item.Wanted = (mesh, material, properties);
        command.Place = place;
    }

    /// <summary>Draws what a renderer shows, at its place, with a pass of another material or of its own.</summary>
    public void DrawRenderer(Renderer renderer, Material? material = null, int pass = 0)
    {
        ref Command command = ref Add(Kind.Renderer);
        command.Renderer = renderer;
        command.Material = material;
        command.Pass = pass;
    }

    /// <summary>Size 0 = as large as the camera's picture; negative = that divided by the number.</summary>
    public void TakeTemporary(string temporary, int width = 0, int height = 0, bool hasDepth = false)
    {
        ref Command command = ref Add(Kind.Take);
        command.Name = temporary;
        command.Width = width;
        command.Height = height;
        command.Flag = hasDepth;
    }

    public void ReleaseTemporary(string temporary) => Add(Kind.Release).Name = temporary;

    /// <summary>Fills a target with a picture, scaled to it, through a pass of a material's shader if given; the shader sees the picture as
    /// "_MainTex".</summary>
    public void Copy(DrawTarget from, DrawTarget to, Material? material = null, int pass = 0)
    {
        ref Command command = ref Add(Kind.Copy);
        command.From = from;
        command.To = to;
        command.Material = material;
        command.Pass = pass;
    }

    /// <summary>Values that all shaders see from then on.</summary>
    public void SetGlobalFloat(string property, float value) =>
        SetGlobal(property, new PropertyValue(PropertyKind.Float, new Vector4(value, 0, 0, 0)));

    public void SetGlobalTexture(string property, DrawTarget texture)
    {
        ref Command command = ref Add(Kind.Texture);
        command.Name = property;
        command.From = texture;
    }

    public void SetKeyword(Material material, string keyword, bool isOn)
    {
        ref Command command = ref Add(Kind.Keyword);
        command.Material = material;
        command.Name = keyword;
        command.Flag = isOn;
    }

    public void Dispose() => Clear();

    private void SetGlobal(string property, PropertyValue value)
    {
        ref Command command = ref Add(Kind.Value);
        command.Name = property;
        command.Value = value;
    }

    private ref Command Add(Kind kind)
    {
        if (m_count == m_commands.Length)
            Array.Resize(ref m_commands, m_count * 2);
        m_commands[m_count].Kind = kind;
        return ref m_commands[m_count++];
    }
}
