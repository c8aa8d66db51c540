using Nexo;
using Vrelworks.Framework.Services.Persistence;
using Consts = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The player's confirmed request to delete their data, stored until the servers have responded.</summary>
/// <remarks>
/// Written to disk before the request is sent, so that the next start sends it again if the program was killed. After a successful
/// deletion, it is deleted together with all other data.
/// </remarks>
internal static class PendingDeletion
{
    private static RequestBlocker? _requestBlocker;

    static PendingDeletion() => StaticState.OnReset(static () => _requestBlocker = null);

    public static bool Exists(IPersistencyService persistency) => persistency.HasKey(Consts.PersistencyDeletionRequested);

    /// <summary>
    /// Returns whether the player had consented to the use of their data when they requested its deletion, or null if no consent was
    /// required.
    /// </summary>
    public static bool? GetConsent(IPersistencyService persistency) =>
        bool.TryParse(persistency.GetString(Consts.PersistencyDeletionRequested, null), out var consent) ? consent : null;

    public static void Save(IPersistencyService persistency, bool? consent) =>
        persistency.SetString(Consts.PersistencyDeletionRequested, $"{consent}", flush: true);

    /// <summary>Blocks all requests that would send data about the player, except for the deletion request.</summary>
    public static void BlockOtherRequests() =>
        _requestBlocker ??= new RequestBlocker(allowedPath: Consts.Api.EndpointPersonalDataDeleteRequest);

    /// <summary>Cancels the pending deletion of the player's data, and allows all requests again.</summary>
    public static void Cancel(IPersistencyService persistency)
    {
        persistency.Remove(Consts.PersistencyDeletionRequested);
        persistency.PersistData();
        _requestBlocker?.AllowAllRequests();
        _requestBlocker = null;
    }
}
