/*
 * Lets developer tools read and change the backend's state while it runs. The constructor
 * registers each operation as a lambda over the shared BackendState, so a change to the faults,
 * clock, sessions or records goes straight to that object and no copy is kept here. Changes with
 * nothing to report go through RunAndRespond, and the other operations return their data as JSON.
 */
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Lets developers control the backend: its faults, clock, database and tokens. Without developer access, the service offers no operations.
/// </summary>
internal sealed class ControlService : Service
{
    public ControlService(BackendState state)
        : base(state)
    {
        // Access is checked once, at construction. Without it the route table stays empty, so the
        // handlers below need no check of their own.
        if (!state.HasDeveloperAccess)
        {
            return;
        }

        AddOperation("GET", "faults", _ => Response.Json(state.Faults.All));
        // The body is read inside the action, so if reading it throws, no fault is added and
        // "true" is not returned.
        AddOperation("POST", "faults", request => RunAndRespond(() => state.Faults.Add(request.ReadBody<Fault>())));
        AddOperation("DELETE", "faults", _ => RunAndRespond(state.Faults.Clear));

        AddOperation("GET", "clock", _ => Response.Json(new { now = state.Now }));
        AddOperation("PUT", "clock", request => RunAndRespond(() => state.Now = request.ReadBody<ClockRequest>().Now));

        // Creates a new player if the request does not name one.
        AddOperation("POST", "tokens", request =>
        {
            var body = request.ReadBody<TokenRequest>();
            var player = body.Player ?? BackendState.CreateNumericId();
            // The player ID is returned with the token because the caller cannot know an ID that
            // was just created. A body that sets no fields gives a new player a token for 86,400
            // seconds, which is one day.
            return Response.Json(new { player, token = state.Sessions.SignIn(player, body.Network, TimeSpan.FromSeconds(body.Seconds)) });
        });

        // The stored data: the number of records of each player, and all records by kind and ID.
        AddOperation("GET", "players", _ => Response.Json(state.Database.CountRecordsBy("owner")));
        AddOperation("POST", "players/{player}/expire", request => RunAndRespond(() => state.Sessions.Expire(request["player"])));
        AddOperation("DELETE", "players/{player}", request => RunAndRespond(() => state.DeletePlayerData(request["player"])));
        AddOperation("DELETE", "players", _ => RunAndRespond(state.DeleteAllData));
        AddOperation("GET", "records", _ => Response.Json(state.Database.CountRecordsBy("kind")));
        // The kind is bound as a parameter instead of being put into the SQL text. The value
        // column holds JSON text, which is parsed so that it appears as nested JSON and not as an
        // escaped string.
        AddOperation("GET", "records/{kind}", request => Response.Json(state.Database.Query(
            "select id, owner, value from records where kind = ?1 order by number",
            static row => new { id = row.GetString(0), owner = row.GetString(1), value = JsonNode.Parse(row.GetString(2)) },
            request["kind"])));
        AddOperation("PUT", "records/{kind}/{id}", request => RunAndRespond(() =>
        {
            var records = state.Records<JsonNode>(request["kind"]);
            // Without an owner in the query string, the record gets an empty owner, so a search by
            // a player's ID does not return it.
            records.Set(request["id"], request.ReadBody<JsonNode>(), request.GetQueryParameter("owner") ?? "");
        }));
        AddOperation("DELETE", "records/{kind}/{id}", request =>
            Response.Json(state.Records<JsonNode>(request["kind"]).Remove(request["id"])));
    }

    protected override JsonSerializerOptions JsonOptions => SerializerOptions.CamelCase;

    public override Response CreateErrorResponse(ServiceException exception) => Response.Text(exception.Message, exception.Status);

    public override string? FindPlayerId(Request request) => null;

    /// <summary>Runs an action and returns the response "true".</summary>
    private static Response RunAndRespond(Action action)
    {
        action();
        return Response.Json(true);
    }

    private sealed record ClockRequest(DateTimeOffset Now);

    private sealed record TokenRequest(long? Player = null, int Network = 47, double Seconds = 86_400);
}
