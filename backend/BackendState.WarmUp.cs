namespace Backend;

public sealed partial class BackendState
{
    private const string WarmUpExperiments = """{"weather":{"variants":[{"name":"fair","variables":{"clouds":"2"}}]}}""";

    /// <summary>
    /// Sends the requests that every game sends at startup to a temporary backend, so that their code is compiled before the first real
    /// request. Leaves no data behind.
    /// </summary>
    public static async Task WarmUp(BackendSettings settings)
    {
        using var backend = new BackendState(settings with { File = null, Experiments = WarmUpExperiments });
        using var client = new HttpClient(backend.CreateHandler());
        client.DefaultRequestHeaders.TryAddWithoutValidation("app-id", settings.AppIds.First());
        var token = backend.Sessions.SignIn(playerId: 1, network: 1, TimeSpan.FromMinutes(1));
        client.DefaultRequestHeaders.TryAddWithoutValidation("Authorization", $"token {token}");
        using var sessionResponse = await client.GetAsync(new Uri("https://quenza.example/session")).ConfigureAwait(false);
        sessionResponse.EnsureSuccessStatusCode();
        using var assignmentRequest = new StringContent(
            """{"qid":"1","assignments":[{"experiment":"weather"}],"attributes":{"age":"1"}}""");
        using var assignmentResponse = await client.PostAsync(new Uri("https://quenza.example/optimize/v3/assignments"), assignmentRequest)
            .ConfigureAwait(false);
        assignmentResponse.EnsureSuccessStatusCode();
    }
}
