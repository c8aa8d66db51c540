using System.Text.Json;
using System.Text.Json.Nodes;
using Nexo;
using Outside.Phone;

namespace Outside.Cards;

/// <summary>The payment plug-in. It opens a sheet over the game and, once that goes on, tells an object there the outcome.</summary>
internal sealed class PaymentBridgeClass : JavaClass
{
    public const string Name = "com.quenza.payments.PaymentBridge";

    /// <summary>The third of the callbacks hears of purchases.</summary>
    public override JavaObject New(params ReadOnlySpan<object?> arguments) =>
        arguments is [string receiver, string callbacks] && callbacks.Split('|') is [_, _, var onPurchase, ..]
            ? new PaymentBridge(receiver, onPurchase)
            : base.New(arguments);
}

internal sealed class PaymentBridge(string receiver, string callbackId) : JavaObject
{
    private const string Method = "InvokeCallback";

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (method != "purchase" || arguments is not [string { Length: > 0 }, string json])
        {
            return base.Invoke(method, arguments);
        }

        PaymentRequest request;
        try
        {
            request = new PaymentRequest(JsonNode.Parse(json) ?? throw new JsonException("There is no request."));
        }
        catch (JsonException e)
        {
            throw new JavaException(e.Message);
        }

        Overlay.Show(overlay => new PaymentSheet(request, outcome => overlay.Close(() => Tell(outcome))).Build());
        return JavaValue.None;
    }

    private void Tell(PaymentOutcome outcome) => NativeMessages.Send(receiver, Method, new JsonObject
    {
        ["callbackId"] = callbackId,
        ["data"] = outcome.Data.ToJsonString(),
        ["error"] = outcome.Code == PaymentCode.None
            ? ""
            : new JsonObject { ["errorMessage"] = outcome.Message, ["errorCode"] = (int)outcome.Code }.ToJsonString(),
    }.ToJsonString());
}

/// <summary>How the player has left the sheet.</summary>
internal sealed record PaymentOutcome(PaymentCode Code, string Message, JsonObject Data);
