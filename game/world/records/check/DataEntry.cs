namespace Vrelworks.Orchado;

/// <summary>Checks one entry of the data files, and adds an error that names the entry for each condition that is not met.</summary>
internal readonly struct DataEntry(string place, List<string> faults)
{
    /// <summary>Adds the error if the condition is not met. Returns the condition.</summary>
    public bool Demand(bool holds, string fault)
    {
        if (!holds)
        {
            faults.Add($"{place}: {fault}");
        }

        return holds;
    }

    /// <summary>Requires one value for each level, and optionally a condition for each value.</summary>
    /// <param name="demand">Completes the sentence "... must be" in the error text.</param>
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

    /// <summary>Requires that each level of the player unlocks only one entry, because the game announces only one.</summary>
    public void DemandOneUnlockForEachLevel(IEnumerable<(string Id, int Level)> unlocks)
    {
        foreach (var ids in unlocks.ToLookup(static unlock => unlock.Level, static unlock => unlock.Id))
        {
            Demand(ids.Count() == 1, $"{string.Join(" and ", ids)} come with the same level {ids.Key}, but only one is shown");
        }
    }
}
