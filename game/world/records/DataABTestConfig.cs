namespace Vrelworks.Orchado;

/// <summary>
/// Lists the folders with balance data: the standard folder, and one for each A/B test variant that replaces some of the files.
/// </summary>
public class DataABTestConfig
{
    public string defaultFolder = null!;
    public bool testModeEnabled;
    public string? testVariant;
    public Dictionary<string, DataABTestVariant> variants = [];
}

public class DataABTestVariant
{
    public string folder = null!;

    /// <summary>The names of the data files that this A/B test variant replaces with its own.</summary>
    public List<string> effectedJsons = [];
}
