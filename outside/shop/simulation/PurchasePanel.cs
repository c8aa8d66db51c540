using Kit;
using Nexo;
using Outside.Simulation;

namespace Outside.Shop;

/// <summary>The player's choice in the purchase panel.</summary>
internal enum PurchaseChoice
{
    Buy,
    Cancel,
    Decline,
    AskForApproval,
}

/// <summary>The shop's own panel over the paused game, in which the player confirms a purchase.</summary>
internal static class PurchasePanel
{
    private const float TextWidth = 430;

    /// <param name="showsFailureButtons">Whether the panel has additional buttons to decline the payment or to require an approval.</param>
    /// <param name="processChoice">
    /// Processes the choice while the panel is still open. Returns the action to run after it has closed.
    /// </param>
    public static void Open(ShopProduct product, string picture, bool showsFailureButtons, Func<PurchaseChoice, Action> processChoice) =>
        Overlay.Show(overlay =>
    {
        void Finish(PurchaseChoice choice) => overlay.Close(processChoice(choice));

        var dialog = new Dialog("Simulated shop") { OnCancel = () => Finish(PurchaseChoice.Cancel) };
        return dialog.Build(
            Ui.Badge("No real money is charged"),
            Ui.Row(gap: 40).Children(
                Ui.Box("goods", Styles.Stage).Size(300, 300).Children(Ui.Image(picture).Size(240, 240)),
                Ui.Column(gap: 14).Width(TextWidth).Children(
                    Ui.Paragraph(product.Title, Styles.Headline),
                    Ui.Paragraph(product.Description, Styles.Small),
                    Ui.Paragraph(product.PriceText, Styles.Number))),
            Ui.DialogButtons(
                Ui.Button("Cancel", Styles.Wood).OnClick(dialog.Cancel),
                Ui.Button($"Buy for {product.PriceText}", Styles.Green).OnClick(() => dialog.Close(() => Finish(PurchaseChoice.Buy)))),
            showsFailureButtons ? CreateFailureButtons(dialog, Finish) : null);
    });

    private static UiBuilder CreateFailureButtons(Dialog dialog, Action<PurchaseChoice> onChosen) => Ui.DialogButtons(
        Ui.Button("Empty purse", Styles.Cream).OnClick(() => dialog.Close(() => onChosen(PurchaseChoice.Decline))),
        Ui.Button("Ask the family", Styles.Cream).OnClick(() => dialog.Close(() => onChosen(PurchaseChoice.AskForApproval))));
}
