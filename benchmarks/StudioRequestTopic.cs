using System.Diagnostics;
using Nexo;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Internal;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request.Attributes;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Benchmarks;

/// <summary>
/// Compares requests of the studio's API client with plain requests of the engine, and measures how long they occupy the main thread.
/// </summary>
internal sealed class StudioRequestTopic : Topic
{
    private const double AllowedFactor = 1.5;
    private const int Requests = 100;

    public override string Name => "studio requests over loopback, beside the engine's";

    public override void Run(Table table)
    {
        using var server = new LoopbackServer();
        using var host = new HeadlessHost { FrameDuration = 1e-6 };
        WebGateway.Handler = WebGateway.Network;
        var client = new Client();

        table.Compare(
            "the engine's request alone, an answer of 2 KB",
            () =>
            {
                using var request = new WebRequest("GET", server.Address);
                request.Send();
                while (!request.IsDone)
                {
                    host.RunFrames();
                }
            },
            "the studio's client",
            () => Ask(),
            AllowedFactor);

        var bytes = GC.GetAllocatedBytesForCurrentThread();
        var busy = TimeSpan.Zero;
        for (var i = 0; i < Requests; i++)
        {
            busy += Ask();
        }

        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        table.Row($"{Requests} in a row, on the main thread for each", busy.TotalMilliseconds / Requests, bytes / Requests);

        // Counts the call and the frame that delivers the response. The frames in between only wait.
        TimeSpan Ask()
        {
            var start = Stopwatch.GetTimestamp();
            var answer = client.Fetch(new Request(server.Address));
            var time = Stopwatch.GetElapsedTime(start);
            while (!answer.IsCompleted)
            {
                start = Stopwatch.GetTimestamp();
                host.RunFrames();
            }

            return answer.Result.Text.Length == 2000 ? time + Stopwatch.GetElapsedTime(start) : throw new InvalidOperationException("The answer is another's.");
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
