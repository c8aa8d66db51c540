namespace Vrelworks.Framework.Services.SQLite;

/// <summary>A column whose value depends on that of a field. The values are of one type, or objects.</summary>
public interface ISelectCaseWhenThen<T, K>
{
    ISelectCaseWhenThen<T, K> When(K value, K thenValue);

    /// <summary>Gives the value for all others and ends the column.</summary>
    T Else(K value);

    T End();
}

/// <inheritdoc cref="ISelectCaseWhenThen{T, K}"/>
public sealed class SelectCaseWhenThen<T, K>(T parent, string fieldName, string? fieldAlias, string? asAlias) : ISelectCaseWhenThen<T, K>
    where T : ISelectCaseWhenThenDelegate
{
    private string _text = "CASE " + Helper.ApplyFieldAlias(fieldName, fieldAlias);

    public ISelectCaseWhenThen<T, K> When(K value, K thenValue)
    {
        _text += $" WHEN {Helper.ApplyLiteral(value)} THEN {Helper.ApplyLiteral(thenValue)}";
        return this;
    }

    public T Else(K value)
    {
        _text += " ELSE " + Helper.ApplyLiteral(value);
        return End();
    }

    public T End()
    {
        parent.ApplyCaseWhenThen(GetType(), _text + " END", asAlias);
        return parent;
    }
}
