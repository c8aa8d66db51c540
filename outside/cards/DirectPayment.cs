using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Nexo;
using Outside.Simulation;

namespace Outside.Cards;

/// <summary>Has the server take the money without the game, which rests meanwhile.</summary>
internal static class DirectPayment
{
    private const int Attempts = 2;
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(15);

    /// <summary>The transaction, or why there is none. The server charges a request once, so a lost answer is asked for again.</summary>
    public static async Task<(PaymentCode Code, string? Transaction)> Pay(PaymentRequest request, JsonObject order)
    {
        for (var i = 0; i < Attempts; i++)
        {
            var result = await SimulationClient.Ask(() => Create(request, order), Read, Complain, Patience);
            if (result.Code != PaymentCode.NetworkError)
            {
                return result;
            }
        }

        return (PaymentCode.NetworkError, null);
    }

    private static async Task<(PaymentCode Code, string? Transaction)> Read(HttpResponseMessage answer, CancellationToken end)
    {
        if (answer.IsSuccessStatusCode)
        {
            var body = JsonNode.Parse(await answer.Content.ReadAsStringAsync(end)) as JsonObject ?? throw new JsonException("The answer says nothing.");
            if ((bool?)body["status"] == true)
            {
                return (PaymentCode.CompletedHere, (string?)body["transaction"]?["transaction_identifier"]);
            }
        }

        return (PaymentAnswer.IsRefusal((int)answer.StatusCode) ? PaymentCode.Declined : PaymentCode.NetworkError, null);
    }

    private static (PaymentCode Code, string? Transaction) Complain(Exception e)
    {
        EngineConsole.LogWarning($"The payment has not been answered ({e.GetType().Name}).");
        return (PaymentCode.NetworkError, null);
    }

    private static HttpRequestMessage Create(PaymentRequest request, JsonObject order)
    {
        var message = new HttpRequestMessage(HttpMethod.Post, request.Address)
        {
            Content = new StringContent(order.ToJsonString(), Encoding.UTF8, "application/json"),
        };
        message.Headers.TryAddWithoutValidation("authorization", (string?)request.Headers?["token"]);
        if (request.Headers?["appId"] is { } app)
        {
            message.Headers.TryAddWithoutValidation("Network-Id", $"{request.Headers["snid"]}");
            message.Headers.TryAddWithoutValidation("App-Id", (string?)app);
        }

        return message;
    }
}
