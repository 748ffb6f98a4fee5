/*
 * Two kinds of handle carry out the adapter's loads. The bundle handle starts in its constructor:
 * a template found in the shared cache is used at once, otherwise a coroutine takes over. Handles
 * for one path meet in s_asset_cache, where an entry without a template means a load under way, so
 * whoever registers one must fill it or take it out. The resources handle loads within the first
 * reading of HasDone, so its owner has to poll it.
 */
using System.Collections;

namespace Tavrin.Client.Race;

public static partial class RaceAssetBundleAdapter
{
    /// <summary>A load from the scene's bundles. Templates go through the cache, so that each path is loaded once.</summary>
    private sealed class Handle<T> : IHandle
        where T : EngineObject
    {
        private readonly Action<IHandle>? m_on_finished;
        private readonly string m_target_path = "";
        private Routine? m_load_routine;

        public Handle(
            SceneObject scene,
            string bundle_name,
            string asset_path,
            Func<GameObject?, GameObject?>? on_load_finally,
            Action<IHandle>? on_finished
        )
        {
            m_on_finished = on_finished;
            // Without on_load_finally the asset itself is the result: it bypasses the cache, and
            // m_target_path stays empty.
            if (on_load_finally is null)
            {
                Run(LoadAsset(scene, bundle_name, asset_path));
                return;
            }
            m_target_path = bundle_name + "/" + asset_path;
            if (
                s_asset_cache is not null
                && s_asset_cache.GetObject(m_target_path, out object? cached)
                && cached is GameObject template
                && template != null
            )
            {
                Result = on_load_finally(template);
                Finish();
                return;
            }
            Run(LoadTemplate(scene, bundle_name, asset_path, on_load_finally));
        }

        public bool HasDone { get; private set; }
        public object? Result { get; private set; }

        public void Abort()
        {
            if (Result is GameObject made)
                EngineObject.Destroy(made);
            // An entry left empty would keep others waiting for this path; once it is gone, they
            // leave their loop and load for themselves.
            if (s_asset_cache is not null && s_asset_cache.GetObject(m_target_path, out object? cached) && cached is null)
                s_asset_cache.UnRegister(m_target_path);
            Result = null;
            CoroutineHelper.StopStaticCoroutine(m_load_routine);
            m_load_routine = null;
        }

        private void Run(IEnumerator steps)
        {
            Routine started = CoroutineHelper.StartStaticCoroutine(steps);
            // If the steps finish within the start, Finish has already cleared the field, and
            // storing the routine now would leave a finished one behind.
            if (!HasDone)
                m_load_routine = started;
        }

        private void Finish()
        {
            // Set before the callback, so that on_finished sees a finished handle with its Result
            // in place.
            HasDone = true;
            m_load_routine = null;
            m_on_finished?.Invoke(this);
        }

        private IEnumerator LoadAsset(SceneObject scene, string bundle_name, string asset_path)
        {
            // Without a request the handle still finishes, with a null Result: HasDone alone
            // doesn't mean that the asset is there.
            if (scene.LoadFromAssetBundle<T>(bundle_name, asset_path) is { } request)
            {
                while (!request.is_completed)
                    yield return null;
                Result = request.asset.OrNull();
            }
            Finish();
        }

        private IEnumerator LoadTemplate(
            SceneObject scene,
            string bundle_name,
            string asset_path,
            Func<GameObject?, GameObject?> on_load_finally
        )
        {
            GameObject? template = null;
            // Somebody else loads this path: an empty entry stands for it until its template is there.
            while (template is null && s_asset_cache is not null && s_asset_cache.IsRegistered(m_target_path))
            {
                if (!s_asset_cache.GetObject(m_target_path, out object? cached))
                    break;
                template = cached as GameObject;
                if (template is null)
                    yield return null;
            }
            if (template is null && s_asset_cache is not null)
            {
                // Registered before the first yield, so that a handle arriving meanwhile waits
                // instead of loading the same path again.
                s_asset_cache.Register(m_target_path, asset: null);
                if (scene.LoadFromAssetBundle<GameObject>(bundle_name, asset_path) is { } request)
                {
                    while (!request.is_completed)
                        yield return null;
                    template = request.asset.OrNull();
                }
                // A failed load takes its entry out, so a later request can try again. The cache
                // may have been released during the wait, hence the null checks.
                if (template is null)
                    s_asset_cache?.UnRegister(m_target_path);
                else
                    s_asset_cache?.Register(m_target_path, template);
            }
            if (m_load_routine is not null)
                Result = on_load_finally(template);
            Finish();
        }
    }

    /// <summary>A load from what ships with the game. Nothing happens until somebody asks whether it is done.</summary>
    private sealed class Handle_FromResources<T>(string path, Func<GameObject?, GameObject?>? on_load_finally, Action<IHandle>? on_finished)
        : IHandle
        where T : EngineObject
    {
        private bool m_is_executed;

        public object? Result { get; private set; }

        public bool HasDone
        {
            get
            {
                if (m_is_executed)
                    return true;
                // Set before loading, so that a callback which reads HasDone gets true and doesn't
                // start a second load.
                m_is_executed = true;
                T? asset = App.Current.Assets.Load<T>(path);
                Result = on_load_finally is null ? asset : on_load_finally(asset as GameObject);
                on_finished?.Invoke(this);
                return true;
            }
        }

        public void Abort()
        {
            // Counts as executed from now on: if nothing was loaded yet, a later HasDone answers
            // true without loading or calling on_finished.
            m_is_executed = true;
            if (Result is GameObject made)
                EngineObject.Destroy(made);
            Result = null;
        }
    }
}
