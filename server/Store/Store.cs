using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using Microsoft.Data.Sqlite;

namespace Tavrin.Server;

/// <summary>
/// Documents, counters, stored answers and posts as one command sees them. The same document read twice is the same
/// object, so two services that change it don't overwrite each other; what was changed has to be saved.
/// </summary>
public sealed class Store(Database.Transaction transaction)
{
    static readonly JsonSerializerOptions s_json = new()
    {
        IncludeFields = true,
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    readonly Database _database = transaction.Database;
    readonly Dictionary<(string Kind, long Owner, long Id), Document> _seen = [];

    /// <summary>Kind of a document class.</summary>
    static class Kind<T> where T : Document
    {
        public static readonly string Name = KindOf(typeof(T));
    }

    static string KindOf(Type type)
    {
        string name = type.Name.EndsWith("Document", StringComparison.Ordinal) ? type.Name[..^8] : type.Name;
        return char.ToLowerInvariant(name[0]) + name[1..];
    }

    public T? Find<T>(long owner, long id = 0) where T : Document
    {
        if (_seen.TryGetValue((Kind<T>.Name, owner, id), out Document? seen))
        {
            return (T)seen;
        }
        SqliteCommand command = _database.Prepared(
            "SELECT owner, id, key, body FROM document WHERE kind = $kind AND owner = $owner AND id = $id", "$kind", "$owner", "$id");
        command.Parameters[0].Value = Kind<T>.Name;
        command.Parameters[1].Value = owner;
        command.Parameters[2].Value = id;
        return Read<T>(command).FirstOrDefault();
    }

    /// <summary>Finds what is known by a text, whoever owns it.</summary>
    public T? FindKey<T>(string key) where T : Document => AllKey<T>(key).FirstOrDefault();

    public List<T> AllKey<T>(string key) where T : Document
    {
        SqliteCommand command = _database.Prepared(
            "SELECT owner, id, key, body FROM document WHERE kind = $kind AND key = $key ORDER BY owner, id", "$kind", "$key");
        command.Parameters[0].Value = Kind<T>.Name;
        command.Parameters[1].Value = key;
        return Read<T>(command);
    }

    /// <summary>Everything of a kind that one owner has, by id.</summary>
    public List<T> All<T>(long owner) where T : Document
    {
        SqliteCommand command = _database.Prepared(
            "SELECT owner, id, key, body FROM document WHERE kind = $kind AND owner = $owner ORDER BY id", "$kind", "$owner");
        command.Parameters[0].Value = Kind<T>.Name;
        command.Parameters[1].Value = owner;
        return Read<T>(command);
    }

    public bool Any<T>(long owner) where T : Document
    {
        SqliteCommand command = _database.Prepared(
            "SELECT EXISTS (SELECT 1 FROM document WHERE kind = $kind AND owner = $owner)", "$kind", "$owner");
        command.Parameters[0].Value = Kind<T>.Name;
        command.Parameters[1].Value = owner;
        return (long)command.ExecuteScalar()! != 0;
    }

    /// <summary>The next free number of a kind. With <paramref name="everywhere"/> no two owners share one.</summary>
    /// <param name="first">Lower numbers belong to what the world made itself.</param>
    public long NextId<T>(long owner, bool everywhere = false, long first = 1) where T : Document
    {
        string name = "id:" + Kind<T>.Name;
        long counter = everywhere ? 0 : owner;
        long next = Math.Max(first, Count(counter, name, "ever") + 1);
        while (first > 1 && Find<T>(owner, next) is not null)
        {
            next++;
        }
        SetCount(counter, name, "ever", next);
        return next;
    }

    public void Save(Document document)
    {
        string kind = KindOf(document.GetType());
        _seen[(kind, document.Owner, document.Id)] = document;
        SqliteCommand command = _database.Prepared(
            "INSERT INTO document (kind, owner, id, key, body) VALUES ($kind, $owner, $id, $key, $body) "
            + "ON CONFLICT DO UPDATE SET key = excluded.key, body = excluded.body", "$kind", "$owner", "$id", "$key", "$body");
        command.Parameters[0].Value = kind;
        command.Parameters[1].Value = document.Owner;
        command.Parameters[2].Value = document.Id;
        command.Parameters[3].Value = (object?)document.Key ?? DBNull.Value;
        command.Parameters[4].Value = JsonSerializer.SerializeToUtf8Bytes(document, document.GetType(), s_json);
        command.ExecuteNonQuery();
    }

    public void Delete(Document document)
    {
        string kind = KindOf(document.GetType());
        _seen.Remove((kind, document.Owner, document.Id));
        SqliteCommand command = _database.Prepared(
            "DELETE FROM document WHERE kind = $kind AND owner = $owner AND id = $id", "$kind", "$owner", "$id");
        command.Parameters[0].Value = kind;
        command.Parameters[1].Value = document.Owner;
        command.Parameters[2].Value = document.Id;
        command.ExecuteNonQuery();
    }

    List<T> Read<T>(SqliteCommand command) where T : Document
    {
        List<T> found = [];
        using SqliteDataReader reader = command.ExecuteReader();
        while (reader.Read())
        {
            long owner = reader.GetInt64(0), id = reader.GetInt64(1);
            if (!_seen.TryGetValue((Kind<T>.Name, owner, id), out Document? document))
            {
                document = JsonSerializer.Deserialize<T>(reader.GetFieldValue<byte[]>(3), s_json)!;
                document.Owner = owner;
                document.Id = id;
                document.Key = reader.IsDBNull(2) ? null : reader.GetString(2);
                _seen[(Kind<T>.Name, owner, id)] = document;
            }
            found.Add((T)document);
        }
        return found;
    }

    public long Count(long owner, string name, string period)
    {
        SqliteCommand command = _database.Prepared(
            "SELECT count FROM counter WHERE owner = $owner AND name = $name AND period = $period", "$owner", "$name", "$period");
        command.Parameters[0].Value = owner;
        command.Parameters[1].Value = name;
        command.Parameters[2].Value = period;
        return command.ExecuteScalar() is long count ? count : 0;
    }

    public void SetCount(long owner, string name, string period, long count)
    {
        SqliteCommand command = _database.Prepared(
            "INSERT INTO counter (owner, name, period, count) VALUES ($owner, $name, $period, $count) "
            + "ON CONFLICT DO UPDATE SET count = excluded.count", "$owner", "$name", "$period", "$count");
        command.Parameters[0].Value = owner;
        command.Parameters[1].Value = name;
        command.Parameters[2].Value = period;
        command.Parameters[3].Value = count;
        command.ExecuteNonQuery();
    }

    /// <summary>The answer that this request got before, if any.</summary>
    public byte[]? Answer(long owner, string command, long nonce)
    {
        SqliteCommand read = _database.Prepared(
            "SELECT body FROM answer WHERE owner = $owner AND command = $command AND nonce = $nonce", "$owner", "$command", "$nonce");
        read.Parameters[0].Value = owner;
        read.Parameters[1].Value = command;
        read.Parameters[2].Value = nonce;
        return read.ExecuteScalar() as byte[];
    }

    public void KeepAnswer(long owner, string command, long nonce, long at, byte[] body)
    {
        SqliteCommand write = _database.Prepared(
            "INSERT OR REPLACE INTO answer (owner, command, nonce, at, body) VALUES ($owner, $command, $nonce, $at, $body)",
            "$owner", "$command", "$nonce", "$at", "$body");
        write.Parameters[0].Value = owner;
        write.Parameters[1].Value = command;
        write.Parameters[2].Value = nonce;
        write.Parameters[3].Value = at;
        write.Parameters[4].Value = body;
        write.ExecuteNonQuery();
    }

    public void DropAnswers(long owner, long before)
    {
        SqliteCommand command = _database.Prepared("DELETE FROM answer WHERE owner = $owner AND at < $before", "$owner", "$before");
        command.Parameters[0].Value = owner;
        command.Parameters[1].Value = before;
        command.ExecuteNonQuery();
    }

    /// <summary>Appends a post to a room and gives its number; numbers of a room rise by one.</summary>
    public long AddPost(string room, long at, string body)
    {
        SqliteCommand last = _database.Prepared("SELECT coalesce(max(id), 0) FROM post WHERE room = $room", "$room");
        last.Parameters[0].Value = room;
        long id = (long)last.ExecuteScalar()! + 1;
        SetPost(room, id, at, body);
        return id;
    }

    public void SetPost(string room, long id, long at, string body)
    {
        SqliteCommand command = _database.Prepared(
            "INSERT OR REPLACE INTO post (room, id, at, body) VALUES ($room, $id, $at, $body)", "$room", "$id", "$at", "$body");
        command.Parameters[0].Value = room;
        command.Parameters[1].Value = id;
        command.Parameters[2].Value = at;
        command.Parameters[3].Value = Encoding.UTF8.GetBytes(body);
        command.ExecuteNonQuery();
    }

    /// <summary>Forgets old posts. The last one of a room stays, so that its numbers go on rising.</summary>
    public void DropPosts(long before)
    {
        SqliteCommand command = _database.Prepared(
            "DELETE FROM post WHERE at < $before AND id < (SELECT max(id) FROM post AS newer WHERE newer.room = post.room)", "$before");
        command.Parameters[0].Value = before;
        command.ExecuteNonQuery();
    }

    /// <summary>The newest posts of a room after a number, oldest first.</summary>
    public List<(long Id, long At, string Body)> Posts(string room, long after, int limit)
    {
        SqliteCommand command = _database.Prepared(
            "SELECT id, at, body FROM post WHERE room = $room AND id > $after ORDER BY id DESC LIMIT $limit", "$room", "$after", "$limit");
        command.Parameters[0].Value = room;
        command.Parameters[1].Value = after;
        command.Parameters[2].Value = limit;
        List<(long, long, string)> posts = [];
        using SqliteDataReader reader = command.ExecuteReader();
        while (reader.Read())
        {
            posts.Add((reader.GetInt64(0), reader.GetInt64(1), Encoding.UTF8.GetString(reader.GetFieldValue<byte[]>(2))));
        }
        posts.Reverse();
        return posts;
    }
}
