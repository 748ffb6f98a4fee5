namespace Tavrin.Client.Race;

/// <summary>From which speed on machines throw up what lies on the floor, and from which speed in full.</summary>
public sealed class MachineEffectDataObject : EngineObject
{
    public const string ResourcePath = "Race/Common/SerializeData/MachineEffectData";

    public enum EffectType
    {
        None,
        Water,
    }

    public sealed class SpeedThresholdData
    {
        [SceneData]
        private float m_min_speed;

        [SceneData]
        private float m_max_speed = 1;
        public float MinSpeed => m_min_speed;
        public float MaxSpeed => m_max_speed;
    }

    [SceneData]
    private SpeedThresholdData m_one_shot_data = new();

    [SceneData]
    private SpeedThresholdData m_loop_data = new();
    public SpeedThresholdData OneShotData => m_one_shot_data;
    public SpeedThresholdData LoopData => m_loop_data;
}

/// <summary>What a scenery's floor does below machines: a cloud when one lands, a trail while it runs.</summary>
public sealed class StageEffectProperty : Component
{
    [SceneData]
    private GameObject m_one_shot_effect = null!;

    [SceneData]
    private GameObject m_loop_effect = null!;

    [SceneData]
    private MachineEffectDataObject.EffectType m_effect_type;

    public RaceEffectManger.MachineEffectData GetData() => new(m_one_shot_effect, m_loop_effect, m_effect_type);
}
