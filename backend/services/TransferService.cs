/*
 * Issues signed tokens for a player ID and uses them to guard two operations on that player's
 * stored transfers: reading them and marking them completed. A client calls "authenticate" first,
 * then sends the token as a bearer token together with the same user ID. Both guarded operations
 * end in CreateResponse, which signs the values it returns.
 */
using System.Text.Json.Serialization;

namespace Backend;

/// <summary>
/// Stores each player's old and new ID for "Sign in with Apple". Apple assigned new IDs when the game moved to another publisher.
/// </summary>
internal sealed class TransferService : StudioService
{
    /// <summary>
    /// Authenticate refuses a token at the exact second of its expiry, so one issued at 12:00:00
    /// works until 12:59:59.
    /// </summary>
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromHours(1);

    private readonly TokenSigner _tokenSigner;
    /// <summary>
    /// Holds one array per player ID, and a write replaces the whole array.
    /// </summary>
    private readonly Records<Transfer[]> _transfers;

    public TransferService(BackendState state)
        : base(state)
    {
        _tokenSigner = new TokenSigner(state, "transfers");
        _transfers = state.Records<Transfer[]>("transfers");
        AddOperation("POST", "authenticate", IssueToken);
        AddOperation("POST", "get-transfers-for-user", request => CreateResponse(Authenticate(request)));
        AddOperation("POST", "complete-for-user", CompleteTransfers);
    }

    private Transfer[] GetTransfers(string playerId) => _transfers.Find(playerId) ?? [];

    private Response IssueToken(ServiceRequest request)
    {
        var body = request.ReadBody<TransferRequest>();
        var expiry = State.Now + TokenLifetime;
        var claims = new Claims(body.UserId, body.Audience, expiry.ToUnixTimeSeconds());
        return Response.Json(new { token = _tokenSigner.CreateToken(claims) });
    }

    private Response CompleteTransfers(ServiceRequest request)
    {
        var playerId = Authenticate(request);
        // Failed transfers keep their status, and any other status becomes "COMPLETED", so
        // repeating the call changes nothing more.
        var transfers = GetTransfers(playerId).Select(
            static transfer => transfer.Status == "FAILED" ? transfer : transfer with { Status = "COMPLETED" });
        _transfers.Set(playerId, [.. transfers], owner: playerId);
        // CreateResponse reads the records again, so it must run after they are saved.
        return CreateResponse(playerId);
    }

    private Response CreateResponse(string playerId)
    {
        // Read once, so that the signed and the sent timestamp are the same.
        var timestamp = Timestamp;
        var transfers = GetTransfers(playerId);
        // The signature depends on this order. Transfers a to b (COMPLETED) and c to d (FAILED)
        // give: timestamp, a, b, COMPLETED, c, d, FAILED.
        var transferValues = transfers.SelectMany(static transfer => new[] { transfer.OldId, transfer.NewId, transfer.Status });
        string[] signedValues = [$"{timestamp}", .. transferValues];
        var header = Sign(State.GetSecret("transfers-secret"), signedValues);
        return Response.Json(new { status = "ok", responseTimestamp = timestamp, header, transfers });
    }

    /// <summary>Returns the player ID in the request, after checking that the request's token belongs to the same player.</summary>
    private string Authenticate(ServiceRequest request)
    {
        var body = request.ReadBody<TransferRequest>();
        var claims = _tokenSigner.ReadToken<Claims>(request.HttpRequest.GetBearerToken());
        if (claims == null || claims.sub != body.UserId)
        {
            throw ServiceException.AccessDenied("The token is missing or belongs to another player.");
        }

        if (claims.exp <= State.Now.ToUnixTimeSeconds())
        {
            throw ServiceException.SessionExpired();
        }

        return body.UserId;
    }

    private sealed record TransferRequest(string UserId, string[]? Audience = null);

    private sealed record Claims(string sub, string[]? aud, long exp);

    private sealed record Transfer(
        [property: JsonPropertyName("oldSIWAId")] string OldId,
        [property: JsonPropertyName("newSIWAId")] string NewId,
        [property: JsonPropertyName("status")] string Status);
}
