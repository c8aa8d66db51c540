using MenuSystem;
using Nexo;
using Vrelworks.Framework.Core.App;

namespace Vrelworks.Orchado;

/// <summary>The button of a pack that is offered for a limited time. Counts down and opens the pack's menu.</summary>
/// <param name="offer">The offer's name in <see cref="OfferProvider"/>.</param>
internal sealed class TimedOffer(string offer, MenuType menu, IMenuManager menus, SceneObject sign, Label timer)
{
    /// <summary>
    /// Taps are ignored for this time after the button appears, in seconds, because they were probably meant for the order at its position.
    /// </summary>
    private const float Settling = 1;

    /// <summary>
    /// The time that the store gets after start to deliver purchases that were paid while the game was closed, in seconds. One of them may
    /// be the pack.
    /// </summary>
    private const float Delivery = 0.1f;

    private SecondsLeft _left;
    private float _shown;

    /// <summary>Whether the farm is visible without a menu or dialog over it. The store can respond at any time.</summary>
    private bool IsFarmOnTop => menus.activeMenu?.type == MenuType.InGame && !VXApp.IsWaitingForPlayer;

    private OfferStatus Status => GameServices.GetOffers().GetOfferStatus(offer, false);

    public void Open()
    {
        if (Time.RealTime - _shown < Settling)
        {
            return;
        }

        GameServices.PlayEffect("uitap");
        menus.PresentMenu(menu);
        OfferReport.Send("click", offer);
    }

    /// <summary>
    /// Shows the button while the store sells the pack and the offer has time left. Starts the offer if it is due and nothing covers the
    /// farm.
    /// </summary>
    public void Refresh(bool isOwned)
    {
        var store = GameServices.GetStore();
        if (isOwned || store.didFetchProducts)
        {
            Show(!isOwned);
        }
        else
        {
            store.FetchProducts(isSold => Util.DelayedCall(Delivery, () => Show(isSold)));
        }
    }

    /// <summary>Updates the countdown. Must be called every frame.</summary>
    public void Update()
    {
        if (!sign.ActiveInHierarchy)
        {
            return;
        }

        var left = Status.timeLeft;
        _left.Show(timer, left);
        if (left <= TimeSpan.Zero)
        {
            sign.SetActive(false);
        }
    }

    private void Show(bool isSold)
    {
        if (!isSold)
        {
            sign.SetActive(false);
            return;
        }

        var offers = GameServices.GetOffers();
        var status = offers.GetOfferStatus(offer, IsFarmOnTop && !offers.HasJustPaid);
        if (status.isNewActivation)
        {
            menus.PresentMenu(menu);
            OfferReport.Send("first_popup", offer);
        }

        if (status.timeLeft <= TimeSpan.Zero)
        {
            return;
        }

        if (!sign.ActiveInHierarchy)
        {
            OfferReport.Send("visible", offer);
            _shown = Time.RealTime;
        }

        sign.SetActive(true);
    }
}
