/*
 * Passes each request on to the servers, then holds back answers to paths that contain the given
 * text until a test completes Answers. IsReached tells the test that the servers have already
 * handled such a request.
 */
namespace Publisher.Tests.SignIn;

/// <summary>Keeps back what the servers answer to one kind of request.</summary>
internal sealed class SlowDoor(HttpMessageHandler servers, string path) : DelegatingHandler(servers)
{
    public bool IsReached { get; private set; }

    public TaskCompletionSource Answers { get; } = new();

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var answer = await base.SendAsync(request, cancellationToken);
        if (request.RequestUri!.AbsolutePath.Contains(path, StringComparison.Ordinal))
        {
            IsReached = true;
            await Answers.Task;
        }

        return answer;
    }
}
