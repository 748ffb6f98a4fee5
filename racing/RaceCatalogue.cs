/*
 * Turns one JSON document into the typed lookups from which tracks are laid, races computed and
 * machine tables filled. The constructor parses the whole document at once; Default runs it on the
 * embedded resource at first use and then shares that instance. Piece, StartSlope and Expand
 * answer from two private dictionaries keyed by item id and direction, while the rest is open as
 * read-only collections. Cameras come later: ReadCameras writes them into the course objects
 * already held here.
 */
using System.Text.Json;
using Tavrin.Protocol.Master;

namespace Tavrin.Racing;

/// <summary>What machines and courses are made of: the race model's numbers, read once.</summary>
public sealed class RaceCatalogue
{
    /// <summary>
    /// Lazy runs ReadEmbedded once, even when several threads ask together. It also keeps an
    /// exception: if the embedded catalogue can't be read, later accesses to Default throw it again
    /// until the process restarts.
    /// </summary>
    private static readonly Lazy<RaceCatalogue> s_default = new(ReadEmbedded);

    /// <summary>
    /// Direction 0 exists for each piece that was read, direction 1 just for section types 1 and 2.
    /// </summary>
    private readonly IReadOnlyDictionary<LaidPiece, TrackPiece> m_pieces;
    private readonly IReadOnlyDictionary<LaidPiece, LaidPiece[]> m_groups;

    /// <summary>
    /// Nothing kept here may read the JSON later, because ReadEmbedded disposes the document as
    /// soon as this returns. That is why the queries end in lists and dictionaries.
    /// </summary>
    public RaceCatalogue(JsonElement root)
    {
        Constants = new(root.Get("constants"));
        var pieces = new Dictionary<LaidPiece, TrackPiece>();
        // A duplicate item id in this table makes ToDictionary throw, whereas a repeated id among
        // the pieces replaces the earlier entry.
        var sections = TableFile.Master<RaceCourseParamMaster>().ToDictionary(row => row.itemId, row => row.name);
        foreach (JsonElement json in root.Get("pieces").EnumerateArray())
        {
            var piece = TrackPiece.Read(json, sections);
            pieces[new(piece.ItemId, 0)] = piece;
            // A piece that may be turned round is the same both ways; only the second kind has a mirrored twin.
            if (piece.SectionType == 2)
                pieces[new(piece.ItemId, 1)] = piece.Mirror();
            else if (piece.SectionType == 1)
                pieces[new(piece.ItemId, 1)] = piece;
        }
        m_pieces = pieces.ToDictionary();
        var groups = new Dictionary<LaidPiece, LaidPiece[]>();
        foreach (JsonElement json in root.Get("groupPieces").EnumerateArray())
        {
            int id = json.Get("id").GetInt32();
            groups[new(id, 0)] = ReadSections(json.Get("members"));
            groups[new(id, 1)] = ReadSections(json.Get("mirrored"));
        }
        m_groups = groups.ToDictionary();
        // Batteries are joined to the parts, so an id may occur once across both lists; a second
        // one makes ToDictionary throw.
        Parts = root.Get("parts")
            .EnumerateArray()
            .Concat(root.Get("batteries").EnumerateArray())
            .Select(CataloguePart.Read)
            .ToDictionary(part => part.ItemId);
        PositionFactors =
        [
            .. root.Get("positionFactors")
                .EnumerateArray()
                .Select(row => new ItemRaceParamPositionCorrectMaster
                {
                    positionId = row[0].GetInt32(),
                    raceParam = row[1].GetString()!,
                    bpRate = row[2].GetInt32(),
                }),
        ];
        // The score has an id of its own but no share of parameters: it is the sum of the others.
        var basics = root.Get("basics").EnumerateArray().Where(row => row.TryGetProperty("group", out _)).ToList();
        Basics =
        [
            .. basics.Select(row => new ItemRaceParamBasicMaster
            {
                raceBasicParamId = row.Get("raceBasicParamId").GetInt32(),
                raceParamType = row.Get("raceParamType").GetInt32(),
                value = row.Get("value").GetInt32(),
            }),
        ];
        // One row for each share, not for each basic value: an entry whose group has three shares
        // gives three rows with the same raceBasicParamId.
        BasicGroups =
        [
            .. basics.SelectMany(
                row => row.Get("group").EnumerateArray(),
                (row, share) =>
                    new ItemRaceParamGroupMaster
                    {
                        raceBasicParamId = row.Get("raceBasicParamId").GetInt32(),
                        evaluationAxisId = -1, // judged from one side only: from two there would be axes 0 and 1
                        raceParam = share[0].GetString()!,
                        bpRate = share[1].GetInt32(),
                        bpAddValue = share[2].GetInt32(),
                    }
            ),
        ];
        // Parameters that count towards a value of the basic type. The units below are typed by
        // this set, so a parameter that feeds just other types, or none, is listed as a detail.
        HashSet<string?> shown =
        [
            .. basics
                .Where(row => row.Get("raceParamType").GetInt32() == Definitions.RaceParamType.RACE_PARAM_TYPE_BASIC)
                .SelectMany(row => row.Get("group").EnumerateArray(), (_, share) => share[0].GetString()),
        ];
        Units =
        [
            .. root.Get("raceParams")
                .EnumerateArray()
                .Select(row => new ItemRaceParamUnitsMaster
                {
                    paramUnitsId = row.Get("paramUnitsId").GetInt32(),
                    raceParamType = shown.Contains(row.Get("raceParam").GetString())
                        ? Definitions.RaceParamType.RACE_PARAM_TYPE_BASIC
                        : Definitions.RaceParamType.RACE_PARAM_TYPE_DETAIL,
                    raceParam = row.Get("raceParam").GetString()!,
                    div = row.Get("div").GetInt32(),
                    decimalPoint = row.Get("decimalPoint").GetInt32(),
                    unitsName = row.Get("unitsName").GetString()!,
                    assessmentType = row.Get("assessmentType").GetInt32(),
                    assessmentType2 = row.Get("assessmentType").GetInt32(),
                }),
        ];
        // Turns the rows inside out: a row [7, [40, 41]] would map 40 to 7 and 41 to 7, so that a
        // position finds its plate directly. A position listed twice makes ToDictionary throw.
        PlateCarries = root.Get("plateCarries")
            .EnumerateArray()
            .SelectMany(row => row[1].EnumerateArray().Select(position => (Position: position.GetInt32(), Plate: row[0].GetInt32())))
            .ToDictionary(pair => pair.Position, pair => pair.Plate);
        // Inverted in the same way, from rows of a chassis and its positions, so a position can
        // belong to one chassis at most.
        ChassisOpens = root.Get("chassisOpens")
            .EnumerateArray()
            .SelectMany(row => row[1].EnumerateArray().Select(position => (Position: position.GetInt32(), Chassis: row[0].GetInt32())))
            .ToDictionary(pair => pair.Position, pair => pair.Chassis);
        Courses = root.Get("courses").EnumerateArray().Select(CatalogueCourse.Read).ToDictionary(course => course.CourseId);
        Levels = StageLevels.Read(root.Get("levels"));
        Stages = root.Get("stages").EnumerateArray().Select(CatalogueStage.Read).ToDictionary(stage => stage.StageId);
        Maps =
        [
            .. root.Get("maps")
                .EnumerateArray()
                .Select(map => new CatalogueMap(map.Get("id").GetInt32(), map.Get("worldType").GetInt32(), map.Get("name").GetString()!)),
        ];
        Kits =
        [
            .. root.Get("kits")
                .EnumerateArray()
                .Select(kit => new CatalogueKit(
                    kit.Get("id").GetInt32(),
                    kit.Get("selectId").GetInt32(),
                    kit.Get("name").GetString()!,
                    MachineSheet.Read(kit.Get("machine"))
                )),
        ];
        TestMachines = root.Get("testMachines")
            .EnumerateObject()
            .ToDictionary(machine => machine.Name, machine => MachineSheet.Read(machine.Value));
    }

    /// <summary>The catalogue this server ships with.</summary>
    public static RaceCatalogue Default => s_default.Value;

    /// <summary>What the content builder has found out about the courses.</summary>
    /// <param name="contentFolder">Without it, or while it is being built, clients place the cameras.</param>
    public void ReadCameras(string contentFolder)
    {
        // A course without a file keeps the cameras it had, so calling this again after more files
        // were written picks up the new ones. It changes course objects shared by all users of
        // this catalogue.
        foreach (CatalogueCourse course in Courses.Values)
        {
            string file = Path.Combine(contentFolder, "server", CatalogueCourse.CamerasFileOf(course.CourseId));
            if (File.Exists(file))
                course.Cameras = Json.ReadArray<CourseCamera>(File.ReadAllText(file));
        }
    }

    public RaceConstants Constants { get; }
    public IReadOnlyDictionary<int, CataloguePart> Parts { get; }

    /// <summary>Share in 1/10000 of a parameter that counts at a position; 1 when absent.</summary>
    public IReadOnlyList<ItemRaceParamPositionCorrectMaster> PositionFactors { get; }
    public IReadOnlyList<ItemRaceParamUnitsMaster> Units { get; }
    /// <summary>
    /// Built afresh by reflection each time it is enumerated; keep the result in a list if it is
    /// needed more than once.
    /// </summary>
    public IEnumerable<ItemRaceParamMaster> RaceParams => Parts.Values.Select(RaceParamsOf);
    public IReadOnlyList<ItemRaceParamBasicMaster> Basics { get; }
    public IReadOnlyList<ItemRaceParamGroupMaster> BasicGroups { get; }

    /// <summary>The plate that a position hangs on; positions without one hang on the chassis.</summary>
    public IReadOnlyDictionary<int, int> PlateCarries { get; }

    /// <summary>The one chassis that has a position; all chassis have the others.</summary>
    public IReadOnlyDictionary<int, int> ChassisOpens { get; }
    public IReadOnlyDictionary<int, CatalogueCourse> Courses { get; }
    public IReadOnlyDictionary<int, CatalogueStage> Stages { get; }
    public StageLevels Levels { get; }
    public IReadOnlyList<CatalogueMap> Maps { get; }
    public IReadOnlyList<CatalogueKit> Kits { get; }
    public IReadOnlyDictionary<string, MachineSheet> TestMachines { get; }

    /// <summary>
    /// Null for an unknown id and for a direction the piece lacks.
    /// </summary>
    public TrackPiece? Piece(LaidPiece laid) => m_pieces.GetValueOrDefault(laid);

    /// <summary>
    /// Throws when the catalogue lacks the slope, unlike Piece. Lane counts other than five all get
    /// the second id.
    /// </summary>
    public TrackPiece StartSlope(int lanes) => m_pieces[new(lanes == 5 ? 30200000 : 30100000, 0)];

    /// <summary>Takes group pieces apart: records count single pieces.</summary>
    public IEnumerable<LaidPiece> Expand(IReadOnlyList<LaidPiece> sections) =>
        sections.SelectMany(section => m_groups.TryGetValue(section, out LaidPiece[]? members) ? members : [section]);

    /// <summary>
    /// Entries are pairs of item id and direction, kept in their order. Expand puts such a list in
    /// place of a section once and doesn't look into the members again, so a group has to list
    /// single pieces, not other groups.
    /// </summary>
    internal static LaidPiece[] ReadSections(JsonElement list) =>
        [.. list.EnumerateArray().Select(section => new LaidPiece(section[0].GetInt32(), section[1].GetInt32()))];

    /// <summary>
    /// Copies the part's parameters into the public fields of the same names; fields the part
    /// doesn't mention keep their default. An unknown name throws, so a misspelt parameter can't
    /// vanish unnoticed.
    /// </summary>
    private static ItemRaceParamMaster RaceParamsOf(CataloguePart part)
    {
        var row = new ItemRaceParamMaster { itemId = part.ItemId };
        foreach ((string? name, int value) in part.Params)
        {
            (
                typeof(ItemRaceParamMaster).GetField(name)
                ?? throw new InvalidDataException($"part {part.ItemId}: no race parameter {name}")
            ).SetValue(row, value);
        }
        return row;
    }

    private static RaceCatalogue ReadEmbedded()
    {
        using Stream stream = typeof(RaceCatalogue).Assembly.GetManifestResourceStream("race-catalogue.json")!;
        using var document = JsonDocument.Parse(stream);
        return new(document.RootElement);
    }
}
