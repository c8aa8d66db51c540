/*
 * Collects the fields of an ORDER BY or GROUP BY clause in two small builders of the same design.
 * Each call appends one entry, and End joins the entries with commas and passes them to the parent
 * as a single text. Until then the parent knows nothing of them.
 */
namespace Vrelworks.Framework.Services.SQLite;

/// <summary>The fields of an ORDER BY clause.</summary>
public interface ISelectOrderBy<T>
{
    ISelectOrderBy<T> Asc(string fieldName);

    ISelectOrderBy<T> Asc(string? fieldAlias, string fieldName);

    ISelectOrderBy<T> Desc(string fieldName);

    ISelectOrderBy<T> Desc(string? fieldAlias, string fieldName);

    ISelectOrderBy<T> Random();

    T End();
}

/// <summary>The fields of a GROUP BY clause.</summary>
public interface ISelectGroupBy<T>
{
    ISelectGroupBy<T> SetField(string fieldName);

    ISelectGroupBy<T> SetField(string? fieldAlias, string fieldName);

    T End();
}

/// <inheritdoc cref="ISelectOrderBy{T}"/>
public sealed class SelectOrderBy<T>(T parent) : ISelectOrderBy<T>
    where T : ISelectOrderByDelegate
{
    /// <summary>
    /// The order matters, because the first entry is the main sort key and later ones only decide
    /// between equal rows.
    /// </summary>
    private readonly List<string> _tokens = [];

    public ISelectOrderBy<T> Asc(string fieldName) => Add(fieldName + " ASC");

    /// <summary>
    /// Adds the table alias first, so ("u", "name") becomes "u.name ASC".
    /// </summary>
    public ISelectOrderBy<T> Asc(string? fieldAlias, string fieldName) => Asc(Helper.ApplyFieldAlias(fieldName, fieldAlias));

    public ISelectOrderBy<T> Desc(string fieldName) => Add(fieldName + " DESC");

    public ISelectOrderBy<T> Desc(string? fieldAlias, string fieldName) => Desc(Helper.ApplyFieldAlias(fieldName, fieldAlias));

    /// <summary>
    /// Sorts by a new random number for each row, which shuffles the result.
    /// </summary>
    public ISelectOrderBy<T> Random() => Add("RANDOM()");

    public T End()
    {
        // Without entries this passes an empty text, which alone produces no ORDER BY clause.
        parent.ApplySelectOrderBy(GetType(), string.Join(", ", _tokens));
        return parent;
    }

    private SelectOrderBy<T> Add(string token)
    {
        _tokens.Add(token);
        return this;
    }
}

/// <inheritdoc cref="ISelectGroupBy{T}"/>
public sealed class SelectGroupBy<T>(T parent) : ISelectGroupBy<T>
    where T : ISelectGroupByDelegate
{
    private readonly List<string> _tokens = [];

    public ISelectGroupBy<T> SetField(string fieldName) => SetField(null, fieldName);

    /// <summary>
    /// Appends a field despite its name, so repeated calls group by several fields.
    /// </summary>
    public ISelectGroupBy<T> SetField(string? fieldAlias, string fieldName)
    {
        _tokens.Add(Helper.ApplyFieldAlias(fieldName, fieldAlias));
        return this;
    }

    public T End()
    {
        parent.ApplySelectGroupBy(GetType(), string.Join(", ", _tokens));
        return parent;
    }
}
