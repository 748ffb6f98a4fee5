/*
 * Lays one flat textured quad per lane just above the floor of a piece. Add reads the piece's
 * Print to choose a number or a name, and Lay builds the quad. Other Print values add nothing.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Numbers and names on the floor of the lanes, long drawn as on a road: one reads them from low behind.</summary>
internal static class FloorPrints
{
    private const float Above = .0004f;

    public static void Add(Soup soup, TrackPiece piece, float pitch)
    {
        for (int lane = 0; lane < piece.Lanes; lane++)
        {
            // Centred on zero: three lanes at a pitch of .115 lie at -.115, 0 and .115.
            float x = (lane - (piece.Lanes - 1) / 2f) * pitch;
            if (piece.Print == "numbers")
                Lay(soup, new Vector2(x, .58f), new Vector2(.066f, .13f), FloorPattern.Number(lane + 1));
            else if (piece.Print == "names")
                Lay(soup, new Vector2(x, .18f), new Vector2(.092f, .11f), FloorPattern.Name(lane % 2));
        }
    }

    private static void Lay(Soup soup, Vector2 middle, Vector2 size, (Vector2 From, Vector2 To) picture)
    {
        // Picture height runs with z, so a print stands upright to someone looking forward along
        // the lane.
        Corner At(float x, float z) =>
            new(
                new Vector3(middle.X + (x - .5f) * size.X, Above, middle.Y + (z - .5f) * size.Y),
                picture.From + (picture.To - picture.From) * new Vector2(x, z),
                1
            );
        soup.Quad(At(0, 0), At(0, 1), At(1, 1), At(1, 0), new Paint(0, Finish.Floor, Mark.Floor));
    }
}
