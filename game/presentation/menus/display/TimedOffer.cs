using MenuSystem;
using Nexo;
using Vrelworks.Framework.Core.App;

namespace Vrelworks.Orchado;

/// <summary>The sign of a pack that can be bought for a while: it counts down, and opens the menu of the pack.</summary>
/// <param name="offer">The name under which the time of the offer is kept.</param>
internal sealed class TimedOffer(string offer, MenuType menu, IMenuManager menus, SceneObject sign, Label timer)
{
    /// <summary>Seconds in which a touch was meant for the order that stood here before.</summary>
    private const float Settling = 1;

    /// <summary>Seconds in which a shop that has just opened delivers what was paid while the game was closed. A pack may have it in it.</summary>
    private const float Delivery = 0.1f;

    private SecondsLeft _left;
    private float _shown;

    /// <summary>Whether the player looks at the farm. The shop answers at any time, and he comes back to whatever he has left.</summary>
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

    /// <summary>Shows the sign as long as the shop sells the pack and its time runs; that time may begin now, if nothing lies over the farm.</summary>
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

    /// <summary>Counts down, once a frame.</summary>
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
        var status = offers.GetOfferStatus(offer, IsFarmOnTop && !offers.HasPaidRecently);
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
