using System.Text.Json.Serialization;

namespace Backend;

/// <summary>Stores the players' new identifiers for "Sign in with Apple", which changed when the game moved to another publisher.</summary>
internal sealed class TransferService : StudioService
{
    private const string Scheme = "Bearer ";
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromHours(1);

    private readonly SignedClaims _claims;
    private readonly Records<Transfer[]> _transfers;

    public TransferService(BackendState world)
        : base(world)
    {
        _claims = new SignedClaims(world, "transfers");
        _transfers = world.Records<Transfer[]>("transfers");
        On("POST", "authenticate", IssueToken);
        On("POST", "get-transfers-for-user", call => CreateResponse(Authenticate(call)));
        On("POST", "complete-for-user", Complete);
    }

    private Transfer[] GetTransfers(string player) => _transfers.Find(player) ?? [];

    private Response IssueToken(ServiceRequest call)
    {
        var request = call.Read<TransferRequest>();
        var expiry = World.Now + TokenLifetime;
        var claims = new Claims(request.UserId, request.Audience, expiry.ToUnixTimeSeconds());
        return Response.Json(new { token = _claims.Write(claims) });
    }

    private Response Complete(ServiceRequest call)
    {
        var player = Authenticate(call);
        var transfers = GetTransfers(player).Select(
            static transfer => transfer.Status == "FAILED" ? transfer : transfer with { Status = "COMPLETED" });
        _transfers.Set(player, [.. transfers], player);
        return CreateResponse(player);
    }

    private Response CreateResponse(string player)
    {
        var time = Timestamp;
        var transfers = GetTransfers(player);
        string[] signedValues = [$"{time}", .. transfers.SelectMany(static transfer => new[] { transfer.OldId, transfer.NewId, transfer.Status })];
        var header = Sign(World.Secret("transfers-secret"), signedValues);
        return Response.Json(new { status = "ok", responseTimestamp = time, header, transfers });
    }

    /// <summary>Returns the player named in the request, after checking that the token belongs to them.</summary>
    private string Authenticate(ServiceRequest call)
    {
        var request = call.Read<TransferRequest>();
        var token = call.Request.Header("Authorization");
        if (token?.StartsWith(Scheme, StringComparison.Ordinal) != true
            || token[Scheme.Length..].Split('.') is not [var head, var text, var signature]
            || _claims.Read<Claims>(head, text, signature) is not { } claims
            || claims.sub != request.UserId)
        {
            throw new ServiceException(403, "", 10006, "The token is missing or not good for this player.");
        }

        if (claims.exp <= World.Now.ToUnixTimeSeconds())
        {
            throw ServiceException.Expired();
        }

        return request.UserId;
    }

    private sealed record TransferRequest(string UserId, string[]? Audience = null);

    private sealed record Claims(string sub, string[]? aud, long exp);

    private sealed record Transfer(
        [property: JsonPropertyName("oldSIWAId")] string OldId,
        [property: JsonPropertyName("newSIWAId")] string NewId,
        [property: JsonPropertyName("status")] string Status);
}
