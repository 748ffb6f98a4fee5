/*
 * Shows which sign-in services the account is linked to, and links or unlinks them. OnUpdate takes
 * the server's status answer from the scene's connection into two flags and draws the pictures
 * from them in each frame. The buttons read the same flags to choose between signing in, which
 * leads to Save, and AskToRemove. Their callbacks change a flag only after the server has reported
 * success.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>Links the account to a sign-in service, so that it can be taken to another device.</summary>
[SceneBehaviour]
public sealed class OptionAccount : Component
{
    [SceneData]
    private GameObject m_platform_registered_image = null!;

    [SceneData]
    private GameObject m_twitter_registered_image = null!;

    [SceneData]
    private Label m_description_text = null!;

    /// <summary>
    /// Set when the scene has been initialized. OnUpdate checks it for null, since it may run
    /// before that.
    /// </summary>
    private SceneObject m_scene_object = null!;
    private bool m_is_platform_registered,
        m_is_twitter_registered;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        OptionFooter.Show(m_scene_object = scene);
        m_description_text.Text = TextTable.GetText("TEXT_ID_OPTION_ACCOUNT_DESCRIPTION_ANDROID");
    }

    protected override void OnUpdate()
    {
        // Polls for a finished answer and clears the connection, so that each answer is handled
        // once and not again in the next frame. Only a failed status call closes the screen, and
        // not while an error transition is already under way.
        if (m_scene_object != null && m_scene_object.HTTPConnection is { IsComplete: true } answered)
        {
            m_scene_object.HTTPConnection = null;
            if (answered.Response is ApiTavrinResponseAuthOauthStatus status && answered.IsSuccess)
            {
                m_is_platform_registered = status.isSavedGoogle != 0;
                m_is_twitter_registered = status.isSavedTwitter != 0;
            }
            else if (answered.Command == Api.AuthOauthStatus.Path && !ErrorTransition.IsInProgress)
                m_scene_object.CloseSelfScene(); // what is linked isn't known, and must not look as if nothing were
        }
        // Redrawn from the flags in each frame, so the callbacks below need only set a flag and no
        // refresh.
        m_platform_registered_image.SetActive(m_is_platform_registered);
        m_twitter_registered_image.SetActive(m_is_twitter_registered);
    }

    public void OnGoogle()
    {
        // What a press does depends on the flag alone: linked leads to the question about removal,
        // not linked to the sign-in.
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_is_platform_registered)
            AskToRemove(Api.AuthGoogleCancel, () => m_is_platform_registered = false);
        else
            SignIn();
    }

    /// <summary>A name that somebody else has is refused: the window opens again with what was written.</summary>
    private void SignIn() =>
        TakeoverUtility.SignInGoogle(
            code =>
                Save(
                    Api.AuthGoogleSave,
                    new() { authCode = code },
                    () => m_is_platform_registered = true,
                    () =>
                    {
                        // The refused text is handed to the dialog before SignIn runs again, which
                        // passes through Save once more. This repeats for each refusal, while a
                        // network error doesn't lead here.
                        SignInDialog.BeginWith(code);
                        SignIn();
                    }
                ),
            on_failure: null
        );

    public void OnTwitter()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_is_twitter_registered)
            AskToRemove(Api.AuthTwitterCancel, () => m_is_twitter_registered = false);
        else
        {
            // No on_refused is given, so a refused save leaves the flag false and doesn't start
            // the sign-in again.
            TakeoverUtility.SignInTwitter(
                (token, secret) =>
                    Save(Api.AuthTwitterSave, new() { oauthToken = token, oauthTokenSecret = secret }, () =>
                        m_is_twitter_registered = true
                    ),
                on_failure: null
            );
        }
    }

    /// <summary>
    /// Sends what a sign-in returned. on_saved runs on success; on_refused runs only if the server
    /// was reached and the screen still exists, because after a network error nothing is known to
    /// be wrong with the input.
    /// </summary>
    private void Save<TRequest, T>(Command<TRequest, T> command, TRequest request, Action on_saved, Action? on_refused = null)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        // The sign-in answers later, when the screen may be gone. A plain reference to this can't
        // be null, so the test depends on how Component defines equality.
        if (this == null)
            return;
        HTTPConnection call = m_scene_object.HTTPRequest(command, request);
        call.OnSuccess.AddListener(_ => on_saved());
        call.OnError.AddListener(failed =>
        {
            if (this != null && !failed.IsNetworkError)
                on_refused?.Invoke();
        });
    }

    private void AskToRemove<TRequest, T>(Command<TRequest, T> command, Action on_removed)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new() =>
        MenuUtility
            .InstantiateMessageBoxYesNo(
                "TEXT_ID_TAKEOVER_CONFIRM_CANCEL",
                yes =>
                {
                    // Without a yes nothing is sent and the link stays.
                    if (!yes)
                        return;
                    // The flag falls only in the success callback. After a failed call the picture
                    // goes on showing the service as linked.
                    m_scene_object
                        .HTTPRequest(command)
                        .OnSuccess.AddListener(_ =>
                        {
                            MenuUtility.InstantiateMessageBoxOk(
                                "TEXT_ID_TAKEOVER_CANCELED",
                                flag_message_center: true,
                                flag_error_se: true
                            );
                            on_removed();
                        });
                },
                "TEXT_ID_TAKEOVER_CONFIRM_CANCEL_TITlE"
            )
            ?.WarnOfLoss();
}
