using Nexo;
using Vrelworks.Framework.Services.QuenzaPallix;

namespace Vrelworks.Framework.Services.CRM;

public class QuenzaCRMAssignmentService : QuenzaCRMServiceAbstract, ICRMAssignmentService
{
    public event EventHandler<AssignmentFailEventArgs>? AssignmentFail;

    public event EventHandler<AssignmentSuccessEventArgs>? AssignmentSuccess;

    protected override string OperationDescription => "assignment";

    public void RequestAssignment(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments) => RequestAssignments(
        reqId,
        new PallixGetAssignmentsRequest { attributes = attributes, assignments = assignments },
        results => results.ForEach(result => Guard.Run(() => RaiseAssignmentEvent(reqId, result))),
        () => AssignmentFail?.Invoke(this, new AssignmentFailEventArgs(reqId)));

    private void RaiseAssignmentEvent(string reqId, PallixAssignmentsData result)
    {
        if (Check(result) is (var code, IsMissing: true))
        {
            AssignmentFail?.Invoke(this, new AssignmentFailEventArgs(reqId, code));
            return;
        }

        AssignmentSuccess?.Invoke(this, new AssignmentSuccessEventArgs(reqId, result.variant!, result.variables!.id, result.variables.data));
    }
}
