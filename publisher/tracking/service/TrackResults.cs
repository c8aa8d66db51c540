using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>A send key, which links a message to the clicks, visits and installations that result from the message.</summary>
public class SendKeyResult : Result
{
    public SendKeyResult(string? sendKey) => SendKey = sendKey;

    public SendKeyResult(ErrorInfo? errorInfo)
        : base(errorInfo)
    {
    }

    public string? SendKey { get; }
}

/// <summary>Whether the server accepted each track call of a request, in the order of the calls.</summary>
public class TrackMultiResult : Result
{
    public TrackMultiResult(IReadOnlyList<bool>? callResults) => CallResults = callResults;

    public TrackMultiResult(ErrorInfo? errorInfo, bool isRetryable)
        : base(errorInfo) => IsRetryable = isRetryable;

    public IReadOnlyList<bool>? CallResults { get; }

    public bool IsRetryable { get; }
}

/// <summary>How the server processes the events of an application.</summary>
public class AnalyticsFlowResult : Result
{
    public AnalyticsFlowResult(string? analyticsFlow, bool isSandbox)
    {
        AnalyticsFlow = analyticsFlow;
        IsSandbox = isSandbox;
    }

    public AnalyticsFlowResult(ErrorInfo? errorInfo)
        : base(errorInfo)
    {
    }

    public string? AnalyticsFlow { get; }

    public bool IsSandbox { get; }
}

/// <summary>The result of each track call in a batch that the server received, in the order of the calls.</summary>
public class LogBatchResult
{
    private LogBatchResult(IReadOnlyList<Result<LogBatchCallError>> callResults) => CallResults = callResults;

    public IReadOnlyList<Result<LogBatchCallError>> CallResults { get; }

    public static LogBatchResult Success(IReadOnlyList<Result<LogBatchCallError>> callResults) => new(callResults);
}

/// <summary>The error if a batch of track calls failed as a whole.</summary>
public class LogBatchError(bool isRetryable)
{
    public bool IsRetryable { get; } = isRetryable;
}

/// <summary>Why the server rejected a single track call of a batch.</summary>
public enum LogBatchCallError
{
    Unknown = -1,
    InternalError = -2,
}

/// <summary>The result of each event in a batch that the server received, in the order of the events.</summary>
public class LogEventsResult
{
    private LogEventsResult(IReadOnlyList<Result<TrackEventError>> eventResults) => EventResults = eventResults;

    public IReadOnlyList<Result<TrackEventError>> EventResults { get; }

    public static LogEventsResult Success(IReadOnlyList<Result<TrackEventError>> eventResults) => new(eventResults);
}

/// <summary>The error if a batch of events failed as a whole.</summary>
public class LogEventsError(bool isRetryable)
{
    public bool IsRetryable { get; } = isRetryable;

    /// <summary>Whether the server did not respond at all. It has not rejected the events in this case.</summary>
    public bool IsResponseMissing { get; init; }
}

/// <summary>The error of a single event.</summary>
public class TrackEventError
{
    /// <summary>The shared error of all events for which the response contains no details.</summary>
    public static readonly TrackEventError UnknownTrackEventError = new() { ErrorCode = -1, ErrorMsg = "unknown error" };

    public int ErrorCode { get; set; }

    public string ErrorMsg { get; set; } = "";

    /// <summary>Whether the server stored the event despite the error.</summary>
    public bool EventHasBeenLogged { get; set; }

    public override string ToString() => $"{ErrorCode} {ErrorMsg}";
}
