/*
 * Stores a level per stage, listing only stages with a level other than 0, and brings lists of the
 * first form up to date when they are read. GetLevel and SetInfo both go through StageInfoList,
 * whose getter does that conversion. No method here calls Save itself.
 */
namespace Tavrin.Client.GameData;

/// <summary>Levels at which the player left the stages of the world maps.</summary>
public sealed class CacheDataWorld : CacheDataBaseImpl<CacheDataWorld.CacheDataWorldDataType>
{
    public sealed class CacheDataWorldDataType
    {
        public List<StageInfo> m_stage_info_list = [];
        public int m_version;
    }

    public sealed class StageInfo
    {
        public int m_stage_id;
        public byte m_level;
    }

    protected override string LOCAL_CACHE_PATH => "185b4c81874a77f4196dd37be267e8e5";
    public int Version
    {
        get => Body.m_version;
        set => Body.m_version = value;
    }

    public List<StageInfo> StageInfoList
    {
        get
        {
            // Happens once, as the version then becomes 1. For stage 100005 the default is 20, so
            // an entry at 20 goes and one at 21 stays.
            if (Body.m_version < 1)
            {
                // The first form also listed stages at their default level.
                Body.m_stage_info_list.RemoveAll(info => info.m_level == 0 || info.m_level == DefaultLevelOf(info.m_stage_id));
                Body.m_version = 1;
            }
            return Body.m_stage_info_list;
        }
        set => Body.m_stage_info_list = value;
    }

    public byte GetLevel(int stage_id) => StageInfoList.Find(info => info.m_stage_id == stage_id)?.m_level ?? 0;

    /// <summary>Level 0 forgets the stage.</summary>
    public void SetInfo(int stage_id, byte level)
    {
        // Taking the list from the property runs the conversion before the change; otherwise a new
        // entry at its default level would be dropped by the next read.
        List<StageInfo> list = StageInfoList;
        int at = list.FindIndex(info => info.m_stage_id == stage_id);
        if (at < 0)
        {
            if (level != 0)
                list.Add(new StageInfo { m_stage_id = stage_id, m_level = level });
        }
        else if (level == 0)
            list.RemoveAt(at);
        else
            list[at].m_level = level;
    }

    /// <summary>
    /// Integer division groups the ids: 100000 to 199999 give 20, 200000 to 299999 give 10, others
    /// 0.
    /// </summary>
    private static int DefaultLevelOf(int stage_id) =>
        (stage_id / 100_000) switch
        {
            1 => 20,
            2 => 10,
            _ => 0,
        };
}
