using System.Collections;
using System.Text.Json;
using Nexo;
using Outside.Phone;
using Outside.Simulation;

namespace Outside.Advertising;

/// <summary>
/// Plays the ad plug-in of a phone: takes its calls, answers with its messages in a later frame, and brings ads of the farm's neighbours.
/// </summary>
internal sealed partial class AdPlugin : JavaClass
{
    public const string Version = "13.5.0";

    private const string Receiver = "QuenzaMobileAdsObject";
    private const string Servers = "https://api.quenza.example/adEngine/";
    private const string CrashKey = "practice_ads_crash";

    /// <summary>The servers take a session for an hour.</summary>
    private static readonly TimeSpan SessionLife = TimeSpan.FromMinutes(50);

    private readonly AdCredits _credits = new();
    private string? _session;
    private DateTimeOffset _sessionBegun;
    private bool _isStarted;
    private bool _isPaused;
    private long? _crashedAt;

    public static SimulatedAds Ads => PlatformServices.Ads;

    /// <summary>Puts the plug-in and all that belongs to it under their names.</summary>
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
        AboutAds(method, arguments) ?? AboutContent(method, arguments) ?? AboutSession(method, arguments) ?? Facts(method, arguments) ?? base.Invoke(method, arguments);

    /// <summary>Says something to the program. It hears it in its next frame, or once it runs again.</summary>
    public static void Send(string message, string text)
    {
        Ads.Note(text.StartsWith('{') ? $"{message} {SecretMask.MaskJson(text)}" : message);
        NativeMessages.Send(Receiver, message, text);
    }

    public static void Send(string message, object text) => Send(message, JsonSerializer.Serialize(text));

    /// <summary>Goes on after a while, in the next frame at the earliest.</summary>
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
                (Ads.Consent, Ads.IsSubjectToGdpr) = (consent, isSubjectToGdpr);
                Ads.Note($"{method} {consent} {isSubjectToGdpr}");
                break;
            case "setGDPRConsent" or "resetGDPRConsent" when arguments.Length <= 1:
                (Ads.Consent, Ads.IsSubjectToGdpr) = (null, false);
                Ads.Note(method);
                break;
            case "reportEvent" when arguments is [string name, long, string attributes, bool]:
                Ads.Note($"{name} {SecretMask.MaskJson(attributes)}");
                break;
            case "addCustomTargetingParameterToUserContext" when arguments is [AdContext user, string key, _]:
                user.Add(key, arguments[2]);
                break;
            case "forceCrash" when arguments.IsEmpty:
                Crash();
                break;

            // What only real networks would do something with.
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
        if (Ads.Manners.Start == AdOutcome.Silent)
        {
            return;
        }

        _isStarted = Ads.Manners.Start == AdOutcome.Good;
        var report = new { sdk = "applovin", isInitSuccessful = _isStarted, message = _isStarted ? "The neighbours have something to show." : "Nobody advertises today." };
        Send(_isStarted ? "OnSessionStartSuccess" : "OnSessionStartFailure", report);
        Send("OnMediatorSdkInitializationFinished", report);
        if (_isStarted)
        {
            foreach (var credit in _credits.All)
            {
                Send("OnCreditAvailable", credit);
            }
        }
    }

    /// <summary>The servers sign everybody in; a session that they have given before is used until it ends or another one is wanted.</summary>
    private async void RetrieveSession(bool isForced)
    {
        if (_session == null || isForced || (Clock.Source.GetUtcNow() - _sessionBegun).Duration() > SessionLife)
        {
            _session = (await SimulationClient.Ask<Session>(HttpMethod.Post, Servers + "session"))?.Token;
            _sessionBegun = Clock.Source.GetUtcNow();
        }

        Send(
            _session == null ? "OnAuthSessionFetchFailure" : "OnAuthSessionFetchSuccess",
            _session ?? "The ad servers do not answer.");
    }

    private static void Crash()
    {
        Preferences.SetText(CrashKey, $"{Clock.Source.GetUtcNow().ToUnixTimeMilliseconds()}");
        Preferences.Save();
        Environment.FailFast("A developer wanted to see what follows a crash.");
    }

    /// <summary>When a developer has let the last run crash, in milliseconds since 1970. Told to this run only.</summary>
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
