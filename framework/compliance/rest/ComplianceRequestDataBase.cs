/*
 * Holds the values common to the compliance request bodies, signs them and checks that the
 * required ones are present. Some values are filled in when the object is created;
 * ComplianceRestInternal.Send adds the language, user ID, QID and segments. Sign must run after
 * that, because the hash is computed from the values present at that moment. Validate combines the
 * common check with the FindError of the derived class.
 */
using Newtonsoft.Json;
using Vrelworks.Framework.Core.Chrono;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Objects;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The data that every request to the compliance backend contains. Unknown values are sent as null.</summary>
public class ComplianceRequestDataBase : URBaseObject
{
    /// <summary>
    /// Fixed when the object is created, not when it is sent, and included in the signature.
    /// </summary>
    [JsonProperty("requestTimestamp")]
    public long RequestTimestamp { get; set; } = DateTimeUtils.GetCurrentEpochSeconds();

    /// <summary>The signature of the request.</summary>
    [JsonProperty("header")]
    public string? Header { get; set; }

    [JsonProperty("appId")]
    public string? AppId { get; set; } = ApplicationInfo.ApplicationId;

    [JsonProperty("appVersion")]
    public string? AppVersion { get; set; } = ApplicationInfo.Version;

    [JsonProperty("userId")]
    public string? UserId { get; set; }

    [JsonProperty("platform")]
    public string? Platform { get; set; } = DeviceInfo.PlatformForRestRequests.ToRestString();

    [JsonProperty("segments")]
    public string? Segments { get; set; }

    [JsonProperty("sdkVersion")]
    public string? SdkVersion { get; set; } = ComplianceServiceConsts.SdkVersion;

    [JsonProperty("language")]
    public string? Language { get; set; }

    [JsonProperty("qid")]
    public string? Qid { get; set; }

    /// <summary>
    /// Changing one of these seven values afterwards makes Header outdated until Sign is called
    /// again.
    /// </summary>
    public void Sign(string sharedSecret) => Header = RestUtils.CreateHeaderHash(
        sharedSecret, AppId, AppVersion, Language, Platform, $"{RequestTimestamp}", SdkVersion, UserId);

    /// <summary>
    /// FindError runs only if no common value is missing. A body without a user ID and without an
    /// e-mail address therefore reports just "Missing UserId".
    /// </summary>
    public override bool Validate(out string? errorMessage)
    {
        errorMessage = DescribeMissingValue() ?? FindError();
        return errorMessage == null;
    }

    /// <summary>
    /// Reports the first gap in the order of the array and treats an empty string like null. Qid
    /// and Segments are not listed, so they may stay null.
    /// </summary>
    private string? DescribeMissingValue()
    {
        (string Name, string? Value)[] requiredValues =
        [
            ("AppId", AppId),
            ("AppVersion", AppVersion),
            ("UserId", UserId),
            ("Platform", Platform),
            ("SdkVersion", SdkVersion),
            ("Language", Language),
        ];
        foreach (var (name, value) in requiredValues)
        {
            if (string.IsNullOrEmpty(value))
            {
                return "Missing " + name;
            }
        }

        return null;
    }

    /// <summary>Returns an error message if a property of the derived class is invalid, otherwise null.</summary>
    protected virtual string? FindError() => null;
}
