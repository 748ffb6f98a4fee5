using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Tavrin.Server;

/// <summary>
/// Documents, counters, stored answers and posts as one piece of work sees them: a picture of the database with its
/// own changes on top. The same document read twice is the same object, so two services that change it don't overwrite each
/// other; what was changed has to be saved.
/// </summary>
public sealed class Store
{
    private static readonly JsonSerializerOptions s_json = new()
    {
        IncludeFields = true,
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    /// <summary>Answers of a player that are kept: more than a device can have lost.</summary>
    private const int MostAnswers = 300,
        TidyEvery = 50;

    private const string Documents = "SELECT owner, id, key, body FROM document";

    private int m_reader = Environment.CurrentManagedThreadId;
    private readonly HashSet<int> m_places = [];
    private readonly Connection m_database;
    private readonly Memory m_memory;
    private readonly long m_since;
    private readonly Numbers m_numbers;
    private readonly HashSet<(string Kind, long Owner)> m_listed = [];
    private readonly Dictionary<long, Counts> m_known_counts = [];
    private readonly List<long> m_forgotten = [];
    private readonly Dictionary<(string Kind, long Owner, long Id), Document> m_seen = [];
    private readonly Dictionary<(string Kind, long Owner, long Id), string?> m_keys = [];
    private readonly Dictionary<(string Kind, long Owner, long Id), Change> m_changes = [];
    private readonly Dictionary<(long Owner, string Name, string Period), long> m_counts = [];
    private readonly Dictionary<string, long> m_numbered = [];
    private readonly Dictionary<string, SortedDictionary<long, (long At, string Body)>> m_posts = [];
    private readonly List<Action<Connection>> m_others = [];

    /// <param name="since">The last commit that is surely in the database's picture.</param>
    internal Store(Connection database, Memory memory, long since, Numbers numbers)
    {
        m_database = database;
        m_memory = memory;
        m_since = since;
        m_numbers = numbers;
        Scores = new Scores(() => Picture);
    }

    public Scores Scores { get; }

    /// <summary>Hashes of what was read and of what was changed.</summary>
    internal IEnumerable<int> Places => m_places;

    internal HashSet<int> Touched { get; } = [];

    private HashSet<int> Seen
    {
        get
        {
            CheckReader();
            return m_places;
        }
    }

    /// <summary>Only one thread may use the database's picture, and only until its work is done. What its helpers need, or what comes later,
    /// it reads before.</summary>
    private Connection Picture
    {
        get
        {
            CheckReader();
            return m_database;
        }
    }

    private void CheckReader()
    {
        if (Environment.CurrentManagedThreadId != m_reader)
            throw new InvalidOperationException("Only the thread that does the work reads from the store, and only until it is done.");
    }

    /// <summary>The database's picture ends with the work. What is read from here on would be of another one, so it fails.</summary>
    internal void LetGo() => m_reader = 0;

    internal bool HasChanges =>
        m_changes.Count + m_counts.Count + m_numbered.Count + m_posts.Count + m_others.Count > 0 || Scores.HasChanges;

    /// <summary>What is saved or deleted when the work is done.</summary>
    internal IEnumerable<Document> ChangedDocuments => m_changes.Values.Select(change => change.Document);

    internal IEnumerable<(long Owner, string Name, string Period)> ChangedCounts => m_counts.Keys;

    /// <summary>Kind of a document class.</summary>
    private static class Kind<T>
        where T : Document
    {
        public static readonly string Name = KindOf(typeof(T));
    }

    private static string KindOf(Type type)
    {
        string name = type.Name.EndsWith("Document", StringComparison.Ordinal) ? type.Name[..^8] : type.Name;
        return char.ToLowerInvariant(name[0]) + name[1..];
    }

    public T? Find<T>(long owner, long id = 0)
        where T : Document
    {
        (string, long, long) place = (Kind<T>.Name, owner, id);
        if (m_seen.TryGetValue(place, out Document? seen))
            return (T)seen;
        // Who has read them all knows that there is none.
        if (m_listed.Contains((Kind<T>.Name, owner)))
            return null;
        int mark = HashCode.Combine(Kind<T>.Name, owner, id);
        Seen.Add(mark);
        return m_changes.ContainsKey(place) ? null : Read<T>(Ask(Kind<T>.Name, owner, id, mark)).FirstOrDefault();
    }

    private Row[] Ask(string kind, long owner, long id, int mark) =>
        m_memory.Ask(new Question(kind, owner, id), mark, m_since, () =>
            Rows(Documents + " WHERE kind = $kind AND owner = $owner AND id = $id", kind, owner, id)
        );

    /// <summary>A look at something that others change all the time and on which the work doesn't hang: it isn't done again when that has
    /// changed meanwhile. What is found here must not be saved.</summary>
    public T? Glance<T>(long owner, long id)
        where T : Document
    {
        CheckReader();
        (string, long, long) place = (Kind<T>.Name, owner, id);
        if (m_seen.TryGetValue(place, out Document? seen) || m_changes.ContainsKey(place))
            return (T?)seen;
        if (Ask(Kind<T>.Name, owner, id, HashCode.Combine(Kind<T>.Name, owner, id)) is not [var row])
            return null;
        T found = JsonSerializer.Deserialize<T>(row.Body, s_json)!;
        (found.Owner, found.Id, found.Key) = (owner, id, row.Key);
        return found;
    }

    /// <summary>Finds what is known by a text, whoever owns it.</summary>
    public T? FindKey<T>(string key)
        where T : Document => AllKey<T>(key).FirstOrDefault();

    public List<T> AllKey<T>(string key)
        where T : Document
    {
        int mark = HashCode.Combine(Kind<T>.Name, key);
        Seen.Add(mark);
        // Left to choose, SQLite reads every row of the kind.
        List<T> found = Changed(
            Read<T>(
                m_memory.Ask(new Question(Kind<T>.Name, 0, 0, key), mark, m_since, () =>
                    Rows(Documents + " INDEXED BY document_key WHERE kind = $kind AND key = $key ORDER BY owner, id", Kind<T>.Name, key)
                )
            ),
            change => change.Key == key
        );
        foreach (T document in found)
            Seen.Add(HashCode.Combine(Kind<T>.Name, document.Owner, document.Id));
        return found;
    }

    /// <summary>Everything of a kind that one owner has, by id.</summary>
    public List<T> All<T>(long owner)
        where T : Document
    {
        int mark = HashCode.Combine(Kind<T>.Name, owner);
        Seen.Add(mark);
        Row[] rows = m_memory.Ask(new Question(Kind<T>.Name, owner, 0, IsForAll: true), mark, m_since, () =>
            Rows(Documents + " WHERE kind = $kind AND owner = $owner ORDER BY id", Kind<T>.Name, owner)
        );
        m_listed.Add((Kind<T>.Name, owner));
        return Changed(Read<T>(rows), change => change.Owner == owner);
    }

    /// <summary>Something worked out of all documents of a kind of the world, such as a list to search in. It is made again when one of
    /// them has changed, so it depends on nothing else; nobody changes it.</summary>
    public TSum Sum<T, TSum>(Func<TSum> make)
        where T : Document
        where TSum : class
    {
        if (m_changes.Keys.Any(change => change.Kind == Kind<T>.Name && change.Owner == 0))
            return make();
        int mark = HashCode.Combine(Kind<T>.Name, 0L);
        Seen.Add(mark);
        return m_memory.Sum(Kind<T>.Name, mark, m_since, make);
    }

    /// <summary>The first of a kind behind a number, by id. Meant for going through all of them in steps.</summary>
    public List<T> After<T>(long owner, long id, int most)
        where T : Document
    {
        Seen.Add(HashCode.Combine(Kind<T>.Name, owner));
        Row[] rows = Rows(
            Documents + " WHERE kind = $kind AND owner = $owner AND id > $id ORDER BY id LIMIT $most",
            Kind<T>.Name,
            owner,
            id,
            most
        );
        return Changed(Read<T>(rows), change => change.Owner == owner && change.Id > id);
    }

    public bool Any<T>(long owner)
        where T : Document => All<T>(owner).Count > 0;

    /// <summary>Puts the own changes over what the database gave.</summary>
    private List<T> Changed<T>(List<T> found, Func<Change, bool> belongs)
        where T : Document
    {
        if (m_changes.Count == 0)
            return found;
        List<Change> changes = [.. m_changes.Values.Where(change => change.Kind == Kind<T>.Name)];
        if (changes.Count == 0)
            return found;
        found.RemoveAll(document => m_changes.ContainsKey((Kind<T>.Name, document.Owner, document.Id)));
        found.AddRange(changes.Where(change => change.Body is not null && belongs(change)).Select(change => (T)change.Document));
        found.Sort((a, b) => (a.Owner, a.Id).CompareTo((b.Owner, b.Id)));
        return found;
    }

    /// <summary>The next free number of a kind. With <paramref name="everywhere"/> no two owners share one.</summary>
    /// <param name="first">Lower numbers belong to what the world made itself.</param>
    public long NextId<T>(long owner, bool everywhere = false, long first = 1)
        where T : Document
    {
        string name = "id:" + Kind<T>.Name;
        if (owner != 0 && !everywhere)
        {
            long next = Count(owner, name, "ever") + 1;
            SetCount(owner, name, "ever", next);
            return next;
        }
        long number;
        do
        {
            number = m_numbers.Next(name, first, () => Stored(0, name, "ever"));
        } while (first > 1 && Find<T>(owner, number) is not null);
        m_numbered[name] = number;
        return number;
    }

    /// <summary>The last number that <see cref="NextId"/> gave to the world or to all owners together.</summary>
    public long LastId<T>()
        where T : Document => Stored(0, "id:" + Kind<T>.Name, "ever");

    public void Save(Document document)
    {
        string kind = KindOf(document.GetType());
        Change(kind, document, JsonSerializer.SerializeToUtf8Bytes(document, document.GetType(), s_json));
        m_seen[(kind, document.Owner, document.Id)] = document;
    }

    public void Delete(Document document)
    {
        string kind = KindOf(document.GetType());
        m_seen.Remove((kind, document.Owner, document.Id));
        Change(kind, document, body: null);
    }

    private void Change(string kind, Document document, byte[]? body)
    {
        (string Kind, long Owner, long Id) place = (kind, document.Owner, document.Id);
        m_changes[place] = new Change(kind, document.Owner, document.Id, document.Key, body, document);
        Touched.Add(HashCode.Combine(kind, document.Owner, document.Id));
        Touched.Add(HashCode.Combine(kind, document.Owner));
        if (document.Key is not null)
            Touched.Add(HashCode.Combine(kind, document.Key));
        // One that is written without having been read may stand where another key did.
        if (!m_keys.TryGetValue(place, out string? before) && document.Key is not null)
            m_keys[place] = before = StoredKey(place);
        if (before is not null && before != document.Key)
            Touched.Add(HashCode.Combine(kind, before));
    }

    private string? StoredKey((string Kind, long Owner, long Id) place) =>
        Picture.Value("SELECT key FROM document WHERE kind = $kind AND owner = $owner AND id = $id", place.Kind, place.Owner, place.Id)
        as string;

    private Row[] Rows(string sql, params ReadOnlySpan<object?> values) =>
        [
            .. Picture.Ask(
                sql,
                static row => new Row(
                    row.GetInt64(0),
                    row.GetInt64(1),
                    row.IsDBNull(2) ? null : row.GetString(2),
                    row.GetFieldValue<byte[]>(3)
                ),
                values
            ),
        ];

    private List<T> Read<T>(Row[] rows)
        where T : Document
    {
        List<T> found = new(rows.Length);
        foreach (Row row in rows)
        {
            (string Kind, long Owner, long Id) place = (Kind<T>.Name, row.Owner, row.Id);
            if (!m_seen.TryGetValue(place, out Document? document))
            {
                document = JsonSerializer.Deserialize<T>(row.Body, s_json)!;
                document.Owner = place.Owner;
                document.Id = place.Id;
                if (row.Key is not null)
                    m_keys[place] = document.Key = row.Key;
                if (!m_changes.ContainsKey(place))
                    m_seen[place] = document;
            }
            found.Add((T)document);
        }
        return found;
    }

    public long Count(long owner, string name, string period)
    {
        if (m_counts.TryGetValue((owner, name, period), out long count))
            return count;
        int mark = HashCode.Combine(owner, name, period);
        Seen.Add(mark);
        if (!m_known_counts.TryGetValue(owner, out Counts? known))
            m_known_counts[owner] = known = m_memory.CountsOf(owner, m_since, () => StoredCounts(owner));
        count = known[name, period];
        return m_memory.HasChanged(mark, m_since) ? Stored(owner, name, period) : count;
    }

    private Counts StoredCounts(long owner)
    {
        Counts counts = new();
        foreach (
            (string name, string period, long count) in Picture.Ask(
                "SELECT name, period, count FROM counter WHERE owner = $owner",
                static row => (string.Intern(row.GetString(0)), string.Intern(row.GetString(1)), row.GetInt64(2)),
                owner
            )
        )
            counts[name, period] = count;
        return counts;
    }

    private long Stored(long owner, string name, string period) =>
        Picture.Value("SELECT count FROM counter WHERE owner = $owner AND name = $name AND period = $period", owner, name, period) as long?
        ?? 0;

    public void SetCount(long owner, string name, string period, long count)
    {
        m_counts[(owner, name, period)] = count;
        Touched.Add(HashCode.Combine(owner, name, period));
        Touched.Add(Memory.PlaceOfCounts(owner));
    }

    /// <summary>
    /// Forgets what a player did on days behind the last so many on which that player came. Days are counted by the visits, not
    /// by the date: a wrong one that lies years ahead makes nobody forget.
    /// </summary>
    public void DropDays(long owner, string visit, int kept)
    {
        m_forgotten.Add(owner);
        Touched.Add(Memory.PlaceOfCounts(owner));
        m_others.Add(database =>
            database.Do(
                "DELETE FROM counter WHERE owner = $owner AND period GLOB 'day:*' AND period < (SELECT period FROM counter "
                    + "WHERE owner = $owner AND name = $visit AND period GLOB 'day:*' ORDER BY period DESC LIMIT 1 OFFSET $kept)",
                owner,
                visit,
                kept
            )
        );
    }

    /// <summary>The answer that this request got before, if any.</summary>
    public byte[]? Answer(long owner, string command, long nonce)
    {
        Seen.Add(HashCode.Combine(owner, command, nonce));
        return Picture.Value(
                "SELECT body FROM answer WHERE owner = $owner AND command = $command AND nonce = $nonce",
                owner,
                command,
                nonce
            ) as byte[];
    }

    public void KeepAnswer(long owner, string command, long nonce, long at, byte[] body)
    {
        Touched.Add(HashCode.Combine(owner, command, nonce));
        if (m_memory.CountAnswer() % TidyEvery == 0)
        {
            m_others.Add(database =>
                database.Do(
                    "DELETE FROM answer WHERE owner = $owner AND at < (SELECT at FROM answer WHERE owner = $owner ORDER BY at DESC LIMIT 1 OFFSET $most)",
                    owner,
                    MostAnswers
                )
            );
        }
        m_others.Add(database =>
            database.Do(
                "INSERT OR REPLACE INTO answer (owner, command, nonce, at, body) VALUES ($owner, $command, $nonce, $at, $body)",
                owner,
                command,
                nonce,
                at,
                body
            )
        );
    }

    public void DropAnswers(long owner, long before) =>
        m_others.Add(database => database.Do("DELETE FROM answer WHERE owner = $owner AND at < $before", owner, before));

    /// <summary>Appends a post to a room and gives its number; numbers of a room rise by one.</summary>
    public long AddPost(string room, long at, string body)
    {
        Seen.Add(HashCode.Combine(room));
        Touched.Add(HashCode.Combine(room));
        if (!m_posts.TryGetValue(room, out SortedDictionary<long, (long At, string Body)>? own))
            m_posts[room] = own = [];
        long last =
            own.Count > 0 ? own.Keys.Last() : (long)Picture.Value("SELECT coalesce(max(id), 0) FROM post WHERE room = $room", room)!;
        own[last + 1] = (at, body);
        return last + 1;
    }

    /// <summary>Forgets old posts. The last one of a room stays, so that its numbers go on rising.</summary>
    public void DropPosts(long before) =>
        m_others.Add(database =>
            database.Do(
                "DELETE FROM post WHERE at < $before AND id < (SELECT max(id) FROM post AS newer WHERE newer.room = post.room)",
                before
            )
        );

    /// <summary>What somebody wrote, the answers to it, and the news about him get another name.</summary>
    public void RenameAuthor(string profileId, string name)
    {
        m_others.Add(database =>
        {
            database.Do(
                "UPDATE post SET body = CAST(json_set(CAST(body AS TEXT), '$.replyUserName', $name) AS BLOB) "
                    + "WHERE CAST(body AS TEXT) ->> 'destinationId' = $author OR (room, CAST(body AS TEXT) ->> 'replyId') IN "
                    + "(SELECT room, id FROM post WHERE CAST(body AS TEXT) ->> 'profileId' = $author)",
                name,
                profileId
            );
            database.Do(
                "UPDATE post SET body = CAST(json_set(CAST(body AS TEXT), '$.userName', $name) AS BLOB) "
                    + "WHERE CAST(body AS TEXT) ->> 'profileId' = $author",
                name,
                profileId
            );
            database.Do(
                "UPDATE post SET body = CAST(json_set(CAST(body AS TEXT), '$.postBody', "
                    + "json_set(CAST(body AS TEXT) ->> 'postBody', '$.parameters.insertText', $name) || '') AS BLOB) " // text, no record
                    + "WHERE CASE WHEN CAST(body AS TEXT) ->> 'postType' = $news "
                    + "THEN CAST(body AS TEXT) ->> 'postBody' ->> '$.parameters.profileId' = $author END",
                name,
                (int)ChatPostType.Json,
                profileId
            );
        });
    }

    /// <summary>The newest posts of a room after a number, oldest first.</summary>
    public List<(long Id, long At, string Body)> Posts(string room, long after, int limit)
    {
        Seen.Add(HashCode.Combine(room));
        List<(long Id, long At, string Body)> posts = Picture.Ask(
            "SELECT id, at, body FROM post WHERE room = $room AND id > $after ORDER BY id DESC LIMIT $limit",
            static row => (row.GetInt64(0), row.GetInt64(1), Encoding.UTF8.GetString(row.GetFieldValue<byte[]>(2))),
            room,
            after,
            limit
        );
        posts.Reverse();
        if (m_posts.TryGetValue(room, out SortedDictionary<long, (long At, string Body)>? own))
            posts.AddRange(own.Where(post => post.Key > after).Select(post => (post.Key, post.Value.At, post.Value.Body)));
        return posts.Count > limit ? posts[^limit..] : posts;
    }

    /// <summary>Tells the memory what it has counted.</summary>
    internal void Remember()
    {
        foreach (((long owner, string name, string period), long count) in m_counts)
            m_memory.Count(owner, name, period, count);
        foreach (long owner in m_forgotten)
            m_memory.ForgetCounts(owner);
    }

    /// <summary>Brings everything that was changed into the database.</summary>
    internal void Write(Connection database)
    {
        foreach (Change change in m_changes.Values)
        {
            if (change.Body is null)
            {
                database.Do(
                    "DELETE FROM document WHERE kind = $kind AND owner = $owner AND id = $id",
                    change.Kind,
                    change.Owner,
                    change.Id
                );
                continue;
            }
            database.Do(
                "INSERT INTO document (kind, owner, id, key, body) VALUES ($kind, $owner, $id, $key, $body) "
                    + "ON CONFLICT DO UPDATE SET key = excluded.key, body = excluded.body",
                change.Kind,
                change.Owner,
                change.Id,
                change.Key,
                change.Body
            );
        }
        foreach (((long owner, string name, string period), long count) in m_counts)
        {
            database.Do(
                "INSERT INTO counter (owner, name, period, count) VALUES ($owner, $name, $period, $count) ON CONFLICT DO UPDATE SET count = excluded.count",
                owner,
                name,
                period,
                count
            );
        }
        Scores.Write(database);
        foreach ((string name, long number) in m_numbered)
        {
            database.Do(
                "INSERT INTO counter (owner, name, period, count) VALUES (0, $name, 'ever', $count) ON CONFLICT DO UPDATE SET count = max(count, excluded.count)",
                name,
                number
            );
        }
        foreach ((string room, SortedDictionary<long, (long At, string Body)> posts) in m_posts)
        {
            foreach ((long id, (long at, string body)) in posts)
            {
                database.Do(
                    "INSERT OR REPLACE INTO post (room, id, at, body) VALUES ($room, $id, $at, $body)",
                    room,
                    id,
                    at,
                    Encoding.UTF8.GetBytes(body)
                );
            }
        }
        foreach (Action<Connection> other in m_others)
            other(database);
    }
}
