/*
 * Each write checks that the connection is open, that there is data and, if validation is enabled,
 * that the schema matches. It then builds SQL text in which values appear only as named
 * parameters, and passes it to RunCommand. Several rows take the same path:
 * ReplaceAllInTransaction sets _batchTransaction and calls ReplaceRowInTable for each row, and
 * RunCommand then reuses _batchCommand. Both fields belong to one batch and are null outside it,
 * so batches cannot be nested or overlap.
 */
using Microsoft.Data.Sqlite;
using Nexo;

namespace Vrelworks.Framework.Services.SQLite;

/// <content>Writes and deletes rows. Failures are logged, and the result is -1.</content>
public sealed partial class SqliteDatabase
{
    private const int Failure = -1;
    /// <summary>
    /// Set only during a batch. RunCommand chooses between a one-off and a reused command by
    /// testing it for null.
    /// </summary>
    private SqliteTransaction? _batchTransaction;
    /// <summary>
    /// The command of the latest rows in a batch. Its parameters have the same order as the fields
    /// of those rows.
    /// </summary>
    private SqliteCommand? _batchCommand;

    /// <summary>Inserts a row, or replaces the row with the same key. Returns 1, or -1 if this fails.</summary>
    public int ReplaceRowInTable(string tableName, List<SqliteField>? row)
    {
        if (!IsConnectionOpen())
        {
            return LogFailure($"[SQLITE] tried to replace row in table {tableName} but database connection is closed");
        }

        // The pattern rejects null as well as an empty list, which would otherwise give a
        // statement without columns.
        if (row is not { Count: > 0 })
        {
            return LogFailure($"[SQLITE] tried to replace row in table {tableName} but no data was provided");
        }

        // Only the given columns are checked. A missing NOT NULL column is found by SQLite itself
        // and reported by the catch block below.
        var validationError = Validate(tableName, table => table.ValidateSchema(row));
        if (validationError != null)
        {
            return LogFailure("[SQLITE] INSERT OR REPLACE single row failed -- validation error: " + validationError);
        }

        // A null field must not throw here, outside the try block. It fails later in RunCommand,
        // where the exception is logged and turned into -1.
        var names = row.ConvertAll(static field => field?.name);
        var command = $"INSERT OR REPLACE INTO {tableName} ({string.Join(", ", names)}) VALUES (@{string.Join(", @", names)});";
        try
        {
            var changedRowCount = RunCommand(command, row);
            // SQLite does not count the row removed by a replacement, so both an insert and a
            // replacement give 1.
            if (changedRowCount == 1)
            {
                return changedRowCount;
            }

            return LogFailure($"[SQLITE] Tried to update a row in table {tableName} but got unexpected result={changedRowCount}");
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            return LogFailure($"[SQLITE] INSERT command failed, reason={e.Message}, command={command}");
        }
    }

    /// <summary>Inserts or replaces several rows in one transaction. Returns their number, or -1 if none was written.</summary>
    public int ReplaceRowsInTable(string tableName, List<List<SqliteField>>? rows)
    {
        if (!IsConnectionOpen())
        {
            return LogFailure($"[SQLITE] tried to replace rows in table {tableName} but database connection is closed");
        }

        if (rows is not { Count: > 0 })
        {
            return LogFailure($"[SQLITE] tried to replace rows in table {tableName} but no data was provided");
        }

        // A single statement is atomic by itself and needs no explicit transaction.
        if (rows.Count == 1)
        {
            return ReplaceRowInTable(tableName, rows[0]);
        }

        // All rows are checked before the transaction starts, stopping at the first error. A null
        // row counts as empty and passes here, but ReplaceRowInTable refuses it later and the
        // batch is rolled back.
        var validationError = rows
            .Select(row => Validate(tableName, table => table.ValidateSchema(row ?? [])))
            .FirstOrDefault(static error => error != null);
        if (validationError != null)
        {
            return LogFailure("[SQLITE] INSERT OR REPLACE multiple rows failed -- validation error: " + validationError);
        }

        return ReplaceAllInTransaction(tableName, rows);
    }

    /// <summary>Deletes the row with the given key. Returns the number of deleted rows, or -1 if this fails.</summary>
    /// <param name="index">The column of the primary key, with the key to delete.</param>
    public int DeleteRowInTable(string tableName, SqliteField index)
    {
        if (!IsConnectionOpen())
        {
            return LogFailure($"[SQLITE] tried to delete rows in table {tableName} but database connection is closed");
        }

        // In SQL, a comparison with NULL is never true, so a null key could not match a row.
        if (index.value == null)
        {
            EngineConsole.LogWarning($"[SQLITE]  tried to delete rows in table {tableName} but no data was provided");
            return Failure;
        }

        var validationError = Validate(tableName, table => table.ValidatePrimaryKey(index));
        if (validationError != null)
        {
            return LogFailure("[SQLITE] DELETE command failed -- validation error: " + validationError);
        }

        var command = $"DELETE FROM {tableName} WHERE {index.name} = @{index.name};";
        try
        {
            var deletedRowCount = RunCommand(command, [index]);
            // A primary key matches at most one row. 0 means that no row had the key, which is not
            // treated as a failure.
            if (deletedRowCount is 0 or 1)
            {
                return deletedRowCount;
            }

            return LogFailure($"[SQLITE] Tried to DELETE a row in table {tableName} but got unexpected result={deletedRowCount}");
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            return LogFailure($"[SQLITE] DELETE command failed, reason='{e.Message}', command={command}");
        }
    }

    /// <summary>
    /// Returns the failure code so that callers can log and leave in one statement.
    /// </summary>
    private static int LogFailure(string message)
    {
        EngineConsole.LogError(message);
        return Failure;
    }

    private int ReplaceAllInTransaction(string tableName, List<List<SqliteField>> rows)
    {
        try
        {
            // While this field is set, ReplaceRowInTable writes within the transaction.
            _batchTransaction = _connection!.BeginTransaction();
            // TrueForAll stops at the first row that fails. If the second of three rows fails, the
            // first is rolled back, the third is not tried, and the result is -1.
            // ReplaceRowInTable handles its own command exceptions, so the catch block below
            // mainly serves BeginTransaction and Commit.
            if (rows.TrueForAll(row => ReplaceRowInTable(tableName, row) == 1))
            {
                _batchTransaction.Commit();
                return rows.Count;
            }

            RollBack(_batchTransaction);
            return Failure;
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            EngineConsole.LogError("SQLITE] INSERT OR REPLACE multiple rows failed with exception: " + e.Message);
            // The field is still null if BeginTransaction itself threw, and then there is nothing
            // to roll back.
            if (_batchTransaction != null)
            {
                RollBack(_batchTransaction);
            }

            return Failure;
        }
        finally
        {
            // Both fields must be cleared on every way out. Otherwise the next single write would
            // take the batch path in RunCommand and use disposed objects.
            _batchCommand?.Dispose();
            _batchTransaction?.Dispose();
            _batchCommand = null;
            _batchTransaction = null;
        }
    }

    /// <summary>
    /// Logs a failed rollback instead of throwing, so the caller still returns -1.
    /// </summary>
    private static void RollBack(SqliteTransaction transaction)
    {
        EngineConsole.LogError("[SQLITE] Transaction failed -- rolling back");
        try
        {
            transaction.Rollback();
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
            EngineConsole.LogError("[SQLITE] Rollback failed with exception: " + e.Message);
        }
    }

    /// <summary>
    /// Returns null if the table passes the check or validation is disabled, and otherwise the
    /// error text.
    /// </summary>
    private string? Validate(string tableName, Func<SqliteTable, string?> validateTable)
    {
        if (!EnableSchemaValidation)
        {
            return null;
        }

        // _schema is a copy made by the constructor, so tables added to the caller's schema
        // afterwards are not found here.
        var table = _schema.GetTable(tableName);
        if (table == null)
        {
            return $"[SQLITE] schema validation failed: table {tableName} not found in database {_schema.info.dbName}";
        }

        return validateTable(table);
    }

    /// <summary>
    /// Runs a command and returns the number of changed rows. Rows in a batch reuse the command as long as their columns stay the same.
    /// </summary>
    private int RunCommand(string commandText, List<SqliteField> values)
    {
        if (_batchTransaction == null)
        {
            using var command = CreateCommand(commandText, values);
            return command.ExecuteNonQuery();
        }

        // The text contains the column names in order, so a row with other columns, or the same
        // ones in another order, gets a new command. This keeps parameter i matched to field i
        // below. The first row always creates one, because the text of a null command is null.
        if (_batchCommand?.CommandText != commandText)
        {
            _batchCommand?.Dispose();
            _batchCommand = CreateCommand(commandText, values);
        }

        for (var i = 0; i < values.Count; i++)
        {
            _batchCommand.Parameters[i].Value = GetParameterValue(values[i]);
        }

        return _batchCommand.ExecuteNonQuery();
    }

    /// <summary>
    /// Adds the parameters in the order of the fields, which RunCommand relies on when it sets them
    /// by index. The connection assigns its current transaction to the new command.
    /// </summary>
    private SqliteCommand CreateCommand(string commandText, List<SqliteField> values)
    {
        var command = _connection!.CreateCommand();
        command.CommandText = commandText;
        values.ForEach(field => command.Parameters.AddWithValue("@" + field.name, GetParameterValue(field)));
        return command;
    }

    /// <summary>Returns the value of a command parameter. NaN becomes NULL, because SQLite cannot store it.</summary>
    private static object GetParameterValue(SqliteField field) =>
        field.value is null or double.NaN or float.NaN ? DBNull.Value : field.value;
}
