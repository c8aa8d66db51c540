using System.Text.Json;
using System.Text.Json.Nodes;
using Nexo;
using Outside.Phone;

namespace Outside.Cards;

/// <summary>The Java class of the payment plug-in, which shows a payment panel over the game.</summary>
internal sealed class PaymentBridgeClass : JavaClass
{
    public const string Name = "com.quenza.payments.PaymentBridge";

    /// <summary>
    /// Creates an object that handles purchases. The first argument is the name of the scene object that receives the results. The second
    /// one contains several callback IDs, of which the third is for purchases.
    /// </summary>
    public override JavaObject CreateObject(params ReadOnlySpan<object?> arguments)
    {
        if (arguments is [string receiver, string callbackIds] && callbackIds.Split('|') is [_, _, var purchaseCallbackId, ..])
        {
            return new PaymentBridge(receiver, purchaseCallbackId);
        }

        return base.CreateObject(arguments);
    }
}

/// <summary>
/// Handles purchases of the payment plug-in. Each result is sent to a scene object of the game, once the game has resumed.
/// </summary>
internal sealed class PaymentBridge(string receiver, string callbackId) : JavaObject
{
    private const string CallbackMethod = "InvokeCallback";

    public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments)
    {
        if (method != "purchase" || arguments is not [string { Length: > 0 }, string json])
        {
            return base.Invoke(method, arguments);
        }

        var request = ParseRequest(json);
        Overlay.Show(overlay => new PaymentPanel(request, outcome => overlay.Close(() => SendResult(outcome))).Build());
        return JavaValue.None;
    }

    private static PaymentRequest ParseRequest(string json)
    {
        try
        {
            return new PaymentRequest(JsonNode.Parse(json) ?? throw new JsonException("The payment request is empty."));
        }
        catch (JsonException e)
        {
            throw new JavaException(e.Message);
        }
    }

    private void SendResult(PaymentOutcome outcome)
    {
        var error = outcome.Code == PaymentResultCode.None
            ? ""
            : new JsonObject { ["errorMessage"] = outcome.Message, ["errorCode"] = (int)outcome.Code }.ToJsonString();
        var message = new JsonObject
        {
            ["callbackId"] = callbackId,
            ["data"] = outcome.Data.ToJsonString(),
            ["error"] = error,
        };
        NativeMessages.Send(receiver, CallbackMethod, message.ToJsonString());
    }
}

/// <summary>The result of a payment, as it is sent to the game.</summary>
internal sealed record PaymentOutcome(PaymentResultCode Code, string Message, JsonObject Data);
