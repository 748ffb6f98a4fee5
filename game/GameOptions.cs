/*
 * Turns the command line into an unchangeable record that GameRun and WanderRun read. Parse walks
 * the arguments once, and each option yields a copy of the record with its own value changed, so a
 * repeated option takes the last value. Rules that join several options are checked after the
 * walk, which makes their order on the command line irrelevant. Bad input ends in a
 * FormatException whose text is meant to be shown.
 */
using System.Globalization;

namespace Tavrin.Game;

/// <summary>The command line of ./play.</summary>
public sealed record GameOptions
{
    public const string Help = """
        ./play                      start the game with its own local server
          --server <address>        play on a server elsewhere
          tavrin://race?room_no=<n> go to a friend's room, as a link does
          --data <folder>           where the player's files lie
          --seed <n>                chance of a new world, and of a headless run
          --size <w>x<h>            the window's pixels; else it follows the display and stands where it was left
          --debug                   F12 or three fingers open the panel for development
          --muted                   open no sound device
        ./play --check              check all content and screens
        ./play --bench              measure drawing
               --race <words>       measure how a race is built
        ./play --open <name>        show one scene, widget or model by itself;
                                    Scenes/<name> runs a scene with its code, but without a player
               --shot <file.png>    draw it into a picture and end
               --size <w>x<h>       pixels of the picture (540x960)
        ./play --race <words>       watch a race of catalogue machines; without words it lists what there is
        ./play --headless           no window, a fixed clock: the same run gives the same pictures
               --script <file>      what the player does; ends with 1 and a picture when a step fails
               --wander <minutes>   a player who touches whatever he sees; ends with 1 and a picture when the game no longer answers him
               --refuse <percent>   spoil that share of the server's answers to him
               --record <folder>    write what is heard: the mix, each category, and a list of all cues
        """;

    /// <summary>
    /// Empty = GameRun starts a local server, unless it shows a scene or a race by itself.
    /// </summary>
    public string Server { get; init; } = "";
    public string Link { get; init; } = "";
    /// <summary>
    /// Empty = GameRun picks the folder: a temporary one without a window or for measuring, else
    /// the player's own.
    /// </summary>
    public string Data { get; init; } = "";

    /// <summary>0 = each start is another one, as a player wants it; runs that measure or have no window repeat.</summary>
    public int Seed
    {
        // Worked out on reading, not on setting, so --seed, --headless and --bench may come in any
        // order. A stored 0 reads as 1 in a headless run and stays 0 in a windowed one, where
        // GameRun draws a random seed for the app.
        get => field == 0 && (IsHeadless || IsBench) ? 1 : field;
        init;
    }
    public bool IsMuted { get; init; }
    public bool IsDebug { get; init; }
    public bool IsHeadless { get; init; }
    public bool IsBench { get; init; }
    public bool IsCheck { get; init; }
    public bool WantsHelp { get; init; }
    public string Open { get; init; } = "";

    /// <summary>Null = no race.</summary>
    public string? Race { get; init; }
    public string Shot { get; init; } = "";
    public string Script { get; init; } = "";

    /// <summary>Minutes of play; 0 = nobody wanders.</summary>
    public int Wander { get; init; }
    /// <summary>
    /// Percent; Parse clamps it to 0 to 100, and WanderRun spoils nothing at 0.
    /// </summary>
    public int Refuse { get; init; }
    public string Record { get; init; } = "";
    public int Width { get; init; } = 540;
    public int Height { get; init; } = 960;
    /// <summary>
    /// Tells a size that was asked for from the defaults above, even when the numbers are the same.
    /// </summary>
    public bool HasGivenSize { get; init; }

    /// <summary>Throws <see cref="FormatException"/> with a sentence for the player.</summary>
    public static GameOptions Parse(string[] arguments)
    {
        var options = new GameOptions();
        for (int i = 0; i < arguments.Length; i++)
        {
            // Kept in a variable because Value moves i on, and the messages must still name the
            // option.
            string name = arguments[i];
            // Takes the next argument and moves i past it, so the loop doesn't read the value as
            // an option. An option at the very end throws here. It doesn't look at the value
            // itself: --open --muted opens something called "--muted".
            string Value() => ++i < arguments.Length ? arguments[i] : throw new FormatException($"{name} needs a value");
            // --race alone may lack its value, so it looks ahead before calling Value: in "--race
            // --shot a.png" Race becomes "" and --shot is read in the next round. --shot, --script
            // and --wander also make the run headless. Paths are made full here, so a later change
            // of the working folder doesn't move them.
            options = name switch
            {
                "--help" or "-h" => options with { WantsHelp = true },
                "--server" => options with { Server = Address(Value().TrimEnd('/')) },
                "--data" => options with { Data = Path.GetFullPath(Value()) },
                "--seed" => options with { Seed = Number(name, Value()) },
                "--debug" => options with { IsDebug = true },
                "--muted" => options with { IsMuted = true },
                "--headless" => options with { IsHeadless = true },
                "--check" => options with { IsCheck = true },
                "--bench" => options with { IsBench = true },
                "--open" => options with { Open = Value() },
                "--race" => options with
                {
                    Race = i + 1 < arguments.Length && !arguments[i + 1].StartsWith("--", StringComparison.Ordinal) ? Value() : "",
                },
                "--shot" => options with { Shot = Path.GetFullPath(Value()), IsHeadless = true },
                "--script" => options with { Script = Path.GetFullPath(Value()), IsHeadless = true },
                "--wander" => options with { Wander = Number(name, Value()), IsHeadless = true },
                "--refuse" => options with { Refuse = Math.Clamp(Number(name, Value()), 0, 100) },
                "--record" => options with { Record = Path.GetFullPath(Value()) },
                "--size" => Sized(options, Value()),
                _ when IsLink(name) => options with { Link = name },
                _ => throw new FormatException($"unknown option {name}; --help lists them"),
            };
        }
        // Race is compared with null, not with its length, since "" means that --race was given
        // without words.
        if (options.Shot.Length > 0 && options.Open.Length == 0 && options.Race is null)
            throw new FormatException("--shot needs --open <name> or --race <words>");
        // The sum of the lengths is 0 just when both are empty, so either option is enough.
        if (options.IsHeadless && options.Open.Length > 0 && options.Shot.Length + options.Script.Length == 0)
            throw new FormatException("--open without a window needs --shot or --script");
        // --shot, --script and --wander satisfy this too, as they have set IsHeadless.
        if (options.Record.Length > 0 && !options.IsHeadless)
            throw new FormatException("--record needs --headless");
        if (
            options.Server.Length > 0
            && (!Uri.TryCreate(options.Server, UriKind.Absolute, out Uri? uri) || uri.Scheme is not ("http" or "https"))
        )
            throw new FormatException($"'{options.Server}' is no address such as http://192.168.1.5:5080");
        return options;
    }

    /// <summary>
    /// Also asked by GameRun for what a second start hands over, so both places agree on what
    /// counts as a link. Upper and lower case are the same, and nothing after the colon is looked
    /// at.
    /// </summary>
    public static bool IsLink(string text) => text.StartsWith("tavrin:", StringComparison.OrdinalIgnoreCase);

    /// <summary>As the server names it: a host and a port are enough.</summary>
    private static string Address(string text) => text.Contains("://") ? text : $"http://{text}";

    /// <summary>
    /// Reads the same in every language of the system. A sign and spaces around the digits are
    /// accepted; fractions, thousands separators and numbers beyond an int throw.
    /// </summary>
    private static int Number(string name, string text) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int n)
            ? n
            : throw new FormatException($"{name} needs a number, not '{text}'");

    private static GameOptions Sized(GameOptions options, string text)
    {
        // "1080x1920" gives two parts; "1080" gives one and "1x2x3" three, and both are refused.
        // The x must be a small one, and an empty side as in "1080x" fails in Number.
        string[] parts = text.Split('x');
        if (parts.Length != 2)
            throw new FormatException($"--size is such as 1080x1920, not '{text}'");
        return options with { HasGivenSize = true, Width = Number("--size", parts[0]), Height = Number("--size", parts[1]) };
    }
}
