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
    private const int MergeLesson = 1;
    private const int OrderLesson = 2;

    private readonly ScrollView _strip;
    private readonly OrderTooltip _tooltip;
    private readonly RewardedTooltip _rewardedTooltip;
    private ListItemButton? _selectedOrder;

    /// <param name="list">The orders; the other items stand in the same strip, before and after them.</param>
    public OrderUIController(
        ListComponentBinding list,
        OrderTooltip tooltip,
        SceneObject orderTimer,
        Button orderRewarded,
        RewardedTooltip rewardedTooltip,
        SceneObject specialOffer,
        SceneObject dailyChallengeItem)
    {
        (_tooltip, _rewardedTooltip) = (tooltip, rewardedTooltip);
        _strip = list.Object.Get<ScrollView>()!;
        list.OnListItemsCreatedEvent += Arrange;
        list.OnItemClickEvent += Choose;
        (_strip as ScrollRectWithEvents)?.OnDragEvent += () => Close(true);
        tooltip.Object.Get<Button>()!.Clicked += Deliver;
        orderRewarded.Clicked += OfferMoreOrders;
        rewardedTooltip.Object.Get<Button>()!.Clicked += WatchForMoreOrders;
        OrderProvider.OnOrdersUpdated += OnOrdersUpdated;
        Touch.FingerDown += CloseByTouch;
        Arrange();
        UiUtils.Order.UpdateOrders(KeepActive, null);

        void Arrange()
        {
            orderTimer.MoveToLast();
            orderRewarded.Object.MoveToLast();
            dailyChallengeItem.MoveToFirst();
            specialOffer.MoveToFirst();
        }
    }

    private static AdManager Ads => GameServices.GetAdManager();

    /// <summary>Ends listening to the game.</summary>
    public void Release()
    {
        OrderProvider.OnOrdersUpdated -= OnOrdersUpdated;
        Touch.FingerDown -= CloseByTouch;
    }

    /// <summary>What stands on a card. Cards are built anew when orders come or go, so the chosen one may be gone; its place is not.</summary>
    private static OrderData? OrderOf(ListItemButton? item) =>
        item == null ? null : UiUtils.uiContext.GetValue<OrderData>(item.ContextPath + ".data");

    /// <summary>How far an item has to move, in world units, to be seen as a whole.</summary>
    private static float WayIntoView(SceneObject item)
    {
        var area = item.Get<Rectangle>()!.Area;
        var left = Vector2.Transform(new Vector2(area.X, 0), item.World).X;
        var right = Vector2.Transform(new Vector2(area.X + area.Width, 0), item.World).X;
        var (leftEdge, rightEdge) = (Camera.Main.ScreenToWorld(Vector2.Zero).X, Camera.Main.ScreenToWorld(new Vector2(Screen.Width, 0)).X);
        return left < leftEdge ? leftEdge - left : MathF.Min(0, rightEdge - right);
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
            GameServices.PlayEffect("uiclose");
            Close(true);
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
        var content = _strip.Content!;
        var way = WayIntoView(item.Object);
        Tweens.Cancel(content.Object);
        if (way != 0)
        {
            _strip.Stop();
            var target = content.AnchoredPosition + new Vector2(way / content.Object.World.M11, 0);
            Tweens.MoveAnchored(content, target, ScrollSeconds);
        }

        UiUtils.Order.UpdateTooltip(order);
        _tooltip.Show(Vector2.Transform(item.Object.Get<Rectangle>()!.Area.Center, item.Object.World).X + way);
        UiUtils.Order.UpdateOrders(SetActive, order);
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

        var start = _tooltip.coinImage.Position;
        if (!GameServices.GetOrders().tryCompleteQuest(order.id))
        {
            GameServices.PlayEffect("uiinactivetap");
            return;
        }

        AnimationUtils.CreateCoinCollectionAnimation(order.rewardGold, start);
        Close(true);
        UiUtils.Order.UpdateOrders(KeepActive, null);
    }

    private void OfferMoreOrders()
    {
        if (_rewardedTooltip.Object.ActiveSelf)
        {
            _rewardedTooltip.Hide();
            return;
        }

        Ads.NotifyRewardedAd(RewardedAdNotificationType.DidPrompt | RewardedAdNotificationType.DidSurface, RewardedSurfaces.NewOrders);
        _rewardedTooltip.Show();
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
        if (_selectedOrder == null || !ConfigUtils.IsTutorialCompleted(MergeLesson) || !ConfigUtils.IsTutorialCompleted(OrderLesson))
        {
            return;
        }

        var touched = EventSystem.RaycastAll(finger.Position) is [var topmost, ..] ? topmost.Object : null;
        var isAboutOrders = touched?.Get<ListItemButton>() != null || touched == _tooltip.Object || touched == _rewardedTooltip.Object;
        if (!isAboutOrders)
        {
            Close(false);
        }
    }
}
