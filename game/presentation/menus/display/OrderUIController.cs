using System.Collections;
using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>Controls the row of orders: selection, delivery, and additional orders in return for watching a video.</summary>
public sealed class OrderUIController
{
    private const int OrdersPerVideo = 3;
    private const float ScrollDuration = 0.1f;

    private readonly ListComponentBinding _orderList;
    private readonly ScrollView _scrollView;
    private readonly SceneObject _orderTimer;
    private readonly SceneObject _moreOrdersOffer;
    private readonly SceneObject _specialOffer;
    private readonly SceneObject _dailyChallengeItem;
    private readonly OrderTooltip _tooltip;
    private readonly RewardedTooltip _moreOrdersTooltip;
    private readonly CustomerFarewell _farewellAnimation;
    private ListItemButton? _selectedOrder;

    /// <param name="orderList">The list of orders. The other items are placed before and after the orders in the same row.</param>
    /// <param name="orderTimer">The time until the next order. Its first child is active while an order is on its way.</param>
    /// <param name="moreOrdersButton">Offers more orders for watching a video. Its first child is active while there is an offer.</param>
    public OrderUIController(
        ListComponentBinding orderList,
        OrderTooltip tooltip,
        SceneObject orderTimer,
        Button moreOrdersButton,
        RewardedTooltip moreOrdersTooltip,
        SceneObject specialOffer,
        SceneObject dailyChallengeItem,
        CustomerFarewell farewellAnimation)
    {
        _orderList = orderList;
        _scrollView = orderList.Object.Get<ScrollView>()!;
        _tooltip = tooltip;
        _orderTimer = orderTimer;
        _moreOrdersOffer = moreOrdersButton.Object;
        _moreOrdersTooltip = moreOrdersTooltip;
        _specialOffer = specialOffer;
        _dailyChallengeItem = dailyChallengeItem;
        _farewellAnimation = farewellAnimation;

        orderList.hasStablePaths = true;
        orderList.OnListItemsCreatedEvent += SortItems;
        orderList.OnItemClickEvent += ToggleTooltip;
        (_scrollView as ScrollRectWithEvents)?.OnDragEvent += () => CloseTooltips(includesMoreOrdersTooltip: true);
        tooltip.Object.Get<Button>()!.Clicked += DeliverOrder;
        moreOrdersButton.Clicked += ToggleMoreOrdersTooltip;
        moreOrdersTooltip.yes.Clicked += WatchVideo;
        OrderProvider.OnOrdersUpdated += OnOrdersUpdated;
        Touch.FingerDown += CloseOnOutsideTouch;
        UiUtils.Order.UpdateOrders(UiUtils.Order.TooltipUnchanged, null);
        Main.GetInstance().StartCoroutine(UpdateTimerEverySecond());
    }

    private static AdManager Ads => GameServices.GetAdManager();

    /// <summary>Closes the open tooltip, and returns whether there was one.</summary>
    public bool TryCloseTooltips()
    {
        var isOpen = _tooltip.Object.ActiveSelf || _moreOrdersTooltip.Object.ActiveSelf;
        if (!isOpen)
        {
            return false;
        }

        GameServices.PlayEffect("uiclose");
        CloseTooltips(includesMoreOrdersTooltip: true);
        return true;
    }

    /// <summary>Returns the order that a card displays.</summary>
    /// <remarks>Also works for a card that has been replaced since it was selected, because its context path stays valid.</remarks>
    private static OrderData? GetOrder(ListItemButton? item) =>
        item == null ? null : UiUtils.uiContext.GetValue<OrderData>(item.ContextPath + ".data");

    private static float GetCenterX(SceneObject item) => Vector2.Transform(item.Get<UiTransform>()!.Area.Center, item.WorldMatrix).X;

    /// <summary>Returns how far the row must scroll to show an item completely, in world units.</summary>
    private static float GetScrollDistance(SceneObject item)
    {
        var area = item.Get<UiTransform>()!.Area;
        var itemLeft = Vector2.Transform(new Vector2(area.X, 0), item.WorldMatrix).X;
        var itemRight = Vector2.Transform(new Vector2(area.X + area.Width, 0), item.WorldMatrix).X;
        var (leftLimit, rightLimit) = InGameLayout.HorizontalLimits;
        if (itemLeft < leftLimit)
        {
            return leftLimit - itemLeft;
        }

        return itemRight > rightLimit ? rightLimit - itemRight : 0;
    }

    /// <summary>Updates the time until the next order every second, even while another menu hides the row of orders.</summary>
    private IEnumerator UpdateTimerEverySecond()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            UiUtils.Order.UpdateOrderTimer();
            SortItems();
        }
    }

    /// <summary>
    /// Sorts the row: special offer, daily challenge, orders, then the timer and the offer of more orders. A hidden timer comes last.
    /// </summary>
    private void SortItems()
    {
        var isTimerVisible = _orderTimer.GetChild(0).ActiveSelf;
        var lastItem = isTimerVisible ? _moreOrdersOffer : _orderTimer;
        var secondToLastItem = isTimerVisible ? _orderTimer : _moreOrdersOffer;
        lastItem.MakeLastSibling();
        secondToLastItem.SetSiblingIndex(lastItem.SiblingIndex - 1);
        _specialOffer.MakeFirstSibling();
        _dailyChallengeItem.SetSiblingIndex(1);
    }

    private void OnOrdersUpdated()
    {
        UiUtils.Order.UpdateOrders(UiUtils.Order.TooltipUnchanged, null);
        _moreOrdersTooltip.Hide();
    }

    private void ToggleTooltip(ListItemButton item)
    {
        AnalyticsUtils.SendUIEvent("order", "ingame_menu");
        var isSelected = item.ContextPath == _selectedOrder?.ContextPath;
        if (isSelected && _tooltip.WasJustOpened)
        {
            // This is probably the second half of a double click, which should not close the tooltip.
            return;
        }

        if (isSelected)
        {
            GameServices.PlayEffect("uiclose");
            CloseTooltips(includesMoreOrdersTooltip: true);
            return;
        }

        var order = GetOrder(item);
        if (order != null)
        {
            GameServices.PlayEffect("orderwindowopen");
            OpenTooltip(item, order);
        }
    }

    private void OpenTooltip(ListItemButton item, OrderData order)
    {
        _selectedOrder = item;
        _moreOrdersTooltip.Hide();
        UiUtils.Order.UpdateTooltip(order);
        _tooltip.Show(() => ScrollIntoView(GetCurrentCard(item)));
        UiUtils.Order.UpdateOrders(UiUtils.Order.TooltipOpened, order);
    }

    /// <summary>
    /// Returns the current card of the order that a selected card displays. All cards are recreated when the orders change.
    /// </summary>
    private SceneObject GetCurrentCard(ListItemButton selectedCard)
    {
        var currentCard = _orderList.GetCurrentListItems().Find(card => card.ContextPath == selectedCard.ContextPath);
        return (currentCard ?? selectedCard).Object;
    }

    /// <summary>
    /// Scrolls the row of orders until a card is completely visible. Returns the X coordinate of the card's centre after scrolling, in
    /// world units.
    /// </summary>
    private float ScrollIntoView(SceneObject card)
    {
        var content = _scrollView.Content!;
        Tweens.Cancel(content.Object);

        var distance = GetScrollDistance(card);
        if (distance != 0)
        {
            _scrollView.Stop();
            var worldUnitsPerCanvasUnit = content.Object.WorldMatrix.M11;
            var targetPosition = content.AnchoredPosition + new Vector2(distance / worldUnitsPerCanvasUnit, 0);
            Tweens.MoveAnchored(content, targetPosition, ScrollDuration);
        }

        return GetCenterX(card) + distance;
    }

    private void CloseTooltips(bool includesMoreOrdersTooltip)
    {
        if (_selectedOrder != null)
        {
            _selectedOrder = null;
            UiUtils.Order.UpdateOrders(UiUtils.Order.TooltipClosed, null);
        }

        _tooltip.Hide();
        if (includesMoreOrdersTooltip)
        {
            _moreOrdersTooltip.Hide();
        }
    }

    private void DeliverOrder()
    {
        var order = GetOrder(_selectedOrder);
        if (order == null)
        {
            return;
        }

        // Completing the order replaces the cards, so the positions must be read first.
        var coinPosition = _tooltip.coinImage.Position;
        var customerPosition = GetCurrentCard(_selectedOrder!).Position;
        if (!GameServices.GetOrders().tryCompleteQuest(order.id))
        {
            GameServices.PlayEffect("uiinactivetap");
            return;
        }

        AnimationUtils.CreateCoinCollectionAnimation(order.rewardGold, coinPosition);
        _farewellAnimation.Play(CustomerVisualFactory.Instance.GetCustomer(order.customer).image, customerPosition);
        CloseTooltips(includesMoreOrdersTooltip: true);
        UiUtils.Order.UpdateOrders(UiUtils.Order.TooltipUnchanged, null);
    }

    private void ToggleMoreOrdersTooltip()
    {
        var isOfferAvailable = _moreOrdersOffer.GetChild(0).ActiveInHierarchy;
        if (!isOfferAvailable)
        {
            return;
        }

        if (_moreOrdersTooltip.Object.ActiveSelf)
        {
            // The second half of a double click should not close the tooltip.
            if (!_moreOrdersTooltip.WasJustOpened)
            {
                _moreOrdersTooltip.Hide();
            }

            return;
        }

        CloseTooltips(includesMoreOrdersTooltip: false);
        Ads.NotifyRewardedAd(RewardedAdNotificationType.DidPrompt | RewardedAdNotificationType.DidSurface, RewardedSurfaces.NewOrders);
        _moreOrdersTooltip.Show(() => ScrollIntoView(_moreOrdersOffer));
        AnalyticsUtils.SendUIEvent("order_generate_menu", "ingame_menu");
    }

    private void WatchVideo()
    {
        CloseTooltips(includesMoreOrdersTooltip: true);
        if (!Ads.CanShowRewardedVideo())
        {
            return;
        }

        Ads.NotifyRewardedAd(
            RewardedAdNotificationType.DidPromptAccept | RewardedAdNotificationType.DidSurfaceClick, RewardedSurfaces.NewOrders);
        Ads.ShowRewardedVideo(
            static () =>
            {
                AnalyticsUtils.SendUIEvent("rewarded_order_generate", "order_generate_menu");
                GameServices.GetOrders().bulkGenerate(OrdersPerVideo);
            },
            RewardedSurfaces.NewOrders);
    }

    /// <summary>
    /// Closes the tooltip if the player touches neither the tooltip nor an order. Does nothing until the lessons about orders are done.
    /// </summary>
    private void CloseOnOutsideTouch(Finger finger)
    {
        if (_selectedOrder == null || !Lessons.IsDone(Lessons.Merge) || !Lessons.IsDone(Lessons.Order))
        {
            return;
        }

        var hits = EventSystem.RaycastAll(finger.Position);
        var firstHitBelowTooltips = hits.Find(hit => hit.Object != _tooltip.Object && hit.Object != _moreOrdersTooltip.Object);
        var isOnTooltipOnly = hits.Count > 0 && firstHitBelowTooltips == null;
        var isOnOrder = firstHitBelowTooltips?.Object.Get<ListItemButton>() != null;
        if (!isOnTooltipOnly && !isOnOrder)
        {
            CloseTooltips(includesMoreOrdersTooltip: false);
        }
    }
}
