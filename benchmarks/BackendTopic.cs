using System.Text;
using Backend;
using Nexo;

namespace Benchmarks;

/// <summary>Measures requests to the embedded backend, which stores its data on disk as it does for players.</summary>
internal sealed class BackendTopic : Topic
{
    public override string Name => "backend: a warm embedded answer";

    public override void Run(Table table)
    {
        using var host = new HeadlessHost();
        using var world = new BackendState(new BackendSettings { File = Path.Combine(host.DataFolder, "world.db"), AppIds = ["1"], HasControls = true });
        WebGateway.Handler = world.CreateHandler();
        var token = world.Sessions.SignIn(7, 47, TimeSpan.FromHours(1));
        var letter = Encoding.UTF8.GetBytes($"\"{new string('x', 2000)}\"");

        table.Measure("who is signed in", () => Ask("GET", "https://api.quenza.example/session"), 1);
        table.Measure("keep a letter of 2 KB", () => Ask("PUT", "https://world.example/records/letters/1", letter), 1);

        void Ask(string method, string address, byte[]? body = null)
        {
            using var request = new WebRequest(method, address, body);
            request.SetHeader("app-id", "1");
            request.SetHeader("Authorization", token);
            request.Send();
            SpinWait.SpinUntil(() => request.IsDone);
            if (request.StatusCode != 200)
            {
                throw new InvalidOperationException($"{address} answered {request.StatusCode}: {request.Text}");
            }
        }
    }
}
