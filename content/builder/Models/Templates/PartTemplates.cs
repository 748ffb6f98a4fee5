/*
 * Builds the node tree of a part from its item number, the row of a table and the mesh makers. The
 * usual path is the same throughout: digits of the number give model and type, Look finds the row,
 * Shape and Locator hang meshes and mounting places below a root, and With attaches components.
 * Baked comes last, because the light is worked out from the places of all meshes in the finished
 * tree. Places are in millimetres for Locator and Shape, but in metres for Baked and for a
 * Position set directly.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>What a chassis needs besides its own tree: bumpers that are copied in when something hangs there.</summary>
public sealed record ChassisModel(ModelNode Root, ModelNode SideBumper, ModelNode RearBumper);

/// <summary>
/// Builds the template of each part but bodies: meshes as leaves, the locators by which other parts hang, and the
/// components with their values.
/// </summary>
public sealed class PartTemplates(PartTable table, bool bakes = true)
{
    /// <summary>
    /// Plate compares node names with FrontLeft to tell the two sides of a pair apart, so the names
    /// of the locators and these constants must stay the same.
    /// </summary>
    public const string FrontLeft = "pos_roller_fl",
        FrontRight = "pos_roller_fr";

    /// <summary>
    /// The first row that fits wins, so of two rows with the same key the later is never used. No
    /// line of the table is known here, hence the 0 in the exception.
    /// </summary>
    private static T Look<T>(T[] looks, Func<T, bool> which, int itemId) =>
        looks.FirstOrDefault(which) ?? throw new ContentException("content/models/parts.json", 0, $"part {itemId} has no shape");

    /// <summary>
    /// The bumpers are trees of their own, not children of the root. Each is baked at the place
    /// where it will hang, so that its shading fits although the chassis is not part of that bake.
    /// </summary>
    public ChassisModel Chassis(int itemId)
    {
        ChassisLook look = Look(table.Chassis, c => c.Model == Model(itemId), itemId);
        // Used only for its measures, which place the locators of cells, motor and gear. The
        // meshes come from new instances, because Shape asks its maker once for high and once for
        // low detail.
        var high = new Chassis(look, Detail.High);
        var root = new ModelNode("chassis");
        root.Shape("frame", d => new Chassis(look, d).Frame);
        root.Locator("pos_bodycatch").Shape("catch", d => new Chassis(look, d).BodyCatch());
        root.Locator("pos_battery", high.Cells);
        root.Locator("pos_motor", high.Motor);
        root.Locator("pos_spur_gear", high.Gear);
        ModelNode power = root.Locator("pos_power_switch", new Vector3(12, 3.4f, -50));
        power.Shape("slot", _ => Content.Models.Chassis.SwitchSlot()).With("NotCombinedObject");
        // The slider is a node between the locator and the mesh, so that the knob can be moved
        // without moving the slot.
        power.Add(new ModelNode("slider")).Shape("knob", d => new Chassis(look, d).SwitchKnob()).With("NotCombinedObject");
        Axle(root, rear: false);
        Axle(root, rear: true);
        if (look.Kind == "trio")
        {
            // What it drives on until its owner has others.
            var plain = new EndLook
            {
                Kind = "plain",
                Colour = look.Colour,
                Accent = look.Accent,
            };
            // Only a trio chassis has pos_nose and pos_tail. The pieces put there are built in, so
            // their names carry no digit in front, unlike the 1_nose and 1_tail that End makes.
            root.Locator("pos_nose").Shape("nose", d => ChassisEnds.Make(plain, tail: false, d));
            root.Locator("pos_tail").Shape("tail", d => ChassisEnds.Make(plain, tail: true, d));
        }
        // These constants also serve as the places at which plates, bumpers and extras are baked.
        // Moving a locator by any other way than its constant would leave the shading at the old
        // place.
        root.Locator("pos_plate", FrontPlate);
        root.Locator("pos_plate_s", SidePlate);
        root.Locator("pos_plate_r", RearPlate);
        root.Locator("pos_rearbumper", RearPlate);
        root.Locator("pos_brake_f", new Vector3(0, 7.9f, 64.5f));
        root.Locator("pos_brake_r", new Vector3(0, 9.9f, -64.5f));
        // Side plates find the places of their rollers here.
        Pair(root, "pos_roller_sl", "pos_roller_sr", SidePlate + Plates.SideBottom);
        // The writer turns these names into side_bumper.prefab and rear_bumper.prefab inside the
        // folder given for this template, so the two bumper trees have to be written there under
        // just these names.
        root.With(
            "ChassisPartsController",
            ("m_side_bumper_reference", new TemplateRef("side_bumper")),
            ("m_rear_bumper_reference", new TemplateRef("rear_bumper")),
            ("m_chassis_type", look.Type),
            ("m_allow_singlepoint_plate", true)
        );
        root.With("Animator", ("m_controller", new ControllerRef("switch")));
        ModelNode side = new ModelNode("side_bumper").With("PartsExcludee");
        side.Shape("brackets", d => new Chassis(look, d).SideBumper());
        ModelNode rear = new ModelNode("rear_bumper").With("PartsExcludee");
        rear.Shape("bracket", d => new Chassis(look, d).RearBumper());
        // Each tree is baked separately once it is complete. The plate places are in millimetres
        // and the stand in metres, so the side bumper stands at (0, .0068, 0).
        return new ChassisModel(Baked(root, Vector3.Zero), Baked(side, SidePlate / 1000), Baked(rear, RearPlate / 1000));
    }

    /// <summary>
    /// Used by the chassis and by loose ends, so that wheels find the same names on both. The front
    /// shaft lies at z = 40 and the rear one at -40. The wheel places hang below the shaft and are
    /// relative to it: their y of 0 is 13.5 above the root, and left is negative x.
    /// </summary>
    private static void Axle(ModelNode root, bool rear)
    {
        char end = rear ? 'r' : 'f';
        ModelNode shaft = root.Locator("pos_wheel_shaft_" + end, new Vector3(0, 13.5f, rear ? -40 : 40));
        shaft.Shape("axle", Content.Models.Chassis.Shaft).With("NotCombinedObject");
        shaft.Locator($"pos_wheel_{end}l", new Vector3(-39.5f, 0, 0));
        shaft.Locator($"pos_wheel_{end}r", new Vector3(39.5f, 0, 0));
    }

    // Whatever takes the place of pieces that a model has built in is named with a digit in front: the game switches the
    // built-in pieces by that.

    /// <summary>Nose or tail of a chassis in three pieces, with the axle that the wheels hang on.</summary>
    public ModelNode End(int itemId)
    {
        // Only type 22 is a tail. Any other type is built as a nose and looked up among the noses.
        bool tail = Type(itemId) == 22;
        EndLook look = Look(tail ? table.Tails : table.Noses, e => e.Model == Model(itemId), itemId);
        ModelNode root = new ModelNode(tail ? "1_tail" : "1_nose").With(tail ? "ChassisTailUnit" : "ChassisNoseUnit");
        root.Shape("piece", d => ChassisEnds.Make(look, tail, d));
        Axle(root, tail);
        if (tail)
            root.Locator("pos_bodycatch")
                .Shape("catch", d =>
                    new Soup().Box(
                        new Vector3(0, 10, -60.5f),
                        new Vector3(9, 5.5f, 2),
                        d == Detail.High ? .7f : 0,
                        new Paint(Convert.ToUInt32(look.Accent, 16), Finish.Gear)
                    )
                );
        return Baked(root, Vector3.Zero);
    }

    public ModelNode Wing(int itemId)
    {
        WingLook look = Look(table.Wings, w => w.Model == Model(itemId), itemId);
        var root = new ModelNode("1_wing");
        root.Shape("blades", d => Wings.Make(look, d));
        Pair(root, "pos_roller_hl", "pos_roller_hr", Wings.Roller);
        // This stand is already in metres: the wing is shaded as if it stood 40 mm up.
        return Baked(root, new Vector3(0, .04f, 0));
    }

    public ModelNode Extra(int itemId)
    {
        ExtraLook look = Look(table.Extras, e => e.Model == Model(itemId), itemId);
        // The base of the look is used twice: the component stores it, and the switch at the end
        // picks the place for baking by it.
        ModelNode root = new ModelNode("extra").With("ExtraPartsComponent", ("m_base_position_id", look.Base));
        root.Shape("piece", d => ExtraParts.Make(look, d));
        if (look.Kind == "deck")
        {
            // The body hangs on it and moves as the weight of a damper does.
            ModelNode carrier = root.Add(new ModelNode("weight"));
            carrier.Shape("carrier", d => ExtraParts.Carrier(look, d));
            // The field holds the node itself, which the writer replaces by its index in the tree.
            // The carrier must therefore hang below this root, as Add has seen to above.
            root.With("BodyDamperParts", ("m_retargeting_node", carrier)).With("Animator", ("m_controller", new ControllerRef("damper")));
        }
        // Bases 50, 51 and 52 are the places of the front, side and rear plate; any other base is
        // baked at zero. The division applies to whichever place was chosen: base 50 gives (0,
        // .0088, .058).
        return Baked(
            root,
            (
                look.Base switch
                {
                    50 => FrontPlate,
                    51 => SidePlate,
                    52 => RearPlate,
                    _ => Vector3.Zero,
                }
            ) / 1000
        );
    }

    /// <summary>Only shown on pictures: in a machine nobody sees it.</summary>
    public ModelNode Accessory(int itemId)
    {
        // The key is the whole item number here, not its model digits. The maker takes no detail
        // either, so both meshes have the same number of triangles and Shape keeps no low one.
        AccessoryLook look = Look(table.Accessories, a => a.Id == itemId, itemId);
        var root = new ModelNode("accessory");
        root.Shape("piece", _ => Accessories.Make(look));
        return Baked(root);
    }

    /// <summary>What makes a laser part of a model: the glowing mesh and the colour of the light behind the machine.</summary>
    private static void Glow(ModelNode root, ModelNode home, string? colour, Func<string, Detail, Soup> make)
    {
        // Without a colour there is no laser and the tree stays as it is. Otherwise the tag goes
        // on the root, while the mesh hangs below home and follows its movement: a wheel passes
        // its mirrored side and a damper its weight, whereas motor and roller pass the root for
        // both.
        if (colour == null)
            return;
        root.With("LaserEffectColorTag", ("m_effect_color", Engine.Color.Parse(colour)));
        home.Shape("light", d => make(colour, d)).With("LaserPartsRenderer").With("NotCombinedObject");
    }

    /// <summary>
    /// Millimetres from the zero of the chassis. Divide by 1000 before using one as a stand.
    /// </summary>
    public static readonly Vector3 FrontPlate = new(0, 8.8f, 58),
        SidePlate = new(0, 6.8f, 0),
        RearPlate = new(0, 10.8f, -59);

    public ModelNode Motor(int itemId, float rpm)
    {
        // Model 900 stands for every motor on a chassis with the motor in the middle.
        bool both = Model(itemId) == 900;
        // Model 900 is not looked up: it borrows the first motor of the table, which must
        // therefore have at least one row. It also gets no light, whatever laser that row names.
        MotorLook look = both ? table.Motors[0] : Look(table.Motors, m => m.Model == Model(itemId), itemId);
        ModelNode root = new ModelNode("motor").With("MotorData", ("m_motor_rpm", rpm));
        root.Shape("can", d => SmallParts.Motor(look, both, d));
        Glow(root, root, both ? null : look.Laser, LaserLight.Motor);
        return Baked(root, new Vector3(0, .015f, 0));
    }

    public ModelNode Wheel(int itemId)
    {
        WheelLook look = Look(table.Wheels, w => w.Model == Model(itemId), itemId);
        var root = new ModelNode("wheel");
        // The mirror mark sits beside pos_tire: a tyre brings its own.
        ModelNode side = root.Add(new ModelNode("side")).With("MirrorScaleTag", ("m_axis_x", true));
        side.Shape("rim", d => Wheels.Wheel(look, d)).With("NotCombinedObject");
        Glow(root, side, look.Laser, (colour, d) => LaserLight.Wheel(look.Width, colour, d));
        root.Locator("pos_tire");
        return Baked(root);
    }

    /// <summary>
    /// The component stores numbers in place of names and sizes. Gum, Sponge and Spike become 0, 1
    /// and 2, and any other material throws. A size below 25.5 gives 0, below 28 gives 1 and from
    /// there on 2, so 26 is 1 and 28 is 2. The tread itself is made with the exact size.
    /// </summary>
    public ModelNode Tyre(int itemId, float size)
    {
        TyreLook look = Look(table.Tyres, t => t.Model == Model(itemId), itemId);
        ModelNode root = new ModelNode("tyre").With(
            "TireMaterialData",
            (
                "m_material",
                look.Material switch
                {
                    "Gum" => 0,
                    "Sponge" => 1,
                    "Spike" => 2,
                    _ => throw new InvalidDataException($"tyre {look.Model}: unknown material '{look.Material}'"),
                }
            ),
            (
                "m_diameter",
                size < 25.5f ? 0
                : size < 28 ? 1
                : 2
            )
        );
        root.Add(new ModelNode("side"))
            .With("MirrorScaleTag", ("m_axis_x", true))
            .Shape("tread", d => Wheels.Tyre(look, size, d))
            .With("NotCombinedObject");
        return Baked(root);
    }

    public ModelNode Roller(int itemId)
    {
        RollerLook look = Look(table.Rollers, r => r.Model == Model(itemId), itemId);
        var root = new ModelNode("roller");
        root.Shape("ring", d => SmallParts.Roller(look, d)).With("NotCombinedObject");
        Glow(root, root, look.Laser, (colour, d) => LaserLight.Roller(look.Radius, colour, d));
        return Baked(root);
    }

    /// <summary>The washer under a roller.</summary>
    public ModelNode Spacer()
    {
        ModelNode root = new ModelNode("spacer").With("VisAdjuster", ("m_offset_data", new DataRef("Data/VisOffsetData.asset")));
        root.Shape("washer", d => new Soup().Cylinder(new Vector3(0, -3.7f, 0), 2, 1.3f, bevel: 0, d == Detail.High ? 12 : 6, Paint.Steel));
        return Baked(root);
    }

    public ModelNode Plate(int itemId)
    {
        // Any type but 50 and 51 counts as a rear plate.
        string place = Type(itemId) switch
        {
            50 => "front",
            51 => "side",
            _ => "rear",
        };
        // Model and place form the key together, so plates for different places may share a model
        // number.
        PlateLook look = Look(table.Plates, p => p.Model == Model(itemId) && p.Place == place, itemId);
        var root = new ModelNode("plate");
        ModelNode sheet = root.Shape("sheet", d => Plates.Make(look, d));
        if (look.Kind == "carbon")
            sheet
                .With("NotCombinedObject")
                .With(
                    "CarbonPartsRenderProperty",
                    ("m_color", Vector4.One),
                    ("m_diffraction", new Vector4(700, 12, 1, 0)),
                    ("m_sub_surface", new Vector4(.05f, .06f, .08f, 1))
                );
        switch (place)
        {
            // The place of a child is relative to its parent, hence the difference: a bottom at
            // height -2 and a top at 3 give 5, and -2 + 5 is 3 again.
            case "front":
                // A roller turns with the locator of the lowest one, so the others hang below that.
                foreach (ModelNode node in Pair(root, FrontLeft, FrontRight, Plates.FrontBottom))
                    node.Locator(node.Name == FrontLeft ? "pos_roller_tl" : "pos_roller_tr", Plates.FrontTop - Plates.FrontBottom);
                Pair(root, "pos_massdamper_fl", "pos_massdamper_fr", Plates.FrontDamper);
                return Baked(root, FrontPlate / 1000);
            // Top and bottom are independent pairs below the root here, so each takes its place as
            // it is, without a difference.
            case "side":
                Pair(root, "pos_roller_sl", "pos_roller_sr", Plates.SideBottom);
                Pair(root, "pos_roller_tl", "pos_roller_tr", Plates.SideTop);
                Pair(root, "pos_massdamper_sl", "pos_massdamper_sr", Plates.SideDamper);
                return Baked(root, SidePlate / 1000);
            default:
                // The middle pair carries the others: tl and tr for the top, ul and ur for the
                // bottom, each given as the difference from the middle.
                foreach (ModelNode node in Pair(root, "pos_roller_rl", "pos_roller_rr", Plates.RearMiddle))
                {
                    bool left = node.Name == "pos_roller_rl";
                    node.Locator(left ? "pos_roller_tl" : "pos_roller_tr", Plates.RearTop - Plates.RearMiddle);
                    node.Locator(left ? "pos_roller_ul" : "pos_roller_ur", Plates.RearBottom - Plates.RearMiddle);
                }
                Pair(root, "pos_massdamper_rl", "pos_massdamper_rr", Plates.RearDamper);
                return Baked(root, RearPlate / 1000);
        }
    }

    public ModelNode Post(int itemId)
    {
        PostLook look = Look(table.Posts, p => p.Model == Model(itemId), itemId);
        var root = new ModelNode("post");
        root.Shape("pole", d => SmallParts.Post(look, d));
        return Baked(root);
    }

    public ModelNode Pad(int itemId)
    {
        PadLook look = Look(table.Pads, p => p.Model == Model(itemId), itemId);
        var root = new ModelNode("pad");
        root.Shape("foam", d => SmallParts.Pad(look, d));
        return Baked(root, new Vector3(0, .009f, 0));
    }

    public ModelNode Damper(int itemId)
    {
        DamperLook look = Look(table.Dampers, p => p.Model == Model(itemId), itemId);
        ModelNode root = new ModelNode("damper").With("Animator", ("m_controller", new ControllerRef("damper"))).With("MassDamperParts");
        root.Shape("pin", d => SmallParts.DamperPin(look, d));
        // The weight is a node apart from the pin, so that it can move while the pin stays. The
        // light is hung below it too and moves along.
        ModelNode weight = root.Add(new ModelNode("weight"));
        weight.Shape("brass", d => SmallParts.DamperWeight(look, d)).With("NotCombinedObject");
        Glow(root, weight, look.Laser, LaserLight.Damper);
        return Baked(root, new Vector3(0, .01f, 0));
    }

    public ModelNode Driver(int itemId)
    {
        DriverLook look = Look(table.Drivers, d => d.Model == Model(itemId), itemId);
        var root = new ModelNode("driver");
        root.Shape("figure", d => BodyOptions.Driver(look, d));
        return Baked(root);
    }

    public ModelNode Light(int itemId)
    {
        LightLook look = Look(table.Lights, l => l.Model == Model(itemId), itemId);
        var root = new ModelNode("light");
        root.Shape("bar", d => BodyOptions.Light(look, d));
        return Baked(root);
    }

    /// <summary>Two cells; how far apart they lie depends on the chassis.</summary>
    public ModelNode Cells(int itemId)
    {
        // Unlike Look, an unknown item does not throw but gets the first row, so the table must
        // not be empty. The key is the whole item number.
        CellLook look = table.Cells.FirstOrDefault(c => c.Id == itemId) ?? table.Cells[0];
        ModelNode root = new ModelNode("battery").With("BatteryParts", ("m_offset_single", .0072f), ("m_offset_dual", .0145f));
        foreach (int side in new[] { 1, -1 })
        {
            // Shape takes no place, so the leaf is moved afterwards, directly in metres: 7.2 mm to
            // the right or left, the same as m_offset_single. This has to happen before Baked,
            // which shades the cells where they lie.
            ModelNode cell = root.Shape(side > 0 ? "cell_r" : "cell_l", d => SmallParts.Cell(Convert.ToUInt32(look.Colour, 16), 6.2f, d));
            cell.Position = new Vector3(side * .0072f, 0, 0);
        }
        return Baked(root, new Vector3(0, .013f, 0));
    }

    /// <summary>Only shown on pictures: in a machine the gears belong to the chassis.</summary>
    public ModelNode GearSet(int itemId)
    {
        GearLook look = Look(table.Gears, g => g.Model == Model(itemId), itemId);
        var paint = new Paint(Convert.ToUInt32(look.Colour, 16), Finish.Gear);
        var root = new ModelNode("gears");
        root.Shape("set", d =>
        {
            Soup soup = new Soup().Add(SmallParts.Gear(11, 22, 3, paint, d)).Add(SmallParts.Gear(6, 12, 6, paint, d));
            soup.Cylinder(Vector3.Zero, 2, 7.5f, .3f, 14, Paint.Steel);
            // The gear and the shaft added after it share this offset; change both together or the
            // gear leaves its shaft.
            soup.AddAt(SmallParts.Gear(6.5f, 13, 3.4f, paint, d), new Vector3(15.5f, 0, -8));
            return soup.Cylinder(new Vector3(15.5f, 0, -8), 1.4f, 4.6f, .3f, 12, Paint.Steel);
        });
        return Baked(root);
    }

    /// <summary>
    /// With bakes off the tree is returned without the ambient pass. A missing stand leaves the
    /// ground out, while Vector3.Zero is a stand like any other and brings it in.
    /// </summary>
    private ModelNode Baked(ModelNode root, Vector3? stand = null) => bakes ? root.Bake(stand: stand) : root;

    /// <summary>Left and right locators, mirrored, by a place on the right side.</summary>
    private static ModelNode[] Pair(ModelNode root, string left, string right, Vector3 place) =>
        [root.Locator(left, place with { X = -place.X }), root.Locator(right, place)];

    /// <summary>
    /// The third to fifth digits from the right: 2212345 / 100 is 22123, and its remainder by 1000
    /// is 123. The last two digits do not count, so items that differ only there share a model.
    /// </summary>
    public static int Model(int itemId) => itemId / 100 % 1000;

    /// <summary>
    /// The sixth and seventh digits from the right: 2212345 gives 22.
    /// </summary>
    public static int Type(int itemId) => itemId / 100000 % 100;
}

/// <summary>Another template, a controller or a data object that a field names; the writer knows where they lie.</summary>
public sealed record TemplateRef(string Name);

/// <summary>
/// The writer looks for it in the folder of the template that names it.
/// </summary>
public sealed record ControllerRef(string Name);

/// <summary>
/// A whole path, which the writer passes on as it is, without the folder.
/// </summary>
public sealed record DataRef(string Path);
