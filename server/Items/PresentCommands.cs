/*
 * Keeps a player's presents as documents and tells them apart by TakenAt: 0 means the present
 * still waits in the box, anything else is the time it was taken and puts it into the log. Login
 * prolongs presents for somebody who was away, and checkPresent deletes what is over or has fallen
 * out of the log. The list commands share Matching, Page and Record. Both commands that take
 * presents run through the private Take, which gives the contents to the player and stamps the
 * present.
 */
namespace Tavrin.Server.Items;

/// <summary>The present box and its log.</summary>
public sealed class PresentCommands : CommandGroup
{
    private const int PageSize = 30;
    private const int KeptInLog = 100;

    /// <summary>Presents whose time is over. They come back when the date was wrong.</summary>
    private const int KeptTooLate = 100;

    /// <summary>So long they wait for somebody who comes back, in seconds. While he was away he couldn't take them.</summary>
    private const long KeptAfterReturn = 7 * 86400;

    /// <summary>
    /// Measured from the login before this one; exactly seven days already count as an absence.
    /// </summary>
    private const long Absence = 7 * 86400;

    /// <summary>Filters by the first digit of what a present holds.</summary>
    private static readonly (int Id, string Name, int[] Categories)[] s_filters =
    [
        (1, "Parts", [Definitions.Item.CATEGORY_PARTS, Definitions.Item.CATEGORY_UNOPENED]),
        (2, "Coins", [6]),
        (3, "Materials", [7, 8]),
        (4, "Other", [3, 4, 5, 9]),
    ];

    public override void Login(Request request, bool newDay)
    {
        long before = request.Player.LoginBefore;
        if (request.Now - before < Absence)
            return;
        long least = request.Now + KeptAfterReturn;
        // Prolongs only untaken presents that were still open at the login before and end within
        // the next seven days. For somebody last here on day 0 and back on day 10, presents ending
        // on day 3 or 12 now end on day 17. One that was over before day 0 stays over, and one
        // ending on day 20 keeps its date.
        foreach (
            PresentDocument present in request
                .Store.All<PresentDocument>(request.UserId)
                .Where(present => present.TakenAt == 0 && present.Until > before && present.Until < least)
                .ToList()
        )
        {
            present.Until = least;
            request.Store.Save(present);
        }
    }

    /// <summary>Whatever is due was put into the box by those who know of it, at login; old things leave it here.</summary>
    [Command("present/checkPresent", AgainBecause = "tidies up; twice is as good as once")]
    public ApiTavrinResponsePresentCheckPresent Check(Request request)
    {
        List<PresentDocument> all = request.Store.All<PresentDocument>(request.UserId);
        // Of the presents whose time is over, the last 100 in the store's order stay: with 130 of
        // them, the first 30 go. Of those taken, the 100 most recent stay.
        IEnumerable<PresentDocument> old = all.Where(present => present.TakenAt == 0 && present.Until <= request.Now)
            .SkipLast(KeptTooLate)
            .Concat(all.Where(present => present.TakenAt != 0).OrderByDescending(present => present.TakenAt).Skip(KeptInLog));
        // The query is lazy, so the list settles what goes before the first deletion.
        foreach (PresentDocument present in old.ToList())
            request.Store.Delete(present);
        return new ApiTavrinResponsePresentCheckPresent();
    }

    [Command("present/filterList", Reads = true)]
    public ApiTavrinResponsePresentFilterList Filters(Request request) =>
        new() { filterList = [.. s_filters.Select(filter => new PresentFilter { filterId = filter.Id, filterName = filter.Name })] };

    [Command("present/presentList", Reads = true)]
    public ApiTavrinResponsePresentPresentList List(Request request, ApiTavrinRequestPresentPresentList body)
    {
        IEnumerable<PresentDocument> presents = Matching(request.Presents.Waiting, body.filterIds);
        // The order of Waiting counts as ascending. Any sort but "asc" turns it round before the
        // page is cut, so page 0 then starts with the last present.
        return new ApiTavrinResponsePresentPresentList
        {
            presentList = Page(body.sort == "asc" ? presents : presents.Reverse(), body.page),
            getLimit = PageSize,
        };
    }

    /// <summary>
    /// The filter comes before the limit, so the 100 entries are counted within the chosen filters.
    /// Presents taken together carry the same time; the id settles their order and keeps pages from
    /// overlapping.
    /// </summary>
    [Command("present/receivedLog", Reads = true)]
    public ApiTavrinResponsePresentReceivedLog Log(Request request, ApiTavrinRequestPresentReceivedLog body) =>
        new()
        {
            presentList = Page(
                Matching(request.Store.All<PresentDocument>(request.UserId).Where(present => present.TakenAt != 0), body.filterIds)
                    .OrderByDescending(present => present.TakenAt)
                    .ThenByDescending(present => present.Id)
                    .Take(KeptInLog),
                body.page
            ),
        };

    [Command("present/received")]
    public ApiTavrinResponsePresentReceived Take(Request request, ApiTavrinRequestPresentReceived body)
    {
        HashSet<long> wanted = [.. body.userPresentIdList];
        // Looks among the waiting presents only, so ids that are unknown or already taken are
        // passed over without an error, and an id sent twice counts once.
        List<PresentDocument> presents = [.. request.Presents.Waiting.Where(present => wanted.Contains(present.Id))];
        return new ApiTavrinResponsePresentReceived { receivedPresentIdList = [.. Take(request, presents).Select(present => present.Id)] };
    }

    [Command("present/receivedAll")]
    public ApiTavrinResponsePresentReceivedAll TakeAll(Request request, ApiTavrinRequestPresentReceivedAll body)
    {
        // Made a list before anything is taken, so that its count still tells how many matched. If
        // five match and three fit, the answer says 5 and 3.
        List<PresentDocument> presents = [.. Matching(request.Presents.Waiting, body.filterIds)];
        List<PresentDocument> taken = Take(request, presents);
        return new ApiTavrinResponsePresentReceivedAll
        {
            presentList = [.. taken.Select(Record)],
            presentCount = presents.Count,
            receivedCount = taken.Count,
        };
    }

    /// <summary>What doesn't fit stays in the box.</summary>
    private static List<PresentDocument> Take(Request request, List<PresentDocument> presents)
    {
        List<PresentDocument> taken = [];
        // The filter is lazy on purpose: HasRoom is asked just before each present is given and so
        // sees what the earlier ones filled. Asked for all in advance, two presents could both
        // pass for one free place. One that doesn't fit is skipped, and the later ones are still
        // tried.
        foreach (
            PresentDocument present in presents.Where(present => request.Ledger.HasRoom(present.ItemId, present.Quantity, present.Rarity))
        )
        {
            request.Ledger.Give(present.ItemId, present.Quantity, present.Rarity);
            present.TakenAt = request.Now;
            request.Store.Save(present);
            taken.Add(present);
        }
        return taken;
    }

    private static IEnumerable<PresentDocument> Matching(IEnumerable<PresentDocument> presents, List<int> filterIds)
    {
        // Ids 1 and 3 together give both part categories plus 7 and 8. No ids, or only unknown
        // ones, leave the set empty, which means no filter rather than no presents.
        HashSet<int> categories = [.. s_filters.Where(filter => filterIds.Contains(filter.Id)).SelectMany(filter => filter.Categories)];
        return categories.Count == 0 ? presents : presents.Where(present => categories.Contains(ItemID.GetCategory(present.ItemId)));
    }

    /// <summary>
    /// Pages count from 0, and a negative one is read as 0. Page 2 skips 60 presents; a page past
    /// the end is empty.
    /// </summary>
    private static List<Present> Page(IEnumerable<PresentDocument> presents, int page) =>
        [.. presents.Skip(Math.Max(0, page) * PageSize).Take(PageSize).Select(Record)];

    private static Present Record(PresentDocument present)
    {
        // A title is either the id of a text or the text itself. It goes into the field for its
        // kind and the other is left empty.
        bool isText = present.Title.StartsWith("TEXT_ID_", StringComparison.Ordinal);
        return new Present
        {
            userPresentId = present.Id,
            titleTextId = isText ? present.Title : "",
            titleTextOption = present.TitleOptions,
            title = isText ? "" : present.Title,
            closedAt = (int)present.Until,
            itemId = present.ItemId,
            rarity = present.Rarity,
            quantity = present.Quantity,
            receivedAt = (int)present.TakenAt,
        };
    }
}
