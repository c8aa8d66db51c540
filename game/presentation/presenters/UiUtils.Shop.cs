namespace Vrelworks.Orchado;

public static partial class UiUtils
{
    public static void UpdateCatalogueItems(string type)
    {
    }

    public static string GetCurrentCatalogueTab() => "none";

    public static class Shop
    {
        public static void UpdateShopList(string type)
        {
        }

        public static string GetCurrentTab() => "none";

        /// <summary>Asks the shop to show a tab.</summary>
        public static void UpdateTabs(string type)
        {
        }
    }
}
