using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>How the title's own dialogs go.</summary>
internal static class DialogClosing
{
    private static readonly int CM_DIALOG_OUT = Animator.Hash("CM_Dialog_Out");

    /// <summary>Plays the way out, deaf to touches, and destroys the dialog; at once when nothing moves in it.</summary>
    public static void CloseWithAnimation(this Component dialog)
    {
        if (dialog.GetComponentInChildren<Animator>(includeInactive: true) is { } animator)
            dialog.StartRoutine(Leave());
        else
            EngineObject.Destroy(dialog.GameObject);

        IEnumerator Leave()
        {
            animator.Play(CM_DIALOG_OUT, 0);
            animator.Advance(0);
            if (dialog.GetComponentInChildren<CanvasGroup>(includeInactive: true) is { } group)
                group.TakesTouches = false;
            do yield return null;
            while (!animator.IsEnd());
            EngineObject.Destroy(dialog.GameObject);
        }
    }
}
