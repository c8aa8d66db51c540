/*
 * Defines the chain of calls that lists the columns of a SELECT statement. Methods that return
 * this interface add finished columns, so the next column can follow at once. Methods that return
 * ISqliteAggregateFunctionParams or ISelectCaseWhenThen open a nested builder, which hands its
 * text back through one of the two inherited delegate interfaces when it ends. End closes the list
 * and returns T, the builder that the columns belong to.
 */
namespace Vrelworks.Framework.Services.SQLite;

/// <summary>
/// Builds the columns of a SELECT clause. Methods without a field, such as Count(), return a nested builder for the function's argument.
/// </summary>
public interface ISelectFields<T> : ISelectCaseWhenThenDelegate, ISqliteFunctionParamsDelegate
{
    ISelectFields<T> Count(string fieldName, string? asAlias = null);

    /// <summary>
    /// With three arguments the first is the table alias, but with two the first is the field.
    /// Count("u", "id") therefore means COUNT(u) AS id, and Count("u", "id", null) means
    /// COUNT(u.id). Sum, Field and Case follow the same order.
    /// </summary>
    ISelectFields<T> Count(string? fieldAlias, string fieldName, string? asAlias);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Count();

    ISelectFields<T> Sum(string fieldName, string? asAlias = null);

    ISelectFields<T> Sum(string? fieldAlias, string fieldName, string? asAlias);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Sum();

    /// <summary>
    /// DISTINCT is an SQL keyword and not a function. It must directly follow SELECT, so this
    /// column has to be the first, and it removes duplicates of whole rows, not of this field
    /// alone.
    /// </summary>
    ISelectFields<T> Distinct(string fieldName, string? asAlias = null);

    ISelectFields<T> Distinct(string? fieldAlias, string fieldName, string? asAlias);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Distinct();

    ISelectFields<T> Avg(string fieldName, string? asAlias = null);

    ISelectFields<T> Avg(string? fieldAlias, string fieldName, string? asAlias);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Avg();

    ISelectFields<T> Max(string fieldName, string? asAlias = null);

    ISelectFields<T> Max(string? fieldAlias, string fieldName, string? asAlias);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Max();

    ISelectFields<T> Min(string fieldName, string? asAlias = null);

    ISelectFields<T> Min(string? fieldAlias, string fieldName, string? asAlias);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Min();

    ISelectFields<T> GroupConcat(string fieldName, string? separator, string? asAlias = null);

    ISelectFields<T> GroupConcat(string? fieldAlias, string fieldName, string? separator, string? asAlias);

    /// <summary>
    /// A single string is the separator here, not a field. The field comes from the nested builder.
    /// </summary>
    ISqliteAggregateFunctionParams<ISelectFields<T>> GroupConcat(string separator);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Substr(int start, int length);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Trim(string? chars = null);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Ltrim(string? chars = null);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Rtrim(string? chars = null);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Length();

    ISqliteAggregateFunctionParams<ISelectFields<T>> Replace(string pattern, string replacement);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Upper();

    ISqliteAggregateFunctionParams<ISelectFields<T>> Lower();

    ISqliteAggregateFunctionParams<ISelectFields<T>> Instr(string substr);

    /// <summary>
    /// SQLite's COALESCE needs at least two arguments, so at least one expression must follow the
    /// main argument.
    /// </summary>
    ISqliteAggregateFunctionParams<ISelectFields<T>> Coalesce(params object?[] expressions);

    ISqliteAggregateFunctionParams<ISelectFields<T>> IfNull(object? rightExpression);

    ISqliteAggregateFunctionParams<ISelectFields<T>> NullIf(object? rightExpression);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Date(params string[] modifiers);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Time(params string[] modifiers);

    ISqliteAggregateFunctionParams<ISelectFields<T>> DateTime(params string[] modifiers);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Strftime(string format, params string[] modifiers);

    ISelectFields<T> JulianDay(string? asAlias = null);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Abs();

    ISelectFields<T> Random(string? asAlias = null);

    ISqliteAggregateFunctionParams<ISelectFields<T>> Round(int precision);

    /// <summary>Adds several fields of one table.</summary>
    ISelectFields<T> Batch(string? fieldAlias, IEnumerable<string> fieldNames);

    /// <summary>
    /// K appears in no parameter, so the compiler cannot infer it and the caller must write it, as
    /// in Case&lt;int&gt;("state").
    /// </summary>
    ISelectCaseWhenThen<ISelectFields<T>, K> Case<K>(string? fieldAlias, string fieldName, string? asAlias);

    ISelectCaseWhenThen<ISelectFields<T>, K> Case<K>(string fieldName, string? asAlias = null);

    ISelectFields<T> Field(string fieldName, string? asAlias = null);

    ISelectFields<T> Field(string? fieldAlias, string fieldName, string? asAlias);

    /// <summary>
    /// Adds a column to the result. The returned builder specifies whether the column contains a field, a constant, or the result of IFNULL
    /// or NULLIF.
    /// </summary>
    ISqliteAggregateFunctionParams<ISelectFields<T>> Expr();

    /// <summary>
    /// Columns reach the statement only through this call.
    /// </summary>
    T End();
}
