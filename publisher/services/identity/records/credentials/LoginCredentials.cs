using System.Collections.ObjectModel;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The credentials that a player uses to sign in.</summary>
public sealed class LoginCredentials : IEquatable<LoginCredentials>
{
    private static readonly JsonMapping<LoginCredentials> Mapping = new JsonMapping<LoginCredentials>("LoginCredentials")
        .Text(
            "type",
            static record => record.Type.ToServiceString(),
            static (record, name) => record.Type = IdentityServiceUtils.LoginTypes.GetValueOrDefault(name))
        .OptionalText("id", static record => record.Identifier, static (record, id) => record.Identifier = id)
        .OptionalText("secret", static record => record.Secret, static (record, secret) => record.Secret = secret)
        .Custom(
            "extra",
            static record => record.ExtraMetaData == null ? null : new JsonFragment(Json.Serialize(record.ExtraMetaData)),
            static (record, reader) => record.ExtraMetaData = reader.ReadDictionary()?.AsReadOnly() ?? record.ExtraMetaData);

    public LoginCredentials()
    {
    }

    public LoginCredentials(
        AuthenticationMethod type, string? identifier, string? secret, ReadOnlyDictionary<string, object?>? extraMetaData = null)
    {
        Type = type;
        Identifier = identifier;
        Secret = secret;
        ExtraMetaData = extraMetaData;
    }

    public AuthenticationMethod Type { get; set; }

    /// <summary>The ID by which the login provider identifies the player, such as an e-mail address.</summary>
    public string? Identifier { get; set; }

    /// <summary>The token, code or password that proves the player's identity.</summary>
    public string? Secret { get; set; }

    public ReadOnlyDictionary<string, object?>? ExtraMetaData { get; set; }

    public static LoginCredentials? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();

    public bool Equals(LoginCredentials? other) =>
        other != null
        && (Type, Identifier, Secret) == (other.Type, other.Identifier, other.Secret)
        && CollectionsUtil.SameContents(ExtraMetaData, other.ExtraMetaData);

    public override bool Equals(object? obj) => Equals(obj as LoginCredentials);

    public override int GetHashCode() => HashCode.Combine(Type, Identifier, Secret);
}
