namespace Vrelworks.Framework.Services.QuenzaPallix;

/// <summary>Requests a player's experiment variants from the publisher.</summary>
public interface IQuenzaPallixAdapter
{
    /// <summary>
    /// Returns the name of the current environment, which is a value of <see cref="QuenzaPallixAdapterConsts.EnvironmentName"/>.
    /// </summary>
    string GetCurrentEnvironment();

    /// <summary>Requests the player's experiment variants. Calls exactly one of the handlers, on the main thread.</summary>
    /// <param name="id">An ID chosen by the caller, which is passed to the handler.</param>
    /// <param name="qid">The player's publisher ID (QID).</param>
    void GetAssignments(
        string id,
        string qid,
        PallixGetAssignmentsRequest request,
        QuenzaPallixAdapterConsts.InternalPallixGetAssignmentsSuccessHandler successHandler,
        QuenzaPallixAdapterConsts.InternalPallixGetAssignmentsErrorHandler errorHandler);
}
