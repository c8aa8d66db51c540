namespace Nexo.Tests;

/// <summary>Takes the machine to another time zone for a while. Windows stays where it is.</summary>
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
