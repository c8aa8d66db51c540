namespace Outside.Pages;

/// <summary>The content of a page in a web store, as received from its server.</summary>
/// <param name="Next">The URL to which the page redirects automatically, or null.</param>
internal sealed record StorePage(
    string Headline,
    string? Text = null,
    string? Picture = null,
    bool IsFestive = false,
    StoreVisitor? Visitor = null,
    StorePageProduct[]? Goods = null,
    StoreRating? Stars = null,
    StoreLink[]? Links = null,
    string? Next = null);

/// <summary>
/// The signed-in player's name and balances. The store displays them, so that players can check their account before they buy.
/// </summary>
internal sealed record StoreVisitor(string Name, StoreBalance[] Balances);

internal sealed record StoreBalance(string Name, string Amount, string Picture);

/// <summary>A product in the web store.</summary>
/// <param name="Stamp">A short promotional label, such as "best value".</param>
internal sealed record StorePageProduct(string Name, string Text, string Price, string Picture, string Address, string Stamp = "");

/// <summary>A button on a page of the web store.</summary>
/// <param name="Pays">Whether following the link is a purchase.</param>
internal sealed record StoreLink(string Text, string Address, bool Pays = false);

/// <summary>A star rating. The player gives a rating by tapping a star, which opens the URL of that star.</summary>
/// <param name="Given">The number of stars given so far.</param>
/// <param name="Addresses">The URLs that give one star, two stars and so on.</param>
internal sealed record StoreRating(int Given, string[] Addresses);
