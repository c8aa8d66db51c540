using Kit;
using Nexo;

namespace Outside.Shop;

internal enum BuyAnswer
{
    Buy,
    Cancel,
    Decline,
    Defer,
}

/// <summary>The shop's own question over the paused game: whether the player wants to pay.</summary>
internal static class BuyPanel
{
    private const float TextWidth = 430;

    /// <param name="offersTrouble">Whether a purchase can also fail or wait, for those who try out what then happens.</param>
    /// <param name="pay">Takes the answer while the panel is still there, and gives what is to be done when it has gone.</param>
    public static void Open(ShopProduct product, string picture, bool offersTrouble, Func<BuyAnswer, Action> pay) => Overlay.Show(overlay =>
    {
        void End(BuyAnswer answer) => overlay.Close(pay(answer));

        var dialog = new Dialog("Practice shop") { OnCancel = () => End(BuyAnswer.Cancel) };
        return dialog.Build(
            Ui.Badge("This is a game: no money is taken"),
            Ui.Row(gap: 40).Children(
                Ui.Box("goods", Styles.Stage).Size(300, 300).Children(Ui.Image(picture).Size(240, 240)),
                Ui.Column(gap: 14).Width(TextWidth).Children(
                    Line(product.Title, Styles.Headline),
                    Line(product.Description, Styles.Small),
                    Line(product.PriceText, Styles.Number))),
            Ui.DialogButtons(
                Ui.Button("Cancel", Styles.Wood).OnClick(dialog.Cancel),
                Ui.Button($"Buy for {product.PriceText}", Styles.Green).OnClick(() => dialog.Close(() => End(BuyAnswer.Buy)))),
            offersTrouble ? Trouble(dialog, End) : null);
    });

    private static UiBuilder Trouble(Dialog dialog, Action<BuyAnswer> end) => Ui.DialogButtons(
        Ui.Button("Empty purse", Styles.Cream).OnClick(() => dialog.Close(() => end(BuyAnswer.Decline))),
        Ui.Button("Ask the family", Styles.Cream).OnClick(() => dialog.Close(() => end(BuyAnswer.Defer))));

    private static UiBuilder Line(string text, TextStyle look) =>
        Ui.Text(text, look).FillWidth().With<Label>(static label => (label.Wraps, label.Alignment) = (true, TextAlignment.Left));
}
