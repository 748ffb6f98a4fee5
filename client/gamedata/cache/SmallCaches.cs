/*
 * Holds small independent caches, each a body class with the stored fields and a thin typed access
 * to it through Body. Plain setters and most changes only touch memory, so the caller has to Save;
 * CountUp and Reset save by themselves, and the banner history raises IsDirty to ask for it. The
 * web page id has an order to keep: it is 0 until Initialize or Reset has drawn one.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>The last reminder counters.</summary>
public sealed class CacheDataReminder : CacheDataBaseImpl<CacheDataReminder.CacheDataReminderDataType>
{
    public sealed class CacheDataReminderDataType
    {
        public List<Reminder> data = [];
    }

    protected override string LOCAL_CACHE_PATH => "f559ad25482b54a4d902fb9e421aa571";
    public List<Reminder> Data
    {
        get => Body.data;
        set => Body.data = value;
    }

    /// <summary>The player has done what this one hints at. Before it was shown for the first time nobody counts.</summary>
    public void CountUp(int id)
    {
        // The list and its records are checked for null before use. An id without a record changes
        // nothing and causes no save.
        if (Data?.Find(record => record?.reminderId == id) is not { } reminder)
            return;
        reminder.count++;
        Save();
    }
}

/// <summary>The versions that server and web pages had last time.</summary>
public sealed class CacheDataVersion : CacheDataBaseImpl<CacheDataVersion.VersionBody>
{
    public sealed class VersionBody
    {
        public int m_server_version,
            m_web_server_version;
    }

    protected override string LOCAL_CACHE_PATH => "953ba65365ca3b44893c14deea0d1763";
    public int ServerVersion
    {
        get => Body.m_server_version;
        set => Body.m_server_version = value;
    }
    public int WebServerVersion
    {
        get => Body.m_web_server_version;
        set => Body.m_web_server_version = value;
    }
}

/// <summary>The player's racer name.</summary>
public sealed class CacheDataUserName : CacheDataBaseImpl<CacheDataUserName.UserNameBody>
{
    public sealed class UserNameBody
    {
        public string m_user_name = "";
    }

    protected override string LOCAL_CACHE_PATH => "d534d8f4dd43d4b41b45d449d92ccc6c";
    public string UserName
    {
        get => Body.m_user_name;
        set => Body.m_user_name = value;
    }
}

/// <summary>The course that is being edited.</summary>
public sealed class CacheDataCourseEditBackup : CacheDataBaseImpl<CacheDataCourseEditBackup.CourseEditBackupBody>
{
    public sealed class CourseEditBackupBody
    {
        public Course? m_backup;
        public bool m_is_new_board;
    }

    protected override string LOCAL_CACHE_PATH => "1b042a06bdc13fd44ad7c2f4e1fdd256";
    protected override bool IsVolatile => false;
    public Course? Course
    {
        get => Body.m_backup;
        set => Body.m_backup = value;
    }

    /// <summary>It was begun with an empty board and never saved.</summary>
    public bool IsNewBoard
    {
        // Independent of Course: setting one leaves the other as it was, so a caller that replaces
        // the backup has to set both.
        get => Body.m_is_new_board;
        set => Body.m_is_new_board = value;
    }
}

/// <summary>Items of the course editor whose "new" mark was seen.</summary>
public sealed class CacheDataCourseEditNew : CacheDataBaseImpl<CacheDataCourseEditNew.CourseEditNewBody>
{
    public sealed class CourseEditNewBody
    {
        /// <summary>
        /// Two lists, because a section and a shop item may carry the same number and must be
        /// marked separately.
        /// </summary>
        public List<int> m_section_ids = [],
            m_shop_contents_ids = [];
    }

    protected override string LOCAL_CACHE_PATH => "392555c1ae0a225479d1f2f8b9700328";
    protected override bool IsVolatile => false;

    public bool Contains(int section_id) => Body.m_section_ids.Contains(section_id);

    public void Add(int section_id)
    {
        // Keeps each id in the list once, however often its mark is seen.
        if (!Contains(section_id))
            Body.m_section_ids.Add(section_id);
    }

    public bool ContainsShop(int contents_id) => Body.m_shop_contents_ids.Contains(contents_id);

    public void AddShop(int contents_id)
    {
        if (!ContainsShop(contents_id))
            Body.m_shop_contents_ids.Add(contents_id);
    }
}

/// <summary>Banners that the player doesn't want to see again.</summary>
public sealed class CacheDataNotificationDialogHistory : CacheDataBaseImpl<CacheDataNotificationDialogHistory.CacheDataNotificationBody>
{
    public sealed class CacheDataNotificationBody
    {
        public List<ChoseDontShowDescription> m_list = [];
    }

    /// <summary>
    /// These four values together identify a banner; IsShow compares them all.
    /// </summary>
    public sealed class ChoseDontShowDescription
    {
        public string image = "";
        public int banner_id;
        /// <summary>
        /// Held as uint, so Add and IsShow cast the banner's times in the same way; comparing
        /// uncast values could miss a match.
        /// </summary>
        public uint opened_date,
            closed_date;
    }

    protected override string LOCAL_CACHE_PATH => "22c370c08ee4a9c4e92973bbe369a126";
    protected override bool IsVolatile => false;

    /// <summary>Something was added; who saves clears it.</summary>
    public bool IsDirty { get; set; }

    /// <summary>
    /// Null is accepted and leaves IsDirty alone, so nothing is saved for it.
    /// </summary>
    public void Add(Banner? banner)
    {
        if (banner is null)
            return;
        Body.m_list.Add(
            new ChoseDontShowDescription
            {
                image = banner.image,
                banner_id = banner.bannerId,
                opened_date = (uint)banner.openedTime,
                closed_date = (uint)banner.closedTime,
            }
        );
        IsDirty = true;
    }

    /// <summary>
    /// True unless all four values match a stored entry. The same banner id with a new image or
    /// another period therefore shows again.
    /// </summary>
    public bool IsShow(Banner banner) =>
        !Body.m_list.Exists(one =>
            one.image == banner.image
            && one.banner_id == banner.bannerId
            && one.opened_date == (uint)banner.openedTime
            && one.closed_date == (uint)banner.closedTime
        );

    public void DiscardExpiredData()
    {
        long now = TimeUtility.GetNowUnixTime();
        // An entry whose closing time equals now still stays. Removing entries doesn't set
        // IsDirty.
        Body.m_list.RemoveAll(one => one.closed_date < now);
    }
}

/// <summary>Makes the addresses of web pages differ, so that they are fetched anew.</summary>
public sealed class CacheDataIDForWebViewCache : CacheDataBaseImpl<CacheDataIDForWebViewCache.CacheDataIDForWebViewCacheBody>
{
    public sealed class CacheDataIDForWebViewCacheBody
    {
        public int id;
    }

    protected override string LOCAL_CACHE_PATH => "62b97bd3345c88544b37a32cc40cbee0";
    public int ID => Body.id;

    /// <summary>
    /// Works because Initialize never draws 0, which is what a fresh body holds.
    /// </summary>
    public bool IsInitialized() => Body.id != 0;

    /// <summary>Never the id held before, nor 0.</summary>
    public void Initialize()
    {
        int before = Body.id;
        // The upper bound is exclusive and the lower is 1, so 0 can't come out; the loop draws
        // again on the old id. With 57 before, any other number from 1 up may follow.
        do Body.id = MathUtility.Random.Next(1, int.MaxValue);
        while (Body.id == before);
    }

    public void Reset()
    {
        // The old id is carried across Discard so that Initialize can compare with it; without
        // this the new id could equal the one that pages were last fetched with.
        int before = Body.id;
        Discard();
        Body.id = before;
        Initialize();
        Save();
    }
}
