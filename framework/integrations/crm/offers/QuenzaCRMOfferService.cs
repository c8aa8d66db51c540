using Nexo;
using Vrelworks.Framework.Services.QuenzaPallix;

namespace Vrelworks.Framework.Services.CRM;

public class QuenzaCRMOfferService : QuenzaCRMServiceAbstract, ICRMOfferService
{
    public event EventHandler<OfferRequestFailEventArgs>? OfferRequestFail;

    public event EventHandler<OfferRequestSuccessEventArgs>? OfferRequestSuccess;

    protected override string OperationDescription => "to get offer";

    public void RequestOffer(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments) => RequestAssignments(
        reqId,
        new PallixGetAssignmentsRequest { attributes = attributes, assignments = assignments },
        results => results.ForEach(result => Guard.Run(() => RaiseOfferEvent(reqId, [result]))),
        () => RaiseFailEvent(reqId, null));

    public void RequestGameWideOffer(
        string reqId, string experimentFilterId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments) => RequestAssignments(
        reqId,
        new PallixGetAssignmentsRequest { attributes = attributes, assignments = assignments, includeGamewideExperiments = true },
        results => RaiseOfferEvent(reqId, results.FindAll(result =>
            string.IsNullOrEmpty(result?.experiment) || result.experiment.Contains(experimentFilterId, StringComparison.Ordinal))),
        () => RaiseFailEvent(reqId, null));

    /// <summary>Raises one event for all results together.</summary>
    private void RaiseOfferEvent(string reqId, List<PallixAssignmentsData> results)
    {
        var offers = new List<CRMOffer>();
        string? lastCode = null;
        foreach (var result in results)
        {
            var (code, isMissing) = Check(result);
            lastCode = code ?? lastCode;
            if (!isMissing)
            {
                offers.Add(new CRMOffer(result.experiment, result.variables!));
            }
        }

        if (offers.Count == 0)
        {
            RaiseFailEvent(reqId, lastCode);
        }
        else
        {
            OfferRequestSuccess?.Invoke(this, new OfferRequestSuccessEventArgs(reqId, offers));
        }
    }

    private void RaiseFailEvent(string reqId, string? code) => OfferRequestFail?.Invoke(this, new OfferRequestFailEventArgs(reqId, code));
}
