using System.Globalization;

namespace Quenza.Core.Net;

/// <summary>The error of a failed web request, along with the request and its response.</summary>
public class WebErrorInfo<TError>(TError error, WebRequestBase? request, IWebResponse? response)
{
    public TError ErrorType { get; } = error;

    public WebRequestBase? Request { get; } = request;

    /// <summary>The response, or null if none was received.</summary>
    public IWebResponse? Response { get; } = response;

    public override string ToString() => string.Create(
        CultureInfo.InvariantCulture, $"[WebErrorInfo: ErrorType={ErrorType}, Request={Request}, Response={Response}]");
}
