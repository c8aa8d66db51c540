using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Core.Network.Rest.Request;

/// <summary>The data that every signed request contains. It precedes the request's own values in the JSON.</summary>
public abstract class RestBaseRequest : VXObj
{
    private const int CommonDataOrder = -2;

    /// <summary>The time at which the request was created, in Unix seconds.</summary>
    [JsonProperty(Order = CommonDataOrder)]
    public long requestTimestamp = DateTimeUtils.GetCurrentEpochSeconds();

    /// <summary>The signature of the request. The service sets it before it sends the request.</summary>
    [JsonProperty(Order = CommonDataOrder)]
    public string? header;

    [JsonProperty(Order = CommonDataOrder)]
    public string? appId;

    [JsonProperty(Order = CommonDataOrder)]
    public string? appVersion;

    [JsonProperty(Order = CommonDataOrder)]
    public string? userId;

    [JsonProperty(Order = CommonDataOrder)]
    public string? platform;

    [JsonProperty(Order = CommonDataOrder)]
    public string? segments;

    [JsonProperty(Order = CommonDataOrder)]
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
        this.appId = appId;
        this.appVersion = appVersion;
        this.userId = userId;
        this.platform = platform;
        this.sdkVersion = sdkVersion;
        this.segments = segments;
    }

    /// <summary>Returns whether all values except the segments and the signature are set.</summary>
    public override bool Validate() =>
        !string.IsNullOrEmpty(appId)
        && !string.IsNullOrEmpty(appVersion)
        && !string.IsNullOrEmpty(userId)
        && !string.IsNullOrEmpty(platform)
        && !string.IsNullOrEmpty(sdkVersion);
}
