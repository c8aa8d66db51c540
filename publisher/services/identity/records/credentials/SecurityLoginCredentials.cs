using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The credentials that a player uses to pass a security challenge.</summary>
public sealed class SecurityLoginCredentials
{
    private static readonly JsonMapping<SecurityLoginCredentials> Mapping = new JsonMapping<SecurityLoginCredentials>(
        "SecurityLoginCredentials")
        .Text(
            "type",
            static record => record.Type.ToServiceString(),
            static (record, name) => record.Type = IdentityServiceUtils.SecurityChallengeLoginTypes.GetValueOrDefault(name))
        .OptionalText("id", static record => record.Identifier, static (record, id) => record.Identifier = id)
        .OptionalText("secret", static record => record.Secret, static (record, secret) => record.Secret = secret);

    public SecurityLoginCredentials()
    {
    }

    public SecurityLoginCredentials(SecurityLoginType type, string? identifier, string? secret)
    {
        Type = type;
        Identifier = identifier;
        Secret = secret;
    }

    public SecurityLoginType Type { get; set; }

    public string? Identifier { get; set; }

    public string? Secret { get; set; }

    public static SecurityLoginCredentials? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
