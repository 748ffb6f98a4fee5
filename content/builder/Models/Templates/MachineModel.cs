/*
 * Assembles a machine from a map of position numbers to item ids. The constructor copies the
 * chassis as Root, then goes through the positions in rising order: Hang copies a part's template
 * once or for both sides, and Place finds the node it hangs on. m_links remembers what hangs
 * where, so that later parts find their places on earlier ones. Extra part, bumpers and battery
 * come last. Only copies are changed, because the library hands out shared templates.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>
/// Puts parts together by the same locators and in the same order as the game, for pictures and for checks that
/// every legal machine fits.
/// </summary>
public sealed class MachineModel
{
    /// <summary>
    /// An empty Right means a single piece. Parent is the position of the part that carries the
    /// named places, not an item id.
    /// </summary>
    private sealed record Locator(int Position, string Left, string Right, int Parent, bool Mirrored = false);

    /// <summary>
    /// Each parent has a lower number than its children; the constructor relies on that, as it
    /// hangs parts by rising position. Position 1, the chassis, has no row because it is placed
    /// beforehand.
    /// </summary>
    private static readonly Locator[] Locators =
    [
        new(2, Left: "", Right: "", 1),
        new(3, "pos_motor", Right: "", 1),
        new(4, "pos_nose", Right: "", 1),
        new(5, "pos_tail", Right: "", 1),
        new(20, "pos_wheel_fl", "pos_wheel_fr", 4, Mirrored: true),
        new(21, "pos_wheel_rl", "pos_wheel_rr", 5, Mirrored: true),
        new(22, "pos_tire", "pos_tire", 20, Mirrored: true),
        new(23, "pos_tire", "pos_tire", 21, Mirrored: true),
        new(30, "pos_wing", Right: "", 2),
        new(157, "pos_roller_hl", "pos_roller_hr", 30),
        new(50, "pos_plate", Right: "", 1),
        new(51, "pos_plate_s", Right: "", 1),
        new(52, "pos_plate_r", Right: "", 1),
        new(110, "pos_brake_f", Right: "", 1),
        new(111, "pos_brake_r", Right: "", 1),
        new(120, "pos_roller_fl", "pos_roller_fr", 50),
        new(121, "pos_roller_sl", "pos_roller_sr", 51),
        new(122, "pos_roller_rl", "pos_roller_rr", 52),
        new(150, "pos_roller_tl", "pos_roller_tr", 50),
        new(151, "pos_roller_fl", "pos_roller_fr", 50),
        new(152, "pos_roller_tl", "pos_roller_tr", 51),
        new(153, "pos_roller_sl", "pos_roller_sr", 51),
        new(154, "pos_roller_tl", "pos_roller_tr", 52),
        new(155, "pos_roller_rl", "pos_roller_rr", 52),
        new(156, "pos_roller_ul", "pos_roller_ur", 52),
        new(170, "pos_massdamper_fl", "pos_massdamper_fr", 50),
        new(171, "pos_massdamper_sl", "pos_massdamper_sr", 51),
        new(172, "pos_massdamper_rl", "pos_massdamper_rr", 52),
    ];

    private readonly Dictionary<int, (ModelNode Left, ModelNode? Right)> m_links = [];

    public ModelNode Root { get; }

    public MachineModel(ModelLibrary library, IReadOnlyDictionary<int, int> parts)
    {
        // Position 1 must be present: without a chassis the lookup throws.
        ChassisModel chassis = library.Chassis(parts[1]);
        Root = chassis.Root.Copy();
        m_links[1] = (Root, null);
        foreach ((int position, int id) in parts.OrderBy(p => p.Key))
        {
            if (Array.Find(Locators, l => l.Position == position) is not { } locator)
                continue;
            // A part without a model is passed over. On a dual chassis any motor is replaced by
            // the one shared model.
            if (library.Part(position == 3 && library.IsDual(parts[1]) ? ModelLibrary.DualMotor : id) is not { } template)
                continue;
            // The spacer shares the part's place but isn't remembered, so m_links keeps the part
            // itself for this position.
            if (position is >= 150 and <= 157)
                Hang(library.Spacer, locator, position, remember: false);
            // Pieces that the model has built in make room.
            if (position is 4 or 5 or 30)
            {
                // A wing is looked for on the body, so position 2 must already be hung. A body or
                // chassis without the place leaves the part out, whereas Place would throw.
                if ((position == 30 ? m_links[2].Left : Root).Find(locator.Left) is not { } place)
                    continue;
                // Must run before Hang, or it would take away the new part too. Children whose
                // names begin with a digit stay.
                place.Children.RemoveAll(c => !char.IsAsciiDigit(c.Name[0]));
            }
            Hang(template, locator, position, remember: true);
        }
        if (parts.TryGetValue(191, out int extra) && library.Part(extra) is { } model)
        {
            // The component's first field holds the position at which the extra part hangs, with 1
            // for the chassis itself. Exactly one such component is expected; otherwise Single
            // throws.
            int at = (int)model.Parts.Single(p => p.Type == "ExtraPartsComponent").Fields[0].Value!;
            Root.Find(at == 1 ? "" : Locators.First(l => l.Position == at).Left)!.Add(model.Copy());
        }
        // The side plate or a roller on it brings the bumper along; only the key counts, not
        // whether the part has a model.
        if (parts.Keys.Any(k => k is 51 or 121 or 152 or 153))
            Root.Find("pos_plate_s")!.Add(chassis.SideBumper.Copy());
        if (parts.Keys.Any(k => k is 52 or 122 or 154 or 155 or 156))
            Root.Find("pos_rearbumper")!.Add(chassis.RearBumper.Copy());
        ModelNode battery = library.Cells.Copy();
        // Keeps each cell on its side and moves it to 14.5 mm from the middle: x = -.02 becomes
        // -.0145.
        if (library.IsDual(parts[1]))
            foreach (ModelNode cell in battery.Children)
                cell.Position = new Vector3(MathF.Sign(cell.Position.X) * .0145f, 0, 0);
        Root.Find("pos_battery")!.Add(battery);
    }

    private void Hang(ModelNode template, Locator locator, int position, bool remember)
    {
        ModelNode left = template.Copy();
        Place(left, locator.Parent, locator.Left, second: false, position);
        ModelNode? right = null;
        if (locator.Right != "")
        {
            right = template.Copy();
            // Only the right copy is mirrored, and only at its first tagged node, so the rest of
            // the part keeps its shape.
            if (locator.Mirrored && right.All().FirstOrDefault(n => n.Has("MirrorScaleTag")) is { } mirror)
                mirror.Scale = new Vector3(-1, 1, 1);
            Place(right, locator.Parent, locator.Right, second: true, position);
        }
        if (remember)
            m_links[position] = (left, right);
    }

    private void Place(ModelNode model, int parent, string name, bool second, int position)
    {
        // A part whose parent is missing hangs on the chassis itself, if that has the place.
        ModelNode? home = m_links.TryGetValue(parent, out (ModelNode Left, ModelNode? Right) link)
            ? (second ? link.Right?.Find(name) : null) ?? link.Left.Find(name)
            : null;
        home ??= Root.Find(name) ?? throw new InvalidDataException($"position {position} finds no node '{name}'");
        home.Add(model);
        if (position != 156)
            return;
        // The lowest roller hangs upside down, a little further away.
        model.Position = new Vector3(0, -.003f, 0);
        model.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI);
    }

    public IEnumerable<(ModelNode Node, Matrix4x4 World)> Meshes() => Root.All().Where(n => n.Mesh != null).Select(n => (n, n.World));
}
