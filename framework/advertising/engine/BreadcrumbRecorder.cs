using Nexo;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.CrashReporter;

namespace Vrelworks.Framework.Services.Advertising;

/// <summary>
/// Records log lines for crash reports. If no crash reporter is registered at the first call, nothing is recorded until the program
/// restarts.
/// </summary>
internal static class BreadcrumbRecorder
{
    private static bool? _hasReporter;

    static BreadcrumbRecorder() => StaticState.OnReset(static () => _hasReporter = null);

    public static void Log(string message)
    {
        try
        {
            // Checked only once, so nothing is recorded if the crash reporter starts later.
            _hasReporter ??= ServiceLocator.Instance.HasService<ICrashReporterService>();
            if (_hasReporter == true)
            {
                ServiceLocator.Instance.GetService<ICrashReporterService>().RecordLog($"[!] {message}");
            }
        }
        catch (Exception e)
        {
            EngineConsole.LogException(e);
        }
    }
}
