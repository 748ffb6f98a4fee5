namespace Tavrin.Server.Teams;

/// <summary>The teams that were there before any player came.</summary>
public sealed class WorldTeams
{
    /// <summary>Players' teams have numbers from here on.</summary>
    public const int FirstOwn = 101;

    private const int Fewest = 4,
        Most = 15;
    private const int Emblems = 20,
        Colours = 5;

    private readonly GameServer m_server;
    private readonly List<(string Name, string ShortName, int Policy, string Comment, List<int> People)> m_teams = [];
    private readonly Dictionary<int, int> m_team_of = [];

    public WorldTeams(GameServer server)
    {
        m_server = server;
        Chance chance = new(server.WorldSeed, "teams");
        Queue<int> people = new(
            server.People.All.Select(person => (person.Number, At: chance.Part())).OrderBy(entry => entry.At).Select(entry => entry.Number)
        );
        using StreamReader reader = new(Resources.Open("teams.tsv"));
        while (reader.ReadLine() is { } line)
        {
            string[] cells = line.Split('\t');
            List<int> members =
            [
                .. Enumerable.Range(0, chance.Between(Fewest, Most)).Where(_ => people.Count > 0).Select(_ => people.Dequeue()),
            ];
            m_teams.Add((cells[0], cells[1], int.Parse(cells[2]) - 1, cells[3], members));
            foreach (int person in members)
                m_team_of[person] = m_teams.Count;
        }
    }

    public int Count => m_teams.Count;

    /// <summary>The team in which one of the people began; 0 for none.</summary>
    public int TeamOf(int person) => m_team_of.GetValueOrDefault(person);

    /// <summary>A team as it was in the beginning.</summary>
    public TeamDocument? Make(int id, long now)
    {
        if (id < 1 || id > m_teams.Count)
            return null;
        (string name, string shortName, int policy, string comment, List<int> people) = m_teams[id - 1];
        Chance chance = new(m_server.WorldSeed, "team", id);
        return new TeamDocument
        {
            Id = id,
            Name = name,
            ShortName = shortName,
            Emblem = $"Emblem{chance.Between(1, Emblems)}0{chance.Between(1, Colours)}",
            Comment = comment,
            Policy = policy,
            Region = chance.Below(TeamTexts.Regions.Count),
            IsOpen = id % 3 == 0,
            SettledUntil = now,
            HasOwnPoints = true,
            Members =
            [
                .. people.Select(
                    (person, i) =>
                        new TeamMate
                        {
                            Person = person,
                            Position = i switch
                            {
                                0 => TeamMate.LeaderPosition,
                                1 => TeamMate.SubLeaderPosition,
                                _ => 0,
                            },
                        }
                ),
            ],
        };
    }
}

/// <summary>Text ids of what a team can choose from.</summary>
internal static class TeamTexts
{
    public static List<string> Policies { get; } = Ids("POLICY", 5);
    public static List<string> Receptions { get; } = Ids("RECEPTION", 2);
    public static List<string> Regions { get; } = Ids("REGION", 6);

    private static List<string> Ids(string name, int count) =>
        [.. Enumerable.Range(1, count).Select(number => $"TEXT_ID_TEAM_{name}_{number}")];
}
