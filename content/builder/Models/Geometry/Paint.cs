namespace Tavrin.Content.Models;

/// <summary>How a surface answers light. The number is what the colour's alpha names in every model.</summary>
public enum Finish : byte
{
    Plain,
    Floor,
    Wall,
    WallTop,
    Skirt,
    Tyre,
    Rubber,
    Chassis,
    Rim,
    Roller,
    Steel,
    Plate,
    Brass,
    Motor,
    Gear,
    Battery,

    /// <summary>Second body paint: its alpha byte is 128, the marker of a recoloured insert's second colour.</summary>
    Second,
    Canopy,
    Black,
    FrontLamp,
    TailLamp,
    Foam,
    Matt,
    Pearl,
    Metallic,
    Clear,
    Glow,
    Wood,
    Paper,
    Leaf,
    Glass,

    /// <summary>Main body paint: its alpha byte is 255, the marker of a recoloured insert's first colour.</summary>
    Main,
}

/// <summary>Who decides a surface's colour.</summary>
public enum Mark : byte
{
    /// <summary>The vertex colour, always.</summary>
    Own,

    /// <summary>The colour given to a body; a sticker lies over it.</summary>
    Main,

    /// <summary>The vertex colour with the sticker over it.</summary>
    Second,

    /// <summary>The scenery's colours: walls and skirts, clips and signs, lane floor with its pattern.</summary>
    Base,
    Accent,
    Floor,

    /// <summary>The vertex colour with the track's pattern picture over it.</summary>
    Sign,

    /// <summary>The colour of walls with the pattern picture over it.</summary>
    Under,
}

/// <summary>Gloss, reflection, metal and translucency of a finish; a negative reflection glows with that brightness.</summary>
public readonly record struct Surface(float Gloss, float Reflect, float Metal, float Translucent)
{
    private static readonly Surface[] Table = MakeTable();

    public static Surface Of(Finish finish) => Table[(int)finish];

    /// <summary>The alpha byte that names a finish in a vertex colour.</summary>
    public static byte Alpha(Finish finish) => finish == Finish.Main ? (byte)255 : (byte)((int)finish * 8);

    private static Surface[] MakeTable()
    {
        var table = new Surface[32];
        void Set(Finish finish, float gloss, float reflect, float metal = 0, float translucent = 0) =>
            table[(int)finish] = new Surface(gloss, reflect, metal, translucent);
        Set(Finish.Plain, .55f, .6f);
        Set(Finish.Floor, .55f, .55f);
        Set(Finish.Wall, .72f, .80f, metal: 0, .80f);
        Set(Finish.WallTop, .75f, .80f);
        Set(Finish.Skirt, .75f, .90f);
        Set(Finish.Tyre, .30f, .35f);
        Set(Finish.Rubber, .55f, .50f);
        Set(Finish.Chassis, .55f, .70f);
        Set(Finish.Rim, .80f, 1.0f);
        Set(Finish.Roller, .70f, .90f, metal: 0, .50f);
        Set(Finish.Steel, .78f, 1.2f, 1);
        Set(Finish.Plate, .70f, 1.3f);
        Set(Finish.Brass, .75f, 1.2f, 1);
        Set(Finish.Motor, .70f, 1.1f, 1);
        Set(Finish.Gear, .60f, .70f, metal: 0, .30f);
        Set(Finish.Battery, .75f, 1.0f);
        Set(Finish.Second, .82f, 1.0f);
        Set(Finish.Canopy, .97f, 2.2f);
        Set(Finish.Black, .45f, .50f);
        Set(Finish.FrontLamp, 0, -1.6f);
        Set(Finish.TailLamp, 0, -1.5f);
        Set(Finish.Foam, .15f, .15f);
        Set(Finish.Matt, .35f, .30f);
        Set(Finish.Pearl, .90f, 1.6f);
        Set(Finish.Metallic, .80f, 1.3f, .65f);
        Set(Finish.Clear, .95f, 1.9f, metal: 0, .6f);
        Set(Finish.Glow, 0, -1f);
        Set(Finish.Wood, .40f, .35f);
        Set(Finish.Paper, .30f, .25f);
        Set(Finish.Leaf, .45f, .40f, metal: 0, .7f);
        Set(Finish.Glass, .95f, 2.0f);
        Set(Finish.Main, .86f, 1.1f);
        return table;
    }
}

/// <summary>What a triangle is painted with: sRGB colour, finish and who may change the colour.</summary>
public readonly record struct Paint(uint Rgb, Finish Finish, Mark Mark = Mark.Own)
{
    public static readonly Paint Steel = new(0xD8DCE2, Finish.Steel);
    public static readonly Paint Brass = new(0xE0B050, Finish.Brass);
    public static readonly Paint Black = new(0x0C0D10, Finish.Black);
    public static readonly Paint Chassis = new(0x2B2F36, Finish.Chassis);
    public static readonly Paint Tyre = new(0x1C1C1E, Finish.Tyre);
    public static readonly Paint Plate = new(0x24272C, Finish.Plate);
    public static readonly Paint Canopy = new(0x10161E, Finish.Canopy);
    public static readonly Paint FrontLamp = new(0xFFF4D0, Finish.FrontLamp);
    public static readonly Paint TailLamp = new(0xFF2A1A, Finish.TailLamp);

    public byte Red => (byte)(Rgb >> 16);
    public byte Green => (byte)(Rgb >> 8);
    public byte Blue => (byte)Rgb;
}
