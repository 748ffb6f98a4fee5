namespace Tavrin.Server.Cups;

/// <summary>What is said in a cup's room: by its entrants, and by the game.</summary>
public sealed class CupTalk(Request request)
{
    /// <summary>In seconds: a cup is over within an hour.</summary>
    private const int BetweenWords = 240;

    /// <summary>So long after the last round people still stay.</summary>
    private const int Farewell = 1800;

    private readonly Rooms m_rooms = request.Service<Rooms>();

    /// <summary>Writes down what was said since somebody looked, with the news of each round in its place.</summary>
    public void CatchUp(CupDocument cup)
    {
        for (int round = 0; round < cup.Rounds.Count && cup.Entrants.Count > 1; round++)
        {
            long at = cup.Starts[round];
            // Nobody speaks after a round before it was told of. After a date that was wrong its time may still come.
            if (at > request.Now || m_rooms.Read(RoomOf(cup), 0, 1).LastOrDefault()?.timestamp >= at)
                continue;
            LetTalk(cup, at);
            if (round < cup.Starts.Count - 1)
                Announce(cup, "TEXT_ID_USER_CUP_NEWS_ROUND", CupRecords.Name(round + 1), about: "", at);
            else if (cup.Entrants.Find(entrant => entrant.Rank == 1) is { } winner)
                Announce(cup, "TEXT_ID_USER_CUP_NEWS_WON", winner.Name, winner.ProfileId, at);
        }
        LetTalk(cup, Math.Min(request.Now, cup.Starts[^1] + Farewell));
    }

    /// <summary>Tells the others that the player is in it.</summary>
    public void TellOf(CupDocument cup, CupEntrant entrant)
    {
        CatchUp(cup);
        Announce(cup, "TEXT_ID_USER_CUP_NEWS_ENTERED", entrant.Name, entrant.ProfileId, request.Now);
    }

    private void LetTalk(CupDocument cup, long until) =>
        request
            .Service<Talk>()
            .Catch(
                RoomOf(cup),
                until <= cup.Starts[0] ? "cup"
                    : until <= cup.Starts[^1] ? "round"
                    : "farewell",
                [
                    .. request
                        .Service<Cups>()
                        .Entrants(cup)
                        .Where(static entrant => entrant.UserId == 0)
                        .Select(entrant => request.Server.People.All[entrant.Person]),
                ],
                cup.OpenedAt,
                until,
                BetweenWords
            );

    /// <param name="about">Whose name is inserted: it goes when the racer does.</param>
    private void Announce(CupDocument cup, string textId, string inserted, string about, long at) =>
        m_rooms.Announce(
            RoomOf(cup),
            "userCupAnnounce",
            textId,
            new Dictionary<string, object> { ["insertText"] = inserted, ["profileId"] = about },
            at
        );

    private static string RoomOf(CupDocument cup) => $"cup:{cup.Id}";
}
