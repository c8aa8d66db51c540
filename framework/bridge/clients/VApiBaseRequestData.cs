using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of request bodies for the studio's proxy. Identifies the game, the player and the time of the request.</summary>
/// <remarks>The time is the server's time if it is known.</remarks>
public class VApiBaseRequestData : URBaseObject
{
    public VApiBaseRequestData() => RequestTimestamp = VDateTime.UtcNow.UtcValue.ToEpochSeconds();

    public VApiBaseRequestData(string userId, string sdkVersion, string? segments = null)
        : this(
            ApplicationInfo.ApplicationId,
            ApplicationInfo.Version,
            userId,
            DeviceInfo.PlatformForRestRequests.ToRestString(),
            sdkVersion,
            segments)
    {
    }

    public VApiBaseRequestData(string appId, string appVersion, string userId, string platform, string sdkVersion, string? segments)
        : this()
    {
        AppId = appId;
        AppVersion = appVersion;
        UserId = userId;
        Platform = platform;
        SdkVersion = sdkVersion;
        Segments = segments;
    }

    [JsonProperty("requestTimestamp")]
    public long RequestTimestamp { get; set; }

    /// <summary>The request's signature.</summary>
    [JsonProperty("header", NullValueHandling = NullValueHandling.Ignore)]
    public string? Header { get; set; }

    [JsonProperty("appId")]
    public string? AppId { get; set; }

    [JsonProperty("appVersion")]
    public string? AppVersion { get; set; }

    [JsonProperty("userId")]
    public string? UserId { get; set; }

    [JsonProperty("platform")]
    public string? Platform { get; set; }

    [JsonProperty("segments", NullValueHandling = NullValueHandling.Ignore)]
    public string? Segments { get; set; }

    [JsonProperty("sdkVersion")]
    public string? SdkVersion { get; set; }

    /// <summary>Signs the request with the studio's secret. The signature also covers the given values.</summary>
    /// <param name="additionalValues">Additional values that the signature must cover at some endpoints.</param>
    public void Sign(params ReadOnlySpan<string?> additionalValues) => Header = RestUtils.CreateHeaderHash(
        Util.GetSharedSecretKey(), [AppId, AppVersion, Platform, $"{RequestTimestamp}", SdkVersion, UserId, .. additionalValues]);

    public override bool Validate(out string? errorMessage)
    {
        errorMessage = this switch
        {
            { AppId: null or "" } => "App Id is missing",
            { AppVersion: null or "" } => "App Version is missing",
            { UserId: null or "" } => "User Id is missing",
            { Platform: null or "" } => "Platform is missing",
            { SdkVersion: null or "" } => "SDK Version is missing",
            _ => null,
        };
        return errorMessage == null;
    }
}
