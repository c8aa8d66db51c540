using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Swiftmote;

public delegate void UserStateCallback(UserStateData state);

public delegate void GroupStateCallback(GroupStateData state);

/// <summary>
/// Lets players report each other, and knows what moderators have decided about the player and his group. Errors are told by their code.
/// Main thread only.
/// </summary>
public interface ISwiftmoteService : IService
{
    ReportReason[] GetReportUserReasons();

    /// <summary>Reports, whether or not <see cref="CanReportUser"/> allows it.</summary>
    void ReportUser(ReportUserData data, Action? successCallback = null, Action<int>? errorCallback = null);

    /// <summary>False while an earlier report is too fresh for another one.</summary>
    bool CanReportUser(string reportedUserId);

    /// <summary>Answers at once from memory, and again when the server has answered.</summary>
    void GetUserState(UserStateCallback? stateCallback, ReportUserStateData? data = null);

    /// <summary>The player has seen what was decided about him; the server is told until it answers, also by later runs.</summary>
    void SetUserInformed(Dictionary<string, object?>? payload);

    ReportReason[] GetReportGroupReasons();

    /// <inheritdoc cref="ReportUser"/>
    void ReportGroup(ReportGroupData data, Action? successCallback = null, Action<int>? errorCallback = null);

    bool CanReportGroup(string reportedGroupId);

    /// <summary>Answers from memory for the group that was asked for last, else when the server has answered.</summary>
    void GetGroupState(ReportGroupState data, GroupStateCallback? stateCallback);

    /// <summary>The group has seen what was decided about it.</summary>
    void SetGroupInformed(string groupId);

    ReportReason[] GetReportMessageReasons();

    /// <inheritdoc cref="ReportUser"/>
    void ReportMessage(ReportMessageData data, Action? successCallback = null, Action<int>? errorCallback = null);

    bool CanReportMessage(string reportedMessageId);

    /// <inheritdoc cref="GetReportCategories"/>
    void GetReportGetCategories(string? locale, Action<Dictionary<string, string>>? successHandler, Action? errorHandler);

    /// <summary>The kinds of reports by their ids, in a language. Nobody is called while an earlier question is under way.</summary>
    void GetReportCategories(string? locale, Action<Dictionary<string, string>>? successHandler, Action? errorHandler);
}
