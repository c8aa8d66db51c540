/*
 * Registers the studio's proxy operations, which rely on two checks: a signature over the
 * request's values and a bearer token. A client first calls get-auth-token with a signed request,
 * and then presents the token it received to get a publisher session, be screened or register for
 * the web store. Listing products needs only the signature. StudioPlayers translates the studio's
 * user ID wherever the publisher's ID is needed.
 */
namespace Backend;

/// <summary>
/// Connects the studio to the publisher: issues tokens for the studio's players, lists the products of its shops and checks who is allowed
/// to buy.
/// </summary>
internal sealed class ProxyService : StudioService
{
    /// <summary>
    /// Applies both to the studio's own tokens and to the publisher sessions that are created in
    /// exchange for them.
    /// </summary>
    private static readonly TimeSpan TokenLifetime = TimeSpan.FromDays(1);

    private readonly TokenSigner _tokenSigner;
    private readonly StudioPlayers _players;
    private readonly Catalogue _catalogue;
    private readonly WebStoreVisitors _visitors;
    private readonly Records<Screening> _screenings;

    public ProxyService(BackendState state)
        : base(state)
    {
        _tokenSigner = new TokenSigner(state, "studio");
        _players = new StudioPlayers(state);
        _catalogue = new Catalogue(state);
        _visitors = new WebStoreVisitors(state);
        _screenings = state.Records<Screening>("screenings");
        AddOperation("POST", "get-auth-token", IssueToken);
        AddOperation("POST", "get-integration-auth-token", IssuePublisherToken);
        AddOperation("POST", "iap/store/v2", ListProducts);
        AddOperation("POST", "iap/screen", ScreenPlayer);
        AddOperation("POST", "users", SaveVisitor);
    }

    private Response IssueToken(ServiceRequest request)
    {
        var body = request.ReadBody<ProxyRequest>();
        CheckSignature(request, body);
        var expiry = State.Now + TokenLifetime;
        var claims = new Claims(body.AppId, body.UserId, expiry.ToUnixTimeSeconds());
        return Response.Json(new { status = "ok", authToken = _tokenSigner.CreateToken(claims) });
    }

    /// <summary>
    /// All three checks come before GetOrCreate, so a rejected request neither creates a publisher
    /// player nor signs one in.
    /// </summary>
    private Response IssuePublisherToken(ServiceRequest request)
    {
        var body = request.ReadBody<ProxyRequest>();
        CheckSignature(request, body);
        CheckToken(request, body);
        RequireKnownAppAndNetwork(body);
        return Response.Json(new
        {
            status = "ok",
            integrationAuthToken = State.Sessions.SignIn(_players.GetOrCreate(body.UserId), StudioPlayers.NetworkId, TokenLifetime),
        });
    }

    /// <summary>Returns the products of one store, or all products if the request does not name a store.</summary>
    private Response ListProducts(ServiceRequest request)
    {
        var body = request.ReadBody<ProxyRequest>();
        // The store key is signed as an additional last value, with an empty string in its place
        // if it is missing. The catalogue gets the original null, which selects all products.
        CheckSignature(request, body, body.StoreKey ?? "");
        var products = _catalogue.GetProducts(body.StoreKey);
        return Response.Json(new { status = "ok", data = new { version = _catalogue.Version, products } });
    }

    private Response ScreenPlayer(ServiceRequest request)
    {
        var body = request.ReadBody<ProxyRequest>();
        CheckToken(request, body);
        RequireKnownAppAndNetwork(body);
        // A player without a stored screening is allowed and has no blocked features.
        var (result, blockedFeatures) = _screenings.Find(body.UserId) ?? new Screening("allowed", []);
        return Response.Json(new { status = "ok", screenResult = result, blockedFeatures });
    }

    /// <summary>Stores the name and balances of a player who is about to visit the web store.</summary>
    private Response SaveVisitor(ServiceRequest request)
    {
        var player = request.ReadBody<VisitorRequest>().user_data;
        // The body names the player itself, so its ID must match the token before anything is
        // stored under it.
        if (ReadClaims(request).sub != player.kuid)
        {
            throw ServiceException.AccessDenied("The token belongs to another player.");
        }

        _visitors.Register(_players.GetOrCreate(player.kuid), player);
        return Response.Json(new { status = "ok" });
    }

    /// <summary>
    /// Collects the values in a fixed order and passes them to the inherited overload. Most callers
    /// sign six values; ListProducts adds a seventh.
    /// </summary>
    private void CheckSignature(ServiceRequest request, ProxyRequest body, params string[] additionalValues)
    {
        // Production has its own secret, and all test environments share another one.
        var isProduction = request.HttpRequest.Url.Host == "proxy.vrelworks.example";
        var secret = State.GetSecret(isProduction ? "proxy-secret" : "proxy-trial-secret");
        string[] signedValues =
        [
            body.AppId,
            body.AppVersion,
            body.Platform,
            $"{body.RequestTimestamp}",
            body.SdkVersion,
            body.UserId,
            .. additionalValues,
        ];
        CheckSignature(body.Header, secret, signedValues);
    }

    /// <summary>
    /// Both the app and the player must match: a token issued to player "p1" in one app is rejected
    /// for "p2", and also for "p1" in another app.
    /// </summary>
    private void CheckToken(ServiceRequest request, ProxyRequest body)
    {
        var claims = ReadClaims(request);
        if (claims.iss != body.AppId || claims.sub != body.UserId)
        {
            throw ServiceException.AccessDenied("The token belongs to another player.");
        }
    }

    /// <summary>
    /// Returns the claims only of a token that can be read and has not expired. The two failures
    /// raise different exceptions, so an expired token can be told apart from an invalid one.
    /// </summary>
    private Claims ReadClaims(ServiceRequest request)
    {
        if (_tokenSigner.ReadToken<Claims>(request.HttpRequest.GetBearerToken()) is not { } claims)
        {
            throw ServiceException.AccessDenied("The token is missing or invalid.");
        }

        // The token is already expired in the second that it names: with an expiry of 1000, it is
        // accepted at 999 and rejected at 1000.
        if (claims.exp <= State.Now.ToUnixTimeSeconds())
        {
            throw ServiceException.SessionExpired();
        }

        return claims;
    }

    /// <summary>
    /// A missing payload leaves the app and the network null, and a null network fails the
    /// comparison, so the request is rejected as malformed. The network arrives as text, so the
    /// constant is formatted before comparing.
    /// </summary>
    private void RequireKnownAppAndNetwork(ProxyRequest body)
    {
        var app = body.Payload?.AppId;
        var network = body.Payload?.NetworkId;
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

    /// <summary>
    /// Uses the standard claim names of JSON Web Tokens: IssueToken puts the app's ID in "iss", the
    /// studio's user ID in "sub" and the expiry in Unix seconds in "exp".
    /// </summary>
    private sealed record Claims(string iss, string sub, long exp);

    /// <summary>
    /// ScreenPlayer deconstructs this record by position, so the order of the two values matters.
    /// </summary>
    private sealed record Screening(string Result, string[] Blocked);
}
