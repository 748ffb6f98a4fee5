using System.Collections;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>The game service as a whole is out of order: its own page says why and for how long, and what the player has there.</summary>
public static class NetworkServiceError
{
    private const float LONGEST_WAIT = 10;

    /// <summary>False when the service has named no page: then a message has to do.</summary>
    /// <param name="on_finished">The player has closed the page.</param>
    public static bool Execute(Action on_finished)
    {
        if (HTTPQueue.NoticeUrl.Length == 0)
            return false;
        CoroutineHelper.StartStaticCoroutine(Show(on_finished));
        return true;
    }

    private static IEnumerator Show(Action on_finished)
    {
        ApiTavrinResponseUserMoneyInfo own = new();
        if (AccountRecord.Exists())
        {
            using IDisposable cover = MenuScreen.LockForError();
            var account = AccountRecord.Load();
            using WebRequest request = HTTPDirectCall.Send(
                $"{HTTPQueue.ApiUrl.TrimEnd('/')}/{Api.UserMoneyInfo.Path}",
                new ApiTavrinRequestUserMoneyInfo { targetUserId = account.ID, contactId = account.ContactID },
                LONGEST_WAIT
            );
            yield return request;
            own = HTTPDirectCall.Read<ApiTavrinResponseUserMoneyInfo>(request) ?? own;
        }
        SceneRequest? page = SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.WebView, HTTPQueue.NoticeUrl, (Action<WebView>)(shown => Fill(shown.Page, own)));
        if (page is { IsRefused: false })
            page.AddFinishedEvent(_ => on_finished());
        else
            ErrorNotice.Show(TextTable.GetText("TEXT_ID_NETWORK_UNKNOWN_ERROR"), is_network_service_error: false, on_finished);
    }

    private static void Fill(PageView page, ApiTavrinResponseUserMoneyInfo own)
    {
        bool has_account = own.refundContactId.Length > 0;
        page.Replace("$UserName$", own.userName);
        page.Replace("$ContactId$", long.TryParse(own.refundContactId, out long id) ? id.ToCommaString() : "");
        page.Replace("$PaidCoins$", has_account ? own.money.ToCommaString() : "");
        page.Replace("$FreeCoins$", has_account ? own.freeMoney.ToCommaString() : "");
    }
}
