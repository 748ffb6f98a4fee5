/*
 * Builds the address of a video's thumbnail, downloads it as a texture, and writes an HTML page
 * that embeds the player for one video. CreateLocalPlayerFile and DeleteLocalPlayerFile build
 * their path from the same file name, so the caller need not hand a path from one to the other.
 * The page sends its events to the host as texts of the form name=value, such as StateChange=1.
 */
using System.Collections;

namespace Tavrin.Client.Ui;

/// <summary>The page that plays a video of the video service, and its small pictures.</summary>
public static class YoutubePlayerHelper
{
    /// <summary>
    /// The values index s_thumbnail_names, so both must keep the same order: SD is 3 and gives
    /// sddefault.jpg.
    /// </summary>
    public enum ThumbnailType
    {
        Default,
        MediumQuality,
        HighQuality,
        SD,
        MaxResolution,
    }

    public const int MOVIE_ID_LENGTH = 11;
    private const string HTML_FILE_NAME = "youtube.html",
        THUMBNAIL_HOST = "https://i.ytimg.com";
    private static readonly string[] s_thumbnail_names =
    [
        "default.jpg",
        "mqdefault.jpg",
        "hqdefault.jpg",
        "sddefault.jpg",
        "maxresdefault.jpg",
    ];

    /// <summary>
    /// Goes through string.Format, so braces of the style and script are doubled and {0} is the one
    /// placeholder; a lone brace would make the call throw. post does nothing where the host has
    /// set no window.game. updateSlider may be called only after Ready=none has been sent, since
    /// ytPlayer is null until then.
    /// </summary>
    private const string HTML_PLAYER_FORMAT = """
        <!DOCTYPE html><html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1.0, maximum-scale=1.0">
        <style>html,body{{margin:0;width:100%;height:100%;background:#000}}#frame,#player{{width:100%;height:100%}}</style>
        <script>
        if (window.outerWidth > 400) document.write('<meta name="viewport" content="width=400, user-scalable=no">');
        var ytPlayer = null, playerState = -1;
        function post(text) {{ window.game && game.call(text); }}
        function LoadYoutubeAPI() {{
          var tag = document.createElement('script'); tag.src = 'https://www.youtube.com/iframe_api';
          tag.onerror = function (e) {{ post('Error=' + e.data); }};
          var first = document.getElementsByTagName('script')[0]; first.parentNode.insertBefore(tag, first);
        }}
        function onYouTubeIframeAPIReady() {{
          new YT.Player('player', {{ width: '100%', height: '100%', videoId: '{0}', playerVars: {{ rel: 0, playsinline: 1, controls: 0 }}, events: {{
            onReady: function (e) {{ ytPlayer = e.target; post('Ready=none'); }},
            onStateChange: function (e) {{ playerState = e.data; post('StateChange=' + e.data); }},
            onError: function (e) {{ post('Error=' + e.data); }} }} }});
          var agent = navigator.userAgent;
          if (/iPhone|iPod|iPad/.test(agent) || /Android/.test(agent) && /Mobile/.test(agent)) document.getElementById('player').style.pointerEvents = 'none';
        }}
        function updateSlider() {{ post('UpdateSeek=' + ytPlayer.getCurrentTime() + ',' + ytPlayer.getDuration()); }}
        </script></head><body><div id="frame"><div id="player"></div></div><script>LoadYoutubeAPI();</script></body></html>
        """;

    /// <summary>
    /// The cast to uint turns a negative value into a huge one, so a single comparison catches both
    /// ends of the range: -1 becomes 4294967295, fails the test and falls back to default.jpg.
    /// </summary>
    public static string CreateThumbnailURL(string movie_id, ThumbnailType type) =>
        $"{THUMBNAIL_HOST}/vi/{Uri.EscapeDataString(movie_id)}/{s_thumbnail_names[(uint)type < s_thumbnail_names.Length ? (int)type : 0]}";

    /// <summary>Calls back with the picture, or without one.</summary>
    public static IEnumerator RequestThumbnail(string movie_id, ThumbnailType type, Action<bool, Texture?>? on_finished, int time_out = 10)
    {
        // With an empty id the routine ends without calling back.
        if (movie_id.Length == 0 || on_finished is null)
            yield break;
        using var request = new WebRequest(CreateThumbnailURL(movie_id, type)) { TimeOutSeconds = time_out };
        yield return request.Send();
        Texture? texture = null;
        if (request.Outcome == WebOutcome.Success)
        {
            // Bytes that are no readable picture leave the texture null, so the caller gets false
            // and null just as after a failed download.
            try
            {
                texture = Texture.FromImage(request.Answer);
            }
            catch (InvalidDataException) { }
        }
        on_finished(texture is not null, texture);
    }

    /// <summary>Writes the page for a video; empty for what is no video's id. An id is letters, digits, - and _ only, since it goes into
    /// the page.</summary>
    public static string CreateLocalPlayerFile(string movie_id)
    {
        // The id lands inside a quoted script string, where a quote would end it. MOVIE_ID_LENGTH
        // is a lower bound: ten letters give the empty string, eleven pass.
        if (movie_id.Length < MOVIE_ID_LENGTH || !movie_id.All(c => char.IsAsciiLetterOrDigit(c) || c is '-' or '_'))
            return "";
        string path = FileIO.CreateTempPath(HTML_FILE_NAME);
        // WriteAllText creates the file but not its directory.
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, string.Format(HTML_PLAYER_FORMAT, movie_id));
        return "file://" + path.Replace(" ", "%20");
    }

    public static void DeleteLocalPlayerFile() => FileIO.DeleteFilePath(FileIO.CreateTempPath(HTML_FILE_NAME));
}
