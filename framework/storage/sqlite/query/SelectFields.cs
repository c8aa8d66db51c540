/*
 * Collects the columns of a SELECT clause as finished SQL texts and passes them to the parent in
 * one step. Simple columns and functions of a field go through Add directly. For other functions
 * and CASE, a nested builder receives this object as its parent and later calls back into Add
 * through the explicit interface methods. Columns therefore appear in the order in which they are
 * completed, and none of them reaches the statement before End is called.
 */
namespace Vrelworks.Framework.Services.SQLite;

/// <inheritdoc cref="ISelectFields{T}"/>
public sealed class SelectFields<T>(T parent) : ISelectFields<T>, IParental
    where T : ISelectFieldsDelegate
{
    /// <summary>
    /// Complete columns, including any AS alias, in the order of the result.
    /// </summary>
    private readonly List<string> _tokens = [];

    /// <summary>
    /// The object that End passes the columns to, readable through IParental without knowing T.
    /// </summary>
    public object? Parent => parent;

    /// <summary>
    /// The field name is written unchanged, so Count("*") gives COUNT(*), which counts rows, while
    /// COUNT of a field skips NULL values.
    /// </summary>
    public ISelectFields<T> Count(string fieldName, string? asAlias = null) => AddFunction("COUNT", null, fieldName, asAlias);

    public ISelectFields<T> Count(string? fieldAlias, string fieldName, string? asAlias) =>
        AddFunction("COUNT", fieldAlias, fieldName, asAlias);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Count() => OpenFunction("COUNT");

    public ISelectFields<T> Sum(string fieldName, string? asAlias = null) => AddFunction("SUM", null, fieldName, asAlias);

    public ISelectFields<T> Sum(string? fieldAlias, string fieldName, string? asAlias) =>
        AddFunction("SUM", fieldAlias, fieldName, asAlias);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Sum() => OpenFunction("SUM");

    /// <summary>
    /// Gives "DISTINCT(name)", which SQL reads as the keyword DISTINCT followed by a field in
    /// parentheses. The text is valid only as the first column of the statement.
    /// </summary>
    public ISelectFields<T> Distinct(string fieldName, string? asAlias = null) => AddFunction("DISTINCT", null, fieldName, asAlias);

    public ISelectFields<T> Distinct(string? fieldAlias, string fieldName, string? asAlias) =>
        AddFunction("DISTINCT", fieldAlias, fieldName, asAlias);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Distinct() => OpenFunction("DISTINCT");

    public ISelectFields<T> Avg(string fieldName, string? asAlias = null) => AddFunction("AVG", null, fieldName, asAlias);

    public ISelectFields<T> Avg(string? fieldAlias, string fieldName, string? asAlias) =>
        AddFunction("AVG", fieldAlias, fieldName, asAlias);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Avg() => OpenFunction("AVG");

    public ISelectFields<T> Max(string fieldName, string? asAlias = null) => AddFunction("MAX", null, fieldName, asAlias);

    public ISelectFields<T> Max(string? fieldAlias, string fieldName, string? asAlias) =>
        AddFunction("MAX", fieldAlias, fieldName, asAlias);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Max() => OpenFunction("MAX");

    public ISelectFields<T> Min(string fieldName, string? asAlias = null) => AddFunction("MIN", null, fieldName, asAlias);

    public ISelectFields<T> Min(string? fieldAlias, string fieldName, string? asAlias) =>
        AddFunction("MIN", fieldAlias, fieldName, asAlias);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Min() => OpenFunction("MIN");

    public ISelectFields<T> GroupConcat(string fieldName, string? separator, string? asAlias = null) =>
        GroupConcat(null, fieldName, separator, asAlias);

    public ISelectFields<T> GroupConcat(string? fieldAlias, string fieldName, string? separator, string? asAlias)
    {
        // A null or empty separator is left out, and SQLite then separates the values with a
        // comma. Otherwise it is written as an escaped literal: "; " gives GROUP_CONCAT(name, ';
        // ').
        var end = string.IsNullOrEmpty(separator) ? "" : ", " + Helper.ApplyLiteral(separator);
        return Add($"GROUP_CONCAT({Helper.ApplyFieldAlias(fieldName, fieldAlias)}{end})", asAlias);
    }

    public ISqliteAggregateFunctionParams<ISelectFields<T>> GroupConcat(string separator) => OpenFunction("GROUP_CONCAT", separator);

    /// <summary>
    /// SQLite counts characters from 1, and a negative start counts from the end of the text.
    /// </summary>
    public ISqliteAggregateFunctionParams<ISelectFields<T>> Substr(int start, int length) => OpenFunction("SUBSTR", start, length);

    /// <summary>
    /// Without chars the argument is omitted, and SQLite removes spaces.
    /// </summary>
    public ISqliteAggregateFunctionParams<ISelectFields<T>> Trim(string? chars = null) =>
        OpenFunction("TRIM", CreateOptionalArgument(chars));

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Ltrim(string? chars = null) =>
        OpenFunction("LTRIM", CreateOptionalArgument(chars));

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Rtrim(string? chars = null) =>
        OpenFunction("RTRIM", CreateOptionalArgument(chars));

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Length() => OpenFunction("LENGTH");

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Replace(string pattern, string replacement) =>
        OpenFunction("REPLACE", pattern, replacement);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Upper() => OpenFunction("UPPER");

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Lower() => OpenFunction("LOWER");

    /// <summary>
    /// INSTR returns the position counted from 1, or 0 if the text does not occur.
    /// </summary>
    public ISqliteAggregateFunctionParams<ISelectFields<T>> Instr(string substr) => OpenFunction("INSTR", substr);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Coalesce(params object?[] expressions) => OpenFunction("COALESCE", expressions);

    /// <summary>
    /// The brackets turn the value into a list of exactly one argument, even if it is null.
    /// </summary>
    public ISqliteAggregateFunctionParams<ISelectFields<T>> IfNull(object? rightExpression) => OpenFunction("IFNULL", [rightExpression]);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> NullIf(object? rightExpression) => OpenFunction("NULLIF", [rightExpression]);

    /// <summary>
    /// The modifiers are copied into a new array, so later changes to the caller's array have no
    /// effect. SQLite applies modifiers from left to right, so their order matters.
    /// </summary>
    public ISqliteAggregateFunctionParams<ISelectFields<T>> Date(params string[] modifiers) =>
        OpenFunction("DATE", Helper.ToObjectArray(modifiers));

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Time(params string[] modifiers) =>
        OpenFunction("TIME", Helper.ToObjectArray(modifiers));

    public ISqliteAggregateFunctionParams<ISelectFields<T>> DateTime(params string[] modifiers) =>
        OpenFunction("DATETIME", Helper.ToObjectArray(modifiers));

    // STRFTIME is the only function whose main argument is the second one.
    public ISqliteAggregateFunctionParams<ISelectFields<T>> Strftime(string format, params string[] modifiers) =>
        new SqliteAggregateFunctionParams<ISelectFields<T>>(this, "STRFTIME", Helper.ToObjectArray(modifiers), format);

    /// <summary>
    /// Has no argument, so SQLite uses the current time. Function names are not case-sensitive in
    /// SQLite, which is why the mixed spelling works here.
    /// </summary>
    public ISelectFields<T> JulianDay(string? asAlias = null) => Add("JulianDay()", asAlias);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Abs() => OpenFunction("Abs");

    /// <summary>
    /// Adds a random integer as a column. It does not shuffle the rows, which is the task of
    /// SelectOrderBy.Random.
    /// </summary>
    public ISelectFields<T> Random(string? asAlias = null) => Add("Random()", asAlias);

    public ISqliteAggregateFunctionParams<ISelectFields<T>> Round(int precision) => OpenFunction("Round", precision);

    public ISelectFields<T> Batch(string? fieldAlias, IEnumerable<string> fieldNames)
    {
        // Each name gets the same table alias: "u" with "id" and "name" gives "u.id" and "u.name".
        // An empty list adds nothing.
        _tokens.AddRange(fieldNames.Select(name => Helper.ApplyFieldAlias(name, fieldAlias)));
        return this;
    }

    /// <summary>
    /// The constructor expects the field before its table alias, the reverse of this method's
    /// order. Both are strings, so the compiler would not notice a mix-up. Case&lt;int&gt;("state",
    /// "s").When(1, 2).Else(0) adds "CASE state WHEN 1 THEN 2 ELSE 0 END AS s".
    /// </summary>
    public ISelectCaseWhenThen<ISelectFields<T>, K> Case<K>(string? fieldAlias, string fieldName, string? asAlias) =>
        new SelectCaseWhenThen<ISelectFields<T>, K>(this, fieldName, fieldAlias, asAlias);

    public ISelectCaseWhenThen<ISelectFields<T>, K> Case<K>(string fieldName, string? asAlias = null) => Case<K>(null, fieldName, asAlias);

    public ISelectFields<T> Field(string fieldName, string? asAlias = null) => Add(fieldName, asAlias);

    public ISelectFields<T> Field(string? fieldAlias, string fieldName, string? asAlias) =>
        Add(Helper.ApplyFieldAlias(fieldName, fieldAlias), asAlias);

    /// <summary>
    /// A null name means that no function is chosen yet.
    /// </summary>
    public ISqliteAggregateFunctionParams<ISelectFields<T>> Expr() => OpenFunction(null);

    public T End()
    {
        // Passes a copy of the list, and an empty list leaves the statement's fields as they were.
        // The list is not cleared, so a second call would pass the same columns again.
        parent.ApplySelectFields(GetType(), [.. _tokens]);
        return parent;
    }

    void ISelectCaseWhenThenDelegate.ApplyCaseWhenThen(Type sender, string token, string? asAlias) => Add(token, asAlias);

    void ISqliteFunctionParamsDelegate.ApplySqliteFunction(Type sender, string token, string? asAlias) => Add(token, asAlias);

    /// <summary>
    /// Only null means that there is no argument. An empty string is passed on, unlike an empty
    /// separator in GroupConcat.
    /// </summary>
    private static object?[] CreateOptionalArgument(string? chars) => chars == null ? [] : [chars];

    /// <summary>
    /// For example, SUM with "o", "price" and "total" gives "SUM(o.price) AS total". A null or
    /// empty alias is left out together with its dot or AS.
    /// </summary>
    private SelectFields<T> AddFunction(string function, string? fieldAlias, string fieldName, string? asAlias) =>
        Add($"{function}({Helper.ApplyFieldAlias(fieldName, fieldAlias)})", asAlias);

    /// <summary>
    /// Adds no column itself. The nested builder does so through ApplySqliteFunction, so a function
    /// that is never ended is missing from the statement.
    /// </summary>
    private SqliteAggregateFunctionParams<ISelectFields<T>> OpenFunction(string? name, params object?[] arguments) =>
        new(this, name, arguments);

    private SelectFields<T> Add(string token, string? asAlias)
    {
        _tokens.Add(Helper.ApplyAsAlias(token, asAlias));
        return this;
    }
}
