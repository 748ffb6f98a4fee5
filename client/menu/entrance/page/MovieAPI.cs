namespace Tavrin.Client.Menu;

/// <summary>A film before the home screen. This version has none.</summary>
public static class MovieAPI
{
    public static bool IsPlaybackForSPMovie() => false;

    public static void PlaySPMovie(Action on_finished) { }

    public static void ReplaceURLForSP(ref string movie_url) { }

    public static void ResetMovieFlag() { }
}
