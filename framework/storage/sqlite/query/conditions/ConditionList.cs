namespace Vrelworks.Framework.Services.SQLite;

/// <summary>Conditions in their order, each with the word that joins it to those before.</summary>
internal sealed class ConditionList
{
    private readonly List<string> _tokens = [];

    /// <summary>Adds a condition that must hold too.</summary>
    public void AddNext(string token) => _tokens.Add(_tokens.Count == 0 ? token : "AND " + token);

    /// <summary>Adds what brings its own word.</summary>
    public void AddGroup(string token) => _tokens.Add(token);

    public void AddBatch(string token) => _tokens.Add($"AND ({Helper.LeftLogicalOprTrim(token)})");

    public void AddSubSelect(string token) => _tokens.Add("AND " + token);

    public void AddAll(string opr, IEnumerable<string> expressions) => _tokens.Add($"{opr} {string.Join($" {opr} ", expressions)}");

    public override string ToString() => string.Join(' ', _tokens);
}
