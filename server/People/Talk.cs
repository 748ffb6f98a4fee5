namespace Tavrin.Server;

/// <summary>
/// Talk of the people in a room. Nobody writes while nobody looks: whoever opens a room finds what was said since, at hours
/// when its author was awake.
/// </summary>
public sealed class Talk(Request request)
{
    private const int Hour = 3600,
        LookBack = 2 * 86400;
    private const int LookBackPosts = 50;
    private const int AwakeHours = 15;

    /// <summary>Chance in percent that somebody writes within a step: with steps of an hour some eight lines a day.</summary>
    private const int Chattiness = 45;

    /// <summary>Share of questions, in percent, that get an answer.</summary>
    private const int Helpfulness = 40;

    private static readonly Lazy<ILookup<string, string>> s_lines = new(() => Resources.LinesByKind("talk.txt"));

    private readonly Rooms m_rooms = request.Service<Rooms>();

    /// <summary>Brings a room up to date.</summary>
    /// <param name="occasion">Part of talk.txt from which the lines come.</param>
    /// <param name="people">Who may write there.</param>
    /// <param name="until">Now, unless something from then is about to be written.</param>
    /// <param name="step">Seconds; shorter in a room that is open for less than an hour.</param>
    /// <param name="isThere">Where people come and go: who could write at a time. Else all could who are awake.</param>
    public void Catch(
        string room,
        string occasion,
        IReadOnlyList<Person> people,
        long since,
        long? until = null,
        int step = Hour,
        Func<Person, long, bool>? isThere = null
    )
    {
        bool mayGoOn = people.Count == 1 && isThere is null; // nobody else could ever write
        isThere ??= IsAwake;
        long now = until ?? request.Now;
        if (people.Count == 0)
            return;
        ChatPost? last = m_rooms.Read(room, 0, 1).LastOrDefault();
        if (last is not null)
        {
            Answer(room, last, people, now);
            last = m_rooms.Read(room, 0, 1)[^1];
        }
        if (last?.timestamp > now)
        {
            // Written while the date was wrong; the talk goes on from what was said before.
            last = m_rooms.Read(room, 0, LookBackPosts).FindLast(post => post.timestamp <= now);
        }
        long from = Math.Max(Math.Max(last?.timestamp ?? 0, since), now - LookBack);
        HashSet<string> lines = [.. s_lines.Value[occasion]];
        List<string> said = [.. m_rooms.Read(room, 0, lines.Count / 2).Select(post => post.postBody)];
        string? speaker = last?.profileId;
        for (long time = from / step; time <= now / step; time++)
        {
            Chance chance = new(request.Server.WorldSeed, "talk:" + room, time);
            long at = time * step + chance.Below(step);
            if (!chance.Percent(Chattiness) || at <= from || at > now)
                continue;
            List<Person> awake = [.. people.Where(person => isThere(person, at) && (mayGoOn || person.ProfileId != speaker))];
            if (awake.Count > 0)
            {
                string line = chance.Pick([.. lines.Except(said.TakeLast(lines.Count / 2))]); // nobody repeats what still stands there
                Person person = chance.Pick(awake);
                m_rooms.Say(room, person, line, at);
                said.Add(line);
                speaker = person.ProfileId;
            }
        }
    }

    /// <summary>A question gets an answer now and then, and somebody new a word of welcome from one of the others.</summary>
    private void Answer(string room, ChatPost post, IReadOnlyList<Person> people, long now)
    {
        Chance chance = new(request.Server.WorldSeed, "answer:" + room, post.chatPostId);
        bool isNews = post.postType == (int)ChatPostType.Json && post.postBody.Contains(Teams.Teams.JoinedNews, StringComparison.Ordinal);
        bool isQuestion =
            post.postType == (int)ChatPostType.Normal
            && post.postBody.TrimEnd().EndsWith('?')
            && request.Server.People.Find(post.profileId) is null;
        long at = post.timestamp + chance.Between(40, 240);
        List<Person> others =
        [
            .. people.Where(person =>
                person.ProfileId != post.profileId && !(isNews && post.postBody.Contains(person.ProfileId, StringComparison.Ordinal))
            ),
        ];
        if (at > now || others.Count == 0 || !(isNews || (isQuestion && chance.Percent(Helpfulness))))
            return;
        m_rooms.Say(room, chance.Pick(others), chance.Pick([.. s_lines.Value[isNews ? "welcome" : "answer"]]), at, isNews ? null : post);
    }

    private bool IsAwake(Person person, long at)
    {
        DateTimeOffset local = TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeSeconds(at), request.Server.Options.Clock.LocalTimeZone);
        return (local.Hour - person.Wakes + 24) % 24 < AwakeHours;
    }
}
