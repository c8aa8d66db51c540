namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static class Order
    {
        /// <summary>Writes the list of orders; the tooltip is kept (0), opened for an order (1) or closed (2).</summary>
        public static void UpdateOrders(int isTooltipOn, OrderData? activeOrder)
        {
        }
    }
}
