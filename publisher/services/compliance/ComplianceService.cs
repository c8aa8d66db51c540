using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza.Impl;

/// <summary>Requests PINs from the publisher's compliance service. Players use a PIN to sign in to the privacy portal.</summary>
public class ComplianceService(ServiceClientBase serviceClient) : ComplianceServiceBase
{
    /// <inheritdoc/>
    public override Task<Result<PlayerGeneratePinResponse, ComplianceErrorData>> PlayerGeneratePin(Pid? appAuthPlayerId = null)
    {
        var authenticationCheck = ServicesPreconditions.HasUserOrInternalAuth(serviceClient, appAuthPlayerId);
        if (!authenticationCheck)
        {
            return Task.FromResult(ComplianceServiceUtils.CreatePreconditionError<PlayerGeneratePinResponse>(authenticationCheck));
        }

        var playerId = appAuthPlayerId ?? serviceClient.Session!.PlayerId;
        var path = $"compliance/v1/apps/{serviceClient.Settings!.QuenzaAppId}/players/{playerId}/pin";
        var request = serviceClient.RequestString(path, WebMethod.Post, "{}").CallbackDisposeRequestOnSuccess();
        return ComplianceServiceUtils.ParseComplianceResponse(request, ReadPin);
    }

    /// <summary>Reads the PIN from a response. Returns null if there is none.</summary>
    private static PlayerGeneratePinResponse? ReadPin(JsonReader reader)
    {
        var response = PlayerGeneratePinResponse.Parse(reader);
        return response is { Pin.Length: > 0 } ? response : null;
    }
}
