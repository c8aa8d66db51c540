namespace Vrelworks.Orchado;

/// <summary>The index of the balance data: where it lies, and what a variant takes from elsewhere.</summary>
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

    /// <summary>The kinds of data that come from this folder.</summary>
    public List<string> effectedJsons = [];
}
