using System.Text.RegularExpressions;
using Microsoft.Data.Sqlite;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>Runs one SQL statement for many values. A parameter with several values is expanded to a list of parameters.</summary>
public abstract class BatchQuery(VBufferStorageSqlite bufferStorage, string sql) : BatchSqlProcessor(bufferStorage, sql), IBatchQuery
{
    private readonly OrderedDictionary<string, List<object>> _valuesByParameter = [];

    public override int Execute() => ExecuteExpanded(static command => command.ExecuteNonQuery());

    public int Execute(Action<SqliteDataReader> onRow) => ExecuteExpanded(command =>
    {
        using var reader = command.ExecuteReader();
        while (reader.Read())
        {
            Nexo.Guard.Run(onRow, reader);
        }

        return reader.RecordsAffected;
    });

    protected void AddValue(string name, object value)
    {
        if (!_valuesByParameter.TryGetValue(name, out var values))
        {
            _valuesByParameter.Add(name, values = []);
        }

        values.Add(value);
    }

    private int ExecuteExpanded(Func<SqliteCommand, int> execute)
    {
        if (_valuesByParameter.Count == 0)
        {
            return -1;
        }

        var (expanded, parameters) = ExpandParameterLists();
        try
        {
            using var command = BufferStorage.BuildQuery(expanded, all => parameters.ForEach(parameter => all.Add(parameter)));
            var affected = execute(command!);
            TotalAffected += Math.Max(0, affected);
            return affected;
        }
        catch (Exception e)
        {
            Logger.Error(
                "An exception occurred while executing batch edit: '{0}', FinalSQL='{1}', SQL='{2}', ParameterCount={3}",
                e.Message,
                expanded,
                Sql,
                parameters.Count);
            return -1;
        }
    }

    private (string Sql, List<SqliteParameter> Parameters) ExpandParameterLists()
    {
        var (expanded, parameters) = (Sql, new List<SqliteParameter>());
        foreach (var (name, values) in _valuesByParameter)
        {
            if (values.Count == 1)
            {
                parameters.Add(new SqliteParameter(name, values[0]));
                continue;
            }

            var names = values.Select((_, i) => $"{name}{i}").ToArray();
            expanded = Regex.Replace(expanded, Regex.Escape(name) + "(?![A-Za-z0-9_])", string.Join(", ", names));
            parameters.AddRange(values.Select((value, i) => new SqliteParameter(names[i], value)));
        }

        return (expanded, parameters);
    }
}

public sealed class BatchQueryEvent(VBufferStorageSqlite bufferStorage, string sql) : BatchQuery(bufferStorage, sql), IBatchQueryEvent
{
    public void AddId(long id) => AddValue("@id", id);
}
