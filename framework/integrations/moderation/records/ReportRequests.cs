/*
 * Turns report data and the reporter's identity into requests for the backend. Values are copied
 * from the report when a request is constructed, so later changes to the report's properties do
 * not reach it. Validation builds up through the classes: the base request is checked first, then
 * the app ID, then the ID of the reported target.
 */
using Vrelworks.Framework.Core.Network.Rest.Request;

namespace Vrelworks.Framework.Services.Swiftmote;

public abstract class AbstractReportRequest(ReportData reporter, AbstractReportData report)
    : RestBaseRequest(reporter.UserId, reporter.SdkVersion, null)
{
    public string? reportedUserId = report.ReportedUserId;
    public string? reportingReason = report.ReportingReason;
    public string? locale = report.Locale;
    public string? quenzaAppId = reporter.QuenzaAppId;
    public Dictionary<string, string>? categories = report.Categories;
    public string? reporterQId = report.ReporterQId;
    public string? reporterEmail = report.ReporterEmail;
    public string? reportedQId = report.ReportedQId;
    public Dictionary<string, object?>? payload = report.Payload;

    /// <summary>
    /// Applies to all three kinds of report. The app ID is null or empty if the setting is missing.
    /// </summary>
    public override bool Validate() => base.Validate() && !string.IsNullOrEmpty(quenzaAppId);
}

public class ReportUserRequest(ReportData reporter, ReportUserData report) : AbstractReportRequest(reporter, report)
{
    public string? userName = report.Username;

    /// <summary>
    /// Only the target ID is required. A report without a reason or a user name still validates.
    /// </summary>
    public override bool Validate() => base.Validate() && !string.IsNullOrEmpty(reportedUserId);
}

public class ReportGroupRequest(ReportData reporter, ReportGroupData report) : AbstractReportRequest(reporter, report)
{
    public string? reportedGroupId = report.GroupId;
    public string? groupName = report.GroupName;
    public string? groupDescription = report.GroupDescription;
    public string? groupMessage = report.GroupMessage;

    /// <summary>
    /// Checks the group instead of reportedUserId, which may be null here.
    /// </summary>
    public override bool Validate() => base.Validate() && !string.IsNullOrEmpty(reportedGroupId);
}

public class ReportMessageRequest(ReportData reporter, ReportMessageData report) : AbstractReportRequest(reporter, report)
{
    public string? reportedMessageId = report.ReportedMessageId;
    public string? groupId = report.GroupId;
    public string? messageText = report.MessageText;

    /// <summary>
    /// The message ID is required, but the text and the group are optional.
    /// </summary>
    public override bool Validate() => base.Validate() && !string.IsNullOrEmpty(reportedMessageId);
}

public class ReportCategoriesRequest(ReportData reporter, string? locale) : RestBaseRequest(reporter.UserId, reporter.SdkVersion, null)
{
    /// <summary>
    /// The service replaces a null or empty locale with the current one before it creates this
    /// request.
    /// </summary>
    public string? locale = locale;
    public string? quenzaAppId = reporter.QuenzaAppId;
}
