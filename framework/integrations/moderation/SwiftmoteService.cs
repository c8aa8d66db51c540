/*
 * Submits players' reports about users, groups and messages to a moderation backend, and tells the
 * game what moderators decided about users and groups. Start checks the injected services, then
 * creates the report histories and the two moderation objects, which share one storage and one
 * reporter record, so it must succeed before reports, limits or states are used. When the backend
 * accepts a report, the success handler records the target in the matching history, which the time
 * limit checks read later. State calls go straight to the moderation objects. Report categories
 * are fetched one request at a time and cached by locale.
 */
using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.User;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <inheritdoc cref="ISwiftmoteService"/>
public class SwiftmoteService : AbstractService, ISwiftmoteService
{
    private const long SecondsPerDay = 86_400;

    /// <summary>
    /// Nothing in this class assigns the three dependency fields, so Start takes a null here as a
    /// failed injection and stops.
    /// </summary>
    [ServiceDependency(typeof(IPersistencyService))]
    private readonly IPersistencyService? _persistenceService = null;

    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    [ServiceDependency(typeof(IAnalyticsService))]
    private readonly IAnalyticsService? _analyticsService = null;

    /// <summary>
    /// Built when the service is constructed, before Start runs, so the timeout setting is read
    /// only once and must be available by then. Without the setting, the timeout is 10 seconds.
    /// </summary>
    private readonly SwiftmoteApiAdapter _apiAdapter = new(
        new RestAdapterData(SwiftmoteServiceConsts.ServiceModuleName, SwiftmoteServiceConsts.SdkVersion, "", SwiftmoteServiceConsts.ApiUrls),
        GetSeconds(SwiftmoteServiceConsts.Context.KeyHttpTimeout, 10));

    private readonly List<ReportCategory> _reportCategories = [];
    /// <summary>
    /// This field and the histories and moderation objects below stay null until Start has passed
    /// its dependency checks.
    /// </summary>
    private ReportData _reportData = null!;
    private ReportHistory _reportedUsers = null!;
    private ReportHistory _reportedGroups = null!;
    private ReportHistory _reportedMessages = null!;
    private UserModeration _userModeration = null!;
    private GroupModeration _groupModeration = null!;
    /// <summary>
    /// True from just before a category request is sent until its response or error arrives. It
    /// covers all locales, not just the requested one.
    /// </summary>
    private bool _isReportCategoriesSyncInProgress;

    public void Awake()
    {
    }

    public void Start()
    {
        // Each error can be registered only once in a process.
        if (VXErrorRepository.GetErrorMessage(SwiftmoteServiceConsts.Error.SwiftmoteReportIsNotSubmitted) == null)
        {
            // The whole map is registered in one call, so finding the message of a single code is
            // enough to know that the others are registered too.
            VXErrorRepository.RegisterError(SwiftmoteServiceConsts.Error.SwiftmoteErrorMessageMap);
        }

        if (_persistenceService == null)
        {
            logger.Fatal("Service dependency did not work for IPersistencyService");
            return;
        }

        if (_userService == null || _analyticsService == null)
        {
            logger.Fatal("Service dependency did not work for IAnalyticsService");
            return;
        }

        var storage = new JsonRecordStorage(_persistenceService, logger);
        // The user ID is read once here, and each later request reuses it through this shared
        // record.
        _reportData = new ReportData(_userService.GetUserId(), SwiftmoteServiceConsts.SdkVersion, GetQuenzaAppId());
        _reportedUsers = new ReportHistory(storage, "reported_users_info");
        _reportedGroups = new ReportHistory(storage, "reported_groups_info");
        _reportedMessages = new ReportHistory(storage, "reported_messages_info");
        _userModeration = new UserModeration(_apiAdapter, storage, _analyticsService, _reportData, logger);
        _groupModeration = new GroupModeration(_apiAdapter, storage, _analyticsService, _reportData, logger);
        _userModeration.ReportPendingDecisions();
        // GroupModeration has just loaded the decisions that groups saw but the server has not
        // confirmed, so they are sent again now.
        _groupModeration.ReportPendingDecisions();
    }

    public void Destroy()
    {
        // These are null if a required service was missing in Start.
        _reportedUsers?.Save();
        _reportedGroups?.Save();
        _reportedMessages?.Save();
    }

    public ReportReason[] GetReportUserReasons() => GetReasons(SwiftmoteServiceConsts.Context.KeyUserReportReasons);

    public ReportReason[] GetReportGroupReasons() => GetReasons(SwiftmoteServiceConsts.Context.KeyGroupReportReasons);

    public ReportReason[] GetReportMessageReasons() => GetReasons(SwiftmoteServiceConsts.Context.KeyMessageReportReasons);

    /// <summary>
    /// The limit is read from the settings on each call, with one day as the default. After a
    /// report at second 1,000,000, the result is false at 1,086,399 and true from 1,086,400 on. A
    /// user without a recorded report can always be reported.
    /// </summary>
    public bool CanReportUser(string reportedUserId) =>
        _reportedUsers.CanReport(reportedUserId, GetSeconds(SwiftmoteServiceConsts.Context.KeyUserReportTimeLimit, SecondsPerDay));

    public bool CanReportGroup(string reportedGroupId) =>
        _reportedGroups.CanReport(reportedGroupId, GetSeconds(SwiftmoteServiceConsts.Context.KeyGroupReportTimeLimit, SecondsPerDay));

    public bool CanReportMessage(string reportedMessageId) =>
        _reportedMessages.CanReport(reportedMessageId, GetSeconds(SwiftmoteServiceConsts.Context.KeyMessageReportTimeLimit, SecondsPerDay));

    /// <summary>
    /// The time limit is not checked here, so callers ask CanReportUser first. A failed report
    /// leaves the history unchanged, so it does not start a new waiting period. The success handler
    /// reads the data object again when the response arrives, so its ID and reason must stay the
    /// same until then.
    /// </summary>
    public void ReportUser(ReportUserData data, Action? successCallback = null, Action<int>? errorCallback = null)
    {
        _apiAdapter.SubmitUserReport(
            new ReportUserRequest(_reportData, data),
            _ => HandleReportSubmitted(_reportedUsers, "user", data.ReportedUserId, data, successCallback),
            error => errorCallback?.Invoke(error.errorCode),
            skipValidation: true);
    }

    /// <summary>
    /// The history is keyed by the group ID, not by ReportedUserId, so reports that name different
    /// users of one group share one time limit.
    /// </summary>
    public void ReportGroup(ReportGroupData data, Action? successCallback = null, Action<int>? errorCallback = null)
    {
        _apiAdapter.SubmitGroupReport(
            new ReportGroupRequest(_reportData, data),
            _ => HandleReportSubmitted(_reportedGroups, "group", data.GroupId, data, successCallback),
            error => errorCallback?.Invoke(error.errorCode),
            skipValidation: true);
    }

    /// <summary>
    /// The history is keyed by the message ID, so several messages of one user can be reported
    /// within the same period.
    /// </summary>
    public void ReportMessage(ReportMessageData data, Action? successCallback = null, Action<int>? errorCallback = null)
    {
        _apiAdapter.SubmitMessageReport(
            new ReportMessageRequest(_reportData, data),
            _ => HandleReportSubmitted(_reportedMessages, "message", data.ReportedMessageId, data, successCallback),
            error => errorCallback?.Invoke(error.errorCode),
            skipValidation: true);
    }

    public void GetUserState(UserStateCallback? stateCallback, ReportUserStateData? data = null) => _userModeration.GetState(stateCallback, data);

    public void SetUserInformed(Dictionary<string, object?>? payload) => _userModeration.SetInformed(payload);

    /// <summary>
    /// If the group's state is cached, the callback runs before this method returns. Otherwise it
    /// runs once a valid response arrives, possibly after several retries.
    /// </summary>
    public void GetGroupState(ReportGroupState data, GroupStateCallback? stateCallback) => _groupModeration.GetState(data, stateCallback);

    /// <summary>
    /// Has an effect only if the cached state belongs to this group, is not CLEAR and has not been
    /// seen yet. Other calls are just logged.
    /// </summary>
    public void SetGroupInformed(string groupId) => _groupModeration.SetInformed(groupId);

    public void GetReportGetCategories(string? locale, Action<Dictionary<string, string>>? successHandler, Action? errorHandler) =>
        GetReportCategories(locale, successHandler, errorHandler);

    public void GetReportCategories(string? locale, Action<Dictionary<string, string>>? successHandler, Action? errorHandler)
    {
        if (_isReportCategoriesSyncInProgress)
        {
            // Neither handler is called. The caller can try again later.
            return;
        }

        // The cache compares the locale exactly as the caller passed it. Null and an empty string
        // are therefore separate entries, although both request the current locale.
        var cachedCategory = _reportCategories.Find(category => category.Locale == locale);
        if (cachedCategory != null)
        {
            successHandler?.Invoke(cachedCategory.Categories);
            return;
        }

        _isReportCategoriesSyncInProgress = true;
        _apiAdapter.GetReportCategories(
            new ReportCategoriesRequest(_reportData, string.IsNullOrEmpty(locale) ? ApplicationInfo.CurrentLocale : locale),
            response =>
            {
                // A response without categories counts as a failure and is not cached, so a later
                // call sends a new request. An empty dictionary is accepted.
                if (response.categories == null)
                {
                    Fail(response);
                    return;
                }

                // Cleared before the handler runs, so that the handler can itself request the
                // categories of another locale.
                _isReportCategoriesSyncInProgress = false;
                _reportCategories.Add(new ReportCategory(locale, response.categories));
                successHandler?.Invoke(response.categories);
            },
            Fail,
            skipValidation: true);

        // Also called directly by the adapter on an error. Without clearing the flag here, one
        // failure would block all later requests for uncached locales.
        void Fail(RestBaseResponse response)
        {
            _isReportCategoriesSyncInProgress = false;
            logger.Error($"ReportGetCategories failed. Details: {response.rawResponse} ");
            errorHandler?.Invoke();
        }
    }

    /// <summary>
    /// Static because the initializer of the API adapter field calls it, and field initializers
    /// cannot use instance members.
    /// </summary>
    private static long GetSeconds(string key, long defaultValue) =>
        Settings.GetInstance().TryGet(SwiftmoteServiceConsts.Context.Name, key, out long seconds) ? seconds : defaultValue;

    /// <summary>
    /// The default reasons are copied into a new array on each call, so a caller that changes the
    /// array does not affect the shared list.
    /// </summary>
    private static ReportReason[] GetReasons(string key) =>
        Settings.GetInstance().TryGet(SwiftmoteServiceConsts.Context.Name, key, out ReportReason[]? reasons)
            ? reasons!
            : [.. SwiftmoteServiceConsts.DefaultReasons];

    private string? GetQuenzaAppId()
    {
        Settings.GetInstance().TryGet(SwiftmoteServiceConsts.Context.Name, SwiftmoteServiceConsts.Context.KeyQuenzaAppId, out string? id);
        if (string.IsNullOrEmpty(id))
        {
            // A missing ID is logged but does not stop Start. Report requests still get it, and
            // their Validate then returns false.
            logger.Error("The value of QuenzaAppId in SwiftmoteServiceConsts Context is invalid or doesn't exists");
        }

        return id;
    }

    private void HandleReportSubmitted(
        ReportHistory history, string targetType, string? targetId, AbstractReportData data, Action? successCallback)
    {
        // Recorded before the callback runs, so a time limit check inside the callback already
        // sees this report. A null ID is stored under the empty string, which is also where
        // CanReport looks for null.
        history.MarkAsReported(targetId ?? "");
        successCallback?.Invoke();

        // For the target type "user", the event is "report_user_complaints" and the ID parameter
        // is "reported_user_id".
        var parameters = new Dictionary<string, string?>
        {
            [$"reported_{targetType}_id"] = targetId,
            ["other_details"] = data.ReportingReason,
        };
        // Not null here, because Start creates the report data that each report needs only after
        // checking this service.
        _analyticsService!.TrackEvent($"report_{targetType}_complaints", parameters);
    }
}
