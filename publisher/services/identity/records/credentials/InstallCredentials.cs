using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The credentials that identify this installation to the service.</summary>
public sealed record InstallCredentials
{
    private static readonly JsonMapping<InstallCredentials> Mapping = new JsonMapping<InstallCredentials>("InstallCredentials")
        .Id("id", static record => record.Identifier, static (record, id) => record.Identifier = id)
        .Text("secret", static record => record.Secret, static (record, secret) => record.Secret = secret);

    public InstallCredentials()
    {
    }

    public InstallCredentials(long identifier, string? secret)
    {
        Identifier = identifier;
        Secret = secret;
    }

    public long Identifier { get; set; }

    public string? Secret { get; set; }

    public static InstallCredentials? Parse(string? text) => Mapping.Read(text);

    public static InstallCredentials? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
