namespace Tavrin.Content.Models;

/// <summary>A body's pieces, each as it hangs on its own node. Millimetres, in the machine's place.</summary>
public sealed record Body(BodyDesign Design, Soup Shell, Soup Trim, Soup Wing, Soup Cowl, Soup[] Panels, Soup[] Inserts, float DriverHeight, System.Numerics.Vector3 Lamp)
{
    public static Body Make(BodyTable table, BodyDesign design, Detail detail)
    {
        var shell = new BodyShell(table, design, detail);
        var extras = new BodyExtras(design, shell, detail).Build();
        var trim = new Soup().Add(extras.Fixed).Add(BodyParts.Tail(design, shell, detail));
        var cowl = new Soup().Add(BodyParts.Canopy(design, shell, detail)).Add(extras.Cab);
        return new Body(design, shell.Shell, trim, extras.Wing, cowl, shell.Panels, shell.Inserts, shell.TopAt(0), BodyParts.LampPlace(design, shell));
    }

    /// <summary>All pieces of a whole body in one.</summary>
    public Soup All()
    {
        var soup = new Soup().Add(Shell).Add(Trim).Add(Wing).Add(Cowl);
        foreach (var panel in Panels) soup.Add(panel);
        return soup;
    }
}
