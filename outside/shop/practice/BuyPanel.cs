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
    /// <param name="pay">Takes the answer while the panel is still there, and gives what is to be done when it has gone.</param>
    public static void Open(ShopProduct product, string picture, Func<BuyAnswer, Action> pay) => Cover.Show(cover =>
    {
        void End(BuyAnswer answer) => cover.Close(pay(answer));

        var dialog = new Dialog("Practice shop") { Refused = () => End(BuyAnswer.Cancel) };
        return dialog.Build(
            Ui.Badge("Only practice: no money is taken"),
            Ui.Row(gap: 36).Children(
                Ui.Box("goods", Looks.Stage).Size(290, 290).Children(Ui.Image(picture).Size(230, 230)),
                Ui.Column(gap: 12).Width(450).Children(
                    Ui.Text(product.Title, Looks.Headline).Wrap(450),
                    Ui.Text(product.Description, Looks.Small).Wrap(450),
                    Ui.Text(product.PriceText, Looks.Number))),
            Ui.Answers(
                Ui.Button("Cancel", Looks.Wood).OnClick(dialog.Refuse),
                Ui.Button($"Buy for {product.PriceText}", Looks.Green).OnClick(() => dialog.Close(() => End(BuyAnswer.Buy)))),
            Ui.Text("Or try out what else can happen:", Looks.Small),
            Ui.Answers(
                Ui.Button("Empty purse", Looks.Cream).OnClick(() => dialog.Close(() => End(BuyAnswer.Decline))),
                Ui.Button("Ask the family", Looks.Cream).OnClick(() => dialog.Close(() => End(BuyAnswer.Defer)))));
    });
}
