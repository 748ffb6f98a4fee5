/*
 * Runs routines on one host object that is created on first use and kept across scenes. Normal
 * routines go to the component's own StartRoutine; light ones sit in a list that OnUpdate steps,
 * with the enumerator itself as the handle for stopping. Freed slots turn null and are reused, not
 * removed, so indexes stay valid when a routine starts or stops others during a step.
 */
using System.Collections;

namespace Tavrin.Client.Core;

/// <summary>Runs routines that must outlive the screen that starts them, and carries components that live across scenes.</summary>
public sealed class CoroutineHelper : Component
{
    private static CoroutineHelper? s_instance;

    private readonly List<IEnumerator?> m_enumerators = [];

    public static CoroutineHelper Instance
    {
        get
        {
            if (s_instance == null)
            {
                var host = new GameObject(nameof(CoroutineHelper));
                App.Current.Scenes.KeepForever(host);
                s_instance = host.AddComponent<CoroutineHelper>();
            }
            return s_instance;
        }
    }

    public static Routine StartStaticCoroutine(IEnumerator routine) => Instance.StartRoutine(routine);

    public static void StopStaticCoroutine(Routine? routine) => routine?.Stop();

    /// <summary>Stepped once a frame whatever it yields, never inside this call.</summary>
    public static IEnumerator StartStaticCoroutineLight(IEnumerator routine)
    {
        List<IEnumerator?> routines = Instance.m_enumerators;
        int free = routines.IndexOf(null);
        if (free < 0)
            routines.Add(routine);
        else
            routines[free] = routine;
        return routine;
    }

    /// <summary>
    /// Finds the routine by reference; one that has already ended is no longer listed, and nothing
    /// happens.
    /// </summary>
    public static void StopStaticCoroutineLight(IEnumerator routine)
    {
        List<IEnumerator?> routines = Instance.m_enumerators;
        int index = routines.FindIndex(other => ReferenceEquals(other, routine));
        if (index >= 0)
            routines[index] = null;
    }

    protected override void OnUpdate()
    {
        // Fixed before the loop, so a routine appended during this pass waits for the next frame.
        int count = m_enumerators.Count;
        for (int i = 0; i < count; i++)
        {
            if (m_enumerators[i] is not { } routine)
                continue;
            bool goes_on = false;
            Guard.Run(() => goes_on = routine.MoveNext(), "light routine");
            // The routine may have stopped itself and had its slot taken by another during the
            // step; without the comparison the newcomer would be wiped out.
            if (!goes_on && ReferenceEquals(m_enumerators[i], routine))
                m_enumerators[i] = null;
        }
    }
}
