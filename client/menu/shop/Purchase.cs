using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>One purchase in any shop: how many, sure, sent, received. When it fails, the question of how many comes again.</summary>
internal sealed class Purchase
{
    /// <param name="on_answer">What the player has received; none after a failure.</param>
    public delegate void Request(int count, Action<List<SimpleItem>?> on_answer);

    public required SceneObject Scene { get; init; }
    public required string Title { get; init; }
    public required List<SimpleItem> Items { get; init; }
    public required SimpleItem? Price { get; init; }

    /// <summary>That can be had at once, as the stock is now: it may change while a dialog stands open. None when this isn't on offer any
    /// more.</summary>
    public required Func<int?> Most { get; init; }
    public required Request Buy { get; init; }

    /// <summary>And unwraps the parts.</summary>
    public required Request BuyAndOpen { get; init; }
    public required Action<int, List<SimpleItem>> OnBought { get; init; }

    /// <summary>The stock: what is refused may have been sold out on another device.</summary>
    public required Action<Action> ReadAgain { get; init; }

    /// <summary>Whether a kit finds a free place is told by the machines, and the last purchase may have built one.</summary>
    public void Begin() => MenuUtility.WaitSynchronizeMachine(Scene, flag_set_dirty: false, () =>
        {
            if (Most() > 1)
                Ask(1);
            else
                Confirm(1, on_failed: null);
        });

    /// <summary>Once there is no choice left, the shelf says so.</summary>
    private void Ask(int count)
    {
        if (Most() is > 1 and var most)
            MenuShopTop.CreateMultiBuyDialog(Title, Items, Price, most, Math.Min(count, most), chosen =>
                Confirm(chosen, () => Ask(chosen))
            );
    }

    private void Confirm(int count, Action? on_failed)
    {
        if (Most() is not { } most)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SHOP_LIST_UPDATE", flag_error_se: true);
            return;
        }
        MenuShopTop.CreateConfirmDialogBuy(Title, Items, Price, most, count, (buys, opens) =>
        {
            List<ConsumeItem> wrapped = opens ? ToOpen(Items, count) : [];
            if (!buys)
                on_failed?.Invoke();
            else if (wrapped.Count == 0)
                Buy(count, Receive);
            else
                MenuUtility.WaitSynchronizeItem(Scene, CATEGORY_PARTS, flag_set_dirty: false, () =>
                {
                    if (MenuUtility.CheckOpenQivCount(wrapped, on_failed, "TEXT_ID_QIV_FULL_BUY"))
                        BuyAndOpen(count, Receive);
                });

            void Receive(List<SimpleItem>? received)
            {
                if (received is not null)
                {
                    SoundUtility.PlayMenuSE(OutGame_SE.Menu_Shop_Buy_Decide);
                    PlatformToast.ShowAtOnce(TextTable.GetText("TEXT_ID_UI_SHOP_BOUGHT", NameOf(received, count)));
                    OnBought(count, received);
                }
                else if (Scene.IsAlive())
                    ReadAgain(() => on_failed?.Invoke());
            }
        });
    }

    /// <summary>One kind of thing by its own name and number, more of them as they were offered.</summary>
    private string NameOf(List<SimpleItem> received, int count)
    {
        if (received.DistinctBy(static item => item.itemId).Count() == 1)
            return Times(MenuUtility.GetItemName(received[0].itemId) ?? "", received.Sum(static item => item.quantity));
        return Times(TextTable.GetText(Title), count);

        static string Times(string name, int count) => count > 1 ? $"{name} {MenuUtility.CountText(count)}" : name;
    }

    /// <summary>Parts are only opened when there is nothing else in the offer.</summary>
    internal static List<ConsumeItem> ToOpen(List<SimpleItem> items, int count) =>
        items.Exists(static item => ItemID.GetCategory(item.itemId) != CATEGORY_UNOPENED)
            ? []
            :
            [
                .. items.Select(item => new ConsumeItem
                {
                    itemId = item.itemId,
                    rarity = item.rarity,
                    consumeQuantity = count * item.quantity,
                }),
            ];
}
