using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <summary>The session configuration, as received from the ad servers.</summary>
public class InitializationConfiguration(string? name, Dictionary<string, object?>? configurations)
{
    private const string DefaultName = "Native";

    public string Name { get; } = string.IsNullOrEmpty(name) ? DefaultName : name;

    public Dictionary<string, object?>? Configurations => configurations;

    public static InitializationConfiguration GetEmptyNativeConfiguration() => new(DefaultName, []);

    /// <summary>Returns the value of a key, or the default value if the key is missing or its value cannot be converted.</summary>
    public T? GetConfig<T>(string key, T? defaultValue)
    {
        var entry = CollectionUtil.GetObject(Configurations, key);
        return CollectionUtil.ConvertValue<T>(entry, throwOnError: false, out var value) ? value : defaultValue;
    }

    public override string ToString() => $"name = {Name} Configurations = {Json.Serialize(Configurations)}";
}

/// <summary>The settings for identifying the player to ad networks, including the hashes of the player's e-mail address.</summary>
public class AuthenticatedTrafficSolutionConfiguration(
    bool? enabled, string? configId, string? emailSha1, string? emailSha256, string? emailMd5)
{
    public bool Enabled { get; } = enabled ?? false;

    public string? ConfigId => configId;

    public string? EmailSha1 => emailSha1;

    public string? EmailSha256 => emailSha256;

    public string? EmailMd5 => emailMd5;

    public string ToJson() => Json.Serialize(new OrderedDictionary<string, object?>
    {
        ["enabled"] = Enabled,
        ["configId"] = ConfigId,
        ["email_sha1"] = EmailSha1,
        ["email_sha256"] = EmailSha256,
        ["email_md5"] = EmailMd5,
    });
}
