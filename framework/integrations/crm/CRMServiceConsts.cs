/*
 * Gathers the fixed values that the CRM code shares: the context keys under which the game
 * supplies its settings, the backend's routes and connection data, the gift source types and the
 * rejection codes. VrelCRMServiceApiAdapter builds its connection settings from the module name,
 * version, secret and URLs, and picks one route for each operation. CRMServiceContextDef and
 * QuenzaCRMServiceAbstract read the game's settings through the keys in Context. The const values
 * are compiled into the assemblies that use them, so those must be rebuilt after a change.
 */
using Vrelworks.Framework.Core.Infra;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.CRM;

public static class CRMServiceConsts
{
    public const string ServiceModuleName = "CRM-API";
    public const string SdkVersion = "4.9.0";

    /// <summary>The keys of the settings that the game can provide.</summary>
    public static class Context
    {
        public const string Name = "ctx/crmservice";
        /// <summary>
        /// CRMServiceContextDef.Validate fails unless this key holds a dictionary from string to
        /// ICRMServiceRedeemCode. It does not check the other keys.
        /// </summary>
        public const string KeyRedeemCodeImplementations = "redeemcodeimpl";
        public const string KeyRedeemGiftImplementation = "redeemgiftimpl";
        public const string KeyPayload = "payload";
        public const string KeyMarketingBulkGiftEnabled = "marketingBulkGiftEnabled";
        /// <summary>
        /// Needed by the services derived from QuenzaCRMServiceAbstract, whose Awake throws an
        /// exception if this value is null.
        /// </summary>
        public const string KeyQuenzaAppId = "quenzaappid";
    }

    public static class Api
    {
        public const string RedeemCode = "/redeem/code";
        public const string ClaimPromoCode = "/promo/claim";
        public const string RedeemGift = "/redeem/gift";
        public const string ValidateRedeemGift = "/redeem/gift/status";
        public const string GetUserAttributes = "/user-attributes";
        public const string FetchUserSegments = "/user-segmentation/segments";

        /// <summary>The request timeout, in seconds.</summary>
        public const float HttpTimeout = 15;

        private const string SandboxUrl = "https://trial.crm.vrelworks.example";

        /// <summary>
        /// Looked up again on each access, whereas Urls is built once when the class is
        /// initialized.
        /// </summary>
        public static string SharedSecret => Secrets.Get("crm-secret");

        /// <summary>
        /// Development, Test and Staging share the sandbox, so only Production reaches the live
        /// backend. A new environment needs its own entry here, because a lookup has no default to
        /// fall back on.
        /// </summary>
        public static IReadOnlyDictionary<Environment, string> Urls { get; } = new Dictionary<Environment, string>
        {
            [Environment.Development] = SandboxUrl,
            [Environment.Test] = SandboxUrl,
            [Environment.Staging] = SandboxUrl,
            [Environment.Production] = "https://crm.vrelworks.example/v1",
        };

        public static class RedeemGiftStatus
        {
            public const string Waiting = "WAITING";
            public const string Redeemed = "REDEEMED";
        }
    }

    /// <summary>The possible sources of gifts and promotion codes.</summary>
    public static class SourceType
    {
        public const string CSRedeem = "CS_REDEEM";
        public const string CSVIP = "CS_VIP";
        public const string MRPromo = "MR_PROMO";
        public const string WebStore = "WEB_STORE";
        public const string OfferWall = "OFFER_WALL";
        public const string MRBulk = "MR_BULK";
    }

    /// <summary>The reasons why the backend rejects a promotion code.</summary>
    public static class ErrorCodes
    {
        public const int Unknown = 1060001;
        public const int PromoNotExist = 1060211;
        public const int PromoMaxed = 1060212;
        public const int PromoNotPublished = 1060213;
        public const int PromoNotStarted = 1060214;
        public const int PromoExpired = 1060215;
        public const int AlreadyClaimed = 1060216;
        public const int WrongApp = 1060217;
        public const int ClientInCooldown = 1060218;
    }
}
