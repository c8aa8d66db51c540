using Quenza.Qdk.Dodarido.Dedididaza;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Quenza.Qdk.Services.Messaging;
using Quenza.Qdk.Services.Pallix;

namespace Vrelworks.Orchado;

/// <summary>The services that developers can call, one to a row. All their operations come with them.</summary>
internal static class ServiceTable
{
    public static IReadOnlyList<ServiceRow> Rows { get; } =
    [
        new("Identities", typeof(IdentityServiceBase)),
        new("Experiments", typeof(PallixServiceBase)),
        new("Messages", typeof(MessagingServiceBase)),
        new("Privacy pins", typeof(ComplianceServiceBase)),
        new("Kept privacy pin", typeof(CompliancePinCacheBase)) { Answer = "pin" },
        new("Any request", typeof(ServiceClientBase), "SetSessionFromJwt", "Request", "SimpleRequest"),
    ];

    /// <summary>What stands in a field at first, by its name.</summary>
    public static IReadOnlyDictionary<string, string> Examples { get; } = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase)
    {
        ["locale"] = "en_US",
        ["email"] = "rosa@farm.example",
        ["emailAddress"] = "rosa@farm.example",
        ["uri"] = "session",
        ["experiment"] = "all_games_qdk_analytics_auto_collected_events",
        ["experiments"] = "all_games_qdk_analytics_auto_collected_events",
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
        ["gameAccountId"] = "GameAccount.PlayerId",
    };
}

/// <summary>A service of the publisher's container.</summary>
/// <param name="Beginnings">How the names of its operations begin; without any, all asynchronous ones count.</param>
internal sealed record ServiceRow(string Name, Type Type, params string[] Beginnings)
{
    /// <summary>What a single value is that the service answers with.</summary>
    public string Answer { get; init; } = "";

    public bool Offers(string operation) =>
        Beginnings.Length == 0 || Beginnings.Any(beginning => operation.StartsWith(beginning, StringComparison.Ordinal));
}
