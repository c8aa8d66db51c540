using Quenza.Core.JsonUtil;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Identifies the account that already owns a login, after an attempt to attach the login to another account.</summary>
public sealed class AttachConflictDetails
{
    private static readonly JsonMapping<AttachConflictDetails> Mapping = new JsonMapping<AttachConflictDetails>("AttachConflictDetails")
        .ReadOnlyText("game_account_id", static (record, id) => record.RemotePlayerId = new Pid(id));

    public AttachConflictDetails()
    {
    }

    public AttachConflictDetails(Pid remotePlayerId) => RemotePlayerId = remotePlayerId;

    public Pid RemotePlayerId { get; set; }

    public static AttachConflictDetails? Parse(JsonReader? reader) => Mapping.Read(reader);
}
