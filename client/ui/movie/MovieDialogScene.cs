/*
 * Plays the film named in SceneArgs through a YoutubePlayer and closes the scene when the player
 * reports an end. OnClose only stops the player, whose report then leads to onMovieStop; a flick
 * upwards slides the picture out first. The touch effect of the resident scene is off meanwhile
 * and gets its earlier setting back.
 */
using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>A film over the screen. It ends by itself or on a flick upwards.</summary>
[SceneBehaviour]
public sealed class MovieDialogScene : Component
{
    public sealed class SceneArgs
    {
        public URLList.Destination MovieID;
        public Action? OnFinished;
        public int InitialVolume;
        public bool IsSpecial;
    }

    /// <summary>
    /// The least upward share of a flick's direction, about 45 degrees around straight up: (1, 2)
    /// has 0.89 and passes, (2, 1) has 0.45 and doesn't.
    /// </summary>
    private const float FLICK_TIME = 0.3f,
        STEEP = 0.707f;

    [SceneData]
    private YoutubePlayer m_movie_player = null!;

    private SceneObject m_scene_object = null!;
    private TouchEffect? m_touch_effect;
    private bool m_is_wait_flick,
        m_is_backup_touch_enabled;

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject target_scene, object?[] args)
    {
        m_scene_object = target_scene;
        if (args.FirstOrDefault() is not SceneArgs arg)
        {
            target_scene.CloseSelfScene();
            return;
        }
        // Added before Play, which can fail at once and close the scene.
        target_scene.OnFinished.AddListener(_ => arg.OnFinished?.Invoke());
        m_touch_effect = SceneStock.GetSceneObject(SceneID.Resident)?.GetComponentInChildren<TouchEffect>(includeInactive: true);
        if (m_touch_effect is not null)
        {
            m_is_backup_touch_enabled = m_touch_effect.IsEnable;
            m_touch_effect.IsEnable = false;
        }
        CacheDataVersion version = CacheDataHolder.Version;
        string address =
            $"{URLList.Load().GetURL(arg.MovieID)}?serverVersion={version.ServerVersion}&webVersion={version.WebServerVersion}";
        if (m_movie_player.Play(address, onMovieStop, use_thumbnail: false, arg.InitialVolume))
            m_movie_player.SetFlickEvent(onFlickEvent);
        else
            onMovieStop(true);
    }

    public void OnClose() => m_movie_player.Stop();

    private void onFlickEvent(Vector2 way)
    {
        // Zero is sorted out first, because normalizing it gives no usable number.
        if (way == Vector2.Zero || Vector2.Normalize(way).Y < STEEP)
            return;
        // No further flick may start a second slide.
        m_movie_player.SetFlickEvent(null);
        StartRoutine(FlickOut());
    }

    private IEnumerator FlickOut()
    {
        // While this is set, onMovieStop ignores the player's reports, so the scene doesn't close
        // in the middle of the slide. It has to be cleared before the call below, which would
        // otherwise return without closing.
        m_is_wait_flick = true;
        RectTransform frame = m_movie_player.RectTransform!;
        float from = frame.LocalPosition.Y,
            to = from + frame.Rect.Size.Y;
        for (float time = 0; time < FLICK_TIME; time += App.Current.Clock.UnscaledDelta)
        {
            frame.LocalPosition = frame.LocalPosition with { Y = Easing.Cubic.In(time, from, to, FLICK_TIME) };
            m_movie_player.ResetViewRect();
            yield return null;
        }
        m_is_wait_flick = false;
        onMovieStop(false);
    }

    private void onMovieStop(bool is_error)
    {
        if (m_is_wait_flick)
            return;
        if (m_touch_effect.IsAlive())
            m_touch_effect.IsEnable = m_is_backup_touch_enabled;
        // Forgotten once restored, so that a repeated report doesn't set it again.
        m_touch_effect = null;
        m_scene_object.CloseSelfScene();
    }
}
