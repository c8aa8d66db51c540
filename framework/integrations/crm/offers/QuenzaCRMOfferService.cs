using Nexo;
using Vrelworks.Framework.Services.QuenzaPallix;

namespace Vrelworks.Framework.Services.CRM;

public class QuenzaCRMOfferService : QuenzaCRMServiceAbstract, ICRMOfferService
{
    public event EventHandler<OfferRequestFailEventArgs>? OfferRequestFail;

    public event EventHandler<OfferRequestSuccessEventArgs>? OfferRequestSuccess;

    protected override string Attempt => "to get offer";

    public void RequestOffer(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments) => Ask(
        reqId,
        new PallixGetAssignmentsRequest { attributes = attributes, assignments = assignments },
        results => results.ForEach(result => Guard.Run(() => Tell(reqId, [result]))),
        () => Fail(reqId, null));

    public void RequestGameWideOffer(
        string reqId, string experimentFilterId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments) => Ask(
        reqId,
        new PallixGetAssignmentsRequest { attributes = attributes, assignments = assignments, includeGamewideExperiments = true },
        results => Tell(reqId, results.FindAll(result =>
            string.IsNullOrEmpty(result?.experiment) || result.experiment.Contains(experimentFilterId, StringComparison.Ordinal))),
        () => Fail(reqId, null));

    /// <summary>Raises one event for all results together.</summary>
    private void Tell(string reqId, List<PallixAssignmentsData> results)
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
            Fail(reqId, lastCode);
        }
        else
        {
            OfferRequestSuccess?.Invoke(this, new OfferRequestSuccessEventArgs(reqId, offers));
        }
    }

    private void Fail(string reqId, string? code) => OfferRequestFail?.Invoke(this, new OfferRequestFailEventArgs(reqId, code));
}
