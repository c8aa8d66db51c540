namespace Vrelworks.Framework.Services.CrashReporter;

public class CrashReporterMultiAdapterOptions : ICrashReporterAdapterOptions
{
    /// <summary>The options of each adapter. Their types determine which adapters are created.</summary>
    public List<ICrashReporterAdapterOptions?>? AdapterOptions { get; set; }

    public void Validate()
    {
        if (AdapterOptions is not { Count: > 0 })
        {
            throw new CrashReporterAdapterOptionsValidationException(nameof(AdapterOptions), "Adapters cannot be null or empty");
        }
    }
}
