/*
 * Checks that hiding a group of interface parts makes it transparent, deaf to touches and still,
 * and that showing it again restores each part to its own former state. Part builds a switcher
 * with an animator and, if wanted, inner switchers, so that a call on the outer one reaches the
 * inner ones.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;

namespace Tavrin.Tests.Client.Menu;

public sealed class DisplaySwitcherTests : ClientTest
{
    [Fact]
    public void Hidden_parts_rest_and_come_back_as_they_were()
    {
        (UIComponentDisplaySwitcher shown, Animator moving) = Part();
        (UIComponentDisplaySwitcher hidden, Animator resting) = Part();
        // This part is hidden by its own call before the outer one is, so it must stay at rest
        // when the outer one is shown again: its speed is still 0 at the end.
        hidden.Inactivate();
        (UIComponentDisplaySwitcher outer, _) = Part(shown, hidden);

        outer.Inactivate();
        Assert.Equal(
            (0f, false, 0f),
            (outer.GetComponent<CanvasGroup>()!.Alpha, outer.GetComponent<CanvasGroup>()!.TakesTouches, moving.Speed)
        );
        outer.Activate();
        Assert.Equal((1f, 1f, 0f), (outer.GetComponent<CanvasGroup>()!.Alpha, moving.Speed, resting.Speed));
    }

    private static (UIComponentDisplaySwitcher, Animator) Part(params UIComponentDisplaySwitcher[] inner)
    {
        var node = new GameObject("part");
        Animator animator = node.AddComponent<Animator>();
        UIComponentDisplaySwitcher switcher = node.AddComponent<UIComponentDisplaySwitcher>();
        Set(switcher, "m_animators", new Animator?[] { animator });
        Set(switcher, "m_switchers", inner);
        return (switcher, animator);
    }

    /// <summary>
    /// The switcher's lists are private, so they are set by name. Renaming one of them compiles but
    /// makes GetField return null here.
    /// </summary>
    private static void Set(object target, string field, object value) =>
        target
            .GetType()
            .GetField(field, System.Reflection.BindingFlags.NonPublic | System.Reflection.BindingFlags.Instance)!
            .SetValue(target, value);
}
