/*
 * Turns sprites and drawn shapes into triangles that are appended to a caller's vertex list.
 * AddSprite works out the part of the texture and then picks one way to lay it: tiles, slices,
 * mirrored copies, ends or a single quad, all of which end in AddQuad. AddRound builds an outline
 * point by point and adds soft bands along it, filled or as a line. RoundOff joins the two: it
 * must run right after a picture was added, takes its single quad away and puts a round shape with
 * the same texture part in its place.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Triangles of quads, 9 slices, tiles and round shapes.</summary>
internal static class ShapePainter
{
    public static void AddQuad(List<UiVertex> to, Vector2 low, Vector2 high, Vector2 uvLow, Vector2 uvHigh, Color top, Color bottom)
    {
        var a = new UiVertex(low, bottom, uvLow);
        var b = new UiVertex(new Vector2(low.X, high.Y), top, new Vector2(uvLow.X, uvHigh.Y));
        var c = new UiVertex(high, top, uvHigh);
        var d = new UiVertex(new Vector2(high.X, low.Y), bottom, new Vector2(uvHigh.X, uvLow.Y));
        // RoundOff reads the low corner from the first vertex and the high one from the third, so
        // this order must stay.
        to.Add(a);
        to.Add(b);
        to.Add(c);
        to.Add(c);
        to.Add(d);
        to.Add(a);
    }

    /// <summary>Where <see cref="ImageFit.CoverLow"/> looks: share of what is cut off that is cut off below.</summary>
    private const float Low = 0.25f;

    /// <summary>The middle part of a picture that has the proportions of a place, or a lower one.</summary>
    public static Rect Cover(Rect part, Vector2 picture, Vector2 place, bool isLow = false)
    {
        if (picture.X <= 0 || picture.Y <= 0 || place.X <= 0 || place.Y <= 0)
            return part;
        float wide = picture.X / picture.Y,
            wanted = place.X / place.Y;
        // Only the axis on which the picture is too long is cut. A 200 x 100 picture on a square
        // place keeps share (0.5, 1), and a quarter of it goes at each side.
        Vector2 share = wide > wanted ? new Vector2(wanted / wide, 1) : new Vector2(1, wide / wanted);
        Vector2 first = part.Min + part.Size * (Vector2.One - share) * new Vector2(0.5f, isLow ? Low : 0.5f);
        return Rect.FromMinMax(first, first + part.Size * share);
    }

    public static void AddSprite(
        List<UiVertex> to,
        Sprite sprite,
        Rect place,
        Color top,
        Color bottom,
        bool isTiled,
        bool isFlipped,
        ImageFit fit
    )
    {
        // Texture, border and size are all read from the sprite that comes back here, so they
        // belong together.
        sprite = sprite.ForSize(Math.Min(place.Width, place.Height));
        if (sprite.Texture is not { } texture || place.Width <= 0 || place.Height <= 0)
            return;
        Vector2 page = new(texture.Width, texture.Height);
        var uv = Rect.FromMinMax(sprite.Place.Min / page, sprite.Place.Max / page);
        // With a negative height, a quad that goes from uv.Y to uv.YMax runs through the picture
        // the other way.
        if (isFlipped)
            uv = new Rect(uv.X, uv.YMax, uv.Width, -uv.Height);
        if (isTiled)
        {
            AddTiles(to, place, sprite.Size, uv, top, bottom);
            return;
        }
        // Tiling comes before the border and the border before the fit, so fit counts only for a
        // plain sprite without a border.
        if (sprite.Border != Vector4.Zero)
        {
            AddSlices(to, sprite, place, uv, page, top, bottom);
            return;
        }
        Vector2 size = sprite.Size;
        if (fit == ImageFit.Contain && size.X > 0 && size.Y > 0)
        {
            // The smaller of the two scales lets both sides fit: 100 x 50 in 200 x 200 becomes 200
            // x 100 in the middle.
            float scale = Math.Min(place.Width / size.X, place.Height / size.Y);
            place = Rect.FromMinMax(place.Center - size * scale / 2, place.Center + size * scale / 2);
        }
        else if (fit == ImageFit.Mirror)
        {
            float width = size.X * place.Height / Math.Max(1, size.Y);
            // Copies are needed only where the picture at full height is narrower than the place;
            // otherwise it is cut to the middle as for Cover.
            if (width < place.Width)
            {
                AddMirrored(to, place, width, uv, top, bottom);
                return;
            }
            uv = Cover(uv, size, place.Size);
        }
        else if (fit is ImageFit.Cover or ImageFit.CoverLow)
            uv = Cover(uv, size, place.Size, fit == ImageFit.CoverLow);
        else if (fit == ImageFit.Ends)
        {
            AddEnds(to, place, size.X * place.Height / Math.Max(1, size.Y), uv, top, bottom);
            return;
        }
        AddQuad(to, place.Min, place.Max, uv.Min, uv.Max, top, bottom);
    }

    /// <param name="width">What the picture would have at this height.</param>
    private static void AddEnds(List<UiVertex> to, Rect place, float width, Rect uv, Color top, Color bottom)
    {
        const float LEFT = 0.25f,
            RIGHT = 0.35f;
        // For width 100 on a place 300 wide, the ends take 25 and 35 and the middle stretches over
        // 240. On a place 30 wide the scale drops to 50, the ends shrink to 12.5 and 17.5, and
        // nothing is left between them.
        float scale = Math.Min(width, place.Width / (LEFT + RIGHT));
        Span<float> x = [place.X, place.X + LEFT * scale, place.XMax - RIGHT * scale, place.XMax],
            u = [uv.X, uv.X + LEFT * uv.Width, uv.XMax - RIGHT * uv.Width, uv.XMax];
        for (int i = 0; i < 3; i++)
            AddQuad(
                to,
                new Vector2(x[i], place.Y),
                new Vector2(x[i + 1], place.YMax),
                new Vector2(u[i], uv.Y),
                new Vector2(u[i + 1], uv.YMax),
                top,
                bottom
            );
    }

    /// <summary>The picture in the middle goes on at both sides, turned round each time.</summary>
    private static void AddMirrored(List<UiVertex> to, Rect place, float width, Rect uv, Color top, Color bottom)
    {
        // Copies on each side of the middle one: a place 300 wide and a picture 100 wide give 1,
        // so three in all. More than 8 a side are not made.
        int aside = Math.Min(8, (int)MathF.Ceiling((place.Width / width - 1) / 2));
        for (int i = -aside; i <= aside; i++)
        {
            float left = place.Center.X + (i - 0.5f) * width;
            // The remainder of a negative odd number is -1, so the test is against 0. Turned
            // copies swap their left and right, which makes the same picture edge meet at every
            // seam.
            bool isTurned = i % 2 != 0;
            AddQuad(
                to,
                new Vector2(left, place.Y),
                new Vector2(left + width, place.YMax),
                new Vector2(isTurned ? uv.XMax : uv.X, uv.Y),
                new Vector2(isTurned ? uv.X : uv.XMax, uv.YMax),
                top,
                bottom
            );
        }
    }

    private static void AddTiles(List<UiVertex> to, Rect place, Vector2 size, Rect uv, Color top, Color bottom)
    {
        // Very small tiles on a large place would flood the list; above 20000 tiles nothing is
        // drawn.
        if (size.X <= 0 || size.Y <= 0 || place.Width * place.Height / (size.X * size.Y) > 20000)
            return;
        // Rows start at the top and columns at the left, so cut tiles end up below and at the
        // right. The 0.01 keeps rounding from adding a sliver.
        for (float y = place.YMax; y > place.Y + 0.01f; y -= size.Y)
        for (float x = place.X; x < place.XMax - 0.01f; x += size.X)
        {
            Vector2 high = new(Math.Min(x + size.X, place.XMax), y),
                low = new(x, Math.Max(y - size.Y, place.Y));
            // A cut tile shows only its share of the picture instead of squeezing it: 16 units
            // left of a 64 wide tile use a quarter of the width.
            Vector2 share = (high - low) / size;
            AddQuad(
                to,
                low,
                high,
                new Vector2(uv.X, uv.YMax - uv.Height * share.Y),
                new Vector2(uv.X + uv.Width * share.X, uv.YMax),
                Mix(high.Y),
                Mix(low.Y)
            );
        }

        // The gradient runs over the whole place, not over each tile.
        Color Mix(float y) => top == bottom ? top : Color.Lerp(bottom, top, (y - place.Y) / place.Height);
    }

    /// <summary>Corners keep their size, edges stretch one way, the middle both. Where there is too little room, the corners shrink
    /// together.</summary>
    private static void AddSlices(List<UiVertex> to, Sprite sprite, Rect place, Rect uv, Vector2 page, Color top, Color bottom)
    {
        Vector4 border = sprite.Border,
            room = border * sprite.UnitsPerPixel;
        // One factor for both axes keeps the corners in proportion. Borders of 30 and 30 on a
        // width of 40 give 2/3, so each becomes 20; the 0.001 guards the division where an axis
        // has no border.
        float shrink = Math.Min(
            1,
            Math.Min(place.Width / Math.Max(room.X + room.Z, 0.001f), place.Height / Math.Max(room.Y + room.W, 0.001f))
        );
        room *= shrink;
        Span<float> x = [place.X, place.X + room.X, place.XMax - room.Z, place.XMax],
            y = [place.Y, place.Y + room.Y, place.YMax - room.W, place.YMax];
        // The texture side uses the unshrunk border, so a shrunk corner still shows its whole
        // picture.
        Span<float> u = [uv.X, uv.X + border.X / page.X, uv.XMax - border.Z / page.X, uv.XMax],
            v = [uv.Y, uv.Y + border.Y / page.Y, uv.YMax - border.W / page.Y, uv.YMax];
        for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
        {
            // A side without a border, or a middle with no room left, makes an empty cell.
            if (x[column + 1] - x[column] < 0.001f || y[row + 1] - y[row] < 0.001f)
                continue;
            Color high = top == bottom ? top : Color.Lerp(bottom, top, (y[row + 1] - place.Y) / place.Height),
                low = top == bottom ? top : Color.Lerp(bottom, top, (y[row] - place.Y) / place.Height);
            AddQuad(
                to,
                new Vector2(x[column], y[row]),
                new Vector2(x[column + 1], y[row + 1]),
                new Vector2(u[column], v[row]),
                new Vector2(u[column + 1], v[row + 1]),
                high,
                low
            );
        }
    }

    /// <summary>Gives a picture that was just added as one quad round corners.</summary>
    public static void RoundOff(List<UiVertex> triangles, int start, float radius, float cut, Color top, Color bottom, float pixel)
    {
        // Six vertices mean one quad. Tiles, slices or copies that made more stay as they are, and
        // so does a picture that added nothing.
        if (triangles.Count - start != 6)
            return;
        UiVertex low = triangles[start],
            high = triangles[start + 2];
        triangles.RemoveRange(start, 6);
        AddRound(triangles, Rect.FromMinMax(low.Position, high.Position), radius, 0, 1, 0, top, bottom, pixel, cut);
        for (int i = start; i < triangles.Count; i++)
        {
            // AddRound leaves the texture place at zero, so it is worked out from where each
            // vertex lies in the old quad. The soft edge reaches half a pixel outside; the clamp
            // keeps it from reading beyond the picture's part.
            Vector2 share = (triangles[i].Position - low.Position) / (high.Position - low.Position);
            triangles[i] = triangles[i] with { Uv = low.Uv + Vector2.Clamp(share, Vector2.Zero, Vector2.One) * (high.Uv - low.Uv) };
        }
    }

    /// <summary>A rectangle with round corners, its outline, or a part of the way round it. Edges run out over one pixel.</summary>
    /// <param name="cut">What is cut off the corner at the bottom right, instead of its rounding.</param>
    public static void AddRound(
        List<UiVertex> to,
        Rect place,
        float radius,
        float line,
        float sweep,
        float turn,
        Color top,
        Color bottom,
        float pixel,
        float cut = 0
    )
    {
        if (place.Width <= 0 || place.Height <= 0 || sweep <= 0)
            return;
        // Half the shorter side is the most that fits: radius 50 on 100 x 20 becomes 10, and the
        // ends are half circles.
        radius = Math.Min(radius, Math.Min(place.Width, place.Height) / 2);
        if (radius <= 0 && line <= 0 && sweep >= 1)
        {
            AddQuad(to, place.Min, place.Max, Vector2.Zero, Vector2.Zero, top, bottom);
            return;
        }

        // About one step for each 2.5 pixels of radius: radius 20 at pixel 1 gives 8 steps and 36
        // points. The upper limit also bounds the stack space, at 100 points.
        int steps = Math.Clamp((int)MathF.Ceiling(radius / pixel / 2.5f), 3, 24),
            count = (steps + 1) * 4;
        Span<Vector2> outline = stackalloc Vector2[count],
            away = stackalloc Vector2[count];
        for (int corner = 0; corner < 4; corner++) // from the top right one, clockwise
        for (int s = 0; s <= steps; s++)
        {
            float angle = MathF.PI / 2 * (corner + (float)s / steps);
            // Angle 0 points up and grows clockwise, the same way InSweep measures.
            Vector2 direction = new(MathF.Sin(angle), MathF.Cos(angle));
            Vector2 middle = new(
                corner < 2 ? place.XMax - radius : place.X + radius,
                corner is 0 or 3 ? place.YMax - radius : place.Y + radius
            );
            bool isCut = cut > 0 && corner == 1;
            // The cut corner gets as many points as a round one, on a straight line from the right
            // side to the lower side, so the index formula holds for all four.
            outline[corner * (steps + 1) + s] = isCut
                ? new Vector2(place.XMax - cut * s / steps, place.Y + cut * (steps - s) / steps)
                : middle + direction * radius;
            away[corner * (steps + 1) + s] = isCut ? Vector2.Normalize(new Vector2(1, -1)) : direction;
        }
        float half = pixel / 2;
        float inner = line > 0 ? line : 0;
        bool isWhole = sweep >= 1;
        Vector2 center = place.Center;
        float from = turn / 360;
        for (int i = 0; i < count; i++)
        {
            // The last point of a corner joins the first of the next, which makes the straight
            // sides; the very last closes the ring.
            int next = i + 1 == count ? 0 : i + 1;
            if (!isWhole && !InSweep(outline[i], outline[next]))
                continue;
            Vector2 a = outline[i],
                b = outline[next],
                da = away[i],
                db = away[next];
            // Alpha rises from 0 half a pixel outside the outline to 1 half a pixel inside.
            Band(a + da * half, b + db * half, a - da * half, b - db * half, outside: 0, 1);
            if (inner > 0)
            {
                // A line of 4 at pixel 1 is solid from 0.5 to 3.5 inside the outline and fades out
                // by 4.5.
                Band(a - da * half, b - db * half, a - da * (inner - half), b - db * (inner - half), 1, 1);
                Band(a - da * (inner - half), b - db * (inner - half), a - da * (inner + half), b - db * (inner + half), 1, inside: 0);
            }
            else
            {
                // A filled shape is a fan round the middle, which for a part of the way round
                // gives a slice of pie.
                Corner(center, 1);
                Corner(a - da * half, 1);
                Corner(b - db * half, 1);
            }
        }

        bool InSweep(Vector2 a, Vector2 b)
        {
            // The middle of a segment decides for all of it, so a sweep ends at an outline point
            // and a straight side is drawn whole or not at all.
            Vector2 d = (a + b) / 2 - center;
            float share = MathF.Atan2(d.X, d.Y) / (2 * MathF.PI) - from;
            // Taking the floor away wraps the share into one turn: with turn 90, a segment at -45
            // degrees has -0.375, which becomes 0.625 and stays only for a sweep of at least that.
            return share - MathF.Floor(share) <= sweep;
        }

        void Band(Vector2 a, Vector2 b, Vector2 c, Vector2 d, float outside, float inside)
        {
            // c lies inward of a and d inward of b, so the two triangles share the diagonal from a
            // to d.
            Corner(a, outside);
            Corner(b, outside);
            Corner(d, inside);
            Corner(d, inside);
            Corner(c, inside);
            Corner(a, outside);
        }

        void Corner(Vector2 p, float alpha)
        {
            Color color = top == bottom ? top : Color.Lerp(bottom, top, (p.Y - place.Y) / place.Height);
            to.Add(new UiVertex(p, color with { A = color.A * alpha }, Vector2.Zero));
        }
    }
}
