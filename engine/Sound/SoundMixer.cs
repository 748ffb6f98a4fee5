namespace Tavrin.Engine;

/// <summary>
/// Cues of named sheets on one device. Without a device, muted or with a missing sheet every sound still runs its length and ends.
/// </summary>
public sealed partial class SoundMixer : IDisposable
{
    /// <summary>Levels are set anew after so many samples, and glide in between.</summary>
    internal const int Chunk = 240;
    private const int MostVoices = 32;
    private const float DuckSeconds = 0.06f,
        ReturnSeconds = 0.5f;

    private readonly Lock m_lock = new();
    private readonly Random m_random;
    private readonly Dictionary<string, Sheet> m_sheets = [];
    private readonly Dictionary<string, CategoryState> m_categories = [];
    private readonly Dictionary<string, float> m_volumes = [];
    private readonly List<SoundPlaying> m_playing = [];
    private long m_now;

    public SoundMixer(AppOptions options)
    {
        IsMuted = options.IsMuted || options.IsHeadless;
        m_random = new Random(options.Seed);
        if (!IsMuted)
            OpenDevice();
    }

    public bool IsMuted { get; }

    /// <summary>Nobody sees the window: what begins meanwhile runs unheard, too.</summary>
    public bool IsHidden { get; set; }

    /// <summary>Somebody takes the samples with <see cref="Mix"/>, as a device would.</summary>
    public bool IsRecorded { get; set; }

    /// <summary>Since <see cref="Record"/>.</summary>
    public SoundRecording? Recording { get; private set; }
    private bool IsHeard => HasDevice || IsRecorded;

    /// <summary>From now on all that would be heard is written into a folder, by the game's clock. Without a device only.</summary>
    public void Record(string folder)
    {
        if (HasDevice)
            throw new InvalidOperationException("a device takes the samples");
        Recording = new SoundRecording(folder);
        IsRecorded = true;
    }

    /// <summary>Makes the cues of a bank playable under a sheet name. False when it can't be read.</summary>
    public bool AddSheet(string sheet, byte[] bank)
    {
        Sheet added;
        try
        {
            added = new Sheet(SoundBank.Read(bank));
        }
        catch (Exception e) when (e is InvalidDataException or EndOfStreamException)
        {
            Log.Error($"sound sheet {sheet}: {e.Message}");
            return false;
        }
        lock (m_lock)
        {
            m_sheets[sheet] = added;
            foreach (SoundCategory category in added.Bank.Categories)
                m_categories.TryAdd(category.Name, new CategoryState(category));
        }
        return true;
    }

    /// <summary>What plays from the sheet goes on to its end.</summary>
    public void RemoveSheet(string sheet)
    {
        lock (m_lock)
            m_sheets.Remove(sheet);
    }

    public bool HasSheet(string sheet)
    {
        lock (m_lock)
            return m_sheets.ContainsKey(sheet);
    }

    /// <summary>Starts a cue. Always returns a playing, also for missing ones.</summary>
    /// <param name="ended">One that the caller has no more use for: it plays the new cue, so that frequent sounds leave nothing to
    /// collect.</param>
    public SoundPlaying Play(string sheetName, int id, SoundStart start = default, SoundPlaying? ended = null)
    {
        lock (m_lock)
        {
            SoundPlaying playing = ended is { IsEnded: true } && !m_playing.Contains(ended) ? ended : new SoundPlaying(m_lock);
            if (!m_sheets.TryGetValue(sheetName, out Sheet? sheet) || sheet.Find(id) is not { } cue)
            {
                Log.Once(LogLevel.Warning, $"no sound {id} in sheet {sheetName}");
                return playing;
            }
            long gap = (long)cue.GapMilliseconds * SoundWave.Rate / 1000;
            if (sheet.LastStarts.TryGetValue(cue.Id, out long last) && m_now - last < gap)
                return playing;
            if (cue.Limit > 0 && !MakeRoomAmongKin(cue, start.Priority))
                return playing;
            sheet.LastStarts[cue.Id] = m_now;
            CategoryState category = m_categories.TryGetValue(cue.Category, out CategoryState? known)
                ? known
                : m_categories[cue.Category] = new CategoryState(new SoundCategory { Name = cue.Category });
            MakeRoom(category);
            float cents = start.PitchCents + cue.RandomCents * (2 * m_random.NextSingle() - 1);
            playing.Begin(sheet, cue, category, start, cue.Pitch + cents / 100, IsHeard);
            m_playing.Add(playing);
            Recording?.Begin(sheetName, cue, playing);
            return playing;
        }
    }

    /// <summary>0..1 for "SE", "BGM", "VOICE" and whatever else banks name; doubled loudness is not twice the number.</summary>
    public void SetCategoryVolume(string category, float volume)
    {
        lock (m_lock)
            m_volumes[category] = Math.Clamp(volume, 0, 1);
    }

    public float GetCategoryVolume(string category)
    {
        lock (m_lock)
            return m_volumes.GetValueOrDefault(category, 1);
    }

    /// <summary>Without a device the sounds run by the game's clock.</summary>
    internal void Update()
    {
        if (IsHeard && Recording is null)
            return;
        m_owed += App.Current.Clock.UnscaledDelta * SoundWave.Rate;
        int count = (int)m_owed;
        m_owed -= count;
        if (Recording is not null)
        {
            if (m_output.Length < count * 2)
                m_output = new float[count * 2];
            Mix(m_output.AsSpan(0, count * 2));
            Recording.Write(m_output.AsSpan(0, count * 2));
            return;
        }
        lock (m_lock)
            Run(default, count);
    }

    private double m_owed;

    /// <summary>Of the same cue the least important gives way, the oldest of several. False when the new one would be that.</summary>
    private bool MakeRoomAmongKin(SoundCue cue, float priority)
    {
        int count = 0;
        SoundPlaying? least = null;
        for (int i = m_playing.Count - 1; i >= 0; i--)
        {
            SoundPlaying old = m_playing[i];
            if (old.Cue != cue || old.IsStopping || old.Status == SoundStatus.Paused)
                continue;
            count++;
            if (least is null || old.Priority <= least.Priority)
                least = old;
        }
        if (count < cue.Limit)
            return true;
        if (least!.Priority > priority)
            return false;
        least.Stop(0.01f);
        return true;
    }

    /// <summary>The oldest of the same category gives way, and beyond all limits the least important of all. A loop stays while something
    /// short can go: nobody would start it again.</summary>
    private void MakeRoom(CategoryState category)
    {
        int ofCategory = 0,
            all = 0;
        SoundPlaying? least = null,
            oldest = null;
        for (int i = m_playing.Count - 1; i >= 0; i--)
        {
            SoundPlaying old = m_playing[i];
            if (old.IsStopping || old.Status == SoundStatus.Paused)
                continue;
            all++;
            if (old.Category == category)
            {
                ofCategory++;
                if (oldest is null || !old.Cue.IsLoop || oldest.Cue.IsLoop)
                    oldest = old;
            }
            if (
                least is null
                || old.Category.Data.Rank < least.Category.Data.Rank
                || old.Category.Data.Rank == least.Category.Data.Rank && (!old.Cue.IsLoop || least.Cue.IsLoop)
            )
                least = old;
        }
        if (category.Data.Voices > 0 && ofCategory >= category.Data.Voices)
            oldest!.Stop(0.01f);
        else if (all >= MostVoices)
            least!.Stop(0.01f);
    }

    /// <summary>Lets all sounds run so many samples on, and adds them to the output if there is one.</summary>
    private void Run(Span<float> output, int count)
    {
        while (count > 0)
        {
            int part = Math.Min(count, Chunk);
            Span<float> here = output.IsEmpty ? default : output[..(part * 2)];
            SetLevels((float)part / SoundWave.Rate);
            foreach (SoundPlaying playing in m_playing)
                playing.Run(Recording is null ? here : Recording.TrackOf(playing.Category.Data.Name, part), part);
            m_playing.RemoveAll(static p => p.IsEnded);
            m_now += part;
            Recording?.EndChunk(here, part);
            if (!output.IsEmpty)
                output = output[(part * 2)..];
            count -= part;
        }
    }

    /// <summary>Each category's level: its own, the player's, and what others push it down.</summary>
    private void SetLevels(float seconds)
    {
        foreach (CategoryState category in m_categories.Values)
            category.IsHeard = false;
        foreach (SoundPlaying playing in m_playing)
            playing.Category.IsHeard |=
                playing.Status == SoundStatus.Playing && m_volumes.GetValueOrDefault(playing.Category.Data.Volume, 1) > 0;
        foreach (CategoryState category in m_categories.Values)
        {
            float down = 0;
            foreach ((string by, float level) in category.Data.Ducked)
                if (level < down && m_categories.TryGetValue(by, out CategoryState? other) && other.IsHeard)
                    down = level;
            category.Duck += (down - category.Duck) * Math.Min(1, 3 * seconds / (down < category.Duck ? DuckSeconds : ReturnSeconds));
            float volume = m_volumes.GetValueOrDefault(category.Data.Volume, 1);
            category.Gain = IsHidden ? 0 : volume * volume * Decibels(category.Data.Level + category.Duck);
        }
    }

    internal static float Decibels(float db) => MathF.Pow(10, db / 20);

    internal sealed class CategoryState(SoundCategory data)
    {
        public SoundCategory Data { get; } = data;
        public bool IsHeard;
        public float Duck,
            Gain;
    }

    /// <summary>A bank with the waves that were decoded so far.</summary>
    internal sealed class Sheet(SoundBank bank)
    {
        public SoundBank Bank { get; } = bank;
        public DecodedWave[] Waves { get; } = [.. bank.Waves.Select(static wave => new DecodedWave(wave))];
        public Dictionary<int, long> LastStarts { get; } = [];

        public SoundCue? Find(int id)
        {
            foreach (SoundCue cue in Bank.Cues)
                if (cue.Id == id)
                    return cue;
            return null;
        }
    }
}

/// <param name="Priority">Among sounds of one cue that are too many, the one with the least goes, or doesn't begin.</param>
/// <param name="Labels">For each selector the label whose layers are heard.</param>
public readonly record struct SoundStart(
    float Volume = 1,
    float FadeInSeconds = 0,
    float StartSeconds = 0,
    int Block = 0,
    float PitchCents = 0,
    float Priority = 0,
    IReadOnlyDictionary<string, string>? Labels = null
);
