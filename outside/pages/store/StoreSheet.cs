/*
 * Lays out a StorePage as a column of UI builders: who is signed in, a badge, a scrolling body and
 * the buttons that lead on. Build decides from the page's data which parts appear, and small
 * helpers draw each of them. The helpers do not load anything themselves; they hand a StoreLink to
 * follow when the player taps. Everything is derived from the arguments, so a changed page needs a
 * new call of Build.
 */
using Kit;
using Nexo;

namespace Outside.Pages;

/// <summary>Draws the pages of a web store. Their texts are shown as they are written, since players choose their own names.</summary>
internal static class StoreSheet
{
    /// <summary>
    /// Room for the greeting, badge and buttons, which do not scroll. Anything added outside the
    /// scroll area has to fit into it, or the sheet grows beyond the given highest value.
    /// </summary>
    private const float FooterHeight = 330;
    private const float CardHeight = 474;

    private static readonly Color EmptyStar = Color.Parse("#dcbf94");

    /// <summary>
    /// The "is not" patterns treat null and empty arrays alike. They also bind goods and links only
    /// for the branch that draws them, which makes links[^1] valid there. A page with stars is a
    /// rating page, and its badge speaks of ratings instead of money.
    /// </summary>
    public static UiBuilder Build(StorePage page, float highest, Action<StoreLink> follow) => Ui.Column(gap: 26).FillWidth().Children(
        page.Visitor == null ? null : Greet(page.Visitor),
        Ui.Badge(page.Stars == null ? "Practice store: no money is taken" : "Practice store: nobody counts the stars"),
        Ui.Scroll("page").FillWidth().FitHeight(highest - FooterHeight).Column(gap: 22).With<ListEdgeFade>().Children(
            page.Picture == null ? null : Show(page.Picture, page.IsFestive),
            Line(page.Headline, Styles.Headline),
            page.Text == null ? null : Line(page.Text, Styles.Body),
            page.Stars == null ? null : Ui.Row(gap: 10).Children(
                [.. page.Stars.Addresses.Select((address, i) => (SceneObject?)Star(i < page.Stars.Given, i + 1, address, follow))]),
            page.Goods is not { Length: > 0 } goods ? null : Ui.Box("goods").FillWidth().Grid(2, CardHeight, 24).Children(
                [.. goods.Select(offer => (SceneObject?)Offer(offer, follow))])),
        page.Links is not { Length: > 0 } links ? null : Ui.DialogButtons(
            [.. links.Select(link => (SceneObject?)Answer(link, link == links[^1], follow))]));

    /// <summary>
    /// The greeting grows into the width that the balances leave and shrinks its text to fit, so a
    /// long name does not need a second line.
    /// </summary>
    private static UiBuilder Greet(StoreVisitor visitor)
    {
        var look = Styles.GreenCard with { Padding = new Insets(46, 24, 34, 28) };
        return Ui.Box("visitor", look).FillWidth().Row(gap: 20).Children(
            AsWritten($"Hello, {visitor.Name}!", Styles.Strong).Grow().Height(76)
                .With<Label>(static label => label.Alignment = TextAlignment.Left).ShrinkToFit(),
            Ui.Row(gap: 14).Children([.. visitor.Balances.Select(static balance => (SceneObject?)Show(balance))]));
    }

    private static UiBuilder Show(StoreBalance balance) => Ui.Box(balance.Name, Styles.Pill).Row(gap: 12).Children(
        Ui.Image(balance.Picture).Size(56, 56),
        AsWritten(balance.Amount, Styles.Number with { Size = 46 }).ShrinkToFit(200));

    private static UiBuilder Show(string picture, bool isFestive) => Ui.Box("picture").Size(460, isFestive ? 460 : 370).Children(
        isFestive ? Ui.Rays(460) : null,
        Ui.Image(picture).Size(350, 350));

    /// <summary>
    /// A tap anywhere on the card has the same effect as a tap on its price. Positions are measured
    /// from the card's top down to the text, which ends at 298 + 62 = 360, but from the bottom for
    /// the button, so a change of CardHeight moves only the button.
    /// </summary>
    private static UiBuilder Offer(StoreGoods offer, Action<StoreLink> follow)
    {
        void Choose() => follow(new StoreLink("", offer.Address));

        return Ui.Box(offer.Name, Styles.Card).OnClick(Choose).Children(
            Ui.Box("stage", Styles.Stage).Top(20).FillWidth(20).Height(220).Children(Ui.Image(offer.Picture).Size(200, 200)),
            AsWritten(offer.Name, Styles.Headline with { Size = 42 }).Top(248).FillWidth(24).Height(52).ShrinkToFit(),
            AsWritten(offer.Text, Styles.Small).Top(298).FillWidth(30).Height(62).With<Label>(static label => label.Wraps = true).ShrinkToFit(),
            Ui.Button(offer.Price, Styles.Green).Bottom(22).FillWidth(60).Height(98).OnClick(Choose),
            offer.Stamp.Length == 0 ? null : Ui.Box("stamp", Styles.RedBadge).TopRight(4, 2).Row().Children(
                AsWritten(offer.Stamp, Styles.Tag)));
    }

    /// <summary>
    /// The number starts at 1 and only names the box; the rating itself is carried by the address.
    /// An empty star uses a smaller, tinted picture in a box of the same size, so the row keeps its
    /// spacing.
    /// </summary>
    private static UiBuilder Star(bool isGiven, int number, string address, Action<StoreLink> follow) =>
        Ui.Box($"star {number}").Size(140, 140).With<Button>().OnClick(() => follow(new StoreLink("", address))).Children(
            isGiven ? Ui.Image("ui/star").Size(136, 136) : Ui.Image("ui/rate").Size(120, 120).Tint(EmptyStar));

    private static UiBuilder Answer(StoreLink link, bool isMain, Action<StoreLink> follow) =>
        Ui.Button(link.Text, isMain ? Styles.Green : Styles.Wood).OnClick(() => follow(link));

    private static UiBuilder Line(string text, TextStyle look) => AsWritten(text, look).Wrap(PageRoom.Width - 60);

    /// <summary>
    /// Keeps markup in the text from being interpreted. Greet, Offer, Line and the balance pill go
    /// through it, because their texts come from the page.
    /// </summary>
    private static UiBuilder AsWritten(string text, TextStyle look) => Ui.Text(text, look).With<Label>(static label => label.IsPlainText = true);
}
