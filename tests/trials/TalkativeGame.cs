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
internal static class TalkativeGame
{
    public const string Embedded = "embedded";

    private const string AppId = "5120347";
    private const int Player = 123;

    /// <summary>The number of frames after which a game that logs no events has certainly loaded all stored events.</summary>
    private const int FramesToLoad = 1000;

    /// <summary>Opens the backend, which stores its data in the game's folder.</summary>
    public static BackendState OpenWorld(string folder) => new(new BackendSettings
    {
        File = Path.Combine(folder, "world.db"),
        AppIds = [AppId],
        Experiments = """{"all_games_qdk_analytics_auto_collected_events":{"variants":[{"name":"control","variables":{}}]}}""",
    });

    public static string OpenSession(BackendState world) => world.Sessions.SignIn(Player, 47, TimeSpan.FromDays(1));

    /// <param name="server">The URL of the backend and a session token, separated by a space, or <see cref="Embedded"/>.</param>
    /// <param name="talks">
    /// Whether the game logs new events until it is killed. Otherwise, it ends as soon as all stored events are delivered.
    /// </param>
    public static void Play(string folder, string server, int seed, bool talks)
    {
        using var host = new HeadlessHost(dataFolder: folder, seed: seed) { Now = DateTimeOffset.UtcNow };
        Config.Current = Config.Load(["/enable/error/.*/console"]).Config;
        using var world = server == Embedded ? OpenWorld(folder) : null;
        WebGateway.Handler = world?.CreateHandler() ?? new RemoteBackendHandler(new Uri(server.Split(' ')[0]), new SocketsHttpHandler());
        var container = BuildContainer();
        _ = container.Get<ServiceClientBase>().SetSessionFromJwt(world == null ? server.Split(' ')[1] : OpenSession(world));
        var track = container.Get<TrackServiceBase>();
        var dice = new Random(seed);
        for (var frame = 0; talks || frame < FramesToLoad || IsWaiting(container); frame++)
        {
            for (var i = talks ? dice.Next(4) : 0; i > 0; i--)
            {
                Log(track, dice);
            }

            host.RunFrames();
            Thread.Sleep(1);
        }

        container.Dispose();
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
        return builder.Build(true);
    }

    private static bool IsWaiting(Qdk container) =>
        container.Get<NormalPriorityFileTrackStorage>().StoredCount
        + container.Get<HighPriorityFileTrackStorage>().StoredCount
        + container.Get<SemiStructuredEventFileTrackStorage>().StoredCount > 0;

    private static void Log(TrackServiceBase track, Random dice) => _ = dice.Next(4) switch
    {
        0 => track.LogCount("bread"),
        1 => track.LogMilestone("barn"),
        2 => track.LogEvent("trial", "bread", new Dictionary<string, object?> { ["frame"] = 1 }),
        _ => (Task)track.LogEvent(new TrackEvent("bread", "", """{"a":1}""", dice.Next(2) == 0)),
    };
}
