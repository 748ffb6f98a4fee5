using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Builds a body's template: shell, panels that come off, wing and cowl that can be changed.</summary>
public static class BodyTemplate
{
    /// <summary>Colour numbers of the bodies' own paints, after those of the sprays.</summary>
    public const int FirstOwnColour = 101;

    /// <summary>Mesh and material of the tail lamps' glow; they ship with the game.</summary>
    public const string LampGlow = "Race/Common/SerializeData/LampGlow";

    /// <param name="around">What shades the body from outside; without it no light is baked.</param>
    public static ModelNode Make(BodyTable table, BodyDesign design, Soup? around)
    {
        int index = Array.IndexOf(table.Bodies, design);
        Body Of(Detail detail) => Body.Make(table, design, detail);
        Body high = Of(Detail.High),
            low = Of(Detail.Low);
        Func<Detail, Soup> Piece(Func<Body, Soup> piece) => d => piece(d == Detail.High ? high : low);

        var root = new ModelNode("body");
        ModelNode inside = root.Locator("body_root");
        // The first mesh is the painted shell: the body's colour is read from it.
        inside.Shape("shell", Piece(b => b.Shell), "body");
        inside.Shape("trim", Piece(b => b.Trim), "body");
        inside.Locator("pos_hinge");
        // The place is the middle of the blade, so that any other wing sits right as well.
        ModelNode wing = inside.Locator("pos_wing", high.WingPlace);
        if (high.Wing.TriangleCount > 0)
            wing.Shape("wing", Piece(b => b.Wing), "body").Position = -high.WingPlace / 1000;
        ModelNode cowl = inside.Locator("pos_cowl");
        if (high.Cowl.TriangleCount > 0)
            cowl.Shape("cowl", Piece(b => b.Cowl), "body");
        for (int i = 0; i < 4; i++)
        {
            int panel = i;
            inside.Locator($"pos_lightening_{i + 1}").Shape("panel", Piece(b => b.Panels[panel]), "body");
        }
        inside.Locator("pos_driver", high.Seat);
        inside
            .Locator("pos_led", high.Lamp with { X = 0 })
            .Locator("lamps")
            .With("CameraRaycastAdapter")
            .With(
                "LEDComponent",
                ("m_color_1", Engine.Color.Parse("FFD0A0")),
                ("m_color_2", Engine.Color.Parse("E01808")),
                ("m_color_3", Engine.Color.Parse("A02010")),
                ("m_led_data", new DataRef(LampGlow))
            );
        root.With(
            "BodyPartsController",
            ("m_body_character", 200 + index % 4),
            ("m_led_offset", new Vector3(high.Lamp.X / 1000, 0, 0)),
            ("m_base_color_id", FirstOwnColour + index),
            ("m_base_sticker_id", Stickers.Own),
            ("m_sticker_pattern_id", 1),
            ("m_is_holo_sticker_body", false),
            ("m_base_mesh_id", 1)
        );
        return around == null ? root : root.Bake(stand: Vector3.Zero, around: around);
    }

    /// <summary>The mesh that closes the hole of a panel, recoloured by its marker vertices.</summary>
    public static ModelNode Insert(BodyTable table, BodyDesign design, int panel)
    {
        var body = Body.Make(table, design, Detail.High);
        // Its name begins with a digit: that is how the body tells it from its own panels.
        var root = new ModelNode($"{panel + 1}_mesh");
        ModelNode lattice = root.Shape("lattice", _ => body.Inserts[panel]);
        root.With("VertexColorController", ("m_controllers", new[] { new FieldGroup([("m_target_filter", lattice)]) }));
        return root.Bake(stand: Vector3.Zero);
    }
}

/// <summary>A plain record inside a component's field.</summary>
public sealed record FieldGroup(List<(string Name, object? Value)> Fields);
