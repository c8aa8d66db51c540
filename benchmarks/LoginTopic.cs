/*
 * Wires a complete client to an in-process backend behind a delaying handler, and records the
 * median time of five logins. The logging configuration and the shared HTTP handler are set before
 * the container is built. Each run clears the session, signs in with the same token and then asks
 * for assignments, while the waiting loop keeps the host's frames running.
 */
using System.Diagnostics;
using Backend;
using Nexo;
using Quenza.Core;
using Quenza.Core.Net.Nexo;
using Quenza.Core.NexoUtil;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Pallix;

namespace Benchmarks;

/// <summary>Measures the time from signing in with a token until the first experiments arrive, if each request takes 100 ms.</summary>
internal sealed class LoginTopic : Topic
{
    private const int DelayMilliseconds = 100;
    private const int FrameMilliseconds = 16;
    private const int FramesPerRequest = 3;
    private const int RunCount = 5;

    public override string Name => "login: from a token to the first experiments";

    public override void Run(ResultTable table)
    {
        using var host = new HeadlessHost();
        Config.Current = new Config(["/enable/warn/.*/console"]);
        using var backend = new BackendState(new BackendSettings { AppIds = ["1"] });
        var slowBackend = new SlowNetworkHandler(backend.CreateHandler(), DelayMilliseconds);
        SharedHttp.Handler = slowBackend;
        var builder = new Qdk.Builder(new QdkSettings("1", "1.0"));
        builder.Register<QdkDependencyCoreNetNexo>();
        builder.Register<QdkDependencyCoreUtilNexo>();
        builder.Register<QdkDependencyServicesPallix>();
        using var container = builder.Build(validateDependencyUnions: true);
        var token = backend.Sessions.SignIn(playerId: 7, network: (int)Snid.QisGameAccount, TimeSpan.FromHours(1));

        var times = Enumerable.Range(0, RunCount).Select(_ => MeasureLogin()).Order().ToArray();
        var median = times[RunCount / 2];
        // The handler counts across all runs, so the total is divided by their number: 10 requests
        // in 5 runs give 2 per login.
        var requestCount = slowBackend.RequestCount / RunCount;
        // Each request may cost its delay plus three frames. Two requests give 2 * (100 + 3 * 16)
        // = 296 ms.
        var limit = requestCount * (DelayMilliseconds + (FramesPerRequest * FrameMilliseconds));
        table.AddRow($"{requestCount} consecutive requests of {DelayMilliseconds} ms each", median, limit: limit);

        double MeasureLogin()
        {
            // Without this, later runs would start with the session of the run before.
            container.Get<ServiceClientBase>().SetSession(null);
            var start = Stopwatch.GetTimestamp();
            WaitFor(container.Get<ServiceClientBase>().SetSessionFromJwt(token));
            WaitFor(container.Get<PallixServiceBase>().Assignments(["any"], attributes: null));
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        void WaitFor(Task task)
        {
            // Blocking on the task would stop the frames, and work that waits for a frame could
            // then never complete.
            while (!task.IsCompleted)
            {
                host.RunFrames();
                Thread.Sleep(FrameMilliseconds);
            }
        }
    }
}
