/*
 * Makes smooth, repeatable noise on a lattice of whole numbers. Each Noise overload finds the cell
 * of the point, hashes the cell's corners through PERMUTATION, lets Grad give each corner's slope
 * at the point, and blends these with Fade as the weight. The Fbm overloads hand their Noise to
 * Sum, which adds it up at rising frequencies. Nothing is written after loading, so equal input
 * gives equal output on any thread. The noise is 0 at whole coordinates and repeats every 256
 * units along each axis.
 */
using System.Numerics;

namespace Tavrin.Client.Core;

/// <summary>Ken Perlin's improved noise, and sums of it at doubling frequencies.</summary>
public static class PerlinNoise
{
    /// <summary>
    /// Holds 257 entries: the last repeats the first, 151, so index 256 reads the same as index 0.
    /// That lets callers use cell + 1 or hash + 1 without masking, and the pattern joins up where
    /// it repeats.
    /// </summary>
    private static readonly byte[] PERMUTATION =
    [
        151,
        160,
        137,
        91,
        90,
        15,
        131,
        13,
        201,
        95,
        96,
        53,
        194,
        233,
        7,
        225,
        140,
        36,
        103,
        30,
        69,
        142,
        8,
        99,
        37,
        240,
        21,
        10,
        23,
        190,
        6,
        148,
        247,
        120,
        234,
        75,
        0,
        26,
        197,
        62,
        94,
        252,
        219,
        203,
        117,
        35,
        11,
        32,
        57,
        177,
        33,
        88,
        237,
        149,
        56,
        87,
        174,
        20,
        125,
        136,
        171,
        168,
        68,
        175,
        74,
        165,
        71,
        134,
        139,
        48,
        27,
        166,
        77,
        146,
        158,
        231,
        83,
        111,
        229,
        122,
        60,
        211,
        133,
        230,
        220,
        105,
        92,
        41,
        55,
        46,
        245,
        40,
        244,
        102,
        143,
        54,
        65,
        25,
        63,
        161,
        1,
        216,
        80,
        73,
        209,
        76,
        132,
        187,
        208,
        89,
        18,
        169,
        200,
        196,
        135,
        130,
        116,
        188,
        159,
        86,
        164,
        100,
        109,
        198,
        173,
        186,
        3,
        64,
        52,
        217,
        226,
        250,
        124,
        123,
        5,
        202,
        38,
        147,
        118,
        126,
        255,
        82,
        85,
        212,
        207,
        206,
        59,
        227,
        47,
        16,
        58,
        17,
        182,
        189,
        28,
        42,
        223,
        183,
        170,
        213,
        119,
        248,
        152,
        2,
        44,
        154,
        163,
        70,
        221,
        153,
        101,
        155,
        167,
        43,
        172,
        9,
        129,
        22,
        39,
        253,
        19,
        98,
        108,
        110,
        79,
        113,
        224,
        232,
        178,
        185,
        112,
        104,
        218,
        246,
        97,
        228,
        251,
        34,
        242,
        193,
        238,
        210,
        144,
        12,
        191,
        179,
        162,
        241,
        81,
        51,
        145,
        235,
        249,
        14,
        239,
        107,
        49,
        192,
        214,
        31,
        181,
        199,
        106,
        157,
        184,
        84,
        204,
        176,
        115,
        121,
        50,
        45,
        127,
        4,
        150,
        254,
        138,
        236,
        205,
        93,
        222,
        114,
        67,
        29,
        24,
        72,
        243,
        141,
        128,
        195,
        78,
        66,
        215,
        61,
        156,
        180,
        151,
    ];

    public static float Noise(float x)
    {
        int cell = Cell(x);
        x -= MathF.Floor(x);
        // Doubled because the blend alone reaches only 0.5: halfway between an even left hash and
        // an odd right one, both sides give 0.5, and the result is 1.
        return 2 * float.Lerp(Grad(x, PERMUTATION[cell]), Grad(x - 1, PERMUTATION[cell + 1]), Fade(x));
    }

    public static float Noise(float x, float y)
    {
        int cell_x = Cell(x),
            cell_y = Cell(y);
        x -= MathF.Floor(x);
        y -= MathF.Floor(y);
        // a and b stand for the left and right edge of the cell. Adding 1 to either gives the
        // corner at the next y, which equals hashing cell_y + 1.
        int a = Hash(cell_x, cell_y),
            b = Hash(cell_x + 1, cell_y);
        float u = Fade(x);
        return float.Lerp(
            float.Lerp(Grad(x, y, PERMUTATION[a]), Grad(x - 1, y, PERMUTATION[b]), u),
            float.Lerp(Grad(x, y - 1, PERMUTATION[a + 1]), Grad(x - 1, y - 1, PERMUTATION[b + 1]), u),
            Fade(y)
        );
    }

    public static float Noise(float x, float y, float z)
    {
        int cell_x = Cell(x),
            cell_y = Cell(y),
            cell_z = Cell(z);
        x -= MathF.Floor(x);
        y -= MathF.Floor(y);
        z -= MathF.Floor(z);
        int a = Hash(cell_x, cell_y),
            b = Hash(cell_x + 1, cell_y);
        // Chains the third axis onto the hashes of the four x-y corners; the second letter tells y
        // from y + 1. The step to the next z is again + 1, made in Layer.
        int aa = Hash(a, cell_z),
            ab = Hash(a + 1, cell_z),
            ba = Hash(b, cell_z),
            bb = Hash(b + 1, cell_z);
        float u = Fade(x),
            v = Fade(y);
        return float.Lerp(Layer(0), Layer(1), Fade(z));

        // Blends the four corners of the cell's face at z (up = 0) or z + 1 (up = 1). z - up is
        // the offset from that face and must go with the same up in the index.
        float Layer(int up) =>
            float.Lerp(
                float.Lerp(Grad(x, y, z - up, PERMUTATION[aa + up]), Grad(x - 1, y, z - up, PERMUTATION[ba + up]), u),
                float.Lerp(Grad(x, y - 1, z - up, PERMUTATION[ab + up]), Grad(x - 1, y - 1, z - up, PERMUTATION[bb + up]), u),
                v
            );
    }

    public static float Fbm(float x, int octaves) => Sum(octaves, new Vector3(x, 0, 0), static at => Noise(at.X));

    public static float Fbm(float x, float y, int octaves) => Sum(octaves, new Vector3(x, y, 0), static at => Noise(at.X, at.Y));

    public static float Fbm(float x, float y, float z, int octaves) =>
        Sum(octaves, new Vector3(x, y, z), static at => Noise(at.X, at.Y, at.Z));

    /// <summary>
    /// Weights are 1/2, 1/4, 1/8 and so on while the frequency doubles, so three octaves weigh
    /// 0.875 together and the sum never outgrows the range of a single noise. With 0 or fewer
    /// octaves the result is 0.
    /// </summary>
    private static float Sum(int octaves, Vector3 at, Func<Vector3, float> noise)
    {
        float sum = 0,
            scale = 1;
        for (int i = 0; i < octaves; i++, scale *= 2)
            sum += noise(at * scale) / (2 * scale);
        return sum;
    }

    /// <summary>
    /// Floor and not a bare cast, which would round -0.5 to 0 and put two cells on one. Here it
    /// gives -1, and the mask makes that 255, so the pattern runs on below zero.
    /// </summary>
    private static int Cell(float x) => (int)MathF.Floor(x) & 255;

    /// <summary>
    /// The addition binds tighter than the mask: 200 + 100 = 300 becomes 44. The result stays in 0
    /// to 255, so + 1 is still a valid index.
    /// </summary>
    private static int Hash(int cell, int next) => PERMUTATION[cell] + next & 255;

    /// <summary>
    /// Goes from 0 to 1 through 0.5 at the middle, with slope and curvature 0 at both ends, so
    /// neighbouring cells meet without a visible crease.
    /// </summary>
    private static float Fade(float t) => t * t * t * (t * (6 * t - 15) + 10);

    private static float Grad(float x, int hash) => (hash & 1) != 0 ? -x : x;

    /// <summary>
    /// The two low bits pick one of the four diagonals as the corner's slope.
    /// </summary>
    private static float Grad(float x, float y, int hash) => ((hash & 1) != 0 ? -x : x) + ((hash & 2) != 0 ? -y : y);

    private static float Grad(float x, float y, float z, int hash)
    {
        // Sixteen values share twelve directions, each along two axes: 0 to 3 use x and y, 4 to 7
        // x and z, 8 to 11 y and z. 12 to 15 repeat four of them; 12 gives y + x, as 0 does.
        int h = hash & 15;
        float first = h < 8 ? x : y;
        float second =
            h < 4 ? y
            : h is 12 or 14 ? x
            : z;
        return ((h & 1) != 0 ? -first : first) + ((h & 2) != 0 ? -second : second);
    }
}
