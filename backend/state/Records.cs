using System.Text.Json;

namespace Backend;

/// <summary>
/// Stores the records of one kind by ID, in insertion order. A record can belong to a player, and is then deleted together with the
/// player's other data.
/// </summary>
/// <remarks>Can be used from any thread.</remarks>
public sealed class Records<T>
{
    private readonly Database _database;
    private readonly string _kind;

    internal Records(Database database, string kind)
    {
        _database = database;
        _kind = kind;
    }

    /// <summary>Returns the record with the given ID, or the default value of its type if there is none.</summary>
    public T? Find(string id) => QueryRecords("id = ?2", id).FirstOrDefault();

    // The condition is always true. It is necessary because every query must use the second parameter.
    public List<T> All() => QueryRecords("?2 = ''", "");

    public Dictionary<string, T> AllById() => _database.Query(
        "select id, value from records where kind = ?1 order by number",
        static row => (Id: row.GetString(0), Value: JsonSerializer.Deserialize<T>(row.GetString(1), SerializerOptions.Unchanged)!),
        _kind).ToDictionary(static record => record.Id, static record => record.Value);

    public List<T> FindByOwner(string owner) => QueryRecords("owner = ?2", owner);

    /// <summary>
    /// Stores a record, replacing any record with the same ID. If no owner is given, the record keeps its existing owner.
    /// </summary>
    public void Set(string id, T record, string owner = "") => _database.Execute(
        """
        insert into records (kind, id, owner, value) values (?1, ?2, ?3, ?4)
        on conflict do update set owner = iif(?3 = '', owner, ?3), value = ?4
        """,
        _kind,
        id,
        owner,
        Serialize(record));

    /// <summary>Returns the record with the given ID. If there is none, creates and stores it.</summary>
    public T GetOrAdd(string id, Func<T> create)
    {
        if (Find(id) is { } existing)
        {
            return existing;
        }

        var created = create();
        Set(id, created);
        return created;
    }

    /// <summary>Stores a record. If the ID already exists, changes nothing and returns false.</summary>
    public bool TryAdd(string id, T record, string owner = "") => _database.Execute(
        "insert or ignore into records (kind, id, owner, value) values (?1, ?2, ?3, ?4)", _kind, id, owner, Serialize(record)) > 0;

    /// <summary>Deletes a record. Returns false if there was none.</summary>
    public bool Remove(string id) => _database.Execute("delete from records where kind = ?1 and id = ?2", _kind, id) > 0;

    private static string Serialize(T record) => JsonSerializer.Serialize(record, SerializerOptions.Unchanged);

    private List<T> QueryRecords(string condition, string parameter) => _database.Query(
        $"select value from records where kind = ?1 and {condition} order by number",
        static row => JsonSerializer.Deserialize<T>(row.GetString(0), SerializerOptions.Unchanged)!,
        _kind, parameter);
}
