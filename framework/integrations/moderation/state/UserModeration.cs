using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>
/// Provides the player's moderation state, and notifies the server when the player has seen a decision of the moderators.
/// </summary>
internal sealed class UserModeration(
    ISwiftmoteApiAdapter adapter, JsonRecordStorage storage, IAnalyticsService analytics, ReportData reporter, Logger logger)
{
    private const string StateKey = "user_state_data";
    private const string TagsKey = "incident_tags_to_inform";
    private const string PayloadKey = "incident_tag_payload_to_inform";
    private const string RetryCounterKey = "player";

    /// <summary>
    /// The tags of the moderation incidents whose decision the player has seen. Each tag is stored until the server has been notified.
    /// </summary>
    private readonly List<string> _unreportedIncidentTags = [.. storage.Read<List<string?>>(TagsKey).OfType<string>()];
    private readonly RetryScheduler _stateRetries = new(logger, "syncUserStateData");
    private readonly RetryScheduler _reportRetries = new(logger, "setUserIncidentTagInformed");
    private Dictionary<string, object?>? _pendingPayload = storage.Read<Dictionary<string, object?>>(PayloadKey);
    private UserStateData _state = storage.Read<UserStateData>(StateKey);
    private bool _isSyncing;

    public void ReportPendingDecisions() => _unreportedIncidentTags.ToList().ForEach(ReportDecisionSeen);

    public void GetState(UserStateCallback? stateCallback, ReportUserStateData? data)
    {
        if (_state.IsWarned && _unreportedIncidentTags.Contains(_state.incidentTag ?? ""))
        {
            // The player has seen the warning, even if the server has not been notified yet.
            _state = new UserStateData(
                _state.incidentTag, informed: true, _state.reasonId, SwiftmoteServiceConsts.State.Clear, _state.expireTimestamp);
        }

        // Called immediately with the last known state, and again when the server has responded.
        stateCallback?.Invoke(_state);
        if (!_isSyncing)
        {
            _isSyncing = true;
            RequestState(stateCallback, new UserStateRequest(reporter, data));
        }
    }

    public void SetInformed(Dictionary<string, object?>? payload)
    {
        if (_state.IsClear)
        {
            logger.Info("No need to inform user about CLEAR state");
            return;
        }

        if (_state.IsInformed)
        {
            logger.Info("User has already informed about state, incident tag: {0} ", _state.incidentTag);
            return;
        }

        var incidentTag = _state.incidentTag ?? "";
        if (_unreportedIncidentTags.Contains(incidentTag))
        {
            return;
        }

        _unreportedIncidentTags.Add(incidentTag);
        _pendingPayload = payload;
        SavePending();
        ReportDecisionSeen(incidentTag);
    }

    /// <summary>Requests the moderators' decision about the player from the server. Retries until the request succeeds.</summary>
    private void RequestState(UserStateCallback? stateCallback, UserStateRequest request)
    {
        adapter.GetUserState(request, HandleResponse, Retry, skipValidation: true);

        void HandleResponse(UserStateResponse response)
        {
            if (!response.Validate())
            {
                Retry(response);
                return;
            }

            _isSyncing = false;
            _stateRetries.Reset(RetryCounterKey);
            SetState(new UserStateData(response.incidentTag, response.isInformed, response.reasonId, response.state, response.expireTimestamp));
            stateCallback?.Invoke(_state);
        }

        void Retry(RestBaseResponse response) =>
            _stateRetries.Schedule(RetryCounterKey, response.rawResponse, () => RequestState(stateCallback, request));
    }

    /// <summary>Notifies the server that the player has seen a decision of the moderators. Retries until the request succeeds.</summary>
    private void ReportDecisionSeen(string incidentTag)
    {
        var request = new UserInformedRequest(reporter, new ReportUserInformedData(incidentTag));
        adapter.SetUserInformed(request, HandleResponse, Retry, skipValidation: true);

        void HandleResponse(UserInformedResponse response)
        {
            if (response.Validate())
            {
                HandleDecisionSeenReported(incidentTag, response);
            }
            else
            {
                Retry(response);
            }
        }

        void Retry(RestBaseResponse response) =>
            _reportRetries.Schedule(incidentTag, response.rawResponse, () => ReportDecisionSeen(incidentTag));
    }

    private void HandleDecisionSeenReported(string incidentTag, UserInformedResponse response)
    {
        if (_unreportedIncidentTags.Remove(incidentTag))
        {
            if (_unreportedIncidentTags.Count == 0)
            {
                _pendingPayload = null;
            }

            SavePending();
        }

        // In the meantime, moderators may have made a new decision.
        if (_state.incidentTag == incidentTag)
        {
            SetState(new UserStateData(response.incidentTag, informed: true, _state.reasonId, response.newState, response.expireTimestamp));
            analytics.TrackEvent("report_user_state", response.CreateEventParameters(_state.reasonId));
        }
    }

    private void SetState(UserStateData state)
    {
        _state = state;
        storage.Write(StateKey, state);
    }

    private void SavePending()
    {
        storage.Write(TagsKey, _unreportedIncidentTags);
        storage.Write(PayloadKey, _pendingPayload);
    }
}
