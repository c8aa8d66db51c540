using System.Text.Json;

namespace Backend;

/// <summary>
/// What one service keeps: records by id, in the order in which they came. What is kept under an owner goes when that player is forgotten.
/// Any thread may use it.
/// </summary>
public sealed class Records<T>
{
    private readonly Database _database;
    private readonly string _kind;

    internal Records(Database database, string kind) => (_database, _kind) = (database, kind);

    /// <summary>The record, or none.</summary>
    public T? Find(string id) => Read("id = ?2", id).FirstOrDefault();

    public List<T> All() => Read("?2 = ''", "");

    public Dictionary<string, T> AllById() => _database.Query(
        "select id, value from records where kind = ?1 order by number",
        static row => (Id: row.GetString(0), Value: JsonSerializer.Deserialize<T>(row.GetString(1), JsonForms.AsNamed)!),
        _kind).ToDictionary(static record => record.Id, static record => record.Value);

    public List<T> Of(string owner) => Read("owner = ?2", owner);

    /// <summary>Keeps a record in place of any earlier one with that id, whose owner stays unless another is named.</summary>
    public void Set(string id, T record, string owner = "") => _database.Execute(
        "insert into records (kind, id, owner, value) values (?1, ?2, ?3, ?4) on conflict do update set owner = iif(?3 = '', owner, ?3), value = ?4",
        _kind, id, owner, Write(record));

    /// <summary>Keeps a record; false when there is one with that id already, which stays.</summary>
    public bool Add(string id, T record, string owner = "") => _database.Execute(
        "insert or ignore into records (kind, id, owner, value) values (?1, ?2, ?3, ?4)", _kind, id, owner, Write(record)) > 0;

    /// <summary>Deletes a record; false when there was none.</summary>
    public bool Remove(string id) => _database.Execute("delete from records where kind = ?1 and id = ?2", _kind, id) > 0;

    private static string Write(T record) => JsonSerializer.Serialize(record, JsonForms.AsNamed);

    private List<T> Read(string which, string value) => _database.Query(
        $"select value from records where kind = ?1 and {which} order by number",
        static row => JsonSerializer.Deserialize<T>(row.GetString(0), JsonForms.AsNamed)!,
        _kind, value);
}
