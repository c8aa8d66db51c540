using System.Diagnostics;
using Nexo;
using Quenza.Core.Platform;

namespace Benchmarks;

internal sealed class DeviceInfoTopic : Topic
{
    private const int Reads = 1000;

    public override string Name => "device information: facts that every request of the publisher carries";

    public override void Run(Table table)
    {
        using var host = new HeadlessHost();
        var start = Stopwatch.GetTimestamp();
        var device = new DeviceInfoBuilder().BuildCaching();
        table.Row("describe the device, for the first time in this process", Stopwatch.GetElapsedTime(start).TotalMilliseconds, 0);

        table.Measure($"{Reads} times client id, platform, device id and user agent", () =>
        {
            for (var i = 0; i < Reads; i++)
            {
                _ = (device.ClientId, device.Platform, device.DeviceUniqueIdentifier, device.UserAgent);
            }
        });
    }
}
