/*
 * Tests table operations and the query builder on a database file in a temporary folder, filled
 * with three hens before each test. Failures are reported by results instead of exceptions: writes
 * return -1 and queries return null. Builder tests form a query by nesting scopes, each closed
 * with End(), and then run it through SelectIds, CountRows or Query. Many cases come from tables
 * that pair a builder call with its expected SQL or result. The expected numbers depend on the
 * hens from the constructor, so changing a hen affects many tests.
 */
using Nexo;
using Vrelworks.Framework.Services.SQLite;
using Xunit;

namespace Framework.Tests;

/// <summary>Tests the database layer and its query builder with a real database.</summary>
public sealed class SqliteTests : IDisposable
{
    /// <summary>The number of changed rows if an operation has failed.</summary>
    private const int Failed = -1;

    /// <summary>Joins each hen "a" with the next hen "b".</summary>
    private const string NextHenCondition = "b.id = a.id + 1";

    /// <summary>
    /// The date is the last day of a month, so adding one day also checks the step into February.
    /// </summary>
    private static readonly DateTime Noon = new(2024, 1, 31, 12, 0, 0);

    private readonly string _folder = Directory.CreateTempSubdirectory("barn-").FullName;
    private readonly ConsoleLog _console;

    /// <summary>A database with three hens.</summary>
    private readonly SqliteDatabase _database;

    public SqliteTests()
    {
        // Some tests turn on the static schema validation, and static state outlives a test, so
        // each one begins with a reset.
        StaticState.Reset();
        _console = new ConsoleLog();
        _database = OpenDatabase();

        // The second name looks like a part of an SQL statement, but must be stored unchanged.
        List<SqliteField>[] hens = [CreateHen(1, "Berta", 1.5f), CreateHen(2, "Ann's AND\nAND hen", 2.25f), CreateHen(3, name: null, 0.1f)];
        // The result is the number of changed rows, one for each hen.
        Assert.Equal(3, _database.ReplaceRowsInTable("hen", [.. hens]));
    }

    public void Dispose()
    {
        // The database is closed first, since an open file can prevent the deletion of the folder.
        _database.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void RowsAreReplacedAndDeletedPermanently()
    {
        // Hen 1 already exists, so its row is replaced and no fourth hen appears.
        Assert.Equal(1, _database.ReplaceRowInTable("hen", CreateHen(1, "Berta the\0Second", 3)));
        Assert.Equal(1, DeleteHen(2));
        // Deleting a hen that is gone changes 0 rows, which is not a failure. A null ID, however,
        // is refused with -1.
        Assert.Equal(0, DeleteHen(2));
        Assert.Equal(Failed, DeleteHen(null));
        // The connection is closed so that the next one must read everything from the file.
        _database.TryCloseConnection();

        using var reopenedDatabase = OpenDatabase();
        var query = new SqliteQuery("hen", orderByFieldName: "id", orderType: SqliteOrderType.Descending);
        var hens = reopenedDatabase.Query(query)!.rows;
        // Hen 3 comes first in descending order. Integers return as long and floats as double, so
        // the expected weight is 0.1f widened to double, 0.10000000149011612, and not 0.1.
        Assert.Equal([3L, null, (double)0.1f], hens[0].fields.Values);
        Assert.Equal([1L, "Berta the\0Second", 3.0], hens[1].fields.Values);
    }

    [Fact]
    public void AClosedDatabaseCannotBeUsed()
    {
        Assert.True(_database.TryCloseConnection());
        // Closing twice is harmless, and the result tells whether this call closed the connection.
        Assert.False(_database.TryCloseConnection());
        // Writes and queries signal the closed connection differently, with -1 and with null.
        Assert.Equal(Failed, _database.ReplaceRowInTable("hen", CreateHen(1, "", 3)));
        Assert.Null(_database.Query("select 1"));
    }

    [Fact]
    public void ABatchIsWrittenCompletelyOrNotAtAll()
    {
        List<SqliteField> henWithUnknownField = [new("id", SqliteFieldType.Int, 8), new("colour", SqliteFieldType.Int, 1)];
        // Hen 7 is valid and comes before the bad row, so it would remain if the rows were written
        // one by one.
        Assert.Equal(Failed, _database.ReplaceRowsInTable("hen", [CreateHen(7, "new", 1), henWithUnknownField, CreateHen(9, "new", 1)]));
        Assert.True(_console.Contains("[SQLITE] INSERT command failed, reason="));
        // Neither hen 7 nor hen 9 was kept, so the count is still 3.
        Assert.Equal(3, _database.Query("select id from hen")!.rows.Count);
    }

    [Fact]
    public void SchemaValidationNamesTheUnknownField()
    {
        // With validation, the field is compared with the table's schema from OpenDatabase, and
        // the message can name it. Without it, ABatchIsWrittenCompletelyOrNotAtAll sees the INSERT
        // command itself fail.
        SqliteDatabase.EnableSchemaValidation = true;
        Assert.Equal(Failed, _database.ReplaceRowInTable("hen", [new("colour", SqliteFieldType.Int, 1)]));
        Assert.EndsWith("schema validation failed in table hen: field colour not found", _console.Lines[^1], StringComparison.Ordinal);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void MissingRowsAndFieldsAreRefused(bool isSchemaValidated)
    {
        // Null rows and null fields must be refused whether or not the schema is checked.
        SqliteDatabase.EnableSchemaValidation = isSchemaValidated;
        Assert.Equal(Failed, _database.ReplaceRowsInTable("hen", [CreateHen(7, "new", 1), null!]));
        Assert.Equal(Failed, _database.ReplaceRowInTable("hen", [new("id", SqliteFieldType.Int, 8), null!]));
        // The valid hen 7 shared a batch with the missing row, so it must not be stored either.
        Assert.Equal(3, _database.Query("select id from hen")!.rows.Count);
    }

    /// <summary>Each case contains a condition, its SQL text and the IDs of the hens that it selects.</summary>
    public static TheoryData<Func<IConditionalExprScope<ISelect>, IConditionalExprScope<ISelect>>, string, long[]> Conditions => new()
    {
        // "Not greater than or equal to" is written as "less than".
        { static where => where.Expr("id").Not().EqualsOr().GreaterThan(2), "id < 2", [1] },
        { static where => where.Expr("id").EqualsOr().LowerThan(2L).Expr("h", "name").Like("B%"), "id <= 2 AND h.name LIKE 'B%'", [1] },
        { static where => where.Expr("name").Equals("Ann's AND\nAND hen"), "name = 'Ann''s AND\nAND hen'", [2] },
        { static where => where.Expr("weight").Equals(0.1f), "weight = 0.10000000149011612", [3] },
        {
            static where => where.Expr("id").Equals(1).Or().Expr("id").Equals(2).Expr("id").Equals(3).End(),
            "id = 1 OR id = 2 OR id = 3",
            [1, 2, 3]
        },
        {
            static where => where.Batch().Expr("id").Equals(1).Or(["id = 3"]).End().Expr("name").EqualsToNull(),
            "(id = 1 OR id = 3) AND name IS NULL",
            [3]
        },
        { static where => where.Expr("id").Not().In([1, 2]), "id NOT IN (1, 2)", [3] },
        { static where => where.Expr("id").Not().Between(1, 2), "id NOT BETWEEN 1 AND 2", [3] },
        {
            static where => where.Expr("id").Not().In().Select("hen").Fields(["id"]).Where().Expr("id").LowerThan(3).End().End(),
            "id NOT IN (SELECT id\nFROM hen\nWHERE \n\tid < 3 \n\n)",
            [3]
        },
        { static where => where.Exists().Select("hen").End(), "EXISTS (SELECT * \nFROM hen\n\n)", [1, 2, 3] },
    };

    /// <summary>
    /// Each condition is checked twice, by its SQL text and by the hens it finds. Or() without
    /// arguments opens a scope that needs its own End() and joins each further condition with OR,
    /// as in "id = 1 OR id = 2 OR id = 3". Or with a list adds its conditions at once and needs no
    /// End(). Batch() puts its conditions in parentheses.
    /// </summary>
    [Theory]
    [MemberData(nameof(Conditions))]
    public void AConditionSelectsTheRightRows(
        Func<IConditionalExprScope<ISelect>, IConditionalExprScope<ISelect>> addCondition, string expectedSql, long[] expectedIds)
    {
        // The condition is added inside the open Where scope, and End() closes that scope and
        // returns the whole query.
        var query = addCondition(new SqliteQueryBuilder().Select("hen", "h").Fields(["id"]).Where()).End();
        // Conditions leave different white space at the end, so it is trimmed. White space inside
        // the text still has to match.
        Assert.Equal($"SELECT id\nFROM hen h\nWHERE \n\t{expectedSql}", query.GetCommandText().TrimEnd());
        // Running the query shows, for example, that the long literal 0.10000000149011612 is
        // needed: the stored weight of hen 3 is the widened float, which 0.1 would not equal.
        Assert.Equal(expectedIds, SelectIds(query));
    }

    [Fact]
    public void ClausesAreWrittenInTheRightOrder()
    {
        // Both Where calls go into one WHERE clause, joined with AND. Each hen is joined with
        // itself, so the totals are 1, 2 and 3. Hen 3 has no name, but COUNT(h.name) is then 0 and
        // not NULL, so HAVING keeps its group.
        var query = new SqliteQueryBuilder().Select("hen", "h")
            .Fields().Field("h", "name", asAlias: null).Count("e", "id", "n").Sum().IfNull("e", "id").SetExpr(0, "total").End()
            .Case<object>("h", "id", "rank").When(1, "first").Else("O'Brien").End()
            .LeftJoin("hen", "e").Expr("h", "id").Equals("e", "id").End()
            .Where(["h.id > 0"]).Where().Expr("h", "id").LowerThan(9).End()
            .GroupBy("h", "name")
            .Having().Count("e", "id").GreaterThan(0).Count("h", "name").Not().EqualsToNull().End()
            .OrderBy().Desc("total").Asc("h", "name").End()
            .Limit(1, 1);

        // The whole text is compared, including line breaks and trailing spaces, so any change to
        // the builder's layout shows up here.
        Assert.Equal(
            "SELECT h.name, COUNT(e.id) AS n, SUM(IFNULL(e.id, 0)) AS total, CASE h.id WHEN 1 THEN 'first' ELSE 'O''Brien' END AS rank"
            + "\nFROM hen h\nLEFT JOIN hen e ON (h.id = e.id)  \nWHERE \n\th.id > 0\n\tAND h.id < 9 \nGROUP BY \n\th.name\n "
            + "\nHAVING \n\tCOUNT(e.id) > 0 AND COUNT(h.name) IS NOT NULL \nORDER BY \n\ttotal DESC, h.name ASC \nLIMIT 1, 1\n\n",
            query.GetCommandText());

        // The limit skips hen 3, which has the highest total, and returns only hen 2.
        Assert.Equal("Ann's AND\nAND hen", Assert.Single(_database.Query(query)!.rows).fields.GetAt(0).Value);
    }

    [Fact]
    public void AQueryCanBeCombinedOnlyOnce()
    {
        var query = new SqliteQueryBuilder().Select("hen").Fields(["id"]);
        // The result of End() is not needed, because the combination is recorded in the first
        // query. Running that query gives the hens found by both parts, 2 and 3.
        query.Intercept().Select("hen").Fields(["id"]).Where(["id > 1"]).End();
        Assert.Equal([2, 3], SelectIds(query));
        // The second combination is refused by the call itself, before any SQL is written.
        var exception = Assert.Throws<InvalidOperationException>(query.Union);
        Assert.Equal("Cannot use combined Query second time.", exception.Message);
    }

    [Fact]
    public void AFunctionHasOnlyOneField()
    {
        var countFunction = new SqliteQueryBuilder().Fields().Count();
        // The first call fills the function's only place, so the next call must throw instead of
        // replacing the field.
        countFunction.SetField("id");
        var exception = Assert.Throws<InvalidOperationException>(() => countFunction.SetField("id"));
        Assert.Equal("This method is already used.", exception.Message);
    }

    /// <summary>Each case contains a function and its result for the first hen.</summary>
    public static TheoryData<Func<ISelectFields<ISelect>, ISelectFields<ISelect>>, object?> Functions => new()
    {
        { static fields => fields.Count("id"), 1L },
        { static fields => fields.Count().SetField("name"), 1L },
        { static fields => fields.Sum("hen", "id", "n"), 1L },
        { static fields => fields.Avg("id"), 1.0 },
        { static fields => fields.Avg().SetField("weight"), 1.5 },
        { static fields => fields.Max("id"), 1L },
        { static fields => fields.Max().NullIf("id").SetExpr(1).End(), null },
        { static fields => fields.Min("id"), 1L },
        { static fields => fields.Min().IfNull("hen", "name").SetExpr("none").End(), "Berta" },
        { static fields => fields.Distinct("name"), "Berta" },
        { static fields => fields.Distinct().SetField("id"), 1L },
        { static fields => fields.GroupConcat("name", ";"), "Berta" },
        { static fields => fields.GroupConcat("'").SetField("id"), "1" },
        { static fields => fields.Substr(2, 3).SetField("name"), "ert" },
        { static fields => fields.Trim("Ba").SetField("name"), "ert" },
        { static fields => fields.Trim().SetExpr(" x "), "x" },
        { static fields => fields.Ltrim().SetExpr(" x "), "x " },
        { static fields => fields.Rtrim().SetExpr(" x "), " x" },
        { static fields => fields.Length().SetField("name"), 5L },
        { static fields => fields.Replace("t", "'").SetField("name"), "Ber'a" },
        { static fields => fields.Upper().SetField("name"), "BERTA" },
        { static fields => fields.Lower().SetField("name"), "berta" },
        { static fields => fields.Instr("t").SetField("name"), 4L },
        { static fields => fields.Coalesce(null, 'x').SetExpr<object?>(null), "x" },
        { static fields => fields.IfNull(2).SetField("id"), 1L },
        { static fields => fields.NullIf(1).SetField("id"), null },
        { static fields => fields.Date("+1 day").SetExpr(Noon), "2024-02-01" },
        { static fields => fields.Time().SetExpr(Noon), "12:00:00" },
        { static fields => fields.DateTime("+1 hour").SetExpr(Noon), "2024-01-31 13:00:00" },
        { static fields => fields.Strftime("%Y at %H", "+1 year").SetExpr(Noon), "2025 at 12" },
        { static fields => fields.Abs().SetExpr(-3_000_000_000L), 3_000_000_000L },
        { static fields => fields.Round(1).SetExpr(1.26), 1.3 },
        { static fields => fields.Expr().SetExpr(true), 1L },
        { static fields => fields.Batch("hen", ["name", "id"]), "Berta" },
        { static fields => fields.Case<int>("id").When(2, 3).End(), null },
        { static fields => fields.Field("hen", "id", "n"), 1L },

        // Only the first column is compared, because the results of the other functions vary.
        { static fields => fields.Field("id").JulianDay().Random(), 1L },
    };

    [Theory]
    [MemberData(nameof(Functions))]
    public void AFunctionReturnsItsResult(Func<ISelectFields<ISelect>, ISelectFields<ISelect>> addFunction, object? expectedResult)
    {
        // The condition leaves only Berta with ID 1, so aggregates work on a single row: the sum
        // of the IDs is 1, and MAX(NULLIF(id, 1)) is null. Where is called before Fields here, and
        // the builder still writes the clauses in SQL order.
        var query = addFunction(new SqliteQueryBuilder().Select("hen").Where(["id = 1"]).Fields()).End();
        var row = Assert.Single(_database.Query(query)!.rows);
        // Some cases return several columns, and only the first is compared. Trim("Ba") removes
        // the characters B and a from both ends, not the text "Ba", so "Berta" becomes "ert".
        // Substr(2, 3) gives the same text, because SQLite counts characters from 1.
        Assert.Equal(expectedResult, row.fields.GetAt(0).Value);
    }

    /// <summary>
    /// Each case contains a type of join, once with a condition in SQL and once for the query builder, and the number of rows.
    /// </summary>
    public static TheoryData<Func<ISelect, ISelect>, Func<ISelect, IJoinOrSubQueryExprScope<ISelect>>, int> Joins => new()
    {
        { static query => query.InnerJoin("hen", "b", NextHenCondition), static query => query.InnerJoin("hen", "b"), 2 },
        { static query => query.CrossJoin("hen", "b", NextHenCondition), static query => query.CrossJoin("hen", "b"), 2 },
        { static query => query.LeftJoin("hen", "b", NextHenCondition), static query => query.LeftJoin("hen", "b"), 3 },
        { static query => query.RightJoin("hen", "b", NextHenCondition), static query => query.RightJoin("hen", "b"), 3 },
        { static query => query.FullOuterJoin("hen", "b", NextHenCondition), static query => query.FullOuterJoin("hen", "b"), 4 },
    };

    /// <summary>Joins each hen with the next one. Outer joins also return the hens without a next or previous one.</summary>
    [Theory]
    [MemberData(nameof(Joins))]
    public void AJoinReturnsItsRows(
        Func<ISelect, ISelect> joinWithCondition, Func<ISelect, IJoinOrSubQueryExprScope<ISelect>> join, int expectedRowCount)
    {
        // The condition matches two pairs, 1 with 2 and 2 with 3. A left join adds hen 3, which
        // has no next hen, and a right join adds hen 1, which has no previous one, so each returns
        // 3 rows. The full join adds both and returns 4.
        Assert.Equal(expectedRowCount, CountRows(joinWithCondition(new SqliteQueryBuilder().Select("hen", "a"))));
        // The scope of the builder's join takes the same condition through And, so both forms must
        // return the same number of rows.
        Assert.Equal(expectedRowCount, CountRows(join(new SqliteQueryBuilder().Select("hen", "a")).And([NextHenCondition]).End()));
    }

    /// <summary>Without a condition for both tables, each of the three hens is joined with each other and itself.</summary>
    [Fact]
    public void ACrossJoinReturnsAllCombinations() =>
        Assert.Equal(9, CountRows(new SqliteQueryBuilder().Select("hen", "a").CrossJoin("hen").And(["a.id > 0"]).End()));

    /// <summary>
    /// Each case contains an operator that combines two queries, and the IDs in the result. The queries select hens 1 to 3 and hens 2 to 3.
    /// </summary>
    public static TheoryData<Func<ISelect, ICombineSelect<ISelect>>, long[]> Combinations => new()
    {
        { static query => query.Union(), [1, 2, 3] },
        { static query => query.UnionAll(), [1, 2, 3, 2, 3] },
        { static query => query.Except(), [1] },
        { static query => query.Intercept(), [2, 3] },
    };

    [Theory]
    [MemberData(nameof(Combinations))]
    public void TwoQueriesCanBeCombined(Func<ISelect, ICombineSelect<ISelect>> combine, long[] expectedIds)
    {
        var allHens = new SqliteQueryBuilder().Select("hen").Fields(["id"]);
        // The first End() closes the condition and the second one closes the added query, which
        // leads back to the combined query. UnionAll keeps hens 2 and 3 twice, while Union returns
        // each hen once.
        var query = combine(allHens).Select("hen").Fields(["id"]).Where().Expr("id").GreaterThan(1).End().End();
        Assert.Equal(expectedIds, SelectIds(query));
    }

    [Fact]
    public void ConditionsCanContainOtherQueries()
    {
        // No name begins with Z, so the first WHERE condition depends on the inner query. Grouping
        // by ID leaves one hen in each group, so its sum, average, minimum and maximum all equal
        // its ID. The second Having is joined to the first, and its upper limit of 2 removes hen
        // 3.
        var query = new SqliteQueryBuilder().Select("hen", "h").Fields(["id"])
            .Where().Expr("name").Glob("Z*")
            .Or().Expr("id").In().Select("hen").Fields(["id"]).Where(["id > 1"]).End().Expr("h", "id").Equals(9).End().End()
            .Where().And(["id < 9", "id > 0"]).End()
            .GroupBy().SetField("h", "id").End()
            .Having().Sum("id").Not().In([7]).And().Expr("id").Not().Equals(9).End().End()
            .Having().Batch().Avg("id").EqualsOr().GreaterThan(1).Min("h", "id").LowerThan(9L).End().Max("id").Between(1L, 2L).End()
            .OrderBy().Random().End().OrderBy("id", OrderType.DESC);

        // The first condition selects the hens 2 and 3, and the last one excludes IDs above 2.
        Assert.Equal([2], SelectIds(query));
    }

    [Fact]
    public void ACustomScopeReceivesEachCondition()
    {
        // The scope passes the text of each finished condition to the recorder, and End() returns
        // the recorder itself. After two conditions it holds the second one, "h.id = 2".
        var scope = new ExprScope<ConditionRecorder>(new ConditionRecorder());
        var recorder = scope.Expr("id").Equals(1).Expr("h", "id").Equals(2).End();
        Assert.Equal("h.id = 2", recorder.LastCondition);
    }

    [Fact]
    public void AFieldWithoutAValueCanBeCopied()
    {
        // The copy must keep null for numbers and texts alike, and must not turn it into 0 or an
        // empty text.
        Assert.Null(new SqliteField(new SqliteField("id", SqliteFieldType.Int)).value);
        Assert.Null(new SqliteField(new SqliteField("name", SqliteFieldType.String)).value);
        Assert.Equal(2.5f, new SqliteField(new SqliteField("weight", SqliteFieldType.Float, 2.5f)).value);
    }

    /// <summary>Each case contains a value and its literal in SQL.</summary>
    public static TheoryData<object?, string> Literals => new()
    {
        { "O'Brien", "'O''Brien'" },
        { true, "1" },
        { -5, "-5" },
        { 1_700_000_001L, "1700000001" },
        { double.NaN, "NULL" },
        { null, "NULL" },
        { '\'', "''''" },
        { new Uri("x') or 1--", UriKind.Relative), "'x'') or 1--'" },
        { "a\0b", "CAST(X'610062' AS TEXT)" },
        { new DateTime(2024, 1, 31, 23, 59, 0), "'2024-01-31 23:59:00'" },
    };

    /// <summary>An unescaped value could end its literal and become part of the SQL statement.</summary>
    [Theory]
    [MemberData(nameof(Literals))]
    public void ValuesAreEscaped(object? value, string expectedLiteral) => Assert.Equal(expectedLiteral, Helper.ApplyLiteral(value));

    /// <summary>
    /// The cast makes the argument a string at compile time. The same null passed as an object, as
    /// in ValuesAreEscaped, is written as NULL, so the declared type of the argument decides.
    /// </summary>
    [Fact]
    public void ANullStringIsWrittenAsAnEmptyOne() => Assert.Equal("''", Helper.ApplyLiteral((string?)null));

    /// <summary>Stores the last condition that was added to a scope.</summary>
    private sealed class ConditionRecorder : IExprDelegate
    {
        public string? LastCondition { get; private set; }

        /// <summary>
        /// Each call overwrites the previous text, and the sender is ignored.
        /// </summary>
        void IExprDelegate.ApplyExpr(Type sender, string token) => LastCondition = token;
    }

    /// <summary>
    /// The fields have the same order as the table's columns, which is also the order of the values
    /// that the tests compare. A null name is allowed, because the table declares that column as
    /// nullable.
    /// </summary>
    private static List<SqliteField> CreateHen(int id, string? name, float weight) =>
        [new("id", SqliteFieldType.Int, id), new("name", SqliteFieldType.String, name), new("weight", SqliteFieldType.Float, weight)];

    /// <summary>
    /// Each call opens the same file and keeps its rows, so a second call after closing the first
    /// database reads what was stored. The caller must dispose the result.
    /// </summary>
    private SqliteDatabase OpenDatabase()
    {
        // The ID identifies a row, so writing a hen with an existing ID replaces that hen.
        var table = new SqliteTable("hen", "id", SqliteFieldType.Int);
        table.AddField("name", SqliteFieldType.String, isNullable: true);
        table.AddField("weight", SqliteFieldType.Float);
        return new SqliteDatabase(new SqliteSchema(SqliteDatabaseInfo.FromPath(Path.Combine(_folder, "barn.db")), table));
    }

    /// <summary>
    /// A null ID is passed on as a field without a value, which the database refuses with -1.
    /// </summary>
    private int DeleteHen(int? id) => _database.DeleteRowInTable("hen", new SqliteField("id", SqliteFieldType.Int, id));

    /// <summary>
    /// A failed query returns null, so the test then stops with an exception instead of counting 0
    /// rows.
    /// </summary>
    private int CountRows(ISqliteCommandBuilder query) => _database.Query(query)!.rows.Count;

    /// <summary>
    /// The first column must be an integer that is not null, because the cast accepts only a boxed
    /// long. The query runs at once, but the rows are converted when the result is enumerated.
    /// </summary>
    private IEnumerable<long> SelectIds(ISqliteCommandBuilder query) =>
        _database.Query(query)!.rows.Select(static row => (long)row.fields.GetAt(0).Value!);
}
