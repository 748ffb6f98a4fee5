/*
 * Creates the effect objects of machines below one common node, so that ClearEffect can remove
 * them together. The scenery registers its floor effects through RegisterStageEffect, which must
 * happen before ReadyMachineEffect for a machine to get them. ReadyMachineEffect then copies the
 * templates and hands the copies to a MachineEffectPlayer on the machine.
 */
namespace Tavrin.Client.Race;

/// <summary>Gives every machine of a race its effects: sparks and streaks of its own, and what the scenery's floor throws up.</summary>
public sealed class RaceEffectManger : Component
{
    public sealed record MachineEffectData(GameObject? OneShotEffect, GameObject? LoopEffect, MachineEffectDataObject.EffectType Type);

    private const string OwnEffects = "Race/Common/Prefabs/fx_machine";

    private MachineEffectDataObject? m_effect_data;
    private MachineEffectData? m_stage_effect;
    private GameObject m_root_node = null!;

    protected override void OnCreated()
    {
        m_effect_data = App.Current.Assets.TryLoad<MachineEffectDataObject>(MachineEffectDataObject.ResourcePath);
        m_root_node = new GameObject("MachineEffects");
        m_root_node.Transform.SetParent(Transform, keepWorldPlacement: false);
    }

    /// <summary>The first one stays for the whole scene.</summary>
    public void RegisterStageEffect(MachineEffectData? effect_data)
    {
        // Data with neither effect is passed over, so it doesn't take the place of later data that
        // has one.
        if (m_stage_effect is null && (effect_data?.OneShotEffect != null || effect_data?.LoopEffect != null))
            m_stage_effect = effect_data;
    }

    public void ClearEffect()
    {
        // Goes through a copy of the list, as destroying nodes may change the children.
        foreach (Transform effect in m_root_node.Transform.Children.ToArray())
            RaceUtility.DestroyNode(effect.GameObject);
    }

    public MachineEffectPlayer? ReadyMachineEffect(GameObject? machine_object)
    {
        if (machine_object == null)
            return null;
        // Comes before the check of the floor effects: without those a machine still gets sparks
        // and streaks, though the method returns null.
        if (App.Current.Assets.TryLoad<GameObject>(OwnEffects) is { } own)
            Instantiate(own, m_root_node.Transform).GetComponent<MachineSparks>()?.Follow(machine_object);
        if (m_stage_effect is null || m_effect_data is null)
            return null;
        // A machine that is readied again keeps its player, which is set up with new copies.
        MachineEffectPlayer player = machine_object.GetOrAddComponent<MachineEffectPlayer>();
        player.SetupEffect(m_effect_data, Copy(m_stage_effect.OneShotEffect), Copy(m_stage_effect.LoopEffect));
        return player;

        GameObject? Copy(GameObject? template) => template == null ? null : Instantiate(template, m_root_node.Transform);
    }
}
