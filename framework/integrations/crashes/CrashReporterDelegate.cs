namespace Vrelworks.Framework.Services.CrashReporter;

public static class CrashReporterDelegate
{
    /// <summary>Returns a metadata value for one crash report. Can be called from any thread.</summary>
    public delegate string? MetadataCallback();
}
