using Tavrin.Engine;

namespace Tavrin.Game.Checking;

/// <summary>What only shows when scenes meet the game's classes, and when they are laid out. The builder checks the rest.</summary>
public static class ContentCheck
{
    private const string StatePrefix = "CM_";

    public static int Run()
    {
        using var app = new App(new AppOptions { IsHeadless = true, HasNoDrawing = true, IsMuted = true, Width = 1080, Height = 1920 });
        App.AddComponentAssembly(typeof(Client.ClientStart).Assembly);
        ContentFolder.Mount(app);
        SceneCheck.IsOn = true;
        (IReadOnlyCollection<(string, string)> problems, IReadOnlyCollection<(string, string)> notes) = SceneCheck.Run();
        IEnumerable<(string, string)> states = SceneCheck.SpokenByCode()
            .Where(name => name.StartsWith(StatePrefix, StringComparison.Ordinal) && !SceneCheck.States.Contains(name))
            .Order(StringComparer.Ordinal).Select(name => (name, "no scene or widget has a state of this name, which stands in the code"));
        foreach ((string place, string message) in notes.Concat(states)) Console.WriteLine($"{place}: note: {message}");
        (string, string)[] all = [.. problems, .. new PictureCheck(app).Run()];
        foreach ((string place, string message) in all) Console.WriteLine($"{place}: {message}");
        Console.WriteLine($"problems: {all.Length}");
        return all.Length > 0 ? 1 : 0;
    }
}
