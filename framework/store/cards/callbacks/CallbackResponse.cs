using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;
using Nexo;

namespace Quenza.Nexo.IAP;

/// <summary>What the payment plug-in tells in one callback. Data and error are texts that hold JSON.</summary>
public partial class CallbackResponse
{
    public string? callbackId;
    public string? data;
    public string? error;

    /// <summary>None when the data is no JSON object.</summary>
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

    /// <summary>None when all is well.</summary>
    /// <exception cref="JsonFormatException">There is an error, but nobody can read it.</exception>
    public ResponseError? GetError() => string.IsNullOrEmpty(error) ? null : RecordJson.Read<ResponseError>(error);

    /// <summary>For logs: whoever reads them learns neither the address of the player nor what he pays with.</summary>
    public override string ToString() =>
        $"CallbackName: {callbackId}, Data: {Personal().Replace(data ?? "", $"$1\"{SecretMask.Mask}\"")}, Error: {error}";

    [GeneratedRegex("""("(?:email|id|intentId)"\s*:\s*)"(?:[^"\\]|\\.)*"?""", RegexOptions.Singleline)]
    private static partial Regex Personal();
}
