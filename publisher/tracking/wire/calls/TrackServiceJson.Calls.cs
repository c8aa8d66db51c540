using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Shared code of the methods that send track calls. Each type of call has its own URL.</content>
public partial class TrackServiceJson
{
    private static readonly Task<Result> PreconditionFailedTask = Refuse(PreconditionFailed);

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

    private static Task<Result> Refuse(string message) => Task.FromResult(Result.Error(null, message));

    /// <summary>Sends a track call.</summary>
    /// <param name="trace">The log message, which may contain {0} for <paramref name="a"/> and {1} for <paramref name="b"/>.</param>
    private Task<Result> Call(TrackApi api, Func<JsonFragment, bool> writeBody, string trace, object? a = null, object? b = null) => Guard(
        () =>
        {
            var request = Begin(api, writeBody, trace, a, b);
            if (request == null)
            {
                return PreconditionFailedTask;
            }

            return Finish(request) ? ServiceCall(PathOf(api), request) : Refuse(SessionMissing);
        },
        static _ => Refuse(ExceptionDescriptionText));

    /// <summary>Sends a track call that requires a signed-in player.</summary>
    /// <param name="writePlayer">Writes the player's identity as this type of call requires. Returns false if this is impossible.</param>
    private Task<Result> CallAsPlayer(
        TrackApi api,
        Func<JsonFragment, ServiceSession, bool> writeBody,
        string trace,
        Func<JsonFragment, ServiceSession, bool> writePlayer) => Guard(
        () =>
        {
            var session = _serviceClient.Session;
            if (!Preconditions.True(_serviceClient.HasUserAuth && session != null, "serviceClient.HasUserAuth"))
            {
                return PreconditionFailedTask;
            }

            var request = Begin(api, json => writeBody(json, session!), trace, a: null, b: null);
            if (request == null)
            {
                return PreconditionFailedTask;
            }

            if (!writePlayer(request, session!))
            {
                return Refuse(SessionMissing);
            }

            FinishWithLoad(request);
            return ServiceCall(PathOf(api), request);
        },
        static _ => Refuse(ExceptionDescriptionText));

    private static string PathOf(TrackApi api) => $"/track/log{char.ToUpperInvariant(api.TrackType[0])}{api.TrackType[1..]}";

    private JsonFragment? Begin(TrackApi api, Func<JsonFragment, bool> writeBody, string trace, object? a, object? b)
    {
        Logger.Trace(trace, a, b);
        _trackHooks.RaiseTrackCallsGenerated(api.TrackType, 1);
        var request = new JsonFragment();
        request.ObjectBegin();
        return writeBody(request) ? request : null;
    }

    private void PutQidAndClient(JsonFragment request, ServiceSession session)
    {
        var qid = session.HasPlayerId ? session.PlayerId.ToString() : session.Qid.ToString();
        request.Put(TrackServiceConstants.Qid, qid);
        PutClient(request);
    }

    private void PutClient(JsonFragment request) =>
        request.Put(TrackServiceConstants.ClientId, StringUtil.ToStringInvariant((int)_deviceInfo.ClientId));

    private static void PutNetwork(JsonFragment request) =>
        request.Put(TrackServiceConstants.OverrideSnid, StringUtil.ToStringInvariant((int)Snid.Quenza));
}
