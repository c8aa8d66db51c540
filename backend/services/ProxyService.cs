namespace Backend;

/// <summary>
/// Connects the studio to the publisher: issues tokens for the studio's players, lists the products of its shops and checks who is allowed
/// to buy.
/// </summary>
internal sealed class ProxyService : StudioService
{
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromDays(1);

    private readonly SignedClaims _claims;
    private readonly StudioPlayers _players;
    private readonly Catalogue _catalogue;
    private readonly WebStoreVisitors _visitors;
    private readonly Records<Screening> _screenings;

    public ProxyService(BackendState state)
        : base(state)
    {
        _claims = new SignedClaims(state, "studio");
        _players = new StudioPlayers(state);
        _catalogue = new Catalogue(state);
        _visitors = new WebStoreVisitors(state);
        _screenings = state.Records<Screening>("screenings");
        AddOperation("POST", "get-auth-token", IssueToken);
        AddOperation("POST", "get-integration-auth-token", IssuePublisherToken);
        AddOperation("POST", "iap/store/v2", ListProducts);
        AddOperation("POST", "iap/screen", Screen);
        AddOperation("POST", "users", SaveVisitor);
    }

    private Response IssueToken(ServiceRequest call)
    {
        var request = call.ReadBody<ProxyRequest>();
        CheckSignature(call, request);
        var expiry = State.Now + TokenLifetime;
        var claims = new Claims(request.AppId, request.UserId, expiry.ToUnixTimeSeconds());
        return Response.Json(new { status = "ok", authToken = _claims.CreateToken(claims) });
    }

    private Response IssuePublisherToken(ServiceRequest call)
    {
        var request = call.ReadBody<ProxyRequest>();
        CheckSignature(call, request);
        CheckToken(call, request);
        CheckPayload(request);
        return Response.Json(new
        {
            status = "ok",
            integrationAuthToken = State.Sessions.SignIn(_players.GetOrCreate(request.UserId), StudioPlayers.NetworkId, TokenLifetime),
        });
    }

    /// <summary>Returns the products of one store, or all products if the request does not name a store.</summary>
    private Response ListProducts(ServiceRequest call)
    {
        var request = call.ReadBody<ProxyRequest>();
        CheckSignature(call, request, request.StoreKey ?? "");
        var products = _catalogue.GetProducts(request.StoreKey);
        return Response.Json(new { status = "ok", data = new { version = _catalogue.Version, products } });
    }

    private Response Screen(ServiceRequest call)
    {
        var request = call.ReadBody<ProxyRequest>();
        CheckToken(call, request);
        CheckPayload(request);
        var (result, blocked) = _screenings.Find(request.UserId) ?? new Screening("allowed", []);
        return Response.Json(new { status = "ok", screenResult = result, blockedFeatures = blocked });
    }

    /// <summary>Stores the data of a player who is about to visit the web store.</summary>
    private Response SaveVisitor(ServiceRequest call)
    {
        var player = call.ReadBody<VisitorRequest>().user_data;
        if (ReadClaims(call).sub != player.kuid)
        {
            throw ServiceException.AccessDenied("The token belongs to another player.");
        }

        _visitors.Announce(_players.GetOrCreate(player.kuid), player);
        return Response.Json(new { status = "ok" });
    }

    private void CheckSignature(ServiceRequest call, ProxyRequest request, params string[] additionalValues)
    {
        // Production has its own secret, and all test environments share another one.
        var isProduction = call.Request.Url.Host == "proxy.vrelworks.example";
        var secret = State.Secret(isProduction ? "proxy-secret" : "proxy-trial-secret");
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
        CheckSignature(request.Header, secret, signedValues);
    }

    private void CheckToken(ServiceRequest call, ProxyRequest request)
    {
        var claims = ReadClaims(call);
        if (claims.iss != request.AppId || claims.sub != request.UserId)
        {
            throw ServiceException.AccessDenied("The token belongs to another player.");
        }
    }

    private Claims ReadClaims(ServiceRequest call)
    {
        if (_claims.ReadToken<Claims>(call.Request.GetBearerToken()) is not { } claims)
        {
            throw ServiceException.AccessDenied("The token is missing or invalid.");
        }

        if (claims.exp <= State.Now.ToUnixTimeSeconds())
        {
            throw ServiceException.SessionExpired();
        }

        return claims;
    }

    private void CheckPayload(ProxyRequest request)
    {
        var app = request.Payload?.AppId;
        var network = request.Payload?.NetworkId;
        if (!State.IsKnownApp(app) || network != $"{StudioPlayers.NetworkId}")
        {
            throw ServiceException.Malformed($"The publisher does not know the app '{app}' or the network '{network}'.");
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
