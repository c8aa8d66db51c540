using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The Apple login of a user account.</summary>
public sealed record SiwaState
{
    private static readonly JsonMapping<SiwaState> Mapping = new JsonMapping<SiwaState>("SiwaState")
        .Id("qid", static record => record.Id.Value, static (record, id) => record.Id = new Qid(id))
        .Flag("verified", static record => record.Verified, static (record, verified) => record.Verified = verified)
        .OptionalText("name", static record => record.Name, static (record, name) => record.Name = name)
        .OptionalText("access_token", static record => record.AccessToken, static (record, token) => record.AccessToken = token)
        .OptionalText("refresh_token", static record => record.RefreshToken, static (record, token) => record.RefreshToken = token);

    public SiwaState()
    {
    }

    public SiwaState(bool verified, Qid qid, string? name, string? accessToken, string? refreshToken)
    {
        Verified = verified;
        Id = qid;
        Name = name;
        AccessToken = accessToken;
        RefreshToken = refreshToken;
    }

    public bool Verified { get; set; }

    public Qid Id { get; set; }

    public string? Name { get; set; }

    public string? AccessToken { get; set; }

    public string? RefreshToken { get; set; }

    public static SiwaState? Parse(string? text) => Mapping.Read(text);

    public static SiwaState? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
