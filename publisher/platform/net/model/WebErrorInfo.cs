using System.Globalization;

namespace Quenza.Core.Net;

/// <summary>The error value of a failed request: what went wrong, and between which request and response.</summary>
public class WebErrorInfo<TError>(TError error, WebRequestBase? request, IWebResponse? response)
{
    public TError ErrorType { get; } = error;

    public WebRequestBase? Request { get; } = request;

    /// <summary>None when no answer arrived.</summary>
    public IWebResponse? Response { get; } = response;

    public override string ToString() => string.Create(
        CultureInfo.InvariantCulture, $"[WebErrorInfo: ErrorType={ErrorType}, Request={Request}, Response={Response}]");
}
