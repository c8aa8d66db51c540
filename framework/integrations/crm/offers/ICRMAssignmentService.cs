using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>
/// Fetches the player's experiment variants. Raises one event for each experiment in the response, or <see cref="AssignmentFail"/> once if
/// the request fails.
/// </summary>
public interface ICRMAssignmentService : IService
{
    event EventHandler<AssignmentFailEventArgs>? AssignmentFail;

    event EventHandler<AssignmentSuccessEventArgs>? AssignmentSuccess;

    /// <param name="reqId">An ID chosen by the caller, which is included in the events.</param>
    /// <param name="attributes">
    /// The player attributes that the publisher can use to choose variants. The studio's own attributes are added.
    /// </param>
    /// <param name="assignments">One dictionary for each experiment, with the name of the experiment under the key "experiment".</param>
    void RequestAssignment(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments);
}

/// <summary>Fetches the shop offers that experiments have assigned to the player.</summary>
public interface ICRMOfferService : IService
{
    event EventHandler<OfferRequestFailEventArgs>? OfferRequestFail;

    event EventHandler<OfferRequestSuccessEventArgs>? OfferRequestSuccess;

    /// <summary>
    /// Requests the offers of the given experiments. Raises <see cref="OfferRequestSuccess"/> or <see cref="OfferRequestFail"/> for each
    /// experiment in the response, or <see cref="OfferRequestFail"/> once if the request fails.
    /// </summary>
    /// <inheritdoc cref="ICRMAssignmentService.RequestAssignment"/>
    void RequestOffer(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments);

    /// <summary>Requests the offers of experiments that include all players of the game. Reports all offers in a single event.</summary>
    /// <param name="experimentFilterId">A string that the name of an experiment must contain.</param>
    /// <inheritdoc cref="ICRMAssignmentService.RequestAssignment"/>
    void RequestGameWideOffer(
        string reqId, string experimentFilterId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments);
}
