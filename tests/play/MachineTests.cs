/*
 * Checks how machines are assembled and edited from catalogue kits, running the engine's frames
 * until the models have arrived. Kit turns a catalogue entry into part settings. The race tests
 * hand these to MachineBuilder and receive the machine in a callback, while the editing tests go
 * through Edit, which returns a MachineSettingBuilder whose first build is over. Builds take
 * frames, so a test calls Wait or lets the game run before it looks at models; what SetParts
 * accepts or removes is known at once. The running game is shared by the whole class, so tests
 * destroy the objects they inspected.
 */
using System.Text.Json.Nodes;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Records;
using PositionId = Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Tests.Play;

/// <summary>Machines out of the built models, with the rules of the master data.</summary>
public sealed class MachineTests : IClassFixture<RunningGame>, IDisposable
{
    /// <summary>
    /// Two of these numbers also feed expected values: Spray % 100_000 gives paint 3 and Mesh % 100
    /// gives colour 4. Mesh - 1 must be a valid mesh too, because one test requests it first.
    /// </summary>
    private const int TwinChassis = 12000200,
        Slick = 14200400,
        SprungDeck = 18100500,
        Spray = 50400003,
        Sticker = 50500002,
        Mesh = 50600004;
    private readonly RunningGame m_game;
    /// <summary>
    /// Counts of the builder's begin and finish callbacks. xUnit creates a new instance of the
    /// class for each test case, so both start at zero every time.
    /// </summary>
    private int m_begun,
        m_finished;

    /// <summary>
    /// Runs before each test case, paired with the Release in Dispose, so the bundle adapter is set
    /// up anew for every case although the game itself goes on.
    /// </summary>
    public MachineTests(RunningGame game)
    {
        m_game = game;
        Assert.True(RaceAssetBundleAdapter.InitialSetup(game.Scene));
    }

    public void Dispose() => RaceAssetBundleAdapter.Release();

    /// <summary>
    /// Climbs from the output directory to the folder holding Tavrin.slnx; if there is none, the
    /// path becomes null at the root and Path.Combine throws. The catalogue is parsed afresh on
    /// each call, so a test may alter the returned parts without touching another's.
    /// </summary>
    internal static List<MachinePartsSetting> Kit(int number)
    {
        string root = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(root, "Tavrin.slnx")))
            root = Path.GetDirectoryName(root)!;
        JsonNode catalogue = JsonNode.Parse(File.ReadAllText(Path.Combine(root, "content/race/catalogue.json")))!;
        // Keys of the machine object are position numbers and values are part ids. Instance ids
        // count up from 1 in the order of the entries, which is why parts added by tests use
        // distant numbers such as 99 or 200.
        return
        [
            .. catalogue["kits"]![number]!["machine"]!
                .AsObject()
                .Select((part, i) => new MachinePartsSetting { positionId = int.Parse(part.Key), parts = Part(i + 1, (int)part.Value!) }),
        ];
    }

    private static MachineParts Part(long instance, int id) => new() { instanceId = instance, partsId = id };

    /// <summary>
    /// Returns only after the first build has ended, so a test starts with one begin and one finish
    /// already counted.
    /// </summary>
    private MachineSettingBuilder Edit(int kit)
    {
        var builder = MachineSettingBuilder.CreateBuilder(is_setting_only: false, _ => m_begun++, _ => m_finished++);
        builder.Setup(new MachineSetting { name = "Milo's", machinePartsSettingList = Kit(kit) }, is_setting_only: false);
        Wait(builder);
        return builder;
    }

    /// <summary>
    /// Runs frames only while a build is going on; when nothing is being built the condition holds
    /// from the start.
    /// </summary>
    private void Wait(MachineSettingBuilder builder) => m_game.FramesUntil(() => !builder.IsBuilding);

    [Theory, InlineData(0), InlineData(1), InlineData(2), InlineData(3)]
    public void A_kit_becomes_a_machine_for_the_race(int kit)
    {
        GameObject? machine = null;
        var record = new Protocol.Records.Machine { machineId = 1, machinePartsSettingList = Kit(kit) };
        // The machine arrives in the callback some frames later. It is taken off its parent there,
        // so it stands by itself in the scene, and the captured variable turning non-null ends the
        // waiting below.
        new GameObject("maker")
            .AddComponent<MachineBuilder>()
            .Begin(2, record, for_race_build: true, short_cut_flag_status: 0, 1, (_, made) =>
            {
                machine = made;
                made!.Transform.SetParent(null);
            });
        m_game.FramesUntil(() => machine is not null);
        Bounds bounds = machine!.GetComponent<MachineObject>()!.MachineBounds;
        // The ranges leave room for the differences between the four kits, yet catch a model that
        // is wrongly scaled, turned on its side or missing large pieces.
        Assert.InRange(bounds.Size.X, 0.09f, 0.105f);
        Assert.InRange(bounds.Size.Y, 0.03f, 0.07f);
        Assert.InRange(bounds.Size.Z, 0.13f, 0.165f);
        machine.SetActive(true);
        MeshRenderer[] drawn = machine.GetComponentsInChildren<MeshRenderer>();
        Assert.InRange(drawn.Length, 5, 24);
        // Three indices make one triangle, so this bounds the triangle total over all the
        // renderers found.
        Assert.InRange(drawn.Sum(r => r.GetComponent<MeshFilter>()!.Mesh!.Indices.Length / 3), 1000, 6000);
        EngineObject.Destroy(machine);
    }

    [Fact]
    public void A_body_on_springs_rises_in_a_fall_and_comes_down_with_the_landing()
    {
        GameObject? machine = null;
        // The sprung deck goes into the extra position on top of kit 0; the springs looked up
        // below are found among the parents of the body.
        List<MachinePartsSetting> parts = [.. Kit(0), new() { positionId = PositionId.EXTRA_PARTS, parts = Part(99, SprungDeck) }];
        var record = new Protocol.Records.Machine { machineId = 1, machinePartsSettingList = parts };
        new GameObject("maker")
            .AddComponent<MachineBuilder>()
            .Begin(2, record, for_race_build: true, short_cut_flag_status: 0, 1, (_, made) => (machine = made)!.Transform.SetParent(null));
        m_game.FramesUntil(() => machine is not null);
        machine!.SetActive(true);
        Transform body = machine.GetComponentInChildren<BodyPartsController>()!.Transform;
        MassDamperParts springs = body.GameObject.GetComponentInParent<MassDamperParts>()!;
        // The resting height has to be read before the springs are set going, since both later
        // checks measure against it.
        float rest = body.Position.Y;
        springs.Idling();
        springs.Fall();
        m_game.Wait(60);
        // In the fall the body must rise by 0.002 to 0.004; after the impact it must be back
        // within 0.001 above rest, and not below it.
        Assert.InRange(body.Position.Y - rest, 0.002f, 0.004f);
        springs.Impact();
        m_game.Wait(60);
        Assert.InRange(body.Position.Y - rest, 0, 0.001f);
        EngineObject.Destroy(machine);
    }

    [Fact]
    public void Nose_tail_and_fifth_accessory_belong_to_one_chassis()
    {
        const int trio = 12000400,
            nose = 12100100,
            tongue = 13000100;
        MachineSettingBuilder builder = Edit(0);
        // Both parts are refused on the chassis of kit 0 and accepted, with the same instance and
        // part ids, once the other chassis is in. Only the chassis decides.
        Assert.False(builder.SetParts(PositionId.NOSE_UNIT, Part(201, nose), out _));
        Assert.False(builder.SetParts(PositionId.ACCESSORY_5, Part(202, tongue), out _));
        Assert.True(builder.SetParts(PositionId.CHASSIS, Part(200, trio), out _));
        Assert.True(builder.SetParts(PositionId.NOSE_UNIT, Part(201, nose), out _));
        Assert.True(builder.SetParts(PositionId.ACCESSORY_5, Part(202, tongue), out _));
        Wait(builder);
        ChassisNoseUnit unit = builder.GetChassisObject()!.GetComponentInChildren<ChassisNoseUnit>()!;
        Assert.Equal(2, unit.GetComponentsInChildren<TireMaterialData>().Length);
        // Changing to a chassis that can't carry them drops both parts and reports them in
        // removed. Sorting makes the comparison independent of the order in which they were
        // dropped, so the expected list must follow the enum's order.
        Assert.True(builder.SetParts(PositionId.CHASSIS, Part(203, TwinChassis), out List<MachinePartsSetting>? removed));
        Assert.Equal([PositionId.NOSE_UNIT, PositionId.ACCESSORY_5], removed!.Select(s => s.positionId).Order());
        Wait(builder);
        EngineObject.Destroy(builder.GameObject);
    }

    [Fact]
    public void Parts_are_changed_by_the_rules_and_their_models_follow()
    {
        MachineSettingBuilder builder = Edit(0);
        Assert.Equal((1, 1), (m_begun, m_finished));
        GameObject chassis = builder.GetChassisObject()!;
        GameObject motor = chassis.GetComponentInChildren<MotorData>()!.GameObject;

        // The same part again changes nothing; with another tyre the machine before stands until the new one does, also when a
        // third is asked for meanwhile; then its models serve the next one.
        MachineParts tyre = builder.GetPartsSetting(PositionId.FRONT_TIRE)!.parts!;
        // Sets the very part that was read from this position, which is refused as no change.
        Assert.False(builder.SetParts(PositionId.FRONT_TIRE, tyre, out _));
        Assert.True(builder.SetParts(PositionId.FRONT_TIRE, Part(100, Slick), out List<MachinePartsSetting>? removed));
        Assert.Empty(removed!);
        Assert.True(builder.IsBuilding && chassis.ActiveInHierarchy);
        Assert.True(builder.SetParts(PositionId.FRONT_TIRE, tyre, out _));
        Assert.True(builder.IsBuilding && chassis.ActiveInHierarchy);
        Wait(builder);
        // The third request has won: the first chassis is hidden and another object stands in its
        // place. The next build takes the first one up again, which the check for the same object
        // proves.
        Assert.False(chassis.ActiveInHierarchy);
        Assert.True(builder.GetChassisObject()!.ActiveInHierarchy);
        Assert.True(builder.SetParts(PositionId.FRONT_TIRE, Part(100, Slick), out _));
        Wait(builder);
        Assert.Same(chassis, builder.GetChassisObject());

        // Without a plate no roller; a roller isn't a tyre.
        Assert.False(builder.SetParts(PositionId.FRONT_TIRE, Part(101, 15300100), out _));
        // The roller on the plate goes with it, so removed names two positions although one was
        // asked for. Two rollers remain on the machine.
        Assert.True(builder.RemoveParts(PositionId.FRONT_PLATE, out removed));
        Assert.Equal([PositionId.FRONT_PLATE, PositionId.FRONT_ROLLER_TOP], removed!.Select(s => s.positionId).Order());
        Wait(builder);
        Assert.Equal(2, builder.GetRollerCount());

        // A chassis with its motor in the middle shows the motor that fits it.
        Assert.True(builder.SetParts(PositionId.CHASSIS, Part(102, TwinChassis), out _));
        Wait(builder);
        Assert.NotSame(chassis, builder.GetChassisObject());
        Assert.NotSame(motor, builder.GetChassisObject()!.GetComponentInChildren<MotorData>()?.GameObject);
        // Compares the two counters with each other instead of with fixed totals: every build but
        // one has finished.
        Assert.Equal(m_begun - 1, m_finished); // the one that was overtaken

        // Nothing to build: both calls come at once, and the model stays.
        chassis = builder.GetChassisObject()!;
        // Setup with the builder's own settings must raise the finish count before it returns, so
        // there is no Wait between the call and the checks.
        int before = m_finished;
        builder.Setup(builder.GetSettingsResult(), is_setting_only: false);
        Assert.False(builder.IsBuilding);
        Assert.Equal(before + 1, m_finished);
        Assert.Same(chassis, builder.GetChassisObject());
        EngineObject.Destroy(builder.GameObject);
    }

    [Fact]
    public void A_part_is_the_same_only_by_its_number_and_only_where_it_really_sits()
    {
        var builder = MachineSettingBuilder.CreateBuilder(is_setting_only: true, on_begin_build: null, on_finish_build: null);
        List<MachinePartsSetting> parts = Kit(0);
        // With every instance id at 0, a comparison by id alone would take all parts for one and
        // the same. The new tyre also has id 0 and must still push nothing out.
        parts.ForEach(setting => setting.parts!.instanceId = 0);
        parts.Add(new MachinePartsSetting { positionId = PositionId.VISUAL_BODY, parts = Part(7, 10202700) });
        builder.Setup(new MachineSetting { machinePartsSettingList = parts }, is_setting_only: true);

        Assert.True(builder.SetParts(PositionId.FRONT_TIRE, Part(0, Slick), out List<MachinePartsSetting>? removed));
        Assert.Empty(removed!);
        // Instance 7 already stands in the visual body position, but that doesn't count as being
        // in use. It can be set as the body without being removed there, so the part id is found
        // twice afterwards.
        Assert.True(builder.SetParts(PositionId.BODY, Part(7, 10202700), out removed));
        Assert.Empty(removed!);
        Assert.True(builder.IsValid);
        Assert.Equal(2, builder.GetPartsSettings(10202700).Count);
        EngineObject.Destroy(builder.GameObject);
    }

    /// <summary>
    /// The second request comes before any frame has run. Asking twice must give one set of cells,
    /// not two, and a withdrawal must leave none even though the first request was already made.
    /// </summary>
    [Theory, InlineData(true, 1), InlineData(false, 0)]
    public void Cells_that_are_still_on_their_way_obey_the_last_word(bool is_visible, int count)
    {
        MachineSettingBuilder builder = Edit(0);
        builder.SetVisibleBatteryForPreview(true);
        builder.SetVisibleBatteryForPreview(is_visible);
        m_game.Wait(60);
        Assert.Equal(count, builder.GetComponentsInChildren<BatteryParts>().Length);
        EngineObject.Destroy(builder.GameObject);
    }

    [Fact]
    public void A_paint_is_not_lost_when_the_machine_is_built_anew_before_it_has_come()
    {
        MachineSettingBuilder builder = Edit(0);
        builder.ChangeBodyColor(Spray);
        // Starts a new build with no frame in between, so the paint has to reach the body of the
        // new machine. The expected colour is looked up by the last five digits of the id, here 3.
        builder.SetParts(PositionId.FRONT_TIRE, Part(100, Slick), out _);
        Wait(builder);
        ResourceUtility.GetColor(Spray % 100_000, out Color paint, out _);
        Assert.Equal(
            paint,
            builder.GetComponentInChildren<BodyPartsController>()!.GetBodyMaterialProperties()!.GetColor(ResourceUtility.ColorPropertyID)
        );
        EngineObject.Destroy(builder.GameObject);
    }

    [Fact]
    public void A_machine_hidden_while_it_is_built_is_whole_once_it_is_seen_again()
    {
        MachineSettingBuilder builder = Edit(0);
        builder.SetParts(PositionId.FRONT_TIRE, Part(100, Slick), out _);
        builder.GameObject.SetActive(false);
        m_game.Wait(10);
        // Only the build from Edit has finished; the second must stay open while the object is
        // inactive and go on when it is active again.
        Assert.Equal(1, m_finished);
        builder.GameObject.SetActive(true);
        Wait(builder);
        Assert.Equal(2, m_finished);
        Assert.True(builder.GetChassisObject()!.ActiveInHierarchy);
        EngineObject.Destroy(builder.GameObject);
    }

    /// <summary>
    /// Both boxes have edges of 0.01, so the overlap is 0.01 minus the distance. At 0.0101 there is
    /// a gap, at 0.0099 an overlap of 0.0001 is tolerated, and at 0.009 an overlap of 0.001 is
    /// reported. The same depth stays silent for pos_bodycatch, so the part's name matters as well.
    /// The reported text joins both names and lacks the last letter of frame.
    /// </summary>
    [
        Theory,
        InlineData("frame", 0.0101f, null),
        InlineData("frame", 0.0099f, null),
        InlineData("frame", 0.009f, "shell_fram"),
        InlineData("pos_bodycatch", 0.009f, null)
    ]
    public void A_body_that_sinks_into_a_part_says_so(string part, float distance, string? expected)
    {
        GameObject shell = new("shell"),
            other = new(part);
        other.Transform.Position = new System.Numerics.Vector3(0, distance, 0);
        other.AddComponent<BoxCollider>().Size = shell.AddComponent<BoxCollider>().Size = new System.Numerics.Vector3(0.01f);
        shell.GetComponent<BoxCollider>()!.IsTrigger = true;
        string? said = null;
        shell.AddComponent<BodyOffsetCheckComponent>().OnBodyPenetrated += check => said = check.PenetrateName;
        m_game.Wait(10);
        // The boxes go before the check, so a failing case doesn't leave colliders behind in the
        // shared scene.
        EngineObject.Destroy(shell);
        EngineObject.Destroy(other);
        Assert.Equal(expected, said);
    }

    [Fact]
    public void A_body_is_painted_cut_and_meshed()
    {
        MachineSettingBuilder builder = Edit(1);
        Assert.True(builder.ChangeBodyColor(Spray));
        // The same colour a second time is no change and returns false.
        Assert.False(builder.ChangeBodyColor(Spray));
        Assert.True(builder.ChangeBodySticker(Sticker));
        Assert.False(builder.SetMeshParts(0, Mesh)); // there is no hole yet
        Assert.True(builder.SetToLighteningBody(0, is_lightening: true));
        // A freshly opened hole holds the remover's id, which stands for having no mesh.
        Assert.Equal(MachineSettingBuilder.STYLING_MESH_REMOVER, builder.GetMeshPartsItemID(0));
        // The second is chosen while the first is on its way.
        Assert.True(builder.SetMeshParts(0, Mesh - 1));
        Assert.True(builder.SetMeshParts(0, Mesh));
        m_game.Wait(30);
        // Single also proves that the overtaken mesh left no model behind; the colour is the last
        // two digits of the mesh id, 4.
        Assert.Equal(Mesh % 100, Assert.Single(builder.GetComponentsInChildren<VertexColorController>()).GetColorID());
        Assert.False(builder.SetToLighteningBody(0, is_lightening: false)); // the mesh holds it open
        Assert.True(builder.SetToLighteningBody(3, is_lightening: true));

        // All of it is there again after the machine was built anew.
        Assert.True(builder.SetParts(PositionId.FRONT_TIRE, Part(100, Slick), out _));
        Wait(builder);
        Assert.Equal((Spray, Sticker, Mesh), (builder.GetBodyColorID(), builder.GetBodyStickerID(), builder.GetMeshPartsItemID(0)));
        // Each open section sets the bit of its index: sections 0 and 3 give 1 + 8 = 9.
        Assert.Equal(0b1001, builder.GetLighteningStatus());

        // The mesh must be taken out first, as the section can't be closed while it is in. Closing
        // section 0 then clears bit 0 and leaves section 3 open.
        Assert.True(builder.SetMeshParts(0, MachineSettingBuilder.STYLING_MESH_REMOVER));
        Assert.True(builder.SetToLighteningBody(0, is_lightening: false));
        Assert.Equal(0b1000, builder.GetLighteningStatus());
        EngineObject.Destroy(builder.GameObject);
    }
}
