namespace Tavrin.Server;

/// <summary>One item that waits in the present box, or that was taken from it.</summary>
public sealed class PresentDocument : Document
{
    /// <summary>A text id of the game, or the title itself.</summary>
    public string Title { get; set; } = "";

    public List<string> TitleOptions { get; set; } = [];
    public int ItemId { get; set; }
    public int Quantity { get; set; }
    public int Rarity { get; set; }
    public long Until { get; set; }

    /// <summary>0 while it waits.</summary>
    public long TakenAt { get; set; }
}

/// <summary>Puts items into the present box instead of giving them at once.</summary>
public sealed class Presents(Request request)
{
    /// <summary>The day on which it comes isn't one of them, so that it reads "30 d" at first.</summary>
    private const long KeptFor = 30 * 86400;

    /// <summary>What can be taken now, oldest first.</summary>
    public IEnumerable<PresentDocument> Waiting =>
        request.Store.All<PresentDocument>(request.UserId).Where(present => present.TakenAt == 0 && present.Until > request.Now);

    /// <param name="title">A text id of the game, or the title itself.</param>
    public void Send(string title, IEnumerable<SimpleItem> items, long until = 0, params List<string> titleOptions) =>
        SendTo(request.UserId, title, items, until, titleOptions);

    public void SendTo(long userId, string title, IEnumerable<SimpleItem> items, long until = 0, params List<string> titleOptions)
    {
        foreach (SimpleItem item in items)
        {
            request.Store.Save(
                new PresentDocument
                {
                    Owner = userId,
                    Id = request.Store.NextId<PresentDocument>(userId),
                    Title = title,
                    TitleOptions = titleOptions,
                    ItemId = item.itemId,
                    Quantity = item.quantity,
                    Rarity = item.rarity,
                    Until = until != 0 ? until : request.Calendar.Window("day", request.Now).End + KeptFor,
                }
            );
        }
    }
}
