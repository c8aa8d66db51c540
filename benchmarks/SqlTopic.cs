/*
 * Compares two ways to write the same rows to one SQLite table: a prepared loop over the raw
 * connection, and ReplaceRowsInTable of the framework. Both share the database, its open
 * connection and the list of rows, which is built before the timing starts. A separate row times
 * the query builder, which only produces text here and does not run the query.
 */
using System.Globalization;
using Microsoft.Data.Sqlite;
using Nexo;
using Vrelworks.Framework.Services.SQLite;

namespace Benchmarks;

/// <summary>Measures the overhead of the framework's database layer compared with plain SQLite.</summary>
internal sealed class SqlTopic : Topic
{
    private const int RowCount = 1000;

    public override string Name => "SQL storage";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        var productTable = new SqliteTable("goods", "id", SqliteFieldType.Int);
        productTable.AddField("name", SqliteFieldType.String);
        using var database = new SqliteDatabase(new SqliteSchema("benchmark", productTable));
        var rows = Enumerable.Range(0, RowCount).Select(CreateRow).ToList();
        table.Compare(
            $"insert {RowCount:N0} rows with plain SQLite",
            () => InsertRows(database.Connection!, rows),
            "the same with ReplaceRowsInTable",
            () => database.ReplaceRowsInTable("goods", rows),
            allowedFactor: 1.5);
        table.Measure("build a query with ten conditions", static () => BuildQuery(), limit: 0.01);
    }

    /// <summary>
    /// InsertRows reads the fields by position, so the id must stay first and the name second.
    /// </summary>
    private static List<SqliteField> CreateRow(int id) =>
    [
        new("id", SqliteFieldType.Int, id),
        new("name", SqliteFieldType.String, id.ToString(CultureInfo.InvariantCulture)),
    ];

    private static string BuildQuery()
    {
        var conditions = new SqliteQueryBuilder().Select("goods").Fields(["id"]).Where();
        for (var i = 0; i < 10; i++)
        {
            conditions = conditions.Expr("name").Equals("corn");
        }

        return conditions.End().GetCommandText();
    }

    private static void InsertRows(SqliteConnection connection, List<List<SqliteField>> rows)
    {
        // One transaction spans all rows. Without it, SQLite would commit each insert separately,
        // which is far slower and would distort the reference time.
        using var transaction = connection.BeginTransaction();
        using var command = new SqliteCommand("insert or replace into goods (id, name) values (@id, @name)", connection, transaction);
        // The parameters are created once and only get new values in the loop, so that one command
        // serves all rows.
        var idParameter = command.Parameters.AddWithValue("@id", 0);
        var nameParameter = command.Parameters.AddWithValue("@name", "");
        foreach (var row in rows)
        {
            idParameter.Value = row[0].value;
            nameParameter.Value = row[1].value;
            command.ExecuteNonQuery();
        }

        transaction.Commit();
    }
}
