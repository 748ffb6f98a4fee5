namespace Tavrin.Client.Ui;

/// <summary>An element that would show a movie file. There is no player for movies here: it is a dark plate whose movie has ended as soon as
/// it starts.</summary>
public sealed class MovieUIGraphic : TouchArea
{
    public bool IsPlayEnd { get; private set; }
    public bool IsLoop { get; set; }

    public void Play(string path = "") => IsPlayEnd = true;

    public void SetFilePath(string path) => IsPlayEnd = false;

    public void Pause() { }

    public void Resume() { }

    public void Stop() { }
}
