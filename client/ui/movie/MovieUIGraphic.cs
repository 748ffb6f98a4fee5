namespace Tavrin.Client.Ui;

/// <summary>Plays movie files on an element of the interface.</summary>
public interface IMovieController
{
    bool IsLoop { get; set; }
    bool IsPlayEnd { get; }
    void SetFile(string path);
    void Play();
    void Pause(bool paused);
    void Stop();
}

/// <summary>An element that shows a movie. Without a player for movies it is a dark plate whose movie has ended as soon as it
/// starts.</summary>
public sealed class MovieUIGraphic : TouchArea
{
    private sealed class NoMovies : IMovieController
    {
        public bool IsLoop { get; set; }
        public bool IsPlayEnd { get; private set; }

        public void SetFile(string path) => IsPlayEnd = false;

        public void Play() => IsPlayEnd = true;

        public void Pause(bool paused) { }

        public void Stop() { }
    }

    /// <summary>Makes the player of each element; null = this device plays none.</summary>
    public static Func<MovieUIGraphic, IMovieController>? MakeController { get; set; }
    private IMovieController? m_movie_contrller;
    private IMovieController Controller => m_movie_contrller ??= MakeController?.Invoke(this) ?? new NoMovies();

    public bool IsPlayEnd => Controller.IsPlayEnd;
    public bool IsLoop
    {
        get => Controller.IsLoop;
        set => Controller.IsLoop = value;
    }

    public void Play(string path = "")
    {
        if (path.Length > 0)
            SetFilePath(path);
        Controller.Play();
    }

    public void SetFilePath(string path) => Controller.SetFile(path);

    public void Pause() => Controller.Pause(true);

    public void Resume() => Controller.Pause(false);

    public void Stop() => Controller.Stop();
}
