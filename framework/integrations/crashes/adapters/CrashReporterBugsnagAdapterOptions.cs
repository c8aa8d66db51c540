using Nexo;

namespace Vrelworks.Framework.Services.CrashReporter;

public class CrashReporterBugsnagAdapterOptions : ICrashReporterAdapterOptions
{
    /// <summary>The API key of the Bugsnag project. Required.</summary>
    public string? ApiKey { get; set; }

    /// <summary>Whether unhandled errors are reported automatically.</summary>
    public bool AutoNotify { get; set; } = true;

    /// <summary>The lowest severity of engine log messages that are reported.</summary>
    public MessageKind NotifyLevel { get; set; } = MessageKind.Exception;

    public int MaximumBreadcrumbs { get; set; } = 50;

    /// <summary>How long repetitions of the same log message are ignored, in seconds.</summary>
    public int UniqueLogsPerSecond { get; set; } = 5;

    public bool AutoCaptureSessions { get; set; } = true;

    public bool AutoDetectAnrs { get; set; } = true;

    public bool AutoDetectAppHangs { get; set; } = true;

    public bool AutoDetectOOMs { get; set; } = true;

    public bool AutoDetectCrashes { get; set; } = true;

    public bool AutoDetectThermalKills { get; set; } = true;

    public bool AutoDetectNexoLog { get; set; } = true;

    /// <summary>The name of the crash report section that contains the metadata, or null to use "Global".</summary>
    public string? OverrideMetaDataSection { get; set; }

    public void Validate()
    {
        if (string.IsNullOrEmpty(ApiKey))
        {
            throw new CrashReporterAdapterOptionsValidationException(nameof(ApiKey));
        }
    }
}
