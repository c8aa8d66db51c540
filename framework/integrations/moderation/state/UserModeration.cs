using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Provides the moderation state of the player, and notifies the server when the player has seen a decision.</summary>
internal sealed class UserModeration(ISwiftmoteApiAdapter adapter, JsonRecordStorage stored, IAnalyticsService analytics, ReportData reporter, Logger logger)
{
    private const string StateKey = "user_state_data";
    private const string TagsKey = "incident_tags_to_inform";
    private const string PayloadKey = "incident_tag_payload_to_inform";

    private readonly List<string> _pendingTags = [.. stored.Read<List<string?>>(TagsKey).OfType<string>()];
    private readonly RetryScheduler _syncRetries = new(logger, "syncUserStateData");
    private readonly RetryScheduler _informRetries = new(logger, "setUserIncidentTagInformed");
    private Dictionary<string, object?>? _pendingPayload = stored.Read<Dictionary<string, object?>>(PayloadKey);
    private UserStateData _state = stored.Read<UserStateData>(StateKey);
    private bool _isSyncing;

    public void SendPending() => _pendingTags.ToList().ForEach(SendInformed);

    public void GetState(UserStateCallback? stateCallback, ReportUserStateData? data)
    {
        if (_state.IsWarned && _pendingTags.Contains(_state.incidentTag ?? ""))
        {
            _state = new UserStateData(_state.incidentTag, true, _state.reasonId, SwiftmoteServiceConsts.State.Clear, _state.expireTimestamp);
        }

        stateCallback?.Invoke(_state);
        if (!_isSyncing)
        {
            _isSyncing = true;
            Sync(stateCallback, new UserStateRequest(reporter, data));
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

        var tag = _state.incidentTag ?? "";
        if (!_pendingTags.Contains(tag))
        {
            _pendingTags.Add(tag);
            _pendingPayload = payload;
            SavePending();
            SendInformed(tag);
        }
    }

    private void Sync(UserStateCallback? stateCallback, UserStateRequest request)
    {
        adapter.GetUserState(
            request,
            response =>
            {
                if (!response.Validate())
                {
                    Retry(response);
                    return;
                }

                _isSyncing = false;
                _syncRetries.Reset("");
                SetState(new UserStateData(response.incidentTag, response.isInformed, response.reasonId, response.state, response.expireTimestamp));
                stateCallback?.Invoke(_state);
            },
            Retry,
            skipValidation: true);

        void Retry(RestBaseResponse response) => _syncRetries.Schedule("", response.rawResponse, () => Sync(stateCallback, request));
    }

    private void SendInformed(string tag)
    {
        adapter.SetUserInformed(
            new UserInformedRequest(reporter, new ReportUserInformedData(tag)),
            response =>
            {
                if (response.Validate())
                {
                    HandleInformed(tag, response);
                }
                else
                {
                    Retry(response);
                }
            },
            Retry,
            skipValidation: true);

        void Retry(RestBaseResponse response) => _informRetries.Schedule(tag, response.rawResponse, () => SendInformed(tag));
    }

    private void HandleInformed(string tag, UserInformedResponse response)
    {
        if (_pendingTags.Remove(tag))
        {
            _pendingPayload = _pendingTags.Count == 0 ? null : _pendingPayload;
            SavePending();
        }

        // Something else may have been decided meanwhile.
        if (_state.incidentTag == tag)
        {
            SetState(new UserStateData(response.incidentTag, true, _state.reasonId, response.newState, response.expireTimestamp));
            analytics.TrackEvent("report_user_state", response.CreateEventParameters(_state.reasonId));
        }
    }

    private void SetState(UserStateData state)
    {
        _state = state;
        stored.Write(StateKey, state);
    }

    private void SavePending()
    {
        stored.Write(TagsKey, _pendingTags);
        stored.Write(PayloadKey, _pendingPayload);
    }
}
