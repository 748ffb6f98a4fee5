/*
 * Remembers the best run of each course on the device, as an index of entries plus one file of
 * parts per entry. Recording goes through Register, which finds or creates the entry, makes room
 * at the limit, saves the index and then writes the parts file. Reading goes through Get, which
 * returns a request at once and lets a background read fill it. BestMachineCache holds this logic
 * under a long key, and two sealed classes adapt it to course ids and UGC ids, each with its own
 * folder. An entry and its file belong together, so entries leave through the private Remove,
 * which drops both.
 */
using System.Text.Json;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>The parts with which a course was driven best.</summary>
public sealed class BestMachineSetting
{
    public List<PartsPresetData> m_machine_setting_parts_list = [];
}

/// <summary>One read under way; without a setting when it failed.</summary>
public sealed class BestMachineSettingRequest
{
    public BestMachineSetting? Setting { get; internal set; }
    /// <summary>
    /// Poll this first: it turns true after Setting has been assigned, so a null Setting means
    /// failure only once this is true.
    /// </summary>
    public bool IsCompleted { get; internal set; }
}

/// <summary>An entry of the index.</summary>
public abstract class BestMachineSettingDescription
{
    /// <summary>
    /// Lets the shared code search and create entries without knowing which id they hold; each
    /// subclass maps it onto its own stored id.
    /// </summary>
    internal abstract long Key { get; set; }

    [field: JsonField("m_setting_file_name")]
    public string SettingFileName { get; set; } = "";

    /// <summary>
    /// Changes only when a run is registered, while LastReferencedTime also moves on mere use.
    /// </summary>
    [field: JsonField("m_last_update_date")]
    public long LastUpdateDate { get; set; }

    /// <summary>Last registration or use; the oldest entry goes first.</summary>
    [field: JsonField("m_last_referenced_time")]
    public long LastReferencedTime { get; set; }

    /// <summary>Milliseconds.</summary>
    [field: JsonField("m_race_time")]
    public long RaceTime { get; set; }
}

public class BestMachineBody<TDescription>
{
    public List<TDescription> m_best_machine_infos = [];
}

/// <summary>The best machine of up to 100 courses: an index, and a file of parts for each course.</summary>
public abstract class BestMachineCache<TDescription, TBody> : CacheDataBaseImpl<TBody>
    where TDescription : BestMachineSettingDescription, new()
    where TBody : BestMachineBody<TDescription>, new()
{
    public const int BEST_MACHINE_SETTING_MAX_COUNT = 100;

    private sealed class EachCourseBody
    {
        public BestMachineSetting? m_setting;
    }

    private readonly Dictionary<string, LocalFileWriter> m_writers = [];

    protected override bool IsVolatile => false;
    protected abstract string FOLDER_NAME { get; }

    public int BestMachineSettingMax => BEST_MACHINE_SETTING_MAX_COUNT;
    public int BestMachineSettingCount => Body.m_best_machine_infos.Count;

    /// <summary>
    /// Linear search, which the limit on the index keeps short; null when the course has no entry.
    /// </summary>
    protected TDescription? Find(long key) => Body.m_best_machine_infos.Find(info => info.Key == key);

    /// <summary>None when the course has no setting.</summary>
    protected BestMachineSettingRequest? Get(long key)
    {
        // Three things lead to null: no entry, a file name that PathOf rejects, or a parts file
        // that is no longer there.
        if (Find(key) is not { } info || PathOf(info.SettingFileName) is not { } path || !FileIO.IsExistFilePath(path))
            return null;
        var request = new BestMachineSettingRequest();
        Operation<BestMachineSetting?> reading = App.Current.Background.Run(() => Read(path));
        // The tuple assigns from left to right, so Setting is in place before IsCompleted tells a
        // polling caller to look at it.
        reading.Completed += () => (request.Setting, request.IsCompleted) = (reading.Result, true);
        return request;
    }

    /// <summary>
    /// Replaces what is stored without comparing race_time, so the caller decides whether a run is
    /// the best. A known course keeps its file name, and its parts file is overwritten.
    /// </summary>
    protected void Register(long key, List<PartsPresetData> parts, long race_time)
    {
        List<TDescription> infos = Body.m_best_machine_infos;
        if (Find(key) is not { } info)
        {
            // Only a new course needs room. With 100 entries the one with the smallest
            // LastReferencedTime goes, leaving 99, and the new one makes 100 again; a longer index
            // from the file is cut down by the same loop.
            while (infos.Count >= BEST_MACHINE_SETTING_MAX_COUNT)
                Remove(infos.MinBy(i => i.LastReferencedTime)!);
            infos.Add(info = new TDescription { Key = key, SettingFileName = CreateFileName() });
        }
        info.LastUpdateDate = info.LastReferencedTime = TimeUtility.GetNowUnixTime();
        info.RaceTime = race_time;
        Save();
        WriterOf(info.SettingFileName)
            .Save(Json.Write(new EachCourseBody { m_setting = new BestMachineSetting { m_machine_setting_parts_list = parts } }));
    }

    /// <summary>
    /// Protects the entry from early eviction; LastUpdateDate and RaceTime stay as they are, and an
    /// unknown key causes no save.
    /// </summary>
    protected void MarkUsed(long key)
    {
        if (Find(key) is not { } info)
            return;
        info.LastReferencedTime = TimeUtility.GetNowUnixTime();
        Save();
    }

    protected void Remove(long key)
    {
        if (Find(key) is not { } info)
            return;
        Remove(info);
        Save();
    }

    /// <summary>
    /// Doesn't save the index, so that several entries can go in a row; Register and the keyed
    /// Remove call Save afterwards. A name that PathOf rejects has no file to delete, but its entry
    /// still goes.
    /// </summary>
    private void Remove(TDescription info)
    {
        Body.m_best_machine_infos.Remove(info);
        if (PathOf(info.SettingFileName) is not null)
            WriterOf(info.SettingFileName).Delete();
    }

    /// <summary>
    /// Keeps one writer per file name, so writing and deleting the same file go through the same
    /// object.
    /// </summary>
    private LocalFileWriter WriterOf(string name) =>
        m_writers.TryGetValue(name, out LocalFileWriter? writer) ? writer : m_writers[name] = new LocalFileWriter(() => PathOf(name)!);

    public void DiscardAll() => Discard();

    public override void Discard()
    {
        // Walks over a copy because Remove changes the list, which would break the enumeration.
        // The files go before base.Discard, while the entries that name them are still at hand.
        foreach (TDescription info in Body.m_best_machine_infos.ToArray())
            Remove(info);
        base.Discard();
    }

    private string CreateFileName()
    {
        string name;
        // GetRandomFileName gives eight characters, a dot and three more; the first eight are
        // letters and digits only, as PathOf demands. A name already in use is drawn again, so two
        // courses don't share a file.
        do name = Path.GetRandomFileName()[..8];
        while (FileIO.IsExistFilePath(PathOf(name)!));
        return name;
    }

    // A name comes out of a file, so it must not lead elsewhere.
    private string? PathOf(string name) =>
        name.Length > 0 && name.All(char.IsAsciiLetterOrDigit) ? FileIO.CreateFilePath($"{FOLDER_NAME}/{name}") : null;

    /// <summary>
    /// Runs in the background. Malformed JSON, or a JSON null, ends as a null result, which the
    /// caller sees as a completed request without a setting.
    /// </summary>
    private static BestMachineSetting? Read(string path)
    {
        try
        {
            return Json.Read<EachCourseBody>(FileIO.ReadFileStringPath(path))?.m_setting;
        }
        catch (JsonException)
        {
            return null;
        }
    }
}

/// <summary>Best machines of the game's own courses.</summary>
public sealed class CacheDataBestMachine
    : BestMachineCache<CacheDataBestMachine.CacheDataBestMachineSettingDescription, CacheDataBestMachine.CacheDataBestMachineBody>
{
    public sealed class CacheDataBestMachineBody : BestMachineBody<CacheDataBestMachineSettingDescription>;

    public sealed class CacheDataBestMachineSettingDescription : BestMachineSettingDescription
    {
        [field: JsonField("m_course_id")]
        public int CourseId { get; set; }

        internal override long Key
        {
            get => CourseId;
            // The narrowing loses nothing, because the keys set by Register come from the int of
            // Record.
            set => CourseId = (int)value;
        }
    }

    protected override string LOCAL_CACHE_PATH => "0c200371cbf8b1643a1e31499210d29d";
    protected override string FOLDER_NAME => "d50ef8db5e8f1c842b75012a0d10ae2f";

    public CacheDataBestMachineSettingDescription? GetBestMachineSettingDescription(int course_id) => Find(course_id);

    public BestMachineSettingRequest? GetBestMachineSetting(int course_id) => Get(course_id);

    public void Record(int course_id, List<PartsPresetData> parts, long race_time) => Register(course_id, parts, race_time);

    public void Touch(int course_id) => MarkUsed(course_id);

    /// <summary>
    /// The cast picks the inherited Remove(long); with a plain int this method would call itself
    /// without end.
    /// </summary>
    public void Remove(int course_id) => Remove((long)course_id);
}

/// <summary>Best machines of courses made by players.</summary>
public sealed class CacheDataBestMachineUgc
    : BestMachineCache<
        CacheDataBestMachineUgc.CacheDataBestMachineUgcSettingDescription,
        CacheDataBestMachineUgc.CacheDataBestMachineUgcBody
    >
{
    public sealed class CacheDataBestMachineUgcBody : BestMachineBody<CacheDataBestMachineUgcSettingDescription>;

    public sealed class CacheDataBestMachineUgcSettingDescription : BestMachineSettingDescription
    {
        [field: JsonField("m_ugc_id")]
        public long UgcId { get; set; }

        internal override long Key
        {
            get => UgcId;
            set => UgcId = value;
        }
    }

    protected override string LOCAL_CACHE_PATH => "27220339dc22eee4d84f2d935adad377";
    protected override string FOLDER_NAME => "57be28e890e049d449a5068d799368f5";

    public CacheDataBestMachineUgcSettingDescription? GetBestMachineUgcSettingDescription(long ugc_id) => Find(ugc_id);

    public BestMachineSettingRequest? GetBestMachineUgcSetting(long ugc_id) => Get(ugc_id);

    public void Record(long ugc_id, List<PartsPresetData> parts, long race_time) => Register(ugc_id, parts, race_time);

    public void Touch(long ugc_id) => MarkUsed(ugc_id);

    /// <summary>
    /// Hides the protected method of the same signature to make it public; without "base." it would
    /// call itself.
    /// </summary>
    public new void Remove(long ugc_id) => base.Remove(ugc_id);
}
