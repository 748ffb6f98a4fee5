namespace Tavrin.Engine;

/// <summary>Runs hooks, listeners and routines so that one exception ends only its own work, never the frame.</summary>
public static class Guard
{
    public static void Run(Component component, Action<Component> action)
    {
        try
        {
            action(component);
        }
        catch (Exception e)
        {
            Log.Exception(e, component.GetType().Name + " on " + component.Transform.Path);
        }
    }

    public static bool Run(Action action, string what)
    {
        try
        {
            action();
            return true;
        }
        catch (Exception e)
        {
            Log.Exception(e, what);
            return false;
        }
    }
}
