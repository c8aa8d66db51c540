using Quenza.Core.JsonUtil;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The Facebook login of a user account.</summary>
public sealed record FacebookState
{
    private static readonly JsonMapping<FacebookState> Mapping = new JsonMapping<FacebookState>("FacebookState")
        .Flag("verified", static record => record.Verified, static (record, verified) => record.Verified = verified)
        .OptionalText("name", static record => record.Name, static (record, name) => record.Name = name)
        .Custom("connected", static _ => null, static (_, reader) => reader.IgnoreObject());

    public FacebookState()
    {
    }

    public FacebookState(bool verified, string? name)
    {
        Verified = verified;
        Name = name;
    }

    public bool Verified { get; set; }

    public string? Name { get; set; }

    public static FacebookState? Parse(string? text) => Mapping.Read(text);

    public static FacebookState? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
