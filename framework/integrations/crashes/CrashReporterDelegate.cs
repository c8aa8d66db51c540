namespace Vrelworks.Framework.Services.CrashReporter;

public static class CrashReporterDelegate
{
    /// <summary>Answers a text for one report, from any thread.</summary>
    public delegate string? MetadataCallback();
}
