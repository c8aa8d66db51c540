using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Lets developers control the backend: its faults, clock, database and tokens. Without developer access, the service has no operations.
/// </summary>
internal sealed class ControlService : Service
{
    public ControlService(BackendState state)
        : base(state)
    {
        if (!state.HasControls)
        {
            return;
        }

        AddOperation("GET", "faults", _ => Response.Json(state.Faults.All));
        AddOperation("POST", "faults", call => Run(() => state.Faults.Add(call.ReadBody<Fault>())));
        AddOperation("DELETE", "faults", _ => Run(state.Faults.Clear));

        AddOperation("GET", "clock", _ => Response.Json(new { now = state.Now }));
        AddOperation("PUT", "clock", call => Run(() => state.Now = call.ReadBody<ClockRequest>().Now));

        // Creates a new player if the request does not name one.
        AddOperation("POST", "tokens", call =>
        {
            var request = call.ReadBody<TokenRequest>();
            var player = request.Player ?? BackendState.NewNumber();
            return Response.Json(new { player, token = state.Sessions.SignIn(player, request.Network, TimeSpan.FromSeconds(request.Seconds)) });
        });

        // The stored data: the number of records of each player, and all records by kind and ID.
        AddOperation("GET", "players", _ => Response.Json(state.Database.Count("owner")));
        AddOperation("POST", "players/{player}/expire", call => Run(() => state.Sessions.Expire(call["player"])));
        AddOperation("DELETE", "players/{player}", call => Run(() => state.DeletePlayerData(call["player"])));
        AddOperation("DELETE", "players", _ => Run(state.DeleteAllData));
        AddOperation("GET", "records", _ => Response.Json(state.Database.Count("kind")));
        AddOperation("GET", "records/{kind}", call => Response.Json(state.Database.Query(
            "select id, owner, value from records where kind = ?1 order by number",
            static row => new { id = row.GetString(0), owner = row.GetString(1), value = JsonNode.Parse(row.GetString(2)) },
            call["kind"])));
        AddOperation("PUT", "records/{kind}/{id}", call => Run(() =>
        {
            var records = state.Records<JsonNode>(call["kind"]);
            records.Set(call["id"], call.ReadBody<JsonNode>(), call.GetQuery("owner") ?? "");
        }));
        AddOperation("DELETE", "records/{kind}/{id}", call => Response.Json(state.Records<JsonNode>(call["kind"]).Remove(call["id"])));
    }

    protected override JsonSerializerOptions JsonOptions => JsonNaming.CamelCase;

    public override Response CreateErrorResponse(ServiceException exception) => Response.Text(exception.Message, exception.Status);

    public override string? FindOwner(Request request) => null;

    private static Response Run(Action action)
    {
        action();
        return Response.Json(true);
    }

    private sealed record ClockRequest(DateTimeOffset Now);

    private sealed record TokenRequest(long? Player = null, int Network = 47, double Seconds = 86_400);
}
