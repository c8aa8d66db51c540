using System.Collections;
using System.Text.Json;
using Nexo;
using Outside.Phone;
using Outside.Simulation;

namespace Outside.Advertising;

/// <summary>
/// Simulates the ad plug-in of a phone with ads of the farm's neighbours. Calls are answered by messages in a later frame.
/// </summary>
internal sealed partial class AdPlugin : JavaClass
{
    public const string Version = "13.5.0";

    private const string Receiver = "QuenzaMobileAdsObject";
    private const string Servers = "https://api.quenza.example/adEngine/";
    private const string CrashKey = "practice_ads_crash";

    /// <summary>How long a session is reused. The servers accept it for an hour.</summary>
    private static readonly TimeSpan SessionLife = TimeSpan.FromMinutes(50);

    private readonly AdCredits _credits = new();
    private string? _session;
    private DateTimeOffset _sessionBegun;
    private bool _isStarted;
    private bool _isPaused;
    private long? _crashedAt;

    public static SimulatedAds Ads => PlatformServices.Ads;

    /// <summary>Registers the simulated classes of the plug-in under their Java names.</summary>
    public static void Register(JavaBridge bridge)
    {
        bridge.Register("com.quenza.sdk.mobileads.nexo.NexoHelper", new AdPlugin());
        bridge.Register("android.util.DisplayMetrics", new DisplayMetricsClass());
        foreach (var name in new[] { "UserContext", "PallixContext", "MediatorContext", "QadeContext", "ClientConfigOptions" })
        {
            bridge.Register($"com.quenza.sdk.mobileads.config.{name}", new AdContextClass());
        }
    }

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) =>
        AboutAds(method, arguments)
        ?? AboutContent(method, arguments)
        ?? AboutSession(method, arguments)
        ?? Facts(method, arguments)
        ?? base.Invoke(method, arguments);

    /// <summary>Sends a message to the program, which receives it in its next frame, or when it resumes.</summary>
    public static void Send(string message, string text)
    {
        Ads.Note(text.StartsWith('{') ? $"{message} {SecretMask.Json(text)}" : message);
        NativeMessages.Send(Receiver, message, text);
    }

    public static void Send(string message, object text) => Send(message, JsonSerializer.Serialize(text));

    /// <summary>Runs an action after a delay, in the next frame at the earliest.</summary>
    public static void Later(float seconds, Action action)
    {
        Routines.Start(Wait());

        IEnumerator Wait()
        {
            yield return seconds > 0 ? Nexo.Wait.RealSeconds(seconds) : null;
            action();
        }
    }

    private JavaValue? AboutSession(string method, ReadOnlySpan<object?> arguments)
    {
        switch (method)
        {
            case "start" when arguments.Length == 10:
                Later(0, Start);
                break;
            case "isStarted":
                return _isStarted;
            case "isPaused":
                return _isPaused;
            case "pause" or "resume" when arguments.Length == 1:
                _isPaused = method == "pause";
                break;
            case "retrieveAuthSession" when arguments is [bool isForced]:
                RetrieveSession(isForced);
                break;
            case "setGDPRConsent" when arguments is [_, string consent, bool isSubjectToGdpr]:
                Ads.Consent = consent;
                Ads.IsSubjectToGdpr = isSubjectToGdpr;
                Ads.Note($"{method} {consent} {isSubjectToGdpr}");
                break;
            case "setGDPRConsent" or "resetGDPRConsent" when arguments.Length <= 1:
                Ads.Consent = null;
                Ads.IsSubjectToGdpr = false;
                Ads.Note(method);
                break;
            case "reportEvent" when arguments is [string name, long, string attributes, bool]:
                Ads.Note($"{name} {SecretMask.Json(attributes)}");
                break;
            case "addCustomTargetingParameterToUserContext" when arguments is [AdContext user, string key, _]:
                user.Add(key, arguments[2]);
                break;
            case "forceCrash" when arguments.IsEmpty:
                Crash();
                break;

            // Calls that only affect real ad networks.
            case "initializeAuthManager" or "setExtendedCallbacksEnabled" or "setEnvironment" or "setDefaultMediator" or "updateAdConfiguration"
                or "setConsentManagementConfigAttributes" or "setShouldCollectConsent" or "initializeATS" or "invalidateATSConfiguration"
                or "startStandInAdLoad" or "enableLog" or "enableMemoryLog" or "enableMemoryThreshold" or "setMemoryThresholdValue" or "setQadeAppLoadId":
                Ads.Note(method);
                break;
            default:
                return null;
        }

        return JavaValue.None;
    }

    private void Start()
    {
        var outcome = Ads.Manners.Start;
        if (outcome == AdOutcome.Silent)
        {
            return;
        }

        _isStarted = outcome == AdOutcome.Good;
        var message = _isStarted ? "The simulated advertisements are ready." : "The simulated advertisements are set to fail.";
        var report = new { sdk = "applovin", isInitSuccessful = _isStarted, message };
        Send(_isStarted ? "OnSessionStartSuccess" : "OnSessionStartFailure", report);
        Send("OnMediatorSdkInitializationFinished", report);
        if (!_isStarted)
        {
            return;
        }

        foreach (var credit in _credits.All)
        {
            Send("OnCreditAvailable", credit);
        }
    }

    /// <summary>Sends a session of the ad servers to the program. The current session is reused unless it is too old or a new one is requested.</summary>
    private async void RetrieveSession(bool isForced)
    {
        var age = Clock.Source.GetUtcNow() - _sessionBegun;
        var isReusable = _session != null && !isForced && age.Duration() <= SessionLife;
        if (!isReusable)
        {
            var response = await SimulationClient.Ask<Session>(HttpMethod.Post, Servers + "session");
            _session = response?.Token;
            _sessionBegun = Clock.Source.GetUtcNow();
        }

        if (_session == null)
        {
            Send("OnAuthSessionFetchFailure", "The ad servers do not respond.");
        }
        else
        {
            Send("OnAuthSessionFetchSuccess", _session);
        }
    }

    private static void Crash()
    {
        Preferences.SetText(CrashKey, $"{Clock.Source.GetUtcNow().ToUnixTimeMilliseconds()}");
        Preferences.Save();
        Environment.FailFast("A developer has requested a crash through the ad plug-in.");
    }

    /// <summary>
    /// Returns when a developer crashed the previous run, in milliseconds since 1970, or 0. Only the run after the crash receives the time.
    /// </summary>
    private long CrashedAt()
    {
        if (_crashedAt == null)
        {
            _crashedAt = long.TryParse(Preferences.GetText(CrashKey), out var time) ? time : 0;
            Preferences.Delete(CrashKey);
        }

        return _crashedAt.Value;
    }

    private sealed record Session(string Token);
}
