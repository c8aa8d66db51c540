using System.Diagnostics;
using Backend;
using Nexo;
using Nexo.Tests;
using Outside;
using Outside.Advertising;
using Outside.Phone;
using Quenza.Ads;

namespace Publisher.Tests.Ads;

/// <summary>Connects the ad SDK to the simulated ad plugin and the complete backend.</summary>
public abstract class AdTestBase : IDisposable
{
    /// <summary>The entry of <see cref="InitializationResults"/> for an initialisation that has started the plugin.</summary>
    protected const string Initialized = "applovin True";

    /// <summary>The entry of <see cref="InitializationResults"/> for an initialisation that failed before the plugin was started.</summary>
    protected const string NotInitialized = "unknown False";

    /// <summary>The Java class of the ad plugin.</summary>
    private const string PluginClass = "com.quenza.sdk.mobileads.nexo.NexoHelper";

    private static readonly TimeSpan WaitTimeout = TimeSpan.FromSeconds(20);

    private const double FrameDuration = 0.02;

    /// <summary>The backend works in real time, so the game clock must barely advance while requests are pending.</summary>
    private const double FrameDurationDuringRequests = 1e-6;

    private readonly PendingRequestTracker _requestTracker;

    protected AdTestBase()
    {
        Backend = new BackendState(new BackendSettings { Clock = Clock.Source });
        _requestTracker = new PendingRequestTracker(Backend.CreateHandler());
        SharedHttp.Handler = _requestTracker;
        ChangeAdSettings(static settings => settings with { LoadSeconds = 0, Viewer = AdViewerBehavior.WatchesToEnd });
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            if (kind == MessageKind.Exception)
            {
                LoggedExceptions.Add(message);
            }
        };
        AdManager = SceneObject.Create("QADEManager").Add<QADEManager>();
        AdManager.OnSDKInitialized.AddListener((sdk, _) => InitializationResults.Add($"{sdk} {AdManager.IsInitialized}"));
    }

    protected HeadlessHost Host { get; } = new();

    protected BackendState Backend { get; }

    protected QADEManager AdManager { get; }

    /// <summary>The outcomes of all initializations that have ended, such as <see cref="Initialized"/>.</summary>
    protected List<string> InitializationResults { get; } = [];

    /// <summary>The exceptions that were logged. A test fails if there are any.</summary>
    protected List<string> LoggedExceptions { get; } = [];

    protected static SimulatedAds SimulatedAds => PlatformServices.Ads;

    /// <summary>The paths of all requests in order.</summary>
    protected IEnumerable<string> RequestPaths => _requestTracker.RequestedPaths;

    /// <summary>The rectangle of the current banner, or null if there is no banner.</summary>
    protected static UiTransform? Banner => SceneObject.Find("banner")?.GetChild(0).Get<UiTransform>();

    private static bool HasPendingRequests => WebJournal.Read().Any(static entry => entry is { StatusCode: 0, Error: null });

    public virtual void Dispose()
    {
        Host.Dispose();
        Backend.Dispose();
        Assert.Empty(LoggedExceptions);
    }

    protected static void ChangeAdSettings(Func<AdSimulationSettings, AdSimulationSettings> change) =>
        SimulatedAds.Settings = change(SimulatedAds.Settings);

    /// <summary>Makes the ad server reject the requests to a path.</summary>
    /// <param name="rejectionCount">The number of requests to reject, or null to reject all.</param>
    protected void RejectRequests(string path, string errorCategory = "", int? rejectionCount = null) =>
        Backend.Faults.Add(new Fault(FaultKind.Refusing)
        {
            Address = $"quenza.example/adEngine/{path}",
            Headers = new() { ["Error-Category"] = errorCategory },
            Times = rejectionCount,
        });

    /// <summary>Sends a message of the ad plugin to the SDK, which receives it in the next frame.</summary>
    protected static void SendPluginMessage(string name, string content) => NativeMessages.Send("QuenzaMobileAdsObject", name, content);

    /// <summary>Replaces the ad plugin with an object that receives all calls and can forward them to the plugin.</summary>
    protected static T WrapPlugin<T>(Func<JavaClass, T> createWrapper)
        where T : JavaClass
    {
        var plugin = PlatformServices.Java.GetClass(PluginClass);
        var wrapper = createWrapper(plugin);
        PlatformServices.Java.Register(PluginClass, wrapper);

        // The SDK looks up the plugin only when it is initialized.
        NativeInterface.Initialize();
        return wrapper;
    }

    protected void StartSession(QadeContext? context = null) =>
        AdManager.InitializeSDKWithQadeContext(clientId: 3, appId: "5120347", context, appVersion: "1.0");

    /// <summary>Starts a session and waits until its initialization has ended.</summary>
    protected void StartSessionAndWait(QadeContext? context = null)
    {
        StartSession(context);
        RunUntil(() => InitializationResults.Count > 0);
    }

    /// <summary>
    /// Runs the game long enough for the simulated plugin to finish its work and report the results, and for panels to open or close.
    /// </summary>
    protected void WaitForPluginAndAnimations() => Host.Run(0.5);

    /// <summary>Runs frames until a condition is true. The game clock barely advances while requests are pending.</summary>
    /// <returns>The elapsed game time in seconds.</returns>
    protected double RunUntil(Func<bool> condition)
    {
        var startTime = Host.Now;
        var stopwatch = Stopwatch.StartNew();
        while (!condition() && stopwatch.Elapsed < WaitTimeout)
        {
            Host.FrameDuration = _requestTracker.IsBusy || HasPendingRequests ? FrameDurationDuringRequests : FrameDuration;
            Host.RunFrames();
            Thread.Yield();
        }

        Host.FrameDuration = FrameDuration;
        Assert.True(condition());

        return (Host.Now - startTime).TotalSeconds;
    }
}
