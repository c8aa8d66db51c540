using System.Text;

namespace Quenza.Core.Net;

/// <summary>A web client for programs without an engine. All requests fail because there is no connection.</summary>
public class WebClientNoOp : WebClientCommon
{
    public override Action<WebRequestBase>? RewriteHook { get; set; }

    public override bool HoldCompletion { get; set; }

    public override WebRequestBase CreateRequest(string url, Dictionary<string, string>? parameters)
    {
        var request = CreateRequest(WebMethod.Post, url, payload: null);
        if (parameters != null)
        {
            request.Parameters = new Dictionary<string, string>(parameters);

            // The request is never sent, so the parameters are not escaped.
            request.Text = string.Join('&', parameters.Select(static field => $"{field.Key}={field.Value}"));
            request.Bytes = Encoding.UTF8.GetBytes(request.Text);
            request.Headers["Content-Type"] = "application/x-www-form-urlencoded";
        }

        return request;
    }

    public override WebRequestBase CreateRequest(WebMethod method, string url, byte[]? payload)
    {
        var request = new WebRequestManual(method, url, payload);
        Events.Forward(request, this);
        request.SetError(isRetryable: false, WebError.NoInternet, "WebClientNoOp always returning WebError.NoInternet");
        return request;
    }

    protected override void Dispose(bool disposing)
    {
    }
}
