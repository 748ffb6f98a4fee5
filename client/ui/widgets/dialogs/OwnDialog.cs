namespace Tavrin.Client.Ui;

/// <summary>Dialogs with a template of their own: they stand over all scenes, and their states CM_Dialog_In and CM_Dialog_Out bring them in
/// and out.</summary>
public static class OwnDialog
{
    private const string FLAG_CLOSE = "FlagClose";

    public static T? Open<T>(string template_path)
        where T : Component
    {
        T? made = Widget.Make<T>(template_path, DialogRoot.GetInstance?.Transform);
        made?.RectTransform?.Fill();
        return made;
    }

    /// <summary>Calls back when it has played its way out, and goes. A second call while it does so is dropped.</summary>
    public static void CloseDialog(this Component dialog, Animator? animator, Action? on_closed = null)
    {
        if (animator.IsAlive())
        {
            if (animator.GetBool(FLAG_CLOSE))
                return;
            animator.SetBool(FLAG_CLOSE, true);
        }
        TouchCover? cover = TouchCover.Instance;
        cover?.ActivateCover(TouchCover.LockFactor.DialogClosing);
        Waits.WaitAnimation(animator, "CM_Dialog_Out", 0, () =>
        {
            cover.OrNull()?.DeactivateCover(TouchCover.LockFactor.DialogClosing);
            EngineObject.Destroy(dialog.OrNull()?.GameObject);
            Guard.Run(() => on_closed.SafeInvoke(), "closed dialog");
        });
    }
}
