using System.Net;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;

namespace Backend.Host;

/// <summary>Puts a world behind a real web server that only this machine can reach.</summary>
public sealed class BackendServer : IAsyncDisposable
{
    private readonly BackendState _world;
    private readonly WebApplication _server;

    private BackendServer(BackendState world, int port)
    {
        _world = world;
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.Limits.MaxRequestBodySize = Request.LongestBody;
            kestrel.Listen(IPAddress.Loopback, port, static end => end.Protocols = HttpProtocols.Http1);
            kestrel.Listen(IPAddress.Loopback, port == 0 ? 0 : port + 1, static end => end.Protocols = HttpProtocols.Http2);
        });
        _server = builder.Build();
        _server.Run(Handle);
    }

    /// <summary>For HTTP/1.1.</summary>
    public Uri Address => new(_server.Urls.First());

    /// <summary>For HTTP/2, without encryption.</summary>
    public Uri SecondAddress => new(_server.Urls.Last());

    /// <summary>Starts on a port and the one after it, or on any two free ones.</summary>
    public static async Task<BackendServer> Start(BackendState world, int port = 0)
    {
        var server = new BackendServer(world, port);
        await server._server.StartAsync();
        return server;
    }

    /// <summary>Waits until the process is told to end.</summary>
    public Task WaitForEnd() => _server.WaitForShutdownAsync();

    public ValueTask DisposeAsync() => _server.DisposeAsync();

    private async Task Handle(HttpContext context)
    {
        using var end = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted, _server.Lifetime.ApplicationStopping);
        try
        {
            if (await Read(context) is not { } request)
            {
                context.Response.StatusCode = StatusCodes.Status400BadRequest;
                return;
            }

            if (await _world.Handle(request, end.Token) is not { } answer)
            {
                context.Abort();
                return;
            }

            context.Response.StatusCode = answer.Status;
            context.Response.ContentLength = answer.Body.Length;
            foreach (var (name, value) in answer.Headers)
            {
                context.Response.Headers[name] = value;
            }

            await context.Response.Body.WriteAsync(answer.Body, end.Token);
        }
        catch (OperationCanceledException)
        {
            context.Abort();
        }
    }

    /// <summary>None for a call that names no place, such as one to "*" or without a host.</summary>
    private static async Task<Request?> Read(HttpContext context)
    {
        var target = context.Features.GetRequiredFeature<IHttpRequestFeature>().RawTarget;
        if (!Uri.TryCreate($"https://{context.Request.Host}{target}", UriKind.Absolute, out var address))
        {
            return null;
        }

        using var body = new MemoryStream();
        await context.Request.Body.CopyToAsync(body, context.RequestAborted);
        return new Request(
            context.Request.Method,
            address,
            context.Request.Headers.ToDictionary(static h => h.Key, static h => h.Value.ToString(), StringComparer.OrdinalIgnoreCase),
            body.ToArray());
    }
}
