using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>A film that the game draws itself, where another one would come from a page.</summary>
public interface IFilm
{
    /// <param name="on_end">Once, however it ends; true = it can't be shown.</param>
    /// <param name="on_flick">Carries the way of the finger.</param>
    void Play(Transform place, Action<bool> on_end, Action<Vector2> on_flick);
    void Stop();
}
