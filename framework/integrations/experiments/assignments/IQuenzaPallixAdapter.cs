namespace Vrelworks.Framework.Services.QuenzaPallix;

/// <summary>Asks the publisher which variants of experiments a player gets.</summary>
public interface IQuenzaPallixAdapter
{
    /// <summary>One of <see cref="QuenzaPallixAdapterConsts.EnvironmentName"/>.</summary>
    string GetCurrentEnvironment();

    /// <summary>Ends in exactly one of its handlers, on the main thread.</summary>
    /// <param name="id">Comes back unchanged.</param>
    /// <param name="qid">Under which id the publisher knows the player.</param>
    void GetAssignments(
        string id,
        string qid,
        PallixGetAssignmentsRequest request,
        QuenzaPallixAdapterConsts.InternalPallixGetAssignmentsSuccessHandler successHandler,
        QuenzaPallixAdapterConsts.InternalPallixGetAssignmentsErrorHandler errorHandler);
}
