using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Signs the player in to an outside service and hands over what the game server needs to know the account by.</summary>
public static class TakeoverUtility
{
    public delegate void GoogleSignInSuccessCallBack(string auth_code);
    public delegate void TwitterSignInSuccessCallBack(string token, string token_secret);
    public delegate void GameCenterSignInSuccessCallBack(string user_id);
    public delegate void SignInWithAppleCallBack(string token);
    public delegate void SignInFailureCallBack();

    public static void SignInGoogle(GoogleSignInSuccessCallBack? on_success, SignInFailureCallBack? on_failure) =>
        CoroutineHelper.StartStaticCoroutine(signInGoogle(on_success, on_failure));

    public static void SignInTwitter(TwitterSignInSuccessCallBack? on_success, SignInFailureCallBack? on_failure) =>
        CoroutineHelper.StartStaticCoroutine(signInTwitter(on_success, on_failure));

    /// <summary>Another platform's service.</summary>
    public static void SignInGameCenter(GameCenterSignInSuccessCallBack? on_success, SignInFailureCallBack? on_failure) => Fail(on_failure);

    /// <summary>Another platform's service. It says so: a screen that waits must not stay covered.</summary>
    public static void SignInWithApple(SignInWithAppleCallBack? on_success, SignInFailureCallBack? on_failure) => Fail(on_failure);

    public static IEnumerator signInGoogle(GoogleSignInSuccessCallBack? on_success, SignInFailureCallBack? on_failure)
    {
        if (AndroidPluginBridge.Bridge is not { } plugin)
        {
            Fail(on_failure);
            yield break;
        }
        plugin.SignInGooglePlayService();
        while (plugin.IsSignInProgress())
            yield return null;
        string code = plugin.GetServerAuthCode();
        if (string.IsNullOrEmpty(code))
            on_failure?.Invoke(); // the player has cancelled, and needn't be told
        else
            on_success?.Invoke(code);
        plugin.FinSignInProcess();
    }

    /// <summary>The game keeps no session of the service; only the server keeps the credential.</summary>
    public static IEnumerator signInTwitter(TwitterSignInSuccessCallBack? on_success, SignInFailureCallBack? on_failure)
    {
        if (SceneStock.GetSceneObject(SceneID.Resident)?.GetComponentInChildren<SNSBridge>(includeInactive: true) is { } bridge)
        {
            SNSBridge.Request request = bridge.LogInTwitter();
            while (!request.is_done)
                yield return null;
            if (!request.is_failed && bridge.TwitterSession is { } session && bridge.LogOutTwitter() == SNSBridge.Result.Succeeded)
            {
                on_success?.Invoke(session.token, session.secret);
                yield break;
            }
        }
        Fail(on_failure);
    }

    private static void Fail(SignInFailureCallBack? on_failure)
    {
        openDialog("TEXT_ID_TAKEOVER_ERROR");
        on_failure?.Invoke();
    }

    public static void openDialog(string message_id, Action? on_finished = null) =>
        MenuUtility.InstantiateMessageBoxOk(message_id, on_finished, flag_message_center: true, flag_error_se: true);
}
