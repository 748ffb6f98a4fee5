/*
 * Runs the menu of option screens: its public handlers play the decide sound and then open a child
 * scene, a browser page or a dialog. The scene object is stored when initialisation ends, and the
 * handlers that open scenes or the film work through it, so they depend on that step having run.
 * The option footer is shown on initialisation and again when the scene comes to the front, and
 * given back when the scene finishes.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>The list of all options.</summary>
[SceneBehaviour]
public sealed class OptionTop : Component
{
    private SceneObject m_scene_object = null!;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args) => OptionFooter.Show(m_scene_object = scene);

    /// <summary>Also when one of its screens has closed: the bar still has that one's way back.</summary>
    [CalledOnSceneFront]
    private void OnFront() => OptionFooter.Show(m_scene_object);

    [CalledOnSceneFinished]
    private void OnFinished(object? result) => OptionFooter.GiveBack(m_scene_object);

    /// <summary>
    /// Hands back the request so that a caller can still attach an HTTP call to the scene being
    /// opened, as OnAccount and OnUser do.
    /// </summary>
    private SceneRequest Open(SceneID scene, params object?[] args)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        return m_scene_object.OpenScene(scene, args);
    }

    public void OnSound() => Open(SceneID.OptionSound);

    public void OnSystem() => Open(SceneID.OptionSystem);

    public void OnRace() => Open(SceneID.OptionRace);

    public void OnProfile() => Open(SceneID.OptionProfile);

    public void OnOther() => Open(SceneID.OptionOther);

    public void OnHelp() => Open(SceneID.WebView, URLList.Destination.HowToIndex);

    public void OnAccount() => Open(SceneID.OptionAccount).WithHTTPRequest(Api.AuthOauthStatus);

    public void OnUser()
    {
        ApiTavrinRequestUserAchievement request = ApiRequestCache.Get<ApiTavrinRequestUserAchievement>();
        // Without an account record the target id is 0, and the scene is opened all the same.
        request.targetUserId = HTTPQueue.GetAccountRecord()?.ID ?? 0;
        Open(SceneID.OptionUser).WithHTTPRequest(Api.UserAchievement, request);
    }

    public void OnContact()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        BrowserPage.Open(URLList.Load().GetURL(URLList.Destination.ContactAndFAQAndroid));
    }

    public void OnFAQ() => OnContact();

    public void OnTitle()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility.InstantiateConfirmBackTitle()?.TakeReturn();
    }

    public void OnMovie()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility
            .InstantiateMessageBoxYesNo("TEXT_ID_OPTION_MOVIE_ATTENTION", yes =>
            {
                if (yes)
                    OpeningFilm.Open(m_scene_object);
            })
            ?.TakeReturn();
    }
}
