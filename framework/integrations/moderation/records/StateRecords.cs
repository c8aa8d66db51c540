/*
 * Carries the arguments of state queries and seen notifications from the moderation code into the
 * requests.
 */
namespace Vrelworks.Framework.Services.Swiftmote;

public record ReportUserStateData(Dictionary<string, object?>? Payload);

public record ReportGroupState(string? GroupId);

public record ReportUserInformedData(string? IncidentTag);

public record ReportGroupInformed(string? GroupId, string? IncidentTag);
