namespace Publisher.Tests.SignIn;

/// <summary>Delays the responses to requests whose path contains the given text.</summary>
internal sealed class DelayedResponseHandler(HttpMessageHandler servers, string path) : DelegatingHandler(servers)
{
    public bool HasReceivedRequest { get; private set; }

    /// <summary>The responses are delayed until the test completes this source.</summary>
    public TaskCompletionSource ResponseRelease { get; } = new();

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
    {
        var response = await base.SendAsync(request, cancellationToken);
        if (request.RequestUri!.AbsolutePath.Contains(path, StringComparison.Ordinal))
        {
            HasReceivedRequest = true;
            await ResponseRelease.Task;
        }

        return response;
    }
}
