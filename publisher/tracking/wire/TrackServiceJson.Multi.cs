using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Sends several track calls in one request. The server cannot detect whether such a request has been repeated.</content>
public partial class TrackServiceJson
{
    public override Task<TrackMultiResult> LogMulti(IEnumerable<TrackCallBase>? trackCalls) => SendMulti(
        "/track/logMulti",
        TrackServiceConstants.Data,
        trackCalls,
        (record, call) =>
        {
            ReportCall(call);
            WriteCall(record, call);
            WriteSendingTime(record, call);
        });

    /// <summary>Does the same as <see cref="LogMulti"/>, but only for "count" track calls.</summary>
    public override Task<TrackMultiResult> LogMultiCount(IEnumerable<TrackCallBase>? trackCalls) => SendMulti(
        "/track/logMultiCount",
        TrackServiceConstants.Logs,
        trackCalls,
        static (record, call) => record.Write(((JsonTrackCall)call).Json!),
        count =>
        {
            Logger.Trace("LogMultiCount called with {0} calls.", count);
            _trackHooks.RaiseTrackCallsGenerated(TrackApi.LogCount.TrackType, count);
        });

    private static Task<TrackMultiResult> CreateMultiError(string message) =>
        Task.FromResult(new TrackMultiResult(new ErrorInfo(error: null, message), isRetryable: false));

    private static TrackMultiResult ParseMultiResponse(ServiceClientResult<string> response)
    {
        if (!response.IsSuccessful)
        {
            return new TrackMultiResult(response.ErrorInfo, response.IsRetryable);
        }

        if (Json.Deserialize(response.ResponseValue) is not List<object?> results)
        {
            return new TrackMultiResult(new ErrorInfo(error: null, "Unexpected response."), isRetryable: false);
        }

        var callResults = results.ConvertAll(
            static result => bool.TryParse(ConvertInvariant.ToString(result), out var isAccepted) && isAccepted);
        return new TrackMultiResult(callResults);
    }

    private Task<TrackMultiResult> SendMulti(
        string path,
        string key,
        IEnumerable<TrackCallBase>? trackCalls,
        Action<JsonFragment, TrackCallBase> writeCall,
        Action<int>? reportCount = null) => RunSafely(
            () =>
            {
                if (!Preconditions.NotNull(trackCalls, nameof(trackCalls)))
                {
                    return CreateMultiError(PreconditionFailedMessage);
                }

                var request = new JsonFragment();
                request.ObjectBegin();
                request.ObjectKey(key);
                request.ArrayBegin();
                var count = 0;
                foreach (var call in trackCalls!)
                {
                    request.ObjectBegin();
                    writeCall(request, call);
                    request.ObjectEnd();
                    count++;
                }

                request.ArrayEnd();
                reportCount?.Invoke(count);
                if (!TryCompleteRequestJson(request))
                {
                    return CreateMultiError(SessionMissingMessage);
                }

                return _serviceClient.RequestString(path, WebMethod.Post, request.ToString())
                    .CallbackOrForwardErrors(static responseTask => ParseMultiResponse(responseTask.Result));
            },
            static _ => CreateMultiError(ExceptionMessage));
}
