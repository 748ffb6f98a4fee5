/*
 * Runs a consent flow as a chain of coroutines that share one CorvaneCore, which carries the user
 * id, the result code and the callback. procRequestURL obtains address and key and then hands over
 * to procRequestCorvane; a caller that has both already enters there directly. That second part
 * loads the known choices, shows the dialog if needed, pauses while the caller creates the account
 * or logs in, and uploads. The pause ends only through the IHandle, by Submit or Cancel. Each path
 * through the coroutines ends in InvokeOnFinished.
 */
using System.Collections;

namespace Tavrin.Client.Corvane;

/// <summary>
/// One consent flow: fetches the key to the service, asks the player when that is due, lets the caller make the account or log in,
/// and sends the choices. It outlives the screen that started it and reports one code.
/// </summary>
public static class CorvaneWrapper
{
    public enum CheckStatus
    {
        /// <summary>No account yet: always asks.</summary>
        NewUser = 0,

        /// <summary>Asks only whom the service doesn't know.</summary>
        LogIn = 1,

        /// <summary>From the options: always asks, with the present choices.</summary>
        InGame = 2,
    }

    /// <summary>Held by whoever stands between the question and the sending.</summary>
    public interface IHandle
    {
        void Submit(string user_id);
        void Submit(string user_id, Action<int>? on_finished);
        void Cancel();
        bool IsReject();
    }

    /// <summary>
    /// Connects the caller with the running coroutine: Submit and Cancel only set flags, which
    /// procRequestCorvane polls once a frame. Nothing is sent from within these calls.
    /// </summary>
    private sealed class HandleImpl(CorvaneCore core, CheckStatus status, Action<IHandle>? interrupt) : IHandle
    {
        public CorvaneCore Core => core;
        public CheckStatus Status => status;
        public Action<IHandle>? Interrupt => interrupt;
        public bool TransitSubmit { get; set; }
        public bool IsCancelled { get; set; }

        public void Submit(string user_id)
        {
            core.SetUserID(user_id);
            TransitSubmit = true;
        }

        public void Submit(string user_id, Action<int>? on_finished)
        {
            // The callback is in place before Submit raises the flag that lets the coroutine go on
            // to its end.
            core.SetFinished(on_finished);
            Submit(user_id);
        }

        public void Cancel() => IsCancelled = true;

        public bool IsReject() => !core.Any();
    }

    /// <summary>From the options.</summary>
    public static IHandle RequestOpenConsentDialog(Action<int>? on_finished) =>
        RequestOpenConsentDialog(CheckStatus.InGame, OwnContactId, on_interrupt: null, on_finished);

    /// <summary>
    /// Returns as soon as the coroutine is started. The outcome arrives through on_finished, and
    /// on_interrupt is called only if the earlier steps let the flow get that far.
    /// </summary>
    public static IHandle RequestOpenConsentDialog(
        CheckStatus check_status,
        string user_id,
        Action<IHandle>? on_interrupt,
        Action<int>? on_finished
    )
    {
        var handle = new HandleImpl(new CorvaneCore(), check_status, on_interrupt);
        CoroutineHelper.StartStaticCoroutine(procRequestURL(handle, user_id, on_finished));
        return handle;
    }

    /// <summary>For a caller that holds address and key already.</summary>
    public static IHandle RequestOpenConsentDialog(
        string user_id,
        string url,
        string token,
        string env_prefix,
        CheckStatus check_status,
        Action<IHandle>? on_interrupt,
        Action<int>? on_finished
    )
    {
        var handle = new HandleImpl(new CorvaneCore(), check_status, on_interrupt);
        handle.Core.SetBaseData(url, token, env_prefix, user_id, on_finished);
        CoroutineHelper.StartStaticCoroutine(procRequestCorvane(handle));
        return handle;
    }

    /// <summary>The player's id at the service; empty without an account.</summary>
    public static string OwnContactId => HTTPQueue.GetAccountRecord() is { ContactID: not 0 } record ? record.ContactID.ToString() : "";

    private static IEnumerator procRequestURL(HandleImpl handle, string user_id, Action<int>? on_finished)
    {
        CorvaneCore core = handle.Core;
        // Set before the first request, so that a failure ahead of SetBaseData can already be
        // reported to the caller.
        core.SetFinished(on_finished);
        // InGame skips the address request and relies on HTTPQueue.ApiUrl being filled. If that is
        // empty, the token command builds no request and the flow ends with FATAL_ERROR.
        if (handle.Status != CheckStatus.InGame)
        {
            Operation<bool> addresses = HTTPQueue.RequestURL(HTTPURLGetter.OnMaintenanceDialogType.MessageBoxOnly);
            using (new TouchCoverScope(SceneID.Title))
                yield return addresses;
            if (ExceptionBoardHolder.HasError || !addresses.Result)
            {
                core.SetErrorCode(ErrorCode.GAME_URL_ERROR);
                core.InvokeOnFinished();
                yield break;
            }
        }
        var token = new CorvaneTavrinCommand_TokenGet();
        yield return requestCorvane(core, token);
        if (core.IsSucceeded)
        {
            core.SetBaseData(token.Url, token.Token, token.EnvPrefix, user_id, on_finished);
            yield return procRequestCorvane(handle);
        }
        else
            core.InvokeOnFinished();
    }

    /// <summary>Sends one call; a success leaves the last code as it is.</summary>
    private static IEnumerator requestCorvane(CorvaneCore core, ICorvaneCommand command)
    {
        // Cover and request are released when the coroutine ends, on the early exit too. The
        // answer must therefore be read before that, which is why ResponseCheck runs inside this
        // scope.
        using var cover = new TouchCoverScope(SceneID.Title);
        using WebRequest? request = command.Request(core);
        if (request is null)
        {
            core.SetErrorCode(ErrorCode.FATAL_ERROR);
            yield break;
        }
        yield return request;
        if (!command.ResponseCheck(core, request))
            core.SetErrorCode(command.GetErrorCode());
    }

    private static IEnumerator procRequestCorvane(HandleImpl handle)
    {
        CorvaneCore core = handle.Core;
        // A new user has no choices to fetch, so the dialog is due without asking the service. The
        // other two cases need the stored choices first, and a failure there ends the flow without
        // calling on_interrupt.
        if (handle.Status == CheckStatus.NewUser)
            core.IsRequiredOpen = core.IsNewRegister = true;
        else
        {
            yield return requestCorvane(core, new CorvaneCommand_ConsentInfosGet());
            if (!core.IsSucceeded)
            {
                core.InvokeOnFinished();
                yield break;
            }
            if (handle.Status == CheckStatus.InGame)
                core.IsRequiredOpen = true;
        }

        // For LogIn nothing in this method turns the flag on, so it counts as the core holds it
        // after the call for the choices.
        if (core.IsRequiredOpen)
        {
            // If the addresses of the terms can't be had, a new user still goes on to the
            // interrupt, but with the flag cleared, so that no choices are uploaded that were
            // never asked for. LogIn and InGame stop here.
            yield return requestCorvane(core, new CorvaneCommand_TermURLGet());
            if (core.IsSucceeded)
            {
                var dialog = new CorvaneDialogController();
                dialog.Setup(core, core.IsNewRegister);
                while (!dialog.IsEnd)
                {
                    dialog.CheckBack();
                    yield return null;
                }
            }
            else if (handle.Status == CheckStatus.NewUser)
                core.IsRequiredOpen = false; // the account is made all the same
            else
            {
                core.InvokeOnFinished();
                yield break;
            }
        }

        if (handle.Status != CheckStatus.InGame && handle.Interrupt is { } interrupt)
        {
            // Cleared before the callback runs, so that a Submit or Cancel made directly inside it
            // counts and the wait below ends at once.
            handle.TransitSubmit = handle.IsCancelled = false;
            interrupt(handle);
            // There is no time limit: whoever receives the handle must call Submit or Cancel, or
            // on_finished is never reached.
            while (!handle.TransitSubmit && !handle.IsCancelled)
                yield return null;
        }
        // Cancel leaves out the upload but not the final report, and sets no error code by itself.
        // InGame calls no interrupt, so its flags aren't reset and a Cancel made at any earlier
        // moment still holds here.
        if (core.IsRequiredOpen && !handle.IsCancelled)
            yield return requestCorvane(core, new CorvaneCommand_ConsentInfosUpload());
        core.InvokeOnFinished();
    }
}
