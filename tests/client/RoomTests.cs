/*
 * Reads the client's source files as text and fails if one of them names a type that is declared
 * at a higher level. Comments and strings are removed first, then the top-level types are
 * collected with their levels, and then the names in each file are looked up among them. It works
 * by patterns and not by a compiler, so the patterns and IsOwnWord decide what counts as a use.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Tavrin.Tests.Client;

/// <summary>
/// The client's rooms know each other one way: a room uses itself and what lies below it. What a lower room wants of a higher one, it
/// asks of an interface that the higher one fills in.
/// </summary>
public sealed partial class RoomTests
{
    /// <summary>
    /// The position is the height, from the bottom up. Rooms in the same row share a level and may
    /// use each other.
    /// </summary>
    private static readonly string[][] s_levels =
    [
        ["core"],
        ["network", "gamedata"],
        ["shell"],
        ["ui"],
        ["race"],
        ["menu"],
    ];

    [GeneratedRegex(@"//[^\n]*|""(\\.|[^""\\\n])*""")]
    private static partial Regex CommentOrText();

    /// <summary>
    /// Matches only at the very start of a line, which leaves out nested types because they are
    /// indented.
    /// </summary>
    [GeneratedRegex(
        @"^(?:public|internal)(?: (?:static|sealed|abstract|partial|readonly|ref|record|class|struct|interface|enum))+ (\w+)",
        RegexOptions.Multiline
    )]
    private static partial Regex Declared();

    /// <summary>
    /// A name after a dot is a member and is skipped: Foo.Bar yields Foo alone. Names of a single
    /// letter, such as type parameters, don't match either.
    /// </summary>
    [GeneratedRegex(@"(?<![\w.])[A-Z]\w+\b(?=[.(<>?]| \w)")]
    private static partial Regex Named();

    [GeneratedRegex(@"\benum \w+\s*\{[^}]*\}")]
    private static partial Regex Enumeration();

    /// <summary>
    /// The compiler fills in the path of this source file, so the test needs the sources to be
    /// where they were built.
    /// </summary>
    private static string Client([CallerFilePath] string here = "") =>
        Path.GetFullPath(Path.Combine(Path.GetDirectoryName(here)!, "../../client"));

    [Fact]
    public void A_lower_room_knows_no_higher_one()
    {
        (string file, int level, string text)[] sources =
        [
            .. s_levels.SelectMany(
                (rooms, level) =>
                    rooms.SelectMany(room =>
                        Directory
                            .GetFiles(Path.Combine(Client(), room), "*.cs", SearchOption.AllDirectories)
                            .Select(file =>
                                (
                                    Path.GetRelativePath(Client(), file).Replace('\\', '/'),
                                    level,
                                    CommentOrText().Replace(File.ReadAllText(file), "")
                                )
                            )
                    )
            ),
        ];
        var lowest = new Dictionary<string, int>();
        foreach ((_, int level, string text) in sources)
        foreach (Match type in Declared().Matches(text))
            lowest.TryAdd(type.Groups[1].Value, level);
        foreach (string file in Directory.GetFiles(Path.Combine(Client(), "../protocol"), "*.cs", SearchOption.AllDirectories))
        // the wire's words are everybody's
        foreach (Match type in Declared().Matches(File.ReadAllText(file)))
            lowest.Remove(type.Groups[1].Value);
        // Guards against an empty success: with a wrong folder or a broken pattern there would be
        // no types and hence no strays.
        Assert.True(lowest.Count > 1000);

        IEnumerable<string> strays =
            from source in sources
            from name in Named().Matches(Enumeration().Replace(source.text, "")).Select(found => found.Value).Distinct()
            where lowest.TryGetValue(name, out int level) && level > source.level && !IsOwnWord(source.text, name)
            select $"{source.file} uses {name}";
        Assert.Empty(strays);
    }

    /// <summary>A member, an alias or a nested type of the same name.</summary>
    private static bool IsOwnWord(string text, string name) =>
        Regex.IsMatch(
            text,
            $@"\b(class|record|struct|enum|using) {name}\b|\b(public|private|protected|internal)\b[^\n=(]* {name}\b *(=|;|\{{|\()"
        );
}
