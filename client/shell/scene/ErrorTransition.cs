using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>
/// After an error that ends the flow: shows it, then leads back to the title, from wherever the player is. Until the title stands,
/// all other scene requests are refused.
/// </summary>
public static class ErrorTransition
{
    // A load or a closing that never ends must not keep the player from the title.
    private const double LONGEST_WAIT = 30;

    public static bool IsInProgress { get; private set; }

    [BeforeFirstScene]
    internal static void Reset() => IsInProgress = false;

    /// <summary>Called every frame while the board holds an error; only the first call counts.</summary>
    public static void Run(string message, bool is_network_service_error)
    {
        if (IsInProgress)
            return;
        IsInProgress = true;
        ErrorNotice.Show(message, is_network_service_error, () => CoroutineHelper.StartStaticCoroutine(TransitionTitle()));
    }

    /// <summary>Marks the way back as begun, for who steps <see cref="TransitionTitle"/> itself.</summary>
    public static void ReadyTransitionTitle() => IsInProgress = true;

    public static IEnumerator TransitionTitle()
    {
        IsInProgress = true;
        yield return null;
        double begun = App.Current.Clock.UnscaledTime;
        while (IsBusy() && App.Current.Clock.UnscaledTime - begun < LONGEST_WAIT)
            yield return null;
        DialogRoot.ClearChildren();
        if (SceneStock.GetSceneObject(SceneID.Title) is { } title)
        {
            if (SceneStock.IsActiveScene(SceneID.Title))
            {
                Finish();
                title.OnFront.Invoke(); // a request of its own may have been refused half way
                yield break;
            }
            yield return StandingPicture.StandFromNow(until_fade: true); // a refused login leads from the title to the title
            title.CloseSelfScene();
            yield return null;
        }
        FadeToTitle();
    }

    /// <summary>A running fade is turned towards the title; loads and closings come to their end first, or the request for the title would
    /// be lost among them.</summary>
    private static bool IsBusy()
    {
        if (SceneStock.GetSceneObject(SceneID.FaderScene) is { } fader)
        {
            fader.FindFacade<FaderScene>()?.LeadToTitle();
            return true;
        }
        return SceneStock.IsLoadingScene || SceneStock.IsClosingScene;
    }

    private static void FadeToTitle()
    {
        SceneRequest request;
        if (SceneStock.GetActiveSceneObject() is { } active)
        {
            request = active.FadeScene(SceneID.Title);
            request.OnLoadEnd.AddListener(fader =>
            {
                if (fader != null)
                    fader.OnFinished.AddListener(_ => Finish());
                else
                    Finish();
            });
        }
        else
        {
            request = SceneStock.RequestScene(SceneID.Title, SceneID.Title);
            request.OnLoadEnd.AddListener(_ => Finish());
        }
    }

    private static void Finish()
    {
        ExceptionBoardHolder.NotifyExceptionRecovery();
        IsInProgress = false;
    }
}
