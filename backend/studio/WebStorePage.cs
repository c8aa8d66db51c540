namespace Backend;

/// <summary>The content of a page in the web store. The member names are sent, so do not rename them.</summary>
/// <param name="picture">The name of an image in the game.</param>
/// <param name="next">The URL to which the page redirects automatically, or null.</param>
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

/// <summary>A button on a page of the web store.</summary>
/// <param name="pays">Whether following the link is a purchase.</param>
internal sealed record WebStoreLink(string text, string address, bool pays = false);
