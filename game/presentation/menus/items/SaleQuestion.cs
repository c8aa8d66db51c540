namespace Vrelworks.Orchado;

/// <summary>Asks the player to confirm a sale. Selling also closes the menu from which the dialog was opened.</summary>
internal static class SaleQuestion
{
    public static string Price(int gold) => $"SELL<sprite name=\"coin\"><color=#FCDB52FF>+{gold}</color>";

    public static void Ask(string title, string text, string yes, Action sell) => Popup.Ask(title, text, yes, () =>
    {
        sell();
        Main.GetInstance().menuManager.Pop();
    });
}
