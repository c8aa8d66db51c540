namespace Vrelworks.Orchado;

/// <summary>An entry of the data that is being checked. Whatever does not hold is noted with its place.</summary>
internal readonly struct DataEntry(string place, List<string> faults)
{
    /// <param name="fault">What is said when it does not hold.</param>
    public bool Demand(bool holds, string fault)
    {
        if (!holds)
        {
            faults.Add($"{place}: {fault}");
        }

        return holds;
    }

    /// <summary>Demands one value for each level, and something of each of them.</summary>
    public bool DemandByLevel<T>(string field, T[]? values, int levels, Predicate<T>? isRight = null, string demand = "")
    {
        if (!Demand(values?.Length == levels, $"{field} has {values?.Length ?? 0} entries, maxLevel is {levels}"))
        {
            return false;
        }

        var wrong = isRight == null ? -1 : Array.FindIndex(values!, value => !isRight(value));
        return wrong < 0 || Demand(false, $"{field} of level {wrong + 1} is {values![wrong]}, but must be {demand}");
    }

    public void DemandNames(string field, string[]? names, int levels) =>
        DemandByLevel(field, names, levels, static name => !string.IsNullOrWhiteSpace(name), "a name");

    public void DemandText(string field, string? text) => Demand(!string.IsNullOrWhiteSpace(text), $"{field} is missing");

    public void DemandId(string key, string? id) => Demand(id == key, $"its id is '{id}'");

    /// <summary>A new level shows only one new thing of a kind.</summary>
    public void DemandOneUnlockForEachLevel(IEnumerable<(string Id, int Level)> unlocks)
    {
        foreach (var ids in unlocks.ToLookup(static unlock => unlock.Level, static unlock => unlock.Id))
        {
            Demand(ids.Count() == 1, $"{string.Join(" and ", ids)} come with the same level {ids.Key}, but only one is shown");
        }
    }
}
