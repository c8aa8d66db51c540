namespace Quenza.Core.Net;

public interface IWebResponse
{
    string? Text { get; }

    byte[]? Bytes { get; }

    /// <summary>The HTTP status, or 0 if it is unknown.</summary>
    int Status { get; }

    /// <summary>The response headers, as received.</summary>
    IReadOnlyDictionary<string, string>? Headers { get; }

    /// <summary>Returns the value of a header, or null if it is missing. Header names are case-insensitive.</summary>
    string? GetHeader(string headerName);

    HtmlStatus HtmlStatus { get; }

    HtmlStatusCategory HtmlStatusCategory { get; }
}
