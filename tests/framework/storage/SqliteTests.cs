using Nexo;
using Vrelworks.Framework.Services.SQLite;
using Xunit;

namespace Framework.Tests;

/// <summary>The database layer and the builder of its statements, which SQLite itself judges.</summary>
public sealed class SqliteTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("barn-").FullName;
    private readonly ConsoleLines _lines;
    private readonly SqliteDatabase _barn;

    public SqliteTests()
    {
        ProcessState.Reset();
        _lines = new ConsoleLines();
        _barn = Open();
        Assert.Equal(3, _barn.ReplaceRowsInTable("hen", [Hen(1, "Berta", 1.5f), Hen(2, "Ann's AND\nAND hen", 2.25f), Hen(3, null, 0.1f)]));
    }

    public void Dispose()
    {
        _barn.Dispose();
        Directory.Delete(_folder, true);
    }

    [Fact]
    public void RowsAreReplacedDeletedAndFoundAgainLater()
    {
        Assert.Equal(1, _barn.ReplaceRowInTable("hen", Hen(1, "Berta the\0Second", 3)));
        Assert.Equal((1, 0, -1), (Delete(2), Delete(2), Delete(null)));
        Assert.True(_barn.TryCloseConnection());
        Assert.False(_barn.TryCloseConnection());
        Assert.Equal(-1, _barn.ReplaceRowInTable("hen", Hen(1, "", 3)));
        Assert.Null(_barn.Query("select 1"));

        using var again = Open();
        var rows = again.Query(new SqliteQuery("hen", orderByFieldName: "id", orderType: SqliteOrderType.Descending))!.rows;
        Assert.Equal([3L, null, (double)0.1f], rows[0].fields.Values);
        Assert.Equal([1L, "Berta the\0Second", 3.0], rows[1].fields.Values);
    }

    [Fact]
    public void ABatchIsWrittenWholeOrNotAtAll()
    {
        Assert.Equal(-1, _barn.ReplaceRowsInTable("hen", [Hen(7, "new", 1), [new("id", SqliteFieldType.Int, 8), new("colour", SqliteFieldType.Int, 1)], Hen(9, "new", 1)]));
        Assert.Contains(_lines.All, static line => line.Contains("[SQLITE] INSERT command failed, reason=", StringComparison.Ordinal));
        Assert.Equal(3, _barn.Query("select id from hen")!.rows.Count);

        SqliteDatabase.EnableSchemaValidation = true;
        Assert.Equal(-1, _barn.ReplaceRowInTable("hen", [new("colour", SqliteFieldType.Int, 1)]));
        Assert.EndsWith("schema validation failed in table hen: field colour not found", _lines.All[^1], StringComparison.Ordinal);
    }

    /// <summary>Each question, the condition as it is written, and the hens that it finds.</summary>
    [Fact]
    public void ConditionsFindWhatTheySay()
    {
        (Func<IConditionalExprScope<ISelect>, IConditionalExprScope<ISelect>> Ask, string Text, long[] Found)[] questions =
        [
            (static hen => hen.Expr("id").Not().EqualsOr().GreaterThan(2), "id < 2", [1]),
            (static hen => hen.Expr("id").EqualsOr().LowerThan(2L).Expr("h", "name").Like("B%"), "id <= 2 AND h.name LIKE 'B%'", [1]),
            (static hen => hen.Expr("name").Equals("Ann's AND\nAND hen"), "name = 'Ann''s AND\nAND hen'", [2]),
            (static hen => hen.Expr("weight").Equals(0.1f), "weight = 0.10000000149011612", [3]),
            (static hen => hen.Expr("id").Equals(1).Or().Expr("id").Equals(2).Expr("id").Equals(3).End(), "id = 1 OR id = 2 OR id = 3", [1, 2, 3]),
            (static hen => hen.Batch().Expr("id").Equals(1).Or(["id = 3"]).End().Expr("name").EqualsToNull(), "(id = 1 OR id = 3) AND name IS NULL", [3]),
            (static hen => hen.Expr("id").Not().In([1, 2]), "id NOT IN (1, 2)", [3]),
            (static hen => hen.Expr("id").Not().Between(1, 2), "id NOT BETWEEN 1 AND 2", [3]),
            (static hen => hen.Expr("id").Not().In().Select("hen").Fields(["id"]).Where().Expr("id").LowerThan(3).End().End(),
                "id NOT IN (SELECT id\nFROM hen\nWHERE \n\tid < 3 \n\n)", [3]),
            (static hen => hen.Exists().Select("hen").End(), "EXISTS (SELECT * \nFROM hen\n\n)", [1, 2, 3]),
        ];
        foreach (var (ask, text, found) in questions)
        {
            var query = ask(new SqliteQueryBuilder().Select("hen", "h").Fields(["id"]).Where()).End();
            Assert.Equal($"SELECT id\nFROM hen h\nWHERE \n\t{text}", query.GetCommandText().TrimEnd());
            Assert.Equal(found, Ask(query));
        }
    }

    [Fact]
    public void AStatementHasItsClausesInTheirOrder()
    {
        var query = new SqliteQueryBuilder().Select("hen", "h")
            .Fields().Field("h", "name", null).Count("e", "id", "n").Sum().IfNull("e", "id").SetExpr(0, "total").End()
            .Case<object>("h", "id", "rank").When(1, "first").Else("O'Brien").End()
            .LeftJoin("hen", "e").Expr("h", "id").Equals("e", "id").End()
            .Where(["h.id > 0"]).Where().Expr("h", "id").LowerThan(9).End()
            .GroupBy("h", "name")
            .Having().Count("e", "id").GreaterThan(0).Count("h", "name").Not().EqualsToNull().End()
            .OrderBy().Desc("total").Asc("h", "name").End()
            .Limit(1, 1);

        Assert.Equal(
            "SELECT h.name, COUNT(e.id) AS n, SUM(IFNULL(e.id, 0)) AS total, CASE h.id WHEN 1 THEN 'first' ELSE 'O''Brien' END AS rank"
            + "\nFROM hen h\nLEFT JOIN hen e ON (h.id = e.id)  \nWHERE \n\th.id > 0\n\tAND h.id < 9 \nGROUP BY \n\th.name\n "
            + "\nHAVING \n\tCOUNT(e.id) > 0 AND COUNT(h.name) IS NOT NULL \nORDER BY \n\ttotal DESC, h.name ASC \nLIMIT 1, 1\n\n",
            query.GetCommandText());
        Assert.Equal("Ann's AND\nAND hen", Assert.Single(_barn.Query(query)!.rows).fields.GetAt(0).Value);
    }

    [Fact]
    public void TwoStatementsAreCombinedOnce()
    {
        var query = new SqliteQueryBuilder().Select("hen").Fields(["id"]);
        query.Intercept().Select("hen").Fields(["id"]).Where(["id > 1"]).End();
        Assert.Equal([2, 3], Ask(query));
        Assert.Equal("Cannot use combined Query second time.", Assert.Throws<InvalidOperationException>(query.Union).Message);

        var count = new SqliteQueryBuilder().Fields().Count();
        count.SetField("id");
        Assert.Equal("This method is already used.", Assert.Throws<InvalidOperationException>(() => count.SetField("id")).Message);
    }

    /// <summary>Whatever a value is, it stays a value.</summary>
    [Fact]
    public void ValuesAreWrittenSoThatTheyStayValues()
    {
        (object? Value, string Literal)[] values =
        [
            ("O'Brien", "'O''Brien'"), (true, "1"), (-5, "-5"), (1_700_000_001L, "1700000001"), (double.NaN, "NULL"), (null, "NULL"),
            ('\'', "''''"), (new Uri("x') or 1--", UriKind.Relative), "'x'') or 1--'"), ("a\0b", "CAST(X'610062' AS TEXT)"),
            (new DateTime(2024, 1, 31, 23, 59, 0), "'2024-01-31 23:59:00'"),
        ];
        Assert.All(values, static row => Assert.Equal(row.Literal, Helper.ApplyLiteral(row.Value)));
        Assert.Equal("''", Helper.ApplyLiteral((string?)null));
    }

    private static List<SqliteField> Hen(int id, string? name, float weight) =>
        [new("id", SqliteFieldType.Int, id), new("name", SqliteFieldType.String, name), new("weight", SqliteFieldType.Float, weight)];

    private SqliteDatabase Open()
    {
        var table = new SqliteTable("hen", "id", SqliteFieldType.Int);
        table.AddField("name", SqliteFieldType.String, isNullable: true);
        table.AddField("weight", SqliteFieldType.Float);
        return new SqliteDatabase(new SqliteSchema(SqliteDatabaseInfo.FromPath(Path.Combine(_folder, "barn.db")), table));
    }

    private int Delete(int? id) => _barn.DeleteRowInTable("hen", new SqliteField("id", SqliteFieldType.Int, id));

    private IEnumerable<long> Ask(ISqliteCommandBuilder query) => _barn.Query(query)!.rows.Select(static row => (long)row.fields.GetAt(0).Value!);
}
