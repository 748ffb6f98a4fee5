namespace Tavrin.Client.Shell;

/// <summary>A scene on the way between two others. Companions are judged by the scene that it leads to.</summary>
public sealed class TransitPointScene : Component
{
    /// <summary>Places in the argument array; what follows belongs to the transit scene itself.</summary>
    public enum ArgDefine
    {
        PrevSceneObject = 0,
        NextSceneID = 1,
        NextSceneArg = 2,
        ArgCount = 3,
    }

    public const int ARG_COUNT = (int)ArgDefine.ArgCount;

    /// <summary>Companions are only judged when the previous scene is being closed.</summary>
    [SceneData]
    private bool m_needs_wait_closing_prev_scene;

    public SceneObject? PrevObject { get; set; }
    public SceneID NextID { get; set; }
    public object?[] Arg { get; set; } = [];
    public bool NeedWaitClosingPrevScene => m_needs_wait_closing_prev_scene;
    public SceneEvent OnClosingPrevSceneEvent { get; } = new();

    public void OnClosingPrevScene() => OnClosingPrevSceneEvent.Invoke();

    internal void SetArguments(object?[] args)
    {
        if (args.Length <= (int)ArgDefine.NextSceneArg)
            return;
        PrevObject = args[(int)ArgDefine.PrevSceneObject] as SceneObject;
        if (args[(int)ArgDefine.NextSceneID] is SceneID next)
            NextID = next;
        Arg = args[(int)ArgDefine.NextSceneArg] as object?[] ?? [];
    }
}
