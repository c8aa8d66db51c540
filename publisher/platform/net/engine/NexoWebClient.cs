using System.Diagnostics.CodeAnalysis;
using Nexo;
using Quenza.Core.ErrorHandling;
using Quenza.Core.Net.NexoWebRequestImplementation;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Sends web requests through the engine.</summary>
/// <remarks>Requests can be created and sent on any thread. All other members must be used on the main thread.</remarks>
public class NexoWebClient(NetSettings settings, ThreadDispatcherBase threadDispatcher) : WebClientCommon
{
    private bool _disposed;

    /// <summary>Creates the object that passes a request to the engine, or null to use the default implementation.</summary>
    public Func<INexoWebRequestProxy>? CreateNexoWebRequestProxy { get; set; }

    public override Action<WebRequestBase>? RewriteHook { get; set; }

    public override bool HoldCompletion { get; set; }

    public override WebRequestBase? CreateRequest(string url, Dictionary<string, string>? parameters)
    {
        if (!CanCreate(url))
        {
            return null;
        }

        var request = CreateRequest(WebMethod.Post, url, payload: null)!;
        if (parameters != null)
        {
            request.Parameters = new Dictionary<string, string>(parameters);
            using var form = new FormUrlEncodedContent(parameters);
            using var body = new MemoryStream();
            form.CopyTo(body, context: null, CancellationToken.None);
            request.Bytes = body.ToArray();
            request.Headers["Content-Type"] = form.Headers.ContentType!.ToString();
        }

        return request;
    }

    public override WebRequestBase? CreateRequest(WebMethod method, string url, byte[]? payload)
    {
        Log<NexoWebClient>.Trace(
            "Creating request for url: {0}, method: {1}, payload size: {2}", SecretMask.MaskUrl(url ?? ""), method, payload?.Length ?? 0);
        if (!CanCreate(url))
        {
            return null;
        }

        var request = new NexoWebRequest(RewriteHook, settings, threadDispatcher, CreateNexoWebRequestProxy)
        {
            Method = method,
            Url = url,
            Bytes = payload,
            HoldCompletion = HoldCompletion,
        };
        Events.Forward(request, this);
        return request;
    }

    protected override void Dispose(bool disposing)
    {
        if (!_disposed)
        {
            _disposed = true;
            if (disposing)
            {
                Events.Clear();
            }
        }
    }

    // The & operator evaluates both conditions, so that each violation is logged.
    private bool CanCreate([NotNullWhen(true)] string? url) =>
        Preconditions.False(_disposed, "disposed") & Preconditions.NotNull(url, "url");
}
