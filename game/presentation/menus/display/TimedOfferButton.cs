using MenuSystem;
using Nexo;
using Vrelworks.Framework.Core.App;

namespace Vrelworks.Orchado;

/// <summary>The button of a pack that is offered for a limited time. Counts down and opens the pack's menu.</summary>
/// <param name="offerName">The offer's name in <see cref="OfferProvider"/>.</param>
internal sealed class TimedOfferButton(
    string offerName, string productId, MenuType packMenu, IMenuManager menus, SceneObject button, Label timerLabel)
{
    /// <summary>
    /// How long taps are ignored after the button has appeared, in seconds. These taps were probably meant for the order that was in its
    /// place.
    /// </summary>
    private const float TapProtectionTime = 1;

    /// <summary>
    /// How long to wait after the store has responded before the button is shown, in seconds. In this time, the store reports purchases
    /// that were paid for while the game was closed. The offered pack may be one of them.
    /// </summary>
    private const float PurchaseDeliveryTime = 0.1f;

    private CountdownText _countdown;
    private float _shownAt;

    /// <summary>Whether no menu or dialog covers the farm. Checked when the store responds, because that can happen at any time.</summary>
    private bool IsFarmOnTop => menus.activeMenu?.type == MenuType.InGame && !VXApp.IsWaitingForPlayer;

    private bool IsOwned => StoreManager.OwnsPermanently(productId);

    private OfferStatus Status => GameServices.GetOffers().GetOfferStatus(offerName, canInitiateEvent: false);

    public void Open()
    {
        if (Time.RealTime - _shownAt < TapProtectionTime)
        {
            return;
        }

        GameServices.PlayEffect("uitap");
        menus.PresentMenu(packMenu);
        OfferAnalytics.Send("click", offerName);
    }

    /// <summary>
    /// Shows the button if the store is available, the player does not own the pack and the offer has time left. Starts the offer if it is
    /// due and no menu covers the farm.
    /// </summary>
    public void Refresh()
    {
        var store = GameServices.GetStore();
        if (IsOwned || store.didFetchProducts)
        {
            UpdateVisibility(!IsOwned);
        }
        else
        {
            // Wait a moment after the store has responded, because it may still report that the player has already paid for the pack.
            store.FetchProducts(isAvailable => Util.DelayedCall(PurchaseDeliveryTime, () => UpdateVisibility(isAvailable && !IsOwned)));
        }
    }

    /// <summary>Updates the countdown. Must be called every frame.</summary>
    public void Update()
    {
        if (!button.ActiveInHierarchy)
        {
            return;
        }

        var timeLeft = Status.timeLeft;
        _countdown.Show(timerLabel, timeLeft);
        if (timeLeft <= TimeSpan.Zero)
        {
            button.SetActive(false);
        }
    }

    /// <summary>Shows or hides the button. If the offer starts now, also opens the pack's menu.</summary>
    /// <param name="isAvailable">Whether the store is available and the player does not own the pack yet.</param>
    private void UpdateVisibility(bool isAvailable)
    {
        if (!isAvailable)
        {
            button.SetActive(false);
            return;
        }

        var offers = GameServices.GetOffers();
        var canStartOffer = IsFarmOnTop && !offers.HasPaidRecently;
        var status = offers.GetOfferStatus(offerName, canStartOffer);
        if (status.isNewActivation)
        {
            menus.PresentMenu(packMenu);
            OfferAnalytics.Send("first_popup", offerName);
        }

        if (status.timeLeft <= TimeSpan.Zero)
        {
            // If the button is visible, its next update hides it.
            return;
        }

        if (!button.ActiveInHierarchy)
        {
            OfferAnalytics.Send("visible", offerName);
            _shownAt = Time.RealTime;
        }

        button.SetActive(true);
    }
}
