using Tavrin.Server.Races;

namespace Tavrin.Server.Pvp;

/// <summary>The player's standing in PvP, as the screens show it.</summary>
public sealed class PvpCard(Request request)
{
    private const string Boards = "pvp:";
    private const string Plays = "pvp.play",
        Grades = "pvp.grade";
    public const string Rentals = "pvp.rental";

    /// <summary>Nobody is faster than that.</summary>
    private const double Strongest = 1.35;

    private readonly PvpRules m_rules = request.Server.Pvp;

    private PvpCardDocument? m_card;

    public PvpSeason Season => m_rules.At(request.Now);

    public bool IsCounting => request.Now >= Season.CountingAt;

    /// <summary>This season's card. A new season starts two grades lower.</summary>
    public PvpCardDocument Now
    {
        get
        {
            if (m_card is null)
            {
                // Cards of later seasons are left from a wrong date and wait for theirs.
                PvpCardDocument? last = All.LastOrDefault(card => card.Id <= Season.Id);
                m_card =
                    last?.Id == Season.Id
                        ? last
                        : new PvpCardDocument
                        {
                            Owner = request.UserId,
                            Id = Season.Id,
                            Grade = Math.Max(1, (last?.Grade ?? 1) - 2),
                            Strength = last?.Strength ?? 0,
                        };
                m_card.InSeries |= IsReady; // the next grade may have opened since the last race
            }
            return m_card;
        }
    }

    /// <summary>The next races decide about the next grade.</summary>
    public bool IsReady =>
        Now.BattlePoints >= m_rules.PromotionAt && !Now.IsHighest(m_rules) && request.Now >= m_rules.OpensAt(Season, Now.Grade + 1);

    public IEnumerable<PvpCardDocument> All => request.Store.All<PvpCardDocument>(request.UserId);

    /// <summary>Ended seasons in which the player raced and whose result wasn't seen.</summary>
    public List<PvpCardDocument> Unseen => [.. All.Where(card => card.Id < Season.Id && !card.IsShown && card.Battles > 0)];

    /// <summary>Who comes back to the duels after a result has seen it to its end. Who closed the game meanwhile had to log in first, and is
    /// told again.</summary>
    public void CloseTold()
    {
        foreach (PvpCardDocument told in Unseen.Where(card => card.ToldAt > 0 && card.ToldAt >= request.Player.LastLogin))
        {
            told.IsShown = true;
            request.Store.Save(told);
        }
    }

    public int FreePlays => (int)request.Counters.Left(Plays, m_rules.FreePlays, request.Today);

    public int FreeRentals => (int)request.Counters.Left(Rentals, m_rules.FreeRentals, request.Today);

    public void Save()
    {
        request.Store.Save(Now);
        if (Now.Battles > 0)
            Board(Now.Id).Enter(Now.RunFast);
        if (Now.Machine is not null)
            request.Store.Scores.Set(Grades, request.UserId, Level);
    }

    /// <summary>Nobody else meets the player's machine any more.</summary>
    public void Leave() => request.Store.Scores.Set(Grades, request.UserId, score: null);

    /// <summary>Somebody else who races in the same grade; 0 for nobody.</summary>
    public long Rival(Chance chance)
    {
        // Whoever comes next behind any account, or else from the first one on.
        long any = AccountDocument.Any(request.Store, chance);
        return request
            .Store.Scores.From(Grades, Level, any, 2)
            .Concat(request.Store.Scores.From(Grades, Level, 0, 2))
            .Where(other => other.Score == Level && other.Owner != request.UserId)
            .Select(other => other.Owner)
            .FirstOrDefault();
    }

    /// <summary>The grade with the season in it: who didn't race in this one stands with nobody.</summary>
    private long Level => Season.Id * 1000L + Now.Grade;

    /// <summary>How strong the next rivals are. The grade tells how strong they are at least: whoever begins with a good machine meets its
    /// like at once, and not after twenty easy grades.</summary>
    public double Strength =>
        Math.Max(m_rules.Grade(Now.Grade).Share, Now.Strength > 0 ? Now.Strength : request.Server.World.Usual(request.Player.Level));

    /// <summary>The next rivals after a race.</summary>
    public void Match(bool hasWon) => Now.Strength = Math.Clamp(Strength + (hasWon ? Seasons.AfterWin : Seasons.AfterDefeat), 0, Strongest);

    public void UsePlay() => request.Counters.Use(Plays, request.Today);

    public void UseRental() => request.Counters.Use(Rentals, request.Today);

    public PvpInfo Info()
    {
        PvpGrade grade = m_rules.Grade(Now.Grade);
        return new PvpInfo
        {
            seasonId = Season.Id,
            grade = grade.Number,
            emblemId = grade.EmblemId,
            emblemLevel = grade.EmblemLevel,
            emblemName = grade.Emblem,
            gradeOpenAt = m_rules.OpensAt(Season, Now.Grade + 1),
            battlePoint = Now.BattlePoints,
            bpLimitStatus =
                Now.IsHighest(m_rules) ? 2
                : Now.InSeries || Now.BattlePoints < m_rules.PromotionAt ? 0
                : 1,
            gekisouPoint = Now.RunFast,
            promotion = Now.InSeries ? 1 : 0,
            promotionLog = [.. Now.Series],
            nextPromotionBattlePoint = Math.Max(0, m_rules.PromotionAt - Now.BattlePoints), // still missing
            consecutiveWins = Now.Streak,
            revengeCount = Now.Round.IsRevenge ? 1 : 0,
            remainPlay = FreePlays,
            remainPlayMax = m_rules.FreePlays,
            remainRentalbody = FreeRentals,
            remainRentalbodyMax = m_rules.FreeRentals,
        };
    }

    public PvpOldInfo Before()
    {
        PvpInfo info = Info();
        return new PvpOldInfo
        {
            grade = info.grade,
            emblemId = info.emblemId,
            emblemLevel = info.emblemLevel,
            emblemName = info.emblemName,
            battlePoint = info.battlePoint,
            gekisouPoint = info.gekisouPoint,
            promotion = info.promotion,
            promotionLog = info.promotionLog,
            nextPromotionBattlePoint = info.nextPromotionBattlePoint,
        };
    }

    /// <summary>Everybody by speed points, the people's as many as they would have by now.</summary>
    public Board Board(long season)
    {
        double part = m_rules.Season((int)season).Part(request.Now);
        return new Board(
            request,
            Boards + season,
            request.Server.People.All.Select(person => (person, (long)(part * Fortnight(person, season))))
        );
    }

    /// <summary>From 1; 0 for who hasn't raced.</summary>
    public int Place(PvpCardDocument card) => card.Place > 0 || card.Battles == 0 ? card.Place : Board(card.Id).Place(card.RunFast);

    /// <summary>Rankings before the last one go, a part at a time. Who can still ask for his place keeps it.</summary>
    /// <returns>True while there is more to forget.</returns>
    public bool Forget()
    {
        bool hasMore = false;
        foreach (long season in request.Store.Scores.Boards(Boards).Select(name => long.Parse(name[Boards.Length..])))
        {
            if (season >= Season.Id - 1)
                continue;
            hasMore = true;
            Board(season)
                .Shorten(
                    (player, place) =>
                    {
                        if (request.Store.Find<PvpCardDocument>(player, season) is not { Place: 0 } card)
                            return;
                        card.Place = place;
                        request.Store.Save(card);
                    }
                );
        }
        return hasMore;
    }

    /// <summary>A few race a lot, most of them now and then.</summary>
    private static double Fortnight(Person person, long season)
    {
        double eagerness = new Chance(person.Seed, "pvp", season).Part();
        return 40 + 6500 * eagerness * eagerness * eagerness * (0.5 + person.Share / 2);
    }
}
