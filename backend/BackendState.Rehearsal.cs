namespace Backend;

public sealed partial class BackendState
{
    private const string Experiment = """{"weather":{"variants":[{"name":"fair","variables":{"clouds":"2"}}]}}""";

    /// <summary>
    /// Plays the beginning of every visit in a world without a memory, so that the code for it is ready when somebody really asks. It leaves
    /// nothing behind.
    /// </summary>
    public static async Task Rehearse(BackendSettings settings)
    {
        using var world = new BackendState(settings with { File = null, Experiments = Experiment });
        using var client = new HttpClient(world.CreateHandler());
        client.DefaultRequestHeaders.TryAddWithoutValidation("app-id", settings.AppIds.First());
        client.DefaultRequestHeaders.TryAddWithoutValidation("Authorization", "token " + world.Sessions.Open(1, 1, TimeSpan.FromMinutes(1)));
        using var session = await client.GetAsync(new Uri("https://quenza.example/session")).ConfigureAwait(false);
        session.EnsureSuccessStatusCode();
        using var wish = new StringContent("""{"qid":"1","assignments":[{"experiment":"weather"}],"attributes":{"age":"1"}}""");
        using var variants = await client.PostAsync(new Uri("https://quenza.example/optimize/v3/assignments"), wish).ConfigureAwait(false);
        variants.EnsureSuccessStatusCode();
    }
}
