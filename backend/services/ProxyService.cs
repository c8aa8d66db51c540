namespace Backend;

/// <summary>The studio's way to the publisher: tokens for players whom the studio knows, what its shops sell, and who may buy.</summary>
internal sealed class ProxyService : StudioService
{
    private const string Scheme = "Bearer ";
    private static readonly TimeSpan Lifetime = TimeSpan.FromDays(1);

    private readonly SignedClaims _claims;
    private readonly StudioPlayers _players;
    private readonly Catalogue _catalogue;
    private readonly WebStoreVisitors _visitors;
    private readonly Records<Screening> _screenings;

    public ProxyService(World world)
        : base(world)
    {
        _claims = new SignedClaims(world, "studio");
        _players = new StudioPlayers(world);
        _catalogue = new Catalogue(world);
        _visitors = new WebStoreVisitors(world);
        _screenings = world.Records<Screening>("screenings");
        On("POST", "get-auth-token", GiveToken);
        On("POST", "get-integration-auth-token", GivePublisherToken);
        On("POST", "iap/store/v2", ListProducts);
        On("POST", "iap/screen", Screen);
        On("POST", "users", Announce);
    }

    private Answer GiveToken(Call call)
    {
        var wish = call.Read<Wish>();
        CheckSignature(call, wish);
        return Answer.Json(new { status = "ok", authToken = _claims.Write(new Claims(wish.AppId, wish.UserId, (World.Now + Lifetime).ToUnixTimeSeconds())) });
    }

    private Answer GivePublisherToken(Call call)
    {
        var wish = call.Read<Wish>();
        CheckSignature(call, wish);
        CheckToken(call, wish);
        CheckPayload(wish);
        return Answer.Json(new
        {
            status = "ok",
            integrationAuthToken = World.Sessions.Open(_players.Of(wish.UserId), StudioPlayers.Network, Lifetime),
        });
    }

    /// <summary>All products, or those that one store sells.</summary>
    private Answer ListProducts(Call call)
    {
        var wish = call.Read<Wish>();
        CheckSignature(call, wish, wish.StoreKey ?? "");
        return Answer.Json(new { status = "ok", data = new { version = _catalogue.Version, products = _catalogue.In(wish.StoreKey) } });
    }

    private Answer Screen(Call call)
    {
        var wish = call.Read<Wish>();
        CheckToken(call, wish);
        CheckPayload(wish);
        var (result, blocked) = _screenings.Find(wish.UserId) ?? new Screening("allowed", []);
        return Answer.Json(new { status = "ok", screenResult = result, blockedFeatures = blocked });
    }

    /// <summary>Hears of a player who is going to the web store.</summary>
    private Answer Announce(Call call)
    {
        var player = call.Read<Announcement>().user_data;
        if (ClaimsOf(call).sub != player.kuid)
        {
            throw new Refusal(403, "", 10006, "The token is not that of this player.");
        }

        _visitors.Expect(_players.Of(player.kuid), player);
        return Answer.Json(new { status = "ok" });
    }

    private void CheckSignature(Call call, Wish wish, params string[] more)
    {
        // Players have one secret, all trial environments share another.
        var secret = World.Secret(call.Request.Address.Host == "proxy.vrelworks.example" ? "proxy-secret" : "proxy-trial-secret");
        Check(wish.Header, secret, [wish.AppId, wish.AppVersion, wish.Platform, $"{wish.RequestTimestamp}", wish.SdkVersion, wish.UserId, .. more]);
    }

    private void CheckToken(Call call, Wish wish)
    {
        var claims = ClaimsOf(call);
        if ((claims.iss, claims.sub) != (wish.AppId, wish.UserId))
        {
            throw new Refusal(403, "", 10006, "The token is not good for this player.");
        }
    }

    private Claims ClaimsOf(Call call)
    {
        var token = call.Request.Header("Authorization");
        var claims = token?.StartsWith(Scheme, StringComparison.Ordinal) == true && token[Scheme.Length..].Split('.') is [var head, var text, var signature]
            ? _claims.Read<Claims>(head, text, signature)
            : null;
        return claims == null ? throw new Refusal(403, "", 10006, "The token is missing or not from here.")
            : claims.exp <= World.Now.ToUnixTimeSeconds() ? throw Refusal.Expired()
            : claims;
    }

    private void CheckPayload(Wish wish)
    {
        if (!World.Knows(wish.Payload?.AppId) || wish.Payload!.NetworkId != $"{StudioPlayers.Network}")
        {
            throw Refusal.Malformed($"The publisher knows no app '{wish.Payload?.AppId}' with players of the network '{wish.Payload?.NetworkId}'.");
        }
    }

    private sealed record Wish(
        string AppId,
        string AppVersion,
        string Platform,
        long RequestTimestamp,
        string SdkVersion,
        string UserId,
        string? Header = null,
        string? StoreKey = null,
        Payload? Payload = null);

    private sealed record Announcement(WebStoreVisitor user_data);

    private sealed record Payload(string? AppId = null, string? NetworkId = null);

    private sealed record Claims(string iss, string sub, long exp);

    private sealed record Screening(string Result, string[] Blocked);
}
