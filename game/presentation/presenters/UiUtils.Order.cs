using System.Globalization;
using Nexo;
using Vrelworks.DataBinding.Core;

namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    /// <summary>The order whose tooltip is open.</summary>
    private static OrderData? activeOrder;

    /// <summary>The customers' orders, their tooltip, and when the next one comes.</summary>
    public static class Order
    {
        private const string OrderItem = "order.list.item";
        private const int Open = 1;
        private const int Close = 2;

        /// <summary>So few orders that more can be had for a video.</summary>
        private const int FewOrders = 5;

        private static readonly Color Done = Color.Parse("#65b03d");
        private static readonly Color Missing = Color.Parse("#513826");

        private static List<OrderData> Orders => game!.player.orders.activeOrders;

        private static OrderProvider Provider => GameServices.GetOrders();

        /// <summary>Writes the list of orders; the tooltip is kept (0), opened for an order (1) or closed (2).</summary>
        public static void UpdateOrders(int isTooltipOn, OrderData? activeOrder)
        {
            UiUtils.activeOrder = isTooltipOn switch
            {
                Open => activeOrder,
                Close => null,
                _ => UiUtils.activeOrder,
            };
            var list = new ListText(OrderItem);
            list.Add(0, Orders.Count);
            list.Write(uiContext, "order.list.content");
            if (Orders.Count == 0)
            {
                return;
            }

            for (var i = 0; i < Orders.Count; i++)
            {
                Write(uiContext.GetDataNode(OrderItem).GetChildNode(i), Orders[i]);
            }

            UpdateOrderRewarded();
        }

        /// <summary>Offers more orders for a video when there are few.</summary>
        public static void UpdateOrderRewarded() => uiContext.SetValue("order.rewarded.active", Orders.Count <= FewOrders && CanOfferVideo);

        /// <summary>
        /// The first order for which too little of a product is left by those before it, with all that is on its way. What can be delivered at once
        /// comes before all others. Whose own bubble says that there is enough does not seem to wait.
        /// </summary>
        /// <param name="missing">How much it still wants, and never more than its own bubble says.</param>
        public static OrderData? FindWaiting(string product, out int missing)
        {
            var amount = ProductUtils.GetNumberOfProduct(product) + BuildingUtils.CountComing(product);
            foreach (var isReady in (ReadOnlySpan<bool>)[true, false])
            {
                foreach (var order in Orders)
                {
                    var wanted = Provider.IsOrderReady(order) == isReady ? order.requirements.GetValueOrDefault(product) : 0;
                    amount -= wanted;
                    missing = Math.Min(wanted - ProductUtils.GetNumberOfProduct(product), -amount);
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
            var customer = CustomerVisualFactory.Instance.GetCustomer(order.customer).name;
            uiContext.SetValue(
                "order.tooltip.text",
                order.story.Contains('{') ? string.Format(CultureInfo.InvariantCulture, order.story, customer) : customer + order.story);
            uiContext.SetValue("order.tooltip.reward", order.rewardGold);
            uiContext.SetValue("order.tooltip.state", Provider.IsOrderReady(order) ? "ready" : "notReady");
            var products = order.requirements.Keys.ToArray();
            for (var i = 0; i < OrderProvider.MaxRequirements; i++)
            {
                var requirement = uiContext.GetDataNode("order.tooltip.requirement").GetChildNode(i);
                requirement.SetValue("active", i < products.Length);
                if (i < products.Length)
                {
                    WriteRequirement(requirement, uiContext.GetDataNode("order.tooltip.storage").GetChildNode(i), order, products[i]);
                }
            }
        }

        /// <summary>Refreshes the time until the next order.</summary>
        public static void UpdateOrderTimer()
        {
            var cooldown = Provider.getCooldownUntilNextOrNull();
            uiContext.SetValue("order.timer.active", cooldown is { TotalSeconds: > -1 });
            if (cooldown != null)
            {
                uiContext.SetValue("order.timer.text", FormatTime(cooldown.Value));
            }
        }

        public static void UpdateOffer() => uiContext.SetValue("order.offer.active", !uiContext.GetValue<bool>("order.offer.active"));

        private static void Write(DataNode item, OrderData order)
        {
            var waiting = order == activeOrder ? "notReadyActive" : "notReady";
            item.SetValue("customerImage", CustomerVisualFactory.Instance.GetCustomer(order.customer).image);
            item.SetValue("data", order);
            item.SetValue("reward", FormatGold(order.rewardGold));
            var isReady = Provider.IsOrderReady(order);
            item.SetValue("state", isReady ? "ready" : waiting);
            item.SetValue("amount", order.requirements.Values.ToArray() switch
            {
                [var wanted] => isReady ? FormatGold(wanted) : FormatMissing(wanted),
                _ => "",
            });
            var products = order.requirements.Keys.GetEnumerator();
            for (var i = 0; i < OrderProvider.MaxRequirements; i++)
            {
                var requirement = item.FindDataNode("requirement").GetChildNode(i);
                var isThere = products.MoveNext();
                requirement.SetValue("active", isThere);
                if (isThere)
                {
                    requirement.SetValue("image", ProductVisualFactory.Instance.GetProductImage(products.Current));
                }
            }
        }

        private static void WriteRequirement(DataNode requirement, DataNode storage, OrderData order, string product)
        {
            var isDone = Provider.IsOrderRequirementCompleted(order, product);
            var (wanted, stored) = (order.requirements[product], ProductUtils.GetNumberOfProduct(product));
            var image = ProductVisualFactory.Instance.GetProductImage(product);
            requirement.SetValue("text.color", isDone ? Done : Missing);
            requirement.SetValue("text", wanted);
            requirement.SetValue("need", isDone ? FormatGold(wanted) : $"{FormatMissing(wanted - stored)} <size={(Layout.IsWide ? Styles.MinSizeInWideWindow : 28)}>more</size>");
            requirement.SetValue("image", image);
            storage.SetValue("state", isDone ? "ready" : "notReady");
            storage.SetValue("image", image);
            storage.SetValue("text", stored);
        }
    }
}
