using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>A player's account in one application.</summary>
public sealed class GameAccount : IEquatable<GameAccount>
{
    private static readonly JsonMapping<Login> LoginMapping = new JsonMapping<Login>("AccountGame.Logins")
        .Number(
            "sn_id",
            static login => (int)login.Network!.Value,
            static (login, id) => login.Network = Snid.GetOrCreateSnid(id, $"CustomSnidName{id}"))
        .Id("qid", static login => login.Id!.Value.Value, static (login, id) => login.Id = new Qid(id));

    private static readonly JsonMapping<GameAccount> Mapping = new JsonMapping<GameAccount>("AccountGame")
        .Number("app_id", static record => record.AppId, static (record, id) => record.AppId = id)
        .Id("player_id", static record => record.PlayerId.Value, static (record, id) => record.PlayerId = new Pid(id))
        .Flag("active", static record => record.Active, static (record, active) => record.Active = active)
        .Flag("created", static record => record.Created, static (record, created) => record.Created = created)
        .Text(
            "type",
            static record => AccountTypeConverter.ToString(record.Type),
            static (record, type) => record.Type = AccountTypeConverter.FromString(type))
        .Custom(
            "logins",
            static record => record.Logins == null ? null : Write(record.Logins),
            static (record, reader) => record.Logins = ReadLogins(reader) ?? record.Logins);

    public GameAccount()
    {
    }

    public GameAccount(bool active, int appId, IReadOnlyDictionary<Snid, Qid>? logins, Pid playerId, bool created, AccountType type)
    {
        Active = active;
        AppId = appId;
        Logins = logins ?? new Dictionary<Snid, Qid>();
        PlayerId = playerId;
        Created = created;
        Type = type;
    }

    public int AppId { get; set; }

    public Pid PlayerId { get; set; }

    public bool Active { get; set; }

    /// <summary>Whether the account was created by the request that returned it.</summary>
    public bool Created { get; set; }

    public AccountType Type { get; set; }

    /// <summary>The networks through which the player can sign in, and the player's ID on each network. Null means no networks.</summary>
    public IReadOnlyDictionary<Snid, Qid>? Logins { get; set; }

    public static GameAccount? Parse(string? text) => Mapping.Read(text);

    public static GameAccount? Parse(JsonReader? reader) => Mapping.Read(reader);

    public JsonFragment ToJson() => Mapping.Write(this);

    public override string ToString() => ToJson().ToString();

    public bool Equals(GameAccount? other) =>
        other != null
        && (Active, AppId, PlayerId, Created, Type) == (other.Active, other.AppId, other.PlayerId, other.Created, other.Type)
        && CollectionsUtil.SequenceEqual(Logins ?? new Dictionary<Snid, Qid>(), other.Logins ?? new Dictionary<Snid, Qid>());

    public override bool Equals(object? obj) => Equals(obj as GameAccount);

    public override int GetHashCode() => HashCode.Combine(AppId, PlayerId);

    private static JsonFragment Write(IReadOnlyDictionary<Snid, Qid> logins)
    {
        var json = new JsonFragment();
        json.ArrayBegin();
        foreach (var (network, id) in logins)
        {
            json.Write(LoginMapping.Write(new Login { Network = network, Id = id }));
        }

        json.ArrayEnd();
        return json;
    }

    private static Dictionary<Snid, Qid>? ReadLogins(JsonReader reader)
    {
        var loginList = JsonReaderUtils.ParseList(reader, LoginMapping.Read);
        if (loginList == null)
        {
            return null;
        }

        var logins = new Dictionary<Snid, Qid>();
        foreach (var login in loginList)
        {
            if (login is { Network: { } network, Id: { } id })
            {
                // A response that contains a network twice is invalid, so Add must throw an exception.
                logins.Add(network, id);
            }
        }

        return logins;
    }

    private sealed class Login
    {
        public Snid? Network { get; set; }

        public Qid? Id { get; set; }
    }
}
