using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>An account in the previous account system (Draft 5), converted back from an identity service account.</summary>
public sealed record Draft5Account
{
    private static readonly JsonMapping<Draft5Account> Mapping = new JsonMapping<Draft5Account>("Draft5Account")
        .Text("token", static record => record.Token, static (record, token) => record.Token = token)
        .Text("userId", static record => record.UserId, static (record, userId) => record.UserId = userId)
        .LongNumber("qid", static record => record.Id.Value, static (record, id) => record.Id = new Qid(id))
        .Text("password", static record => record.Password, static (record, password) => record.Password = password);

    public Draft5Account()
    {
    }

    public Draft5Account(string? token, string? userId, Qid qid, string? password)
    {
        Token = token;
        UserId = userId;
        Id = qid;
        Password = password;
    }

    public string? Token { get; set; }

    public string? UserId { get; set; }

    public Qid Id { get; set; }

    public string? Password { get; set; }

    public static Draft5Account? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();
}
