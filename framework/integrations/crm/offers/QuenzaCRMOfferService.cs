/*
 * Turns the publisher's assignment results into shop offers and reports them through events. Both
 * request methods go through the inherited RequestAssignments and end in RaiseOfferEvent, which
 * decides between success and failure. They differ in grouping: RequestOffer passes it one result
 * at a time, RequestGameWideOffer the whole filtered list.
 */
using Nexo;
using Vrelworks.Framework.Services.QuenzaPallix;

namespace Vrelworks.Framework.Services.CRM;

/// <inheritdoc cref="ICRMOfferService"/>
public class QuenzaCRMOfferService : QuenzaCRMServiceAbstract, ICRMOfferService
{
    public event EventHandler<OfferRequestFailEventArgs>? OfferRequestFail;

    public event EventHandler<OfferRequestSuccessEventArgs>? OfferRequestSuccess;

    protected override string OperationDescription => "to get offer";

    public void RequestOffer(string reqId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments)
    {
        var request = new PallixGetAssignmentsRequest { attributes = attributes, assignments = assignments };
        // Wrapping each result in a list of its own gives one event per experiment, so a failed
        // experiment does not hide the offers of the others.
        RequestAssignments(
            reqId,
            request,
            results => results.ForEach(result => SafeInvoker.Run(() => RaiseOfferEvent(reqId, [result]))),
            () => RaiseFailEvent(reqId, errorCode: null));
    }

    public void RequestGameWideOffer(
        string reqId, string experimentFilterId, Dictionary<string, object?> attributes, List<Dictionary<string, object?>> assignments)
    {
        var request = new PallixGetAssignmentsRequest
        {
            attributes = attributes,
            assignments = assignments,
            includeGamewideExperiments = true,
        };
        // If the filter removes all results, the empty list leads to OfferRequestFail with a null
        // error code.
        RequestAssignments(
            reqId,
            request,
            results => RaiseOfferEvent(reqId, results.FindAll(MatchesFilter)),
            () => RaiseFailEvent(reqId, errorCode: null));

        // Results without an experiment name pass, so that an error they carry still reaches
        // HasVariant. The match is case-sensitive: the filter "shop" keeps "spring_shop" but drops
        // "Shop_1".
        bool MatchesFilter(PallixAssignmentsData? result) =>
            string.IsNullOrEmpty(result?.experiment) || result.experiment.Contains(experimentFilterId, StringComparison.Ordinal);
    }

    /// <summary>Reports the offers of all results in a single event.</summary>
    private void RaiseOfferEvent(string reqId, List<PallixAssignmentsData> results)
    {
        var offers = new List<CRMOffer>();
        string? lastErrorCode = null;
        foreach (var result in results)
        {
            if (HasVariant(result, out var errorCode))
            {
                offers.Add(new CRMOffer(result.experiment, result.variables!));
            }

            // Keeps the latest code that is not null: "A", null, "B" gives "B", and "A", null
            // gives "A".
            lastErrorCode = errorCode ?? lastErrorCode;
        }

        // One offer is enough for success. Error codes of the other results are then only logged
        // by HasVariant, not reported in the event.
        if (offers.Count == 0)
        {
            RaiseFailEvent(reqId, lastErrorCode);
        }
        else
        {
            OfferRequestSuccess?.Invoke(this, new OfferRequestSuccessEventArgs(reqId, offers));
        }
    }

    private void RaiseFailEvent(string reqId, string? errorCode) =>
        OfferRequestFail?.Invoke(this, new OfferRequestFailEventArgs(reqId, errorCode));
}
