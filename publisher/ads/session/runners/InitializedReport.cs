using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>Reports the configuration of the current session to the publisher.</summary>
internal static class InitializedReport
{
    private const string EventName = "initializedConfig";

    public static void Send(string mediator, string type, string name, string sdkKey) => NativeInterface.ReportEventNow(
        EventName,
        new Dictionary<string, object?>
        {
            ["sdk.mediator"] = mediator,
            ["sdk.version"] = ClientParameters.Instance.SdkVersion,
            ["implementation"] = type,
            ["configuration"] = name,
            ["mediatorConfig"] = sdkKey,
        },
        shouldFlush: false);

    /// <param name="configuration">The configuration response from the ad servers, or null if it was not a JSON object.</param>
    public static void Send(Dictionary<string, object?>? configuration)
    {
        var type = CollectionUtil.GetString(configuration, "type", "");
        var name = CollectionUtil.GetString(configuration, "name", "");
        var mediator = "none";
        var sdkKey = "";
        if (InitializationAdsRunner.IsMediatorEnabled(configuration))
        {
            var section = CollectionUtil.GetDictionary(configuration, "qade_mediator");
            mediator = CollectionUtil.GetString(section, "mediator", "");
            if (mediator == "applovin" && Json.Deserialize(CollectionUtil.GetString(section, "context")) is Dictionary<string, object?> context)
            {
                sdkKey = CollectionUtil.GetString(CollectionUtil.GetDictionary(context, mediator), "sdk_key", "");
            }
        }

        AdLogger.Info($"{EventName}: {mediator} {type} {name} {(sdkKey.Length > 0 ? SecretMask.Mask : "")}");
        Send(mediator, type, name, sdkKey);
    }
}
