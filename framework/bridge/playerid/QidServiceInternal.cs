using System.Globalization;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Requests the publisher's ID for the studio's player once, and stores it. Players who are signed in to the identity service have the ID
/// of their account instead.
/// </summary>
internal sealed partial class QidServiceInternal
{
    private readonly Logger _logger = Logger.Factory.Create<QidServiceInternal>();
    private readonly SharedRequest<string> _request;
    private IUserService? _userService;
    private IPersistencyService? _persistencyService;
    private QApiService? _apiService;

    /// <summary>
    /// The ID that is valid for other services. The storage may already contain the next ID while a player is being migrated.
    /// </summary>
    private string? _qid;

    public QidServiceInternal() => _request = new SharedRequest<string>(_logger);

    public void SetUserService(IUserService userService) => _userService = userService;

    public void SetPersistencyService(IPersistencyService persistencyService) => _persistencyService = persistencyService;

    public void SetQApiService(QApiService apiService) => _apiService = apiService;

    public void Get(Action<string>? success, Action? error)
    {
        if (!IsLegacy)
        {
            RequestAccountQid(qid => InvokeCallback(qid, success, error));
            return;
        }

        if (GetPersistedQid() is { } known)
        {
            success?.Invoke(known);
            return;
        }

        var isWaiting = _request.IsRunning;
        _logger.Debug(isWaiting
            ? "A Qid retrieval already in progress. Waiting for the previous task to complete."
            : "Using legacy Qid get method.");
        _request.SendOrJoin(
            qid =>
            {
                if (isWaiting)
                {
                    _logger.Debug("Previous task has been completed for Qid. Continue on execution...");
                    _logger.Debug(qid != null ? "Qid retrieval has succeeded." : "Qid retrieval has failed.");
                }

                InvokeCallback(qid, success, error);
            },
            RequestMappedQid);
    }

    public string? GetPersistedQid() =>
        _qid ??= _persistencyService!.GetString(QidConstants.PersistencyQidKey, null) is { Length: > 0 } qid ? qid : null;

    private static void InvokeCallback(string? qid, Action<string>? success, Action? error)
    {
        if (qid != null)
        {
            success?.Invoke(qid);
        }
        else
        {
            error?.Invoke();
        }
    }

    private void RequestMappedQid(Action<string?> end)
    {
        var userId = VQH4ParamManager.GetUserId(_userService!);
        _apiService!.PostQidsMap(
            new QidsMapRequestData(VQH4CommonConsts.Qid.NetworkIdVrelworks, userId),
            answer => End(() => FindQid(answer, userId)),
            error => End(() =>
            {
                _logger.Error("Qid Response Error: " + error.ErrorMessage);
                return null;
            }));

        void End(Func<string?> read)
        {
            if (!IsLegacy)
            {
                // The player was brought over meanwhile, to another id.
                RequestAccountQid(end);
                return;
            }

            var qid = read();
            if (qid != null)
            {
                Store(qid);
            }

            end(qid);
        }
    }

    private string? FindQid(QPostQidsMapResponse answer, string userId)
    {
        var network = VQH4CommonConsts.Qid.NetworkIdQuenza.ToString(CultureInfo.InvariantCulture);
        var user = answer.UserIdMap?.Find(user => user.UserId == userId);
        var qid = user?.NetworkIdMap?.Find(id => id.NetworkId == network)?.Id;
        if (qid == null)
        {
            _logger.Error(
                answer.UserIdMap == null ? "No data in response."
                : user == null ? "Invalid response."
                : user.NetworkIdMap == null ? "No Qid found in response."
                : "Network Id value cannot be found in response: " + network);
        }
        else if (qid.Length == 0 || !qid.All(char.IsAsciiDigit))
        {
            // It goes into addresses.
            _logger.Error("The Qid in the response is no number.");
            return null;
        }

        return qid;
    }

    private void Store(string qid)
    {
        _qid = qid;
        _persistencyService!.SetString(QidConstants.PersistencyQidKey, qid, true);
        URApiAdapter.Shared.FlushInMemoryCache();
        ServiceLocator.Instance.GetServiceAsync<IAnalyticsService>(analytics => analytics.TrackEvent(
            QidConstants.Analytics.EventNameLinkId,
            new Dictionary<string, string?>
            {
                [QidConstants.Analytics.EventDataKeyType] = QidConstants.Analytics.EventDataValueType,
                [QidConstants.Analytics.EventDataKeyLinkedId] = qid,
            }));
    }
}
