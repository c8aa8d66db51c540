namespace Backend;

/// <summary>
/// Connects the studio to the publisher: issues tokens for the studio's players, lists the products of its shops and checks who is allowed to buy.
/// </summary>
internal sealed class ProxyService : StudioService
{
    private const string Scheme = "Bearer ";
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromDays(1);

    private readonly SignedClaims _claims;
    private readonly StudioPlayers _players;
    private readonly Catalogue _catalogue;
    private readonly WebStoreVisitors _visitors;
    private readonly Records<Screening> _screenings;

    public ProxyService(BackendState world)
        : base(world)
    {
        _claims = new SignedClaims(world, "studio");
        _players = new StudioPlayers(world);
        _catalogue = new Catalogue(world);
        _visitors = new WebStoreVisitors(world);
        _screenings = world.Records<Screening>("screenings");
        On("POST", "get-auth-token", IssueToken);
        On("POST", "get-integration-auth-token", IssuePublisherToken);
        On("POST", "iap/store/v2", ListProducts);
        On("POST", "iap/screen", Screen);
        On("POST", "users", SaveVisitor);
    }

    private Response IssueToken(ServiceRequest call)
    {
        var request = call.Read<ProxyRequest>();
        CheckSignature(call, request);
        var expiry = World.Now + TokenLifetime;
        var claims = new Claims(request.AppId, request.UserId, expiry.ToUnixTimeSeconds());
        return Response.Json(new { status = "ok", authToken = _claims.Write(claims) });
    }

    private Response IssuePublisherToken(ServiceRequest call)
    {
        var request = call.Read<ProxyRequest>();
        CheckSignature(call, request);
        CheckToken(call, request);
        CheckPayload(request);
        return Response.Json(new
        {
            status = "ok",
            integrationAuthToken = World.Sessions.Open(_players.Of(request.UserId), StudioPlayers.Network, TokenLifetime),
        });
    }

    /// <summary>Returns the products of one store, or all products if the request does not name a store.</summary>
    private Response ListProducts(ServiceRequest call)
    {
        var request = call.Read<ProxyRequest>();
        CheckSignature(call, request, request.StoreKey ?? "");
        return Response.Json(new { status = "ok", data = new { version = _catalogue.Version, products = _catalogue.In(request.StoreKey) } });
    }

    private Response Screen(ServiceRequest call)
    {
        var request = call.Read<ProxyRequest>();
        CheckToken(call, request);
        CheckPayload(request);
        var (result, blocked) = _screenings.Find(request.UserId) ?? new Screening("allowed", []);
        return Response.Json(new { status = "ok", screenResult = result, blockedFeatures = blocked });
    }

    /// <summary>Stores the data of a player who is about to visit the web store.</summary>
    private Response SaveVisitor(ServiceRequest call)
    {
        var player = call.Read<VisitorRequest>().user_data;
        if (ReadClaims(call).sub != player.kuid)
        {
            throw new ServiceException(403, "", 10006, "The token is not that of this player.");
        }

        _visitors.Expect(_players.Of(player.kuid), player);
        return Response.Json(new { status = "ok" });
    }

    private void CheckSignature(ServiceRequest call, ProxyRequest request, params string[] additionalValues)
    {
        // Production has its own secret, and all test environments share another one.
        var isProduction = call.Request.Address.Host == "proxy.vrelworks.example";
        var secret = World.Secret(isProduction ? "proxy-secret" : "proxy-trial-secret");
        string[] signedValues =
        [
            request.AppId,
            request.AppVersion,
            request.Platform,
            $"{request.RequestTimestamp}",
            request.SdkVersion,
            request.UserId,
            .. additionalValues,
        ];
        Check(request.Header, secret, signedValues);
    }

    private void CheckToken(ServiceRequest call, ProxyRequest request)
    {
        var claims = ReadClaims(call);
        if (claims.iss != request.AppId || claims.sub != request.UserId)
        {
            throw new ServiceException(403, "", 10006, "The token is not good for this player.");
        }
    }

    private Claims ReadClaims(ServiceRequest call)
    {
        var token = call.Request.Header("Authorization");
        if (token?.StartsWith(Scheme, StringComparison.Ordinal) != true
            || token[Scheme.Length..].Split('.') is not [var head, var text, var signature]
            || _claims.Read<Claims>(head, text, signature) is not { } claims)
        {
            throw new ServiceException(403, "", 10006, "The token is missing or not from here.");
        }

        if (claims.exp <= World.Now.ToUnixTimeSeconds())
        {
            throw ServiceException.Expired();
        }

        return claims;
    }

    private void CheckPayload(ProxyRequest request)
    {
        var app = request.Payload?.AppId;
        var network = request.Payload?.NetworkId;
        if (!World.Knows(app) || network != $"{StudioPlayers.Network}")
        {
            throw ServiceException.Malformed($"The publisher knows no app '{app}' with players of the network '{network}'.");
        }
    }

    private sealed record ProxyRequest(
        string AppId,
        string AppVersion,
        string Platform,
        long RequestTimestamp,
        string SdkVersion,
        string UserId,
        string? Header = null,
        string? StoreKey = null,
        Payload? Payload = null);

    private sealed record VisitorRequest(WebStoreVisitor user_data);

    private sealed record Payload(string? AppId = null, string? NetworkId = null);

    private sealed record Claims(string iss, string sub, long exp);

    private sealed record Screening(string Result, string[] Blocked);
}
