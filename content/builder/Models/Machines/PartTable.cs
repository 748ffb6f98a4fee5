/*
 * Holds the looks of machine parts as plain data: small records for single parts, gathered into
 * arrays by PartTable. Nothing is computed here. Mesh builders such as SmallParts.Motor,
 * SmallParts.Pad and Plates.Make take one look and turn its numbers, words and colours into
 * geometry.
 */
namespace Tavrin.Content.Models;

/// <param name="Laser">Colour of what glows on it; without one it is no laser part.</param>
public sealed record MotorLook(int Model, string Bell, string Can, string? Laser = null);

/// <summary>
/// Thickness is in millimetres and grows downwards: SmallParts.Pad turns 2 into foam from y = 0 to
/// y = -2. Colour is read there as hexadecimal digits.
/// </summary>
public sealed record PadLook(int Model, string Colour, float Thickness);

public sealed record GearLook(int Model, string Colour);

public sealed record DriverLook(int Model, string Helmet, string Suit);

public sealed record LightLook(int Model, string Colour);

public sealed record CellLook(int Id, string Colour);

/// <summary>Looks of all parts but bodies, read from parts.json.</summary>
public sealed record PartTable
{
    /// <summary>
    /// The arrays are required, so code that creates a table must set them; a kind without looks
    /// needs an empty array.
    /// </summary>
    public required ChassisLook[] Chassis { get; init; }
    public required MotorLook[] Motors { get; init; }
    public required WheelLook[] Wheels { get; init; }
    public required TyreLook[] Tyres { get; init; }
    public required RollerLook[] Rollers { get; init; }
    public required PlateLook[] Plates { get; init; }
    public required PostLook[] Posts { get; init; }
    public required PadLook[] Pads { get; init; }
    public required DamperLook[] Dampers { get; init; }
    public required GearLook[] Gears { get; init; }
    public required DriverLook[] Drivers { get; init; }
    public required LightLook[] Lights { get; init; }
    public required CellLook[] Cells { get; init; }
    public required WingLook[] Wings { get; init; }
    public required EndLook[] Noses { get; init; }
    public required EndLook[] Tails { get; init; }
    public required ExtraLook[] Extras { get; init; }
    public required AccessoryLook[] Accessories { get; init; }
}
