using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;
using Nexo;

namespace Quenza.Nexo.IAP;

/// <summary>The values that the payment plug-in passes to a callback. The data and the error are JSON strings.</summary>
public partial class CallbackResponse
{
    public string? callbackId;
    public string? data;
    public string? error;

    /// <summary>Returns the payment plug-in's data, or null if it is not a JSON object.</summary>
    public JObject? GetDataObject()
    {
        try
        {
            return data == null ? null : RecordJson.Read<JObject>(data);
        }
        catch (JsonFormatException)
        {
            return null;
        }
    }

    /// <summary>Returns the payment plug-in's error, or null if there is none.</summary>
    /// <exception cref="JsonFormatException">The error is not valid JSON.</exception>
    public ResponseError? GetError() => string.IsNullOrEmpty(error) ? null : RecordJson.Read<ResponseError>(error);

    /// <summary>Returns a string for logs, with the player's e-mail address and payment details masked.</summary>
    public override string ToString() =>
        $"CallbackName: {callbackId}, Data: {PersonalField().Replace(data ?? "", $"$1\"{SecretMask.Mask}\"")}, Error: {error}";

    [GeneratedRegex("""("(?:email|id|intentId)"\s*:\s*)"(?:[^"\\]|\\.)*"?""", RegexOptions.Singleline)]
    private static partial Regex PersonalField();
}
