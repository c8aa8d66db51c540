using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Offers a pack for real money while its time runs.</summary>
/// <param name="offer">The name under which the time of the offer is kept.</param>
/// <param name="title">The name of the pack.</param>
/// <param name="action">The name under which the purchase is reported.</param>
public abstract class PackMenu(MenuType type, string offer, string productId, string title, string action) : TurningMenu(type, action + "_menu")
{
    public Label timer = null!;
    public Button purchaseButton = null!;
    public Label priceText = null!;

    /// <summary>A badge that says that the offer will not come again.</summary>
    public SceneObject finalOffer = null!;
    public Label finalOfferTimer = null!;

    private SceneObject _clock = null!;
    private SecondsLeft _left;
    private SecondsLeft _finalLeft;

    private OfferStatus Status => GameServices.GetOffers().GetOfferStatus(offer, false);

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        var product = GameServices.GetStore().GetProductWithID(productId);
        priceText.Text = product is { } sold ? UiUtils.FormatPrice(sold) : "Sold out";
        purchaseButton.IsInteractable = product != null;
        finalOffer.SetActive(Status.isLastChance);

        // The badge tells the same time.
        _clock.SetActive(!finalOffer.ActiveSelf);
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        FirstOrder.Remind();
    }

    protected override void OnStart()
    {
        base.OnStart();
        purchaseButton.Clicked += Buy;
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        var status = Status;
        if (status.isActive && !StoreManager.Owns(productId))
        {
            _left.Show(timer, status.timeLeft);
            _finalLeft.Show(finalOfferTimer, status.timeLeft);
        }
        else if (menuManager.activeMenu == this)
        {
            menuManager.Pop();
        }
    }

    /// <summary>The sheet of a pack: its picture, what is in it, the time that is left and the price.</summary>
    private protected UiBuilder Sheet(string picture, params ReadOnlySpan<SceneObject?> content) =>
        Ui.Window(title, 900, out CloseButton).OverFields().With(this).Children(
            Ui.Box("pack").Size(780, 400).Children(
                Ui.Rays(720).StoreIn(out AnimatedImage),
                Ui.Image(picture).Size(486, 432),
                Ui.Box("last chance", Styles.RedBadge).Column().TopLeft(-30, 10).Rotated(8).StoreIn(out finalOffer).Children(
                    Ui.Text("Last day!", Styles.Tag),
                    Ui.Text("", Styles.Tag).StoreIn(out finalOfferTimer))),
            Ui.Row(gap: 16).Children(content),
            Ui.Row(gap: 12).StoreIn(out _clock).Children(
                Ui.Image("ui/clock").Size(48, 48),
                Ui.Text("", Styles.Body).StoreIn(out timer)),
            Ui.Button("", Styles.Green).Size(460, 140).StoreIn(out purchaseButton).StoreIn(out priceText));

    /// <summary>A thing of the pack.</summary>
    /// <param name="productId">The product that brings this thing alone, if there is one.</param>
    private protected static UiBuilder Thing(string picture, string name, string productId = "") =>
        Ui.Box(name, Styles.Card).Size(250, 276).Children(
            Ui.Image("ui/glow").Size(210, 210).Top(4),
            Ui.Image(picture).Size(150, 150).Top(26),
            Caption(name).StoreIn(out SceneObject description),
            Ui.Box("yours").Fill().StoreIn(out SceneObject mark).Children(
                Caption(OwnedMark.Text),
                Ui.Image("ui/check").Size(90, 90).TopRight(-12, -16))).With(new OwnedMark(productId, description, mark));

    private static UiBuilder Caption(string text) => Ui.Text(text, Styles.Small with { Size = 30, IsBold = true }).FillWidth(12).Height(76).Bottom(24);

    private void Buy()
    {
        Report(action);
        new Purchase(productId, title)
        {
            ClosesMenu = true,
            CanClose = false,
            Ended = isBought => ReportOffer(isBought ? "purchase_completed" : "purchase_failed"),
        }.Start();
        ReportOffer("button_click");
    }

    private void ReportOffer(string step) => OfferReport.Send(step, offer);
}
