using System.Text.Json.Nodes;

namespace Tavrin.Content.Models;

/// <summary>All part templates by item id, each built on first use. Sizes come from the race catalogue.</summary>
public sealed class ModelLibrary
{
    /// <summary>Model only: shown in place of every motor on a chassis with the motor in the middle.</summary>
    public const int DualMotor = 13190000;
    public const string Catalogue = "content/race/catalogue.json";
    public const int SpacerPart = 19090000,
        CellsPart = 19090099;

    private readonly PartTemplates m_templates;
    private readonly Dictionary<int, JsonNode> m_catalogue;
    private readonly Dictionary<int, ModelNode?> m_parts = [];
    private readonly Dictionary<int, ChassisModel> m_chassis = [];
    private readonly bool m_bakes;
    private Soup? m_around;

    public BodyTable Bodies { get; }
    public PartTable Looks { get; }
    public Stickers Stickers { get; }

    /// <param name="bakes">Without baked light models are made much faster, for checks of their shape.</param>
    public ModelLibrary(Inputs inputs, bool bakes = true)
    {
        m_bakes = bakes;
        Stickers = new Stickers(inputs);
        Bodies = ModelTables.Parse<BodyTable>(inputs, "content/models/bodies.json");
        Looks = ModelTables.Parse<PartTable>(inputs, "content/models/parts.json");
        m_templates = new PartTemplates(Looks, bakes);
        m_catalogue = JsonNode.Parse(inputs.Text(Catalogue))!["parts"]!.AsArray().ToDictionary(p => (int)p!["id"]!, p => p!["p"]!);
    }

    public static ModelLibrary Read(string root, bool bakes = true) => new(Inputs.At(root), bakes);

    public IEnumerable<int> PartIds => m_catalogue.Keys;

    private float Value(int id, string name) =>
        m_catalogue.TryGetValue(id, out JsonNode? row) && row[name] is { } value ? value.GetValue<float>() : 0;

    public bool IsDual(int chassisId) => Looks.Chassis.First(c => c.Model == PartTemplates.Model(chassisId)).Type is 13 or 17;

    public ModelNode Spacer => Keep(SpacerPart, _ => m_templates.Spacer())!;
    public ModelNode Cells => Keep(CellsPart, m_templates.Cells)!;

    public ChassisModel Chassis(int id)
    {
        lock (m_chassis)
            return m_chassis.TryGetValue(id, out ChassisModel? known) ? known : m_chassis[id] = m_templates.Chassis(id);
    }

    private ModelNode? Keep(int id, Func<int, ModelNode?> make)
    {
        lock (m_parts)
            if (m_parts.TryGetValue(id, out ModelNode? known))
                return known;
        ModelNode? made = make(id);
        lock (m_parts)
            return m_parts.TryGetValue(id, out ModelNode? first) ? first : m_parts[id] = made;
    }

    /// <summary>The template of a part, or nothing for one that has no model.</summary>
    public ModelNode? Part(int id) => Keep(id, Make);

    private ModelNode? Make(int id) =>
        PartTemplates.Type(id) switch
        {
            2 => BodyTemplate.Make(
                Bodies,
                Bodies.Bodies.FirstOrDefault(b => b.ItemId == id)
                    ?? throw new ContentException("content/models/bodies.json", 0, $"body {id} has no shape"),
                m_bakes ? Around : null
            ),
            6 => m_templates.Wing(id),
            11 => m_templates.Driver(id),
            12 => m_templates.Light(id),
            20 => Chassis(id).Root,
            21 or 22 => m_templates.End(id),
            23 or 30 or 32 or 33 or (>= 35 and <= 39) => m_templates.Accessory(id),
            31 => m_templates.Motor(id, id == DualMotor ? 0 : Value(id, "motorRpm")),
            34 => m_templates.GearSet(id),
            40 or 41 => m_templates.Wheel(id),
            42 or 43 => m_templates.Tyre(id, Value(id, "tireSize") / 1000),
            50 or 51 or 52 => m_templates.Plate(id),
            53 => m_templates.Roller(id),
            54 => m_templates.Post(id),
            55 => m_templates.Damper(id),
            57 => m_templates.Pad(id),
            81 => m_templates.Extra(id),
            90 => PartTemplates.Model(id) == 900 && id % 100 == 99 ? m_templates.Cells(id) : m_templates.Spacer(),
            _ => null,
        };

    /// <summary>Wheels in their places: they shade every body.</summary>
    private Soup Around
    {
        get
        {
            if (m_around != null)
                return m_around;
            var around = new Soup();
            foreach (float x in new[] { -39.5f, 39.5f })
            foreach (float z in new[] { -40f, 40f })
                around.Rod(new(x - 5, 13.5f, z), new(x + 5, 13.5f, z), 13, 1, 16, Paint.Tyre);
            return m_around = around.Scaled(.001f);
        }
    }
}
