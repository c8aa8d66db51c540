using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;

/// <summary>Processes each request and response of a client, for example to sign them.</summary>
public interface IURApiLifecycle
{
    /// <summary>Called just before a record is serialized as the body of a request.</summary>
    void OnSetBody(URBaseRequest request, SerializableBaseObject body);

    /// <summary>Called just before a request is sent. Not called if the response is cached.</summary>
    void OnSentRequest(URBaseRequest request);

    /// <summary>Called when a response has been deserialized.</summary>
    void OnReceiveResponse(URBaseResponse response);

    /// <summary>Returns whether the response can be trusted. Called after the response has validated itself.</summary>
    bool ValidateResponse(URBaseResponse response, out string? errorMessage);
}
