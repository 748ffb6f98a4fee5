using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Network;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>Second step: signing in with the service that the account was linked to.</summary>
public sealed class TakeoverSelectSNS : Component
{
    public const string TEMPLATE_PATH = "Menu/Entrance/TakeoverSelectSNS";

    [SceneData] private Label m_platform_text = null!;

    private TouchCoverScope? m_cover;

    protected override void OnFirstFrame()
    {
        m_platform_text.Text = TextTable.GetText("TEXT_ID_TAKEOVER_SELECT_GOOGLE");
        StartRoutine(WaitForRecords());
    }

    /// <summary>Both would be written over while they are read.</summary>
    private static IEnumerator WaitForRecords()
    {
        using var cover = new TouchCoverScope(SceneID.Title);
        while (AccountRecord.IsLoading || CacheDataHolder.UserName.IsLoading()) yield return null;
    }

    public void OnPlatformSNS()
    {
        BeginSignIn();
        TakeoverUtility.SignInGoogle(code => Confirm<ApiTavrinResponseAuthGoogleConfirm>("auth/google/confirm", new ApiTavrinRequestAuthGoogleConfirm { authCode = code }, TakeoverLast.SNSType.Google), OnFailure);
    }

    public void OnTwitter()
    {
        BeginSignIn();
        TakeoverUtility.SignInTwitter((token, secret) => Confirm<ApiTavrinResponseAuthTwitterConfirm>("auth/twitter/confirm", new ApiTavrinRequestAuthTwitterConfirm { oauthToken = token, oauthTokenSecret = secret }, TakeoverLast.SNSType.Twitter), OnFailure);
    }

    private void BeginSignIn()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_cover = new TouchCoverScope(SceneID.Title);
    }

    private void Confirm<T>(string command, ApiTavrinRequest request, TakeoverLast.SNSType service) where T : ApiTavrinResponse, new()
    {
        m_cover?.Dispose();
        if (this == null || SceneStock.GetSceneObject(SceneID.Title) is not { } title) return;
        HTTPConnection call = title.HTTPRequest<T>(command, request);
        if (Widget.Make<TakeoverLast>(TakeoverLast.TEMPLATE_PATH, Transform.Parent) is { } last) (last.SNS, last.ConfirmConnection) = (service, call);
        Destroy(GameObject);
    }

    private void OnFailure()
    {
        m_cover?.Dispose();
        if (this != null) Destroy(GameObject);
    }

    protected override void OnDestroyed() => m_cover?.Dispose();

    public void OnCancel()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseWithAnimation();
    }
}
