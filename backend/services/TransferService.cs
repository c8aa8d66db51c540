using System.Text.Json.Serialization;

namespace Backend;

/// <summary>Keeps under which new identifier a player signs in with Apple since the game belongs to another publisher.</summary>
internal sealed class TransferService : StudioService
{
    private const string Scheme = "Bearer ";
    private static readonly TimeSpan Lifetime = TimeSpan.FromHours(1);

    private readonly SignedClaims _claims;
    private readonly Records<Transfer[]> _transfers;

    public TransferService(World world)
        : base(world)
    {
        (_claims, _transfers) = (new SignedClaims(world, "transfers"), world.Records<Transfer[]>("transfers"));
        On("POST", "authenticate", GiveToken);
        On("POST", "get-transfers-for-user", call => Show(Admit(call)));
        On("POST", "complete-for-user", Complete);
    }

    private Transfer[] Of(string player) => _transfers.Find(player) ?? [];

    private Answer GiveToken(Call call)
    {
        var wish = call.Read<Wish>();
        return Answer.Json(new { token = _claims.Write(new Claims(wish.UserId, wish.Audience, (World.Now + Lifetime).ToUnixTimeSeconds())) });
    }

    private Answer Complete(Call call)
    {
        var player = Admit(call);
        _transfers.Set(
            player, [.. Of(player).Select(static transfer => transfer.Status == "FAILED" ? transfer : transfer with { Status = "COMPLETED" })], player);
        return Show(player);
    }

    private Answer Show(string player)
    {
        var (time, transfers) = (Timestamp, Of(player));
        string[] signed = [$"{time}", .. transfers.SelectMany(static transfer => new[] { transfer.OldId, transfer.NewId, transfer.Status })];
        return Answer.Json(new { status = "ok", responseTimestamp = time, header = Sign(World.Secret("transfers-secret"), signed), transfers });
    }

    /// <summary>The player whose token comes along.</summary>
    private string Admit(Call call)
    {
        var wish = call.Read<Wish>();
        var token = call.Request.Header("Authorization");
        var claims = token?.StartsWith(Scheme, StringComparison.Ordinal) == true && token[Scheme.Length..].Split('.') is [var head, var text, var signature]
            ? _claims.Read<Claims>(head, text, signature)
            : null;
        return claims?.sub != wish.UserId ? throw new Refusal(403, "", 10006, "The token is missing or not good for this player.")
            : claims.exp <= World.Now.ToUnixTimeSeconds() ? throw Refusal.Expired()
            : wish.UserId;
    }

    private sealed record Wish(string UserId, string[]? Audience = null);

    private sealed record Claims(string sub, string[]? aud, long exp);

    private sealed record Transfer(
        [property: JsonPropertyName("oldSIWAId")] string OldId,
        [property: JsonPropertyName("newSIWAId")] string NewId,
        [property: JsonPropertyName("status")] string Status);
}
