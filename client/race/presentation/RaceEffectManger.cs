/*
 * Keeps one scenery effect and hangs a copy of its loop on the machines handed over.
 * RegisterStageEffect has to come before ReadyMachineEffect, which adds nothing without a stored
 * loop; ClearEffect destroys the copies and makes room for another scenery.
 */
namespace Tavrin.Client.Race;

/// <summary>An effect that a scenery gives to every machine, such as snow behind the wheels.</summary>
public sealed class StageEffectProperty : Component
{
    [SceneData]
    public sealed class StageEffectData
    {
        public GameObject? OneShotEffect, LoopEffect;
        public int EffectType;
    }

    [SceneData] private StageEffectData m_data = new();
    public StageEffectData GetData() => m_data;
}

/// <summary>Effects on the machines of a race.</summary>
public sealed class RaceEffectManger : Component
{
    private StageEffectProperty.StageEffectData? m_stage_effect;
    private readonly List<GameObject> m_effects = [];

    public void ClearEffect()
    {
        m_effects.ForEach(static effect => RaceUtility.DestroyNode(effect));
        m_effects.Clear();
        m_stage_effect = null;
    }

    public void RegisterStageEffect(StageEffectProperty.StageEffectData? data)
    {
        // The first data with an effect wins, and later ones are ignored until ClearEffect.
        if (m_stage_effect is null && (data?.OneShotEffect != null || data?.LoopEffect != null)) m_stage_effect = data;
    }

    public void ReadyMachineEffect(GameObject? machine)
    {
        if (machine != null && m_stage_effect?.LoopEffect is { } effect) m_effects.Add(Instantiate(effect, machine.Transform));
    }
}
