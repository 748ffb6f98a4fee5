namespace Tavrin.Client.Ui;

/// <summary>A film that the game draws itself, where another one would come from a page.</summary>
public interface IFilm
{
    /// <param name="on_end">Once, however it ends; true = it can't be shown.</param>
    void Play(Transform place, Action<bool> on_end);
    void Stop();
}
