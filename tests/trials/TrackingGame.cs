using Backend;
using Nexo;
using Quenza.Core;
using Quenza.Core.Net.Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Durezazi.Duvaz.Impl;
using Quenza.Qdk.Services.Common;

namespace Trials;

/// <summary>A minimal game that only sends events to the tracking service. The parent process kills it at a random time.</summary>
internal static class TrackingGame
{
    public const string Embedded = "embedded";

    private const string AppId = "5120347";
    private const int PlayerId = 123;

    /// <summary>The number of frames after which a game that logs no events has certainly loaded all stored events.</summary>
    private const int FramesToLoad = 1000;

    /// <summary>Opens the backend, which stores its data in the game's folder.</summary>
    public static BackendState OpenBackend(string folder) => new(new BackendSettings
    {
        File = Path.Combine(folder, "world.db"),
        AppIds = [AppId],
        Experiments = """{"all_games_qdk_analytics_auto_collected_events":{"variants":[{"name":"control","variables":{}}]}}""",
    });

    /// <summary>Signs in the player of the trial, and returns the session token.</summary>
    public static string CreateSession(BackendState backend) =>
        backend.Sessions.SignIn(PlayerId, (int)Snid.QisGameAccount, TimeSpan.FromDays(1));

    /// <param name="server">The URL of the backend and a session token, separated by a space, or <see cref="Embedded"/>.</param>
    /// <param name="logsEvents">
    /// Whether the game logs new events until it is killed. Otherwise, it ends as soon as all stored events are delivered.
    /// </param>
    public static void Run(string folder, string server, int seed, bool logsEvents)
    {
        using var host = new HeadlessHost(dataFolder: folder, seed: seed) { Now = DateTimeOffset.UtcNow };
        Config.Current = Config.Load(["/enable/error/.*/console"]).Config;
        using var backend = ConnectToBackend(folder, server);
        var token = backend == null ? server.Split(' ')[1] : CreateSession(backend);
        using var container = BuildContainer();
        _ = container.Get<ServiceClientBase>().SetSessionFromJwt(token);
        var trackService = container.Get<TrackServiceBase>();
        var random = new Random(seed);
        for (var frame = 0; logsEvents || frame < FramesToLoad || HasStoredEvents(container); frame++)
        {
            var eventsInFrame = logsEvents ? random.Next(4) : 0;
            for (var i = 0; i < eventsInFrame; i++)
            {
                LogRandomEvent(trackService, random);
            }

            host.RunFrames();
            Thread.Sleep(1);
        }
    }

    /// <summary>
    /// Sends all requests of the game to the given backend. Returns the backend if it is embedded, or null if it runs in another process.
    /// </summary>
    /// <param name="server">The URL of the backend, optionally followed by a space and a token, or <see cref="Embedded"/>.</param>
    public static BackendState? ConnectToBackend(string folder, string server)
    {
        if (server == Embedded)
        {
            var backend = OpenBackend(folder);
            SharedHttp.Handler = backend.CreateHandler();
            return backend;
        }

        var url = new Uri(server.Split(' ')[0]);
        SharedHttp.Handler = new RemoteBackendHandler(url, new SocketsHttpHandler());
        return null;
    }

    private static Qdk BuildContainer()
    {
        var builder = new Qdk.Builder(new QdkSettings(AppId, "1.0"));
        builder.Register<QdkDependencyCoreNetNexo>();
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyServicesTrack>();
        builder.SetFactory(static container => new ServicesSettings.Builder
        {
            QuenzaAppId = AppId,
            ThreadDispatcher = container.Get<ThreadDispatcherBase>(),
        }.Build());
        return builder.Build(validateDependencyUnions: true);
    }

    private static bool HasStoredEvents(Qdk container) =>
        container.Get<NormalPriorityFileTrackStorage>().StoredCount
        + container.Get<HighPriorityFileTrackStorage>().StoredCount
        + container.Get<SemiStructuredEventFileTrackStorage>().StoredCount > 0;

    /// <summary>Logs an event of a random kind, so that all three queues of the service are used.</summary>
    private static void LogRandomEvent(TrackServiceBase trackService, Random random)
    {
        switch (random.Next(4))
        {
            case 0:
                trackService.LogCount("bread");
                break;
            case 1:
                trackService.LogMilestone("barn");
                break;
            case 2:
                trackService.LogEvent("trial", "bread", new Dictionary<string, object?> { ["frame"] = 1 });
                break;
            default:
                var isHighPriority = random.Next(2) == 0;
                trackService.LogEvent(new TrackEvent("bread", "", """{"a":1}""", isHighPriority));
                break;
        }
    }
}
