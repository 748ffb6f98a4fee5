using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>What a body can carry for its looks alone. Millimetres, round the place where it hangs.</summary>
public static class BodyOptions
{
    /// <summary>Head and shoulders. The ring round the neck is the rim of the hatch that the driver looks out of.</summary>
    public static Soup Driver(DriverLook look, Detail detail)
    {
        int sides = detail == Detail.High ? 18 : 10;
        Paint helmet = new(Convert.ToUInt32(look.Helmet, 16), Finish.Rim),
            suit = new(Convert.ToUInt32(look.Suit, 16), Finish.Matt);
        Soup soup = new Soup().Box(new Vector3(0, 2.2f, -.5f), new Vector3(13, 7, 7.5f), detail == Detail.High ? 1.8f : 0, suit);
        foreach (float x in new[] { -5.4f, 5.4f })
            soup.Rod(new Vector3(x, 3, 0), new Vector3(x * .5f, -.8f, 9), 1.6f, .4f, sides / 2, suit);
        soup.Rod(new Vector3(0, 7.6f, 0), new Vector3(0, 9.6f, 0), 6.6f, detail == Detail.High ? .6f : 0, sides, Paint.Black);
        soup.Ball(new Vector3(0, 10.4f, 0), 5.2f, sides, helmet);
        Soup visor = new Soup().Ball(Vector3.Zero, 1, sides, Paint.Canopy);
        return soup.Add(visor, Matrix4x4.CreateScale(4.3f, 2.1f, 3.6f) * Matrix4x4.CreateTranslation(0, 10.7f, 2.3f));
    }

    /// <summary>A bar across the tail, with a lamp at each end.</summary>
    public static Soup Light(LightLook look, Detail detail)
    {
        (int sides, float chamfer) = detail == Detail.High ? (14, .5f) : (8, 0);
        var lit = new Paint(Convert.ToUInt32(look.Colour, 16), Finish.TailLamp);
        Soup soup = new Soup()
            .Box(new Vector3(0, 0, -1.5f), new Vector3(40, 4.4f, 5), chamfer, Paint.Black)
            .Box(new Vector3(0, .6f, -3), new Vector3(34, 4, 3.6f), chamfer, lit);
        foreach (float x in new[] { -22f, 22f })
            soup.Rod(new Vector3(x, 0, 1), new Vector3(x, 0, -4), 4.2f, chamfer, sides, Paint.Steel)
                .Ball(new Vector3(x, 0, -4), 3.5f, sides, lit);
        return soup;
    }
}
