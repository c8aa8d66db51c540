using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Requests how the server processes the events of an application.</content>
public partial class TrackServiceJson
{
    public override Task<AnalyticsFlowResult> GetAnalyticsFlow(string? appId) => AskForFlow("/track/getAnalyticsFlow", appId);

    public override Task<AnalyticsFlowResult> GetSandboxAndAnalyticsFlow(string? appId) =>
        AskForFlow("/track/getSandboxAndAnalyticsFlow", appId);

    private static Task<AnalyticsFlowResult> RefuseFlow(string message) =>
        Task.FromResult(new AnalyticsFlowResult(new ErrorInfo(null, message)));

    private Task<AnalyticsFlowResult> AskForFlow(string path, string? appId) => Guard(
        () => Preconditions.NotNull(_serviceClient.Session, "serviceClient.Session")
            ? _serviceClient
                .RequestJson(path, WebMethod.Post, new Dictionary<string, object?> { [TrackServiceConstants.AppId] = appId })
                .CallbackOrForwardErrors(static answered =>
                {
                    var answer = answered.Result;
                    if (!answer.IsSuccessful)
                    {
                        return new AnalyticsFlowResult(answer.ErrorInfo);
                    }

                    var data = CollectionsUtil.GetDictionaryOrDefault(answer.ResponseValue!, TrackServiceConstants.Data);
                    return new AnalyticsFlowResult(
                        CollectionsUtil.GetString(data, TrackServiceConstants.AnalyticsFlow, null),
                        CollectionsUtil.GetBool(data, TrackServiceConstants.IsSandbox, false));
                })
            : RefuseFlow(PreconditionFailed),
        static _ => RefuseFlow(ExceptionDescriptionText));
}
