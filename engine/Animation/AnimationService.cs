/*
 * Keeps the list of enabled animators and moves them on with the clock's scaled and unscaled time.
 * An Animator joins in OnEnabled and leaves in OnDisabled. While it advances it comes back through
 * Call for events that are due, which finds a method by name beside it and fits the argument to
 * its parameter.
 */
using System.Globalization;
using System.Reflection;

namespace Tavrin.Engine;

/// <summary>Advances all controllers once a frame, after updates and routines.</summary>
public sealed class AnimationService
{
    private readonly List<Animator> m_animators = [];
    /// <summary>
    /// A copy for the loop, since event methods may switch animators on or off and so change
    /// m_animators. One added meanwhile waits for the next frame.
    /// </summary>
    private readonly List<Animator> m_running = [];

    internal void Add(Animator animator) => m_animators.Add(animator);

    internal void Remove(Animator animator) => m_animators.Remove(animator);

    internal void Advance()
    {
        float delta = App.Current.Clock.Delta;
        float unscaled = App.Current.Clock.UnscaledDelta;
        m_running.Clear();
        m_running.AddRange(m_animators);
        foreach (Animator animator in m_running)
        {
            // An animator that an earlier one has just switched off is still in the copy.
            if (!animator.IsActiveAndEnabled)
                continue;
            // Caught per animator, so one that throws doesn't stop those after it.
            try
            {
                animator.AdvanceFrame(delta, unscaled);
            }
            catch (Exception e)
            {
                Log.Exception(e, "animation of " + animator.Transform.Path);
            }
        }
    }

    /// <summary>Calls the event's method on the first component beside the animator that has it.</summary>
    internal static void Call(Animator animator, AnimationEvent e)
    {
        foreach (Component component in animator.GameObject.Components)
        {
            if (component.IsDestroyed)
                continue;
            MethodInfo? method = component
                .GetType()
                .GetMethod(e.Method, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic);
            if (method is null)
                continue;
            ParameterInfo[] parameters = method.GetParameters();
            // A method with two or more parameters can't take the single argument, so the search
            // goes on with the next component.
            if (parameters.Length > 1)
                continue;
            // Fit runs inside the guarded call, so an argument that can't be converted fails there
            // too.
            Guard.Run(
                () => method.Invoke(component, parameters.Length == 0 ? null : [Fit(e.Argument, parameters[0].ParameterType)]),
                $"{component.GetType().Name}.{e.Method}"
            );
            return;
        }
        Log.Once(LogLevel.Warning, $"nothing on {animator.Transform.Path} has the method '{e.Method}' that its animation calls");
    }

    /// <summary>
    /// Null becomes the default of a value type, and a number becomes the enum value it stands for.
    /// The invariant culture reads "0.5" as one half on any machine.
    /// </summary>
    private static object? Fit(object? value, Type type) =>
        value is null
            ? type.IsValueType
                ? Activator.CreateInstance(type)
                : null
            : type.IsInstanceOfType(value)
                ? value
                : type.IsEnum
                    ? Enum.ToObject(type, value)
                    : Convert.ChangeType(value, type, CultureInfo.InvariantCulture);
}
