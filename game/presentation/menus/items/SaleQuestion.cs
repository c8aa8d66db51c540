namespace Vrelworks.Orchado;

/// <summary>Asks whether something shall really leave the farm. Yes also closes the menu that asked.</summary>
internal static class SaleQuestion
{
    private const float PopupHeight = 500;

    public static string Price(int gold) => $"SELL<sprite name=\"coin\"><color=#FCDB52FF>+{gold}</color>";

    public static void Ask(string title, string text, string yes, Action sell)
    {
        var menus = Main.GetInstance().menuManager;
        UiUtils.ShowCustomPopup(title, text, "no", menus.Pop, yes, Sell, PopupHeight, true);

        void Sell()
        {
            sell();
            menus.Pop();
            menus.Pop();
        }
    }
}
