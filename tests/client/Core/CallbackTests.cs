/*
 * Checks which callbacks still run once their owner is gone, and how light coroutines step, stop
 * and fail. The small Screen and Service owners write to one static list, and the tests compare
 * its exact order. Routines advance only when a test runs frames, so the list also shows in which
 * frame a step happened.
 */
using System.Collections;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Core;

public class CallbackTests : ClientTest
{
    private static readonly List<string> s_calls = [];

    private class Screen : Component
    {
        public void Say() => s_calls.Add(Name);

        public Action<int> Listener()
        {
            int local = 1;
            // The delegate's target is a closure that holds local and the screen, not the screen
            // itself. SafeInvoke has to find the owner through what was captured.
            return value =>
            {
                int inner = value + local;
                new Action(() => s_calls.Add($"{Name} {inner}")).SafeInvoke();
            };
        }
    }

    private class Service : Disposable
    {
        public void Say() => s_calls.Add("service");
    }

    /// <summary>
    /// The list is static while xUnit makes a new instance for each test, so entries of an earlier
    /// test would otherwise remain.
    /// </summary>
    public CallbackTests() => s_calls.Clear();

    [Fact]
    public void Handlers_of_gone_owners_are_skipped()
    {
        Screen first = new GameObject("first").AddComponent<Screen>();
        Screen second = new GameObject("second").AddComponent<Screen>();
        var service = new Service();
        Action callback = first.Say;
        // Destroys the second owner in the middle of the first call, so owners must be checked
        // just before each handler's turn and not once at the start.
        callback += () => EngineObject.Destroy(second.GameObject);
        callback += second.Say; // gone by the time its turn comes
        callback += service.Say;
        callback += () => s_calls.Add("free");
        callback.SafeInvoke();
        service.Dispose();
        callback.SafeInvoke();
        Assert.Equal(["first", "service", "free", "first", "free"], s_calls);
        ((Action?)null).SafeInvoke();
    }

    [Fact]
    public void A_lambda_with_captured_variables_ends_with_its_screen()
    {
        Screen screen = new GameObject("screen").AddComponent<Screen>();
        Action<int> listener = screen.Listener();
        // 1 + local 1 gives "screen 2". The same call after Destroy adds nothing.
        listener.SafeInvoke(1);
        EngineObject.Destroy(screen.GameObject);
        listener.SafeInvoke(1);
        Assert.Equal(["screen 2"], s_calls);
    }

    [Fact]
    public void Light_routines_step_once_a_frame_and_fail_alone()
    {
        IEnumerator a = CoroutineHelper.StartStaticCoroutineLight(Steps("a", 9));
        IEnumerator b = CoroutineHelper.StartStaticCoroutineLight(Steps("b", 9));
        CoroutineHelper.StartStaticCoroutineLight(Steps("c", 1));
        CoroutineHelper.StartStaticCoroutineLight(Failing());
        Assert.Empty(s_calls);
        Frames(1);
        CoroutineHelper.StopStaticCoroutineLight(b);
        CoroutineHelper.StartStaticCoroutineLight(Steps("d", 9));
        Frames(2);
        CoroutineHelper.StopStaticCoroutineLight(a);
        CoroutineHelper.StopStaticCoroutineLight(a);
        Frames(1);
        // By frame: a b c, then a d, then a d, then d. The 100 second waits don't delay a step,
        // and the routine that throws in the second frame doesn't keep d, started after it, from
        // running.
        Assert.Equal(["a", "b", "c", "a", "d", "a", "d", "d"], s_calls);
    }

    private static IEnumerator Steps(string name, int count)
    {
        for (int i = 0; i < count; i++)
        {
            s_calls.Add(name);
            yield return new WaitSeconds(100);
        }
    }

    private static IEnumerator Failing()
    {
        yield return null;
        throw new InvalidOperationException("on purpose");
    }
}
