namespace Nexo.Tests;

/// <summary>Changes the local time zone until disposed. Has no effect on Windows.</summary>
internal sealed class TemporaryTimeZone : IDisposable
{
    private const string Variable = "TZ";

    private readonly string? _originalZone = Environment.GetEnvironmentVariable(Variable);

    public TemporaryTimeZone(string zone) => SetTimeZone(zone);

    public void Dispose() => SetTimeZone(_originalZone);

    private static void SetTimeZone(string? zone)
    {
        Environment.SetEnvironmentVariable(Variable, zone);
        TimeZoneInfo.ClearCachedData();
    }
}
