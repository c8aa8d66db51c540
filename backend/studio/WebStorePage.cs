namespace Backend;

/// <summary>A page of the web store, for whoever shows it to draw.</summary>
/// <param name="picture">By the name that it has in the game.</param>
/// <param name="next">Where it leads by itself.</param>
internal sealed record WebStorePage(
    string headline,
    string? text = null,
    string? picture = null,
    bool isFestive = false,
    object? visitor = null,
    object[]? goods = null,
    object? stars = null,
    WebStoreLink[]? links = null,
    string? next = null);

/// <param name="pays">Whether following it is a purchase.</param>
internal sealed record WebStoreLink(string text, string address, bool pays = false);
