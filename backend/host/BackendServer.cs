using System.Net;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;

namespace Backend.Host;

/// <summary>Runs a backend behind a web server that is reachable only from this machine.</summary>
public sealed class BackendServer : IAsyncDisposable
{
    private readonly BackendState _backend;
    private readonly WebApplication _server;

    private BackendServer(BackendState backend, int port)
    {
        _backend = backend;
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.Limits.MaxRequestBodySize = Request.MaximumBodySize;

            // Without encryption, a client and the server cannot negotiate the protocol, so each protocol needs its own port. If the port
            // is 0, the system chooses two free ports.
            var http2Port = port == 0 ? 0 : port + 1;
            kestrel.Listen(IPAddress.Loopback, port, static endpoint => endpoint.Protocols = HttpProtocols.Http1);
            kestrel.Listen(IPAddress.Loopback, http2Port, static endpoint => endpoint.Protocols = HttpProtocols.Http2);
        });
        _server = builder.Build();
        _server.Run(Handle);
    }

    /// <summary>The URL at which the server accepts HTTP/1.1 requests.</summary>
    public Uri Address => new(_server.Urls.First());

    /// <summary>The URL at which the server accepts unencrypted HTTP/2 requests.</summary>
    public Uri Http2Address => new(_server.Urls.Last());

    /// <summary>
    /// Starts the server. HTTP/1.1 uses the given port and unencrypted HTTP/2 the next port. If the port is 0, two free ports are chosen.
    /// </summary>
    public static async Task<BackendServer> Start(BackendState backend, int port = 0)
    {
        var server = new BackendServer(backend, port);
        await server._server.StartAsync();
        return server;
    }

    /// <summary>Waits until the process is asked to stop.</summary>
    public Task WaitForShutdown() => _server.WaitForShutdownAsync();

    public ValueTask DisposeAsync() => _server.DisposeAsync();

    private async Task Handle(HttpContext context)
    {
        using var cancellation = CancellationTokenSource.CreateLinkedTokenSource(
            context.RequestAborted, _server.Lifetime.ApplicationStopping);
        try
        {
            if (await ReadRequest(context) is not { } request)
            {
                context.Response.StatusCode = StatusCodes.Status400BadRequest;
                return;
            }

            if (await _backend.Handle(request, cancellation.Token) is not { } response)
            {
                // The backend simulates a lost connection.
                context.Abort();
                return;
            }

            await WriteResponse(response, context.Response, cancellation.Token);
        }
        catch (OperationCanceledException)
        {
            context.Abort();
        }
    }

    private static async Task WriteResponse(Response response, HttpResponse httpResponse, CancellationToken cancellationToken)
    {
        httpResponse.StatusCode = response.Status;
        httpResponse.ContentLength = response.Body.Length;
        foreach (var (name, value) in response.Headers)
        {
            httpResponse.Headers[name] = value;
        }

        await httpResponse.Body.WriteAsync(response.Body, cancellationToken);
    }

    /// <summary>Reads the request. Returns null if it has no valid URL, for example because the host is missing.</summary>
    private static async Task<Request?> ReadRequest(HttpContext context)
    {
        var pathAndQuery = context.Features.GetRequiredFeature<IHttpRequestFeature>().RawTarget;
        if (!Uri.TryCreate($"https://{context.Request.Host}{pathAndQuery}", UriKind.Absolute, out var url))
        {
            return null;
        }

        using var body = new MemoryStream();
        await context.Request.Body.CopyToAsync(body, context.RequestAborted);
        var headers = context.Request.Headers.ToDictionary(
            static header => header.Key, static header => header.Value.ToString(), StringComparer.OrdinalIgnoreCase);
        return new Request(context.Request.Method, url, headers, body.ToArray());
    }
}
