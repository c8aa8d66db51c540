/*
 * Sends requests to a loopback server, through WebRequest as the reference and through
 * ServiceClient as the subject, and runs frames of a headless host until each one is done. Run
 * uses one host and one service client for all rows but changes the static SharedHttp.Handler and
 * Config.Current between them, so the order of the rows matters. Requests that must end come
 * first, over the network handler. Then a handler that never answers takes over, and frames are
 * timed with requests open.
 */
using Nexo;
using Quenza.Core.Net;
using Quenza.Core.NexoUtil;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;
using WebRequest = Nexo.WebRequest;

namespace Benchmarks;

/// <summary>
/// Compares the speed of requests through the publisher's service client with that of plain requests of the engine. Also measures how much
/// time pending requests take in each frame.
/// </summary>
internal sealed class PublisherRequestTopic : Topic
{
    /// <summary>
    /// If the engine's median is 0.2 ms, for example, the service client may take up to 0.3 ms.
    /// </summary>
    private const double AllowedFactor = 1.5;
    private const int OpenRequestCount = 50;
    private static readonly string Body = CreateBody();

    public override string Name => "publisher requests over loopback, compared with the engine's";

    public override void Run(ResultTable table)
    {
        using var server = new LoopbackServer();
        var url = server.Url;

        // Frames run as fast as possible while a request is open, so the game's clock must barely advance in a frame.
        using var host = new HeadlessHost { FrameDuration = 1e-6 };
        SharedHttp.Handler = SharedHttp.Network;
        Config.RegisterAppender("nowhere", new SilentAppender());
        Config.Current = new Config(["/enable/warn/.*/nowhere"]);
        var dispatcher = new NexoThreadDispatcher();
        using var client = new NexoWebClient(new NetSettings.Builder().Build(), dispatcher);
        var settings = new ServicesSettings.Builder
        {
            QuenzaAppId = "1",
            QuenzaServiceUrl = url,
            AllowCustomServiceUrl = true,
            ThreadDispatcher = dispatcher,
        }.Build();
        using var services = new ServiceClient(client, settings, new DeviceInfoDefault());

        table.Compare(
            "request of the engine with a response of 2 KB",
            () =>
            {
                using var request = new WebRequest("GET", url);
                request.Send();
                while (!request.IsDone)
                {
                    host.RunFrames();
                }
            },
            "the same with the service client",
            () => Send(WebMethod.Get, body: null),
            AllowedFactor);
        table.Measure("send 100 KB with the service client", () => Send(WebMethod.Post, Body));
        // Only the log configuration differs from the row above. The appender discards its
        // messages, so the difference between the rows leaves out the cost of writing output.
        Config.Current = new Config(["/enable/info/.*/nowhere"]);
        table.Measure("the same while the log level is Info", () => Send(WebMethod.Post, Body));

        table.Measure("an idle frame", () => host.RunFrames());
        // Send must not be called from here on, because its loop waits for a response and this
        // handler gives none.
        SharedHttp.Handler = new UnresponsiveServer();
        for (var i = 0; i < OpenRequestCount; i++)
        {
            services.RequestString("", WebMethod.Get);
        }

        table.Measure($"a frame with {OpenRequestCount} open requests", () => host.RunFrames());

        void Send(WebMethod method, string? body)
        {
            var response = services.RequestString("", method, body);
            while (!response.IsCompleted)
            {
                host.RunFrames();
            }

            // A request that fails early would otherwise count as a fast one.
            if (!response.Result.IsSuccessful)
            {
                throw new InvalidOperationException($"The request has failed: {response.Result}");
            }

            response.Result.Request!.Dispose();
        }
    }

    /// <summary>Creates about 100 KB of JSON.</summary>
    private static string CreateBody()
    {
        // Egg 71, for example, weighs 1.5, because 71 % 70 is 1. Each object has roughly 100
        // characters, so 1000 of them give the intended size.
        var eggs = Enumerable.Range(0, 1000).Select(static i =>
            $$"""{"egg":{{i}},"colour":"white","weight":{{i % 70}}.5,"hen":"Berta the {{i}}th of the lower barn, by the old mill"}""");
        return $"[{string.Join(',', eggs)}]";
    }

    /// <summary>A server that never responds.</summary>
    private sealed class UnresponsiveServer : HttpMessageHandler
    {
        /// <summary>
        /// Nothing completes the source, so only the cancellation token can end the wait.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken) =>
            new TaskCompletionSource<HttpResponseMessage>().Task.WaitAsync(cancellationToken);
    }

    private sealed class SilentAppender : AppenderBase
    {
        public override void WriteMessage(
            LogLevel level, string name, string message, Exception? e, string? stackTrace, DateTime timeOccurred)
        {
        }
    }
}
