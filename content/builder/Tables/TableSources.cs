using System.Text.Json;
using Tavrin.Racing;

namespace Tavrin.Content.Tables;

/// <summary>What the rules that make tables read, each loaded when a rule first asks for it.</summary>
internal sealed class TableSources(PieceBuild build)
{
    public const string Items = "content/tables/items.tsv";
    public const string Parts = "content/tables/parts.tsv";
    public const string Sets = "content/tables/packages.tsv";

    public const string Economy = "content/economy/economy.json";

    private Dictionary<int, List<int>>? m_package_skills;
    private MenuCatalogue? m_catalogue;
    private RaceCatalogue? m_race;
    private Tsv? m_items;
    private Tsv? m_parts;
    private Tsv? m_sets;

    public PieceBuild Build => build;

    public MenuCatalogue Catalogue => m_catalogue ??= MenuCatalogue.Read(build);

    /// <summary>What the server computes with: its tables and the client's have the same rows.</summary>
    public RaceCatalogue Race
    {
        get
        {
            if (m_race is not null)
                return m_race;
            using var file = JsonDocument.Parse(build.Bytes(MenuCatalogue.FilePath));
            return m_race = new RaceCatalogue(file.RootElement);
        }
    }

    /// <summary>Items that no rule makes: money, tickets, materials, trophies ...</summary>
    public Tsv ItemList => m_items ??= Tsv.Read(build, Items);

    /// <summary>Every machine part with its package, its material and what the menus need to know of it.</summary>
    public Tsv PartList => m_parts ??= Tsv.Read(build, Parts);

    /// <summary>Packages that hold more, or something else, than the part to which they belong.</summary>
    public Tsv SetList => m_sets ??= Tsv.Read(build, Sets);

    /// <summary>The awakening skills that parts of some packages already have.</summary>
    public Dictionary<int, List<int>> PackageSkills =>
        m_package_skills ??= JsonDocument
            .Parse(build.Bytes(Economy))
            .RootElement.GetProperty("unopenedSkills")
            .EnumerateObject()
            .ToDictionary(item => int.Parse(item.Name), item => item.Value.EnumerateArray().Select(skill => skill.GetInt32()).ToList());
}
