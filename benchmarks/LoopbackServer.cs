using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Benchmarks;

/// <summary>A local HTTP server that responds to every request with 2 KB of JSON, over a real network connection.</summary>
internal sealed class LoopbackServer : IDisposable
{
    /// <summary>The length of the text in each response.</summary>
    public const int TextLength = 2000;

    private static readonly byte[] ResponseBody = Encoding.UTF8.GetBytes($$"""{"text":"{{new string('a', TextLength)}}"}""");
    private readonly HttpListener _listener = new();

    public LoopbackServer()
    {
        _listener.Prefixes.Add(Url);
        _listener.Start();
        Task.Run(Serve);
    }

    public string Url { get; } = $"http://127.0.0.1:{FindFreePort()}/";

    public void Dispose() => _listener.Close();

    private static int FindFreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    private async Task Serve()
    {
        while (_listener.IsListening)
        {
            var context = await _listener.GetContextAsync();
            await context.Request.InputStream.CopyToAsync(Stream.Null);
            context.Response.ContentType = "application/json";
            context.Response.Close(ResponseBody, willBlock: false);
        }
    }
}
