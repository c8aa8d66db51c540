using System.Collections;
using System.Numerics;
using Nexo;
using Vrelworks.DataBinding.NexoComponents;
using Vrelworks.Framework.Services.Advertising;

namespace Vrelworks.Orchado;

/// <summary>Runs the strip of orders: which one is looked at, its delivery, and more orders for a video.</summary>
public sealed class OrderUIController
{
    private const int KeepActive = 0;
    private const int SetActive = 1;
    private const int ClearActive = 2;
    private const int OrdersForVideo = 3;
    private const float ScrollSeconds = 0.1f;

    private readonly ListComponentBinding _list;
    private readonly ScrollView _strip;
    private readonly SceneObject _orderTimer;
    private readonly SceneObject _orderRewarded;
    private readonly SceneObject _specialOffer;
    private readonly SceneObject _dailyChallengeItem;
    private readonly OrderTooltip _tooltip;
    private readonly RewardedTooltip _rewardedTooltip;
    private readonly Farewell _farewell;
    private ListItemButton? _selectedOrder;

    /// <param name="list">The orders; the other items stand in the same strip, before and after them.</param>
    /// <param name="orderTimer">The time until the next order; its first child is there while one is on its way.</param>
    /// <param name="orderRewarded">Offers more orders for a video; its first child is there while that is possible.</param>
    public OrderUIController(
        ListComponentBinding list,
        OrderTooltip tooltip,
        SceneObject orderTimer,
        Button orderRewarded,
        RewardedTooltip rewardedTooltip,
        SceneObject specialOffer,
        SceneObject dailyChallengeItem,
        Farewell farewell)
    {
        (_tooltip, _rewardedTooltip, _farewell) = (tooltip, rewardedTooltip, farewell);
        (_orderTimer, _orderRewarded) = (orderTimer, orderRewarded.Object);
        (_specialOffer, _dailyChallengeItem) = (specialOffer, dailyChallengeItem);
        (_list, _strip) = (list, list.Object.Get<ScrollView>()!);
        list.isSteady = true;
        list.OnListItemsCreatedEvent += Arrange;
        list.OnItemClickEvent += Choose;
        (_strip as ScrollRectWithEvents)?.OnDragEvent += () => Close(true);
        tooltip.Object.Get<Button>()!.Clicked += Deliver;
        orderRewarded.Clicked += OfferMoreOrders;
        rewardedTooltip.yes.Clicked += WatchForMoreOrders;
        OrderProvider.OnOrdersUpdated += OnOrdersUpdated;
        Touch.FingerDown += CloseByTouch;
        UiUtils.Order.UpdateOrders(KeepActive, null);
        Main.GetInstance().StartRoutine(CountDown());
    }

    private static AdManager Ads => GameServices.GetAdManager();

    /// <summary>Closes the bubbles; false when none is open.</summary>
    public bool PutAway()
    {
        var isOpen = _tooltip.Object.ActiveSelf || _rewardedTooltip.Object.ActiveSelf;
        if (isOpen)
        {
            GameServices.PlayEffect("uiclose");
            Close(true);
        }

        return isOpen;
    }

    /// <summary>What stands on a card. Cards are built anew when orders come or go, so the chosen one may be gone; its place is not.</summary>
    private static OrderData? OrderOf(ListItemButton? item) =>
        item == null ? null : UiUtils.uiContext.GetValue<OrderData>(item.ContextPath + ".data");

    private static float MiddleOf(SceneObject item) => Vector2.Transform(item.Get<Rectangle>()!.Area.Center, item.WorldMatrix).X;

    /// <summary>How far an item has to move, in world units, to be seen as a whole.</summary>
    private static float WayIntoView(SceneObject item)
    {
        var area = item.Get<Rectangle>()!.Area;
        var left = Vector2.Transform(new Vector2(area.X, 0), item.WorldMatrix).X;
        var right = Vector2.Transform(new Vector2(area.X + area.Width, 0), item.WorldMatrix).X;
        var (leftEdge, rightEdge) = WideDisplay.Edges;
        return left < leftEdge ? leftEdge - left : MathF.Min(0, rightEdge - right);
    }

    /// <summary>Keeps the time until the next order, also while other menus hide the strip.</summary>
    private IEnumerator CountDown()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            UiUtils.Order.UpdateOrderTimer();
            Arrange();
        }
    }

    /// <summary>The offer and the challenge stand before the orders, the timer and more orders behind them; an empty timer comes last.</summary>
    private void Arrange()
    {
        var isWaiting = _orderTimer.GetChild(0).ActiveSelf;
        var (next, last) = isWaiting ? (_orderTimer, _orderRewarded) : (_orderRewarded, _orderTimer);
        last.MoveToLast();
        next.MoveTo(last.SiblingIndex - 1);
        _specialOffer.MoveToFirst();
        _dailyChallengeItem.MoveTo(1);
    }

    private void OnOrdersUpdated()
    {
        UiUtils.Order.UpdateOrders(KeepActive, null);
        _rewardedTooltip.Hide();
    }

    private void Choose(ListItemButton item)
    {
        AnalyticsUtils.SendUIEvent("order", "ingame_menu");
        if (item.ContextPath == _selectedOrder?.ContextPath)
        {
            if (!_tooltip.IsNew)
            {
                GameServices.PlayEffect("uiclose");
                Close(true);
            }
        }
        else if (OrderOf(item) is { } order)
        {
            GameServices.PlayEffect("orderwindowopen");
            Open(item, order);
        }
    }

    private void Open(ListItemButton item, OrderData order)
    {
        _selectedOrder = item;
        _rewardedTooltip.Hide();
        UiUtils.Order.UpdateTooltip(order);
        _tooltip.Show(() => BringIntoView((CardAt(item.ContextPath) ?? item).Object));
        UiUtils.Order.UpdateOrders(SetActive, order);
    }

    private ListItemButton? CardAt(string path) => _list.GetCurrentListItems().Find(card => card.ContextPath == path)?.Object.Get<ListItemButton>();

    /// <summary>Scrolls until a card is seen as a whole.</summary>
    /// <returns>Where its middle will be, in the world.</returns>
    private float BringIntoView(SceneObject card)
    {
        var content = _strip.Content!;
        Tweens.Cancel(content.Object);
        var way = WayIntoView(card);
        if (way != 0)
        {
            _strip.Stop();
            var target = content.AnchoredPosition + new Vector2(way / content.Object.WorldMatrix.M11, 0);
            Tweens.MoveAnchored(content, target, ScrollSeconds);
        }

        return MiddleOf(card) + way;
    }

    private void Close(bool closeRewarded)
    {
        if (_selectedOrder != null)
        {
            _selectedOrder = null;
            UiUtils.Order.UpdateOrders(ClearActive, null);
        }

        _tooltip.Hide();
        if (closeRewarded)
        {
            _rewardedTooltip.Hide();
        }
    }

    private void Deliver()
    {
        if (OrderOf(_selectedOrder) is not { } order)
        {
            return;
        }

        var (start, place) = (_tooltip.coinImage.Position, _selectedOrder!.Object.Position);
        if (!GameServices.GetOrders().tryCompleteQuest(order.id))
        {
            GameServices.PlayEffect("uiinactivetap");
            return;
        }

        AnimationUtils.CreateCoinCollectionAnimation(order.rewardGold, start);
        _farewell.Wave(CustomerVisualFactory.Instance.GetCustomer(order.customer).image, place);
        Close(true);
        UiUtils.Order.UpdateOrders(KeepActive, null);
    }

    private void OfferMoreOrders()
    {
        if (!_orderRewarded.GetChild(0).ActiveInHierarchy)
        {
            return;
        }

        if (_rewardedTooltip.Object.ActiveSelf)
        {
            if (!_rewardedTooltip.IsNew)
            {
                _rewardedTooltip.Hide();
            }

            return;
        }

        Ads.NotifyRewardedAd(RewardedAdNotificationType.DidPrompt | RewardedAdNotificationType.DidSurface, RewardedSurfaces.NewOrders);
        _rewardedTooltip.Show(() => BringIntoView(_orderRewarded));
        AnalyticsUtils.SendUIEvent("order_generate_menu", "ingame_menu");
    }

    private void WatchForMoreOrders()
    {
        Close(true);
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
                GameServices.GetOrders().bulkGenerate(OrdersForVideo);
            },
            RewardedSurfaces.NewOrders);
    }

    /// <summary>A touch of anything but the orders closes the tooltip, once the player has learnt what it is for.</summary>
    private void CloseByTouch(Finger finger)
    {
        if (_selectedOrder == null || !Lessons.IsDone(Lessons.Merge) || !Lessons.IsDone(Lessons.Order))
        {
            return;
        }

        var hits = EventSystem.RaycastAll(finger.Position);
        var behindTooltips = hits.Find(hit => hit.Object != _tooltip.Object && hit.Object != _rewardedTooltip.Object);
        if (hits.Count == 0 || (behindTooltips != null && behindTooltips.Object.Get<ListItemButton>() == null))
        {
            Close(false);
        }
    }
}
