namespace Tavrin.Client.Shell;

/// <summary>Parent of all dialogs, above every scene; they lie in the order in which they were made.</summary>
public sealed class DialogRoot : Component
{
    private static DialogRoot? s_instance;

    public static DialogRoot? GetInstance => s_instance.OrNull();

    protected override void OnCreated()
    {
        if (s_instance != null)
        {
            Destroy(this);
            return;
        }
        s_instance = this;
        if (GameObject.GetComponentInParent<Canvas>(includeInactive: true) is { } canvas)
            canvas.SortingOrder = (int)SceneManifest.CanvasSortingOrderDefine.Dialog;
    }

    /// <summary>Closes all dialogs at once.</summary>
    public static void ClearChildren()
    {
        if (GetInstance is not { } root)
            return;
        foreach (Transform child in root.Transform.Children.ToArray())
            Destroy(child.GameObject);
    }
}
