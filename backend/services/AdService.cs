using System.Text.Json.Nodes;

namespace Backend;

/// <summary>
/// Opens sessions for the publisher's ad engines, which show ads to everybody, and tells them how to run. A developer sets another configuration as the
/// record "ad configuration/here".
/// </summary>
internal sealed class AdService : OpenGatewayService
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromHours(1);

    /// <summary>The ad networks by the ids under which the consent platform knows them.</summary>
    private static readonly (string Id, string Network)[] Networks =
    [
        ("hpb62D82I", "nexo"), ("jk3jF2tpw", "vungle"), ("fHczTMzX8", "applovin"), ("9dchbL797", "ironsource"), ("IEbRp3saT", "chartboost"),
        ("ykdq8J5a9MExGT", "inmobi"), ("XX-JdeS24Gxyiq", "fyber"), ("B1DLe54jui-X", "tapjoy"), ("ax0Nljnj2szF_r", "facebook"), ("S1_9Vsuj-Q", "google"),
        ("VPSyZyTbYPSHpF", "mobilefuse"), ("E6AgqirYV", "mintegral"), ("ROCBK21nx", "hyprmx"), ("r7rvuoyDz", "admob"), ("IUyljv4X5", "amazon"),
        ("HWSNU_Ll1", "pangle"), ("kezxubjAS_szef", "bidmachine"),
    ];

    private readonly SignedClaims _sessions;

    public AdService(World world)
        : base(world)
    {
        _sessions = new SignedClaims(world, "ads");
        var configurations = world.Records<JsonObject>("ad configuration");
        On("POST", "session", _ => Answer.Json(new { token = _sessions.Write(new AdSession((World.Now + Lifetime).ToUnixTimeSeconds())) }));
        On("POST", "getInitConfig", call =>
        {
            Check(call.Request.Header("Authorization"));
            return Answer.Json(configurations.Find("here") ?? Configuration());
        });
        On("GET", "offer.png", static _ => new Answer(200, Picture()) { Headers = { ["Content-Type"] = "image/png" } });
    }

    /// <summary>What all get without a setting of their own.</summary>
    private static JsonObject Configuration()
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
        foreach (var (id, network) in Networks)
        {
            configuration[$"cmp_mapping_{id}"] = network;
        }

        return configuration;
    }

    private static byte[] Picture()
    {
        using var file = typeof(AdService).Assembly.GetManifestResourceStream("offer.png")!;
        using var picture = new MemoryStream();
        file.CopyTo(picture);
        return picture.ToArray();
    }

    private void Check(string? token)
    {
        if (token?.Split('.') is not [var head, var claims, var signature] || _sessions.Read<AdSession>(head, claims, signature) is not { } session)
        {
            throw new Refusal(403, "zav.auth.exception", 10006, "The ad session was not opened here.");
        }

        if (session.exp <= World.Now.ToUnixTimeSeconds())
        {
            throw Refusal.Expired();
        }
    }

    private sealed record AdSession(long exp);
}
