namespace Vrelworks.Orchado;

/// <summary>Collects the errors in the data files.</summary>
internal sealed class DataErrorList
{
    public List<string> All { get; } = [];

    /// <summary>Returns a checker for one entry, which adds its errors to this list.</summary>
    /// <param name="entryName">The name of the file, and the ID of the entry if the file has several.</param>
    public DataEntryCheck ForEntry(string entryName) => new(entryName, All);
}
