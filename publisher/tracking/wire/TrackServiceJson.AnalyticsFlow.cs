using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Asks the server how it processes an application's events.</content>
public partial class TrackServiceJson
{
    public override Task<AnalyticsFlowResult> GetAnalyticsFlow(string? appId) => RequestAnalyticsFlow("/track/getAnalyticsFlow", appId);

    public override Task<AnalyticsFlowResult> GetSandboxAndAnalyticsFlow(string? appId) =>
        RequestAnalyticsFlow("/track/getSandboxAndAnalyticsFlow", appId);

    private static Task<AnalyticsFlowResult> CreateFlowError(string message) =>
        Task.FromResult(new AnalyticsFlowResult(new ErrorInfo(error: null, message)));

    private Task<AnalyticsFlowResult> RequestAnalyticsFlow(string path, string? appId) => RunSafely(
        () =>
        {
            if (!Preconditions.NotNull(_serviceClient.Session, "serviceClient.Session"))
            {
                return CreateFlowError(PreconditionFailedMessage);
            }

            var request = new Dictionary<string, object?> { [TrackServiceConstants.AppId] = appId };
            return _serviceClient.RequestJson(path, WebMethod.Post, request)
                .CallbackOrForwardErrors(static responseTask => ParseAnalyticsFlow(responseTask.Result));
        },
        static _ => CreateFlowError(ExceptionMessage));

    private static AnalyticsFlowResult ParseAnalyticsFlow(ServiceClientResult<Dictionary<string, object?>> response)
    {
        if (!response.IsSuccessful)
        {
            return new AnalyticsFlowResult(response.ErrorInfo);
        }

        var data = CollectionsUtil.GetDictionaryOrDefault(response.ResponseValue!, TrackServiceConstants.Data);
        return new AnalyticsFlowResult(
            CollectionsUtil.GetString(data, TrackServiceConstants.AnalyticsFlow, defaultValue: null),
            CollectionsUtil.GetBool(data, TrackServiceConstants.IsSandbox, defaultValue: false));
    }
}
