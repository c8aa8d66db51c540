namespace Vrelworks.Framework.Core.Network.Rest.Response;

/// <summary>An answer that carries nothing. It passes only where no signature is asked for.</summary>
public class RestBaseResponseNoOp(string? rawResponse) : RestBaseResponse(null, null, rawResponse)
{
    public override string? CreateValidationString(string sharedSecret) => null;
}
