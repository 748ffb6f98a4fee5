using System.Reflection;
using Tavrin.Engine;
using Xunit.v3;

// One engine runs at a time.
[assembly: Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]
[assembly: Tavrin.Tests.Play.FailOnErrors]

namespace Tavrin.Tests.Play;

/// <summary>Whatever a test looks at, it fails when the game writes an error. One that provokes errors has <see cref="ProvokesErrorsAttribute"/>.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
public sealed class FailOnErrorsAttribute : BeforeAfterTestAttribute
{
    private static readonly List<string> s_errors = [];

    static FailOnErrorsAttribute() =>
        Log.Written += static (level, text) =>
        {
            lock (s_errors)
                if (level == LogLevel.Error)
                    s_errors.Add(text);
        };

    public override void Before(MethodInfo method, IXunitTest test)
    {
        lock (s_errors)
            s_errors.Clear();
    }

    public override void After(MethodInfo method, IXunitTest test)
    {
        lock (s_errors)
            if (s_errors.Count > 0 && !method.IsDefined(typeof(ProvokesErrorsAttribute)))
                Assert.Fail("The game wrote errors:\n" + string.Join('\n', s_errors));
    }
}

[AttributeUsage(AttributeTargets.Method)]
public sealed class ProvokesErrorsAttribute : Attribute;
