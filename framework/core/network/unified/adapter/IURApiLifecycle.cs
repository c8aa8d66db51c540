using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Response;

namespace Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;

/// <summary>What a client wants to do at every one of its calls, such as to sign them.</summary>
public interface IURApiLifecycle
{
    /// <summary>Just before a record becomes the body of a request.</summary>
    void OnSetBody(URBaseRequest request, SerializableBaseObject body);

    /// <summary>Just before a request is sent. Answers from memory need none.</summary>
    void OnSentRequest(URBaseRequest request);

    /// <summary>When an answer has been read.</summary>
    void OnReceiveResponse(URBaseResponse response);

    /// <summary>Whether the answer may be believed, once it finds itself valid.</summary>
    bool ValidateResponse(URBaseResponse response, out string? errorMessage);
}
