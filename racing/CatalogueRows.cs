/*
 * Turns the rows of the race catalogue into typed records for parts, machines, courses, stages and
 * stage levels. The Read methods take one JSON element each and fetch required values through Get,
 * which throws and shows the row when a name is missing; optional values go through TryGetProperty
 * and get a default. A stage reads its rivals, and these read their machines as MachineSheet. A
 * course goes further: it lays its Track on first use, converts between times and strengths, and
 * builds the Course record that clients receive.
 */
using System.Text.Json;

namespace Tavrin.Racing;

/// <summary>A part's or battery's race parameters by name.</summary>
public sealed record CataloguePart(
    int ItemId,
    string Name,
    int Rarity,
    int Attribute,
    int[] Positions,
    IReadOnlyDictionary<string, int> Params,
    bool IsLaser
)
{
    /// <summary>
    /// Only attribute, positions and laser may be left out; they become 0, an empty array and
    /// false. The parameters under "p" must be whole numbers with distinct names, because
    /// ToDictionary throws on a duplicate.
    /// </summary>
    internal static CataloguePart Read(JsonElement part) =>
        new(
            part.Get("id").GetInt32(),
            part.Get("name").GetString()!,
            part.Get("rarity").GetInt32(),
            part.TryGetProperty("attribute", out JsonElement attribute) ? attribute.GetInt32() : 0,
            part.TryGetProperty("positions", out JsonElement positions)
                ? [.. positions.EnumerateArray().Select(position => position.GetInt32())]
                : [],
            part.Get("p").EnumerateObject().ToDictionary(value => value.Name, value => value.Value.GetInt32()),
            part.TryGetProperty("laser", out JsonElement laser) && laser.GetBoolean()
        );
}

/// <summary>Which part sits where, by position id in rising order.</summary>
public sealed record MachineSheet(IReadOnlyList<KeyValuePair<int, int>> Parts)
{
    /// <summary>
    /// The property names are the position ids, so each must parse as an int. Sorting happens after
    /// parsing and thus by number: "10" comes after "9", where text order would put it first.
    /// </summary>
    internal static MachineSheet Read(JsonElement machine) =>
        new([
            .. machine
                .EnumerateObject()
                .Select(part => KeyValuePair.Create(int.Parse(part.Name), part.Value.GetInt32()))
                .OrderBy(part => part.Key),
        ]);

    /// <summary>The same machine with other parts at some positions; part 0 empties one.</summary>
    public MachineSheet With(params (int Position, int ItemId)[] changes)
    {
        // Works on a sorted copy, so this sheet stays as it is and the result keeps the rising
        // order. With parts 1:10 and 2:20, the changes (2, 0) and (3, 30) give 1:10 and 3:30.
        // Changes apply in turn, so the last one for a position wins, and emptying a position that
        // holds nothing does nothing.
        var parts = new SortedDictionary<int, int>(Parts.ToDictionary());
        foreach ((int position, int item) in changes)
        {
            if (item == 0)
                parts.Remove(position);
            else
                parts[position] = item;
        }
        return new([.. parts]);
    }
}

/// <summary>
/// Sections and Clearances run in parallel, one clearance for each piece, and Record pairs them by
/// index. Climax holds three numbers and each row of Props holds three; Record picks them by
/// position.
/// </summary>
public sealed record CatalogueCourse(
    int CourseId,
    string Name,
    string Text,
    int[] Attributes,
    int Lanes,
    int Laps,
    int Scenery,
    int Things,
    LaidPiece[] Sections,
    int[] Clearances,
    int[][] Props,
    int[] Climax,
    double KitTime,
    double BestTime
)
{
    /// <summary>
    /// The type under which Record sends the climax, ahead of the cameras beside the track.
    /// </summary>
    private const int ClimaxCamera = 2;

    /// <summary>Those that stand beside the track. The content builder finds their places.</summary>
    public IReadOnlyList<CourseCamera> Cameras { get; internal set; } = [];

    /// <summary>Laid out when somebody first asks for it.</summary>
    public Track Track => m_track ??= Track.TryLay(RaceCatalogue.Default, Sections, out _)!;
    /// <summary>
    /// Null until Track is first read. A copy made by "with" takes this field along, so a copy with
    /// other Sections would keep a track that was already laid.
    /// </summary>
    private Track? m_track;

    /// <summary>Below the server's content.</summary>
    public static string CamerasFileOf(int courseId) => $"cameras/{courseId}.json";

    internal static CatalogueCourse Read(JsonElement course)
    {
        // Read twice below: once for the pieces and once for the clearances. A row's third element
        // is its clearance, and a row of two elements gets 0, so [5, 0] gives 0 and [5, 0, 3]
        // gives 3.
        JsonElement sections = course.Get("sections");
        return new(
            course.Get("courseId").GetInt32(),
            course.Get("name").GetString()!,
            course.Get("text").GetString()!,
            [.. course.Get("attributes").EnumerateArray().Select(attribute => attribute.GetInt32())],
            course.Get("lanes").GetInt32(),
            course.Get("laps").GetInt32(),
            course.Get("scenery").GetInt32(),
            course.Get("things").GetInt32(),
            RaceCatalogue.ReadSections(sections),
            [.. sections.EnumerateArray().Select(section => section.GetArrayLength() > 2 ? section[2].GetInt32() : 0)],
            [
                .. course
                    .Get("props")
                    .EnumerateArray()
                    .Select(static prop => prop.EnumerateArray().Select(static value => value.GetInt32()).ToArray()),
            ],
            [.. course.Get("climax").EnumerateArray().Select(static value => value.GetInt32())],
            course.Get("kitTime").GetDouble(),
            course.Get("bestTimeByRarity").EnumerateArray().Last().GetDouble()
        );
    }

    /// <summary>The time that a machine of some strength needs, in seconds: 0 is an unchanged kit, 1 the best that parts alone can
    /// do.</summary>
    public double TimeOf(double strength) => KitTime - strength * (KitTime - BestTime);

    /// <summary>
    /// The inverse of TimeOf. With a KitTime of 60 and a BestTime of 50, 55 seconds give 0.5.
    /// Nothing is clamped: 48 seconds give 1.2 and 65 give -0.5. The two times must differ, since
    /// equal ones divide by zero and yield infinity or NaN without an exception.
    /// </summary>
    public double StrengthOf(double time) => (KitTime - time) / (KitTime - BestTime);

    /// <summary>The course as clients build it.</summary>
    public Course Record() =>
        new()
        {
            courseId = CourseId,
            name = Name,
            comment = Text,
            scenery = Scenery,
            attributeList = [.. Attributes],
            sectionList =
            [
                .. Sections.Select(
                    (section, i) =>
                        new CourseSection
                        {
                            itemId = section.ItemId,
                            direction = section.Direction,
                            value = Clearances[i],
                        }
                ),
            ],
            // Pillars below raised track and things on the floor: one item that stands on no piece. Then what stands at single ones.
            accessoryList =
            [
                new CourseAccessory
                {
                    // -1 marks the item as standing on no piece, while the props that follow carry
                    // an index of their own. A prop row [4, 900, 1] becomes index 4, itemId 900
                    // and value 1; a row that is too short fails here and not in Read.
                    index = -1,
                    itemId = Things,
                    value = -1,
                },
                .. Props.Select(static prop => new CourseAccessory
                {
                    index = prop[0],
                    itemId = prop[1],
                    value = prop[2],
                }),
            ],
            // What it is (jump 1, bend 2, lane changer 3, bridge 4), and its first and last piece: announcers wait for it.
            cameraList =
            [
                new CourseCamera
                {
                    // This entry uses the camera fields for something other than a place: xyz
                    // holds only the kind and influence the range of pieces. A Climax of [2, 14,
                    // 17] announces a bend from piece 14 to piece 17.
                    type = ClimaxCamera,
                    xyz = [Climax[0]],
                    influence = [Climax[1], Climax[2]],
                },
                .. Cameras.Select(static camera => new CourseCamera
                {
                    type = camera.type,
                    xyz = [.. camera.xyz],
                    influence = [.. camera.influence],
                }),
            ],
            // No place of its own: clients put it into the middle of the scenery.
        };
}

public sealed record CatalogueMap(int MapId, int WorldType, string Name);

public sealed record CatalogueKit(int ItemId, int SelectId, string Name, MachineSheet Machine);

public sealed record CatalogueRival(long MachineId, string Name, string MachineName, MachineSheet Machine);

public sealed record CatalogueStage(
    int StageId,
    int MapId,
    int StageType,
    int ProgressNo,
    int CourseId,
    int PartsRarity,
    int ReactionMin,
    int ReactionMax,
    CatalogueRival[] Rivals
)
{
    /// <summary>
    /// The reaction is an array with the minimum first and the maximum second; their order is not
    /// checked. Each rival's machine passes through MachineSheet.Read, so its parts come out sorted
    /// by position.
    /// </summary>
    internal static CatalogueStage Read(JsonElement stage) =>
        new(
            stage.Get("stageId").GetInt32(),
            stage.Get("mapId").GetInt32(),
            stage.Get("stageType").GetInt32(),
            stage.Get("progressNo").GetInt32(),
            stage.Get("courseId").GetInt32(),
            stage.Get("partsRarity").GetInt32(),
            stage.Get("reaction")[0].GetInt32(),
            stage.Get("reaction")[1].GetInt32(),
            [
                .. stage
                    .Get("rivals")
                    .EnumerateArray()
                    .Select(rival => new CatalogueRival(
                        rival.Get("machineId").GetInt64(),
                        rival.Get("name").GetString()!,
                        rival.Get("machineName").GetString()!,
                        MachineSheet.Read(rival.Get("machine"))
                    )),
            ]
        );
}

/// <summary>How rivals grow with the level of their stage.</summary>
public sealed record StageLevels(int Count, IReadOnlyDictionary<string, int> BpPerLevel, int BrakeSpeedPerLevelOnJumpCourses)
{
    /// <summary>
    /// All three values are required. The names under bpPerLevel become the keys unchanged, and a
    /// name that occurs twice throws.
    /// </summary>
    internal static StageLevels Read(JsonElement levels) =>
        new(
            levels.Get("count").GetInt32(),
            levels.Get("bpPerLevel").EnumerateObject().ToDictionary(rise => rise.Name, rise => rise.Value.GetInt32()),
            levels.Get("brakeSpeedPerLevelOnJumpCourses").GetInt32()
        );
}

/// <summary>Why a machine did not finish.</summary>
public static class RetireReason
{
    /// <summary>
    /// Plain int constants with explicit values, and 106 is left out. A new reason needs its own
    /// number, and the existing ones must not be shifted to close the gap.
    /// </summary>
    public const int Curve = 101,
        Changer = 102,
        Overshot = 103,
        Bounced = 104,
        Stopped = 105,
        Lapped = 107;
}
