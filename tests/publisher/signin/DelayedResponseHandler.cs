namespace Publisher.Tests.SignIn;

/// <summary>Holds back the responses to the requests whose path contains a certain text.</summary>
internal sealed class DelayedResponseHandler(HttpMessageHandler servers, string path) : DelegatingHandler(servers)
{
    public bool HasReceivedRequest { get; private set; }

    /// <summary>Delivers the responses once it is completed.</summary>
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
