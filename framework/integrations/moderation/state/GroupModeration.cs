using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Provides the moderation state of the group that was requested last. Requests for different groups do not wait for each other.</summary>
internal sealed class GroupModeration(ISwiftmoteApiAdapter adapter, JsonRecordStorage stored, IAnalyticsService analytics, ReportData reporter, Logger logger)
{
    private const string PendingKey = "group_incident_tags_to_inform";

    private readonly List<ReportGroupInformed> _pendingEntries =
        [.. stored.Read<List<ReportGroupInformed?>>(PendingKey).OfType<ReportGroupInformed>().Where(static entry => entry.GroupId != null)];

    private readonly RetryScheduler _syncRetries = new(logger, "syncGroupStateData");
    private readonly RetryScheduler _informRetries = new(logger, "setGroupIncidentTagInformed");

    /// <summary>The callbacks that wait for the server's response, by group ID.</summary>
    private readonly Dictionary<string, GroupStateCallback?> _waitingCallbacks = [];
    private GroupStateData? _state;

    public void SendPending() => _pendingEntries.ToList().ForEach(SendInformed);

    public void GetState(ReportGroupState data, GroupStateCallback? stateCallback)
    {
        var group = data.GroupId ?? "";
        if (_state?.groupId == group)
        {
            if (_state.IsWarned && IsPending(group))
            {
                _state = new GroupStateData(group, _state.incidentTag, true, _state.reasonId, SwiftmoteServiceConsts.State.Clear);
            }

            stateCallback?.Invoke(_state);
            return;
        }

        if (_waitingCallbacks.TryGetValue(group, out var others))
        {
            _waitingCallbacks[group] = others + stateCallback;
            return;
        }

        _waitingCallbacks[group] = stateCallback;
        _state ??= new GroupStateData(group, SwiftmoteServiceConsts.State.Clear);
        Sync(group, new GroupStateRequest(reporter, data));
    }

    public void SetInformed(string groupId)
    {
        if (_state == null)
        {
            logger.Error("SetGroupInformed is called for group id:{0}, but groupStateData is null.", groupId);
        }
        else if (_state.groupId != groupId)
        {
            logger.Error("SetGroupInformed is called for group id:{0}, but groupStateData is fetched for another group:{1}", groupId, _state.groupId);
        }
        else if (_state.IsClear)
        {
            logger.Info("No need to inform group about CLEAR state");
        }
        else if (_state.IsInformed)
        {
            logger.Info("Group has already informed about state, incident tag: {0} ", _state.incidentTag);
        }
        else
        {
            var entry = new ReportGroupInformed(groupId, _state.incidentTag);
            if (!IsPending(groupId))
            {
                _pendingEntries.Add(entry);
                stored.Write(PendingKey, _pendingEntries);
            }

            SendInformed(entry);
        }
    }

    private bool IsPending(string group) => _pendingEntries.Exists(entry => entry.GroupId == group);

    private void Sync(string group, GroupStateRequest request)
    {
        adapter.GetGroupState(
            request,
            response =>
            {
                if (!response.Validate())
                {
                    Retry(response);
                    return;
                }

                _syncRetries.Reset(group);
                _state = new GroupStateData(group, response.incidentTag, response.isInformed, response.reasonId, response.state);
                _waitingCallbacks.Remove(group, out var waiting);
                waiting?.Invoke(_state);
            },
            Retry,
            skipValidation: true);

        void Retry(RestBaseResponse response) => _syncRetries.Schedule(group, response.rawResponse, () => Sync(group, request));
    }

    private void SendInformed(ReportGroupInformed entry)
    {
        adapter.SetGroupInformed(
            new GroupInformedRequest(reporter, entry),
            response =>
            {
                if (response.Validate())
                {
                    HandleInformed(entry, response);
                }
                else
                {
                    Retry(response);
                }
            },
            Retry,
            skipValidation: true);

        void Retry(RestBaseResponse response) => _informRetries.Schedule(entry.GroupId!, response.rawResponse, () => SendInformed(entry));
    }

    private void HandleInformed(ReportGroupInformed entry, GroupInformedResponse response)
    {
        if (_pendingEntries.FindIndex(other => other.GroupId == entry.GroupId) is var place and >= 0)
        {
            _pendingEntries.RemoveAt(place);
            stored.Write(PendingKey, _pendingEntries);
        }

        // Another group may have been asked for meanwhile, or something else decided about this one.
        if (_state?.groupId == entry.GroupId && _state!.incidentTag == entry.IncidentTag)
        {
            _state = new GroupStateData(entry.GroupId, response.incidentTag, true, _state.reasonId, response.newState);
            analytics.TrackEvent("report_group_state", response.CreateEventParameters(_state.reasonId));
        }
    }
}
