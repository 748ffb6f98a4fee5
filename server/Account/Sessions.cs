/*
 * Stores only the hash of a new session text and hands the text itself out through the request;
 * later requests are checked against that hash.
 */
namespace Tavrin.Server;

/// <summary>Opens and checks sessions.</summary>
internal static class Sessions
{
    public static void Open(Request request)
    {
        string text = Secrets.New();
        request.Store.Save(
            new SessionDocument
            {
                Owner = request.UserId,
                TextHash = Secrets.Hash(text),
                Day = request.Day,
            }
        );
        request.NewSession = text;
    }

    public static bool IsOpen(Request request, string text) =>
        request.UserId > 0
        && text != ""
        && request.Store.Find<SessionDocument>(request.UserId) is { } session
        && Secrets.Matches(text, session.TextHash);

    /// <summary>
    /// Needs a stored session, so ask IsOpen first. Any other day counts, not only the one before.
    /// </summary>
    public static bool IsFromYesterday(Request request) => request.Store.Find<SessionDocument>(request.UserId)!.Day != request.Day;
}
