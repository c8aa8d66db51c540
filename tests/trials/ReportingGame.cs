using Backend;
using Nexo;
using Vrelworks.Framework.Services.Analytics;

namespace Trials;

/// <summary>A minimal game that only sends numbered events to the studio. The parent process kills it at a random time.</summary>
internal static class ReportingGame
{
    /// <inheritdoc cref="TalkativeGame.Play"/>
    public static void Play(string folder, string server, int seed, bool talks)
    {
        using var host = new HeadlessHost(dataFolder: folder, seed: seed) { Now = DateTimeOffset.UtcNow };
        using var world = server == TalkativeGame.Embedded ? TalkativeGame.OpenWorld(folder) : null;
        WebGateway.Handler = world?.CreateHandler() ?? new RemoteBackendHandler(new Uri(server.Split(' ')[0]), new SocketsHttpHandler());
        VA.Init(new VAConfig().SetApplicationId("farm").SetUserId("ann").SetApplicationVersion("1").SetBufferType(BufferType.AsyncThreadSqlite)
            .SetWorkerThreadFpsFrequency(240).SetMaxBatchEventCountToSent(30));
        var dice = new Random(seed);
        for (var frame = 0; talks || frame % 1000 != 999 || AnalyticsTrial.ReadDatabase(folder).Length > 0; frame++)
        {
            // The game may create about as many events as it can send, ten per second.
            if (talks && dice.Next(150) == 0)
            {
                VA.TrackEvent("trial", new Dictionary<string, string?> { ["n"] = $"{seed}/{frame}" });
            }

            // The game is paused regularly, but continues to log events.
            switch (frame % 300)
            {
                case 200 when talks:
                    GameLoop.Pause();
                    break;
                case 0:
                    GameLoop.Resume();
                    break;
            }

            host.RunFrames();
            Thread.Sleep(1);
        }
    }
}
