/*
 * Builds small trees of nodes under one chassis and runs the adjusters that move, turn, show or
 * hide parts there. Node makes a place in the tree, and Add puts a component on it with its
 * private fields filled. The neighbours must stand before Execute is called, since it is then that
 * an adjuster looks for them; several tests change the surroundings and call it again to see the
 * other outcome.
 */
using System.Numerics;
using System.Reflection;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Definitions;

namespace Tavrin.Tests.Client.Race;

/// <summary>What parts do to fit the machine that they are put on.</summary>
public sealed class PartAdjusterTests : ClientTest
{
    private readonly GameObject m_chassis;

    public PartAdjusterTests()
    {
        App.AddComponentAssembly(typeof(PartsSettingAdjuster).Assembly);
        m_chassis = new GameObject("chassis");
        // Gives the tree a controller at its root, whose chassis type ObjectAdjusterOnChassisType
        // goes by.
        m_chassis.AddComponent<ChassisPartsController>();
    }

    private GameObject Node(string name, GameObject? parent = null, Vector3 place = default)
    {
        GameObject node = new(name);
        // Without a parent the node hangs directly on the chassis. The world placement is not
        // kept, so that place counts from the parent.
        node.Transform.SetParent((parent ?? m_chassis).Transform, keepWorldPlacement: false);
        node.Transform.LocalPosition = place;
        return node;
    }

    /// <summary>With the values that a model would bring.</summary>
    private static T Add<T>(GameObject node, params (string Field, object Value)[] values)
        where T : Component, new()
    {
        T component = node.AddComponent<T>();
        // GetField finds private fields only on the type that declares them, so T must be that
        // very type and not one derived from it. A wrong name ends in a null reference here.
        foreach ((string field, object value) in values)
            typeof(T).GetField(field, BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(component, value);
        return component;
    }

    /// <summary>
    /// Allows for rounding, as the places come out of chained float transforms.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 found) => Assert.InRange(Vector3.Distance(expected, found), 0, 0.00001f);

    [Fact]
    public void An_extra_part_takes_the_anchor_of_highest_priority()
    {
        // Starts away from zero, so that the reset to the origin can be seen.
        GameObject extra = Node("extra", place: Vector3.One);
        ExtraPartsComponent part = Add<ExtraPartsComponent>(
            extra,
            ("m_base_position_id", PositionId.Enum.FRONT_PLATE),
            ("m_is_enable_anchor_adjust", true)
        );
        part.Execute();
        AssertNear(Vector3.Zero, extra.Transform.LocalPosition); // nothing offers a place
        // Each anchor stands as high as its priority, so the height tells which was taken.
        // Priority 9 belongs to the rear plate and doesn't count, which leaves 5 over 1.
        foreach (
            (int priority, PositionId.Enum of) in new[]
            {
                (5, PositionId.Enum.FRONT_PLATE),
                (1, PositionId.Enum.FRONT_PLATE),
                (9, PositionId.Enum.REAR_PLATE),
            }
        )
            Add<ExtraPartsAnchor>(
                Node("anchor", place: new Vector3(0, priority, 0)),
                ("m_target_base_position_id", of),
                ("m_priority", priority)
            );
        part.Execute();
        AssertNear(new Vector3(0, 5, 0), extra.Transform.LocalPosition);
    }

    [Fact]
    public void A_roller_stands_on_the_one_below_or_hangs_upside_down()
    {
        GameObject screw = Node("screw"),
            below = Node("below"),
            roller = Node("roller", screw);
        Add<RollerAdjustPositionTag>(Node("top", below, new Vector3(0, 0.02f, 0)));
        // The tag on the screw names the node below as origin, and the top tag under that node
        // gives the height, 0.02.
        Add<RollerAdjustOriginTag>(screw, ("m_origin_node", below.Transform));
        RollerAdjuster own = Add<RollerAdjuster>(roller, ("m_enable_find_origin_tag", true));
        own.SetEquipPositionId(PositionId.FRONT_ROLLER_TOP, is_instant_component: false);
        own.Execute();
        AssertNear(new Vector3(0, 0.02f, 0), roller.Transform.Position);
        // The position id decides between standing and hanging, so it must be set before Execute.
        // At the bottom the roller sits 0.003 below the origin, with its up axis pointing down.
        own.SetEquipPositionId(PositionId.REAR_ROLLER_BOTTOM, is_instant_component: false);
        own.Execute();
        AssertNear(new Vector3(0, -0.003f, 0), roller.Transform.Position);
        AssertNear(-Vector3.UnitY, Vector3.Transform(Vector3.UnitY, roller.Transform.Rotation));
    }

    [Fact]
    public void A_bumper_and_a_sponge_look_at_their_neighbours()
    {
        GameObject bumper = Node("bumper"),
            pad = Node("pad", Node("plate")),
            sponge = Node("sponge", pad);
        MeshRenderer mesh = bumper.AddComponent<MeshRenderer>();
        ChassisBumperAdjuster own = Add<ChassisBumperAdjuster>(bumper, ("m_target_position", PositionId.Enum.REAR_BUMPER));
        BrakeSpongeComponent brake = Add<BrakeSpongeComponent>(pad, ("m_toggle_model", sponge));
        own.Execute();
        brake.Execute();
        // With no neighbour of note the bumper is shown and the sponge hidden.
        Assert.Equal((true, false), (mesh.Enabled, sponge.ActiveSelf));

        // An excluder for the same position, anywhere under the chassis, hides the bumper mesh.
        // The large plate tag goes on the parent of the pad and brings out the sponge. Both states
        // turn round.
        Add<PartsExcluderForChassisBumper>(Node("drum"), ("m_target_position", PositionId.Enum.REAR_BUMPER));
        pad.Transform.Parent!.GameObject.AddComponent<LargeBrakePlateTag>();
        own.Execute();
        brake.Execute();
        Assert.Equal((false, true), (mesh.Enabled, sponge.ActiveSelf));
    }

    [Fact]
    public void Pieces_move_by_the_kind_of_chassis_and_of_wing()
    {
        GameObject piece = Node("piece", place: Vector3.One),
            body = Node("body"),
            blade = Node("blade", Node("wing", body));
        // Both entries fit the chassis type that the controller starts with, and the first one
        // wins. The offset replaces the local position: the piece goes from (1, 1, 1) to (0, 1,
        // 0).
        ObjectAdjusterOnChassisType adjuster = Add<ObjectAdjusterOnChassisType>(
            Node("part"),
            ("m_target_objects", new List<GameObject> { piece }),
            (
                "m_offset_datas",
                new List<ObjectAdjusterOnChassisType.OffsetData>
                {
                    new() { TargetType = [default], Offset = Vector3.UnitY },
                    new() { TargetType = [default], Offset = Vector3.UnitZ },
                }
            ),
            ("m_not_found_to", ObjectAdjusterOnChassisType.NotFoundMethod.Invisible)
        );
        adjuster.Execute();
        AssertNear(Vector3.UnitY, piece.Transform.LocalPosition);
        // No entry names this type, so the not-found method applies and switches the piece off.
        typeof(ChassisPartsController)
            .GetField("m_chassis_type", BindingFlags.Instance | BindingFlags.NonPublic)!
            .SetValue(m_chassis.GetComponent<ChassisPartsController>(), ChassisType.CHASSIS_T17);
        adjuster.Execute();
        Assert.False(piece.ActiveSelf);

        // The offsets lie on the body, above the wing, and the wing adjuster finds them there by
        // its type. It moves its target object, the blade, not the wing itself.
        Add<WingAdjustData>(
            body,
            (
                "m_offset_data",
                new WingAdjustData.OffsetData[]
                {
                    new() { TargetType = [WingPositionAdjuster.WingType.TYPE_2], Offset = Vector3.UnitX },
                }
            )
        );
        WingPositionAdjuster wing = Add<WingPositionAdjuster>(
            blade.Transform.Parent!.GameObject,
            ("m_wing_type", WingPositionAdjuster.WingType.TYPE_2),
            ("m_target_object", blade)
        );
        wing.Execute();
        AssertNear(Vector3.UnitX, blade.Transform.LocalPosition);
    }
}
