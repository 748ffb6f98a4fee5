namespace Tavrin.Server.Races;

/// <summary>Names and plates of those who only exist in rankings. Whoever looks can see that no player is behind them.</summary>
public static class MadeUpRacers
{
    private const long FirstProfile = 9_000_000_001;

    private static readonly string[] s_first = [.. Names().Select(name => name[0]).Distinct()];
    private static readonly string[] s_last = [.. Names().Where(name => name.Length == 2).Select(name => name[1]).Distinct()];

    /// <param name="taken">Names that others have.</param>
    public static string Name(ulong seed, HashSet<string> taken)
    {
        Chance chance = new(seed, "name");
        string name;
        do name = $"{chance.Pick(s_first)} {chance.Pick(s_last)}";
        while (!taken.Add(name));
        return name;
    }

    public static string ProfileId(int number) => (FirstProfile + number).ToString();

    private static IEnumerable<string[]> Names() =>
        RaceCatalogue
            .Default.Stages.Values.OrderBy(stage => stage.StageId)
            .SelectMany(stage => stage.Rivals)
            .Select(rival => rival.Name.Split(' '))
            .Where(name => name.Length <= 2);
}
