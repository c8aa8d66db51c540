using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza.Impl;

/// <summary>Requests PINs from the publisher's compliance service.</summary>
public class ComplianceService(ServiceClientBase serviceClient) : ComplianceServiceBase
{
    /// <inheritdoc/>
    public override Task<Result<PlayerGeneratePinResponse, ComplianceErrorData>> PlayerGeneratePin(Pid? appAuthPlayerId = null)
    {
        var given = default(MultiPreconditions);
        if (!given.CheckForFailure(ServicesPreconditions.HasUserOrInternalAuth(serviceClient, appAuthPlayerId)))
        {
            return Task.FromResult(ComplianceServiceUtils.Refuse<PlayerGeneratePinResponse>(given.AsPreconditionsResult()));
        }

        var player = appAuthPlayerId ?? serviceClient.Session!.PlayerId;
        var request = serviceClient.RequestString(
            $"compliance/v1/apps/{serviceClient.Settings!.QuenzaAppId}/players/{player}/pin", WebMethod.Post, "{}");
        return ComplianceServiceUtils.ParseComplianceResponse(
            request.CallbackDisposeRequestOnSuccess(), static reader => PlayerGeneratePinResponse.Parse(reader) is { Pin.Length: > 0 } response ? response : null!);
    }
}
