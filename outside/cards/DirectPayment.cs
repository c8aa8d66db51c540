using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Nexo;
using Outside.Simulation;

namespace Outside.Cards;

/// <summary>Lets the payment plug-in send the payment request to the server, instead of leaving this to the game.</summary>
/// <remarks>Works while the game is paused.</remarks>
internal static class DirectPayment
{
    private const int MaximumAttempts = 2;
    private static readonly TimeSpan ResponseTimeout = TimeSpan.FromSeconds(15);

    /// <summary>Sends a payment to the server. Returns the result and, if the payment succeeded, the transaction ID.</summary>
    /// <remarks>Retries after network errors, which is safe because the server charges each request only once.</remarks>
    public static async Task<(PaymentResultCode Code, string? TransactionId)> Pay(PaymentRequest request, JsonObject order)
    {
        for (var attempt = 1; attempt <= MaximumAttempts; attempt++)
        {
            var result = await SimulatedServerClient.Send(
                () => CreateRequest(request, order), ReadResponse, HandleFailure, ResponseTimeout);
            if (result.Code != PaymentResultCode.NetworkError)
            {
                return result;
            }
        }

        return (PaymentResultCode.NetworkError, null);
    }

    private static async Task<(PaymentResultCode Code, string? TransactionId)> ReadResponse(
        HttpResponseMessage response, CancellationToken cancellationToken)
    {
        if (response.IsSuccessStatusCode)
        {
            var text = await response.Content.ReadAsStringAsync(cancellationToken);
            var body = JsonNode.Parse(text) as JsonObject ?? throw new JsonException("The response is not a JSON object.");
            if ((bool?)body["status"] == true)
            {
                return (PaymentResultCode.CompletedByPlugin, (string?)body["transaction"]?["transaction_identifier"]);
            }
        }

        var isRefused = PaymentStatusCodes.IsPaymentRefused((int)response.StatusCode);
        return (isRefused ? PaymentResultCode.Declined : PaymentResultCode.NetworkError, null);
    }

    private static (PaymentResultCode Code, string? TransactionId) HandleFailure(Exception e)
    {
        EngineConsole.LogWarning($"The payment server did not respond as expected ({e.GetType().Name}).");
        return (PaymentResultCode.NetworkError, null);
    }

    private static HttpRequestMessage CreateRequest(PaymentRequest request, JsonObject order)
    {
        var message = new HttpRequestMessage(HttpMethod.Post, request.Url)
        {
            Content = new StringContent(order.ToJsonString(), Encoding.UTF8, "application/json"),
        };
        message.Headers.TryAddWithoutValidation("authorization", (string?)request.Headers?["token"]);
        if (request.Headers?["appId"] is { } appId)
        {
            message.Headers.TryAddWithoutValidation("Network-Id", $"{request.Headers["snid"]}");
            message.Headers.TryAddWithoutValidation("App-Id", (string?)appId);
        }

        return message;
    }
}
