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

/// <summary>The services whose operations developers can call from the developer console. The operations are found by reflection.</summary>
internal static class CallableServices
{
    /// <summary>The container of the publisher's services, or null if they are not running.</summary>
    public static Quenza.Core.Qdk? Container =>
        ServiceLocator.Instance.HasService<IQdkService>() ? ServiceLocator.Instance.GetService<IQdkService>().Qdk : null;

    /// <summary>The publisher's services that developers can call in the console.</summary>
    public static IReadOnlyList<ServiceEntry> PublisherServices { get; } =
    [
        new("Identities", typeof(IdentityServiceBase)),
        new("Experiments", typeof(PallixServiceBase)),
        new("Messages", typeof(MessagingServiceBase)),
        new("Privacy pins", typeof(ComplianceServiceBase)),
        new("Cached privacy pin", typeof(CompliancePinCacheBase)) { ResultName = "pin" },
        new("Sign-in", typeof(V2.AuthenticationFlowBase)) { ListsSynchronousMethods = true, ShowsDialogs = true },
        new("Older sign-in", typeof(AuthenticationFlowBase)) { ListsSynchronousMethods = true, ShowsDialogs = true },
        new("Migration", typeof(V2.MigrationFlowBase)) { ShowsDialogs = true },
        new("Older migration", typeof(MigrationFlowBase)) { ShowsDialogs = true },
        new("Sign-in by token", typeof(JwtLoginProviderBase)) { ListsSynchronousMethods = true },
        new("Custom requests", typeof(ServiceClientBase), "SetSessionFromJwt", "Request", "SimpleRequest"),
        new("Batched tracking", typeof(BatchedTrackServiceBase)) { ListsSynchronousMethods = true },
        new("Immediate tracking", typeof(TrackServiceBase))
        {
            Find = static () => Container?.Get<TrackServiceJson>(),
            ListsSynchronousMethods = true,
        },
    ];

    /// <summary>
    /// The studio's services that developers can call in the console. Those that the game itself does not need are started on their first
    /// call.
    /// </summary>
    /// <remarks>Many of these services wrap those of the publisher.</remarks>
    public static IReadOnlyList<ServiceEntry> StudioServices { get; } =
    [
        new("Player ID", typeof(IQidService)) { Find = ServiceUtils.LoadDependency<IQidService, QidService>, ResultName = "qid" },
        new("Tokens, products", typeof(QH4ProxyService)) { Find = ServiceUtils.LoadDependency<IQH4ProxyService, QH4ProxyService> },
        new("Direct sales", typeof(ICatalogService), "GetCatalog") { Find = ServiceUtils.LoadDependency<ICatalogService, CatalogService> },
        new("Purchase permission", typeof(IVIAPService)) { Find = ServiceUtils.LoadDependency<IVIAPService, VIAPService> },
        new("Location", typeof(IQApiService)) { Find = ServiceUtils.LoadDependency<IQApiService, QApiService> },
        new("Policies", typeof(PolicySettings)) { Find = static () => new PolicySettings() },
        new("Messages", typeof(IQMessagingService)) { Find = ServiceUtils.LoadDependency<IQMessagingService, QMessagingService> },
        new("Statistics", typeof(IQTrackService)) { Find = ServiceUtils.LoadDependency<IQTrackService, QTrackService> },
        new("VIPs", typeof(IQVipService)) { Find = ServiceUtils.LoadDependency<IQVipService, QVipService> },
        new("Key-value store", typeof(IKVStoreService))
        {
            Find = ServiceUtils.LoadDependency<IKVStoreService, KVStoreService>,
            ListsCallbackMethods = true,
        },
        new("Moderation", typeof(ISwiftmoteService))
        {
            Find = ServiceUtils.LoadDependency<ISwiftmoteService, SwiftmoteService>,
            ListsCallbackMethods = true,
        },
        new("Codes, gifts", typeof(ICRMService))
        {
            Find = ServiceUtils.LoadDependency<ICRMService, CRMService>,
            ListsCallbackMethods = true,
        },
        new("IP address, time", typeof(IInstrumentsService))
        {
            Find = ServiceUtils.LoadDependency<IInstrumentsService, InstrumentsService>,
            ListsCallbackMethods = true,
        },
        new("Currencies", typeof(ICountryCodeProvider)) { Find = static () => new CountryCodeProvider(), ListsSynchronousMethods = true },
    ];

    /// <summary>The initial values of input fields, by parameter name.</summary>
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

    /// <summary>Maps abstract parameter types that have several subclasses to the concrete type to create.</summary>
    public static IReadOnlyDictionary<Type, Type> ConcreteTypes { get; } = new Dictionary<Type, Type>
    {
        [typeof(QTrackEvent)] = typeof(QTrackCount),
    };

    /// <summary>
    /// Maps a parameter name to the result that provides the parameter's value. The result comes from an operation that was called earlier,
    /// and is specified as a type and a member, such as "SsoToken.Token".
    /// </summary>
    public static IReadOnlyDictionary<string, string> ResultSources { get; } = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase)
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

/// <summary>A service in the developer console.</summary>
/// <param name="OperationPrefixes">
/// The prefixes of the operations that are listed. If there are none, all asynchronous operations are listed.
/// </param>
internal sealed record ServiceEntry(string Name, Type Type, params string[] OperationPrefixes)
{
    /// <summary>
    /// The name under which the console stores the result of an operation that returns a single value. Later calls can use the stored
    /// value.
    /// </summary>
    public string ResultName { get; init; } = "";

    /// <summary>Whether the console also lists synchronous methods.</summary>
    public bool ListsSynchronousMethods { get; init; }

    /// <summary>Whether the console also lists methods that return their result in a callback.</summary>
    public bool ListsCallbackMethods { get; init; }

    /// <summary>Whether operations may show dialogs to the player. If so, the console is closed while an operation runs.</summary>
    public bool ShowsDialogs { get; init; }

    /// <summary>
    /// Returns the service, or null if it is not running. By default, the service is taken from the publisher's container.
    /// </summary>
    public Func<object?> Find { get; init; } = () => CallableServices.Container?.Get(Type);

    /// <summary>Returns whether the developer console shows the given operation of this service.</summary>
    public bool Lists(string operation) =>
        OperationPrefixes.Length == 0 || OperationPrefixes.Any(prefix => operation.StartsWith(prefix, StringComparison.Ordinal));
}
