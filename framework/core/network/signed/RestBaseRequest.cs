using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Core.Network.Rest.Request;

/// <summary>What every signed request tells of the game and its player.</summary>
public abstract class RestBaseRequest : VXObj
{
    /// <summary>When the request was made, in Unix seconds.</summary>
    public long requestTimestamp = DateTimeUtils.GetCurrentEpochSeconds();

    /// <summary>The signature, which the service fills in before it sends.</summary>
    public string? header;
    public string? appId;
    public string? appVersion;
    public string? userId;
    public string? platform;
    public string? segments;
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
