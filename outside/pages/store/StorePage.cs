namespace Outside.Pages;

/// <summary>A page of a web store as it comes from there.</summary>
/// <param name="Next">Where it leads by itself.</param>
internal sealed record StorePage(
    string Headline,
    string? Text = null,
    string? Picture = null,
    bool IsFestive = false,
    StoreVisitor? Visitor = null,
    StoreGoods[]? Goods = null,
    StoreStars? Stars = null,
    StoreLink[]? Links = null,
    string? Next = null);

/// <summary>The player and what he has, so that he sees that it is he who buys.</summary>
internal sealed record StoreVisitor(string Name, StoreBalance[] Balances);

internal sealed record StoreBalance(string Name, string Amount, string Picture);

/// <param name="Stamp">Praises it in a word or two.</param>
internal sealed record StoreGoods(string Name, string Text, string Price, string Picture, string Address, string Stamp = "");

/// <param name="Pays">Whether following it is a purchase.</param>
internal sealed record StoreLink(string Text, string Address, bool Pays = false);

/// <summary>Stars that a visitor gives by tapping them.</summary>
/// <param name="Given">How many he has given.</param>
/// <param name="Addresses">Where he gives one star, two stars and so on.</param>
internal sealed record StoreStars(int Given, string[] Addresses);
