using Nexo;
using Vrelworks.Framework.Services.CRM;
using Vrelworks.Framework.Services.QuenzaPallix;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Orchado;

/// <summary>Creates offers as experiments in the backend and requests them as the game does.</summary>
internal sealed class OffersPage : DeveloperPage
{
    private const string Context = QuenzaPallixAdapterConsts.Context.Name;
    private const string SdkSetting = QuenzaPallixAdapterConsts.Context.KeyUseQdkAdapter;

    private string _experiment = "spring_sale";
    private string _items = "gold:500";
    private string _price = "199";
    private bool _isGamewide = true;
    private string _response = "";
    private int _requestCount;
    private ICRMAssignmentService? _assignments;
    private ICRMOfferService? _offers;

    public override string Name => "Offers";

    private static bool UsesSdk => Settings.GetInstance().TryGet(Context, SdkSetting, out bool isOn) && isOn;

    public override IEnumerable<SceneObject?> Build() =>
    [
        Ui.Heading("An experiment that offers something"),
        Ui.Setting("Its name", _experiment, written => _experiment = written),
        Ui.Setting("Items", _items, written => _items = written),
        Ui.Setting("Price", _price, written => _price = written),
        Ui.Setting("All players of the game take part", () => _isGamewide, isOn => _isGamewide = isOn),
        Ui.Buttons(3, ("Make it", () => _ = CreateExperiment()), ("Take it away", () => _ = DeleteExperiment())),
        Ui.Heading("What the player gets"),
        Ui.Setting("Ask through the publisher's SDK", static () => UsesSdk, SetUsesSdk),
        Ui.PlainText("The first question of a run decides about the way."),
        Ui.Setting(
            "Tell what the studio knows of him",
            static () => GameServices.GetGifts().IsUserAttributesEnabled(),
            static isOn => GameServices.GetGifts().SetUserAttributesEnabled(isOn)),
        Ui.Buttons(3, ("His variant", RequestVariant), ("His offer", RequestOffer), ("All his offers", RequestAllOffers)),
        Ui.LiveText(() => _response).Named("answer"),
    ];

    private static void SetUsesSdk(bool usesSdk)
    {
        Settings.GetInstance().CreateContext(Context);
        Settings.GetInstance().PutData(Context, SdkSetting, usesSdk, true);
    }

    private static string Describe(CRMOffer offer) => $"{offer.ExperimentId}: {offer.Name}, {offer.OfferedItems} for {offer.Price}";

    private Task CreateExperiment() => BackendControl.SendAndConfirm(
        HttpMethod.Put,
        $"records/experiments/{Uri.EscapeDataString(_experiment)}",
        new
        {
            isGamewide = _isGamewide,
            variants = new[] { new { name = "offer", variables = new { id = _experiment, name = "A farmer's bargain", items = _items, price = _price } } },
        },
        "Players get the offer from now on.");

    private Task DeleteExperiment() => BackendControl.SendAndConfirm(
        HttpMethod.Delete, $"records/experiments/{Uri.EscapeDataString(_experiment)}", null, "Nobody gets the offer any more.");

    private void RequestVariant()
    {
        if (_assignments == null)
        {
            _ = GameServices.GetGifts();
            _assignments = ServiceUtils.LoadDependency<ICRMAssignmentService, QuenzaCRMAssignmentService>();
            _assignments.AssignmentSuccess += (_, answer) => ShowResponse(answer.RequestId, $"{answer.Variant}: {answer.VariableId}");
            _assignments.AssignmentFail += (_, answer) => ShowResponse(answer.RequestId, $"no variant {answer.ErrorCode}");
        }

        _assignments.RequestAssignment(CreateRequestId(), [], GetExperimentQuery());
    }

    private void RequestOffer() => GetOffers().RequestOffer(CreateRequestId(), [], GetExperimentQuery());

    private void RequestAllOffers() => GetOffers().RequestGameWideOffer(CreateRequestId(), "", [], []);

    private ICRMOfferService GetOffers()
    {
        if (_offers == null)
        {
            _ = GameServices.GetGifts();
            _offers = ServiceUtils.LoadDependency<ICRMOfferService, QuenzaCRMOfferService>();
            _offers.OfferRequestSuccess += (_, answer) => ShowResponse(answer.RequestId, string.Join('\n', answer.Offers.Select(Describe)));
            _offers.OfferRequestFail += (_, answer) => ShowResponse(answer.RequestId, $"no offer {answer.ErrorCode}");
        }

        return _offers;
    }

    private List<Dictionary<string, object?>> GetExperimentQuery() => [new() { ["experiment"] = _experiment }];

    private string CreateRequestId()
    {
        _response = "...";
        return $"Request {++_requestCount}";
    }

    private void ShowResponse(string requestId, string response) => _response = $"{requestId}: {response}";
}
