/*
 * Builds the requests that ask for a moderation state or tell the backend that a decision has been
 * seen. State queries add no checks of their own, while seen notifications need an incident tag.
 */
using Vrelworks.Framework.Core.Network.Rest.Request;

namespace Vrelworks.Framework.Services.Swiftmote;

public class UserStateRequest(ReportData reporter, ReportUserStateData? data) : RestBaseRequest(reporter.UserId, reporter.SdkVersion, null)
{
    /// <summary>
    /// Null if the caller passes no data, which GetUserState allows.
    /// </summary>
    public Dictionary<string, object?>? payload = data?.Payload;
}

public class GroupStateRequest(ReportData reporter, ReportGroupState data) : RestBaseRequest(reporter.UserId, reporter.SdkVersion, null)
{
    public string? groupId = data.GroupId;
}

public class UserInformedRequest(ReportData reporter, ReportUserInformedData data) : RestBaseRequest(reporter.UserId, reporter.SdkVersion, null)
{
    public string? incidentTag = data.IncidentTag;

    public override bool Validate() => base.Validate() && !string.IsNullOrEmpty(incidentTag);
}

public class GroupInformedRequest(ReportData reporter, ReportGroupInformed data) : RestBaseRequest(reporter.UserId, reporter.SdkVersion, null)
{
    public string? groupId = data.GroupId;
    public string? incidentTag = data.IncidentTag;

    /// <summary>
    /// Both IDs are needed, because the notification concerns one particular decision about one
    /// group.
    /// </summary>
    public override bool Validate() => base.Validate() && !string.IsNullOrEmpty(groupId) && !string.IsNullOrEmpty(incidentTag);
}
