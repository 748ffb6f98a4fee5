namespace Tavrin.Client.Menu;

/// <summary>A step on the way to something that is paid for, so the terms of payment are at hand.</summary>
public abstract class UserCupCreateScreen : UserCupScreen
{
    private protected static bool IsStarCoin(int item_id) =>
        item_id is Definitions.Item.MONEY_STAR_COIN or Definitions.Item.MONEY_FREE_STAR_COIN;

    private protected static bool IsCoin(int item_id) => item_id == Definitions.Item.MONEY_COIN;

    public void OnClickedButtonTransactionLaw() => OpenPage(URLList.Destination.TransactionLaw);

    public void OnClickedButtonSettlementLaw() => OpenPage(URLList.Destination.SettlementLaw);
}
