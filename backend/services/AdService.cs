/*
 * Hands ad engines a signed session token, then accepts that token in the Authorization header in
 * return for their configuration. Each token carries its own expiry, so CheckSession needs only
 * the signer and the clock, and this class keeps no list of sessions. The offer image is served
 * without that check.
 */
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Creates sessions for the publisher's ad engines and returns their configuration. Developers can replace the configuration with the
/// record "ad configuration/here".
/// </summary>
internal sealed class AdService : PublicGatewayService
{
    private static readonly TimeSpan SessionLifetime = TimeSpan.FromHours(1);

    /// <summary>The ad networks, with the IDs that the consent platform uses for them.</summary>
    private static readonly (string Id, string Network)[] Networks =
    [
        ("hpb62D82I", "nexo"), ("jk3jF2tpw", "vungle"), ("fHczTMzX8", "applovin"), ("9dchbL797", "ironsource"), ("IEbRp3saT", "chartboost"),
        ("ykdq8J5a9MExGT", "inmobi"), ("XX-JdeS24Gxyiq", "fyber"), ("B1DLe54jui-X", "tapjoy"), ("ax0Nljnj2szF_r", "facebook"),
        ("S1_9Vsuj-Q", "google"), ("VPSyZyTbYPSHpF", "mobilefuse"), ("E6AgqirYV", "mintegral"), ("ROCBK21nx", "hyprmx"),
        ("r7rvuoyDz", "admob"), ("IUyljv4X5", "amazon"),
        ("HWSNU_Ll1", "pangle"), ("kezxubjAS_szef", "bidmachine"),
    ];

    private readonly TokenSigner _sessions;

    public AdService(BackendState state)
        : base(state)
    {
        _sessions = new TokenSigner(state, "ads");
        var configurations = state.Records<JsonObject>("ad configuration");
        AddOperation("POST", "session", _ => Response.Json(new { token = CreateSession() }));
        AddOperation("POST", "getInitConfig", request =>
        {
            // Throws before the configuration is looked up, so an invalid or expired session gets
            // none.
            CheckSession(request.HttpRequest.GetHeader("Authorization"));
            // A developer's record replaces the defaults as a whole; keys missing from it are not
            // filled in.
            return Response.Json(configurations.Find(BackendState.GlobalRecordId) ?? CreateDefaultConfiguration());
        });
        AddOperation("GET", "offer.png", static _ => new Response(200, ReadOfferImage()) { Headers = { ["Content-Type"] = "image/png" } });
    }

    private static JsonObject CreateDefaultConfiguration()
    {
        var configuration = new JsonObject
        {
            ["name"] = "farm",
            ["type"] = "native",
            ["publishingSdkLogLevel"] = "Error",
            ["publishingSdkEnabled"] = false,
            ["nativeLayerDisabled"] = false,
            ["cmp_ad_consent"] = new JsonObject { ["cmp_vendor"] = "usercentrics", ["cmp_enable"] = true, ["cmp_reprompt"] = false },
            ["qade_mediator"] = new JsonObject { ["mediator"] = "applovin", ["context"] = "{}" },
            ["qade_network_init"] = new JsonObject { ["disable_mediator"] = false },
        };
        // Adds one key per network, for example cmp_mapping_hpb62D82I with the value "nexo".
        foreach (var (id, network) in Networks)
        {
            configuration[$"cmp_mapping_{id}"] = network;
        }

        return configuration;
    }

    private static byte[] ReadOfferImage()
    {
        // The image must be embedded in this assembly under exactly this name, because the lookup
        // returns null when it finds no match.
        using var file = typeof(AdService).Assembly.GetManifestResourceStream("offer.png")!;
        using var image = new MemoryStream();
        file.CopyTo(image);
        return image.ToArray();
    }

    private string CreateSession()
    {
        var expiry = State.Now + SessionLifetime;
        return _sessions.CreateToken(new AdSession(expiry.ToUnixTimeSeconds()));
    }

    private void CheckSession(string? token)
    {
        // Null means that the token could not be read as a session. Expiry is checked separately
        // below, so that it gets its own error.
        if (_sessions.ReadToken<AdSession>(token) is not { } session)
        {
            throw ServiceException.AccessDenied("zav.auth.exception", "The token of the ad session is invalid.");
        }

        // The expiry second itself no longer counts as valid: a session created at second 1000
        // expires at 4600 and is refused from 4600 on.
        if (session.exp <= State.Now.ToUnixTimeSeconds())
        {
            throw ServiceException.SessionExpired();
        }
    }

    private sealed record AdSession(long exp);
}
