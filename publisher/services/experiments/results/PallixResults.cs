using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Pallix;

/// <summary>The variants assigned to a player, keyed by experiment.</summary>
public class AssignmentsResult : Result<PallixServiceError>
{
    public AssignmentsResult(IReadOnlyDictionary<string, PallixAssignmentResult> assignments) => Assignments = assignments;

    public AssignmentsResult(ErrorInfo<PallixServiceError> errorInfo)
        : base(errorInfo)
    {
    }

    public IReadOnlyDictionary<string, PallixAssignmentResult>? Assignments { get; }
}

/// <summary>The variant of one experiment, or the reason why no variant was assigned.</summary>
public class PallixAssignmentResult : Result<AssignmentError>
{
    /// <summary>Creates a successful result. If an argument is invalid, logs an error and leaves the result empty.</summary>
    public PallixAssignmentResult(string? experiment, string? variant, IReadOnlyDictionary<string, string>? variables, string? payload)
    {
        // The & operator evaluates all conditions, so that each violation is logged.
        if (Preconditions.NotNullOrEmpty(experiment, "!string.IsNullOrEmpty(experiment)")
            & Preconditions.NotNullOrEmpty(variant, "!string.IsNullOrEmpty(variant)")
            & Preconditions.True(payload != "", "payload != String.Empty")
            & Preconditions.NotNull(variables, "variables"))
        {
            Experiment = experiment;
            Variant = variant;
            Variables = variables;
            Payload = payload;
        }
    }

    public PallixAssignmentResult(ErrorInfo<AssignmentError> errorInfo)
        : base(errorInfo)
    {
    }

    public string? Experiment { get; }

    public string? Variant { get; }

    /// <summary>The variables of the variant, which serve as configuration values.</summary>
    public IReadOnlyDictionary<string, string>? Variables { get; }

    /// <summary>A signed string that must be sent with each event about this variant.</summary>
    public string? Payload { get; }
}

/// <summary>The server's result for each recorded event, keyed by experiment.</summary>
public class LogEventsResult : Result<PallixServiceError>
{
    public LogEventsResult(IReadOnlyDictionary<string, Result<LogEventError>> loggedEvents) => LoggedEvents = loggedEvents;

    public LogEventsResult(ErrorInfo<PallixServiceError> errorInfo)
        : base(errorInfo)
    {
    }

    public IReadOnlyDictionary<string, Result<LogEventError>>? LoggedEvents { get; }
}
