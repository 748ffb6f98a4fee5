/*
 * Loads, builds and switches the particles and trails of the special move. LoadAsset requests the
 * data and waits in a coroutine, setupEffect then makes one group per effect, and the rest of the
 * class asks for a stage of the move through enableEffect, which turns groups on and off with
 * Switch. The camera effect stands apart: it is shown and hidden only by attaching it to a
 * camera's node and taking it back. While the groups are null, requests pass without effect.
 */
using System.Collections;

namespace Tavrin.Client.Race;

/// <summary>What is seen of a special move beside the machine itself.</summary>
public sealed class TornadoEffectData : EngineObject
{
    public const string AssetPath = "Data/TornadoEffectData.asset";

    [SceneData]
    private GameObject? m_start_effect,
        m_roll_effect,
        m_end_effect,
        m_camera_effect,
        m_roll_effect_for_root;

    public GameObject? StartEffect => m_start_effect;
    public GameObject? RollEffect => m_roll_effect;
    public GameObject? EndEffect => m_end_effect;
    public GameObject? CameraEffect => m_camera_effect;

    /// <summary>Flies along, but doesn't spin.</summary>
    public GameObject? RollEffectForRoot => m_roll_effect_for_root;
}

/// <summary>The effects are made once, when their data arrives, and only switched afterwards. Until then the move goes without
/// them.</summary>
public sealed partial class TornadoController
{
    /// <summary>
    /// START counts on from DISABLE at -1 and so is 0: START to ROLL_FOR_ROOT are the indices 0 to
    /// 4 into the groups. The two negative values are requests only and must never be used as an
    /// index.
    /// </summary>
    private enum EFFECT
    {
        ABORT = -2,
        DISABLE,
        START,
        ROLL,
        END,
        CAMERA,
        ROLL_FOR_ROOT,
    }

    private sealed record EffectGroup(GameObject? Node, ParticleEffect[] Particles, TrailRenderer[] Trails);

    private EffectGroup[]? m_effects;

    public void LoadAsset()
    {
        if (
            RaceAssetBundleAdapter.RequestLoadAsset<TornadoEffectData>(ResourceUtility.EffectBundleName, TornadoEffectData.AssetPath) is
            { } handle
        )
            CoroutineHelper.StartStaticCoroutine(WaitFor(handle)); // the machine sleeps until the race begins

        IEnumerator WaitFor(IHandle load)
        {
            // The routine doesn't run on this component, so it has to check for itself that the
            // component still exists, both while waiting and before the setup.
            while (this != null && !load.HasDone)
                yield return null;
            if (this != null && load.Result is TornadoEffectData data)
                setupEffect(data);
        }
    }

    private void setupEffect(TornadoEffectData data)
    {
        // Must keep the order of the EFFECT values from START on, since groups are picked by that
        // number.
        m_effects =
        [
            Make(data.StartEffect),
            Make(data.RollEffect),
            Make(data.EndEffect),
            Make(data.CameraEffect),
            Make(data.RollEffectForRoot),
        ];
        m_effects[(int)EFFECT.CAMERA].Node?.SetActive(false);
        // The body may become known before or after the data arrives, so Atttach calls this as
        // well; whichever comes second does the hanging.
        HangRootEffect();
        enableEffect(EFFECT.DISABLE);

        EffectGroup Make(GameObject? template)
        {
            // A missing template gives a group without a node and with empty arrays, so Switch
            // simply finds nothing to do for it.
            GameObject? node = template == null ? null : Instantiate(template, Transform);
            return new EffectGroup(
                node,
                node?.GetComponentsInChildren<ParticleEffect>(includeInactive: true) ?? [],
                node?.GetComponentsInChildren<TrailRenderer>(includeInactive: true) ?? []
            );
        }
    }

    private void HangRootEffect()
    {
        if (m_rigidbody is not null)
            m_effects?[(int)EFFECT.ROLL_FOR_ROOT].Node?.Transform.SetParent(m_rigidbody.Transform, keepWorldPlacement: false);
    }

    private void enableEffect(EFFECT request)
    {
        // START turns on its own group and leaves the others. ROLL turns on both roll groups and
        // lets the start effect play out. END turns on its own and ends the roll. ABORT ends start
        // and roll but leaves END alone, and DISABLE ends all four.
        if (request is EFFECT.DISABLE or EFFECT.ABORT or EFFECT.START)
            Switch(EFFECT.START, request == EFFECT.START);
        if (request is EFFECT.DISABLE or EFFECT.END)
            Switch(EFFECT.END, request == EFFECT.END);
        if (request == EFFECT.START)
            return;
        Switch(EFFECT.ROLL, request == EFFECT.ROLL);
        Switch(EFFECT.ROLL_FOR_ROOT, request == EFFECT.ROLL);
    }

    private void Switch(EFFECT group, bool on)
    {
        if (m_effects?[(int)group] is not { } effects)
            return;
        foreach (ParticleEffect particles in effects.Particles)
        {
            // Particles already in the air live on, as nothing is cleared. The array holds nested
            // systems too, so each is switched by itself and not through its parent.
            particles.Stop(clear: false, withChildren: false);
            if (on)
                particles.Play(withChildren: false);
        }
        foreach (TrailRenderer trail in effects.Trails)
        {
            trail.Enabled = on;
            // Cleared in both directions, so no streak is drawn from where the trail was last
            // used.
            trail.ClearTrail();
        }
    }

    /// <summary>It runs at full speed while the race is in slow motion.</summary>
    public void AttachCameraEffect(Transform parent)
    {
        if (m_effects?[(int)EFFECT.CAMERA] is not { Node: { } node } effects)
            return;
        node.Transform.SetParent(parent, keepWorldPlacement: false);
        node.SetActive(true);
        foreach (ParticleEffect particles in effects.Particles)
            particles.IsUnscaled = true;
        Switch(EFFECT.CAMERA, true);
    }

    public void DettachCameraEffect()
    {
        if (m_effects?[(int)EFFECT.CAMERA].Node.OrNull() is not { } node)
            return;
        node.SetActive(false);
        // Back under the machine, the same node can be attached again later; it is not made anew.
        node.Transform.SetParent(Transform, keepWorldPlacement: false);
    }
}
