using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class for the data of requests about a player's IDs on other networks.</summary>
public abstract class QIdentityMigrationRequestDataBase(string userId) : URBaseObject
{
    [JsonProperty("requestTimestamp")]
    public long RequestTimestamp { get; set; } = VDateTime.UtcNow.UtcValue.ToEpochSeconds();

    /// <summary>The signature of the request.</summary>
    [JsonProperty("header")]
    public string? Header { get; set; }

    [JsonProperty("appId")]
    public string? AppId { get; set; } = ApplicationInfo.ApplicationId;

    [JsonProperty("appVersion")]
    public string? AppVersion { get; set; } = ApplicationInfo.Version;

    [JsonProperty("userId")]
    public string? UserId { get; set; } = userId;

    [JsonProperty("platform")]
    public string? Platform { get; set; } = DeviceInfo.PlatformForRestRequests.ToRestString();

    [JsonProperty("sdkVersion")]
    public string? SdkVersion { get; set; } = "1.0.0";

    public override bool Validate(out string? errorMessage)
    {
        errorMessage = this switch
        {
            { AppId: null or "" } => "Missing AppId",
            { AppVersion: null or "" } => "Missing AppVersion",
            { UserId: null or "" } => "Missing UserId",
            { Platform: null or "" } => "Missing Platform",
            { SdkVersion: null or "" } => "Missing SdkVersion",
            _ => null,
        };
        return errorMessage == null;
    }
}

public class VPostGetUserAuthenticationsRequestData(string userId) : QIdentityMigrationRequestDataBase(userId);

public class VPostSaveUserAuthenticationsRequestData(string userId, AuthData authData) : QIdentityMigrationRequestDataBase(userId)
{
    [JsonProperty("authType", Order = 1)]
    public string AuthType { get; } = authData.Provider;

    [JsonProperty("authId", Order = 1)]
    public string? AuthId { get; } = authData.Id;
}
