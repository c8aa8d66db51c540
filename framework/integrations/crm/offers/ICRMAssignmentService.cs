using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>Tells which variants of experiments the player has. One request raises an event for each of its experiments.</summary>
public interface ICRMAssignmentService : IService
{
    event EventHandler<AssignmentFailEventArgs>? AssignmentFail;

    event EventHandler<AssignmentSuccessEventArgs>? AssignmentSuccess;

    /// <param name="reqId">Comes back with each event.</param>
    /// <param name="attributes">What the publisher may choose by. The studio's own attributes of the player are added.</param>
    /// <param name="assignments">One map for each experiment, which names it under "experiment".</param>
    void RequestAssignment(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments);
}

/// <summary>Tells what the shop offers to the player by way of experiments.</summary>
public interface ICRMOfferService : IService
{
    event EventHandler<OfferRequestFailEventArgs>? OfferRequestFail;

    event EventHandler<OfferRequestSuccessEventArgs>? OfferRequestSuccess;

    /// <summary>Asks for the offers of some experiments; each raises an event of its own.</summary>
    /// <inheritdoc cref="ICRMAssignmentService.RequestAssignment"/>
    void RequestOffer(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments);

    /// <summary>Asks for the offers to all players of the game, and raises one event for them together.</summary>
    /// <param name="experimentFilterId">What the name of an experiment must contain.</param>
    /// <inheritdoc cref="ICRMAssignmentService.RequestAssignment"/>
    void RequestGameWideOffer(
        string reqId, string experimentFilterId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments);
}
