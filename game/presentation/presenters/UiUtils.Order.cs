using System.Globalization;
using Nexo;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>The order whose tooltip is open.</summary>
    private static OrderData? activeOrder;

    /// <summary>
    /// Provides the values that the row of orders displays, including the tooltip of an order and the time until the next order.
    /// </summary>
    public static class Order
    {
        /// <summary>Passed to <see cref="UpdateOrders"/> if no tooltip has been opened or closed.</summary>
        internal const int TooltipUnchanged = 0;

        /// <summary>Passed to <see cref="UpdateOrders"/> when the tooltip of an order has been opened.</summary>
        internal const int TooltipOpened = 1;

        /// <summary>Passed to <see cref="UpdateOrders"/> when the tooltip of an order has been closed.</summary>
        internal const int TooltipClosed = 2;

        private const string OrderItemPath = "order.list.item";

        /// <summary>The maximum number of open orders at which the player is offered a video for more orders.</summary>
        private const int MaxOrdersForOffer = 5;

        /// <summary>The font size of the word "more" after the amount that the player still needs.</summary>
        private const float MissingUnitFontSize = 28;
        private static readonly Color DoneColor = Color.Parse("#65b03d");
        private static readonly Color MissingColor = Color.Parse("#513826");

        private static List<OrderData> Orders => game!.player.orders.activeOrders;

        private static OrderProvider Provider => GameServices.GetOrders();

        /// <summary>Updates the displayed orders, and stores which order's tooltip is open.</summary>
        /// <param name="isTooltipOn">
        /// The change of the tooltip: <see cref="TooltipOpened"/> if the tooltip of <paramref name="activeOrder"/> was opened,
        /// <see cref="TooltipClosed"/> if a tooltip was closed, or <see cref="TooltipUnchanged"/> if neither has happened.
        /// </param>
        public static void UpdateOrders(int isTooltipOn, OrderData? activeOrder)
        {
            UiUtils.activeOrder = isTooltipOn switch
            {
                TooltipOpened => activeOrder,
                TooltipClosed => null,
                _ => UiUtils.activeOrder,
            };
            var listBuilder = new ListValueBuilder(OrderItemPath);
            listBuilder.Add(first: 0, end: Orders.Count);
            listBuilder.Write(uiContext, "order.list.content");
            if (Orders.Count == 0)
            {
                return;
            }

            for (var i = 0; i < Orders.Count; i++)
            {
                UpdateOrder(uiContext.GetDataNode(OrderItemPath).GetChildNode(i), Orders[i]);
            }

            UpdateOrderRewarded();
        }

        /// <summary>Offers more orders in return for watching a video if only a few orders are open.</summary>
        public static void UpdateOrderRewarded() =>
            uiContext.SetValue("order.rewarded.active", Orders.Count <= MaxOrdersForOffer && CanOfferVideo);

        /// <summary>
        /// Returns the first order that needs more of a product than is stored or in production, or null if there is none.
        /// </summary>
        /// <remarks>
        /// Products are assigned to the orders in sequence, beginning with orders that can be delivered immediately. Orders whose tooltip
        /// already shows enough of the product are skipped.
        /// </remarks>
        /// <param name="missing">The amount that the order still needs, which never exceeds the amount in the order's tooltip.</param>
        public static OrderData? FindWaitingOrder(string product, out int missing)
        {
            var storedAmount = ProductUtils.GetNumberOfProduct(product);
            var unassignedAmount = storedAmount + BuildingUtils.GetExpectedAmount(product);

            // Orders that can be delivered immediately get their products first.
            foreach (var isReady in (ReadOnlySpan<bool>)[true, false])
            {
                foreach (var order in Orders)
                {
                    if (Provider.IsOrderReady(order) != isReady)
                    {
                        continue;
                    }

                    var requiredAmount = order.requirements.GetValueOrDefault(product);
                    unassignedAmount -= requiredAmount;

                    // Positive if there is not enough of the product for all orders up to this one.
                    var shortfall = -unassignedAmount;
                    var missingInTooltip = requiredAmount - storedAmount;
                    missing = Math.Min(missingInTooltip, shortfall);
                    if (missing > 0)
                    {
                        return order;
                    }
                }
            }

            missing = 0;
            return null;
        }

        public static void UpdateTooltip(OrderData order)
        {
            var customerName = CustomerVisualFactory.Instance.GetCustomer(order.customer).name;

            // A story without a placeholder begins with the customer's name.
            var hasPlaceholder = order.story.Contains('{');
            var story = hasPlaceholder
                ? string.Format(CultureInfo.InvariantCulture, order.story, customerName)
                : customerName + order.story;
            uiContext.SetValue("order.tooltip.text", story);
            uiContext.SetValue("order.tooltip.reward", order.rewardGold);
            uiContext.SetValue("order.tooltip.state", Provider.IsOrderReady(order) ? "ready" : "notReady");
            var productIds = order.requirements.Keys.ToArray();
            for (var i = 0; i < OrderProvider.MaxRequirements; i++)
            {
                var requirementNode = uiContext.GetDataNode("order.tooltip.requirement").GetChildNode(i);
                requirementNode.SetValue("active", i < productIds.Length);
                if (i < productIds.Length)
                {
                    var storageNode = uiContext.GetDataNode("order.tooltip.storage").GetChildNode(i);
                    UpdateRequirement(requirementNode, storageNode, order, productIds[i]);
                }
            }
        }

        /// <summary>Updates the displayed time until the next order.</summary>
        public static void UpdateOrderTimer()
        {
            var cooldown = Provider.getCooldownUntilNextOrNull();
            var wholeSeconds = (int?)cooldown?.TotalSeconds;
            uiContext.SetValue("order.timer.active", wholeSeconds >= 0);
            if (cooldown != null)
            {
                uiContext.SetValue("order.timer.text", FormatTime(cooldown.Value));
            }
        }

        /// <summary>Toggles whether the special offer is active. Has no visible effect, because no UI element uses this value.</summary>
        public static void UpdateOffer() => uiContext.SetValue("order.offer.active", !uiContext.GetValue<bool>("order.offer.active"));

        private static void UpdateOrder(DataNode orderNode, OrderData order)
        {
            var isReady = Provider.IsOrderReady(order);
            var waitingState = order == activeOrder ? "notReadyActive" : "notReady";
            orderNode.SetValue("customerImage", CustomerVisualFactory.Instance.GetCustomer(order.customer).image);
            orderNode.SetValue("data", order);
            orderNode.SetValue("reward", FormatGold(order.rewardGold));
            orderNode.SetValue("state", isReady ? "ready" : waitingState);
            orderNode.SetValue("amount", FormatSingleAmount(order, isReady));

            var productIds = order.requirements.Keys.ToArray();
            for (var i = 0; i < OrderProvider.MaxRequirements; i++)
            {
                var requirementNode = orderNode.FindDataNode("requirement").GetChildNode(i);
                requirementNode.SetValue("active", i < productIds.Length);
                if (i < productIds.Length)
                {
                    requirementNode.SetValue("image", ProductVisualFactory.Instance.GetProductImage(productIds[i]));
                }
            }
        }

        /// <summary>
        /// Returns the required amount if an order requests a single product. Otherwise returns an empty string, because the card has no
        /// space for several amounts.
        /// </summary>
        private static string FormatSingleAmount(OrderData order, bool isReady)
        {
            if (order.requirements.Count != 1)
            {
                return "";
            }

            var amount = order.requirements.Values.First();
            return isReady ? FormatGold(amount) : FormatMissing(amount);
        }

        private static void UpdateRequirement(DataNode requirementNode, DataNode storageNode, OrderData order, string productId)
        {
            var isFulfilled = Provider.IsOrderRequirementCompleted(order, productId);
            var requiredAmount = order.requirements[productId];
            var storedAmount = ProductUtils.GetNumberOfProduct(productId);
            var productImage = ProductVisualFactory.Instance.GetProductImage(productId);
            requirementNode.SetValue("text.color", isFulfilled ? DoneColor : MissingColor);
            requirementNode.SetValue("text", requiredAmount);
            var neededText = isFulfilled ? FormatGold(requiredAmount) : FormatMissingWithUnit(requiredAmount - storedAmount);
            requirementNode.SetValue("need", neededText);
            requirementNode.SetValue("image", productImage);
            storageNode.SetValue("state", isFulfilled ? "ready" : "notReady");
            storageNode.SetValue("image", productImage);
            storageNode.SetValue("text", storedAmount);
        }

        /// <summary>Formats the amount that the player still needs, followed by the word "more" in small print.</summary>
        private static string FormatMissingWithUnit(long amount)
        {
            var unitFontSize = Layout.IsWide ? Styles.MinFontSizeInWideWindow : MissingUnitFontSize;
            return $"{FormatMissing(amount)} <size={unitFontSize}>more</size>";
        }
    }
}
