using Quenza.Core.Util;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>
/// The result of requesting a send key, which links a message to the clicks, visits and installations that result from it.
/// </summary>
public class SendKeyResult : Result
{
    public SendKeyResult(string? sendKey) => SendKey = sendKey;

    public SendKeyResult(ErrorInfo? errorInfo)
        : base(errorInfo)
    {
    }

    public string? SendKey { get; }
}

/// <summary>The results of the track calls in a request, in call order.</summary>
public class TrackMultiResult : Result
{
    public TrackMultiResult(IReadOnlyList<bool>? callResults) => CallResults = callResults;

    public TrackMultiResult(ErrorInfo? errorInfo, bool isRetryable)
        : base(errorInfo) => IsRetryable = isRetryable;

    public IReadOnlyList<bool>? CallResults { get; }

    public bool IsRetryable { get; }
}

/// <summary>The name of the analytics flow that processes an application's events, and whether it is a sandbox.</summary>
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

/// <summary>The result of each track call in a batch, in call order.</summary>
public class LogBatchResult
{
    private LogBatchResult(IReadOnlyList<Result<LogBatchCallError>> callResults) => CallResults = callResults;

    public IReadOnlyList<Result<LogBatchCallError>> CallResults { get; }

    public static LogBatchResult Success(IReadOnlyList<Result<LogBatchCallError>> callResults) => new(callResults);
}

/// <summary>The error that is reported when an entire batch of track calls fails.</summary>
public class LogBatchError(bool isRetryable)
{
    public bool IsRetryable { get; } = isRetryable;
}

/// <summary>The reason why a single track call in a batch was rejected.</summary>
public enum LogBatchCallError
{
    Unknown = -1,
    InternalError = -2,
}

/// <summary>The result of each event in a batch, in event order.</summary>
public class LogEventsResult
{
    private LogEventsResult(IReadOnlyList<Result<TrackEventError>> eventResults) => EventResults = eventResults;

    public IReadOnlyList<Result<TrackEventError>> EventResults { get; }

    public static LogEventsResult Success(IReadOnlyList<Result<TrackEventError>> eventResults) => new(eventResults);
}

/// <summary>The error that is reported when an entire batch of events fails.</summary>
public class LogEventsError(bool isRetryable)
{
    public bool IsRetryable { get; } = isRetryable;

    /// <summary>Whether the response is missing or does not come from the server. If so, the server has not rejected the events.</summary>
    public bool IsResponseMissing { get; init; }
}

/// <summary>The error for a single event.</summary>
public class TrackEventError
{
    /// <summary>The error used if a single event could not be logged and the server has reported no error for it.</summary>
    public static readonly TrackEventError UnknownTrackEventError = new() { ErrorCode = -1, ErrorMsg = "unknown error" };

    public int ErrorCode { get; set; }

    public string ErrorMsg { get; set; } = "";

    /// <summary>Whether the server stored the event despite the error.</summary>
    public bool EventHasBeenLogged { get; set; }

    public override string ToString() => $"{ErrorCode} {ErrorMsg}";
}
