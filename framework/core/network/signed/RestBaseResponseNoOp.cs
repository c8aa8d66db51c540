namespace Vrelworks.Framework.Core.Network.Rest.Response;

/// <summary>A response without data or signature. It is accepted only if responses are not validated.</summary>
public class RestBaseResponseNoOp(string? rawResponse) : RestBaseResponse(null, null, rawResponse)
{
    public override string? CreateValidationString(string sharedSecret) => null;
}
