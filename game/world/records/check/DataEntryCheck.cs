namespace Vrelworks.Orchado;

/// <summary>Checks one entry of the data files. Each failed check adds an error that names the entry.</summary>
internal readonly struct DataEntryCheck(string entryName, List<string> errors)
{
    /// <summary>Adds an error message if the condition is not met. Returns whether it is met.</summary>
    public bool Expect(bool condition, string error)
    {
        if (!condition)
        {
            AddError(error);
        }

        return condition;
    }

    public void AddError(string error) => errors.Add($"{entryName}: {error}");

    /// <summary>
    /// Checks that an array has one value per level, and that each value meets the condition. Otherwise, adds an error and returns false.
    /// </summary>
    /// <param name="levelCount">The number of levels.</param>
    /// <param name="requirement">What the values must be, to complete the error message, such as "above 0".</param>
    public bool ExpectValuePerLevel<T>(
        string fieldName, T[]? values, int levelCount, Predicate<T>? condition = null, string requirement = "")
    {
        if (values?.Length != levelCount)
        {
            AddError($"{fieldName} has {values?.Length ?? 0} entries, maxLevel is {levelCount}");
            return false;
        }

        if (condition == null)
        {
            return true;
        }

        var invalidIndex = Array.FindIndex(values, value => !condition(value));
        if (invalidIndex < 0)
        {
            return true;
        }

        AddError($"{fieldName} of level {invalidIndex + 1} is {values[invalidIndex]}, but must be {requirement}");
        return false;
    }

    public void ExpectNamePerLevel(string fieldName, string[]? names, int levelCount) =>
        ExpectValuePerLevel(fieldName, names, levelCount, static name => !string.IsNullOrWhiteSpace(name), "a name");

    public void ExpectText(string fieldName, string? text) => Expect(!string.IsNullOrWhiteSpace(text), $"{fieldName} is missing");

    public void ExpectId(string key, string? id) => Expect(id == key, $"id is '{id}', but must be '{key}'");

    /// <summary>
    /// Checks that no two entries are unlocked at the same player level, because the game would announce only one of them.
    /// </summary>
    public void ExpectDistinctUnlockLevels(IEnumerable<(string Id, int Level)> unlocks)
    {
        foreach (var ids in unlocks.ToLookup(static unlock => unlock.Level, static unlock => unlock.Id))
        {
            var idList = string.Join(" and ", ids);
            Expect(ids.Count() == 1, $"{idList} are unlocked at the same level {ids.Key}, but only one of them would be announced");
        }
    }
}
