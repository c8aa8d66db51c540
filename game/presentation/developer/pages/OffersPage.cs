/*
 * Writes an experiment with one offer to the backend, and asks the game's CRM services what the
 * player would get. The creating and deleting buttons use BackendAdminClient, while the requesting
 * buttons use an assignment service and an offer service that are loaded on first use. Requests
 * return nothing directly: the services raise events, whose handlers pass the outcome to
 * ShowResponse. CreateRequestId marks the start of a request, and the live text shows _response
 * throughout.
 */
using Nexo;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.QuenzaPallix;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>Creates an experiment with a special offer in the backend, and requests the offer as the game does.</summary>
internal sealed class OffersPage : DeveloperPage
{
    private const string SettingsContext = QuenzaPallixAdapterConsts.Context.Name;
    private const string SdkEnabledKey = QuenzaPallixAdapterConsts.Context.KeyUseQdkAdapter;

    private string _experiment = "spring_sale";
    private string _items = "gold:500";
    private string _price = "199";
    private bool _isGamewide = true;
    private string _response = "";
    /// <summary>
    /// Numbers the requests so that an answer can be matched to the press that caused it.
    /// </summary>
    private int _requestCount;
    /// <summary>
    /// Null until the first request for a variant. It is then kept, so that the event handlers are
    /// attached just once.
    /// </summary>
    private ICRMAssignmentService? _assignmentService;
    private ICRMOfferService? _offerService;

    public override string Name => "Offers";

    /// <summary>
    /// A setting that is absent counts as off, because TryGet then returns false.
    /// </summary>
    private static bool UsesSdk => Settings.GetInstance().TryGet(SettingsContext, SdkEnabledKey, out bool isOn) && isOn;

    public override IEnumerable<SceneObject?> Build() =>
    [
        Ui.Heading("Experiment with an offer"),
        Ui.Setting("Name", _experiment, name => _experiment = name),
        Ui.Setting("Items", _items, items => _items = items),
        Ui.Setting("Price", _price, price => _price = price),
        Ui.Setting("All players of the game take part", () => _isGamewide, isOn => _isGamewide = isOn),
        Ui.Buttons(columnCount: 3, ("Create the offer", () => _ = CreateExperiment()), ("Delete the offer", () => _ = DeleteExperiment())),
        Ui.Heading("Offers for the player"),
        Ui.Setting("Use the publisher's SDK", static () => UsesSdk, SetUsesSdk),
        Ui.PlainText("This setting has no effect after the first request."),
        Ui.Setting(
            "Send the player's attributes",
            static () => GameServices.GetGiftService().IsUserAttributesEnabled(),
            static isOn => GameServices.GetGiftService().SetUserAttributesEnabled(isOn)),
        Ui.Buttons(
            columnCount: 3,
            ("Request the variant", RequestVariant),
            ("Request the offer", RequestOffer),
            ("Request all offers", RequestAllOffers)),
        Ui.LiveText(() => _response).Named("answer"),
    ];

    /// <summary>
    /// Writes to the same context and key that UsesSdk reads. The context is created first, so that
    /// there is one to hold the value.
    /// </summary>
    private static void SetUsesSdk(bool usesSdk)
    {
        Settings.GetInstance().CreateContext(SettingsContext);
        Settings.GetInstance().PutData(SettingsContext, SdkEnabledKey, usesSdk, true);
    }

    private static string DescribeOffer(CRMOffer offer) => $"{offer.ExperimentId}: {offer.Name}, {offer.OfferedItems} for {offer.Price}";

    private Task CreateExperiment()
    {
        // The experiment has a single variant. Its name field serves both as the key of the record
        // and as the ID inside the variables; items and price are sent as the text that was typed.
        var variant = new { name = "offer", variables = new { id = _experiment, name = "A farmer's bargain", items = _items, price = _price } };
        return BackendAdminClient.SendAndShowSuccess(
            HttpMethod.Put,
            $"records/experiments/{Uri.EscapeDataString(_experiment)}",
            new { isGamewide = _isGamewide, variants = new[] { variant } },
            "Players can receive the offer now.");
    }

    /// <summary>
    /// Deletes the record for the name that is in the field now, which need not be the one created
    /// last. Escaping must match CreateExperiment so that both address the same record.
    /// </summary>
    private Task DeleteExperiment() => BackendAdminClient.SendAndShowSuccess(
        HttpMethod.Delete, $"records/experiments/{Uri.EscapeDataString(_experiment)}", null, "Players cannot receive the offer any more.");

    private void RequestVariant()
    {
        if (_assignmentService == null)
        {
            // The assignment service depends on the gift service, which must therefore be started first.
            _ = GameServices.GetGiftService();
            _assignmentService = ServiceUtils.LoadDependency<ICRMAssignmentService, QuenzaCRMAssignmentService>();
            // The handlers are attached inside the null check. Attaching them for each request
            // would make every answer run them repeatedly.
            _assignmentService.AssignmentSuccess += (_, result) => ShowResponse(result.RequestId, $"{result.Variant}: {result.VariableId}");
            _assignmentService.AssignmentFail += (_, result) => ShowResponse(result.RequestId, $"no variant {result.ErrorCode}");
        }

        _assignmentService.RequestAssignment(CreateRequestId(), [], CreateExperimentQuery());
    }

    private void RequestOffer() => GetOfferService().RequestOffer(CreateRequestId(), [], CreateExperimentQuery());

    /// <summary>
    /// Names no experiment, so the name field has no influence on this request.
    /// </summary>
    private void RequestAllOffers() => GetOfferService().RequestGameWideOffer(CreateRequestId(), "", [], []);

    /// <summary>
    /// Shared by both offer requests, so their answers arrive at the same two handlers.
    /// </summary>
    private ICRMOfferService GetOfferService()
    {
        if (_offerService == null)
        {
            // The offer service depends on the gift service, which must therefore be started first.
            _ = GameServices.GetGiftService();
            _offerService = ServiceUtils.LoadDependency<ICRMOfferService, QuenzaCRMOfferService>();
            // One answer can hold several offers, which are shown one per line after the request's
            // ID.
            _offerService.OfferRequestSuccess += (_, result) =>
                ShowResponse(result.RequestId, string.Join('\n', result.Offers.Select(DescribeOffer)));
            _offerService.OfferRequestFail += (_, result) => ShowResponse(result.RequestId, $"no offer {result.ErrorCode}");
        }

        return _offerService;
    }

    /// <summary>
    /// With the initial name, the query is one entry that maps "experiment" to "spring_sale".
    /// </summary>
    private List<Dictionary<string, object?>> CreateExperimentQuery() => [new() { ["experiment"] = _experiment }];

    private string CreateRequestId()
    {
        // Replaces the previous answer at once, so that it is not mistaken for the answer to the
        // new request.
        _response = "...";
        _requestCount++;
        return $"Request {_requestCount}";
    }

    /// <summary>
    /// The last answer to arrive wins, even if it belongs to an earlier request. The ID in front,
    /// such as "Request 2", shows which one it is.
    /// </summary>
    private void ShowResponse(string requestId, string response) => _response = $"{requestId}: {response}";
}
