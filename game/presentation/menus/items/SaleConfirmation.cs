namespace Vrelworks.Orchado;

/// <summary>Asks the player to confirm a sale. Selling also closes the menu that opened the dialog.</summary>
internal static class SaleConfirmation
{
    public static string FormatPrice(int gold) => $"SELL<sprite name=\"coin\"><color=#FCDB52FF>+{gold}</color>";

    public static void Show(string title, string text, string buttonText, Action sellItem) => Popup.Confirm(title, text, buttonText, () =>
    {
        sellItem();
        Main.GetInstance().menuManager.Pop();
    });
}
