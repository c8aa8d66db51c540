using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Swiftmote;

public delegate void UserStateCallback(UserStateData state);

public delegate void GroupStateCallback(GroupStateData state);

/// <summary>
/// Lets players report each other, and provides the moderators' decisions about the player and their group. Error callbacks receive an
/// error code. Must be called on the main thread.
/// </summary>
public interface ISwiftmoteService : IService
{
    ReportReason[] GetReportUserReasons();

    /// <summary>Sends a report, even if <see cref="CanReportUser"/> returns false.</summary>
    void ReportUser(ReportUserData data, Action? successCallback = null, Action<int>? errorCallback = null);

    /// <summary>Returns whether enough time has passed since the player last reported this user.</summary>
    bool CanReportUser(string reportedUserId);

    /// <summary>
    /// Calls the callback immediately with the player's last known moderation state, and again when the server has responded.
    /// </summary>
    /// <remarks>If another request for the state is in progress, the callback is called only once.</remarks>
    void GetUserState(UserStateCallback? stateCallback, ReportUserStateData? data = null);

    /// <summary>Records that the player has seen the moderators' decision about them, and notifies the server.</summary>
    /// <remarks>A failed request is retried, even after a restart.</remarks>
    void SetUserInformed(Dictionary<string, object?>? payload);

    ReportReason[] GetReportGroupReasons();

    /// <inheritdoc cref="ReportUser"/>
    void ReportGroup(ReportGroupData data, Action? successCallback = null, Action<int>? errorCallback = null);

    bool CanReportGroup(string reportedGroupId);

    /// <summary>Fetches the moderators' decision about a group, and calls the callback with it.</summary>
    /// <remarks>
    /// The state is cached only for the group that was requested last. For other groups, the callback is called when the server has
    /// responded.
    /// </remarks>
    void GetGroupState(ReportGroupState data, GroupStateCallback? stateCallback);

    /// <summary>Records that the group has seen the moderators' decision about it, and notifies the server.</summary>
    void SetGroupInformed(string groupId);

    ReportReason[] GetReportMessageReasons();

    /// <inheritdoc cref="ReportUser"/>
    void ReportMessage(ReportMessageData data, Action? successCallback = null, Action<int>? errorCallback = null);

    bool CanReportMessage(string reportedMessageId);

    /// <summary>Does the same as <see cref="GetReportCategories"/>.</summary>
    void GetReportGetCategories(string? locale, Action<Dictionary<string, string>>? successHandler, Action? errorHandler);

    /// <summary>
    /// Fetches the localized names of the report categories, keyed by category ID. No handler is called if another request is still in
    /// progress.
    /// </summary>
    void GetReportCategories(string? locale, Action<Dictionary<string, string>>? successHandler, Action? errorHandler);
}
