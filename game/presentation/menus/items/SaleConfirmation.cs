namespace Vrelworks.Orchado;

/// <summary>Asks the player to confirm a sale. Selling also closes the menu that opened the dialog.</summary>
internal static class SaleConfirmation
{
    public static string FormatPrice(int gold) => $"SELL<sprite name=\"coin\"><color=#FCDB52FF>+{gold}</color>";

    /// <summary>Asks the player to confirm the sale of a building or pen.</summary>
    /// <param name="price">The amount of gold that the player receives.</param>
    public static void ShowForBuilding(string? name, int price, Action sellItem) =>
        Show($"Sell\n{name}?", "Selling a building removes it\nfrom the grid, permanently", FormatPrice(price), sellItem);

    public static void Show(string title, string text, string buttonText, Action sellItem) => Popup.Confirm(title, text, buttonText, () =>
    {
        sellItem();
        Main.GetInstance().menuManager.Pop();
    });
}
