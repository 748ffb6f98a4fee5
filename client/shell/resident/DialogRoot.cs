using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>What a dialog shows and has to fetch.</summary>
public interface IFetched
{
    bool IsLoading { get; }
}

/// <summary>Stands among the dialogs, but covers no screen: a lesson's arrow, a short note.</summary>
public interface INotDialog;

/// <summary>Parent of all dialogs, above every scene; they lie in the order in which they were made.</summary>
public sealed class DialogRoot : Component
{
    private const string WAY_IN = "CM_Dialog_In",
        FRAME = "frame";

    /// <summary>A finger that comes down sooner was on its way to what the dialog has covered.</summary>
    private const float SECONDS_TO_NOTICE = 0.2f;
    private static readonly List<CanvasGroup> s_coming = [];
    private static DialogRoot? s_instance;
    private readonly HashSet<Transform> m_known = [];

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

    protected override void OnLateUpdate()
    {
        m_known.RemoveWhere(static dialog => dialog.IsDestroyed);
        foreach (Transform dialog in Transform.Children)
            if (m_known.Add(dialog) && dialog.GetComponent<Animator>() is { Speed: > 0 } animator && animator.GetState().IsName(WAY_IN))
                ComeIn(animator);
    }

    /// <summary>A dialog stands on the first picture of its way in until its content is laid out and its pictures are there, if they don't
    /// take long: they would pop in one by one. After a refusal the player reads first what the server says.</summary>
    public static void ComeIn(Animator animator)
    {
        animator.Advance(0);
        animator.Speed = 0;
        CanvasGroup? keys = animator.Transform.Find(FRAME)?.GameObject.GetOrAddComponent<CanvasGroup>();
        if (keys is not null)
        {
            keys.TakesTouches = false;
            s_coming.Add(keys);
        }
        CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            yield return DataAsset.Get<AssetBundleStock>().AwaitFiles();
            double latest = App.Current.Clock.UnscaledTime + AssetBundleStock.SECONDS_FOR_PICTURES;
            while (
                App.Current.Clock.UnscaledTime < latest
                && animator.IsAlive()
                && Array.Exists(animator.GetComponentsInChildren<IFetched>(), static part => part.IsLoading)
            )
                yield return null;
            while (Waits(animator))
                yield return null;
            if (animator.IsAlive())
                animator.Speed = 1;
            yield return new WaitRealSeconds(SECONDS_TO_NOTICE);
            if (keys is null)
                yield break;
            s_coming.Remove(keys);
            keys.TakesTouches = true;
        }
    }

    /// <summary>A dialog stands in front whose keys don't answer yet: what the keyboard says to it counts once they do.</summary>
    public static bool IsComing
    {
        get
        {
            bool is_below = IsBelowMessage;
            return s_coming.Exists(keys =>
                keys.IsAlive()
                && keys.GameObject.ActiveInHierarchy
                && !(is_below && GetInstance is { } root && keys.Transform.IsChildOf(root.Transform))
            );
        }
    }

    /// <summary>The keys and arrows of lessons stand up there, too.</summary>
    private static bool Waits(Animator dialog) => dialog.IsAlive() && dialog.Transform.Parent == GetInstance?.Transform && IsBelowMessage;

    /// <summary>A refusal or a dead line is told over everything.</summary>
    public static bool IsBelowMessage =>
        TouchCover.Instance?.ExceptionallyEnableTouchParent.Children.Any(static above =>
            above.GetComponent<Animator>()?.HasState(WAY_IN) == true
        ) == true;

    /// <summary>One lies over the screens.</summary>
    public static bool HasDialog => GetInstance?.Transform.Children.Any(static child => child.GetComponent<INotDialog>() is null) == true;

    /// <summary>Closes all dialogs at once.</summary>
    public static void ClearChildren()
    {
        if (GetInstance is not { } root)
            return;
        foreach (Transform child in root.Transform.Children.ToArray())
            Destroy(child.GameObject);
    }
}
