namespace Tavrin.Server.Races;

/// <summary>The player's races: running them, keeping their records, and closing each of them once.</summary>
public sealed class RaceEntries(Request request)
{
    /// <summary>Closed races that a player can still look at: the last ones, and as many of each kind that his race record shows.</summary>
    private const int Kept = 50;

    /// <summary>Practice and test runs that can still be looked at.</summary>
    private const int KeptFree = 20;

    /// <summary>Races a day that count for missions although they can be repeated at will: with friends and for the team.</summary>
    private const int CountedADay = 10;

    private const int TidyEvery = 8;

    /// <summary>Sources read only the words that they know; what stands behind them would be kept with the race.</summary>
    private const int LongestId = 40;

    private const int Day = 86400;

    private readonly Store m_store = request.Store;

    public IEnumerable<EntryDocument> All => m_store.All<EntryDocument>(request.UserId);

    /// <summary>Season races that nobody has looked at.</summary>
    public List<EntryDocument> Unseen => [.. All.Where(IsUnseen)];

    /// <summary>Races whose player closed the game before their result. Machines that wait for a race, or for a run against the clock that
    /// never began, wait on; duels wait in their own screens.</summary>
    public IEnumerable<EntryDocument> Left =>
        All.Where(static entry =>
            entry is { Payment: null, IsAwaited: false }
            && (
                entry.Category is Definitions.RaceCategory.WORLD or Definitions.RaceCategory.UGC_BATTLE or Definitions.RaceCategory.FRIEND
                || entry.Reaction >= 0
                    && entry.Category is Definitions.RaceCategory.TEAM_COURSE or Definitions.RaceCategory.TEAM_BATTLE_HIJACK
            )
        );

    /// <summary>Counted along: marks on buttons ask for it all the time, and to count them takes reading every race.</summary>
    public int UnseenCount
    {
        get => (int)m_store.Count(request.UserId, "races.unseen", Counters.Ever);
        private set => m_store.SetCount(request.UserId, "races.unseen", Counters.Ever, Math.Max(0, value));
    }

    public EntryDocument? Find(long id) => m_store.Find<EntryDocument>(request.UserId, id);

    public EntryDocument Get(long id) => Find(id) ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_ENTRY);

    /// <summary>Takes the price and runs the race.</summary>
    public EntryDocument Enter(RacePlan plan)
    {
        request.Ledger.Pay(plan.Price);
        long id = m_store.NextId<EntryDocument>(0, everywhere: true);
        // Now and then is enough: it reads them all.
        if (id % TidyEvery == 0)
        {
            if (IsFree(plan.Category))
                DropOld(IsFree, KeptFree);
            else if (CountsUnpaid(plan.Category))
                DropOld(category => category == plan.Category, Kept);
        }
        if (IsTestRun(plan.Category))
            request.Happenings.Raise("race.practice");
        return Keep(plan, id, Chance.Mix(request.Server.WorldSeed, "race", id));
    }

    /// <summary>Keeps a race that was run by itself, such as one of the season.</summary>
    public EntryDocument Keep(RacePlan plan, long id, ulong seed, long? at = null)
    {
        ComputedRace race = RaceRecorder.Run(RaceCatalogue.Default, plan, seed, id);
        EntryDocument entry = new()
        {
            Owner = request.UserId,
            Id = id,
            Category = plan.Category,
            RaceId = plan.RaceId,
            Name = plan.Name,
            CourseName = plan.Course.name,
            CourseId = plan.Course.courseId,
            MachineId = plan.Own.Machine.machineId,
            MachineName = plan.Own.Machine.name,
            Parts = plan
                .Own.Machine.machinePartsSettingList.Where(setting => setting.parts is not null)
                .ToDictionary(setting => setting.positionId, setting => setting.parts!.partsId),
            Level = plan.Level,
            At = at ?? request.Now,
            Price = plan.Price,
            BatteryUsed = race.OwnBatteryUsed,
        };
        if (plan.Category is Definitions.RaceCategory.PRACTICE or Definitions.RaceCategory.WORLD)
            AddLastRun(race, plan.Course, plan.Category, id);
        SetResult(entry, race.Record, race.Rows, race.OwnLane);
        if (IsUnseen(entry))
            UnseenCount++;
        return entry;
    }

    /// <summary>Who comes back to a course wants to know what a change to the machine has brought: his last run there comes along, to
    /// compare with.</summary>
    private void AddLastRun(ComputedRace race, Course course, int category, long entry)
    {
        RaceRecord own = race.Record.raceRecordList.First(lane => lane.startLane == race.OwnLane);
        LastRunDocument? last = m_store.Find<LastRunDocument>(request.UserId, course.courseId);
        LastRunDocument now = new()
        {
            Owner = request.UserId,
            Id = course.courseId,
            Track = Courses.TrackOf(race.Record.courseData!),
            Entry = entry,
            Packed = PackedRecord.Pack(own),
        };
        m_store.Save(now);
        if (last?.Track != now.Track)
            return; // there is none, or the course has been rebuilt
        RaceRecord ghost = PackedRecord.Unpack<RaceRecord>(last.Packed);
        ghost.ghost = 1;
        ghost.machineIndex = own.machineIndex;
        if (!IsTestRun(category) && Find(last.Entry) is { Reaction: > 0 and var reaction })
            Delay(ghost, reaction); // a test run starts by itself
        race.Record.raceRecordList.Add(ghost);
    }

    /// <summary>Writes a run into an entry, or another one over it.</summary>
    public void SetResult(EntryDocument entry, RaceResultRecord record, List<RaceResultMachine> rows, int ownLane)
    {
        List<SectionRecord> passages = record.raceRecordList.First(lane => lane.startLane == ownLane).sectionRecordList;
        entry.OwnLane = ownLane;
        entry.Rows = rows;
        entry.Landings = passages.Count(passage => (passage.status & SectionStatus.Landing) != 0);
        entry.Damage = passages[^1].damage;
        m_store.Save(entry);
        m_store.Save(
            new RaceFilmDocument
            {
                Owner = entry.Owner,
                Id = entry.Id,
                Packed = PackedRecord.Pack(record),
            }
        );
    }

    /// <summary>The race to play back: the same every time it is asked for. Once the player has started, his run begins as late.</summary>
    public RaceResultRecord Film(EntryDocument entry)
    {
        RaceFilmDocument kept = m_store.Find<RaceFilmDocument>(entry.Owner, entry.Id)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_RESULT);
        RaceResultRecord film = PackedRecord.Unpack<RaceResultRecord>(kept.Packed);
        if (entry.Reaction > 0)
            Delay(film.raceRecordList.First(lane => lane.startLane == entry.OwnLane), entry.Reaction);
        return film;
    }

    private static void Delay(RaceRecord run, int reaction)
    {
        run.startMsec += reaction;
        run.sectionRecordList.ForEach(passage => passage.passageTime += reaction);
    }

    /// <summary>The first reaction counts, whatever is sent later.</summary>
    public int Start(EntryDocument entry, long reaction)
    {
        if (entry.Reaction < 0 && entry.Payment is null)
        {
            entry.Reaction = (int)Math.Clamp(reaction, 0, RaceOrder.SlowestReaction);
            m_store.Save(entry);
        }
        return Math.Max(0, entry.Reaction);
    }

    /// <summary>Pays for a race, or tells what was paid for it.</summary>
    public RacePayment Close(EntryDocument entry) => Close(entry, new Payout(request, isSeen: true));

    /// <summary>A race with friends, which its room shows until then.</summary>
    public void Watch(EntryDocument entry)
    {
        Close(entry);
        if (!entry.IsOnlyTold)
            return;
        entry.IsOnlyTold = false;
        m_store.Save(entry);
    }

    private RacePayment Close(EntryDocument entry, Payout payout)
    {
        if (entry.Payment is { } before)
            return before;
        // A player who left before the signal has a perfect start: nobody else could have measured it.
        entry.Reaction = Math.Max(0, entry.Reaction);
        if (IsUnseen(entry))
        {
            request.Happenings.At = entry.At;
            UnseenCount--;
        }
        entry.Payment = Source(entry.RaceId)?.Pay(request, entry, payout) ?? new RacePayment();
        m_store.Save(entry);
        if (!IsFree(entry.Category))
            Count(entry);
        request.Happenings.At = request.Now;
        return entry.Payment;
    }

    /// <summary>Closes races that their player will never look at: what they bring waits among his presents.</summary>
    public void CloseUnseen(IEnumerable<EntryDocument> entries)
    {
        Payout payout = new(request, isSeen: false);
        foreach (EntryDocument entry in entries.ToList())
            Close(entry, payout);
        payout.SendPresents();
    }

    public IRaceSource? Source(string raceId)
    {
        if (raceId.Length > LongestId)
            return null;
        string word = raceId.Split(':')[0];
        return request.Server.Groups.OfType<IRaceSource>().FirstOrDefault(source => source.Word == word);
    }

    public RaceInfo Describe(string raceId)
    {
        IRaceSource? source = Source(raceId);
        return source?.Describe(request, raceId)
            ?? throw new Refusal(source?.Missing(request, raceId) ?? ErrorCode.GAME_RACE_NOT_FOUND_RACE);
    }

    public IReadOnlyList<int> Rules(string raceId) => Source(raceId)?.Rules(request, raceId) ?? [];

    /// <summary>Forgets runs that nobody comes back to.</summary>
    public void Tidy()
    {
        List<EntryDocument> runs = [.. All.OrderByDescending(static entry => entry.Id)],
            closed = runs.FindAll(static entry => !IsPassing(entry) && entry.Payment is not null);
        foreach (
            EntryDocument old in runs.Where(entry => IsPassing(entry) && entry.At < request.Now - Day)
                .Concat(closed.Skip(Kept).Except(Last(Definitions.RaceCategory.OFFICIAL)).Except(Last(Definitions.RaceCategory.FRIEND)))
        )
            Drop(old);
        UnseenCount = Unseen.Count;

        static bool IsPassing(EntryDocument entry) =>
            entry.Category is Definitions.RaceCategory.PRACTICE or Definitions.RaceCategory.TEST_RUN
            || entry is { Category: Definitions.RaceCategory.FRIEND, IsAwaited: true };

        IEnumerable<EntryDocument> Last(int category) => closed.Where(entry => entry.Category == category).Take(Kept);
    }

    private static bool IsUnseen(EntryDocument entry) => entry is { Category: Definitions.RaceCategory.OFFICIAL, Payment: null };

    /// <summary>What the game calls so: in Tune-up, in the course editor, before an attack, for a station's race.</summary>
    private static bool IsTestRun(int category) =>
        category is Definitions.RaceCategory.PRACTICE or Definitions.RaceCategory.TEST_RUN or Definitions.RaceCategory.UGC_TEST;

    /// <summary>Runs that cost nothing and may be repeated at will, so they count for nothing else.</summary>
    private static bool IsFree(int category) => IsTestRun(category) || category == Definitions.RaceCategory.UGC_FREE;

    /// <summary>Races that count, although nobody pays for them.</summary>
    private static bool CountsUnpaid(int category) =>
        category is Definitions.RaceCategory.FRIEND or Definitions.RaceCategory.TEAM_COURSE or Definitions.RaceCategory.TEAM_BATTLE_HIJACK;

    private void Count(EntryDocument entry)
    {
        request.Happenings.Raise("raceRun", detail: entry.Category, value: entry.HasFinished ? entry.Position : 0);
        if (CountsUnpaid(entry.Category) && request.Counters.Use("races.counted", request.Today) > CountedADay)
            return;
        request.Happenings.Raise(entry.HasFinished ? "race.finish" : $"race.out.{entry.OwnRow.raceResultAdviceTriggerId}");
        if (entry.Landings > 0)
            request.Happenings.Raise("race.landing", entry.Landings);
        if (entry.HasWon && entry.Rows.Count > 1)
            request.Happenings.Raise("race.win");
    }

    /// <summary>Makes room for one more. A race that is still to come stays.</summary>
    private void DropOld(Func<int, bool> isOne, int kept)
    {
        foreach (EntryDocument old in All.Where(entry => isOne(entry.Category) && !entry.IsAwaited).SkipLast(kept - 1).ToList())
            Drop(old);
    }

    /// <summary>Forgets a race with its record.</summary>
    private void Drop(EntryDocument entry)
    {
        m_store.Delete(entry);
        if (m_store.Find<RaceFilmDocument>(entry.Owner, entry.Id) is { } film)
            m_store.Delete(film);
    }
}
