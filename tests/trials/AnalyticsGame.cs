using Nexo;
using Vrelworks.Framework.Services.Analytics;

namespace Trials;

/// <summary>A minimal game that only sends numbered events to the studio. The parent process kills it at a random time.</summary>
internal static class AnalyticsGame
{
    // The game can send about ten events per second, so it must not log many more.
    private const int AverageFramesPerEvent = 150;

    private const int PauseCycleFrames = 300;
    private const int FramesBeforePause = 200;

    /// <inheritdoc cref="TrackingGame.Run"/>
    public static void Run(string folder, string server, int seed, bool logsEvents)
    {
        using var host = new HeadlessHost(dataFolder: folder, seed: seed) { Now = DateTimeOffset.UtcNow };
        using var backend = TrackingGame.ConnectToBackend(folder, server);
        VA.Init(new VAConfig()
            .SetApplicationId("farm")
            .SetUserId("ann")
            .SetApplicationVersion("1")
            .SetBufferType(BufferType.AsyncThreadSqlite)
            .SetWorkerThreadFpsFrequency(240)
            .SetMaxBatchEventCountToSent(30));
        var random = new Random(seed);
        for (var frame = 0; logsEvents || !HasDeliveredAllEvents(folder, frame); frame++)
        {
            if (logsEvents && random.Next(AverageFramesPerEvent) == 0)
            {
                VA.TrackEvent("trial", new Dictionary<string, string?> { ["n"] = $"{seed}/{frame}" });
            }

            // The game is paused regularly, but continues to log events.
            var frameInCycle = frame % PauseCycleFrames;
            if (frameInCycle == 0)
            {
                GameLoop.Resume();
            }
            else if (frameInCycle == FramesBeforePause && logsEvents)
            {
                GameLoop.Pause();
            }

            host.RunFrames();
            Thread.Sleep(1);
        }
    }

    /// <summary>
    /// Returns whether all stored events have been delivered. Checks the database only in every thousandth frame, and returns false in all
    /// other frames.
    /// </summary>
    private static bool HasDeliveredAllEvents(string folder, int frame)
    {
        const int FramesPerCheck = 1000;
        var isTimeToCheck = (frame + 1) % FramesPerCheck == 0;
        return isTimeToCheck && AnalyticsTrial.ReadStoredNumbers(folder).Length == 0;
    }
}
