using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Services.KVStore;

public class GetNamespaceKeyPairResponse : RestBaseResponse
{
    public Dictionary<string, object?>? value;

    public override string CreateValidationString(string sharedSecret) => $"{responseTimestamp}-{sharedSecret}";
}
