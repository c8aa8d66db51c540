/*
 * Turns the publisher's assignment results into events for the game. RequestAssignment hands the
 * request to the inherited RequestAssignments, which adds server attributes, obtains the QID and
 * calls back with the results or a failure.
 */
using Nexo;
using Vrelworks.Framework.Services.QuenzaPallix;

namespace Vrelworks.Framework.Services.CRM;

/// <inheritdoc cref="ICRMAssignmentService"/>
public class QuenzaCRMAssignmentService : QuenzaCRMServiceAbstract, ICRMAssignmentService
{
    public event EventHandler<AssignmentFailEventArgs>? AssignmentFail;

    public event EventHandler<AssignmentSuccessEventArgs>? AssignmentSuccess;

    protected override string OperationDescription => "assignment";

    public void RequestAssignment(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments)
    {
        var request = new PallixGetAssignmentsRequest { attributes = attributes, assignments = assignments };
        // Each result runs in its own SafeInvoker call and raises its own event, so three
        // experiments give three events with the same request ID.
        RequestAssignments(
            reqId,
            request,
            results => results.ForEach(result => SafeInvoker.Run(() => RaiseAssignmentEvent(reqId, result))),
            () => AssignmentFail?.Invoke(this, new AssignmentFailEventArgs(reqId)));
    }

    private void RaiseAssignmentEvent(string reqId, PallixAssignmentsData result)
    {
        if (!HasVariant(result, out var errorCode))
        {
            AssignmentFail?.Invoke(this, new AssignmentFailEventArgs(reqId, errorCode));
            return;
        }

        // The null-forgiving operators rely on HasVariant, which returns true only if both the
        // variant and the variables are present.
        AssignmentSuccess?.Invoke(this, new AssignmentSuccessEventArgs(reqId, result.variant!, result.variables!.id, result.variables.data));
    }
}
