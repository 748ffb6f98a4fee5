using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public enum LotteryStoryEndFade : byte
{
    WhiteEnd,
    WhiteOut,
}

/// <summary>What the film of a draw is made of: stories, racers, who stands on which lane, shakes, effects and lids.</summary>
public sealed class LotteryMovieData : EngineObject
{
    [SceneData]
    private List<RacerGroupData> m_racer_group_list = [];

    [SceneData]
    private List<CastLinkGroup> m_cast_link_group_list = [];

    [SceneData]
    private List<LotteryStoryData> m_story_list = [];

    [SceneData]
    private List<CameraShakeParameter> m_camera_shake_param_list = [];

    [SceneData]
    private List<ObjectGroupEffect> m_object_group_effect_list = [];

    [SceneData]
    private List<ShutterGroupData> m_shutter_group_list = [];

    public List<RacerGroupData> RacerGroupList => m_racer_group_list;
    public List<CastLinkGroup> CastLinkGroupList => m_cast_link_group_list;
    public List<LotteryStoryData> LotteryStoryList => m_story_list;
    public List<CameraShakeParameter> CameraShakeParameterList => m_camera_shake_param_list;
    public List<ObjectGroupEffect> ObjectFxLinkGroupList => m_object_group_effect_list;
    public List<ShutterGroupData> ShutterGroupList => m_shutter_group_list;

    /// <summary>One film, ready to be staged.</summary>
    public sealed record Data(
        string[] CutList,
        string StateSuffix,
        int BGMID,
        LotteryStoryEndFade EndFadeType,
        int GroupID,
        byte StartID,
        byte EnvMapID,
        RacerCastData[] RacerCastList,
        ShutterGroupData? ShutterGroup
    );

    public readonly record struct RacerCastData(int LaneNo, RacerData? Racer);

    /// <summary>The first story that the draw is good enough for; stories stand from the finest to the plainest, and by rising
    /// weight.</summary>
    public Data? GetMovieData(byte rarity, byte pickup, byte weight, byte pattern)
    {
        if (
            m_story_list.Find(story => rarity >= story.Rarity && pickup == story.Pickup && story.Weight >= weight) is not { } chosen
            || m_racer_group_list.Find(group => group.GroupID == pattern) is not { } racers
            || m_cast_link_group_list.Find(group => group.GroupID == chosen.CastLinkGroupID) is not { } links
        )
            return null;
        return new Data(
            [.. chosen.CutList],
            racers.StateSuffix,
            chosen.BGMID,
            chosen.EndFadeType,
            racers.GroupID,
            chosen.StartID,
            chosen.EnvMapID,
            [
                .. links.CastLinkList.Select(link => new RacerCastData(
                    link.LaneNo,
                    racers.RacerList.Find(racer => racer.RacerID == link.RacerID).DeepClone()
                )),
            ],
            m_shutter_group_list.Find(group => group.ID == chosen.ShutterGroupID)
        );
    }
}

[SceneData]
public sealed class LotteryStoryData
{
    public int ID;

    /// <summary>The least that the best drawn item must be.</summary>
    public byte Rarity;
    public byte Pickup;

    /// <summary>Of a hundred draws, up to here.</summary>
    public byte Weight;
    public byte StartID;
    public byte ShutterGroupID;
    public byte EnvMapID;
    public byte CastLinkGroupID;
    public int BGMID;
    public LotteryStoryEndFade EndFadeType;
    public List<string> CutList = [];
}

[SceneData]
public sealed class RacerGroupData
{
    public int GroupID;

    /// <summary>Cuts of this group's own are called like the others, with this behind.</summary>
    public string StateSuffix = "";
    public List<RacerData> RacerList = [];
}

[SceneData]
public sealed class RacerData
{
    public int RacerID;

    /// <summary>The machine's record as the server would write it.</summary>
    public string MachineText = "";
    public float AdjustOffsetY;
    public float AdjustOffsetZ;
    private Machine? m_machine_data;

    public Machine? MachineData => m_machine_data ??= MachineText.Length == 0 ? null : Protocol.Json.Read<Machine>(MachineText);
}

[SceneData]
public sealed class CastLinkGroup
{
    public int GroupID;
    public List<CastLink> CastLinkList = [];
}

/// <summary>Who stands on a lane.</summary>
[SceneData]
public sealed class CastLink
{
    public int LaneNo;
    public int RacerID;
}

[SceneData]
public sealed class CameraShakeParameter
{
    public int ID;
    public float Duration;
    public float AmplitudeGain;
    public float FrequencyGain;
    public bool IsDecay;
}

/// <summary>Effects that follow racers, switched together.</summary>
[SceneData]
public sealed class ObjectGroupEffect
{
    public int ID;
    public List<ObjectEffectLink> DataList = [];
}

[SceneData]
public sealed class ObjectEffectLink
{
    public int CastID;
    public int EffectID;

    /// <summary>0 = for every group of racers.</summary>
    public int RestrictRacerGroup;
}

/// <summary>Small numbers for ready-made objects.</summary>
public sealed class LotteryObjectDictionary : EngineObject
{
    [SceneData]
    public sealed class ObjectData
    {
        public short ID;
        public GameObject? Node;
    }

    [SceneData]
    private List<ObjectData> m_object_list = [];
    public List<ObjectData> ObjectList => m_object_list;

    public GameObject? GetObject(short id) => m_object_list.Find(entry => entry.ID == id)?.Node;
}
