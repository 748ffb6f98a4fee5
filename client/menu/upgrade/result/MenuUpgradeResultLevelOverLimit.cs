/*
 * Makes one mark from the template, starts it in the standby state that matches its place in the
 * row, and hands OnFinished to a wait on the state Result_OpeningOn_Loop.
 */
namespace Tavrin.Client.Menu;

/// <summary>A mark of the style's limit opens; each waits for the one before.</summary>
public sealed class MenuUpgradeResultLevelOverLimit : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgrade_Opening";
    private const int MARKS = 5;

    public sealed record Arg(int WaitTypeIndex, Action? OnFinished, RectTransform? Parent);

    [SceneData]
    private Animator m_animator = null!;

    public static MenuUpgradeResultLevelOverLimit? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuUpgradeResultLevelOverLimit>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // The number in the state name runs against the index: 0 plays Result_OpeningStandby5 and
        // 4 plays Result_OpeningStandby1. The clamp keeps any other index on those two ends.
        made.m_animator.Play("Result_OpeningStandby" + (MARKS - Math.Clamp(arg.WaitTypeIndex, 0, MARKS - 1)));
        MenuUtility.WaitAnimation(made.m_animator, "Result_OpeningOn_Loop", 0, arg.OnFinished);
        return made;
    }
}
