using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Sends what the item shop asks of the server, one purchase or change of offers at a time. What is on offer stands in the
/// player's line-up table.</summary>
public sealed class MenuShopManager : Component
{
    private readonly SingleRequest m_requests = new();

    public SceneObject? SecneObject { get; set; }

    public static MenuShopManager GetInstance() => new GameObject("MenuShopManager").AddComponent<MenuShopManager>();

    /// <summary>Brings the line-up up to date; ends with an error too, and the caller then shows what the table holds.</summary>
    public void RequestShopLineup(Action? on_recieved)
    {
        if (m_requests.IsBusy)
            on_recieved?.Invoke();
        else
            StartRoutine(Wait());

        IEnumerator Wait()
        {
            var needs = new Needs(null);
            needs.Table(UserDataHolder.ShopLineUp);
            yield return needs.Wait();
            on_recieved.SafeInvoke();
        }
    }

    /// <param name="on_recieved">Gets what the player has received; null when nothing was bought.</param>
    public void RequestBuyContents(int id, int category, int count, Action<List<SimpleItem>?>? on_recieved) =>
        m_requests.Send(
            SecneObject,
            Api.ShopBuyContents,
            new()
            {
                templateContentsId = id,
                category = category,
                quantity = count,
            },
            answer => on_recieved.SafeInvoke(answer is null ? null : answer.addItemList ?? [])
        );

    /// <summary>The same, and the server unwraps the parts at once.</summary>
    public void RequestBuyContentsAndOpenedParts(int id, int category, int count, Action<List<SimpleItem>?>? on_recieved) =>
        m_requests.Send(
            SecneObject,
            Api.ShopBuyContentsAndOpenedParts,
            new()
            {
                templateContentsId = id,
                category = category,
                quantity = count,
            },
            answer => on_recieved.SafeInvoke(answer is null ? null : answer.addItemList ?? [])
        );

    /// <summary>New offers now; true once they have been read.</summary>
    public void RequestUpdateLineup(Action<bool>? on_recieved) => m_requests.Send(SecneObject, Api.ShopUpdateLineup, new(), answer =>
        {
            if (answer is null)
            {
                on_recieved.SafeInvoke(false);
                return;
            }
            UserDataHolder.ShopLineUp.SetDirty();
            RequestShopLineup(() => on_recieved.SafeInvoke(true));
        });
}
