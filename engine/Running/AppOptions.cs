namespace Tavrin.Engine;

/// <summary>How a run starts.</summary>
public sealed record AppOptions
{
    public string Title { get; init; } = "";

    /// <summary>Size of the window's picture; portrait.</summary>
    public int Width { get; init; } = 540;
    public int Height { get; init; } = 960;

    /// <summary>The window has that size; otherwise it follows the display, keeps the proportions, and stands where it was left.</summary>
    public bool HasGivenSize { get; init; } = true;

    /// <summary>No window: an offscreen picture, a fixed clock, results after a fixed number of frames. The same run gives the same
    /// pictures.</summary>
    public bool IsHeadless { get; init; }

    /// <summary>No pictures at all: for tests of logic.</summary>
    public bool HasNoDrawing { get; init; }

    /// <summary>How edges and textures are smoothed; the default follows the machine.</summary>
    public DrawingQuality Quality { get; init; }

    /// <summary>Pictures go to the graphics card on a thread of their own; the default is yes in a window.</summary>
    public bool? UploadsAside { get; init; }

    /// <summary>No sound device is opened; sounds still run and end.</summary>
    public bool IsMuted { get; init; }

    /// <summary>Where the system keeps a player's files. In a new home there is no such folder yet: who writes into it makes it.</summary>
    public static string PlayerFolder =>
        Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
            "Tavrin"
        );

    /// <summary>The player's files. A run without a window leaves them alone unless it names them.</summary>
    public string DataFolder
    {
        get => field ?? (IsHeadless ? TemporaryFolder : PlayerFolder);
        init;
    }
    public string TemporaryFolder { get; init; } = Path.Combine(Path.GetTempPath(), "tavrin");
    public int Seed { get; init; } = 1;

    /// <summary>The address that opened the game, such as an invitation.</summary>
    public string Link { get; init; } = "";

    /// <summary>Another source of time; the default follows <see cref="IsHeadless"/>.</summary>
    public TimeSource? Clock { get; init; }
}

/// <summary>Software: edges filtered, textures plain. Card: four samples a pixel, fine textures.</summary>
public enum DrawingQuality
{
    Auto,
    Software,
    Card,
}
