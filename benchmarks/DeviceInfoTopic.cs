/*
 * Times the creation of the device information once, then rounds of reading four properties from
 * the same object, so the later rounds benefit from anything that the object keeps after the first
 * read.
 */
using System.Diagnostics;
using Nexo;
using Quenza.Core.Platform;

namespace Benchmarks;

internal sealed class DeviceInfoTopic : Topic
{
    private const int ReadCount = 1000;

    public override string Name => "device information that the publisher's requests contain";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        var start = Stopwatch.GetTimestamp();
        var device = new DeviceInfoBuilder().BuildCaching();
        table.AddRow("create the device information for the first time", Stopwatch.GetElapsedTime(start).TotalMilliseconds);

        table.Measure($"read client ID, platform, device ID and user agent {ReadCount} times", () =>
        {
            for (var i = 0; i < ReadCount; i++)
            {
                // The discarded tuple calls all four getters in each round.
                _ = (device.ClientId, device.Platform, device.DeviceUniqueIdentifier, device.UserAgent);
            }
        });
    }
}
