/*
 * Copies into the built-in resources those finished models that the tutorial's races and the
 * opening film use. The base class reads the recorded races, asks the derived class which paths
 * each one needs, and then goes through the output of every maker for files that begin with one of
 * them. The derived classes supply the bundle, the steps that fill it and the needed paths for
 * machine parts, track and scenery. The races must exist before the pieces can be listed, so their
 * steps stand in After beside the makers.
 */
using Tavrin.Content.Models;
using Tavrin.Protocol.Records;

namespace Tavrin.Content.Lessons;

/// <summary>
/// Copies of the models that the first races and the film before them need. Those run before anything was downloaded: the game looks for
/// its models under the bundle's name in the resources.
/// </summary>
internal abstract class ShippedModels : Step
{
    /// <summary>
    /// The kind under which a file is stored, by its extension. A needed file with an extension
    /// that isn't listed here stops the build with an exception.
    /// </summary>
    private static readonly Dictionary<string, string> s_kinds = new()
    {
        [".prefab"] = "nodes",
        [".mesh"] = "mesh",
        [".controller"] = "controller",
        [".clip"] = "clip",
        [".png"] = "texture",
        [".material"] = "material",
        [".asset"] = "object",
    };

    protected abstract string Bundle { get; }
    protected abstract string[] Makers { get; }

    /// <summary>The start of the paths of everything that a race needs.</summary>
    protected abstract IEnumerable<string> Needed(Inputs inputs, RaceResultRecord race);

    /// <summary>Its pack lies in a folder named as the bundle.</summary>
    public override string Name => Bundle + "/first";
    public override IReadOnlyList<string> After => [LessonsStep.StepName, OpeningFilmStep.StepName, .. Makers];

    public override IEnumerable<Piece> Pieces(Inputs inputs)
    {
        // The two tutorial races and those of the film, taken together. Duplicates go and the
        // order is fixed, so the same needs always give the same joined text for the pieces below.
        string[] needed =
        [
            .. Enumerable
                .Range(0, 2)
                .Select(i => LessonsStep.ReadRace(inputs, i))
                .Concat(OpeningFilmStep.ReadRaces(inputs))
                .SelectMany(race => Needed(inputs, race))
                .Distinct()
                .Order(StringComparer.Ordinal),
        ];
        foreach (string maker in Makers)
            yield return new Piece(
                maker,
                build =>
                {
                    // A needed path is a beginning, not a whole name, so a folder brings
                    // everything below it. The bundle's name and its slash are cut off for the
                    // resources: Parts/Stickers/x.png is stored as Stickers/x.png, since the
                    // step's own name already holds the bundle.
                    foreach (string path in build.AllFrom(maker))
                        if (needed.Any(start => path.StartsWith($"{Bundle}/{start}", StringComparison.Ordinal)))
                            build.BuiltIn(path[(Bundle.Length + 1)..], s_kinds[Path.GetExtension(path)], build.From(maker, path)!);
                },
                string.Join('\n', needed)
            );
    }
}

/// <summary>
/// Takes the parts of every machine in a race, and besides them the stickers, the offsets, the
/// spacer and the cells, which are added whatever the machines carry. For a body it asks for the
/// whole folder: model 7 gives 02/007/, with the number filled up to three digits.
/// </summary>
internal sealed class ShippedParts : ShippedModels
{
    protected override string Bundle => "Parts";
    protected override string[] Makers => ["parts", "stickers", "model tables"];

    protected override IEnumerable<string> Needed(Inputs inputs, RaceResultRecord race) =>
        [
            "Stickers/",
            "Data/VisOffsetData.asset",
            PartsStep.PathOf(ModelLibrary.SpacerPart),
            PartsStep.PathOf(ModelLibrary.CellsPart),
            .. race
                .machineList.SelectMany(static machine => machine.machinePartsSettingList)
                .Select(static setting => setting.parts!.partsId)
                // A body has its stickers and meshes beside it.
                .Select(static id => PartTemplates.Type(id) == 2 ? $"02/{PartTemplates.Model(id):D3}/" : PartsStep.PathOf(id)),
        ];
}

/// <summary>
/// Takes each section in the direction in which the course uses it, since the path depends on both.
/// The start slopes are added for every race, even if the course doesn't list them.
/// </summary>
internal sealed class ShippedTrack : ShippedModels
{
    /// <summary>For three and for five lanes.</summary>
    private static readonly int[] s_start_slopes = [30100000, 30200000];

    protected override string Bundle => "Section";
    protected override string[] Makers => ["track"];

    protected override IEnumerable<string> Needed(Inputs inputs, RaceResultRecord race) =>
        race.courseData!.sectionList.Select(static section => TrackStep.PathOf(section.itemId, section.direction))
            .Concat(s_start_slopes.Select(static slope => TrackStep.PathOf(slope, 0)));
}

/// <summary>
/// Takes a course's scenery, the folder of pictures that belongs to it, and its accessories.
/// </summary>
internal sealed class ShippedPlaces : ShippedModels
{
    protected override string Bundle => "Bg";
    protected override string[] Makers => ["scenery"];

    protected override IEnumerable<string> Needed(Inputs inputs, RaceResultRecord race)
    {
        int place = race.courseData!.scenery;
        // The slash at the end matters because paths are compared by their beginnings: without it,
        // a place "park" would also bring the pictures of "park2". First throws if the table has
        // no scenery with this model.
        string pictures =
            ModelTables
                .Parse<SceneryTable>(inputs, "content/models/sceneries.json")
                .Sceneries.First(s => s.Model == PartTemplates.Model(place))
                .Name + "/";
        return [PartsStep.PathOf(place), pictures, .. race.courseData.accessoryList.Select(static thing => PartsStep.PathOf(thing.itemId))];
    }
}
