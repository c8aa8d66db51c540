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
    private const string Way = QuenzaPallixAdapterConsts.Context.KeyUseQdkAdapter;

    private string _experiment = "spring_sale";
    private string _items = "gold:500";
    private string _price = "199";
    private bool _isGamewide = true;
    private string _answer = "";
    private int _requests;
    private ICRMAssignmentService? _assignments;
    private ICRMOfferService? _offers;

    public override string Name => "Offers";

    private static bool IsThroughSdk => Settings.GetInstance().TryGet(Context, Way, out bool isOn) && isOn;

    public override IEnumerable<SceneObject?> Build() =>
    [
        Ui.Heading("An experiment that offers something"),
        Ui.Setting("Its name", _experiment, written => _experiment = written),
        Ui.Setting("Items", _items, written => _items = written),
        Ui.Setting("Price", _price, written => _price = written),
        Ui.Setting("All players of the game take part", () => _isGamewide, isOn => _isGamewide = isOn),
        Ui.Actions(3, ("Make it", () => _ = Make()), ("Take it away", () => _ = Remove())),
        Ui.Heading("What the player gets"),
        Ui.Setting("Ask through the publisher's SDK", static () => IsThroughSdk, SetWay),
        Ui.Plain("The first question of a run decides about the way."),
        Ui.Setting(
            "Tell what the studio knows of him",
            static () => GameServices.GetGifts().IsUserAttributesEnabled(),
            static isOn => GameServices.GetGifts().SetUserAttributesEnabled(isOn)),
        Ui.Actions(3, ("His variant", AskVariant), ("His offer", AskOffer), ("All his offers", AskAllOffers)),
        Ui.Live(() => _answer).Named("answer"),
    ];

    private static void SetWay(bool isThroughSdk)
    {
        Settings.GetInstance().CreateContext(Context);
        Settings.GetInstance().PutData(Context, Way, isThroughSdk, true);
    }

    private static string Describe(CRMOffer offer) => $"{offer.ExperimentId}: {offer.Name}, {offer.OfferedItems} for {offer.Price}";

    private Task Make() => BackendControl.Move(
        HttpMethod.Put,
        $"records/experiments/{Uri.EscapeDataString(_experiment)}",
        new
        {
            isGamewide = _isGamewide,
            variants = new[] { new { name = "offer", variables = new { id = _experiment, name = "A farmer's bargain", items = _items, price = _price } } },
        },
        "Players get the offer from now on.");

    private Task Remove() => BackendControl.Move(
        HttpMethod.Delete, $"records/experiments/{Uri.EscapeDataString(_experiment)}", null, "Nobody gets the offer any more.");

    private void AskVariant()
    {
        if (_assignments == null)
        {
            _ = GameServices.GetGifts();
            _assignments = ServiceUtils.LoadDependency<ICRMAssignmentService, QuenzaCRMAssignmentService>();
            _assignments.AssignmentSuccess += (_, answer) => Tell(answer.RequestId, $"{answer.Variant}: {answer.VariableId}");
            _assignments.AssignmentFail += (_, answer) => Tell(answer.RequestId, $"no variant {answer.ErrorCode}");
        }

        _assignments.RequestAssignment(NextId(), [], Asked());
    }

    private void AskOffer() => GetOffers().RequestOffer(NextId(), [], Asked());

    private void AskAllOffers() => GetOffers().RequestGameWideOffer(NextId(), "", [], []);

    private ICRMOfferService GetOffers()
    {
        if (_offers == null)
        {
            _ = GameServices.GetGifts();
            _offers = ServiceUtils.LoadDependency<ICRMOfferService, QuenzaCRMOfferService>();
            _offers.OfferRequestSuccess += (_, answer) => Tell(answer.RequestId, string.Join('\n', answer.Offers.Select(Describe)));
            _offers.OfferRequestFail += (_, answer) => Tell(answer.RequestId, $"no offer {answer.ErrorCode}");
        }

        return _offers;
    }

    private List<Dictionary<string, object?>> Asked() => [new() { ["experiment"] = _experiment }];

    private string NextId()
    {
        _answer = "...";
        return $"Request {++_requests}";
    }

    private void Tell(string request, string answer) => _answer = $"{request}: {answer}";
}
