using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Core.Infra;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>URLs, timeouts (in seconds) and IDs for the services of the publisher and the studio.</summary>
public static class VQH4CommonConsts
{
    public const string SdkVersion = "1.9.0";
    public const string ServiceModuleName = "QH4";

    public static class Context
    {
        public const string Name = "ctx/qh4";
        public const string KeyQuenzaAppId = "QuenzaAppId";
    }

    public static class Token
    {
        /// <summary>How long before its actual expiry a token is treated as expired, in seconds.</summary>
        public const int ExpirationToleranceInSeconds = 300;
    }

    /// <summary>The URLs, paths and timeouts of the publisher's web services.</summary>
    public static class QApi
    {
        public const string BaseUrl = "https://api-global.quenza.example";
        public const string BaseInternalUrl = "https://api-internal.quenza.example";
        public const string PathLocationIp = "/location/ip";
        public const string PathLocationQidsMap = "/qids/map";
        public const string PathTrackLogEncryptAssociate = "/track/logEncryptAssociate";
        public const string PathTrackEvents = "/track/events";
        public const string PathMessagingChannelMessage = "/messaging/v1/app/${app-id}/channel/email/id/${qid}";
        public const string PathMessagingChannelConsentV2 = "/messaging/v1/app/${app-id}/channel/email/consent_v2";
        public const string PathMessagingChannelOptOuts = "/messaging/v1/app/${app-id}/channel/email/id/${qid}/optouts";
        public const float HttpTimeout = 20;
        public const float HttpShortTimeout = 3;
        public const int JwtTokenExpireInSeconds = 86_400;
    }

    /// <summary>The URLs, paths and timeouts of the studio's proxy for the publisher's services.</summary>
    public static class VApi
    {
        public const string BaseUrlSandbox = "https://trial.proxy.vrelworks.example";
        public const string BaseUrlProduction = "https://proxy.vrelworks.example";
        public const string PathPostGetAuthToken = "/get-auth-token";
        public const string PathPostGetIntegrationAuthToken = "/get-integration-auth-token";
        public const string PathPostGetTemporarySaveUserData = "/users";
        public const string PathPostIAPScreen = "/iap/screen";
        public const string PathPostGetCatalogData = "/iap/store/v2";
        public const float HttpTimeout = 20;
        public const float HttpShortTimeout = 5;
        public const int JwtTokenExpireInSeconds = 86_400;
        public const string PersistencyVJwtTokenKey = "VJWT_TOKEN_KEY";
        public const string PersistencyQJwtTokenKey = "QJWT_TOKEN_KEY";
        public const string TargetStudioQuenza = "quenza";
        public const string TargetStudioHFour = "hfour";
        public const string TargetStudioGeneric = "generic";
        public const string TargetPathPallix = "pallix";
        public const string TargetPathWebstore = "webstore";

        /// <summary>The backends for which tokens are requested.</summary>
        public static readonly IReadOnlyList<string> DefaultTargets = [TargetStudioGeneric];

        public static string SharedSecretProd => Secrets.Get("proxy-secret");

        public static string SharedSecretSandbox => Secrets.Get("proxy-trial-secret");
    }

    /// <summary>The IDs of the studio's and the publisher's player networks. A player has a different ID in each network.</summary>
    [SuppressMessage("Naming", "CA1724:Type names should not match namespaces", Justification = "The class is named after the ID.")]
    public static class Qid
    {
        public const int NetworkIdVrelworks = 50;
        public const int NetworkIdQuenza = 18;
    }
}
