/*
 * Asks the server for a new send key or for one rebuilt from an older key. Both paths meet in
 * RequestSendKey, which checks the session, lets the caller's delegate write the body, adds the
 * player's identity and posts the request. The reply is the key itself as text, and ParseSendKey
 * turns it into a result. Failed checks and failed requests come back as a SendKeyResult that
 * holds an error.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Requests send keys, which the server uses to link clicks and visits to a message.</content>
public partial class TrackServiceJson
{
    public override Task<SendKeyResult> BuildSendKey(
        string? channel,
        Taxonomy? taxonomy,
        int? externalSendId,
        ClientId? fromClientId,
        ClientId? toClientId,
        int? toGameId,
        Snid? toSnid,
        Qid? toQid,
        Pid? fromPlayerId,
        Pid? targetPlayerId,
        Pid? sendPlayerId) => RequestSendKey(
            "/track/buildSendKey",
            "BuildSendKey",
            json => TrackUtils.WriteBuildSendKey(
                json, channel, taxonomy, externalSendId, fromClientId, toClientId, toGameId, toSnid, toQid, fromPlayerId, targetPlayerId,
                sendPlayerId));

    public override Task<SendKeyResult> RebuildSendKey(
        string? sendKeyOld,
        string? overrideChannel,
        Taxonomy? overrideTaxonomy,
        int? overrideExternalSendId,
        string? overrideKey1,
        string? overrideKey2,
        string? overrideKey3,
        string? overrideKey4,
        string? overrideKey5,
        bool? setNewSendTime,
        ClientId? overrideFromClientId,
        ClientId? overrideToClientId,
        int? overrideToGameId,
        Snid? overrideToSnid,
        Qid? overrideToQid,
        Pid? overrideFromPlayerId,
        Pid? overrideTargetPlayerId,
        Pid? overrideSendPlayerId) => RequestSendKey(
            "/track/rebuildSendKey",
            "RebuildSendKey",
            json => TrackUtils.WriteRebuildSendKey(
                json, sendKeyOld, overrideChannel, overrideTaxonomy, overrideExternalSendId, overrideKey1, overrideKey2, overrideKey3,
                overrideKey4, overrideKey5, setNewSendTime, overrideFromClientId, overrideToClientId, overrideToGameId, overrideToSnid,
                overrideToQid, overrideFromPlayerId, overrideTargetPlayerId, overrideSendPlayerId));

    private static Task<SendKeyResult> CreateSendKeyError(string message) =>
        Task.FromResult(new SendKeyResult(new ErrorInfo(error: null, message)));

    /// <summary>Reads the send key from a response. The key is null if the response contains "true" or "false" instead.</summary>
    private static SendKeyResult ParseSendKey(ServiceClientResult<string> response)
    {
        // The response's own error is passed on, so the caller can see why the request failed.
        if (!response.IsSuccessful)
        {
            return new SendKeyResult(response.ErrorInfo);
        }

        // TryParse ignores case and outer spaces, so "true" and " False " give a null key without
        // an error, while "abc123" is returned as the key.
        var hasNoKey = bool.TryParse(response.ResponseValue, out _);
        return new SendKeyResult(hasNoKey ? null : response.ResponseValue);
    }

    /// <summary>
    /// Needs only a session, not a signed-in player as SendCallAsPlayer does. It builds the request
    /// itself instead of using CreateRequest, so the track hooks are not raised.
    /// </summary>
    private Task<SendKeyResult> RequestSendKey(string path, string operation, Func<JsonFragment, bool> writeBody) => RunSafely(
        () =>
        {
            // Read once into a local, so the check and the identity fields use the same session.
            var session = _serviceClient.Session;
            if (!Preconditions.NotNull(session, "serviceClient.Session"))
            {
                return CreateSendKeyError(PreconditionFailedMessage);
            }

            Logger.Trace("{0} called.", operation);
            var request = new JsonFragment();
            request.ObjectBegin();
            if (!writeBody(request))
            {
                // The operation name goes into the message, which tells this error from the
                // missing session above.
                return CreateSendKeyError($"Precondition failed when creating {operation}");
            }

            // These fields have to be added before the next call completes the JSON object.
            PutQidAndClientId(request, session!);
            CompleteRequestJsonWithAppLoadId(request);
            return _serviceClient.RequestString(path, WebMethod.Post, request.ToString())
                .CallbackOrForwardErrors(static responseTask => ParseSendKey(responseTask.Result));
        },
        static _ => CreateSendKeyError(ExceptionMessage));
}
