using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A send key: it ties a message to the clicks, visits and installs that come of it.</summary>
public class SendKeyResult : Result
{
    public SendKeyResult(string? sendKey) => SendKey = sendKey;

    public SendKeyResult(ErrorInfo? errorInfo)
        : base(errorInfo)
    {
    }

    public string? SendKey { get; }
}

/// <summary>For each call of a request, in order, whether the server took it.</summary>
public class TrackMultiResult : Result
{
    public TrackMultiResult(IReadOnlyList<bool>? callResults) => CallResults = callResults;

    public TrackMultiResult(ErrorInfo? errorInfo, bool isRetryable)
        : base(errorInfo) => IsRetryable = isRetryable;

    public IReadOnlyList<bool>? CallResults { get; }

    public bool IsRetryable { get; }
}

/// <summary>How the server handles the events of an application.</summary>
public class AnalyticsFlowResult : Result
{
    public AnalyticsFlowResult(string? analyticsFlow, bool isSandbox) => (AnalyticsFlow, IsSandbox) = (analyticsFlow, isSandbox);

    public AnalyticsFlowResult(ErrorInfo? errorInfo)
        : base(errorInfo)
    {
    }

    public string? AnalyticsFlow { get; }

    public bool IsSandbox { get; }
}

/// <summary>The outcome of each call of a batch that arrived, in the order sent.</summary>
public class LogBatchResult
{
    private LogBatchResult(IReadOnlyList<Result<LogBatchCallError>> callResults) => CallResults = callResults;

    public IReadOnlyList<Result<LogBatchCallError>> CallResults { get; }

    public static LogBatchResult Success(IReadOnlyList<Result<LogBatchCallError>> callResults) => new(callResults);
}

/// <summary>A batch of calls that did not arrive.</summary>
public class LogBatchError(bool isRetryable)
{
    public bool IsRetryable { get; } = isRetryable;
}

/// <summary>Why one call of a batch was refused.</summary>
public enum LogBatchCallError
{
    Unknown = -1,
    InternalError = -2,
}

/// <summary>The outcome of each event of a batch that arrived, in the order sent.</summary>
public class LogEventsResult
{
    private LogEventsResult(IReadOnlyList<Result<TrackEventError>> eventResults) => EventResults = eventResults;

    public IReadOnlyList<Result<TrackEventError>> EventResults { get; }

    public static LogEventsResult Success(IReadOnlyList<Result<TrackEventError>> eventResults) => new(eventResults);
}

/// <summary>A batch of events that did not arrive.</summary>
public class LogEventsError(bool isRetryable)
{
    public bool IsRetryable { get; } = isRetryable;

    /// <summary>Whether no server has said anything to it, so that nobody has refused it either.</summary>
    public bool IsUnanswered { get; init; }
}

/// <summary>What is wrong with one event.</summary>
public class TrackEventError
{
    /// <summary>Shared by all whose answer says nothing more.</summary>
    public static readonly TrackEventError UnknownTrackEventError = new() { ErrorCode = -1, ErrorMsg = "unknown error" };

    public int ErrorCode { get; set; }

    public string ErrorMsg { get; set; } = "";

    /// <summary>Whether the server kept the event all the same.</summary>
    public bool EventHasBeenLogged { get; set; }

    public override string ToString() => $"{ErrorCode} {ErrorMsg}";
}
