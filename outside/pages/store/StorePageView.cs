/*
 * Turns a StorePage into a tree of UI builders for the web store. Build stacks an optional
 * greeting, a badge, a scrolling middle part and an optional row of link buttons, and leaves out
 * the parts for which the page has no data. Taps on stars, offers and buttons all end in the
 * follow callback with a StoreLink, so loading the next page is up to the caller. No state is kept
 * between calls, and the page's Next address is not read here.
 */
using Kit;
using Nexo;

namespace Outside.Pages;

/// <summary>
/// Displays the pages of a web store. Text is shown without markup, because it can contain names that players have chosen.
/// </summary>
internal static class StorePageView
{
    /// <summary>
    /// Height kept free for what stands outside the scroll area: greeting, badge and link buttons.
    /// It is subtracted even when the page has no visitor or links, so a maximum of 1400 leaves the
    /// scroll area up to 1070.
    /// </summary>
    private const float FooterHeight = 330;
    private const float CardHeight = 474;

    private static readonly Color EmptyStar = Color.Parse("#dcbf94");

    /// <summary>
    /// Goods and Links count as absent when they are null or empty. BuildLinks relies on this,
    /// because it reads the last element.
    /// </summary>
    public static UiBuilder Build(StorePage page, float maximumHeight, Action<StoreLink> follow) => Ui.Column(gap: 26).FillWidth().Children(
        page.Visitor == null ? null : CreateGreeting(page.Visitor),
        Ui.Badge(page.Stars == null ? "Simulated store: no real money" : "Simulated store: no real ratings"),
        Ui.Scroll("page").FillWidth().FitHeight(maximumHeight - FooterHeight).Column(gap: 22).With<ListEdgeFade>().Children(
            page.Picture == null ? null : CreateImage(page.Picture, page.IsFestive),
            CreateLine(page.Headline, Styles.Headline),
            page.Text == null ? null : CreateLine(page.Text, Styles.Body),
            page.Stars == null ? null : BuildStars(page.Stars, follow),
            page.Goods is { Length: > 0 } ? BuildGoods(page.Goods, follow) : null),
        page.Links is { Length: > 0 } ? BuildLinks(page.Links, follow) : null);

    /// <summary>
    /// Stars whose index is below Given are filled. With Given = 3 and five addresses, stars 1 to 3
    /// are filled and 4 and 5 are empty, and each opens its own address.
    /// </summary>
    private static UiBuilder BuildStars(StoreRating stars, Action<StoreLink> follow) => Ui.Row(gap: 10).Children(
        [.. stars.Addresses.Select((address, i) => (SceneObject?)CreateStar(i < stars.Given, i + 1, address, follow))]);

    private static UiBuilder BuildGoods(StorePageProduct[] goods, Action<StoreLink> follow) =>
        Ui.Box("goods").FillWidth().Grid(2, CardHeight, 24).Children(
            [.. goods.Select(offer => (SceneObject?)CreateOffer(offer, follow))]);

    /// <summary>
    /// The last link gets the main style. Records compare by value, so an earlier link with the
    /// same text, address and Pays value would get it too.
    /// </summary>
    private static UiBuilder BuildLinks(StoreLink[] links, Action<StoreLink> follow) => Ui.DialogButtons(
        [.. links.Select(link => (SceneObject?)CreateButton(link, isMain: link == links[^1], follow))]);

    private static UiBuilder CreateGreeting(StoreVisitor visitor)
    {
        var style = Styles.GreenCard with { Padding = new Insets(46, 24, 34, 28) };
        return Ui.Box("visitor", style).FillWidth().Row(gap: 20).Children(
            CreatePlainText($"Hello, {visitor.Name}!", Styles.Strong).Grow().Height(76)
                .With<Label>(static label => label.Alignment = TextAlignment.Left).ShrinkToFit(),
            Ui.Row(gap: 14).Children([.. visitor.Balances.Select(static balance => (SceneObject?)CreateBalancePill(balance))]));
    }

    private static UiBuilder CreateBalancePill(StoreBalance balance) => Ui.Box(balance.Name, Styles.Pill).Row(gap: 12).Children(
        Ui.Image(balance.Picture).Size(56, 56),
        CreatePlainText(balance.Amount, Styles.Number with { Size = 46 }).ShrinkToFit(200));

    /// <summary>
    /// The festive box is 460 high instead of 370 because it has to hold the rays, which are 460 in
    /// size.
    /// </summary>
    private static UiBuilder CreateImage(string picture, bool isFestive) => Ui.Box("picture").Size(460, isFestive ? 460 : 370).Children(
        isFestive ? Ui.Rays(460) : null,
        Ui.Image(picture).Size(350, 350));

    private static UiBuilder CreateOffer(StorePageProduct offer, Action<StoreLink> follow)
    {
        // The card and its price button share this action. The link has no text, and Pays keeps
        // its default of false, so follow learns only the address.
        void OpenOffer() => follow(new StoreLink(Text: "", offer.Address));

        // The offsets depend on CardHeight: the picture stage ends at 20 + 220 = 240 and the name
        // starts at 248, while the button hangs from the bottom edge and begins at 474 - 22 - 98 =
        // 354. A lower card would push the button up into the text.
        return Ui.Box(offer.Name, Styles.Card).OnClick(OpenOffer).Children(
            Ui.Box("stage", Styles.Stage).Top(20).FillWidth(20).Height(220).Children(Ui.Image(offer.Picture).Size(200, 200)),
            CreatePlainText(offer.Name, Styles.Headline with { Size = 42 }).Top(248).FillWidth(24).Height(52).ShrinkToFit(),
            CreatePlainText(offer.Text, Styles.Small).Top(298).FillWidth(30).Height(62)
                .With<Label>(static label => label.Wraps = true).ShrinkToFit(),
            Ui.Button(offer.Price, Styles.Green).Bottom(22).FillWidth(60).Height(98).OnClick(OpenOffer),
            offer.Stamp.Length == 0 ? null : Ui.Box("stamp", Styles.RedBadge).TopRight(4, 2).Row().Children(
                CreatePlainText(offer.Stamp, Styles.Tag)));
    }

    private static UiBuilder CreateStar(bool isGiven, int number, string address, Action<StoreLink> follow) =>
        Ui.Box($"star {number}").Size(140, 140).With<Button>().OnClick(() => follow(new StoreLink(Text: "", address))).Children(
            isGiven ? Ui.Image("ui/star").Size(136, 136) : Ui.Image("ui/rate").Size(120, 120).Tint(EmptyStar));

    private static UiBuilder CreateButton(StoreLink link, bool isMain, Action<StoreLink> follow) =>
        Ui.Button(link.Text, isMain ? Styles.Green : Styles.Wood).OnClick(() => follow(link));

    private static UiBuilder CreateLine(string text, TextStyle style) => CreatePlainText(text, style).Wrap(PageView.Width - 60);

    /// <summary>
    /// Sets IsPlainText, so that markup characters in a player's name or a server's text appear
    /// literally. Text from the page that goes into a label should be created here, not with
    /// Ui.Text.
    /// </summary>
    private static UiBuilder CreatePlainText(string text, TextStyle style) =>
        Ui.Text(text, style).With<Label>(static label => label.IsPlainText = true);
}
