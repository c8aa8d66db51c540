using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Code shared by the methods that send track calls. Each type of call has its own URL.</content>
public partial class TrackServiceJson
{
    private static readonly Task<Result> PreconditionFailedTask = CreateError(PreconditionFailedMessage);

    internal Task<Result> ServiceCall(string url, JsonFragment request) =>
        _serviceClient.RequestString(url, WebMethod.Post, request.ToString()).CallbackOrForwardErrors(static responseTask =>
        {
            var response = responseTask.Result;
            if (!response.IsSuccessful)
            {
                return Result.Error(response.ErrorInfo);
            }

            return response.ResponseValue == "true"
                ? Result.Success()
                : Result.Error(response.ResponseValue, "Server returned unrecognized data for track call.");
        });

    private static Task<Result> CreateError(string message) => Task.FromResult(Result.Error(error: null, message));

    /// <summary>Sends a track call.</summary>
    /// <param name="traceFormat">The log message. {0} stands for <paramref name="arg0"/> and {1} for <paramref name="arg1"/>.</param>
    private Task<Result> SendCall(
        TrackApi api,
        Func<JsonFragment, bool> writeBody,
        string traceFormat,
        object? arg0 = null,
        object? arg1 = null) => RunSafely(
            () =>
            {
                var request = CreateRequest(api, writeBody, traceFormat, arg0, arg1);
                if (request == null)
                {
                    return PreconditionFailedTask;
                }

                return TryCompleteRequestJson(request) ? ServiceCall(GetPath(api), request) : CreateError(SessionMissingMessage);
            },
            static _ => CreateError(ExceptionMessage));

    /// <summary>Sends a track call that requires a signed-in player.</summary>
    /// <param name="writePlayer">Writes the player's identity as this type of call requires. Returns false if this is impossible.</param>
    private Task<Result> SendCallAsPlayer(
        TrackApi api,
        Func<JsonFragment, ServiceSession, bool> writeBody,
        string traceMessage,
        Func<JsonFragment, ServiceSession, bool> writePlayer) => RunSafely(
            () =>
            {
                var session = _serviceClient.Session;
                if (!Preconditions.True(_serviceClient.HasUserAuth && session != null, "serviceClient.HasUserAuth"))
                {
                    return PreconditionFailedTask;
                }

                var request = CreateRequest(api, json => writeBody(json, session!), traceMessage, arg0: null, arg1: null);
                if (request == null)
                {
                    return PreconditionFailedTask;
                }

                if (!writePlayer(request, session!))
                {
                    return CreateError(SessionMissingMessage);
                }

                CompleteRequestJsonWithAppLoadId(request);
                return ServiceCall(GetPath(api), request);
            },
            static _ => CreateError(ExceptionMessage));

    private static string GetPath(TrackApi api) => $"/track/log{char.ToUpperInvariant(api.TrackType[0])}{api.TrackType[1..]}";

    /// <summary>
    /// Writes the data of a call to a new JSON object, which the caller must complete. Returns null if the data is invalid.
    /// </summary>
    private JsonFragment? CreateRequest(
        TrackApi api, Func<JsonFragment, bool> writeBody, string traceFormat, object? arg0, object? arg1)
    {
        Logger.Trace(traceFormat, arg0, arg1);
        _trackHooks.RaiseTrackCallsGenerated(api.TrackType, count: 1);
        var request = new JsonFragment();
        request.ObjectBegin();
        return writeBody(request) ? request : null;
    }

    private void PutQidAndClientId(JsonFragment request, ServiceSession session)
    {
        var qid = session.HasPlayerId ? session.PlayerId.ToString() : session.Qid.ToString();
        request.Put(TrackServiceConstants.Qid, qid);
        PutClientId(request);
    }

    private void PutClientId(JsonFragment request) =>
        request.Put(TrackServiceConstants.ClientId, StringUtil.ToStringInvariant((int)_deviceInfo.ClientId));

    private static void PutNetworkId(JsonFragment request) =>
        request.Put(TrackServiceConstants.OverrideSnid, StringUtil.ToStringInvariant((int)Snid.Quenza));
}
