using System.Text.Json;

namespace Tavrin.Server.Pvp;

/// <summary>A step of the ladder. <paramref name="Share"/> is the strength of its machines: 0 a kit, 1 the best without upgrades.</summary>
public sealed record PvpGrade(int Number, int EmblemId, int EmblemLevel, string Emblem, double Share, List<SimpleItem> Rewards)
{
    public GradeReward Record =>
        new()
        {
            grade = Number,
            emblemId = EmblemId,
            emblemLevel = EmblemLevel,
            emblemName = Emblem,
            rewardList = Rewards,
        };
}

/// <summary>Two weeks of races, one against one. Nothing counts in the last two hours.</summary>
/// <param name="Rules">Numbers of the rules for skills.</param>
public sealed record PvpSeason(int Id, long Start, long End, IReadOnlyList<int> Rules)
{
    private const long Counting = 2 * 3600;

    public string Name => $"PvP season {Id}";

    /// <summary>Pictures for the season; there is one set.</summary>
    public const int Look = 1;

    public long CountingAt => End - Counting;

    /// <summary>How much of it is over, from 0 to 1.</summary>
    public double Part(long now) => Math.Clamp((double)(now - Start) / (CountingAt - Start), 0, 1);
}

/// <summary>The PvP seasons' timetable, grades and prizes.</summary>
public sealed class PvpRules
{
    /// <summary>Fortnight of the first season, from Monday 5 January 2026.</summary>
    private const int FirstFortnight = 1461;
    private const int Days = 14;

    private readonly Calendar m_calendar;
    private readonly List<(int From, int To, int Points)> m_losses;
    private readonly int[][] m_rules;
    private readonly int m_last_emblem_days;

    public PvpRules(Economy economy, Calendar calendar)
    {
        m_calendar = calendar;
        JsonElement points = economy.Value("pvp.battlePoint");
        Win = points.GetProperty("win").GetInt32();
        Strong = points.GetProperty("strong").GetInt32();
        PromotionAt = points.GetProperty("promotionAt").GetInt32();
        m_losses =
        [
            .. points.GetProperty("lose").EnumerateArray().Select(row => (row[0].GetInt32(), row[1].GetInt32(), row[2].GetInt32())),
        ];
        SeriesRaces = economy.Int("pvp.battlePoint.series.races");
        SeriesWins = economy.Int("pvp.battlePoint.series.wins");
        AfterFailure = economy.Int("pvp.battlePoint.series.afterFailure");
        AfterSuccess = economy.Int("pvp.battlePoint.series.afterSuccess");
        FreePlays = economy.Int("pvp.freePlays");
        FreeRentals = economy.Int("pvp.freeRental");
        RunFast = new RunFastPoints(
            economy.Int("pvp.runFast.entry"),
            economy.Int("pvp.runFast.finish"),
            economy.Int("pvp.runFast.win"),
            economy.Int("pvp.runFast.oneShot")
        );
        m_last_emblem_days = economy.Int("pvp.lastEmblemOpensAfterDays");
        m_rules = economy.Value("pvp.rules").Deserialize<int[][]>()!;
        Courses = [.. economy.Value("season.courses").EnumerateArray().Select(id => id.GetInt32())];
        Grades =
        [
            .. economy
                .Rows("pvp.grades")
                .Select(row => new PvpGrade(
                    // The client writes the level behind the name.
                    row.Int("grade"),
                    row.Int("emblemId"),
                    row.Int("emblemLevel"),
                    row.Text("emblemName").TrimEnd("0123456789".ToCharArray()),
                    row.Number("share"),
                    row.Items("rewardList")
                )),
        ];
        Rewards = [.. economy.Rows("pvp.runFastRewards").Select(row => (row.Int("point"), row.OneItem("item")))];
        RankRewards = economy.Prizes("pvp.rankingReward");
    }

    public sealed record RunFastPoints(int Entry, int Finish, int Win, int FirstTry)
    {
        /// <summary>For wins in a row; one alone is no streak.</summary>
        public static int Streak(int wins) => wins < 2 ? 0 : Math.Min(30, 3 * wins);
    }

    public int Win { get; }
    public int Strong { get; }

    /// <summary>Battle points at which the series for the next grade begins.</summary>
    public int PromotionAt { get; }

    public int SeriesRaces { get; }
    public int SeriesWins { get; }
    public int AfterFailure { get; }
    public int AfterSuccess { get; }
    public int FreePlays { get; }
    public int FreeRentals { get; }
    public RunFastPoints RunFast { get; }
    public IReadOnlyList<int> Courses { get; }
    public IReadOnlyList<PvpGrade> Grades { get; }

    /// <summary>What speed points bring. The first and the last row only bound the gauge.</summary>
    public IReadOnlyList<(int Points, SimpleItem Item)> Rewards { get; }

    public RankingPrizes RankRewards { get; }

    public PvpGrade Grade(int number) => Grades[Math.Clamp(number, 1, Grades.Count) - 1];

    /// <summary>When a season lets players into a grade: those of the last emblem wait a while.</summary>
    public long OpensAt(PvpSeason season, int grade) =>
        Grade(grade).EmblemId == Grades[^1].EmblemId ? season.Start + m_last_emblem_days * 86400L : season.Start;

    public int Loss(int grade) => m_losses.First(band => grade <= band.To || band == m_losses[^1]).Points;

    public PvpSeason At(long now) => Season((int)m_calendar.Window("fortnight", now).Number - FirstFortnight + 1);

    public PvpSeason Season(int id)
    {
        long monday = (id + FirstFortnight - 1L) * Days + 4;
        return new PvpSeason(id, m_calendar.At(monday, 4), m_calendar.At(monday + Days, 4), m_rules[Math.Max(0, id - 1) % m_rules.Length]);
    }
}
