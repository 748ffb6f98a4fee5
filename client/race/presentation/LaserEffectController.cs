/*
 * Takes calls to start, stop and awaken laser trails; each has an empty body and changes nothing.
 */
namespace Tavrin.Client.Race;

/// <summary>The light trails of laser parts.</summary>
public sealed class LaserEffectController : Component
{
    public void Play() { }
    public void Restart() { }
    public void Stop() { }
    public void StopForCourseOut() { }
    public void InvokeAwakeningEffect(float life_time, List<int> positions) { }
}
