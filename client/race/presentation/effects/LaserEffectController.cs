/*
 * Runs the trail and the awakening flare of one machine, and registers its laser parts for the
 * glow in each update. Instantiate starts loading the effect data and returns at once, so Play may
 * come before the data. Load then calls SetUp, which makes both effects in a stopped state, and
 * starts the trail if Play was called meanwhile. InvokeAwakeningEffect lights the flare, and
 * OnUpdate puts it out when its time is used up.
 */
using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The light trail of a machine with laser parts, and its flare while one of their skills is awake.</summary>
public sealed class LaserEffectController : Component
{
    private const int kAwakening = 0,
        kNormalTrail = 1,
        kEffectCount = 2;

    /// <summary>
    /// Both arrays are null when the data has no template for the effect; StartEffect then returns
    /// false.
    /// </summary>
    private readonly record struct EffectData(ParticleEffect[]? Particles, TrailRenderer[]? Trails);

    private Routine? m_load_routine;
    private LaserEffectData? m_laser_effect_data;
    private readonly EffectData[] m_effect = new EffectData[kEffectCount];
    private readonly List<Renderer> m_laser_parts_list = [];
    private readonly List<LaserEffectColorTag> m_effect_color_list = [];
    /// <summary>
    /// m_is_playing also remembers a Play that came before the data was loaded.
    /// </summary>
    private bool m_is_awakening,
        m_is_playing;
    /// <summary>
    /// Seconds left for the flare; they run down only while m_is_awakening is set.
    /// </summary>
    private float m_awakening_life;
    private Color m_base_effect_color = Color.Black,
        m_awakening_effect_color = Color.Black;

    public static LaserEffectController? Instantiate(
        Transform parent_transform,
        int lane_no,
        LaserPartsRenderer[]? laser_parts_renderers,
        LaserEffectColorTag[]? laser_effect_color_tags
    )
    {
        // Null tells the caller that this machine gets no laser effect.
        if (laser_parts_renderers is not { Length: > 0 } || laser_effect_color_tags is null)
            return null;
        IHandle? load = RaceAssetBundleAdapter.RequestLoadAsset<LaserEffectData>(
            ResourceUtility.EffectBundleName,
            LaserEffectData.AssetPath
        );
        if (load is null)
            return null;
        var node = new GameObject("LaserEffect");
        node.Transform.SetParent(parent_transform, keepWorldPlacement: false);
        node.Transform.SetLocalPositionAndRotation(Vector3.Zero, Quaternion.Identity);
        LaserEffectController controller = node.AddComponent<LaserEffectController>();
        Routine started = CoroutineHelper.StartStaticCoroutine(
            controller.Load(load, lane_no, laser_parts_renderers, laser_effect_color_tags)
        );
        // If the asset is already there, Load can run to its end inside the start call. Storing
        // the routine then would bring back a finished one after Load has cleared the field.
        if (!started.IsOver)
            controller.m_load_routine = started;
        return controller;
    }

    private IEnumerator Load(IHandle load, int lane_no, LaserPartsRenderer[] parts, LaserEffectColorTag[] tags)
    {
        while (!load.HasDone)
            yield return null;
        m_load_routine = null;
        // Without usable data SetUp doesn't run: the parts stay as they are, and Play and Stop
        // find nothing to act on.
        if (load.Result is not LaserEffectData data)
            yield break;
        SetUp(data, lane_no, parts, tags);
        if (m_is_playing)
            StartEffect(kNormalTrail, m_base_effect_color, color_only: false);
    }

    internal void SetUp(LaserEffectData data, int lane_no, LaserPartsRenderer[] parts, LaserEffectColorTag[] tags)
    {
        m_laser_effect_data = data;
        foreach (LaserPartsRenderer part in parts)
        {
            if (part.GetRenderer() is { } renderer)
                m_laser_parts_list.Add(renderer);
            part.Enabled = false; // from now on they are registered here
        }
        // The first tag of a position wins; later ones for the same position are ignored.
        foreach (LaserEffectColorTag tag in tags)
            if (!m_effect_color_list.Exists(known => known.SettingPosition == tag.SettingPosition))
                m_effect_color_list.Add(tag);
        // Lanes count from 1, so lane 3 takes ColorList[2]. A lane outside the list gets black.
        Color lane_color = lane_no >= 1 && lane_no <= data.ColorList.Length ? data.ColorList[lane_no - 1] : Color.Black;
        m_base_effect_color = m_awakening_effect_color = EffectColor(
            lane_color,
            m_effect_color_list.ConvertAll(static tag => tag.SettingPosition)
        );
        m_effect[kAwakening] = Make(data.AwakeningEffect);
        m_effect[kNormalTrail] = Make(data.TrailEffect);
        // Templates may start by themselves when they are made, so both effects are silenced until
        // Play.
        StopAll();
    }

    private EffectData Make(GameObject? template)
    {
        if (template == null)
            return default;
        GameObject made = EngineObject.Instantiate(template, Transform);
        return new EffectData(
            made.GetComponentsInChildren<ParticleEffect>(includeInactive: true),
            made.GetComponentsInChildren<TrailRenderer>(includeInactive: true)
        );
    }

    /// <summary>The colour of the part that comes first by the list of positions; the fallback when it has none.</summary>
    private Color EffectColor(Color fallback, List<int> positions)
    {
        int best = 0,
            best_priority = int.MaxValue;
        // The lowest priority number wins, and on a tie the later position does: priorities 3, 1,
        // 1 choose the third. Position 0 stands for none found, so it leads to the fallback.
        foreach (int position in positions)
            if (m_laser_effect_data!.GetPositionPriority(position) is var priority && priority <= best_priority)
            {
                best = position;
                best_priority = priority;
            }
        return best == 0 ? fallback : m_effect_color_list.Find(tag => tag.SettingPosition == best)?.EffectColor ?? fallback;
    }

    /// <summary>
    /// Returns whether there is anything to show. With color_only a running effect is only tinted
    /// and doesn't begin again.
    /// </summary>
    private bool StartEffect(int index, Color color, bool color_only)
    {
        EffectData effect = m_effect[index];
        foreach (ParticleEffect particles in effect.Particles ?? [])
        {
            particles.Tint = color;
            if (color_only)
                continue;
            // Old particles are cleared so that the effect starts from nothing. Children are left
            // out because the array already holds them.
            particles.Stop(clear: true, withChildren: false);
            particles.Play(withChildren: false);
        }
        foreach (TrailRenderer trail in effect.Trails ?? [])
        {
            // The trail keeps its own transparency and takes only the hue.
            trail.Color = color with { A = trail.Color.A };
            if (color_only)
                continue;
            // Cleared before it is shown, or a streak could join the old place to the new one.
            trail.ClearTrail();
            trail.Enabled = true;
        }
        return effect.Particles is not null || effect.Trails is not null;
    }

    private void StopEffect(int index)
    {
        // Particles already in the air live out their time, while trails vanish at once.
        foreach (ParticleEffect particles in m_effect[index].Particles ?? [])
            particles.Stop(clear: false, withChildren: false);
        foreach (TrailRenderer trail in m_effect[index].Trails ?? [])
            trail.Enabled = false;
    }

    private void StopAll()
    {
        for (int i = 0; i < kEffectCount; i++)
            StopEffect(i);
        m_awakening_life = 0;
        m_awakening_effect_color = m_base_effect_color;
    }

    public void Play()
    {
        StartEffect(kNormalTrail, m_base_effect_color, color_only: false);
        m_is_playing = true;
    }

    public void Restart()
    {
        StopAll();
        Play();
    }

    public void Stop()
    {
        StopAll();
        m_is_playing = false;
    }

    /// <summary>
    /// Ends only the particles; trails stay visible and m_is_playing keeps its value.
    /// </summary>
    public void StopForCourseOut()
    {
        foreach (EffectData effect in m_effect)
        foreach (ParticleEffect particles in effect.Particles ?? [])
            particles.Stop(clear: false, withChildren: false);
    }

    /// <summary>A second awakening makes the first one last longer.</summary>
    public void InvokeAwakeningEffect(float life_time, List<int> awakening_position_ids)
    {
        // Time adds up: 2 seconds left plus 3 new ones make 5.
        m_awakening_life += life_time;
        if (m_laser_effect_data is null)
            return;
        // The present flare colour is the fallback, so an awakening without a matching tag doesn't
        // change it.
        m_awakening_effect_color = EffectColor(m_awakening_effect_color, awakening_position_ids);
        // StartEffect runs in either case, as |= evaluates both sides. A flare that is already
        // burning is only recoloured.
        m_is_awakening |= StartEffect(kAwakening, m_awakening_effect_color, m_is_awakening);
    }

    protected override void OnUpdate()
    {
        if (m_is_awakening && (m_awakening_life -= App.Current.Clock.Delta) <= 0)
        {
            m_is_awakening = false;
            m_awakening_life = 0;
            StopEffect(kAwakening);
        }
        // Needed in each update, because the render system empties its list when a camera reads
        // it.
        LaserBloomRenderSystem.RegisterRenderers(m_laser_parts_list);
    }

    /// <summary>
    /// The loading routine is static and could otherwise go on to set up a destroyed controller.
    /// </summary>
    protected override void OnDestroyed() => CoroutineHelper.StopStaticCoroutine(m_load_routine);
}
