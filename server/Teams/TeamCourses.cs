using Tavrin.Server.Races;

namespace Tavrin.Server.Teams;

/// <summary>A player's best run on a team's course. Its number is the team's.</summary>
public sealed class TeamRecordDocument : Document
{
    /// <summary>The team's <see cref="TeamDocument.CourseNumber"/> then; another one has another ranking.</summary>
    public int CourseNumber { get; set; }

    /// <summary>Milliseconds.</summary>
    public int Time { get; set; }

    public long EntryId { get; set; }
    public Machine Machine { get; set; } = new();
}

/// <summary>The course on which a team races against its own times.</summary>
public sealed class TeamCourses(Request request)
{
    private const int Trials = 4;

    /// <summary>Who laid the courses that come with the game.</summary>
    private const string GamesOwn = "Tavrin";

    /// <summary>People take up to so long to run a new course.</summary>
    private const int Slowest = 3 * 86400;

    /// <summary>Numbers of the people's runs.</summary>
    private const long PeopleRuns = 1L << 51;

    private readonly Teams m_teams = request.Service<Teams>();
    private readonly GameServer m_server = request.Server;

    public (Course Course, int Laps, string Maker) Of(TeamDocument team)
    {
        if (team.Course is { } own)
            return (own, LapsOf(own), m_teams.MakerOf(own, team.CourseMaker));
        List<CatalogueCourse> courses = [.. RaceCatalogue.Default.Courses.Values.OrderBy(course => course.CourseId)];
        CatalogueCourse usual = courses[(int)(team.Id % courses.Count)];
        // It isn't the work of the player who leads now.
        return (usual.Record(), usual.Laps, team.Leader.UserId == 0 ? m_teams.NameOf(team.Leader) : GamesOwn);
    }

    public static int LapsOf(Course course) =>
        RaceCatalogue.Default.Courses.TryGetValue(course.courseId, out CatalogueCourse? known)
            ? known.Laps
            : Track.TryLay(RaceCatalogue.Default, course, out _)!.UsualLaps;

    /// <summary>Members' times, best first. A player's own time can be another one, to see the ranking as it was.</summary>
    public List<TeamRanking> Ranking(TeamDocument team, int? ownTime = null)
    {
        (Course course, int laps, _) = Of(team);
        // Nobody's run waits for another one's.
        Dictionary<int, PersonalBest> people = SideBySide
            .Select([.. m_teams.PeopleOf(team).Where(HasRun)], person =>
                (
                    person.Number,
                    Best: m_server.People.Best(person, course, laps, Trials, Chance.Mix(person.Seed, "teamRun", team.Id, team.CourseNumber))
                )
            )
            .ToDictionary(run => run.Number, run => run.Best);
        List<TeamRanking> lines = [.. team.Members.Select(LineOf).OfType<TeamRanking>().OrderBy(line => line.bestTime)];
        for (int i = 0; i < lines.Count; i++)
            lines[i].rank = i + 1;
        return lines;

        bool HasRun(Person person) =>
            request.Now >= team.CourseSince + new Chance(person.Seed, "teamCourse", team.Id, team.CourseNumber).Below(Slowest);

        TeamRanking? LineOf(TeamMate member)
        {
            if (member.UserId == 0)
                return people.TryGetValue(member.Person, out PersonalBest? best)
                    ? Line(member, best.Time, best.MachineName, best.Class, PeopleRuns + member.Person)
                    : null;
            TeamRecordDocument? record = Record(team, member.UserId);
            return member.UserId == request.UserId && ownTime is { } time
                    ? Line(member, time, record?.Machine.name ?? "", record?.Machine.classLevel, entryId: 0)
                : record is null ? null
                : Line(member, record.Time, record.Machine.name, record.Machine.classLevel, record.EntryId);
        }

        TeamRanking? Line(TeamMate member, int time, string machine, ClassLevel? level, long entryId) =>
            time <= 0
                ? null
                : new TeamRanking
                {
                    userName = m_teams.NameOf(member),
                    profileId = m_teams.ProfileOf(member),
                    machineName = machine,
                    raceEntryId = entryId,
                    classLevel = level ?? new ClassLevel(),
                    bestTime = time,
                    isMine = member.UserId == request.UserId,
                    userDisplayData = m_teams.DisplayOf(member),
                };
    }

    /// <summary>The record of this ranking; nothing when there is none.</summary>
    public TeamRecordDocument? Record(TeamDocument team, long userId) =>
        request.Store.Find<TeamRecordDocument>(userId, team.Id) is { } record && record.CourseNumber == team.CourseNumber ? record : null;

    /// <summary>The machine behind a line of the ranking, or behind a time that a member has told the team.</summary>
    public Machine? MachineOf(TeamDocument team, long entryId)
    {
        if (entryId >= PeopleRuns)
        {
            (Course course, int laps, _) = Of(team);
            return entryId - PeopleRuns < m_server.People.All.Count
                ? m_server.People.Starter(m_server.People.All[(int)(entryId - PeopleRuns)], course, laps).Machine
                : null;
        }
        foreach (TeamMate member in team.Members.Where(member => member.UserId != 0))
        {
            if (request.Store.Find<TeamRecordDocument>(member.UserId, team.Id) is { } record && record.EntryId == entryId)
                return record.Machine;
            if (
                request.Store.Find<EntryDocument>(member.UserId, entryId) is { } run
                && run.RaceId.StartsWith($"team:{team.Id}:", StringComparison.Ordinal)
            )
                return request.Service<RaceEntries>().Film(run).machineList[0];
        }
        return null;
    }

    /// <summary>Courses that members offer: players those that they shared, a few people one that everybody knows.</summary>
    public List<MemberCourse> Offers(TeamDocument team)
    {
        List<CatalogueCourse> known = [.. RaceCatalogue.Default.Courses.Values.OrderBy(course => course.CourseId)];
        List<MemberCourse> offers = [];
        foreach (TeamMate member in team.Members)
        {
            Course? course =
                member.UserId != 0 ? request.Store.Find<CourseDocument>(member.UserId, CourseDocument.TeamSlot)?.Course
                : member.Person % 3 == 0 ? known[member.Person / 3 % known.Count].Record()
                : null;
            if (course is not null)
                offers.Add(
                    new MemberCourse
                    {
                        profileId = m_teams.ProfileOf(member),
                        userName = m_teams.NameOf(member),
                        course = course,
                    }
                );
        }
        return offers;
    }

    /// <summary>A copy of the course that a member offers.</summary>
    public (Course Course, string Maker) Take(TeamDocument team, string profileId)
    {
        MemberCourse offer = Offers(team).Find(offer => offer.profileId == profileId)
            ?? throw new Refusal(ErrorCode.GAME_COURSE_DOES_NOT_EXIST);
        return (Courses.Copy(offer.course!), offer.userName);
    }

    /// <summary>A new course, or the same one with an empty ranking.</summary>
    public void Begin(TeamDocument team)
    {
        team.CourseNumber++;
        team.CourseSince = request.Now;
        request.Store.Save(team);
    }
}
