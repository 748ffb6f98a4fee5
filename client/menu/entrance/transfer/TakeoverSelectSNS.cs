using System.Collections;
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

/// <summary>Second step: signing in as on the other device. The sign-in is a window of the game, so nothing covers it meanwhile.</summary>
public sealed class TakeoverSelectSNS : Component
{
    public const string TEMPLATE_PATH = "Menu/Entrance/TakeoverSelectSNS";

    [SceneData]
    private Label m_platform_text = null!;

    protected override void OnFirstFrame()
    {
        m_platform_text.Text = TextTable.GetText("TEXT_ID_TAKEOVER_SELECT_GOOGLE");
        StartRoutine(WaitForRecords());
    }

    /// <summary>Both would be written over while they are read.</summary>
    private static IEnumerator WaitForRecords()
    {
        using var cover = new TouchCoverScope(SceneID.Title);
        while (AccountRecord.IsLoading || CacheDataHolder.UserName.IsLoading())
            yield return null;
    }

    public void OnPlatformSNS()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        SignIn();
    }

    /// <summary>The passphrase may have been mistyped: the window opens again with what was written.</summary>
    private void SignIn() =>
        TakeoverUtility.SignInGoogle(code => Confirm(Api.AuthGoogleConfirm, new() { authCode = code }, TakeoverLast.SNSType.Google, () =>
                {
                    SignInDialog.BeginWith(code);
                    SignIn();
                }), OnFailure);

    public void OnTwitter()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        TakeoverUtility.SignInTwitter(
            (token, secret) =>
                Confirm(
                    Api.AuthTwitterConfirm,
                    new() { oauthToken = token, oauthTokenSecret = secret },
                    TakeoverLast.SNSType.Twitter,
                    on_refused: null
                ),
            OnFailure
        );
    }

    /// <summary>The account is shown once it is known; until then this window stays.</summary>
    private void Confirm<TRequest, T>(Command<TRequest, T> command, TRequest request, TakeoverLast.SNSType service, Action? on_refused)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (this == null || SceneStock.GetSceneObject(SceneID.Title) is not { } title)
            return;
        HTTPConnection call = title.HTTPRequest(command, request);
        call.OnSuccess.AddListener(found =>
        {
            if (this == null)
                return;
            if (Widget.Make<TakeoverLast>(TakeoverLast.TEMPLATE_PATH, Transform.Parent) is { } last)
            {
                last.SNS = service;
                last.ConfirmConnection = found;
            }
            Destroy(GameObject);
        });
        call.OnError.AddListener(_ =>
        {
            if (this != null)
                on_refused?.Invoke();
        });
    }

    private void OnFailure()
    {
        if (this != null)
            Destroy(GameObject);
    }

    public void OnCancel()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseWithAnimation();
    }
}
