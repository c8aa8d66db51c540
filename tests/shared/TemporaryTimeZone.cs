namespace Nexo.Tests;

/// <summary>Changes the local time zone until disposed. Has no effect on Windows.</summary>
internal sealed class TemporaryTimeZone : IDisposable
{
    private const string Variable = "TZ";

    private readonly string? _home = Environment.GetEnvironmentVariable(Variable);

    public TemporaryTimeZone(string zone) => Go(zone);

    public void Dispose() => Go(_home);

    private static void Go(string? zone)
    {
        Environment.SetEnvironmentVariable(Variable, zone);
        TimeZoneInfo.ClearCachedData();
    }
}
