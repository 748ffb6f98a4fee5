namespace Tavrin.Client.Menu;

/// <summary>A whole map has been cleared: shown once, then it goes.</summary>
public sealed class MenuWorldClear : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldClear";

    public sealed record Arg(Action? OnFinished, RectTransform? Parent);

    [SceneData]
    private Animator m_animator = null!;

    public static MenuWorldClear? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuWorldClear>(TEMPLATE_PATH, arg.Parent.OrNull() ?? DialogRoot.GetInstance?.Transform) is not { } made)
            return null;
        SoundUtility.PlayJingle(Jingle.Jingle_Velkr_World_Map_Clear);
        MenuUtility.WaitAnimation(made.m_animator, "MapClear", 0, () =>
        {
            arg.OnFinished.SafeInvoke();
            Destroy(made.OrNull()?.GameObject);
        });
        return made;
    }
}
