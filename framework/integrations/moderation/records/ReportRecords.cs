/*
 * Carries what the game knows about a report until the service turns it into a request. The base
 * class holds the details that all reports share, and each subclass adds those of its target.
 * Constructors take the main details, while contact details and payload are optional and can be
 * added later, but before the report is submitted, because the request copies the property values
 * when it is created.
 */
namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Base class for reports about a player, a group or a message.</summary>
public abstract class AbstractReportData(string? reportedUserId, string? reportingReason, Dictionary<string, string>? categories, string? locale)
{
    public string? ReportedUserId { get; set; } = reportedUserId;

    public string? ReportingReason { get; set; } = reportingReason;

    /// <summary>
    /// The request takes over the reference, not a copy of the dictionary.
    /// </summary>
    public Dictionary<string, string>? Categories { get; set; } = categories;

    public string? Locale { get; set; } = locale;

    public string? ReporterQId { get; set; }

    public string? ReporterEmail { get; set; }

    public string? ReportedQId { get; set; }

    public Dictionary<string, object?>? Payload { get; set; }

    /// <summary>
    /// Replaces all four values at once. A null argument clears a value that was set before.
    /// </summary>
    public void AddAdditionalInformations(string? reporterQId, string? reporterEmail, string? reportedQId, Dictionary<string, object?>? payload)
    {
        ReporterQId = reporterQId;
        ReporterEmail = reporterEmail;
        ReportedQId = reportedQId;
        Payload = payload;
    }
}

/// <summary>
/// ReportedUserId is the target here, so it identifies the report in the history and must not be
/// empty for the request to validate.
/// </summary>
public class ReportUserData(string? reportedUserId, string? reportingReason, Dictionary<string, string>? categories, string? locale, string? username)
    : AbstractReportData(reportedUserId, reportingReason, categories, locale)
{
    public string? Username { get; set; } = username;
}

public class ReportGroupData(
    string? reportedUserId,
    string? reportingReason,
    string? groupId,
    Dictionary<string, string>? categories,
    string? locale,
    string? groupName,
    string? groupDescription,
    string? groupMessage)
    : AbstractReportData(reportedUserId, reportingReason, categories, locale)
{
    /// <summary>
    /// The target of the report. ReportedUserId can be empty in a group report.
    /// </summary>
    public string? GroupId { get; set; } = groupId;

    public string? GroupName { get; set; } = groupName;

    public string? GroupDescription { get; set; } = groupDescription;

    public string? GroupMessage { get; set; } = groupMessage;
}

public class ReportMessageData(
    string? reportedUserId,
    string? reportingReason,
    string? reportedMessageId,
    string? messageText,
    string? groupId,
    Dictionary<string, string>? categories,
    string? locale)
    : AbstractReportData(reportedUserId, reportingReason, categories, locale)
{
    /// <summary>
    /// The target of the report. GroupId only adds context and is not checked by the request.
    /// </summary>
    public string? ReportedMessageId { get; set; } = reportedMessageId;

    public string? MessageText { get; set; } = messageText;

    public string? GroupId { get; set; } = groupId;
}
