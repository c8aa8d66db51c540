using Quenza.Authentication;
using Quenza.Qdk.Dodarido.Dedididaza;
using Quenza.Qdk.Durezazi.Duvaz;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.IAP;
using Vrelworks.Framework.Services.Instruments;
using Vrelworks.Framework.Services.KVStore;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.Swiftmote;
using V2 = Quenza.Authentication.V2;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Vrelworks.Orchado;

/// <summary>The services of the publisher that developers can call, one to a row. All their operations come with them.</summary>
internal static class ServiceTable
{
    /// <summary>The publisher's container; none while his services do not run.</summary>
    public static Quenza.Core.Qdk? Container =>
        ServiceLocator.Instance.HasService<IQdkService>() ? ServiceLocator.Instance.GetService<IQdkService>().Qdk : null;

    public static IReadOnlyList<ServiceRow> Publisher { get; } =
    [
        new("Identities", typeof(IdentityServiceBase)),
        new("Experiments", typeof(PallixServiceBase)),
        new("Messages", typeof(MessagingServiceBase)),
        new("Privacy pins", typeof(ComplianceServiceBase)),
        new("Kept privacy pin", typeof(CompliancePinCacheBase)) { Answer = "pin" },
        new("Sign-in", typeof(V2.AuthenticationFlowBase)) { AnswersAtOnce = true, AsksPlayer = true },
        new("Older sign-in", typeof(AuthenticationFlowBase)) { AnswersAtOnce = true, AsksPlayer = true },
        new("Change of road", typeof(V2.MigrationFlowBase)) { AsksPlayer = true },
        new("Older change of road", typeof(MigrationFlowBase)) { AsksPlayer = true },
        new("Sign-in by token", typeof(JwtLoginProviderBase)) { AnswersAtOnce = true },
        new("Any request", typeof(ServiceClientBase), "SetSessionFromJwt", "Request", "SimpleRequest"),
        new("Tracking in batches", typeof(BatchedTrackServiceBase)) { AnswersAtOnce = true },
        new("Tracking at once", typeof(TrackServiceBase)) { Find = static () => Container?.Get<TrackServiceJson>(), AnswersAtOnce = true },
    ];

    /// <summary>The studio's services around those of the publisher. The first call starts those that the game does not need.</summary>
    public static IReadOnlyList<ServiceRow> Studio { get; } =
    [
        new("Player id", typeof(IQidService)) { Find = ServiceUtils.LoadDependency<IQidService, QidService>, Answer = "qid" },
        new("Tokens, products", typeof(QH4ProxyService)) { Find = ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService> },
        new("Direct sales", typeof(ICatalogService), "GetCatalog") { Find = ServiceUtils.LoadDependency<ICatalogService, CatalogService> },
        new("Who may buy", typeof(IVIAPService)) { Find = ServiceUtils.LoadDependency<IVIAPService, VIAPService> },
        new("Place", typeof(IQApiService)) { Find = ServiceUtils.LoadDependency<IQApiService, QApiService> },
        new("Policies", typeof(PolicySettings)) { Find = static () => new PolicySettings() },
        new("Letters", typeof(IQMessagingService)) { Find = ServiceUtils.LoadDependency<IQMessagingService, QMessagingService> },
        new("Statistics", typeof(IQTrackService)) { Find = ServiceUtils.LoadDependency<IQTrackService, QTrackService> },
        new("VIPs", typeof(IQVipService)) { Find = ServiceUtils.LoadDependency<IQVipService, QVipService> },
        new("Kept values", typeof(IKVStoreService)) { Find = ServiceUtils.LoadDependency<IKVStoreService, KVStoreService>, AnswersInCallbacks = true },
        new("Moderation", typeof(ISwiftmoteService)) { Find = ServiceUtils.LoadDependency<ISwiftmoteService, SwiftmoteService>, AnswersInCallbacks = true },
        new("Codes, gifts", typeof(ICRMService)) { Find = ServiceUtils.LoadDependency<ICRMService, CRMService>, AnswersInCallbacks = true },
        new("Address, time", typeof(IInstrumentsService))
        {
            Find = ServiceUtils.LoadDependency<IInstrumentsService, InstrumentsService>,
            AnswersInCallbacks = true,
        },
        new("Currencies", typeof(ICountryCodeProvider)) { Find = static () => new CountryCodeProvider(), AnswersAtOnce = true },
    ];

    /// <summary>What stands in a field at first, by its name.</summary>
    public static IReadOnlyDictionary<string, string> Examples { get; } = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase)
    {
        ["locale"] = "en_US",
        ["email"] = "rosa@farm.example",
        ["emailAddress"] = "rosa@farm.example",
        ["firstName"] = "Rosa",
        ["lastName"] = "Field",
        ["phoneNumber"] = "555 0100",
        ["country"] = "NZ",
        ["countryCode"] = "NZ",
        ["currencyCode"] = "EUR",
        ["surfaceName"] = "barn",
        ["contextNamespace"] = "farm",
        ["variantKey"] = "default",
        ["key"] = "welcome",
        ["reportedUserId"] = "fox",
        ["reportedMessageId"] = "moo-1",
        ["groupId"] = "henhouse",
        ["codeToRedeem"] = "HARVEST",
        ["code"] = "HARVEST",
        ["sourceType"] = "MR_PROMO",
        ["sourceTypes"] = "MR_PROMO",
        ["dialogVersion"] = "1",
        ["uri"] = "session",
        ["experiment"] = "all_games_qdk_analytics_auto_collected_events",
        ["experiments"] = "all_games_qdk_analytics_auto_collected_events",
        ["counter"] = "barn_door",
        ["milestone"] = "first_harvest",
        ["language"] = "en",
        ["userAgent"] = "Orchado",
        ["attribute"] = "hat",
        ["value"] = "1",
        ["encryptFields"] = "value",
        ["goodsName"] = "seed",
        ["currency1"] = "gold",
        ["action"] = "wave",
        ["authFlow"] = "login",
        ["friendQidList"] = "1001",
        ["targetQidList"] = "1001",
        ["eventNamespace"] = "farm",
        ["eventName"] = "harvest",
        ["eventVersion"] = "1",
        ["eventData"] = "crop=tomato",
        ["serializedData"] = """{"crop":"tomato"}""",
        ["type"] = "count",
        ["json"] = "\"counter\":\"barn_door\"",
    };

    /// <summary>Which kind of value developers write where a service takes several.</summary>
    public static IReadOnlyDictionary<Type, Type> Kinds { get; } = new Dictionary<Type, Type>
    {
        [typeof(QTrackEvent)] = typeof(QTrackCount),
    };

    /// <summary>Fields whose value an answer tells, with the record and member in which it comes.</summary>
    public static IReadOnlyDictionary<string, string> Sources { get; } = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase)
    {
        ["jwt"] = "QisToken.Token",
        ["tokenValue"] = "QisToken.Token",
        ["qisToken"] = "QisToken.Token",
        ["qisTokenValue"] = "QisToken.Token",
        ["ssoTokenValue"] = "SsoToken.Token",
        ["payload"] = "PallixAssignmentResult.Payload",
        ["sendKey"] = "SendKeyResult.SendKey",
        ["sendKeyOld"] = "SendKeyResult.SendKey",
        ["gameAccountId"] = "GameAccount.PlayerId",
    };
}

/// <summary>A service as developers see it.</summary>
/// <param name="Beginnings">How the names of its operations begin; without any, all asynchronous ones count.</param>
internal sealed record ServiceRow(string Name, Type Type, params string[] Beginnings)
{
    /// <summary>What a single value is that the service answers with.</summary>
    public string Answer { get; init; } = "";

    /// <summary>Whether operations count that answer without a wait.</summary>
    public bool AnswersAtOnce { get; init; }

    /// <summary>Whether operations count that answer in a callback.</summary>
    public bool AnswersInCallbacks { get; init; }

    /// <summary>Whether operations may have questions to the player, which are then shown as he would see them.</summary>
    public bool AsksPlayer { get; init; }

    /// <summary>Reaches the service; none while it does not run. Without a way of its own it comes from the publisher's container.</summary>
    public Func<object?> Find { get; init; } = () => ServiceTable.Container?.Get(Type);

    public bool Offers(string operation) =>
        Beginnings.Length == 0 || Beginnings.Any(beginning => operation.StartsWith(beginning, StringComparison.Ordinal));
}
