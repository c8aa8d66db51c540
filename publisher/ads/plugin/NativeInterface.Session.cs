/*
 * Carries the calls that concern the whole session, not a single ad, to static functions of the
 * plug-in. C# wrappers of contexts and options are reduced to their Java objects, event attributes
 * are sent as JSON, and structured answers come back as JSON text that is parsed into C# types.
 * StartAdsRunner takes a QadeContext, so the contexts have to be built before the start. Answers
 * are not cached here; each getter asks the plug-in again.
 */
using Nexo;
using Outside;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <content>The plug-in's functions for the session, consent and device information.</content>
public static partial class NativeInterface
{
    /// <summary>
    /// Every read calls the plug-in, so two reads can give different answers. Store the value in a
    /// local variable if one decision depends on it twice.
    /// </summary>
    public static bool StartedAdsRunner => CallStatic<bool>("isStarted");

    public static bool PausedAdsRunner => CallStatic<bool>("isPaused");

    /// <summary>
    /// The value goes straight to the plug-in and is not kept in C#, so a caller that needs it
    /// later has to remember it.
    /// </summary>
    public static bool LoggingEnabled
    {
        set => CallStatic("enableLog", value);
    }

    public static bool MemoryLoggingEnabled
    {
        set => CallStatic("enableMemoryLog", value);
    }

    public static bool MemoryThresholdEnabled
    {
        set => CallStatic("enableMemoryThreshold", value);
    }

    /// <summary>
    /// Sets only the value. The switch MemoryThresholdEnabled is a separate call, and neither of
    /// the two triggers the other.
    /// </summary>
    public static long MemoryThreshold
    {
        set => CallStatic("setMemoryThresholdValue", value);
    }

    public static void InitializeAuthManager(QadeContext context, string? quenzaAppId, bool forceAnynonymousAuthProvider) =>
        CallStatic("initializeAuthManager", Activity, context.Handle.NativeObject, quenzaAppId, forceAnynonymousAuthProvider);

    /// <summary>Starts the plug-in. Does nothing if the application's ID is null.</summary>
    /// <param name="initConfig">The configuration response from the ad servers, or null if it has not been requested yet.</param>
    public static void StartAdsRunner(
        QadeContext context,
        string? appId,
        int clientId,
        AdClientConfigOptions? options,
        string? appVersion,
        string? initConfig,
        bool isInitializationFlow,
        bool forceAnynonymousAuthProvider)
    {
        if (appId != null)
        {
            // The ten arguments after the function name are matched by position, and the compiler
            // cannot check their order against the Java function. Missing options are sent as null
            // to keep their place. The engine version is not a parameter of this method; it is
            // inserted just before the application's version.
            CallStatic(
                "start",
                Activity,
                context.Handle.NativeObject,
                appId,
                clientId,
                options?.Handle.NativeObject,
                ClientParameters.EngineVersion,
                appVersion,
                initConfig,
                isInitializationFlow,
                forceAnynonymousAuthProvider);
        }
    }

    /// <summary>
    /// Calls the helper class directly, and the request is dropped without an error if _helperClass
    /// is null. It is not repeated later, so the caller has to set the option again once the class
    /// exists.
    /// </summary>
    public static void SetExtendedCallbacksEnabled(bool enabled) => _helperClass?.CallStatic("setExtendedCallbacksEnabled", enabled);

    public static bool IsQuenzaInGameEnabled() => CallStatic<bool>("isQuenzaInGameEnabled");

    public static void StartStandInAdLoad() => CallStatic("startStandInAdLoad", Activity);

    public static void PauseAdsRunner() => CallStatic("pause", Activity);

    public static void ResumeAdsRunner() => CallStatic("resume", Activity);

    /// <summary>
    /// Null means "leave the setting as it is": CallUnlessNull then makes no call, so null cannot
    /// be used to clear an earlier environment.
    /// </summary>
    public static void SetEnvironment(string? environment) => CallUnlessNull("setEnvironment", environment);

    public static void SetDefaultMediator(string? defaultMediator) => CallUnlessNull("setDefaultMediator", defaultMediator);

    public static string? Version() => CallStatic<string>("version");

    /// <summary>
    /// A program that started with a null initConfig can hand over the configuration here once it
    /// has arrived. Passing null does nothing.
    /// </summary>
    public static void UpdateAdConfiguration(string? initConfig) => CallUnlessNull("updateAdConfiguration", initConfig);

    /// <summary>Requests the player's session from the plug-in, which responds with a message.</summary>
    public static void RetrieveAuthSession(bool forceAuthRefresh) => CallStatic("retrieveAuthSession", forceAuthRefresh);

    public static void SetQadeAppLoadId(long appLoadId) => CallStatic("setQadeAppLoadId", appLoadId);

    public static string? GetDeviceInfo() => CallStatic<string>("getDeviceInfo", Activity);

    /// <summary>
    /// The details arrive as JSON text and may turn out null, so callers must handle the case
    /// without an impression.
    /// </summary>
    public static AdImpressionDetails? GetLastBannerImpressionDetails() =>
        AdJson.ReadOrNull<AdImpressionDetails>(CallStatic<string>("getLastBannerImpressionDetails", Activity));

    public static AdImpressionDetails? GetLastFullScreenImpressionDetails() =>
        AdJson.ReadOrNull<AdImpressionDetails>(CallStatic<string>("getLastFullScreenImpressionDetails", Activity));

    public static int GetNativeScreenHeight() => CallStatic<int>("getNativeScreenHeight", Activity);

    public static int GetNativeScreenWidth() => CallStatic<int>("getNativeScreenWidth", Activity);

    /// <summary>
    /// Parsing is left to the type's own CreateFromJson and not to AdJson.ReadOrNull, so a change
    /// to how the policy is read belongs in QuenzaPrivacyPolicy.
    /// </summary>
    public static QuenzaPrivacyPolicy? GetPrivacyPolicy() => QuenzaPrivacyPolicy.CreateFromJson(CallStatic<string>("getPrivacyPolicy"));

    public static QadeInitializedResult? GetAdsNetworkInfo() =>
        QadeInitializedResult.CreateFromJson(CallStatic<string>("getAdsNetworkInfo"));

    public static bool ShowMediationDebugger() => CallStatic<bool>("showMediationDebugger");

    public static bool isAdaptiveBannersEnabled() => CallStatic<bool>("isAdaptiveBannersEnabled");

    /// <summary>Crashes the program, to test crash handling.</summary>
    public static void ForceCrash() => _helperClass?.CallStatic("forceCrash");

    public static bool DidLastSessionCrash() => CallStatic<bool>("didLastSessionCrash");

    /// <summary>
    /// Keep the result as a long. An int holds at most 2,147,483,647 milliseconds, which is just
    /// under 25 days.
    /// </summary>
    public static long TimeSinceLastCrashMs() => CallStatic<long>("timeSinceLastCrashMs");

    public static string? getAnonymousQid() => CallStatic<string>("getAnonymousQid");

    public static string? getPlayerId() => CallStatic<string>("getPlayerId", Activity);

    public static bool HasCalledSetUserConsentFalse() => CallStatic<bool>("hasCalledSetUserConsentFalse");

    /// <summary>
    /// Both dimensions are converted in one call, and the answer is a single JSON text that fills
    /// one AdSize.
    /// </summary>
    public static AdSize? ConvertAdWidthAndHeightInDpToPixels(int widthInDp, int heightInDp) =>
        AdJson.ReadOrNull<AdSize>(CallStatic<string>("convertAdWidthAndHeightInDpToPixels", Activity, widthInDp, heightInDp));

    /// <summary>Returns the screen density at which 1 dp is 1 pixel, in dots per inch.</summary>
    public static int GetDefaultScreenDensity() =>
        PlatformServices.Java.GetClass("android.util.DisplayMetrics").GetStatic<int>("DENSITY_DEFAULT");

    /// <summary>
    /// The three settings are sent together, so changing one of them means passing the other two
    /// again.
    /// </summary>
    public static void SetConsentManagementConfigAttributes(string cmpVendor, bool cmpEnable, bool cmpShouldReprompt) =>
        CallStatic("setConsentManagementConfigAttributes", cmpVendor, cmpEnable, cmpShouldReprompt);

    public static void SetShouldCollectConsent(bool shouldCollectConsent) => CallStatic("setShouldCollectConsent", shouldCollectConsent);

    public static void ResetConsent() => CallStatic("resetGDPRConsent");

    /// <summary>Makes the ad plug-in determine and apply the player's consent itself.</summary>
    public static void ApplyConsent() => CallStatic("setGDPRConsent", Activity);

    /// <summary>
    /// Calls the same plug-in function as the overload without parameters. Only the arguments tell
    /// the two apart: the activity alone, or the activity with the consent status and the GDPR
    /// flag.
    /// </summary>
    public static void ApplyConsent(string consentStatusJson, bool isSubjectToGdpr) =>
        CallStatic("setGDPRConsent", Activity, consentStatusJson, isSubjectToGdpr);

    /// <param name="timestamp">The Unix time, in milliseconds.</param>
    public static void ReportEvent(string eventName, long timestamp, IDictionary<string, object?>? attributes, bool shouldFlush)
    {
        // Null and empty attributes are treated alike: the event is not sent at all, not even its
        // name, and shouldFlush has no effect. An event that needs no details must therefore still
        // carry at least one attribute to be reported.
        if (attributes is { Count: > 0 })
        {
            CallStatic("reportEvent", eventName, timestamp, Json.Serialize(attributes), shouldFlush);
        }
    }

    /// <summary>
    /// Takes the time from Clock.Source at the moment of the call; 1.5 seconds after the start of
    /// 1970 in UTC would give 1500. Use ReportEvent to report something that happened earlier.
    /// Empty attributes suppress the event here too.
    /// </summary>
    public static void ReportEventNow(string eventName, IDictionary<string, object?> attributes, bool shouldFlush) =>
        ReportEvent(eventName, Clock.Source.GetUtcNow().ToUnixTimeMilliseconds(), attributes, shouldFlush);

    /// <summary>
    /// Expects finished JSON and passes it on unchanged, unlike ReportEvent, which serializes its
    /// dictionary itself.
    /// </summary>
    public static void InitializeAuthenticatedTrafficSolution(string configJson) => CallStatic("initializeATS", configJson);

    public static void InvalidateAuthenticatedTrafficSolutionConfiguration() => CallStatic("invalidateATSConfiguration");

    /// <summary>
    /// Only null is held back; other text is passed on without validation.
    /// </summary>
    private static void CallUnlessNull(string method, string? argument)
    {
        if (argument != null)
        {
            CallStatic(method, argument);
        }
    }
}
