/*
 * Runs the backend inside the process and makes its handler the shared HTTP handler, so that
 * requests reach it without a server. Run signs in a player once, and the local function Send uses
 * that token for both measured requests, waits for the answer and checks its status.
 */
using System.Text;
using Backend;
using Nexo;
using Quenza.Core.Util;

namespace Benchmarks;

/// <summary>Measures requests to the embedded backend, which stores its data on disk, as in the released game.</summary>
internal sealed class BackendTopic : Topic
{
    public override string Name => "backend: requests to the embedded backend";

    public override void Run(ResultTable table)
    {
        // The backend is disposed before the host, in reverse order of declaration, and its file
        // lies in the host's data folder.
        using var host = new HeadlessHost();
        using var backend = new BackendState(
            new BackendSettings { File = Path.Combine(host.DataFolder, "world.db"), AppIds = ["1"], HasDeveloperAccess = true });
        SharedHttp.Handler = backend.CreateHandler();
        var token = backend.Sessions.SignIn(playerId: 7, network: (int)Snid.QisGameAccount, TimeSpan.FromHours(1));
        // 2,000 ASCII characters and two quotation marks give a JSON text of 2,002 bytes.
        var emailJson = Encoding.UTF8.GetBytes($"\"{new string('x', 2000)}\"");

        table.Measure("read the session", () => Send("GET", "https://api.quenza.example/session"), limit: 1);
        table.Measure("store an e-mail of 2 KB", () => Send("PUT", "https://world.example/records/letters/1", emailJson), limit: 1);

        void Send(string method, string url, byte[]? body = null)
        {
            using var request = new WebRequest(method, url, body);
            request.SetHeader("app-id", "1");
            request.SetHeader("Authorization", token);
            request.Send();
            SpinWait.SpinUntil(() => request.IsDone);
            // A failed request must not count as a fast one, so it ends in an exception.
            if (request.StatusCode != 200)
            {
                throw new InvalidOperationException($"{method} {url} failed with status {request.StatusCode}: {request.Text}");
            }
        }
    }
}
