using System.Globalization;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Adapter;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Requests the player's publisher ID (QID) once, and stores it. For players who are signed in to the identity service, this is the ID of
/// their account.
/// </summary>
internal sealed partial class QidServiceInternal
{
    private readonly Logger _logger = Logger.Factory.Create<QidServiceInternal>();
    private readonly SharedRequest<string> _request;
    private IUserService? _userService;
    private IPersistencyService? _persistencyService;
    private QApiService? _apiService;

    /// <summary>
    /// The publisher ID (QID) that other services currently use. During a migration, the ID saved on disk may already be the new one.
    /// </summary>
    private string? _qid;

    public QidServiceInternal() => _request = new SharedRequest<string>(_logger);

    public void SetUserService(IUserService userService) => _userService = userService;

    public void SetPersistencyService(IPersistencyService persistencyService) => _persistencyService = persistencyService;

    public void SetQApiService(QApiService apiService) => _apiService = apiService;

    public void Get(Action<string>? success, Action? error)
    {
        if (!UsesLegacyAuthentication)
        {
            RequestAccountQid(qid => InvokeCallback(qid, success, error));
            return;
        }

        if (GetPersistedQid() is { } storedQid)
        {
            success?.Invoke(storedQid);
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

    public string? GetPersistedQid()
    {
        if (_qid == null)
        {
            var storedQid = _persistencyService!.GetString(QidConstants.PersistencyQidKey, null);
            _qid = string.IsNullOrEmpty(storedQid) ? null : storedQid;
        }

        return _qid;
    }

    private static string DescribeMissingQid(QPostQidsMapResponse response, UserIdMap? user, string network)
    {
        if (response.UserIdMap == null)
        {
            return "No data in response.";
        }

        if (user == null)
        {
            return "Invalid response.";
        }

        return user.NetworkIdMap == null ? "No Qid found in response." : "Network Id value cannot be found in response: " + network;
    }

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

    /// <summary>Requests the publisher ID (QID) that belongs to the player's studio ID, and stores it.</summary>
    /// <param name="onComplete">Receives null if the request fails.</param>
    private void RequestMappedQid(Action<string?> onComplete)
    {
        var userId = VQH4ParamManager.GetUserId(_userService!);
        _apiService!.PostQidsMap(
            new QidsMapRequestData(VQH4CommonConsts.Qid.NetworkIdVrelworks, userId),
            response => HandleResponse(() => FindQid(response, userId)),
            error => HandleResponse(() =>
            {
                _logger.Error("Qid Response Error: " + error.ErrorMessage);
                return null;
            }));

        void HandleResponse(Func<string?> findQid)
        {
            if (!UsesLegacyAuthentication)
            {
                // In the meantime, the player has been migrated to an account, which has a different ID.
                RequestAccountQid(onComplete);
                return;
            }

            var qid = findQid();
            if (qid != null)
            {
                StoreQid(qid);
            }

            onComplete(qid);
        }
    }

    /// <summary>Returns the publisher ID from a response, or null if it is missing or invalid.</summary>
    private string? FindQid(QPostQidsMapResponse response, string userId)
    {
        var networkId = VQH4CommonConsts.Qid.NetworkIdQuenza.ToString(CultureInfo.InvariantCulture);
        var user = response.UserIdMap?.Find(candidate => candidate.UserId == userId);
        var qid = user?.NetworkIdMap?.Find(entry => entry.NetworkId == networkId)?.Id;
        if (qid == null)
        {
            _logger.Error(DescribeMissingQid(response, user, networkId));
            return null;
        }

        // The ID becomes part of URLs, so it must not contain any other characters.
        if (qid.Length == 0 || !qid.All(char.IsAsciiDigit))
        {
            _logger.Error("The Qid in the response is not a number.");
            return null;
        }

        return qid;
    }

    private void StoreQid(string qid)
    {
        _qid = qid;
        _persistencyService!.SetString(QidConstants.PersistencyQidKey, qid, flush: true);

        // The cached responses may belong to another player.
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
