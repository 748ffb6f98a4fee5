/*
 * Shows a video either as a film that FindFilm supplies or as a page in a WebViewObject. For a
 * page, Play leads to LoadPage, with a thumbnail before it if wanted; scripts then go to the page,
 * and its messages come back to OnMessage, which starts playback, follows State and reads touches.
 * The ends of a page meet in Stop(bool), which clears the picture and calls the owner; a film
 * reports to the owner's callback directly.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Plays a video of the video service inside a part of a screen. Every way it can end calls back once or more; the owner closes on
/// the first.</summary>
public sealed class YoutubePlayer : Component
{
    /// <summary>
    /// The page sends these as numbers, which OnStateChanged casts, so the values must match the
    /// page's: ENDED is 0, PLAYING 1, PAUSED 2 and BUFFERING 3.
    /// </summary>
    public enum PlayerState
    {
        NOT_READY = -1,
        ENDED,
        PLAYING,
        PAUSED,
        BUFFERING,
        CUED = 5,
    }

    /// <summary>
    /// Seconds for buffering and for the thumbnail's request, the longest time of a flick in
    /// seconds, and its least distance as a share of the window's height.
    /// </summary>
    private const float TIMEDOUT_TIME = 10,
        THRESHOLD_FLICK_TIME = 0.5f,
        THRESHOLD_FLICK_DISTANCE_RATIO = 0.05f;

    [SceneData]
    private WebViewObject? m_web_view_object;

    [SceneData]
    private RectTransform m_anchor_lt = null!;

    [SceneData]
    private RectTransform m_anchor_rb = null!;

    [SceneData]
    private RawImage? m_thumbnail_image;

    [SceneData]
    private GameObject? m_sub_bg_panel;
    private Action<bool>? m_on_movie_end;
    private Action<Vector2>? m_on_flick;
    private Vector2 m_on_touch_point;
    private double m_on_touch_time;
    private int m_initial_volume;
    /// <summary>
    /// m_is_paused holds what OnPaused last heard; m_is_played keeps a touch from starting the
    /// playback anew.
    /// </summary>
    private bool m_is_paused,
        m_is_played;
    private IFilm? m_film;

    /// <summary>Films that the game draws itself, by their address; none = it comes from a page.</summary>
    public static Func<string, IFilm?>? FindFilm { get; set; }

    public PlayerState State { get; private set; } = PlayerState.NOT_READY;

    public bool Play(string address, Action<bool>? on_movie_end, bool use_thumbnail, int initial_volume)
    {
        // The only refusal by return value, and the callback isn't called for it. Later failures
        // return true here and reach the callback with true.
        if (address.Length == 0)
            return false;
        m_on_movie_end = on_movie_end;
        m_initial_volume = Math.Clamp(initial_volume, 0, 100);
        if ((m_film = FindFilm?.Invoke(address)) is not null)
        {
            // The fields are read when the film calls, so a flick handler set after Play still
            // works, as MovieDialogScene sets it.
            m_film.Play(Transform, is_error => m_on_movie_end?.Invoke(is_error), way => m_on_flick?.Invoke(way));
            return true;
        }
        m_web_view_object = m_web_view_object.OrNull() ?? GetComponent<WebViewObject>() ?? AddComponent<WebViewObject>();
        if (use_thumbnail && m_thumbnail_image != null)
            StartRoutine(ShowThumbnail(address));
        else
            LoadPage(address);
        return true;
    }

    public void Stop()
    {
        if (m_film is not null)
            m_film.Stop();
        else
            Stop(false);
    }

    public void SetFlickEvent(Action<Vector2>? on_flick) => m_on_flick = on_flick;

    public void Pause() => Run("if (YT.PlayerState.PLAYING == playerState) { ytPlayer.pauseVideo(); }");

    public void Resume() => Run("if (YT.PlayerState.PAUSED == playerState) { ytPlayer.playVideo(); }");

    /// <summary>Puts the page between the two anchors.</summary>
    public void ResetViewRect()
    {
        // SetMargins takes distances from the window's edges, while Y of the places counts from
        // the bottom. In a window 1000 high, a top anchor at Y 900 gives a top margin of 100.
        Rect top_left = App.Current.Interface.ScreenPlace(m_anchor_lt),
            bottom_right = App.Current.Interface.ScreenPlace(m_anchor_rb);
        Window window = App.Current.Window;
        m_web_view_object
            .OrNull()
            ?.SetMargins(
                (int)top_left.Center.X,
                (int)(window.Height - top_left.Center.Y),
                (int)(window.Width - bottom_right.Center.X),
                (int)bottom_right.Center.Y
            );
    }

    /// <summary>
    /// Without a living page the script is dropped, so Pause, Resume and Stop may be called before
    /// there is one.
    /// </summary>
    private void Run(string script) => m_web_view_object.OrNull()?.EvaluateJS(script);

    private void LoadPage(string address)
    {
        // The callbacks are handed over before loading, so that no answer of the page is missed.
        m_web_view_object!.Init(OnMessage, _ => Stop(true), _ => OnPageLoaded());
        ResetViewRect();
        m_web_view_object.LoadURL(address);
    }

    private void OnPageLoaded()
    {
        // A page that doesn't know playerState throws here and answers Undefined, which OnMessage
        // treats as an error.
        Run("try { game.call('Check=' + playerState); } catch (e) { game.call('Check=Undefined'); }");
        Run("game.call('ua=' + navigator.userAgent);");
        Run("LoadYoutubeAPI();");
        // Makes two handlers, ontouchstart and ontouchend, which send TouchStart or TouchEnd with
        // the point, as in "TouchStart=12,340".
        foreach (string moment in (string[])["Start", "End"])
            Run(
                $"document.body.ontouch{moment.ToLowerInvariant()} = function (e) {{ var t = e.changedTouches[0]; game.call('Touch{moment}=' + t.pageX + ',' + t.pageY); }};"
            );
    }

    private void OnMessage(string message)
    {
        // "StateChange=1" gives a name and the value 1; a bare "End" gets an empty value. Names
        // without a case, such as ua, are ignored.
        string[] parts = message.Split('=');
        string value = parts.Length > 1 ? parts[1] : "";
        switch (parts[0])
        {
            case "Ready" when value == "none":
                OnReady();
                break;
            case "StateChange":
                OnStateChanged(value);
                break;
            case "Error":
                Stop(true);
                break;
            case "End":
                Stop(false);
                break;
            case "Check" when value == "Undefined":
                Stop(true);
                break;
            case "TouchStart":
                m_on_touch_point = PointOf(value);
                m_on_touch_time = App.Current.Clock.RealTime;
                break;
            case "TouchEnd":
                OnTouchEnd(PointOf(value));
                break;
        }
    }

    private void OnReady()
    {
        // With its pointer events off, the player lets touches through to the page, whose handlers
        // report them for flicks.
        Run("document.getElementById('player').style.pointerEvents = 'none';");
        // Looks every 100 milliseconds and ends the video when less than 0.2 seconds are left,
        // pausing before the player reaches its own end.
        Run(
            "setInterval(function () { if (ytPlayer.getDuration() - ytPlayer.getCurrentTime() < 0.2) { ytPlayer.pauseVideo(); game.call('End'); } }, 100);"
        );
        Run($"ytPlayer.setVolume({m_initial_volume});");
        Run("ytPlayer.playVideo();");
        m_web_view_object!.SetVisibility(true);
        m_is_played = true;
    }

    private void OnStateChanged(string value)
    {
        // A value that is no number leaves State as it was.
        if (int.TryParse(value, CultureInfo.InvariantCulture, out int state))
            State = (PlayerState)state;
        if (State == PlayerState.ENDED)
            Stop(false);
        else if (State == PlayerState.BUFFERING)
            StartRoutine(WatchBuffering());
    }

    private IEnumerator WatchBuffering()
    {
        // Gives buffering 10 seconds to turn into playing or a pause; after that the video ends
        // with an error.
        for (float waited = 0; waited < TIMEDOUT_TIME; waited += App.Current.Clock.Delta)
        {
            if (State is PlayerState.PLAYING or PlayerState.PAUSED)
                yield break;
            yield return null;
        }
        Stop(true);
    }

    private void OnTouchEnd(Vector2 point)
    {
        // Start minus end, as Y grows downwards in a page: a finger going up from 500 to 300 gives
        // +200, so up is positive for the flick handler.
        Vector2 way = m_on_touch_point - point;
        // In a window 1000 high the finger must travel more than 50. Comparing squares saves the
        // root.
        float limit = THRESHOLD_FLICK_DISTANCE_RATIO * App.Current.Window.Height;
        if (App.Current.Clock.RealTime - m_on_touch_time < THRESHOLD_FLICK_TIME && way.LengthSquared() > limit * limit)
            m_on_flick?.Invoke(way);
        // If the page hasn't reported Ready yet, the end of a touch starts the playback instead.
        if (!m_is_played && State == PlayerState.NOT_READY)
            OnReady();
    }

    /// <summary>
    /// Anything but two numbers gives zero. The invariant culture reads the decimal point alike
    /// under every system language.
    /// </summary>
    private static Vector2 PointOf(string value) =>
        value.Split(',') is [var x, var y]
        && float.TryParse(x, CultureInfo.InvariantCulture, out float px)
        && float.TryParse(y, CultureInfo.InvariantCulture, out float py)
            ? new Vector2(px, py)
            : Vector2.Zero;

    private void Stop(bool is_error)
    {
        Run("ytPlayer.stopVideo();");
        if (m_thumbnail_image.IsAlive() && m_thumbnail_image.Texture is { } shown)
        {
            // Taken off the image before it is destroyed, so that the image doesn't keep a dead
            // texture.
            m_thumbnail_image.Texture = null;
            m_thumbnail_image.Enabled = false;
            Destroy(shown);
        }
        m_sub_bg_panel.OrNull()?.SetActive(false);
        // Last, because the owner may close the scene in answer.
        m_on_movie_end?.Invoke(is_error);
    }

    protected override void OnPaused(bool paused)
    {
        // Playback goes on only after an earlier pause; a first call with false sends nothing.
        if (paused)
            Run("ytPlayer.pauseVideo();");
        else if (m_is_paused)
            Run("ytPlayer.playVideo();");
        m_is_paused = paused;
    }

    /// <summary>Finds the video's id in the page and shows its picture until the page stands.</summary>
    private IEnumerator ShowThumbnail(string address)
    {
        using var request = new WebRequest(address) { TimeOutSeconds = TIMEDOUT_TIME };
        yield return request.Send();
        string page = System.Text.Encoding.UTF8.GetString(request.Answer);
        // Looks for the text between the first two single quotes after movieId. Without an opening
        // quote, -1 + 1 makes from 0, which is why 0 also counts as not found.
        int at = request.Outcome == WebOutcome.Success ? page.IndexOf("movieId", StringComparison.Ordinal) : -1,
            from = at < 0 ? -1 : page.IndexOf('\'', at) + 1,
            to = from <= 0 ? -1 : page.IndexOf('\'', from);
        // An id of the wrong length is treated like a missing one: the video ends with an error
        // and the page isn't loaded.
        if (to < 0 || to - from != YoutubePlayerHelper.MOVIE_ID_LENGTH)
        {
            Stop(true);
            yield break;
        }
        yield return YoutubePlayerHelper.RequestThumbnail(
            page[from..to],
            YoutubePlayerHelper.ThumbnailType.SD,
            (found, texture) =>
            {
                // The image may have been destroyed while the request ran.
                if (!m_thumbnail_image.IsAlive())
                    return;
                m_thumbnail_image.Texture = texture;
                m_thumbnail_image.Enabled = found;
            },
            (int)TIMEDOUT_TIME
        );
        // Reached with or without a picture: a thumbnail that isn't found doesn't stop the video.
        LoadPage(address);
    }
}
