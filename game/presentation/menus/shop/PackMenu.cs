using MenuSystem;
using Nexo;

namespace Vrelworks.Orchado;

/// <summary>A menu with a limited-time offer: a pack of goods that players buy for real money.</summary>
/// <param name="offerName">The offer's name in <see cref="OfferProvider"/>.</param>
/// <param name="title">The name of the pack, as shown to the player.</param>
/// <param name="analyticsName">The name of the purchase in analytics events.</param>
public abstract class PackMenu(MenuType type, string offerName, string productId, string title, string analyticsName)
    : RotatingImageMenu(type, analyticsName + "_menu")
{
    public Label timer = null!;
    public Button purchaseButton = null!;
    public Label priceText = null!;

    /// <summary>The badge that is visible when the pack is offered for the last time.</summary>
    public SceneObject finalOffer = null!;
    public Label finalOfferTimer = null!;

    private SceneObject _timerRow = null!;
    private CountdownText _countdown;
    private CountdownText _lastChanceCountdown;

    private OfferStatus Status => GameServices.GetOffers().GetOfferStatus(offerName, canInitiateEvent: false);

    public override void OnMenuWillAppear()
    {
        base.OnMenuWillAppear();
        var product = GameServices.GetStore().GetProductWithID(productId);
        priceText.Text = product is { } soldProduct ? UiUtils.FormatPrice(soldProduct) : "Sold out";
        purchaseButton.IsInteractable = product != null;
        finalOffer.SetActive(Status.isLastChance);

        // The badge already shows the remaining time.
        _timerRow.SetActive(!finalOffer.ActiveSelf);
    }

    public override void OnMenuDidDisappear()
    {
        base.OnMenuDidDisappear();
        FirstOrderLesson.Trigger();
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
        if (status.isActive && !StoreManager.OwnsPermanently(productId))
        {
            _countdown.Show(timer, status.timeLeft);
            _lastChanceCountdown.Show(finalOfferTimer, status.timeLeft);
        }
        else if (menuManager.activeMenu == this)
        {
            menuManager.Pop();
        }
    }

    /// <summary>Builds the menu's panel with the pack's image, content, remaining time and price.</summary>
    private protected UiBuilder BuildSheet(string sprite, params ReadOnlySpan<SceneObject?> content) =>
        Ui.Window(title, 900, out CloseButton).BetweenOrdersAndShelf().With(this).Children(
            Ui.Box("pack").Size(780, 400).Children(
                Ui.Rays(720).StoreIn(out AnimatedImage),
                Ui.Image(sprite).Size(486, 432),
                Ui.Box("last chance", Styles.RedBadge).Column().TopLeft(-30, 10).Rotated(8).StoreIn(out finalOffer).Children(
                    Ui.Text("Last day!", Styles.Tag),
                    Ui.Text("", Styles.Tag).StoreIn(out finalOfferTimer))),
            Ui.Row(gap: 16).Children(content),
            Ui.Row(gap: 12).StoreIn(out _timerRow).Children(
                Ui.Image("ui/clock").Size(48, 48),
                Ui.Text("", Styles.Body).StoreIn(out timer)),
            Ui.Button("", Styles.Green).Size(460, 140).StoreIn(out purchaseButton).StoreIn(out priceText));

    /// <summary>Builds the card of an item in the pack.</summary>
    /// <param name="productId">The ID of the product that contains only this item, or an empty string.</param>
    private protected static UiBuilder BuildItem(string sprite, string name, string productId = "") =>
        Ui.Box(name, Styles.Card).Size(250, 276).Children(
            Ui.Image("ui/glow").Size(210, 210).Top(4),
            Ui.Image(sprite).Size(150, 150).Top(26),
            BuildCaption(name).StoreIn(out SceneObject description),
            Ui.Box("yours").Fill().StoreIn(out SceneObject mark).Children(
                BuildCaption(OwnedBadge.Text),
                Ui.Image("ui/check").Size(90, 90).TopRight(-12, -16))).With(new OwnedBadge(productId, description, mark));

    private static UiBuilder BuildCaption(string text) =>
        Ui.Text(text, Styles.Small with { Size = 30, IsBold = true }).FillWidth(12).Height(76).Bottom(24);

    private void Buy()
    {
        SendEvent(analyticsName);
        new Purchase(productId, title)
        {
            ClosesMenuOnSuccess = true,
            HasCloseButton = false,
            OnEnded = isBought => SendOfferEvent(isBought ? "purchase_completed" : "purchase_failed"),
        }.Start();
        SendOfferEvent("button_click");
    }

    private void SendOfferEvent(string step) => OfferAnalytics.Send(step, offerName);
}
