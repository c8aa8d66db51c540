namespace Publisher.Tests.SignIn;

/// <summary>Keeps back what the servers answer to one kind of request.</summary>
internal sealed class DelayedResponseHandler(HttpMessageHandler servers, string path) : DelegatingHandler(servers)
{
    public bool HasReceivedRequest { get; private set; }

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
