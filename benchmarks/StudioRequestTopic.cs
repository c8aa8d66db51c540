using System.Diagnostics;
using Nexo;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Benchmarks;

/// <summary>
/// Compares the speed of requests through the studio's API client with that of plain requests of the engine. Also measures how long the
/// client's requests occupy the main thread.
/// </summary>
internal sealed class StudioRequestTopic : Topic
{
    private const double AllowedFactor = 1.5;
    private const int RequestCount = 100;

    public override string Name => "studio requests over loopback, compared with the engine's";

    public override void Run(ResultTable table)
    {
        using var server = new LoopbackServer();

        // Frames run as fast as possible while a request is open, so the game's clock must barely advance in a frame.
        using var host = new HeadlessHost { FrameDuration = 1e-6 };
        SharedHttp.Handler = SharedHttp.Network;
        var client = new Client();

        table.Compare(
            "request of the engine with a response of 2 KB",
            () =>
            {
                using var request = new WebRequest("GET", server.Url);
                request.Send();
                while (!request.IsDone)
                {
                    host.RunFrames();
                }
            },
            "the same with the studio's client",
            () => Send(),
            AllowedFactor);

        var bytesBefore = GC.GetAllocatedBytesForCurrentThread();
        var mainThreadTime = TimeSpan.Zero;
        for (var i = 0; i < RequestCount; i++)
        {
            mainThreadTime += Send();
        }

        var allocatedBytes = GC.GetAllocatedBytesForCurrentThread() - bytesBefore;
        table.AddRow(
            $"time on the main thread per request, for {RequestCount} requests",
            mainThreadTime.TotalMilliseconds / RequestCount,
            allocatedBytes / RequestCount);

        // Returns the time of the call and of the frame that delivers the response. The frames in between only wait.
        TimeSpan Send()
        {
            var start = Stopwatch.GetTimestamp();
            var response = client.Fetch(new Request(server.Url));
            var callTime = Stopwatch.GetElapsedTime(start);
            while (!response.IsCompleted)
            {
                start = Stopwatch.GetTimestamp();
                host.RunFrames();
            }

            var lastFrameTime = Stopwatch.GetElapsedTime(start);
            if (response.Result.Text.Length != LoopbackServer.TextLength)
            {
                throw new InvalidOperationException("The response does not come from the test server.");
            }

            return callTime + lastFrameTime;
        }
    }

    private sealed class Client : URApiInternalAbstract
    {
        public Task<Response> Fetch(Request request) => GetAsync<Request, Response>(request);
    }

    private sealed class Request(string address) : URBaseRequest
    {
        public override string BaseUrl => address;

        public override string UrlPath => "farms/${farm}";

        [URIncompleteUrlParameter("farm", includeInHeaders: true)]
        public int Farm => 7;

        [URUrlQueryParameter("colour")]
        public string Colour => "white";
    }

    private sealed class Response : URBaseResponse
    {
        public string Text { get; set; } = "";
    }
}
