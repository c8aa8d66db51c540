using System.Collections;
using System.Text.Json;
using Nexo;
using Outside.Phone;
using Outside.Simulation;

namespace Outside.Advertising;

/// <summary>
/// Simulates the ad plug-in of a phone. Its ads promote the farm's neighbours. The results of calls are sent as messages in a later frame.
/// </summary>
internal sealed partial class AdPlugin : JavaClass
{
    public const string Version = "13.5.0";

    /// <summary>The code that the ad plug-in uses for banner slots.</summary>
    public const string BannerSlotType = "1";

    /// <summary>The code that the ad plug-in uses for slots with full-screen ads.</summary>
    public const string FullScreenSlotType = "2";

    private const string ReceiverName = "QuenzaMobileAdsObject";
    private const string ServerUrl = "https://api.quenza.example/adEngine/";
    private const string CrashKey = "practice_ads_crash";

    /// <summary>How long a session is used before a new one is requested. The servers reject a session after an hour.</summary>
    private static readonly TimeSpan SessionLifetime = TimeSpan.FromMinutes(50);

    private readonly PendingAdRewards _pendingRewards = new();
    private string? _sessionToken;
    private DateTimeOffset _sessionStart;
    private bool _isStarted;
    private bool _isPaused;
    private long? _crashTime;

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
        InvokeAdMethod(method, arguments)
        ?? InvokePlacementMethod(method, arguments)
        ?? InvokeSessionMethod(method, arguments)
        ?? InvokeInformationMethod(method, arguments)
        ?? base.Invoke(method, arguments);

    /// <summary>Sends a message to the program, which receives it in its next frame, or when it resumes.</summary>
    public static void SendMessage(string message, string data)
    {
        Ads.AddEvent(data.StartsWith('{') ? $"{message} {SecretMask.MaskJson(data)}" : message);
        NativeMessages.Send(ReceiverName, message, data);
    }

    public static void SendMessage(string message, object data) => SendMessage(message, JsonSerializer.Serialize(data));

    /// <summary>Runs an action after a delay, in the next frame at the earliest.</summary>
    public static void RunLater(float seconds, Action action)
    {
        Coroutines.Start(RunAfterDelay());

        IEnumerator RunAfterDelay()
        {
            yield return seconds > 0 ? Nexo.Wait.RealSeconds(seconds) : null;
            action();
        }
    }

    /// <summary>
    /// Runs the given method if it starts, pauses or configures the plug-in, and returns its result. Returns null for any other method.
    /// </summary>
    private JavaValue? InvokeSessionMethod(string method, ReadOnlySpan<object?> arguments)
    {
        switch (method)
        {
            case "start" when arguments.Length == 10:
                RunLater(seconds: 0, Start);
                break;
            case "isStarted":
                return _isStarted;
            case "isPaused":
                return _isPaused;
            case "pause" or "resume" when arguments.Length == 1:
                _isPaused = method == "pause";
                break;
            case "retrieveAuthSession" when arguments is [bool isForced]:
                SafeInvoker.FireAndForget(RetrieveSession(isForced));
                break;
            case "setGDPRConsent" when arguments is [_, string consent, bool isSubjectToGdpr]:
                Ads.Consent = consent;
                Ads.IsSubjectToGdpr = isSubjectToGdpr;
                Ads.AddEvent($"{method} {consent} {isSubjectToGdpr}");
                break;
            case "setGDPRConsent" or "resetGDPRConsent" when arguments.Length <= 1:
                Ads.Consent = null;
                Ads.IsSubjectToGdpr = false;
                Ads.AddEvent(method);
                break;
            case "reportEvent" when arguments is [string name, long, string attributes, bool]:
                Ads.AddEvent($"{name} {SecretMask.MaskJson(attributes)}");
                break;
            case "addCustomTargetingParameterToUserContext" when arguments is [AdContext user, string key, _]:
                user.SetValue(key, arguments[2]);
                break;
            case "forceCrash" when arguments.IsEmpty:
                Crash();
                break;

            // Calls that only affect real ad networks.
            case "initializeAuthManager" or "initializeATS" or "invalidateATSConfiguration" or "setExtendedCallbacksEnabled"
                or "setEnvironment" or "setDefaultMediator" or "setConsentManagementConfigAttributes" or "setShouldCollectConsent"
                or "setMemoryThresholdValue" or "setQadeAppLoadId" or "updateAdConfiguration" or "startStandInAdLoad" or "enableLog"
                or "enableMemoryLog" or "enableMemoryThreshold":
                Ads.AddEvent(method);
                break;
            default:
                return null;
        }

        return JavaValue.None;
    }

    private void Start()
    {
        var outcome = Ads.Settings.Start;
        if (outcome == AdOutcome.NoResponse)
        {
            return;
        }

        _isStarted = outcome == AdOutcome.Succeeded;
        var message = _isStarted ? "The simulated advertisements are ready." : "The simulated advertisements are set to fail.";
        var report = new { sdk = "applovin", isInitSuccessful = _isStarted, message };
        SendMessage(_isStarted ? "OnSessionStartSuccess" : "OnSessionStartFailure", report);
        SendMessage("OnMediatorSdkInitializationFinished", report);
        if (!_isStarted)
        {
            return;
        }

        foreach (var reward in _pendingRewards.All)
        {
            SendMessage("OnCreditAvailable", reward);
        }
    }

    /// <summary>
    /// Requests a session token from the ad servers and sends it to the program. Reuses the current token unless it is too old or a new one
    /// is requested.
    /// </summary>
    private async Task RetrieveSession(bool isForced)
    {
        // The age is negative if the clock has been set back, so its absolute value is compared.
        var age = Clock.Source.GetUtcNow() - _sessionStart;
        var isReusable = _sessionToken != null && !isForced && age.Duration() <= SessionLifetime;
        if (!isReusable)
        {
            var response = await SimulatedServerClient.Send<SessionResponse>(HttpMethod.Post, ServerUrl + "session");
            _sessionToken = response?.Token;
            _sessionStart = Clock.Source.GetUtcNow();
        }

        if (_sessionToken == null)
        {
            SendMessage("OnAuthSessionFetchFailure", "The ad servers do not respond.");
        }
        else
        {
            SendMessage("OnAuthSessionFetchSuccess", _sessionToken);
        }
    }

    private static void Crash()
    {
        Preferences.SetText(CrashKey, $"{Clock.Source.GetUtcNow().ToUnixTimeMilliseconds()}");
        Preferences.Save();
        Environment.FailFast("A developer has requested a crash through the ad plug-in.");
    }

    /// <summary>
    /// Returns the time of the crash that a developer triggered in the previous run, in milliseconds since 1970, or 0 if there was none.
    /// Deletes the stored time, so that later runs return 0.
    /// </summary>
    private long GetCrashTime()
    {
        if (_crashTime == null)
        {
            _crashTime = long.TryParse(Preferences.GetText(CrashKey), out var time) ? time : 0;
            Preferences.Delete(CrashKey);
        }

        return _crashTime.Value;
    }

    private sealed record SessionResponse(string Token);
}
