using System.Text.RegularExpressions;
using Microsoft.Data.Sqlite;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers.Storage;

/// <summary>Runs one SQL statement for many values. A parameter with several values is expanded into a list of parameters.</summary>
public abstract class BatchQuery(VBufferStorageSqlite bufferStorage, string sql) : BatchSqlProcessor(bufferStorage, sql), IBatchQuery
{
    private readonly OrderedDictionary<string, List<object>> _valuesByParameter = [];

    public override int Execute() => ExecuteExpanded(static command => command.ExecuteNonQuery());

    public int Execute(Action<SqliteDataReader> onRow) => ExecuteExpanded(command =>
    {
        using var reader = command.ExecuteReader();
        while (reader.Read())
        {
            Nexo.SafeInvoker.Run(onRow, reader);
        }

        return reader.RecordsAffected;
    });

    protected void AddValue(string name, object value)
    {
        if (!_valuesByParameter.TryGetValue(name, out var values))
        {
            values = [];
            _valuesByParameter.Add(name, values);
        }

        values.Add(value);
    }

    /// <summary>Runs the statement with all added values.</summary>
    /// <returns>The number of changed rows, or -1 on failure.</returns>
    private int ExecuteExpanded(Func<SqliteCommand, int> execute)
    {
        if (_valuesByParameter.Count == 0)
        {
            return -1;
        }

        var (expandedSql, parameters) = ExpandParameterLists();
        try
        {
            using var command = BufferStorage.BuildQuery(expandedSql, commandParameters => commandParameters.AddRange(parameters));
            var changedRowCount = execute(command!);
            TotalAffected += Math.Max(0, changedRowCount);
            return changedRowCount;
        }
        catch (Exception e)
        {
            Logger.Error(
                "An exception occurred while executing batch edit: '{0}', FinalSQL='{1}', SQL='{2}', ParameterCount={3}",
                e.Message,
                expandedSql,
                Sql,
                parameters.Count);
            return -1;
        }
    }

    /// <summary>Replaces each parameter that has several values with a list of parameters, for example "@id" with "@id0, @id1".</summary>
    private (string Sql, List<SqliteParameter> Parameters) ExpandParameterLists()
    {
        var expandedSql = Sql;
        var parameters = new List<SqliteParameter>();
        foreach (var (name, values) in _valuesByParameter)
        {
            if (values.Count == 1)
            {
                parameters.Add(new SqliteParameter(name, values[0]));
                continue;
            }

            var numberedNames = values.Select((_, i) => $"{name}{i}").ToArray();
            var wholeName = Regex.Escape(name) + "(?![A-Za-z0-9_])";
            expandedSql = Regex.Replace(expandedSql, wholeName, string.Join(", ", numberedNames));
            parameters.AddRange(values.Select((value, i) => new SqliteParameter(numberedNames[i], value)));
        }

        return (expandedSql, parameters);
    }
}

public sealed class BatchQueryEvent(VBufferStorageSqlite bufferStorage, string sql) : BatchQuery(bufferStorage, sql), IBatchQueryEvent
{
    public void AddId(long id) => AddValue("@id", id);
}
