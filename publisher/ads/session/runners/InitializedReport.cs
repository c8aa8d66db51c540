/*
 * Turns the ad servers' configuration into one event for the publisher. InitializationAdsRunner
 * prepares a call to the dictionary overload of Send for each configuration response and invokes
 * it once the mediator SDK is initialized or the player has switched. That overload picks out the
 * type, name and mediator settings, logs them with the key masked, and hands them to the
 * four-string overload, which sends the event.
 */
using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>Reports the configuration of the current session to the publisher.</summary>
internal static class InitializedReport
{
    private const string EventName = "initializedConfig";

    public static void Send(string mediator, string configurationType, string configurationName, string sdkKey) =>
        NativeInterface.ReportEventNow(
            EventName,
            new Dictionary<string, object?>
            {
                ["sdk.mediator"] = mediator,
                ["sdk.version"] = ClientParameters.Instance.SdkVersion,
                ["implementation"] = configurationType,
                ["configuration"] = configurationName,
                ["mediatorConfig"] = sdkKey,
            },
            shouldFlush: false);

    /// <param name="configuration">The configuration response from the ad servers, or null if it was not a JSON object.</param>
    public static void Send(Dictionary<string, object?>? configuration)
    {
        var configurationType = CollectionUtil.GetString(configuration, "type", "");
        var configurationName = CollectionUtil.GetString(configuration, "name", "");
        var mediator = "none";
        var sdkKey = "";
        // The mediator stays "none" only if the servers disable mediation. If it is enabled but no
        // mediator is named, an empty string is reported instead.
        if (InitializationAdsRunner.IsMediatorEnabled(configuration))
        {
            var mediatorSettings = CollectionUtil.GetDictionary(configuration, "qade_mediator");
            mediator = CollectionUtil.GetString(mediatorSettings, "mediator", "");
            sdkKey = mediator == "applovin" ? ReadSdkKey(mediatorSettings, mediator) : "";
        }

        // An empty key stays empty in the log, so the line still shows whether a key was found.
        var loggedSdkKey = sdkKey.Length > 0 ? SecretMask.Mask : "";
        AdLogger.Info($"{EventName}: {mediator} {configurationType} {configurationName} {loggedSdkKey}");
        Send(mediator, configurationType, configurationName, sdkKey);
    }

    private static string ReadSdkKey(Dictionary<string, object?>? mediatorSettings, string mediator)
    {
        // The context is itself JSON text inside the configuration, so it needs a second parse.
        // For mediator "applovin", {"applovin":{"sdk_key":"abc"}} yields "abc".
        var contextJson = CollectionUtil.GetString(mediatorSettings, "context");
        var contextByMediator = Json.Deserialize(contextJson) as Dictionary<string, object?>;
        var mediatorContext = CollectionUtil.GetDictionary(contextByMediator, mediator);
        return CollectionUtil.GetString(mediatorContext, "sdk_key", "");
    }
}
