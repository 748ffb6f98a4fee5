using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Server.Races;

namespace Tavrin.Server;

/// <summary>A computer player. <paramref name="Share"/> is the strength on the scale of the whole game: 0 a kit, 1 the best machine without
/// upgrades.</summary>
/// <param name="Area">For which the person starts in tournaments.</param>
public sealed record Person(int Number, string Name, int Level, double Share, string IconId, int PlateId, int Area, int Wakes, ulong Seed)
{
    public string ProfileId => MadeUpRacers.ProfileId(Number);

    /// <summary>Not below 0, as those of rivals who are nobody: people show their machines and profiles after a race.</summary>
    public long MachineId => 900_000_001 + Number;

    /// <summary>When the person was last here, somewhere within the last day.</summary>
    public long LastSeen(long now) => now - now % 3600 - Number % 20 * 3600 - Number * 7 % 60 * 60;

    public UserDisplayData Display =>
        new()
        {
            trophyId = Definitions.Item.DEFAULT_ITEM_NPC_TROPHY_ID, // one that can't be seen, so it isn't counted
            myPlateId = PlateId,
        };
}

/// <summary>
/// The people of the world around the players. They follow from the world's seed; nothing about them is stored. Their trophy
/// tells whoever looks that no human is behind them.
/// </summary>
public sealed class People(GameServer server)
{
    public const int Count = 300;
    private const int UsualCourse = 1001;
    private const int FactoryColour = 50400000;

    /// <summary>Runs of late; the oldest are run again when somebody asks.</summary>
    private const int MostBests = 50_000;
    private const int MostCourses = 200;
    private const int MostPicks = 2000;

    private readonly Recent<(int Person, ulong Seed), PersonalBest> m_bests = new(MostBests);
    private readonly Recent<(string Track, int CourseId, int Laps), Pace> m_paces = new(MostCourses);

    /// <summary>Lists are asked for again and again, and choosing sorts everybody for each place.</summary>
    private readonly Recent<(ulong Seed, double Share, int Count), IReadOnlyList<Person>> m_picks = new(MostPicks);

    private readonly Lazy<Person[]> m_all = new(() =>
    {
        HashSet<string> names = [];
        return [.. Enumerable.Range(0, Count).Select(number => Make(server, number, names))];
    });
    private readonly Lazy<int[]> m_sprays = new(() =>
        [
            .. server
                .Masters.Rows<ItemMaster>()
                .Where(static item => item.subCategory == Definitions.Item.SUB_CATEGORY_ITEM_SPRAY && item.itemId != FactoryColour)
                .Select(static item => item.itemId),
        ]
    );
    private Person[]? m_strongest;

    public IReadOnlyList<Person> All => m_all.Value;

    public Person? Find(string profileId) =>
        long.TryParse(profileId, out long id) && id - long.Parse(MadeUpRacers.ProfileId(0)) is >= 0 and < Count and var number
            ? m_all.Value[number]
            : null;

    /// <summary>
    /// Some people for a list: a third weaker than a strength, a third like it, a third stronger. The same seed picks the same.
    /// </summary>
    public IReadOnlyList<Person> Pick(ulong seed, double share, int count) =>
        m_picks.Get((seed, share, count), () => PickNew(seed, share, count));

    private List<Person> PickNew(ulong seed, double share, int count)
    {
        Chance chance = new(seed, "pick");
        List<Person> left = [.. m_all.Value];
        List<Person> picked = [];
        for (int i = 0; i < count && left.Count > 0; i++)
        {
            double wanted = share + (i % 3 - 1) * 0.15 + (chance.Part() - 0.5) * 0.1;
            List<Person> near = [.. left.OrderBy(person => Math.Abs(person.Share - wanted)).Take(8)];
            Person person = chance.Pick(near);
            left.Remove(person);
            picked.Add(person);
        }
        return picked;
    }

    /// <summary>Usual best times on a course, those of the strongest first. The very best are as fast as the strongest rivals in any race there:
    /// nobody sees a record beaten that stands all the same.</summary>
    public IEnumerable<(Person Who, long Time)> TimesOn(CatalogueCourse course, int count = Count)
    {
        const double Slowest = 0.1,
            Fastest = 1.15,
            Strongest = 1.5,
            VeryBest = 0.07; // of them all
        double ahead = Math.Clamp(course.StrengthOf(server.Rivals.FastestOn(course.CourseId)), Fastest, Strongest) - Fastest;
        m_strongest ??= [.. m_all.Value.OrderByDescending(person => person.Share)];
        return m_strongest.Take(count).Select((person, i) => (person, (long)(course.TimeOf(Strength((double)i / (count - 1))) * 1000)));

        double Strength(double way) => double.Lerp(Fastest, Slowest, way) + ahead * Math.Max(0, 1 - way / VeryBest);
    }

    /// <summary>A person's class in the season cup: the one whose racers are about as strong.</summary>
    public ClassLevel ClassOf(Person person) => server.Seasons.Classes.MinBy(level => Math.Abs(level.Strength - person.Share))!.Record;

    /// <summary>The machine that a person shows.</summary>
    public Machine Machine(Person person)
    {
        CatalogueCourse course = RaceCatalogue.Default.Courses[UsualCourse];
        return Starter(person, course.Record(), course.Laps).Machine;
    }

    /// <summary>A person at the start of a course.</summary>
    /// <param name="share">How strong the person is today, when it isn't the usual strength.</param>
    /// <param name="allowed">Rules of the race, if it has any.</param>
    /// <param name="isAwake">Its awakened skills have an effect.</param>
    public Starter Starter(
        Person person,
        Course course,
        int laps,
        double? share = null,
        Func<MachineSheet, bool>? allowed = null,
        bool isAwake = true
    )
    {
        Pace pace = PaceOn(course, laps);
        Starter starter = server.Rivals.Make(
            pace.Choose(share ?? person.Share, person.Seed, allowed),
            pace.HasJump,
            (0, 250),
            awakened: isAwake ? RivalBook.AwakenedAt(share ?? person.Share) : 0
        );
        starter.Machine.machineId = person.MachineId;
        starter.Machine.profileId = person.ProfileId;
        starter.Machine.userDisplayData = person.Display;
        starter.Machine.classLevel = ClassOf(person);
        MachinePaint.Paint(starter.Machine, SprayOf(person));
        return starter with { Name = person.Name };
    }

    /// <summary>Every other person has painted his body, each in one colour for good; 0 for those who haven't.</summary>
    private long SprayOf(Person person)
    {
        Chance chance = new(person.Seed, "spray");
        return chance.Percent(50) ? chance.Pick(m_sprays.Value) : 0;
    }

    private Pace PaceOn(Course course, int laps) =>
        m_paces.Get(
            // The numbers of players' courses are only places in their lists.
            (Courses.TrackOf(course), RaceCatalogue.Default.Courses.ContainsKey(course.courseId) ? course.courseId : 0, laps),
            () => new Pace(course, laps)
        );

    /// <summary>People will race on a course that was just shared. They try it out now, so that its first visitor doesn't wait for
    /// them.</summary>
    public void Expect(Course course, int laps) => Task.Run(() => PaceOn(course, laps));

    /// <summary>The best of some runs alone. The same seed runs the same, on the same course.</summary>
    public PersonalBest Best(
        Person person,
        Course course,
        int laps,
        int runs,
        ulong seed,
        Func<MachineSheet, bool>? allowed = null,
        bool isAwake = true
    ) => m_bests.Get((person.Number, seed), () =>
        {
            Starter starter = Starter(person, course, laps, allowed: allowed, isAwake: isAwake);
            Track track = Track.TryLay(RaceCatalogue.Default, course, out _)!;
            int time = Enumerable
                .Range(0, runs)
                .Select(run =>
                    Race.Run(track, laps, RaceCatalogue.Default.Constants, seed + (ulong)run, [new Racer(starter.Physics, 1)])[0]
                )
                .Where(run => run.HasFinished)
                .Select(run => run.LastTime)
                .DefaultIfEmpty()
                .Min();
            return new PersonalBest(time, starter.Machine.name, starter.Machine.classLevel ?? new ClassLevel());
        });

    private static Person Make(GameServer server, int number, HashSet<string> names)
    {
        ulong seed = Chance.Mix(server.WorldSeed, "person", number);
        Chance chance = new(seed, "person");
        // The first twenty are the strongest: they are there to be beaten one day.
        double share = number < 20 ? 1.34 - number * 0.008 : chance.Part() * 1.15;
        int level = Math.Clamp((int)(share * 45) + chance.Between(0, 6), 1, 60);
        return new Person(
            number,
            MadeUpRacers.Name(seed, names),
            level,
            share,
            server.Masters.Rows<UserIconMaster>() is { Count: > 0 } icons ? chance.Pick(icons).userIconId.ToString() : "",
            Plate(server, level, new Chance(seed, "plate")),
            chance.Pick(server.Masters.Rows<UgcAreaMaster>()).ugcAreaId,
            chance.Between(6, 15),
            seed
        );
    }

    /// <summary>One of the name plates that players of this level have.</summary>
    private static int Plate(GameServer server, int level, Chance chance) =>
        chance.Pick([
            Definitions.Item.DEFAULT_ITEM_MY_PLATE_ID,
            .. server
                .Missions.Titles["user.level"]
                .Where(title =>
                    title.Count <= level && ItemID.GetSubCategory(title.ItemId) == Definitions.Item.SUB_CATEGORY_KEY_ITEM_MY_PLATE
                )
                .Select(title => title.ItemId),
        ]);
}

/// <param name="Time">In milliseconds; 0 when no run reached the finish.</param>
public sealed record PersonalBest(int Time, string MachineName, ClassLevel Class);
