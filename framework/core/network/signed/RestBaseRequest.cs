using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Core.Network.Rest.Request;

/// <summary>What every signed request tells of the game and its player. These values stand before those of the request itself.</summary>
public abstract class RestBaseRequest : VXObj
{
    private const int First = -2;

    /// <summary>When the request was made, in Unix seconds.</summary>
    [JsonProperty(Order = First)]
    public long requestTimestamp = DateTimeUtils.GetCurrentEpochSeconds();

    /// <summary>The signature, which the service fills in before it sends.</summary>
    [JsonProperty(Order = First)]
    public string? header;

    [JsonProperty(Order = First)]
    public string? appId;

    [JsonProperty(Order = First)]
    public string? appVersion;

    [JsonProperty(Order = First)]
    public string? userId;

    [JsonProperty(Order = First)]
    public string? platform;

    [JsonProperty(Order = First)]
    public string? segments;

    [JsonProperty(Order = First)]
    public string? sdkVersion;

    protected RestBaseRequest()
    {
    }

    protected RestBaseRequest(string? userId, string? sdkVersion, string? segments)
        : this(
            ApplicationInfo.ApplicationId, ApplicationInfo.Version, userId, DeviceInfo.PlatformForRestRequests.ToRestString(), sdkVersion, segments)
    {
    }

    protected RestBaseRequest(string? appId, string? appVersion, string? userId, string? platform, string? sdkVersion, string? segments)
    {
        (this.appId, this.appVersion, this.userId) = (appId, appVersion, userId);
        (this.platform, this.sdkVersion, this.segments) = (platform, sdkVersion, segments);
    }

    /// <summary>Whether all but the segments and the signature are there.</summary>
    public override bool Validate() =>
        !string.IsNullOrEmpty(appId)
        && !string.IsNullOrEmpty(appVersion)
        && !string.IsNullOrEmpty(userId)
        && !string.IsNullOrEmpty(platform)
        && !string.IsNullOrEmpty(sdkVersion);
}
