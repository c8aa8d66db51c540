using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>
/// Provides the moderators' decision about a group, and caches it for the group that was requested last. Requests for several groups can
/// run at the same time.
/// </summary>
internal sealed class GroupModeration(
    ISwiftmoteApiAdapter adapter, JsonRecordStorage storage, IAnalyticsService analytics, ReportData reporter, Logger logger)
{
    private const string PendingKey = "group_incident_tags_to_inform";

    /// <summary>The moderators' decisions that groups have seen, but that the server still considers unseen.</summary>
    private readonly List<ReportGroupInformed> _unreportedDecisions =
        [.. storage.Read<List<ReportGroupInformed?>>(PendingKey).OfType<ReportGroupInformed>().Where(static entry => entry.GroupId != null)];

    private readonly RetryScheduler _stateRetries = new(logger, "syncGroupStateData");
    private readonly RetryScheduler _reportRetries = new(logger, "setGroupIncidentTagInformed");

    /// <summary>The callbacks that wait for the server's response, keyed by group ID.</summary>
    private readonly Dictionary<string, GroupStateCallback?> _waitingCallbacks = [];
    private GroupStateData? _state;

    public void ReportPendingDecisions() => _unreportedDecisions.ToList().ForEach(ReportDecisionSeen);

    public void GetState(ReportGroupState data, GroupStateCallback? stateCallback)
    {
        var groupId = data.GroupId ?? "";
        if (_state?.groupId == groupId)
        {
            if (_state.IsWarned && HasUnreportedDecision(groupId))
            {
                // The group has seen the warning, even if the server has not been notified yet.
                _state = new GroupStateData(groupId, _state.incidentTag, informed: true, _state.reasonId, SwiftmoteServiceConsts.State.Clear);
            }

            stateCallback?.Invoke(_state);
            return;
        }

        if (_waitingCallbacks.TryGetValue(groupId, out var otherCallbacks))
        {
            _waitingCallbacks[groupId] = otherCallbacks + stateCallback;
            return;
        }

        _waitingCallbacks[groupId] = stateCallback;

        // No state is known before the first response arrives. Until then, the first requested group counts as clear.
        _state ??= new GroupStateData(groupId, SwiftmoteServiceConsts.State.Clear);
        RequestState(groupId, new GroupStateRequest(reporter, data));
    }

    public void SetInformed(string groupId)
    {
        if (_state == null)
        {
            logger.Error("SetGroupInformed is called for group id:{0}, but groupStateData is null.", groupId);
            return;
        }

        if (_state.groupId != groupId)
        {
            logger.Error(
                "SetGroupInformed is called for group id:{0}, but groupStateData is fetched for another group:{1}", groupId, _state.groupId);
            return;
        }

        if (_state.IsClear)
        {
            logger.Info("No need to inform group about CLEAR state");
            return;
        }

        if (_state.IsInformed)
        {
            logger.Info("Group has already informed about state, incident tag: {0} ", _state.incidentTag);
            return;
        }

        var seenDecision = new ReportGroupInformed(groupId, _state.incidentTag);
        if (!HasUnreportedDecision(groupId))
        {
            _unreportedDecisions.Add(seenDecision);
            storage.Write(PendingKey, _unreportedDecisions);
        }

        ReportDecisionSeen(seenDecision);
    }

    private bool HasUnreportedDecision(string groupId) => _unreportedDecisions.Exists(decision => decision.GroupId == groupId);

    /// <summary>Requests the moderators' decision about a group from the server. Retries until the request succeeds.</summary>
    private void RequestState(string groupId, GroupStateRequest request)
    {
        adapter.GetGroupState(request, HandleResponse, Retry, skipValidation: true);

        void HandleResponse(GroupStateResponse response)
        {
            if (!response.Validate())
            {
                Retry(response);
                return;
            }

            _stateRetries.Reset(groupId);
            _state = new GroupStateData(groupId, response.incidentTag, response.isInformed, response.reasonId, response.state);
            _waitingCallbacks.Remove(groupId, out var callbacks);
            callbacks?.Invoke(_state);
        }

        void Retry(RestBaseResponse response) =>
            _stateRetries.Schedule(groupId, response.rawResponse, () => RequestState(groupId, request));
    }

    /// <summary>Notifies the server that a group has seen the moderators' decision about it. Retries until the request succeeds.</summary>
    private void ReportDecisionSeen(ReportGroupInformed seenDecision)
    {
        adapter.SetGroupInformed(new GroupInformedRequest(reporter, seenDecision), HandleResponse, Retry, skipValidation: true);

        void HandleResponse(GroupInformedResponse response)
        {
            if (response.Validate())
            {
                HandleDecisionSeenReported(seenDecision, response);
            }
            else
            {
                Retry(response);
            }
        }

        void Retry(RestBaseResponse response) =>
            _reportRetries.Schedule(seenDecision.GroupId!, response.rawResponse, () => ReportDecisionSeen(seenDecision));
    }

    private void HandleDecisionSeenReported(ReportGroupInformed seenDecision, GroupInformedResponse response)
    {
        var index = _unreportedDecisions.FindIndex(decision => decision.GroupId == seenDecision.GroupId);
        if (index >= 0)
        {
            _unreportedDecisions.RemoveAt(index);
            storage.Write(PendingKey, _unreportedDecisions);
        }

        // In the meantime, another group may have been requested, or moderators may have made a new decision about this group.
        var isCurrentState = _state?.groupId == seenDecision.GroupId && _state?.incidentTag == seenDecision.IncidentTag;
        if (isCurrentState)
        {
            var reasonId = _state!.reasonId;
            _state = new GroupStateData(seenDecision.GroupId, response.incidentTag, informed: true, reasonId, response.newState);
            analytics.TrackEvent("report_group_state", response.CreateEventParameters(reasonId));
        }
    }
}
