/*
 * Keeps one effect prefab under its own transform and swaps it by id, loading it from an asset
 * bundle. Every change stops the load under way before the next begins, so a late result cannot
 * replace a newer one. The old effect stays visible until the new load has ended. The load is a
 * static coroutine that does not end with this component, which is why OnDestroyed stops it.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>A decoration over the icon of parts from special draws.</summary>
public sealed class IconPartsEffect : Component
{
    private const string kBundlePath = "Assets/Data/Bundle/xxxxx/Menu/PartsEffect",
        kAssetPath = "prefab/PartsEf{0:D4}.prefab";
    private const int kNoneEffectID = 0;

    private Routine? m_load_routine;
    private GameObject? m_icon_effect;

    public int EffectID { get; private set; } = kNoneEffectID;

    public void SetEffect(int effect_id)
    {
        if (effect_id != EffectID)
            Change(effect_id);
    }

    public void ResetEffect() => Change(kNoneEffectID);

    private void Change(int effect_id)
    {
        // Set before the load ends, so SetEffect with the same id does not start it again.
        EffectID = effect_id;
        CoroutineHelper.StopStaticCoroutine(m_load_routine);
        m_load_routine = null;
        if (effect_id <= kNoneEffectID)
            Remove();
        else
            m_load_routine = CoroutineHelper.StartStaticCoroutine(WaitLoadEffect(effect_id));
    }

    private IEnumerator WaitLoadEffect(int effect_id)
    {
        // dialogs lie in a scene that has no bundles of its own
        SceneObject? scene = SceneObject.Of(GameObject) is { AssetBundleStock: not null } holder
            ? holder
            : SceneStock.GetActiveSceneObject();
        AssetBundleFileRequest<GameObject>? request = scene
            .OrNull()
            ?.LoadFromAssetBundle<GameObject>(kBundlePath, string.Format(kAssetPath, effect_id));
        // With no scene or no request there is nothing to wait for, and only the old effect is
        // removed.
        while (request is { is_completed: false })
            yield return null;
        Remove();
        if (request is { is_error: false, asset: { } effect })
            m_icon_effect = Instantiate(effect, Transform);
        m_load_routine = null;
    }

    private void Remove()
    {
        m_icon_effect.OrNull()?.Transform.SetParent(null, keepWorldPlacement: false);
        Destroy(m_icon_effect.OrNull());
        m_icon_effect = null;
    }

    protected override void OnDestroyed() => CoroutineHelper.StopStaticCoroutine(m_load_routine);
}
