namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A CASE expression, which selects a column's value depending on the value of a field.</summary>
/// <typeparam name="T">The type of the builder that created this one.</typeparam>
/// <typeparam name="K">The type of all values. Use object for values of different types.</typeparam>
public interface ISelectCaseWhenThen<T, K>
{
    ISelectCaseWhenThen<T, K> When(K value, K thenValue);

    /// <summary>Sets the ELSE value and ends the CASE expression.</summary>
    T Else(K value);

    T End();
}

/// <inheritdoc cref="ISelectCaseWhenThen{T, K}"/>
public sealed class SelectCaseWhenThen<T, K>(T parent, string fieldName, string? fieldAlias, string? asAlias) : ISelectCaseWhenThen<T, K>
    where T : ISelectCaseWhenThenDelegate
{
    private string _expression = "CASE " + Helper.ApplyFieldAlias(fieldName, fieldAlias);

    public ISelectCaseWhenThen<T, K> When(K value, K thenValue)
    {
        _expression += $" WHEN {Helper.ApplyLiteral(value)} THEN {Helper.ApplyLiteral(thenValue)}";
        return this;
    }

    public T Else(K value)
    {
        _expression += " ELSE " + Helper.ApplyLiteral(value);
        return End();
    }

    public T End()
    {
        parent.ApplyCaseWhenThen(GetType(), _expression + " END", asAlias);
        return parent;
    }
}
