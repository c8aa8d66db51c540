using Nexo;
using Vrelworks.Framework.Services.SQLite;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests the database layer and its query builder with a real database.</summary>
public sealed class SqliteTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("barn-").FullName;
    private readonly ConsoleLog _console;
    private readonly SqliteDatabase _database;

    public SqliteTests()
    {
        ProcessState.Reset();
        _console = new ConsoleLog();
        _database = OpenDatabase();
        List<SqliteField>[] hens = [CreateHen(1, "Berta", 1.5f), CreateHen(2, "Ann's AND\nAND hen", 2.25f), CreateHen(3, name: null, 0.1f)];
        Assert.Equal(3, _database.ReplaceRowsInTable("hen", [.. hens]));
    }

    public void Dispose()
    {
        _database.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void RowsAreReplacedDeletedAndReadAfterReopening()
    {
        Assert.Equal(1, _database.ReplaceRowInTable("hen", CreateHen(1, "Berta the\0Second", 3)));
        Assert.Equal(1, DeleteHen(2));
        Assert.Equal(0, DeleteHen(2));
        Assert.Equal(-1, DeleteHen(null));
        Assert.True(_database.TryCloseConnection());
        Assert.False(_database.TryCloseConnection());
        Assert.Equal(-1, _database.ReplaceRowInTable("hen", CreateHen(1, "", 3)));
        Assert.Null(_database.Query("select 1"));

        using var again = OpenDatabase();
        var rows = again.Query(new SqliteQuery("hen", orderByFieldName: "id", orderType: SqliteOrderType.Descending))!.rows;
        Assert.Equal([3L, null, (double)0.1f], rows[0].fields.Values);
        Assert.Equal([1L, "Berta the\0Second", 3.0], rows[1].fields.Values);
    }

    [Fact]
    public void ABatchIsWrittenCompletelyOrNotAtAll()
    {
        List<SqliteField> henWithUnknownField = [new("id", SqliteFieldType.Int, 8), new("colour", SqliteFieldType.Int, 1)];
        Assert.Equal(-1, _database.ReplaceRowsInTable("hen", [CreateHen(7, "new", 1), henWithUnknownField, CreateHen(9, "new", 1)]));
        Assert.Contains(_console.Lines, static line => line.Contains("[SQLITE] INSERT command failed, reason=", StringComparison.Ordinal));
        Assert.Equal(3, _database.Query("select id from hen")!.rows.Count);

        SqliteDatabase.EnableSchemaValidation = true;
        Assert.Equal(-1, _database.ReplaceRowInTable("hen", [new("colour", SqliteFieldType.Int, 1)]));
        Assert.EndsWith("schema validation failed in table hen: field colour not found", _console.Lines[^1], StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void MissingRowsAndFieldsAreRefused(bool isValidated)
    {
        SqliteDatabase.EnableSchemaValidation = isValidated;
        Assert.Equal(-1, _database.ReplaceRowsInTable("hen", [CreateHen(7, "new", 1), null!]));
        Assert.Equal(-1, _database.ReplaceRowInTable("hen", [new("id", SqliteFieldType.Int, 8), null!]));
        Assert.Equal(3, _database.Query("select id from hen")!.rows.Count);
    }

    /// <summary>Each case has a condition, its SQL text and the IDs of the hens that it selects.</summary>
    [Fact]
    public void ConditionsSelectTheRightRows()
    {
        (Func<IConditionalExprScope<ISelect>, IConditionalExprScope<ISelect>> AddCondition, string Sql, long[] ExpectedIds)[] cases =
        [
            (static hen => hen.Expr("id").Not().EqualsOr().GreaterThan(2), "id < 2", [1]),
            (static hen => hen.Expr("id").EqualsOr().LowerThan(2L).Expr("h", "name").Like("B%"), "id <= 2 AND h.name LIKE 'B%'", [1]),
            (static hen => hen.Expr("name").Equals("Ann's AND\nAND hen"), "name = 'Ann''s AND\nAND hen'", [2]),
            (static hen => hen.Expr("weight").Equals(0.1f), "weight = 0.10000000149011612", [3]),
            (
                static hen => hen.Expr("id").Equals(1).Or().Expr("id").Equals(2).Expr("id").Equals(3).End(),
                "id = 1 OR id = 2 OR id = 3",
                [1, 2, 3]),
            (
                static hen => hen.Batch().Expr("id").Equals(1).Or(["id = 3"]).End().Expr("name").EqualsToNull(),
                "(id = 1 OR id = 3) AND name IS NULL",
                [3]),
            (static hen => hen.Expr("id").Not().In([1, 2]), "id NOT IN (1, 2)", [3]),
            (static hen => hen.Expr("id").Not().Between(1, 2), "id NOT BETWEEN 1 AND 2", [3]),
            (static hen => hen.Expr("id").Not().In().Select("hen").Fields(["id"]).Where().Expr("id").LowerThan(3).End().End(),
                "id NOT IN (SELECT id\nFROM hen\nWHERE \n\tid < 3 \n\n)", [3]),
            (static hen => hen.Exists().Select("hen").End(), "EXISTS (SELECT * \nFROM hen\n\n)", [1, 2, 3]),
        ];
        foreach (var (addCondition, sql, expectedIds) in cases)
        {
            var query = addCondition(new SqliteQueryBuilder().Select("hen", "h").Fields(["id"]).Where()).End();
            Assert.Equal($"SELECT id\nFROM hen h\nWHERE \n\t{sql}", query.GetCommandText().TrimEnd());
            Assert.Equal(expectedIds, SelectIds(query));
        }
    }

    [Fact]
    public void ClausesAreWrittenInTheRightOrder()
    {
        var query = new SqliteQueryBuilder().Select("hen", "h")
            .Fields().Field("h", "name", asAlias: null).Count("e", "id", "n").Sum().IfNull("e", "id").SetExpr(0, "total").End()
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
        Assert.Equal("Ann's AND\nAND hen", Assert.Single(_database.Query(query)!.rows).fields.GetAt(0).Value);
    }

    [Fact]
    public void AQueryCanBeCombinedOnlyOnce()
    {
        var query = new SqliteQueryBuilder().Select("hen").Fields(["id"]);
        query.Intercept().Select("hen").Fields(["id"]).Where(["id > 1"]).End();
        Assert.Equal([2, 3], SelectIds(query));
        Assert.Equal("Cannot use combined Query second time.", Assert.Throws<InvalidOperationException>(query.Union).Message);

        var count = new SqliteQueryBuilder().Fields().Count();
        count.SetField("id");
        Assert.Equal("This method is already used.", Assert.Throws<InvalidOperationException>(() => count.SetField("id")).Message);
    }

    /// <summary>
    /// Each case has a function and its result for the first hen. Only the first column is compared, because some results vary.
    /// </summary>
    [Fact]
    public void EveryFunctionReturnsItsResult()
    {
        var noon = new DateTime(2024, 1, 31, 12, 0, 0);
        (Func<ISelectFields<ISelect>, ISelectFields<ISelect>> AddField, object? Result)[] functions =
        [
            (static f => f.Count("id"), 1L), (static f => f.Sum("hen", "id", "n"), 1L), (static f => f.Avg("id"), 1.0),
            (static f => f.Max("id"), 1L), (static f => f.Min("id"), 1L), (static f => f.Distinct("name"), "Berta"),
            (static f => f.GroupConcat("name", ";"), "Berta"), (static f => f.Count().SetField("name"), 1L),
            (static f => f.Distinct().SetField("id"), 1L), (static f => f.Avg().SetField("weight"), 1.5),
            (static f => f.Max().NullIf("id").SetExpr(1).End(), null),
            (static f => f.Min().IfNull("hen", "name").SetExpr("none").End(), "Berta"),
            (static f => f.GroupConcat("'").SetField("id"), "1"), (static f => f.Substr(2, 3).SetField("name"), "ert"),
            (static f => f.Trim("Ba").SetField("name"), "ert"), (static f => f.Trim().SetExpr(" x "), "x"),
            (static f => f.Ltrim().SetExpr(" x "), "x "), (static f => f.Rtrim().SetExpr(" x "), " x"),
            (static f => f.Length().SetField("name"), 5L), (static f => f.Replace("t", "'").SetField("name"), "Ber'a"),
            (static f => f.Upper().SetField("name"), "BERTA"), (static f => f.Lower().SetField("name"), "berta"),
            (static f => f.Instr("t").SetField("name"), 4L), (static f => f.Coalesce(null, 'x').SetExpr<object?>(null), "x"),
            (static f => f.IfNull(2).SetField("id"), 1L), (static f => f.NullIf(1).SetField("id"), null),
            (f => f.Date("+1 day").SetExpr(noon), "2024-02-01"), (f => f.Time().SetExpr(noon), "12:00:00"),
            (f => f.DateTime("+1 hour").SetExpr(noon), "2024-01-31 13:00:00"),
            (f => f.Strftime("%Y at %H", "+1 year").SetExpr(noon), "2025 at 12"),
            (static f => f.Abs().SetExpr(-3_000_000_000L), 3_000_000_000L), (static f => f.Round(1).SetExpr(1.26), 1.3),
            (static f => f.Expr().SetExpr(true), 1L), (static f => f.Batch("hen", ["name", "id"]), "Berta"),
            (static f => f.Case<int>("id").When(2, 3).End(), null), (static f => f.Field("hen", "id", "n"), 1L),
            (static f => f.Field("id").JulianDay().Random(), 1L),
        ];
        Assert.All(functions, row =>
        {
            var query = row.AddField(new SqliteQueryBuilder().Select("hen").Where(["id = 1"]).Fields()).End();
            Assert.Equal(row.Result, Assert.Single(_database.Query(query)!.rows).fields.GetAt(0).Value);
        });
    }

    /// <summary>Joins each hen with the next one, with a condition in SQL and with a condition from the query builder.</summary>
    [Fact]
    public void AllKindsOfJoinsWork()
    {
        const string Next = "b.id = a.id + 1";
        (Func<ISelect, ISelect> Written, Func<ISelect, IJoinOrSubQueryExprScope<ISelect>> Built, int Rows)[] joins =
        [
            (static q => q.InnerJoin("hen", "b", Next), static q => q.InnerJoin("hen", "b"), 2),
            (static q => q.CrossJoin("hen", "b", Next), static q => q.CrossJoin("hen", "b"), 2),
            (static q => q.LeftJoin("hen", "b", Next), static q => q.LeftJoin("hen", "b"), 3),
            (static q => q.RightJoin("hen", "b", Next), static q => q.RightJoin("hen", "b"), 3),
            (static q => q.FullOuterJoin("hen", "b", Next), static q => q.FullOuterJoin("hen", "b"), 4),
        ];
        foreach (var (written, built, rows) in joins)
        {
            Assert.Equal(rows, CountRows(written(new SqliteQueryBuilder().Select("hen", "a"))));
            Assert.Equal(rows, CountRows(built(new SqliteQueryBuilder().Select("hen", "a")).And([Next]).End()));
        }

        Assert.Equal(9, CountRows(new SqliteQueryBuilder().Select("hen", "a").CrossJoin("hen").And(["a.id > 0"]).End()));
    }

    [Fact]
    public void AllKindsOfCombinationsWork()
    {
        (Func<ISelect, ICombineSelect<ISelect>> Combine, int Rows)[] combinations =
            [(static q => q.Union(), 3), (static q => q.UnionAll(), 5), (static q => q.Except(), 1), (static q => q.Intercept(), 2)];
        Assert.All(combinations, way =>
        {
            var first = new SqliteQueryBuilder().Select("hen").Fields(["id"]);
            Assert.Equal(
                way.Rows, CountRows(way.Combine(first).Select("hen").Fields(["id"]).Where().Expr("id").GreaterThan(1).End().End()));
        });
    }

    [Fact]
    public void ConditionsCanContainOtherQueries()
    {
        var query = new SqliteQueryBuilder().Select("hen", "h").Fields(["id"])
            .Where().Expr("name").Glob("Z*")
            .Or().Expr("id").In().Select("hen").Fields(["id"]).Where(["id > 1"]).End().Expr("h", "id").Equals(9).End().End()
            .Where().And(["id < 9", "id > 0"]).End()
            .GroupBy().SetField("h", "id").End()
            .Having().Sum("id").Not().In([7]).And().Expr("id").Not().Equals(9).End().End()
            .Having().Batch().Avg("id").EqualsOr().GreaterThan(1).Min("h", "id").LowerThan(9L).End().Max("id").Between(1L, 2L).End()
            .OrderBy().Random().End().OrderBy("id", OrderType.DESC);
        Assert.Equal([2], SelectIds(query));

        var recorder = new ExprScope<ConditionRecorder>(new ConditionRecorder()).Expr("id").Equals(1).Expr("h", "id").Equals(2).End();
        Assert.Equal("h.id = 2", recorder.Condition);
    }

    [Fact]
    public void AFieldWithoutAValueCanBeCopied()
    {
        Assert.Null(new SqliteField(new SqliteField("id", SqliteFieldType.Int)).value);
        Assert.Null(new SqliteField(new SqliteField("name", SqliteFieldType.String)).value);
        Assert.Equal(2.5f, new SqliteField(new SqliteField("weight", SqliteFieldType.Float, 2.5f)).value);
    }

    /// <summary>An unescaped value could end its literal and become part of the SQL statement.</summary>
    [Fact]
    public void ValuesAreEscaped()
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

    private sealed class ConditionRecorder : IExprDelegate
    {
        public string? Condition { get; private set; }

        void IExprDelegate.ApplyExpr(Type sender, string token) => Condition = token;
    }

    private static List<SqliteField> CreateHen(int id, string? name, float weight) =>
        [new("id", SqliteFieldType.Int, id), new("name", SqliteFieldType.String, name), new("weight", SqliteFieldType.Float, weight)];

    private SqliteDatabase OpenDatabase()
    {
        var table = new SqliteTable("hen", "id", SqliteFieldType.Int);
        table.AddField("name", SqliteFieldType.String, isNullable: true);
        table.AddField("weight", SqliteFieldType.Float);
        return new SqliteDatabase(new SqliteSchema(SqliteDatabaseInfo.FromPath(Path.Combine(_folder, "barn.db")), table));
    }

    private int DeleteHen(int? id) => _database.DeleteRowInTable("hen", new SqliteField("id", SqliteFieldType.Int, id));

    private int CountRows(ISqliteCommandBuilder query) => _database.Query(query)!.rows.Count;

    private IEnumerable<long> SelectIds(ISqliteCommandBuilder query) =>
        _database.Query(query)!.rows.Select(static row => (long)row.fields.GetAt(0).Value!);
}
