namespace Quenza.Core.Net;

/// <summary>What a server answered.</summary>
public interface IWebResponse
{
    string? Text { get; }

    byte[]? Bytes { get; }

    /// <summary>The HTTP status; 0 when none is known.</summary>
    int Status { get; }

    /// <summary>The headers as they were received.</summary>
    IReadOnlyDictionary<string, string>? Headers { get; }

    /// <summary>The value of a header, whose name is found without regard to case; none when it is missing.</summary>
    string? GetHeader(string headerName);

    HtmlStatus HtmlStatus { get; }

    HtmlStatusCategory HtmlStatusCategory { get; }
}
