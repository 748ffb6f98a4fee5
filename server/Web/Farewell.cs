using System.Collections.Concurrent;
using System.Net;
using Tavrin.Server.Account;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Web;

/// <summary>
/// Where a player gives up a racer for good. The address that the game opens names the racer. Only who sits at the server's own machine
/// can do it here; everybody else reads whom to ask.
/// </summary>
internal sealed class Farewell(GameServer server)
{
    public const string Page = "DeleteAccount";

    private const string Title = "Delete my racer",
        Asked = "asked",
        NobodysName = "Racer";
    private const int MostAsked = 100;

    private static readonly Lazy<LinkKeys> s_keys = new(static () =>
    {
        using StreamReader reader = new(Resources.Open("links.json"));
        return Json.Read<LinkKeys>(reader.ReadToEnd())!;
    });

    /// <summary>Which racer each shown question is about. Another site can send an answer, but doesn't know the question.</summary>
    private readonly ConcurrentDictionary<string, long> m_asked = new();

    public static bool IsFor(HttpContext context, string page) => page == Page && Pages.IsAtTheServer(context);

    public async Task<string> AnswerAsync(HttpContext context)
    {
        if (!HttpMethods.IsPost(context.Request.Method))
            return await AskAsync(context.Request.Query);
        string asked = context.Request.HasFormContentType ? (await context.Request.ReadFormAsync())[Asked].ToString() : "";
        if (!m_asked.TryRemove(asked, out long owner))
            return Say("This page has grown old. Open it again from the game.");
        return await server.WithStoreAsync(store => Remove(new Request(server, store, owner)));
    }

    private async Task<string> AskAsync(IQueryCollection query)
    {
        PageUser user = UserOf(query["dt"].ToString(), query["tm"].ToString(), query["rid"].ToString());
        if (!long.TryParse(user.Read(query["user_id"].ToString()), out long contactId))
            return Say("Open this page from the game's options.");
        PlayerDocument? player = await server.WithStoreAsync(store =>
            AccountDocument.Find(store, contactId) is { } account ? store.Find<PlayerDocument>(account.Owner) : null
        );
        if (player is null)
            return Say("This server doesn't know that racer. It may be gone already.");
        if (m_asked.Count >= MostAsked)
            m_asked.Clear();
        string asked = Secrets.New(),
            name = WebUtility.HtmlEncode(player.Name);
        m_asked[asked] = player.Owner;
        return Pages.Wrap(
            Title,
            $"""
            <p><b>{name}</b>, level {player.Level}: machines, parts, coins and the name are lost for good. Nobody can bring them back.</p>
            <p>Races that others ran against {name} stay as they are, with the name.</p>
            <form method="post" action="{Page}"><input type="hidden" name="{Asked}" value="{asked}">
            <button style="font: inherit; font-weight: 800; padding: 12px 20px; border: 0; border-radius: 10px; background: #D8382B; color: #fff">
            Delete {name} for good</button></form>
            """
        );
    }

    internal static PageUser UserOf(string date, string time, string random) =>
        new(s_keys.Value.salt, s_keys.Value.account_delete_key, date, time, random);

    internal static string Remove(Request request)
    {
        Store store = request.Store;
        long owner = request.UserId;
        if (store.Find<AccountDocument>(owner) is not { } account || store.Find<PlayerDocument>(owner) is not { } player)
            return Say("This racer is gone already.");
        Teams.Teams teams = request.Service<Teams.Teams>();
        if (teams.Own is not null)
            return Say("Leave your team first, so that it doesn't wait for you.");
        teams.Withdraw(teams.Membership);
        request.Service<Races.Seasons>().Leave();
        request.Service<Pvp.PvpCard>().Leave();
        string name = player.Name;
        player.Name = NobodysName;
        player.TakesNoInvitations = player.HidesHistory = true;
        store.Save(player);
        store.RenameAuthor(player.ProfileId, NobodysName);
        foreach (LinkDocument link in store.All<LinkDocument>(owner))
            store.Delete(link);
        if (store.FindKey<ContactDocument>(account.ContactId.ToString()) is { } contact)
            store.Delete(contact);
        if (store.Find<SessionDocument>(owner) is { } session)
            store.Delete(session);
        Clear<MachineDocument>(store, owner);
        Clear<PartDocument>(store, owner);
        Clear<PresetDocument>(store, owner);
        Clear<StackDocument>(store, owner);
        Clear<PresentDocument>(store, owner);
        store.Delete(account);
        return Say($"{name} is gone. The game offers you a new racer the next time you start.");
    }

    private static void Clear<T>(Store store, long owner)
        where T : Document
    {
        foreach (T one in store.All<T>(owner))
            store.Delete(one);
    }

    private static string Say(string text) => Pages.Wrap(Title, $"<p>{WebUtility.HtmlEncode(text)}</p>");

    private sealed class LinkKeys
    {
        public string salt = "",
            account_delete_key = "";
    }
}
