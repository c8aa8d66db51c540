using Nexo;

namespace Vrelworks.Framework.Services.CrashReporter;

public class CrashReporterBugsnagAdapterOptions : ICrashReporterAdapterOptions
{
    /// <summary>Required.</summary>
    public string? ApiKey { get; set; }

    /// <summary>Whether errors are reported that nobody has caught.</summary>
    public bool AutoNotify { get; set; } = true;

    /// <summary>The least of what is reported from the engine's log.</summary>
    public MessageKind NotifyLevel { get; set; } = MessageKind.Exception;

    public int MaximumBreadcrumbs { get; set; } = 50;

    /// <summary>The same line is reported once in that many seconds.</summary>
    public int UniqueLogsPerSecond { get; set; } = 5;

    public bool AutoCaptureSessions { get; set; } = true;

    public bool AutoDetectAnrs { get; set; } = true;

    public bool AutoDetectAppHangs { get; set; } = true;

    public bool AutoDetectOOMs { get; set; } = true;

    public bool AutoDetectCrashes { get; set; } = true;

    public bool AutoDetectThermalKills { get; set; } = true;

    public bool AutoDetectNexoLog { get; set; } = true;

    /// <summary>Where all metadata stand in a report, instead of under "Global".</summary>
    public string? OverrideMetaDataSection { get; set; }

    public void Validate()
    {
        if (string.IsNullOrEmpty(ApiKey))
        {
            throw new CrashReporterAdapterOptionsValidationException(nameof(ApiKey));
        }
    }
}
