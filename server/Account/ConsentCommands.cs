/*
 * Hands out a new token with the consent page's address on the request's own host, and tells the
 * coins of an account to a caller who names both its user id and its contact id.
 */
using System.Text;

namespace Tavrin.Server.Account;

/// <summary>The way to the consent service.</summary>
public sealed class ConsentCommands : CommandGroup
{
    [Command("corvane/token", Reads = true)]
    public ApiTavrinResponseCorvaneToken Token(Request request, ApiTavrinRequestCorvaneToken body) =>
        new()
        {
            token = Convert.ToBase64String(Encoding.UTF8.GetBytes(Server.Consent.NewToken())),
            url = request.Host + "/consent",
            environment = "local",
        };

    /// <summary>For the support page, which knows no session: who asks must name the account's contact id as well.</summary>
    [Command("user/moneyInfo", Reads = true)]
    public ApiTavrinResponseUserMoneyInfo Money(Request request, ApiTavrinRequestUserMoneyInfo body)
    {
        AccountDocument? account = request.Store.Find<AccountDocument>(body.targetUserId);
        // An unknown user and a wrong contact id get the same empty answer, so the caller can't
        // tell which of the two failed.
        if (account is null || account.ContactId != body.contactId)
            return new ApiTavrinResponseUserMoneyInfo();
        // Has to come before Ledger and Player are read, as the coins and the name must be those
        // of the named account.
        request.Become(account.Owner);
        return new ApiTavrinResponseUserMoneyInfo
        {
            freeMoney = (int)request.Ledger.Held(Definitions.Item.MONEY_FREE_STAR_COIN),
            money = (int)request.Ledger.Held(Definitions.Item.MONEY_STAR_COIN),
            refundContactId = account.ContactId.ToString(),
            userName = request.Player.Name,
        };
    }
}
