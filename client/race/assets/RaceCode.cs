using System.Reflection;
using System.Runtime.CompilerServices;

namespace Tavrin.Client.Race;

/// <summary>A race uses much code that nothing else uses. Compiled when first called, it would hold up the first course and the first machines.</summary>
public static class RaceCode
{
    /// <summary>Has it compiled on a worker, while the player is still elsewhere. Nothing of it runs.</summary>
    public static Operation<bool> CompileAhead() => App.Current.Background.Run(static () =>
    {
        const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;
        foreach (Type type in typeof(RaceCode).Assembly.GetTypes())
        {
            if (type.Namespace != typeof(RaceCode).Namespace || type.ContainsGenericParameters || type.IsInterface || type.IsSubclassOf(typeof(Delegate))) continue;
            foreach (MethodBase method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own & ~BindingFlags.Static)))
            {
                if (App.Current.Background.Stopping.IsCancellationRequested) return;
                if (!method.IsAbstract && !method.ContainsGenericParameters) RuntimeHelpers.PrepareMethod(method.MethodHandle);
            }
        }
    });
}
