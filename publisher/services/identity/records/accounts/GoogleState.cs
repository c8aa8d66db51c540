using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>The Google login of a user account.</summary>
public sealed record GoogleState
{
    private static readonly JsonMapping<GoogleState> Mapping = new JsonMapping<GoogleState>()
        .Id("qid", static record => record.Qid.Value, static (record, id) => record.Qid = new Qid(id))
        .Flag("verified", static record => record.Verified, static (record, verified) => record.Verified = verified)
        .OptionalText("name", static record => record.Name, static (record, name) => record.Name = name);

    public GoogleState()
    {
    }

    public GoogleState(bool verified, Qid qid, string? name)
    {
        Verified = verified;
        Qid = qid;
        Name = name;
    }

    public bool Verified { get; set; }

    public Qid Qid { get; set; }

    public string? Name { get; set; }

    public static GoogleState? Parse(string? text) => Mapping.Read(text);

    public static GoogleState? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
