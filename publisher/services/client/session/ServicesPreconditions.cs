using Quenza.Core.ErrorHandling;

namespace Quenza.Qdk.Services.Common;

/// <summary>Checks that a service client sends requests on behalf of a player, of the application, or of either.</summary>
public static class ServicesPreconditions
{
    public static PreconditionsResult HasUserAuth(ServiceClientBase? serviceClient) =>
        Preconditions.True(serviceClient?.HasUserAuth == true, "serviceClient has user auth.");

    public static PreconditionsResult HasInternalAuth(ServiceClientBase? serviceClient) =>
        Preconditions.True(serviceClient?.HasInternalAuth == true, "serviceClient has internal auth.");

    public static PreconditionsResult HasUserOrInternalAuth(ServiceClientBase? serviceClient)
    {
        var hasClient = Preconditions.NotNull(serviceClient, "serviceClient");
        if (!hasClient)
        {
            return hasClient;
        }

        return Preconditions.True(
            serviceClient!.HasUserAuth || serviceClient.HasInternalAuth, "serviceClient has user or internal auth.");
    }

    /// <summary>
    /// Checks that requests are authenticated. Requests on behalf of the application must specify a player ID, but requests on behalf of a
    /// player must not, because the session identifies the player.
    /// </summary>
    public static PreconditionsResult HasUserOrInternalAuth(ServiceClientBase? serviceClient, Pid? playerId) =>
        HasUserOrInternalAuth<Pid>(serviceClient, playerId);

    /// <inheritdoc cref="HasUserOrInternalAuth(ServiceClientBase?, Pid?)"/>
    public static PreconditionsResult HasUserOrInternalAuth(ServiceClientBase? serviceClient, Qid? qid) =>
        HasUserOrInternalAuth<Qid>(serviceClient, qid);

    private static PreconditionsResult HasUserOrInternalAuth<T>(ServiceClientBase? serviceClient, T? id)
        where T : struct
    {
        var isAuthenticated = HasUserOrInternalAuth(serviceClient);
        if (!isAuthenticated)
        {
            return isAuthenticated;
        }

        return serviceClient!.HasUserAuth ? Preconditions.NullStruct(id) : Preconditions.NotNullStruct(id);
    }
}

/// <summary>
/// Runs the checks of <see cref="ServicesPreconditions"/>, and adds their failures to a <see cref="MultiPreconditions"/>.
/// </summary>
public static class ServicesMultiPreconditions
{
    public static PreconditionsResult HasUserAuth(ref MultiPreconditions preconditions, ServiceClientBase? serviceClient) =>
        preconditions.CheckForFailure(ServicesPreconditions.HasUserAuth(serviceClient));

    public static PreconditionsResult HasInternalAuth(ref MultiPreconditions preconditions, ServiceClientBase? serviceClient) =>
        preconditions.CheckForFailure(ServicesPreconditions.HasInternalAuth(serviceClient));

    public static PreconditionsResult HasUserOrInternalAuth(ref MultiPreconditions preconditions, ServiceClientBase? serviceClient) =>
        preconditions.CheckForFailure(ServicesPreconditions.HasUserOrInternalAuth(serviceClient));

    public static PreconditionsResult HasUserOrInternalAuth(
        ref MultiPreconditions preconditions, ServiceClientBase? serviceClient, Pid? playerId) =>
        preconditions.CheckForFailure(ServicesPreconditions.HasUserOrInternalAuth(serviceClient, playerId));

    public static PreconditionsResult HasUserOrInternalAuth(
        ref MultiPreconditions preconditions, ServiceClientBase? serviceClient, Qid? qid) =>
        preconditions.CheckForFailure(ServicesPreconditions.HasUserOrInternalAuth(serviceClient, qid));
}
