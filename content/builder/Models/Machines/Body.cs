using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>A body's pieces, each as it hangs on its own node. Millimetres, in the machine's place.</summary>
public sealed record Body(
    BodyDesign Design,
    Soup Shell,
    Soup Trim,
    Soup Wing,
    Soup Cowl,
    Soup[] Panels,
    Soup[] Inserts,
    Vector3 Seat,
    Vector3 Lamp,
    Vector3 WingPlace
)
{
    public static Body Make(BodyTable table, BodyDesign design, Detail detail)
    {
        var shell = new BodyShell(table, design, detail);
        BodyExtras extras = new BodyExtras(design, shell, detail).Build();
        Soup trim = new Soup().Add(extras.Fixed).Add(BodyParts.Tail(design, shell, detail)).Add(BodyParts.Cockpit(design, shell, detail));
        Soup cowl = new Soup().Add(BodyParts.Canopy(design, shell, detail)).Add(extras.Cab);
        return new Body(
            design,
            shell.Shell,
            trim,
            extras.Wing,
            cowl,
            shell.Panels,
            shell.Inserts,
            extras.Seat ?? SeatOf(design, shell),
            BodyParts.LampPlace(design, shell),
            extras.WingPlace
        );
    }

    /// <summary>Under the highest point of the canopy, so deep that the driver looks out of its hatch.</summary>
    private static Vector3 SeatOf(BodyDesign design, BodyShell shell)
    {
        if (design.Canopy is not { } c)
            return new Vector3(0, shell.TopAt(0), 0);
        float z = c[0] + (c[1] - c[0]) * c[4];
        return new Vector3(c.Length > 5 ? c[5] : 0, (c.Length > 6 ? c[6] : shell.TopAt(z)) + c[3] - 11, z);
    }

    /// <summary>All pieces of a whole body in one.</summary>
    public Soup All()
    {
        Soup soup = new Soup().Add(Shell).Add(Trim).Add(Wing).Add(Cowl);
        foreach (Soup panel in Panels)
            soup.Add(panel);
        return soup;
    }
}
