namespace Vrelworks.Orchado;

/// <summary>Collects what is wrong in the data, in words that lead to the place.</summary>
internal sealed class FaultList
{
    public List<string> All { get; } = [];

    /// <param name="entry">The file, and the id in it.</param>
    /// <param name="fault">What is said when it does not hold.</param>
    public bool Demand(bool holds, string entry, string fault)
    {
        if (!holds)
        {
            All.Add($"{entry}: {fault}");
        }

        return holds;
    }

    /// <summary>Demands an entry for each level, and something of each of them.</summary>
    public bool DemandByLevel<T>(string entry, string field, T[]? values, int levels, Predicate<T>? isRight = null, string demand = "")
    {
        if (!Demand(values?.Length == levels, entry, $"{field} has {values?.Length ?? 0} entries, maxLevel is {levels}"))
        {
            return false;
        }

        var wrong = isRight == null ? -1 : Array.FindIndex(values!, value => !isRight(value));
        return wrong < 0 || Demand(false, entry, $"{field} of level {wrong + 1} is {values![wrong]}, but must be {demand}");
    }

    public void DemandText(string entry, string field, string? text) => Demand(!string.IsNullOrWhiteSpace(text), entry, $"{field} is missing");

    public void DemandNames(string entry, string field, string[]? names, int levels) =>
        DemandByLevel(entry, field, names, levels, static name => !string.IsNullOrWhiteSpace(name), "a name");

    /// <summary>A level-up shows only one new thing of a kind.</summary>
    public void DemandOneUnlockForEachLevel(string kind, IEnumerable<(string Id, int Level)> unlocks)
    {
        foreach (var level in unlocks.GroupBy(static unlock => unlock.Level, static unlock => unlock.Id).Where(static ids => ids.Count() > 1))
        {
            Demand(false, kind, $"{string.Join(" and ", level)} come with the same level {level.Key}, but only one is shown");
        }
    }
}
