/*
 * Defines the JSON payload that describes a player and the running app to the web store, along
 * with a request and response type for the temporary user data call. TemporaryUserData is the root
 * and nests UserData, which holds the wallet, and ClientData, which can fill itself from the
 * running app. The JsonProperty names form the contract with the receiver, so C# members can be
 * renamed without changing the JSON.
 */
using System.Globalization;
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>The data about a player that is sent to the web store before the store opens.</summary>
public class TemporaryUserData(UserData userData, ClientData clientData, IReadOnlyList<string> target) : URBaseObject
{
    [JsonProperty("user_data")]
    public UserData UserData => userData;

    [JsonProperty("client_data")]
    public ClientData ClientData => clientData;

    [JsonProperty("target")]
    public IReadOnlyList<string> Target => target;
}

/// <summary>
/// The cloudQid parameter comes last although its property is second. Four parameters are strings,
/// so swapped arguments would still compile; check the order at each call.
/// </summary>
public class UserData(string qid, string korvaneId, string playerName, WalletItem[] wallet, string cloudQid)
{
    [JsonProperty("qid")]
    public string Qid => qid;

    [JsonProperty("cloud_qid")]
    public string CloudQid => cloudQid;

    /// <summary>
    /// The JSON name differs from the property name here by more than its casing.
    /// </summary>
    [JsonProperty("kuid")]
    public string KorvaneId => korvaneId;

    [JsonProperty("wallet")]
    public WalletItem[] Wallet => wallet;

    [JsonProperty("player_name")]
    public string PlayerName => playerName;
}

/// <summary>
/// The amount is text, so whoever creates the item decides how the number is formatted.
/// </summary>
public class WalletItem(string key, string amount, string currencyName)
{
    [JsonProperty("key")]
    public string Key => key;

    [JsonProperty("amount")]
    public string Amount => amount;

    [JsonProperty("currency_name")]
    public string CurrencyName => currencyName;
}

public class ClientData(
    string appId,
    string appBundleId,
    string appVersion,
    string platform,
    string iapSdkVersion,
    string crmSdkVersion,
    string sessionId,
    string sessionTime)
{
    /// <summary>
    /// Takes a snapshot: the session index and time are read once, here, and do not advance
    /// afterwards. Create a new instance when current values are needed. The invariant culture
    /// keeps the number format independent of the device's language, so a fraction would be written
    /// with a point and not a comma.
    /// </summary>
    public ClientData()
        : this(
            ApplicationInfo.ApplicationId,
            ApplicationInfo.BundleIdentifier,
            ApplicationInfo.Version,
            DeviceInfo.Platform.ToQWebStorePlatform(),
            iapSdkVersion: "1.0.0",
            crmSdkVersion: "4.9.0",
            VA.GetSessionIndex().ToString(CultureInfo.InvariantCulture),
            VA.GetSessionTime().ToString(CultureInfo.InvariantCulture))
    {
    }

    [JsonProperty("app_id")]
    public string AppId => appId;

    [JsonProperty("app_bundle_id")]
    public string AppBundleId => appBundleId;

    [JsonProperty("app_version")]
    public string AppVersion => appVersion;

    [JsonProperty("platform")]
    public string Platform => platform;

    [JsonProperty("iap_sdk_version")]
    public string IapSdkVersion => iapSdkVersion;

    [JsonProperty("crm_sdk_version")]
    public string CrmSdkVersion => crmSdkVersion;

    [JsonProperty("session_id")]
    public string SessionId => sessionId;

    [JsonProperty("session_time")]
    public string SessionTime => sessionTime;
}

/// <summary>
/// Contributes only the endpoint path; everything else comes from the base class.
/// </summary>
public class VPostTemporaryUserDataRequest : VApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.VApi.PathPostGetTemporarySaveUserData;
}

public class VTemporaryUserResponse : VApiBaseResponse;
